/*
 * Lets the player choose among the account's characters and reports each wish by a signal: to
 * start, create, delete or leave. A new list rebuilds the slot rows and chooses the first filled
 * one, and choosing fills the right board and the preview from that record. A start sets
 * _starting, which blocks presses and keys until riattiva brings the boards back. Deleting first
 * goes through a dialog for the private code. The layout shrinks the slot rows on low screens and
 * moves the buttons below the boards on narrow ones.
 */
#include "src/UI/Intro/character_select_ui.h"

#include <algorithm>
#include <boost/algorithm/string/replace.hpp>
#include <cmath>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Intro/class_stats.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Intro/intro_tables.h"
#include "src/UI/Intro/kingdom_row.h"
#include "src/UI/Intro/popup_intro.h"
#include "src/UI/Intro/pressable_panel.h"
#include "src/UI/Kit/touch_ui.h"

using namespace IntroStyle;

namespace {

constexpr int STAT_MAX = 90;  // fills a bar
constexpr int MOST_CODE = 7;
constexpr float SLOT_HEIGHT = 76, LEAST_SLOT_HEIGHT = 56, LEAST_EMPTY_HEIGHT = 36;

constexpr Color NAME = {0.89f, 0.86f, 0.81f};
constexpr Color CHOSEN_NAME = {0.97f, 0.87f, 0.6f};
constexpr Color LEVEL = {0.93f, 0.8f, 0.51f};

// The state completes the picture's name: "empty" for a free slot, "char_00" for a filled one and
// "char_02" for the chosen one.
BoxStyle slot_frame(const char* state) { return stile_9(fill_text("ambra/slot_%s.png", state), 8, {10, 6}); }

}  // namespace

// ---- What it is made of ----

CharacterSelectUI::CharacterSelectUI(const NetworkManager& session, const std::string& account)
    : CharacterStage({.name = "CharacterSelectUI"}), _session(session) {
    add(_left_board = slot_board(account));
    add(_right_board = description_board());
    add(_status = etichetta({.font_size = 18, .align = Align::centre}));
    add(main_buttons());
    // Comes last because it reaches into the boards and buttons made above. With no list yet each
    // slot is empty, so the right board starts hidden.
    rebuild_slots();
}

// The assignments inside the tree keep references to the parts that later calls change. The delete
// button reads selected_slot when it is pressed, not when it is made.
std::unique_ptr<Control> CharacterSelectUI::slot_board(const std::string& account) {
    auto kingdom = std::make_unique<KingdomRow>(account);
    return panel{.style = stile_pannello("ambra/panel_sel_left.png")}(column{.gap = 6}(
        titolo({.text = interfaccia("AMBRA_CHARACTERS"), .font_size = 22}),
        _kingdom = std::move(kingdom),
        _slots = column{.gap = 6},
        riga(),
        row{.gap = 10}(
            _create = bottone(
                "crea",
                {
                    .min_size = {0, TOCCO},
                    .share = 1,
                    .text = interfaccia("SELECT_CREATE"),
                    .font_size = 20,
                    .pressed = {this, &CharacterSelectUI::_on_create_pressed},
                }
            ),
            _delete = bottone(
                "cancella",
                {
                    .min_size = {0, TOCCO},
                    .share = 1,
                    .text = interfaccia("SELECT_DELETE"),
                    .font_size = 20,
                    .pressed = {this, [this] { _show_delete_confirm(selected_slot); }},
                }
            )
        )
    ));
}

