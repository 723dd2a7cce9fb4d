// A program that is replaced while it runs, as by an update, and starts again: the new file has to take over. Ends with
// 0 if it did.
#include <filesystem>

#include "engine/application.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"

namespace {

void replace_own_file() {
    const std::filesystem::path own = std::filesystem::read_symlink("/proc/self/exe"), newer = own.string() + ".new";
    std::filesystem::copy_file(own, newer, std::filesystem::copy_options::overwrite_existing);
    std::filesystem::rename(newer, own);
}

}  // namespace

int main(int count, char** arguments) {
    return run_application({.title = "Starts again"}, {arguments + 1, arguments + count}, [](Tree&) {
        if (user_data.remove("replaced")) return platform.quit(0);
        user_data.write("replaced", "");
        replace_own_file();
        platform.restart_wanted = true;
        platform.quit(1);
    });
}
