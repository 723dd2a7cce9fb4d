// What the commands of a script do. Those that stand in both tables work without a page too.
#include <algorithm>
#include <map>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/text/lower_case.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Chat/quest_text.h"
#include "src/Services/asset_io.h"
#include "src/Services/items.h"
#include "src/UI/Quests/npc_dialog_ui.h"

namespace {

constexpr Color BLACK = {0, 0, 0}, WHITE = DialogBoard::WHITE, ITEM_RED = {1, 0.2f, 0.2f};

// The parameter most is the number that stands for full strength, 1 or 255: "r;51" out of 255
// gives 0.2. A missing part counts as 0, and what lies outside is clamped to 0 or 1.
Color color(const ScriptCommand& command, float most) {
    const auto part = [&](std::string_view name) { return std::clamp(command.real(name) / most, 0.0f, 1.0f); };
    return {part("r"), part("g"), part("b")};
}

std::string described(const ScriptCommand& command) {
    std::string text = command.name;
    for (const auto& [name, value] : command.arguments) text += " " + name + ";" + value;
    return text;
}

// ---- Pictures, by the names that servers know ----

// "backslashes\and:folders" lead nowhere but into the folders of the interface.
bool leads_out(const std::string& path) {
    // Only a whole folder name counts: "a/../b" leads out, "a..b/c" doesn't. Backslashes have to
    // be turned into "/" before, as _texture_quest does, or the parts wouldn't be split there.
    const std::vector<std::string_view> folders = split(path, '/');
    return find_in(folders, "..");
}

std::string with_png(const std::string& path) {
    // A dot belongs to an extension only after the last slash: "a/c.tga" becomes "a/c.png", but
    // "a.b/c" becomes "a.b/c.png".
    const size_t dot = path.rfind('.'), slash = path.rfind('/');
    const bool has_extension = dot != path.npos && (slash == path.npos || dot > slash);
    return path.substr(0, has_extension ? dot : path.size()) + ".png";
}

Picture _texture_quest(const std::string& name) {
    constexpr std::string_view SERVERS_FOLDER = "orvu work/ui/";
    const std::string DIR_QUESTBOARD = "Assets/Textures/UI/game/questboard/";
    std::string path = name;
    std::ranges::replace(path, '\\', '/');

    std::vector<std::string> candidates;
    // The lower-case copy serves just to find the folder however it is written; what follows is
    // cut from the path itself and keeps its case.
    if (const size_t at = lower_case(path).find(SERVERS_FOLDER); at != path.npos)
        candidates.push_back("Assets/Textures/UI/" + with_png(path.substr(at + SERVERS_FOLDER.size())));
    // Without a slash rfind gives npos, npos + 1 is 0, and the whole name is taken.
    candidates.push_back(DIR_QUESTBOARD + with_png(path.substr(path.rfind('/') + 1)));
    for (const std::string& file : candidates)
        if (!leads_out(file) && AssetIO::exists(file)) return file;
    log_line("[NPCDialog] immagine della quest non trovata: %s", name);
    return {};
}

}  // namespace

// ---- On a page ----