std::unique_ptr<Control> CharacterSelectUI::description_board() {
    const auto arrow = [this](const char* picture, int way) {
        return bottone_immagine(
            picture,
            {.min_size = {52, 36}, .pressed = {this, [=, this] { _pages.turn(way); }}}
        );
    };
    // The order has to match the values that show_board hands over: ht, iq, st, dx.
    auto stats = std::make_unique<ClassStats>(
        ClassStats::Keys{"AMBRA_STAT_VIT", "AMBRA_STAT_INT", "AMBRA_STAT_STR", "AMBRA_STAT_DEX"}
    );
    return panel{.style = stile_pannello("ambra/panel_sel_right.png")}(column{.gap = 8}(
        _class_name = titolo({.font_size = 22}),
        row{.gap = 10}(
            _portrait = space{.min_size = {72, 72}},
            _calligraphy = picture_box{.min_size = {0, 72}, .share = 1, .fit = Fit::keep}
        ),
        panel{.min_size = {0, 150}, .pointer = Pointer::ignore, .style = stile_inset("ambra/inset_320x106.png")}(
            column{.place = stretched({0, 0}, {1, 0}), .gap = 6}(
                row{.min_size = {0, 36}, .gap = 2}(
                    etichetta({.share = 1, .text = interfaccia("AMBRA_DESC"), .font_size = 18, .color = C_GOLD_DIM}),
                    _pages.previous = arrow("create/prev_btn", -1),
                    _pages.next = arrow("create/next_btn", 1)
                ),
                _pages.text = etichetta({.font_size = 17, .color = C_TEXT, .wrap = true})
            )
        ),
        _stats = std::move(stats)
    ));
}

std::unique_ptr<Control> CharacterSelectUI::main_buttons() {
    return _main_buttons = grid{.gap = 14, .row_gap = 8}(
        _select = bottone(
            "entra",
            {
                .min_size = {300, 64},
                .text = interfaccia("AMBRA_START"),
                .font_size = 24,
                .pressed = {this, &CharacterSelectUI::_on_select_pressed},
            }
        ),
        bottone(
            "termina",
            {
                .min_size = {170, 64},
                .text = interfaccia("SELECT_EXIT"),
                .font_size = 20,
                .pressed = {this, &CharacterSelectUI::_on_back_pressed},
            }
        )
    );
}

// ---- Slots ----

const CharacterSlotRecord* CharacterSelectUI::character_in(int slot) const {
    // The list may be shorter than NUM_SLOT, and a slot of -1 means that none is chosen. Both give
    // null, just as an empty entry does, so callers need no range check of their own.
    return slot >= 0 && slot < int(character_slots.size()) ? character_slots[size_t(slot)].get() : nullptr;
}

// With characters in slots 0 and 2, the first full slot is 0 and the first empty one is 1.
int CharacterSelectUI::first_slot(bool full) const {
    for (int slot = 0; slot < NUM_SLOT; ++slot)
        if ((character_in(slot) != nullptr) == full) return slot;
    return -1;
}

void CharacterSelectUI::set_characters(const CharacterList& slots) {
    character_slots = slots;
    rebuild_slots();
}

void CharacterSelectUI::rebuild_slots() {
    _kingdom->show(first_slot(true) < 0 ? 0 : _session.last_empire);
    for (Node* old : _slots->children()) old->free();
    for (int slot = 0; slot < NUM_SLOT; ++slot) _slots->add(slot_row(slot));
    // An earlier choice is not kept: each rebuild goes back to the first filled slot, or to -1
    // when there is none.
    choose(first_slot(true));
}

// The kind of panel matters beyond its looks: arrange tells filled rows from empty ones by whether
// they are a PressablePanel.
std::unique_ptr<Control> CharacterSelectUI::slot_row(int slot) {
    const CharacterSlotRecord* character = character_in(slot);
    if (!character) {
        return panel{.min_size = {0, SLOT_HEIGHT}, .pointer = Pointer::ignore, .style = slot_frame("empty")}(
            etichetta({
                .text = interfaccia("AMBRA_NEW_CHAR"),
                .font_size = 17,
                .color = C_HINT,
                .align = Align::centre,
            })
        );
    }
    const std::string level = std::to_string(character->level);
    auto made = std::make_unique<PressablePanel>(
        panel{.min_size = {0, SLOT_HEIGHT}, .style = slot_frame("char_00")},
        Callback<void(bool twice)>(this, &CharacterSelectUI::press_slot, slot)
    );
    made->add(row{.gap = 12}(
        medaglione(character->job, 60),
        column{.place = stretched({0, 0.5f}, {1, 0.5f}, {0, -25, 0, -25}), .share = 1, .gap = 0}(
            _slot_names[size_t(slot)] = etichetta({
                .text = character->name.empty() ? "?" : character->name,
                .font_size = 20,
                .color = NAME,
                .ellipsis = true,
            }),
            etichetta({
                .text = boost::replace_all_copy(testo("INTRO_SELECT_LEVEL"), "%d", level),
                .font_size = 15,
                .color = LEVEL,
            })
        )
    ));
    // Frames and names are recorded for filled rows alone, so choose checks character_in before it
    // touches either array.
    _slot_frames[size_t(slot)] = *made;
    return made;
}

