/*
 * Lets the player put together a new character and name it. A choice runs down a chain, from class
 * to sex to shape, and each step resets the ones below it; the last one puts the figure on the
 * stage. Confirming checks the name, locks the controls, plays an animation and then emits
 * create_confirmed. _in_creazione stays true after that until setup, on_create_failed or
 * _on_cancel ends the creation. The layout part places the name and buttons between the boards or
 * below them, and lifts them above an on-screen keyboard.
 */
#include "src/UI/Intro/character_create_ui.h"

#include <algorithm>
#include <numeric>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/text/trim.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/network_manager.h"
#include "src/UI/Intro/class_stats.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Intro/kingdom_row.h"
#include "src/UI/Intro/popup_intro.h"
#include "src/UI/Intro/pressable_panel.h"

using namespace IntroStyle;

namespace {

constexpr int NOME_MAX = 12;
constexpr double ATTESA_CREAZIONE = 1.5;  // the figure shows how glad it is

BoxStyle card_frame(bool chosen) {
    return stile_9(chosen ? "ambra/slot_char_02.png" : "ambra/slot_char_00.png", 8, {10, 5});
}

}  // namespace

// ---- What it is made of ----

CharacterCreateUI::CharacterCreateUI(const NetworkManager& session)
    : CharacterStage({.name = "CharacterCreateUI"}), _session(session) {
    add(_left_board = choices_board());
    add(_right_board = description_board());
    add(_bottom = name_and_buttons());
    // Has to follow the three boards, since it writes to the name field, the cards and the buttons
    // they create.
    setup(0);
}

std::unique_ptr<Control> CharacterCreateUI::choices_board() {
    // The player chooses by pressing; code only shows what holds, so a press never lets the chosen one go.
    const auto toggle = [this](const char* kind, const char* tooltip, auto choose, auto what) {
        return bottone_immagine(
            fill_text("create/%s_btn", kind),
            {.min_size = {60, 60}, .tooltip = testo(tooltip), .pressed = {this, choose, what}}
        );
    };
    constexpr auto SEX = &CharacterCreateUI::_select_sex;
    constexpr auto SHAPE = &CharacterCreateUI::_select_shape;
    auto kingdom = std::make_unique<KingdomRow>();
    return panel{.style = stile_pannello("ambra/panel_sel_left.png")}(column{.gap = 6}(
        titolo({.text = testo("CHARACTER_CREATE_MODE"), .font_size = 22}),
        _kingdom = std::move(kingdom),
        each(NUM_CLASSI, [this](int classe) { return class_card(classe); }),
        riga(),
        row{.place = centred, .gap = 2}(
            _sexes[0] = toggle("sex_m", "CHARACTER_CREATE_MALE", SEX, false),
            _sexes[1] = toggle("sex_w", "CHARACTER_CREATE_FEMALE", SEX, true),
            space{.min_size = {4, 0}},
            _shapes[0] = toggle("shape1", "CHARACTER_CREATE_APPEARANCE1", SHAPE, 0),
            _shapes[1] = toggle("shape2", "CHARACTER_CREATE_APPEARANCE2", SHAPE, 1)
        )
    ));
}

std::unique_ptr<Control> CharacterCreateUI::class_card(int classe) {
    // The cards are not among the controls that _abilita disables, so the press itself is ignored
    // during a creation. Otherwise the race could change before create emits it.
    const auto pressed = [=, this](bool) {
        if (!_in_creazione) _select_job(classe);
    };
    auto card = std::make_unique<PressablePanel>(
        panel{.min_size = {0, 66}, .style = card_frame(false)},
        Callback<void(bool twice)>(this, pressed)
    );
    card->add(row{.gap = 12}(
        medaglione(CLASSI[classe].razze[0], 54),
        etichetta({.share = 1, .text = nome_classe(classe), .font_size = 20, .color = C_TEXT, .ellipsis = true})
    ));
    // _select_job and _select_sex reach the cards by class number, so the place in _cards must
    // match the index in CLASSI.
    _cards[size_t(classe)] = *card;
    return card;
}

std::unique_ptr<Control> CharacterCreateUI::description_board() {
    const auto turn = [this](const char* picture, int way) {
        return bottone_immagine(picture, {.min_size = {56, 40}, .pressed = {this, [=, this] { _pages.turn(way); }}});
    };
    auto stats = std::make_unique<ClassStats>(
        ClassStats::Keys{"CREATE_HP", "CREATE_SP", "CREATE_ATT_GRADE", "CREATE_DEX_GRADE"},
        ClassStats::Keys{"STAT_TOOLTIP_CON", "STAT_TOOLTIP_INT", "STAT_TOOLTIP_STR", "STAT_TOOLTIP_DEX"}
    );
    return panel{.style = stile_pannello("ambra/panel_sel_right.png")}(column{.gap = 8}(
        _class_name = titolo({.font_size = 22}),
        _calligraphy = picture_box{.min_size = {0, 80}, .fit = Fit::keep},
        panel{.min_size = {0, 150}, .pointer = Pointer::ignore, .style = stile_inset("ambra/inset_320x106.png")}(
            column{.gap = 6}(
                _pages.text = etichetta({
                    .share = 1,
                    .text = "",
                    .font_size = 17,
                    .color = C_TEXT,
                    .upright = Upright::top,
                    .wrap = true,
                }),
                row{.place = pinned({1, 0.5f}), .gap = 6}(
                    _pages.previous = turn("create/prev_btn", -1),
                    _pages.next = turn("create/next_btn", 1)
                )
            )
        ),
        _stats = std::move(stats)
    ));
}

