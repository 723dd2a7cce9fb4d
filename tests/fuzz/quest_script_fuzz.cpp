// Pages as a server may write them, each line in another skin: whatever they say, the player can read on and leave.
#include <cmath>
#include <cstdlib>

#include "engine/core/log.h"
#include "engine/text/split.h"
#include "src/UI/Quests/npc_dialog_ui.h"

namespace {

void expect(bool is_so) {
    if (!is_so) std::abort();
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    constexpr int SKINS[] = {1, NPCDialogUI::SKIN_LETTER, NPCDialogUI::SKIN_CINEMA, NPCDialogUI::SKIN_NONE};
    log_to_console(false);
    screen = Screen();
    Tree tree;
    auto& dialog = tree.root().add<Layer>(1).add<NPCDialogUI>();
    size_t number = 0;
    for (const std::string_view line : split(as_text({data, size}), '\n')) {
        std::string script(line);
        _estrai_lettere_quest(script);
        dialog.show_script(script, SKINS[number++ % std::size(SKINS)]);
        for (const double delta : {0.01, 0.5, 20.0}) {
            tree.frame(delta);
            screen.lay_out();
        }
        const Vec2 board = dialog.descendant<DialogBoard>()->size();
        expect(std::isfinite(board.x) && std::isfinite(board.y) && board.y <= 2 * screen.size.y);
    }
    dialog.esc_premuto();
    expect(!dialog.esc_aperta());
    return 0;
}