// Rows and arrow keys both come through here. The slot is chosen before a double press starts the
// game, because _on_select_pressed works on selected_slot.
void CharacterSelectUI::press_slot(int slot, bool twice) {
    if (_starting) return;
    if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/click.wav", "selezione_pg");
    choose(slot);
    if (twice) _on_select_pressed();
}

// Takes -1 for no choice, which hides the right board, the figure and the buttons that need a
// character. Create stays visible as long as one slot is free.
void CharacterSelectUI::choose(int slot) {
    selected_slot = slot;
    for (int other = 0; other < NUM_SLOT; ++other) {
        if (!character_in(other)) continue;
        _slot_frames[size_t(other)]->style = slot_frame(other == slot ? "char_02" : "char_00");
        _slot_names[size_t(other)]->color = other == slot ? CHOSEN_NAME : NAME;
    }
    const CharacterSlotRecord* character = character_in(slot);
    _right_board->visible = _preview->visible = _shadow->visible = character != nullptr;
    _select->visible = _delete->visible = character != nullptr;
    _create->visible = first_slot(false) >= 0;
    if (!character) return;
    show_board(*character);
    // Clears the status line, so a message that should outlast a new list has to be set after
    // set_characters.
    set_status("", C_TEXT);
}

void CharacterSelectUI::show_board(const CharacterSlotRecord& character) {
    const int classe = classe_di_race(character.job);
    _class_name->text = nome_classe(classe);
    _calligraphy->picture = calligrafia(classe);
    for (Node* old : _portrait->children()) old->free();
    _portrait->add(medaglione(character.job, 72));
    _pages.show(pagine_evento(CLASSI[classe].descrizione));
    _stats->show({character.ht, character.iq, character.st, character.dx}, STAT_MAX);
    _preview->set_character(character.job, character.main_part, character.hair_part);
}

// ---- What the player wants ----

void CharacterSelectUI::_on_select_pressed() {
    if (_starting || !character_in(selected_slot)) return;
    // Set before the signal goes out: a listener that calls riattiva at once then has the last
    // word, and a second press can't emit again.
    _starting = true;
    show_boards(false);
    set_status("", C_TEXT);
    _preview->set_animation("intro_selected");
    character_selected.emit(selected_slot);
}

// The boards are shown before the rebuild, because show_boards also turns on the right one. With
// no characters left, choose then hides it again.
void CharacterSelectUI::riattiva() {
    _starting = false;
    show_boards(true);
    rebuild_slots();
}

void CharacterSelectUI::show_boards(bool visible) {
    _left_board->visible = _right_board->visible = _main_buttons->visible = visible;
}

// Takes the lowest free slot, whichever one is chosen.
void CharacterSelectUI::_on_create_pressed() {
    const int slot = first_slot(false);
    if (slot >= 0) create_character_requested.emit(slot);
}