std::unique_ptr<Grid> CharacterCreateUI::name_and_buttons() {
    // The number of columns is left to arrange_figure, which stacks the two rows or puts them side
    // by side.
    return grid{.gap = 24, .row_gap = 12}(
        row{.share = 1, .gap = 14}(
            etichetta({.text = interfaccia("CREATE_NAME"), .font_size = 20, .color = C_GOLD}),
            _name_input = campo(
                {
                    .share = 1,
                    .most_characters = NOME_MAX,
                    .align = Align::centre,
                    .submitted = {this, [this](const std::string&) { _on_confirm(); }},
                },
                "ambra/icon_user_14.png"
            )
        ),
        row{.place = centred, .gap = 40}(
            _confirm = bottone_immagine(
                "create/addcharacter_btn",
                {
                    .min_size = {213, 60},
                    .tooltip = interfaccia("CREATE_CREATE"),
                    .pressed = {this, &CharacterCreateUI::_on_confirm},
                }
            ),
            _cancel = bottone_immagine(
                "create/cancel_btn",
                {
                    .min_size = {127, 60},
                    .tooltip = interfaccia("CANCEL"),
                    .pressed = {this, &CharacterCreateUI::_on_cancel},
                }
            )
        )
    );
}

void CharacterCreateUI::setup(int slot) {
    _slot = slot;
    // A creation still waiting is stopped first, or it would emit later with the new slot and the
    // choices reset below.
    end_creation();
    if (_message) _message->free();
    _name_input->text = "";
    _abilita(true);
    const int kingdom = std::clamp(_session.last_empire, 0, NUM_REGNI);
    _background->picture = tex(REGNI[kingdom].sfondo);
    _kingdom->show(kingdom);
    _select_job(0);
}

// ---- Choosing ----

void CharacterCreateUI::_select_job(int job) {
    // A number out of range is brought to the nearest class, so the lookups in CLASSI and _cards
    // stay within bounds.
    _classe = std::clamp(job, 0, NUM_CLASSI - 1);
    for (int classe = 0; classe < NUM_CLASSI; ++classe) _cards[size_t(classe)]->style = card_frame(classe == _classe);
    const Classe& chosen = CLASSI[_classe];
    _class_name->text = nome_classe(_classe);
    _calligraphy->picture = calligrafia(_classe);
    _pages.show(pagine_evento(chosen.descrizione));
    _stats->show(chosen.stat, std::accumulate(chosen.stat.begin(), chosen.stat.end(), 0));
    // Goes on to _select_shape(0), which shows the figure. A new class thus begins as male with
    // the first shape, whatever was chosen before.
    _select_sex(false);
}

void CharacterCreateUI::write_name(const std::string& char_name) { _name_input->text = char_name; }

// A negative second race means that the class has no female one: {8, -1} gives 8 even while _donna
// is set. The cards need this, as _donna is shared by classes that have both and classes that do
// not.
int CharacterCreateUI::race_of(int classe) const {
    const auto& [male, female] = CLASSI[classe].razze;
    return _donna && female >= 0 ? female : male;
}

void CharacterCreateUI::_select_sex(bool donna) {
    // The wish is dropped if the chosen class has no female race, and the male button is then the
    // one shown as pressed.
    _donna = donna && CLASSI[_classe].razze[1] >= 0;
    _sexes[0]->down = !_donna;
    _sexes[1]->down = _donna;
    // The faces of all classes follow the sex, not just that of the chosen one.
    for (int classe = 0; classe < NUM_CLASSI; ++classe)
        _cards[size_t(classe)]->descendant<PictureBox>("Faccia")->picture = faccia(race_of(classe));
    _select_shape(0);
}

void CharacterCreateUI::_select_shape(int shape) {
    _shape = std::clamp(shape, 0, 1);
    for (int i = 0; i < 2; ++i) _shapes[size_t(i)]->down = i == _shape;
    _preview->set_character(race_of(_classe), u32(_shape));
}

void CharacterCreateUI::_abilita(bool on) {
    // The class cards are missing here because they check _in_creazione themselves.
    for (const Ref<Button>& one : {_confirm, _cancel, _sexes[0], _sexes[1], _shapes[0], _shapes[1]})
        one->disabled = !on;
    _name_input->read_only = !on;
    _pages.set_disabled(!on);
}

// ---- Creating ----

void CharacterCreateUI::_on_confirm() {
    // Enter or a second press must not start another creation while one is under way.
    if (_in_creazione) return;
    const std::string wanted = trimmed(*_name_input->text);
    if (wanted.empty()) return _messaggio(testo("CREATE_INPUT_NAME"));
    // The forbidden text is looked for anywhere in the name, not just at its start, and in exactly
    // that spelling.
    if (wanted.find(testo("CREATE_GM_NAME")) != wanted.npos) return _messaggio(testo("CREATE_ERROR_GM_NAME"));
    // The task is kept so that end_creation can stop it during the wait.
    _creating = create(wanted);
}

