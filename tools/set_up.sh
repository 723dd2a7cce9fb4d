# How ./play and ./check get from a fresh checkout to something that runs. On a terminal one sees how it goes on;
# a file or a pipe gets only what went wrong.

stop() {
    echo "$*" >&2
    exit 1
}

install_packages() {
    command -v apt-get >/dev/null || return 0 # not Debian: configure says what it takes
    local missing sudo= output=/dev/null
    missing=$(missing_packages | xargs) || return 0

    local ask="Packages are missing. Have them installed as root: apt-get install $missing"
    [ "$EUID" = 0 ] || sudo=$(command -v sudo) || stop "$ask"
    [ -t 1 ] && output=/dev/stdout
    echo "Installing $missing"
    $sudo sh -c "
        export DEBIAN_FRONTEND=noninteractive
        apt-get update
        apt-get install --yes --no-install-recommends -o DPkg::Lock::Timeout=300 -o DPkg::Use-Pty=0 $missing
    " >$output || stop "$ask"
}

missing_packages() {
    grep -vxFf <(
        xargs dpkg-query --show --showformat '${db:Status-Status} ${Package}\n' <tools/packages.txt 2>/dev/null |
            sed -n 's/^installed //p'
    ) tools/packages.txt
}

# configure FOLDER [OPTION...]: once for each folder in build/, and again if the checkout has moved.
configure() {
    local folder=build/$1
    [ -e "$folder/build.ninja" ] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt" && return
    export CXX=${CXX:-$(command -v clang++-16 || command -v c++)} # the first takes half of the time
    cmake --fresh -B "$folder" -G Ninja "${@:2}" >/dev/null ||
        stop "Can't prepare the build. If this isn't Debian 12: install what tools/packages.txt lists."
}

# compile FOLDER TARGET...
compile() {
    local quiet=--quiet
    [ -t 1 ] && quiet=
    ninja -C "build/$1" $quiet "${@:2}" || stop "The build has failed."
}