bool CharacterSelectUI::world_key(const KeyEvent& event) {
    if (!event.pressed || !is_shown(this) || _starting || _message || _code_dialog) return false;
    if (event.key == Key::enter || event.key == Key::keypad_enter) {
        // A repeated Enter starts nothing but still counts as handled.
        if (!event.repeated) _on_select_pressed();  // it may still be held from the login
        return true;
    }
    const int way = event.key == Key::up ? -1 : event.key == Key::down ? 1 : 0;
    // Walks past empty slots: with characters in 0 and 3, down from 0 goes through 1 and 2 to 3.
    // There is no wrapping, so down from 3 runs off the end and the choice stays. For other keys
    // the step is 0, and the loop ends at once because selected_slot is -1 or a filled slot; keep
    // it so.
    int slot = selected_slot + way;
    while (slot >= 0 && slot < NUM_SLOT && !character_in(slot)) slot += way;
    if (way == 0 || !character_in(slot)) return false;
    press_slot(slot, false);
    return true;
}

// Escape closes the code dialog first, and leaves the screen if none is open. During a start it is
// passed on.
bool CharacterSelectUI::esc_premuto() {
    if (!is_shown(this) || _starting) return false;
    if (_code_dialog) _chiudi_conferma();
    else _on_back_pressed();
    return true;
}

// ---- Deleting takes the account's private code ----

void CharacterSelectUI::_show_delete_confirm(int slot) {
    if (!character_in(slot)) return;
    _chiudi_conferma();
    // The slot is copied here, so the dialog stays tied to the character it was opened for even if
    // the choice changes. Enter in the field and the OK button share this path.
    const auto accept = [=, this] { _accetta_codice(slot); };
    const Place near_top = {.parent_point = {0.5f, 0}, .own_point = {0.5f, 0}, .offset = {0, 40}};
    // Leaves 16 units on each side of a narrow screen: 400 wide gives 368.
    const float width = std::min(520.0f, screen.size.x - 32);
    add(_code_dialog = buio(0.6f)(tavola({.place = near_top, .min_size = {width, 0}})(column{.gap = 12}(
            titolo({.text = testo("INPUT_PRIVATE_CODE_DIALOG_TITLE"), .font_size = 22}),
            etichetta({
                .text = testo("INPUT_PRIVATE_CODE_DIALOG_DESCRIPTION"),
                .font_size = 18,
                .color = C_TEXT,
                .align = Align::centre,
                .wrap = true,
            }),
            _code = campo(
                {
                    .most_characters = MOST_CODE,
                    .masked = true,
                    .submitted = {this, [=](const std::string&) { accept(); }},
                },
                "ambra/icon_lock_14.png"
            ),
            row{.place = centred, .gap = 14}(
                risposta("conferma", testo("UI_OK"), {this, accept}),
                risposta("indietro", interfaccia("CANCEL"), {this, &CharacterSelectUI::_chiudi_conferma})
            )
        ))));
    screen.focus = _code;
}

// The reference is not reset here. The checks of _code_dialog in world_key and esc_premuto count
// on a Ref being empty once its object is freed.
void CharacterSelectUI::_chiudi_conferma() {
    if (_code_dialog) _code_dialog->free();
}

void CharacterSelectUI::_accetta_codice(int slot) {
    // Copied because the field belongs to the dialog, which is freed before the code is sent. An
    // empty code leaves the dialog open.
    const std::string code = _code->text;
    if (code.empty()) return;
    platform.hide_keyboard();
    _chiudi_conferma();
    // The list may have been replaced while the dialog was open, so the slot is looked up again.
    if (!character_in(slot)) return mostra_messaggio(testo("SELECT_EMPTY_SLOT"));
    // Shown before the signal, so that a listener answering at once with its own message replaces
    // this one and not the reverse.
    mostra_messaggio(testo("SELECT_DELEING"));
    delete_character_requested.emit(slot, code);
}

// ---- Messages ----

void CharacterSelectUI::mostra_messaggio(const std::string& message) {
    if (_message) _message->free();
    _message = PopupIntro::popup(*this, message);
}

void CharacterSelectUI::set_status(const std::string& message, Color color) {
    _status->text = message;
    _status->color = color;
}

// ---- Layout ----