// Of the commands that end with "/" the beginning counts; only three of them do something else then.
void NPCDialogUI::carry_out(const ScriptCommand& command) {
    using Its = const ScriptCommand&;
    using Does = void (*)(NPCDialogUI & ui, Its its, bool ends);
    // An entry that does nothing still matters: a command that isn't in the table is logged as
    // strange.
    static constexpr auto NOTHING = [](NPCDialogUI&, Its, bool) {};
    static constexpr auto TOLD = [](NPCDialogUI&, Its its, bool) {
        log_line("[NPCDialog] %s: not carried out", described(its));
    };
    static constexpr auto CLEAR = [](NPCDialogUI& ui, Its, bool) { ui._board->_pulisci_righe(); };
    static constexpr auto LETTERS = [](NPCDialogUI& ui, Its its, bool) { ui.letter_changed.emit(its); };
    // The table is built at the first call and kept for all dialogs. Its functions capture
    // nothing, or they wouldn't convert to plain function pointers; so the dialog comes in as ui,
    // and nothing of one dialog stays behind in the table.
    static const std::map<std::string_view, Does> COMMANDS = {
        // Writing
        {"LETTER",
         [](NPCDialogUI& ui, Its its, bool) {
             // The letter takes the colour that the last COLOR or COLOR256 left in _run, and adds
             // the present _attesa to the delay. DELAY changes that step for the letters after it,
             // whereas SLEEP replaces the sum gathered so far.
             ui._board->_scrivi(its._arg("value"), ui._run._colore);
             ui._run._ritardo += ui._run._attesa;
         }},
        {"ITEM",
         [](NPCDialogUI& ui, Its its, bool) {
             // A whole name adds one step to the delay, like a single letter. An item without a
             // name writes nothing but adds its step all the same.
             const std::string item = QuestText::_nome_oggetto(its.whole("value"));
             if (!item.empty()) ui._board->_scrivi(item, ITEM_RED);
             ui._run._ritardo += ui._run._attesa;
         }},
        {"MOB",
         [](NPCDialogUI& ui, Its its, bool) {
             ui._board->_scrivi(QuestText::_nome_mostro(its.whole("value")), WHITE, false);
             ui._run._ritardo += ui._run._attesa;
         }},
        {"ENTER", [](NPCDialogUI& ui, Its, bool) { ui._board->_a_capo(); }},
        {"CLEAR", CLEAR},
        {"CLEAR_TEXT", CLEAR},
        {"TEXT_HORIZONTAL_ALIGN_CENTER", [](NPCDialogUI& ui, Its, bool) { ui._board->centre_lines(); }},
        {"COLOR", [](NPCDialogUI& ui, Its its, bool ends) { ui._run._colore = ends ? WHITE : color(its, 1); }},
        {"COLOR256", [](NPCDialogUI& ui, Its its, bool ends) { ui._run._colore = ends ? WHITE : color(its, 255); }},

        // Time
        {"DELAY",
         [](NPCDialogUI& ui, Its its, bool ends) { ui._run._attesa = ends ? ATTESA_NORMALE : its.real("value"); }},
        {"SLEEP", [](NPCDialogUI& ui, Its its, bool) { ui._run._ritardo = its.real("value"); }},
        {"WAIT", [](NPCDialogUI& ui, Its, bool) { ui._bloccato = true; }},

        // Answers
        {"QUESTION",
         [](NPCDialogUI& ui, Its its, bool) {
             // Only the texts go to the board, in the order of the script; the names before the
             // ";" are dropped, so "1;Yes|2;No" becomes Yes, No. The count has to be taken before
             // the list is moved away. _scelte_totali is named without ui and so belongs to no
             // single dialog.
             std::vector<std::string> choices;
             for (const auto& [name, text] : its.arguments) choices.push_back(text);
             if (choices.empty()) return;
             _scelte_totali = int(choices.size());
             ui._board->_domanda(std::move(choices));
         }},
        {"NEXT", [](NPCDialogUI& ui, Its, bool) { ui._board->_bottone_sotto(DialogBoard::BTN_NEXT); }},
        {"DONE",
         [](NPCDialogUI& ui, Its, bool) {
             // The button is put up in every skin, but the cinema skin calls _chiudi right away.
             // _prossima_tenda is set before that, so that it already holds OUT when the closing
             // begins.
             ui._board->_bottone_sotto(DialogBoard::BTN_DONE);
             ui._run._prossima_tenda = CinemaBars::OUT;
             if (ui._skin == SKIN_CINEMA) ui._chiudi();
         }},
        {"INPUT",
         [](NPCDialogUI& ui, Its, bool) {
             ui._board->_a_capo();
             ui._board->_su_input();
             ui._run._serve_input = true;
         }},
        {"CONFIRM_WAIT", [](NPCDialogUI& ui, Its its, bool) { ui.count_down(its.whole("timeout")); }},
        {"END_CONFIRM_WAIT",
         [](NPCDialogUI& ui, Its, bool) {
             // count_down sets _conferma_fine. Without a countdown the command does nothing, so a
             // stray one can't close a page that shows something else.
             if (ui._run._conferma_fine > 0) ui._chiudi();
         }},
        {"SELECT_ITEM",
         [](NPCDialogUI& ui, Its, bool) {
             // The player isn't asked: 0 goes out at once, so that whoever listens to
             // item_selected gets an answer.
             log_line("[NPCDialog] SELECT_ITEM: answered with 0");
             ui.item_selected.emit(0);
         }},

        // Pictures
        {"IMAGE",
         [](NPCDialogUI& ui, Its its, bool) {
             // A picture that isn't found leaves the board as it was. LEFTIMAGE and TOPIMAGE
             // differ: they take over the empty picture and hide, so a wrong name there also
             // removes the one shown before.
             if (const Picture picture = _texture_quest(its._arg("src")))
                 ui._board->_immagine(picture, {its.length("x"), its.length("y")});
         }},
        {"BGIMAGE",
         [](NPCDialogUI& ui, Its its, bool) {
             if (const Picture picture = _texture_quest(its._arg("src"))) ui._board->_immagine_sfondo(picture);
         }},
        {"LEFTIMAGE",
         [](NPCDialogUI& ui, Its its, bool) {
             ui._left->picture = _texture_quest(its._arg("src"));
             ui._left->min_size = Vec2(400, 450);
             ui._left->visible = bool(*ui._left->picture);
         }},
        {"TOPIMAGE",
         [](NPCDialogUI& ui, Its its, bool) {
             ui._top->picture = _texture_quest(its._arg("src"));
             // The height follows the picture but is at least 170: one of 120 gets 170, one of 300
             // gets 300.
             ui._top->min_size = Vec2(350, std::max(170.0f, ui._top->picture->size().y));
             ui._top->visible = bool(*ui._top->picture);
         }},
        {"TITLE_IMAGE",
         [](NPCDialogUI& ui, Its its, bool) {
             if (const Picture picture = _texture_quest(its._arg("src"))) ui._immagine_titolo(picture);
         }},
        {"INSERT_IMAGE", [](NPCDialogUI& ui, Its its, bool) { ui.insert_picture(its); }},
        {"WINDOW_SIZE",
         [](NPCDialogUI& ui, Its its, bool) {
             ui._board->ask_for({its.length("width"), its.length("height")});
         }},

        // The screen
        {"FADE_OUT", [](NPCDialogUI& ui, Its its, bool) { ui.show_veil(true, BLACK, its.real("speed")); }},
        {"FADE_IN", [](NPCDialogUI& ui, Its its, bool) { ui.show_veil(false, BLACK, its.real("speed")); }},
        {"WHITE_OUT", [](NPCDialogUI& ui, Its its, bool) { ui.show_veil(true, WHITE, its.real("speed")); }},
        {"WHITE_IN", [](NPCDialogUI& ui, Its its, bool) { ui.show_veil(false, WHITE, its.real("speed")); }},
        {"QUESTBUTTON", LETTERS},
        {"QUESTBUTTON_CLOSE", LETTERS},

        // What this client doesn't show
        {"ADDMAPSIGNAL", TOLD},
        {"CLEARMAPSIGNAL", TOLD},
        {"SETCMAPPOS", TOLD},
        {"SET_CAMERA", TOLD},
        {"BLEND_CAMERA", TOLD},
        {"RESTORE_CAMERA", TOLD},
        {"RUN_CINEMA", TOLD},
        {"DUNGEON_RESULT", TOLD},
        {"SETMSGPOS", NOTHING},
        {"ADJMSGPOS", NOTHING},
    };
    // The bool also serves as a number: substr(ends) skips one character for "/COLOR" and none for
    // "COLOR", so both find the same entry. An empty "[]" finds none and is logged.
    const bool ends = command.name.starts_with('/');
    const auto* known = find_in(COMMANDS, std::string_view(command.name).substr(ends));
    if (known) (*known)(*this, command, ends);
    else log_line("[NPCDialog] PARSING ERROR - Strange Command: %s", command.name);
}

