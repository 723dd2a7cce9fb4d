/*
 * Offers the emotions of a fixed table in a window, and turns one of them into a slash command
 * that goes to the server as chat. The action's number ties everything together: the cell, its
 * icon and name, the signal of a click and what is dragged to a quickslot. The window itself sends
 * nothing: a click emits azione_scelta, and esegui() does the checks and the sending for whoever
 * calls it.
 */
#include "src/UI/Character/azioni_ui.h"

#include <algorithm>

#include "src/Chat/locale_client.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/asset_io.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/World/Player/player.h"

using namespace Kalvo2Ui;

namespace {

constexpr int WITH_OTHERS = 51;  // from here on one needs another player

struct ActionEntry {
    int id;
    const char* key;
    const char* command;  // without its slash
    const char* icon;
};
// The window shows the numbers 1 to 18 and 51 to 68, so an entry outside these ranges can be
// carried out but has no cell. Numbers from WITH_OTHERS on get the target's name added to their
// command.
constexpr ActionEntry AZIONI[] = {
    {1, "EMOTION_CLAP", "clap", "emotion_clap"},
    {2, "EMOTION_CONGRATULATION", "congratulation", "congratulation"},
    {3, "EMOTION_FORGIVE", "forgive", "forgive"},
    {4, "EMOTION_ANGRY", "angry", "angry"},
    {5, "EMOTION_ATTRACTIVE", "attractive", "attractive"},
    {6, "EMOTION_SAD", "sad", "sad"},
    {7, "EMOTION_SHY", "shy", "shy"},
    {8, "EMOTION_CHEERUP", "cheerup", "cheerup"},
    {9, "EMOTION_BANTER", "banter", "banter"},
    {10, "EMOTION_JOY", "joy", "joy"},
    {11, "EMOTION_CHEERS_1", "cheer1", "emotion_cheers_1"},
    {12, "EMOTION_CHEERS_2", "cheer2", "emotion_cheers_2"},
    {13, "EMOTION_DANCE_1", "dance1", "dance1"},
    {14, "EMOTION_DANCE_2", "dance2", "dance2"},
    {15, "EMOTION_DANCE_3", "dance3", "dance3"},
    {16, "EMOTION_DANCE_4", "dance4", "dance4"},
    {17, "EMOTION_DANCE_5", "dance5", "dance5"},
    {18, "EMOTION_DANCE_6", "dance6", "dance6"},
    {51, "EMOTION_CLAP_KISS", "kiss", "emotion_kiss"},
    {52, "EMOTION_FRENCH_KISS", "french_kiss", "emotion_french_kiss"},
    {53, "EMOTION_SLAP", "slap", "emotion_slap"},
};

// Null for a number that isn't in the table, such as 19 or 54. The callers rely on it: cell() then
// draws an empty frame, and esegui() refuses.
const ActionEntry* action(int id) {
    const auto found = std::ranges::find(AZIONI, id, &ActionEntry::id);
    return found == std::end(AZIONI) ? nullptr : found;
}

// Whom the player has targeted, if that is another player.
const Entity* companion(const GameClient& gc) {
    const Entity* target = gc.targets.target();
    return target && target->entity_type == EntityType::PLAYER ? target : nullptr;
}

}  // namespace

// ---- What each of them is ----

Picture AzioniUI::icona(int indice) {
    const ActionEntry* entry = action(indice);
    if (!entry) return {};
    return AssetIO::picture(fill_text("Assets/Textures/UI/icon/action/%s.png", entry->icon));
}

std::string AzioniUI::nome(int indice) {
    const ActionEntry* entry = action(indice);
    return entry ? LocaleClient::testo(entry->key) : "";
}

// True means that the command was sent, not that the character moves. The checks come before the
// sending, so a refused action never reaches the server.
bool AzioniUI::esegui(GameClient& gc, int indice) {
    const ActionEntry* entry = action(indice);
    if (!entry) return false;
    std::string command = fill_text("/%s", entry->command);
    const Player* own = gc.player();
    // One emotion at a time: while the player's character still has one running, a new one is
    // dropped. Without a character this check is passed over.
    if (own && !own->_emozione.empty()) {
        log_line("[Azioni] %s ignorata: un'altra azione e' in corso", command);
        return false;
    }
    if (indice >= WITH_OTHERS) {
        const Entity* other = companion(gc);
        if (!other) {
            // The player is told in the chat why nothing happens; the log line is for the
            // developers.
            gc.chat.system_message.emit(LocaleClient::testo("EMOTION_CHOOSE_ONE"));
            log_line("[Azioni] %s: serve un giocatore come bersaglio", command);
            return false;
        }
        // The command then reads "/slap Name", with the targeted player's name after a blank.
        command += " " + other->entity_name;
    }
    log_line("[Azioni] invio %s", command);
    gc.network_manager.send_chat(command);
    return true;
}