void CharacterSelectUI::arrange() {
    // On a low screen the slots give way, and the empty ones most. Each gets its height only once: any change would lay
    // out the screen again in the next frame.
    std::vector<Control*> slots = _slots->children<Control>();
    const auto filled = [](const Control* slot) { return dynamic_cast<const PressablePanel*>(slot) != nullptr; };
    // Filled rows come first in this local list so that they take their share first; the order on
    // the screen doesn't change.
    const auto first_empty = std::ranges::partition(slots, filled).begin();
    // What the slots may share: the free height less all that the left board needs, with the
    // slots' own present heights added back in the loop below.
    float room = size().y - margini_sicuri().both().y - kept_below(*_left_board, 0) - _left_board->wanted_size().y;
    for (const Control* slot : slots) room += slot->wanted_size().y;
    for (auto slot = slots.begin(); slot != slots.end(); ++slot) {
        const float least = slot < first_empty ? LEAST_SLOT_HEIGHT : LEAST_EMPTY_HEIGHT;
        // Each slot gets an equal part of what is left. With 250 for two filled and three empty
        // rows, 250 / 5 = 50 is raised to 56, then 194 / 4 = 48 is raised to 56 too, and the
        // remaining 138 gives each empty row 46.
        const float height = std::floor(room / float(slots.end() - slot));
        (*slot)->min_size = Vec2(0, std::clamp(height, least, SLOT_HEIGHT));
        room -= (*slot)->wanted_size().y;
    }
    // Runs after the heights are set, so the boards are laid out with the new ones.
    CharacterStage::arrange();
}

namespace {

constexpr float ROOM_FOR_ONE = 280, ROOM_FOR_TWO = 500;  // buttons
constexpr float ROOM_BESIDE_BOARD = 800;                 // for both: so wide is the screen then

}  // namespace

// On a narrow screen the buttons stand below the right board, and on a narrower one below both.
float CharacterSelectUI::kept_below(const Control& board, float between) const {
    constexpr float BUTTONS_HEIGHT = 62, GAP = 8;
    // The left board gives way by the width of the whole screen, the right one by the space
    // between the boards. On a screen 900 wide with 250 between them, the left keeps its full
    // height and the right leaves 70 below it.
    const bool stays_free = &board == _left_board ? size().x >= ROOM_BESIDE_BOARD : between >= ROOM_FOR_ONE;
    return stays_free ? 0 : BUTTONS_HEIGHT + GAP;
}

Rect CharacterSelectUI::arrange_figure(Rect centre) {
    constexpr float GAP = 12, STATUS_HEIGHT = 28, ABOVE_BUTTONS = 34;
    const bool narrow = centre.size.x < ROOM_FOR_ONE;
    // Side by side the buttons need 300 + 14 + 170 = 484, which fits in ROOM_FOR_TWO. When they
    // stand below a board there is room for both again, so a narrow centre also gets two columns.
    const bool beside = narrow || centre.size.x >= ROOM_FOR_TWO;
    const float middle = centre.position.x + centre.size.x / 2;
    // Has to be set before the wanted size is read, since that depends on the number of columns.
    _main_buttons->columns = beside ? 2 : 1;
    const Vec2 buttons = _main_buttons->wanted_size();
    const float buttons_top = centre.end().y - buttons.y;
    const bool below_both = size().x < ROOM_BESIDE_BOARD;
    // Three cases: the middle of the screen when the buttons stand below both boards, the middle
    // of the space right of the left board when they stand below the right one, else the middle of
    // the centre.
    const float buttons_middle = below_both ? size().x / 2 : narrow ? (centre.position.x - GAP + size().x) / 2 : middle;
    _main_buttons->place = exactly({{buttons_middle - buttons.x / 2, buttons_top}, buttons});
    const float status_top = buttons_top - ABOVE_BUTTONS;
    _status->place = exactly({{centre.position.x, status_top}, {centre.size.x, STATUS_HEIGHT}});
    const float top = centre.position.y + size().y * 0.14f;
    // The figure gets what is left above the status line. With the buttons' top at 600, the status
    // line runs from 566 to 594 and the figure's space ends at 562.
    return {{centre.position.x, top}, {centre.size.x, status_top - 4 - top}};
}