void NPCDialogUI::count_down(int seconds) {
    constexpr int LONGEST = 24 * 60 * 60;
    // A line that is still empty is used as it is, so no gap appears above the countdown.
    if (!_board->present_line().text->empty()) _board->_a_capo();
    // The line is remembered before the breaks below move the board on, and both it and the end
    // are set before tell_time is called.
    _run._conferma_riga = _board->present_line();
    // The timeout comes from the script: a negative or missing one ends at the present moment, and
    // 90000 is cut to a day, 86400.
    _run._conferma_fine = now() + std::clamp(seconds, 0, LONGEST);
    tell_time();
    _board->_a_capo(true);
    _board->_a_capo(true);
    _board->_bottone_sotto(DialogBoard::BTN_CANCEL);
}

void NPCDialogUI::insert_picture(const ScriptCommand& command) {
    constexpr int MOST_IN_ROW = 20;
    const std::string file = command._arg("image_name"), title = command._arg("title"), text = command._arg("desc");
    const int item = command.whole("idx");
    // A file name wins over the item. With neither a file nor the type "item" there is nothing to
    // insert.
    const bool is_item = file.empty() && command._arg("image_type") == "item";
    if (file.empty() && !is_item) return;

    DialogBoard::PictureInRow inserted;
    inserted.picture = is_item ? item_icon(item) : _texture_quest(file);
    // The item's own name stands in when both title and desc are empty. The text under the pointer
    // needs both of them.
    inserted.caption = is_item && title.empty() && text.empty() ? QuestText::_nome_oggetto(item) : title;
    if (!title.empty() && !text.empty()) {
        std::string lines = text;
        // In the description a "/" starts a new line: "Red/Blue" becomes two lines below the
        // title.
        std::ranges::replace_if(
            lines,
            [](char letter) { return letter == '|' || letter == '/'; },
            '\n'
        );
        inserted.hover_text = title + "\n" + lines;
    }
    // The total comes first because it bounds the index, and being at least 1 it keeps that bound
    // from falling below 0. A total of 3 with an index of 5 gives 2; without either it is 1 and 0.
    inserted.total = std::clamp(command.whole("total"), 1, MOST_IN_ROW);
    inserted.index = std::clamp(command.whole("index"), 0, inserted.total - 1);
    _board->_inserisci_immagine(inserted);
}

