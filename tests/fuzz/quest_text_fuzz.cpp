// What a server says, and the patterns for it, which may hold anything too. The first empty line stands between them.
#include <cstdlib>
#include <filesystem>

#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/files/user_data.h"
#include "src/Chat/quest_text.h"

namespace {

// In memory, and gone with the process.
struct Folder {
    Folder() {
        std::string name = "/dev/shm/quest-text-XXXXXX";
        user_data.folder = mkdtemp(name.data());
        resources.mount(user_data.folder);
        log_to_console(false);
    }
    ~Folder() { std::filesystem::remove_all(user_data.folder); }
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const Folder folder;
    const std::string_view input = as_text({data, size});
    const size_t end = std::min(input.find("\n\n"), input.size());
    for (const char* table : {"locale_quest.txt", "locale_string.txt"})
        user_data.write_unsynced(fill_text("Assets/Locale/it/%s", table), input.substr(0, end));
    Tree tree;
    QuestText::traduci_messaggio(std::string(input.substr(end)).erase(0, 2));
    return 0;
}