// The name is taken by value because it is used after the wait, when the caller's string is gone.
Task CharacterCreateUI::create(std::string char_name) {
    platform.hide_keyboard();
    if (screen.focus == _name_input) screen.focus = nullptr;
    _in_creazione = true;
    _abilita(false);
    _preview->set_animation("intro_selected");
    co_await seconds(ATTESA_CREAZIONE);
    // Race and shape are read after the wait; they are still the confirmed ones, as the controls
    // have been locked since.
    create_confirmed.emit(_slot, char_name, race_of(_classe), _shape);
}

// Leaves the controls locked. setup unlocks them, or _on_message_closed once the player has read
// why it failed.
void CharacterCreateUI::end_creation() {
    _in_creazione = false;
    _creating.stop();
}

void CharacterCreateUI::on_create_failed(int tipo) {
    constexpr int NAME_TAKEN = 1;
    end_creation();
    _messaggio(testo(tipo == NAME_TAKEN ? "CREATE_EXIST_SAME_NAME" : "CREATE_FAILURE"));
}

void CharacterCreateUI::_messaggio(const std::string& message) {
    // The message before is removed, so that two never lie on top of each other.
    if (_message) _message->free();
    _message = PopupIntro::popup(*this, message, {this, &CharacterCreateUI::_on_message_closed});
}

void CharacterCreateUI::_on_message_closed() {
    _abilita(true);
    _preview->set_animation("intro_wait");
}

void CharacterCreateUI::_on_cancel() {
    // Stops the wait as well, so no create_confirmed can follow the cancellation.
    end_creation();
    platform.hide_keyboard();
    create_cancelled.emit();
}

bool CharacterCreateUI::esc_premuto() {
    if (!is_shown(this)) return false;
    // During a creation the key is taken but does nothing, just as the cancel button is disabled
    // then.
    if (!_in_creazione) _on_cancel();
    return true;
}

// ---- Layout ----

float CharacterCreateUI::keyboard_lift() const { return screen.focus == _name_input ? altezza_tastiera() : 0; }

void CharacterCreateUI::update(double) {
    if (!is_shown(this)) return;
    // Every choice takes the keyboard away from the name. A phone's would cover half of them.
    if (!platform.mobile && !screen.focus && !_in_creazione) screen.focus = _name_input;
    // arrange_figure stores the lift it used, so a keyboard that slides in causes a new layout
    // until the two agree. Differences of up to 1 are let pass.
    if (std::abs(keyboard_lift() - _keyboard_lift) > 1) layout_changed(*this);
}

namespace {

// On a narrow screen the name stands beside the buttons, and the boards above both.
bool fits_between_boards(float between) {
    constexpr float BUTTONS_WIDTH = 360;
    return between >= BUTTONS_WIDTH;
}

}  // namespace

// Room is kept below the boards, 60 + 8 = 68, when less than 360 lies between them and the buttons
// have to go there.
float CharacterCreateUI::kept_below(const Control&, float between) const {
    constexpr float BUTTONS_HEIGHT = 60, GAP = 8;
    return fits_between_boards(between) ? 0 : BUTTONS_HEIGHT + GAP;
}

Rect CharacterCreateUI::arrange_figure(Rect centre) {
    constexpr float LEAST_WIDTH = 420, MOST_WIDTH = 700, GAP = 16, ROOM_WITH_KEYBOARD = 140;
    _keyboard_lift = keyboard_lift();
    const bool between = fits_between_boards(centre.size.x);
    // Must be set before wanted_size is asked, which depends on it.
    _bottom->columns = between ? 1 : 2;
    const Vec2 wanted = _bottom->wanted_size();
    // With 500 between the boards the width is 420. With 300 on a screen 800 wide it is 700, since
    // 720 is over the most. The wanted width wins if it is larger.
    const float width = between ? std::min(centre.size.x, LEAST_WIDTH) : std::min(size().x * 0.9f, MOST_WIDTH);
    const Vec2 bottom = {std::max(wanted.x, width), wanted.y};
    const float bottom_top = centre.end().y - _keyboard_lift - bottom.y;
    // Centred on the middle, even when wider than it: 700 in a gap of 300 that starts at 250
    // begins at 250 - 200 = 50.
    _bottom->place = exactly({{centre.position.x + (centre.size.x - bottom.x) / 2, bottom_top}, bottom});
    const float top = centre.position.y + size().y * 0.08f;
    // With the keyboard up the figure ends at a fixed height, not above the lifted name, or it
    // would shrink to almost nothing: with an end at 700, a lift of 300 and a bottom 132 high, 560
    // instead of 252.
    const float end = _keyboard_lift > 0 ? centre.end().y - ROOM_WITH_KEYBOARD : bottom_top - GAP;
    return {{centre.position.x, top}, {centre.size.x, end - top}};
}