// A known word takes the way through its number and so meets the same checks: "joy" becomes 10. An
// unknown one goes out as it is, without them, and counts as done. The comparison is by content,
// because parola is a string_view; two plain char pointers would be compared by address.
bool AzioniUI::esegui(GameClient& gc, std::string_view parola) {
    const auto entry = std::ranges::find(AZIONI, parola, &ActionEntry::command);
    if (entry != std::end(AZIONI)) return esegui(gc, entry->id);
    gc.network_manager.send_chat(fill_text("/%s", parola));  // a server may know more dances
    return true;
}

// ---- The window ----

AzioniUI::AzioniUI() : DraggableWindow({.name = "AzioniUI", .place = top_left({300, 40}), .visible = false}) {
    // Makes three rows of six cells, beginning with the given number. Of the second group just 51
    // to 53 are actions, and the other 15 cells are empty frames.
    const auto of_group = [this](int first) {
        constexpr int COLONNE = 6, CELLE = 18;
        return grid{.columns = COLONNE}(each(CELLE, [this, first](int k) { return cell(first + k); }));
    };
    const auto header = [](const char* key) {
        return barra_orizzontale{}(
            label{.text = LocaleClient::interfaccia(key), .font_size = 13, .align = Align::centre}
        );
    };
    // The cells' handlers use _suggerimento, but not before a click, so it doesn't matter that the
    // label is made in the same expression.
    add(board{
        .title = LocaleClient::interfaccia("CHARACTER_ACTION"),
        .close = {this, &AzioniUI::hide_window},
    }(column{.gap = 8}(
        header("CHARACTER_NORMAL_ACTION"),
        of_group(1),
        header("CHARACTER_MUTUAL_ACTION"),
        of_group(WITH_OTHERS),
        _suggerimento = label{.min_size = {0, 20}, .color = GOLD, .align = Align::centre, .ellipsis = true}
    )));
}

button AzioniUI::cell(int indice) {
    constexpr Vec2 SIZE = {48, 48};
    const ButtonStyle frame = item_cell_style();
    // An empty cell keeps the grid's shape, yet takes neither the pointer nor the focus.
    if (!action(indice)) return {.min_size = SIZE, .pointer = Pointer::ignore, .style = frame, .focusable = false};
    return {
        .name = fill_text("Azione_%d", indice),
        .min_size = SIZE,
        .tooltip = nome(indice),
        .icon = icona(indice),
        .icon_size = SIZE - 6.0f,
        .style = frame,
        .pressed =
            {this,
             [this, indice] {
                 // Shows the name below the cells, then leaves it to the listeners of
                 // azione_scelta to carry the action out.
                 _suggerimento->text = nome(indice);
                 azione_scelta.emit(indice);
             }},
        .pulled = {this, &AzioniUI::drag, indice},
    };
}

void AzioniUI::drag(int indice) {
    // Called with the place where the icon was let go outside the quickslots; the drag then has no
    // effect but this log line.
    const auto missed = [indice](Vec2, const Control*) {
        log_line("[Azioni] azione %d posata fuori dalle caselle rapide", indice);
    };
    // The quickslot gets the kind "emotion" and the number, from which icon and command can be
    // found again.
    start_drag(
        QuickslotDragData{"emotion", indice},
        picture_box{.min_size = {50, 50}, .tint = {1, 1, 1, 0.85f}, .picture = icona(indice), .fit = Fit::keep},
        {this, missed}
    );
}

// Beside the display's upper left corner, and with room for the bag at the right.
void AzioniUI::show_window() {
    constexpr float LEAST = 290, BAG = 330;
    // Never below LEAST, since std::clamp needs a lower bound that isn't above the upper one. With
    // a window 330 wide, a screen of 800 would give 140 and so becomes 290.
    const float most = std::max(LEAST, screen.size.x - wanted_size().x - BAG);
    // On a screen 1920 wide the window begins at 422, on one of 1280 at 290, because 22 percent
    // would be just 281.
    place = top_left({std::clamp(screen.size.x * 0.22f, LEAST, most), 40});
    // The name of the last action clicked would otherwise still stand there.
    _suggerimento->text = "";
    DraggableWindow::show_window();
}
