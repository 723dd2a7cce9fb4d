# How everything is compiled.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
add_compile_definitions(GLM_FORCE_CTOR_INIT)
add_link_options(-fuse-ld=mold)

# Line numbers go into every build: the log names the place where something broke.
add_compile_options(-g1)

# Debug builds, and so all tests, stop at every warning. Optimised ones give none: g++ 12 then finds faults in its own
# std::string that aren't there.
add_compile_options("$<IF:$<CONFIG:Debug>,-Wall;-Wextra;-Werror,-w>")

if(SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  # These take a third of the compiler's time, and what matters of them the address sanitiser sees.
  add_compile_options(-fno-sanitize=null,alignment,vptr,object-size)
  add_link_options(-fsanitize=address,undefined)
endif()

# Read once instead of by every file. No header may rely on it: ./check compiles each of them alone, too.
set(CMAKE_VERIFY_INTERFACE_HEADER_SETS ON)
set(COMMON_HEADERS
  <algorithm> <any> <array> <chrono> <cmath> <coroutine> <deque> <functional> <future> <map> <memory> <optional> <set>
  <source_location> <span> <string> <string_view> <unordered_map> <utility> <variant> <vector>
  <glm/ext/matrix_float4x4.hpp> <glm/ext/quaternion_float.hpp>)

# precompile(TARGET [HEADER...]): the common headers and these. Only the system's: what the cache keeps doesn't ask
# whether they have changed, since the compiler never writes the same precompiled bytes twice.
function(precompile name)
  target_precompile_headers(${name} PRIVATE ${COMMON_HEADERS} ${ARGN})
  string(SHA256 content "${CMAKE_CXX_COMPILER_VERSION} ${COMMON_HEADERS} ${ARGN}")
  file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.${precompiled}.sum ${content})
endfunction()

# What was compiled once isn't compiled again, in any checkout: the results hold no path of this one. Precompiled headers
# do, so these aren't kept.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env
    CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_SLOPPINESS=time_macros ${CCACHE})
endif()
file(RELATIVE_PATH top ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR})
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/= -fmacro-prefix-map=${top}=)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  set(precompiled gch)
  add_compile_options(-fpch-preprocess)
else()
  set(precompiled pch)
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
  # The cache only finds its way through paths that follow options it knows.
  set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -include <PCH_HEADER>)
  execute_process(COMMAND g++ -print-file-name=include OUTPUT_VARIABLE gcc OUTPUT_STRIP_TRAILING_WHITESPACE)
  add_compile_options(-idirafter ${gcc})  # for its backtrace.h
endif()