// ---- Without one ----

void NPCDialogUI::_senza_finestra(const QuestScript& script) {
    // The functions that carry_out has for these don't touch the board, which a script without a
    // window can't count on; a name added here has to keep to that. Names are compared whole, so
    // one that begins with "/" isn't found and is logged as ignored.
    constexpr std::string_view WORKS[] = {
        "QUESTBUTTON",
        "QUESTBUTTON_CLOSE",
        "ADDMAPSIGNAL",
        "CLEARMAPSIGNAL",
        "SETCMAPPOS",
        "END_CONFIRM_WAIT",
        "SELECT_ITEM",
    };
    // These shape a page and mean nothing without one, so they are passed over without filling the
    // log.
    constexpr std::string_view SILENT[] = {"DONE", "NEXT", "ENTER"};
    const auto is_one_of = [](const auto& names, const std::string& name) {
        return std::ranges::find(names, name) != std::end(names);
    };
    _bars->_tenda(CinemaBars::OUT);
    std::string unseen;
    for (const ScriptCommand& command : script) {
        // Letters come one to a command; they are gathered so that the log gets the text in one
        // line, and none at all if it is blank.
        if (command.name == "LETTER") unseen += command._arg("value");
        else if (is_one_of(WORKS, command.name)) carry_out(command);
        else if (!is_one_of(SILENT, command.name)) log_line("[NPCDialog] skin 0: comando %s ignorato", command.name);
    }
    if (!trimmed(unseen).empty()) log_line("[NPCDialog] skin 0: %s", unseen);
}
