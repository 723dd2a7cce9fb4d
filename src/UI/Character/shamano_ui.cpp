/*
 * Shows the player's companion on two pages: portrait, skills and worn items on one, the skill
 * book and the changes of name, sex and skills on the other. The companion's state is read here
 * but not changed. Buttons check what they can, then emit a signal with the wish, and the window
 * is redrawn when the companion reports a change. Before it is shown, follow has to be called,
 * because the handlers and the countdown read through the pointers set there.
 */
#include "src/UI/Character/shamano_ui.h"

#include <cmath>

#include "engine/core/tree.h"
#include "src/Rules/companion_prices.h"
#include "src/Services/asset_io.h"
#include "src/Services/items.h"
#include "src/Services/skill_icon.h"
#include "src/UI/Character/companion_skill_choice.h"
#include "src/UI/Character/companion_texts.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;
using LocaleClient::interfaccia;

namespace {

constexpr float WIDTH = 532, CELL = COMPANION_CELL, STEP = CELL + 4;
constexpr Color NOT_LEARNED = {0.45f, 0.45f, 0.45f}, IN_USE = {0.3f, 1, 0.3f}, NOT_IN_USE = {1, 0.3f, 0.25f};
constexpr Color UNCHANGED = {};

// Cells of the second page, among the companion's items.
enum { FIRST_GIVEN = 6, NAME_ITEM = 7, SEX_ITEM, RESET_ITEM, BOOK };
constexpr int GRAND_MASTER_ITEM = 50513;

// The last number stretches the height alone: 2 gives a place 46 wide and 92 high, for an item of
// two cells.
constexpr Rect square(float x, float y, float cells_high = 1) { return {{x, y}, {CELL, cells_high * CELL}}; }

Picture face(const char* file) { return AssetIO::picture(fill_text("Assets/Textures/UI/%s.png", file)); }

// Works on a copy, so the theme's own button keeps its padding. Without padding the "+" has the
// whole of its 22 by 22 button.
ButtonStyle small_button() {
    ButtonStyle style = theme.button;
    for (ButtonStyle::Look* look : {&style.normal, &style.hover, &style.pressed, &style.disabled})
        look->box.padding = 0;
    return style;
}

}  // namespace

// ---- What it is made of ----

ShamanoUI::ShamanoUI() : DraggableWindow({.name = "ShamanoUI", .place = pinned({0.5f, 0}, {0, 30}), .visible = false}) {
    // Notes where the page is before handing on its ownership, since show_page needs to reach both
    // pages after they have gone into the window.
    const auto page = [](std::unique_ptr<Control> made, Ref<Control>& known) {
        known = *made;
        return made;
    };
    auto& whole = add(
        board{.title = interfaccia("TEKRO_BUFF_TITLE_MAIN_BOARD"), .close = {this, &ShamanoUI::hide_window}}
    );
    // Both pages share one space with a fixed least height, and show_page lets one of them be seen
    // at a time, so the tabs below keep their place.
    whole.add(column{.min_size = {WIDTH, 0}, .gap = 8}(
        space{.min_size = {0, 288}}(page(skills_page(), _skills_page), page(improvement_page(), _improvement_page)),
        row{.gap = 12}(
            tabs{
                .titles = {interfaccia("TEKRO_BUFF_TITLE_SKILLS"), interfaccia("TEKRO_BUFF_TITLE_IMPROVE_CHANGE")},
                .changed = {this, &ShamanoUI::show_page},
            },
            _hint = label{.share = 1, .color = GOLD, .ellipsis = true}
        )
    ));
    // The cells are filled in while skills_page runs, so their buttons can't be widened before the
    // column above is made.
    for (const SkillCell& cell : _skills) widen_for_fingers(*cell.raise, 4);
    _choice = &add<CompanionSkillChoice>();
    // The mode given on opening comes back with the choice, so one handler serves both uses: RESET
    // asks for the skill to be forgotten, the other mode for it to be learned further.
    _choice->chosen.connect(this, [this](CompanionSkillChoice::Modo modo, int skill) {
        wished.emit(modo == CompanionSkillChoice::RESET ? RESET_SKILL : LEARN_GRAND_MASTER, u32(skill), 0);
    });
    // It writes to the hint and to both pages, so it has to wait until all of them exist.
    show_page(0);
}

// Builds the head of the first page and keeps references to the parts that _aggiorna fills in.
// Until then the face is an empty one and the texts are blank.
std::unique_ptr<Control> ShamanoUI::portrait() {
    return row{.gap = 12}(
        panel{.place = centred, .pointer = Pointer::ignore, .style = slot_bar()}(
            _face =
                picture_box{
                    .min_size = {56, 56},
                    .picture = face("International_patch_2/tekro/buffnpc/icon_face_empty"),
                    .fit = Fit::keep,
                }
        ),
        column{.share = 1}(
            row{}(_name = label{.share = 1, .font_size = 16, .color = GOLD, .ellipsis = true}, _level = label{}),
            _exp_bar = bar({0.35f, 0.6f, 0.9f}, {0.15f, 0.3f, 0.55f}),
            _exp = small_text("")
        ),
        column{.gap = 6}(
            _summon =
                button{
                    .min_size = {130, 28},
                    .text = interfaccia("TEKRO_BUFF_BUTTON_SUMMON"),
                    .pressed = {this, &ShamanoUI::summon},
                },
            button{
                .min_size = {130, 28},
                .text = interfaccia("TEKRO_BUFF_BUTTON_EXPORT"),
                .pressed = {this, &ShamanoUI::esporta},
            }
        )
    );
}

std::unique_ptr<Control> ShamanoUI::skills_page() {
    // A rectangle's position in this list is its cell number, so the order matters. Cell 0 lies at
    // the lower left, 1 at the upper right, 2 below that and twice as high, 3 at the upper left.
    const std::vector<Rect> worn = {square(0, STEP), square(STEP, 0), square(STEP, STEP, 2), square(0, 0)};
    return column{.gap = 8}(
        portrait(),
        barra_orizzontale{}(
            label{.text = interfaccia("TEKRO_BUFF_TITLE_SKILLS"), .font_size = 13, .align = Align::centre}
        ),
        row{}(_points = label{.share = 1}, _intelligence = label{}),
        row{}(
            row{.share = 1, .gap = 12}(each(int(_skills.size()), [this](int place) { return skill_cell(place); })),
            _worn = item_grid{.places = worn, .pressed = {this, &ShamanoUI::press_item}}
        )
    );
}

// Fills the entry in _skills while building, so that show_skill and update can change the parts
// later. The level, the countdown and the "+" are children of the icon button and lie on top of
// it. The same place number is bound to all three handlers and indexes both the list of skill
// numbers and the companion's own skills.
std::unique_ptr<Control> ShamanoUI::skill_cell(int place) {
    SkillCell& made = _skills[size_t(place)];
    return column{.gap = 2}(
        made.icon =
            button{
                .min_size = Vec2(CELL),
                .icon = skill_icon(CompanionState::SKILLS[size_t(place)]),
                .icon_size = Vec2(CELL - 6),
                .style = theme.slot,
                .pressed = {this, &ShamanoUI::describe_skill, place},
            }(made.level = number_in_corner(),
              made.wait = label{.place = centred, .font_size = 20, .outline = 5, .outline_color = {0, 0, 0}},
              made.raise =
                  button{
                      .place = pinned({1, 0}, {6, -6}),
                      .min_size = {22, 22},
                      .text = "+",
                      .style = small_button(),
                      .pressed = {this, &ShamanoUI::raise_skill, place},
                  }),
        made.use =
            button{
                .min_size = {CELL, for_fingers(22, 28)},
                .text = "OFF",
                .style = theme.flat_button,
                .pressed = {this, &ShamanoUI::switch_skill, place},
            }
    );
}

// The item grid starts at the page's own corner, so its rectangles use the same coordinates as the
// labels and buttons around them. Its numbering starts at FIRST_GIVEN: the first rectangle is cell
// 6, the three below are 7 to 9 for name, sex and reset, and the fifth is cell 10 with the book.
// Moving an entry in the list would part an item from its button.
std::unique_ptr<Control> ShamanoUI::improvement_page() {
    constexpr float BOOK_ROW = 40, COLUMN = WIDTH / 3, CHANGE_ROW = 150, BOOK_AT = 96;
    constexpr float FIRST = BOOK_AT + 1.5f * STEP;
    // Centres a cell in its third of the width: for the middle column 177.3 * 1.5 - 23 = 243.
    const auto changing = [](int column) { return square(COLUMN * (float(column) + 0.5f) - CELL / 2, CHANGE_ROW); };
    // In the order of their numbers: one beside the book, the three below, the book, and one on its other side.
    const std::vector<Rect> cells = {
        square(FIRST, BOOK_ROW),
        changing(0),
        changing(1),
        changing(2),
        square(FIRST + STEP, BOOK_ROW),
        square(FIRST + 2 * STEP, BOOK_ROW),
    };
    // The handler is passed as a pointer to a member function, so the same description serves the
    // book and the three changes.
    const auto use_button = [this](const char* what, Vec2 corner, void (ShamanoUI::*use)()) {
        return button{
            .name = what,
            .place = top_left(corner),
            .min_size = {100, 28},
            .text = interfaccia("TEKRO_BUFF_BUTTON_TEXT_USE"),
            .pressed = {this, use},
        };
    };
    // One third of the page, with the title in the 26 pixels above the cell and the button 10
    // below it, at 150 + 46 + 10 = 206. The button's place is measured within the column, not the
    // page.
    const auto change = [&](int column, const char* title, void (ShamanoUI::*use)()) {
        const float left = COLUMN * float(column);
        return space{.place = top_left({left, 0}), .min_size = {COLUMN, 280}}(
            label{
                .place = stretched({0, 0}, {1, 0}, {0, CHANGE_ROW - 26, 0, -CHANGE_ROW}),
                .text = interfaccia(title),
                .color = GOLD,
                .align = Align::centre,
            },
            use_button(title, {(COLUMN - 100) / 2, CHANGE_ROW + CELL + 10}, use)
        );
    };
    return space{}(
        barra_orizzontale{.place = stretched({0, 0}, {1, 0}, {0, 0, 0, -17})}(
            label{.text = interfaccia("TEKRO_BUFF_TITLE_IMPROVE_CHANGE"), .font_size = 13, .align = Align::centre}
        ),
        change(0, "TEKRO_BUFF_CHANGE_NAME", &ShamanoUI::change_name),
        change(1, "TEKRO_BUFF_CHANGE_SEX", &ShamanoUI::change_sex),
        change(2, "TEKRO_BUFF_RESET_SKILL", &ShamanoUI::reset_skill),
        panel{.place = top_left({BOOK_AT, BOOK_ROW}), .pointer = Pointer::ignore, .style = slot_bar()}(
            _book = picture_box{.min_size = {CELL - 8, CELL - 2}, .fit = Fit::keep}(_book_level = number_in_corner())
        ),
        use_button("Book", {FIRST + 3 * STEP + 16, BOOK_ROW + 9}, &ShamanoUI::read_book),
        _given =
            item_grid{
                .place = top_left({0, 0}),
                .places = cells,
                .first = FIRST_GIVEN,
                .pressed = {this, &ShamanoUI::press_item},
            }
    );
}

// Just the addresses are kept, so both objects must outlive their use by this window. The call at
// the end is needed to show the state as it is now, because the signal reports later changes
// alone.
void ShamanoUI::follow(const PlayerItems& items, PlayerCompanion& companion) {
    _items = &items;
    _companion = &companion;
    companion.changed.connect(this, &ShamanoUI::_aggiorna);
    _aggiorna();
}

// ---- Opening and closing ----

void ShamanoUI::show_window() {
    _hint->text = "";
    DraggableWindow::show_window();
}

void ShamanoUI::hide_window() {
    // Otherwise a choice left open would be there again the next time the window is shown.
    _choice->visible = false;
    DraggableWindow::hide_window();
}

// The key closes one thing at a time: first the choice, if it is open, and with the next press
// whatever the base class does. Returning true reports that the key has been used.
bool ShamanoUI::esc_premuto() {
    if (!_choice->visible) return DraggableWindow::esc_premuto();
    _choice->visible = false;
    return true;
}

// ---- What shows ----

void ShamanoUI::show_page(int page) {
    _skills_page->visible = page == 0;
    _improvement_page->visible = page == 1;
    _hint->text = "";  // about something on the other one
}

// Redraws all that depends on the companion's state, whatever has changed. Without a companion the
// texts go blank and the bar goes to 0, but the parts stay where they are.
void ShamanoUI::_aggiorna() {
    const CompanionState& his = **_companion;
    const auto if_there = [&](const std::string& text) { return his.exists ? text : ""; };
    // A next_exp of 0 would divide by zero, so it counts as no progress. With 250 of 1000 this is
    // 25, and the bar takes the same number.
    const double percent = his.next_exp > 0 ? 100.0 * double(his.exp) / double(his.next_exp) : 0;
    const Picture portrait = his.exists ? face(his.sex == 0 ? "icon/face/shaman_m" : "icon/face/shaman_w") : Picture();
    // Without a companion the picture is empty and the face shown last stays; at first that is the
    // empty one from portrait().
    if (portrait) _face->picture = portrait;
    _name->text = if_there(his.name);
    _level->text = if_there(std::to_string(his.level));
    _exp_bar->value = his.exists ? float(percent) : 0;
    _exp->text = if_there(
        filled("TEKRO_BUFF_HOVER_EXP_INFO", std::to_string(his.exp), std::to_string(his.next_exp), percent)
    );
    _points->text = if_there(filled("TEKRO_BUFF_SKILLPOINTS", his.skill_points));
    _intelligence->text = if_there(filled("TEKRO_BUFF_INTELLIGENCE", his.intelligence));
    _summon->text = interfaccia(his.summoned ? "TEKRO_BUFF_BUTTON_UNSUMMON" : "TEKRO_BUFF_BUTTON_SUMMON");
    for (size_t place = 0; place < _skills.size(); ++place) show_skill(place);
    show_book();
}

void ShamanoUI::show_skill(size_t place) {
    constexpr int LEARNED_BY_POINTS = 20;  // from this level on only books help
    const CompanionState& his = **_companion;
    const CompanionSkill& skill = his.skills[place];
    const SkillCell& shown = _skills[place];
    shown.level->text = his.exists ? level_text(skill.level) : "";
    shown.icon->own_tint = his.exists && skill.level > 0 ? UNCHANGED : NOT_LEARNED;
    // The "+" needs a point to spend and a level below 20: at 19 it still shows, at 20 it is gone
    // however many points are left.
    shown.raise->visible = his.exists && his.skill_points > 0 && skill.level < LEARNED_BY_POINTS;
    // The value counts the other way round from what one might expect: 0 is switched on, anything
    // else is off.
    shown.use->text = !his.exists ? "" : skill.use == 0 ? "ON" : "OFF";
    shown.use->own_tint = skill.use == 0 ? IN_USE : NOT_IN_USE;
}

// The skill that lies there to be learned.
void ShamanoUI::show_book() {
    const auto& known = CompanionState::SKILLS;
    // An empty cell gives 0, and the item that lets the player choose gives its own number.
    // Whatever isn't found among the companion's skills leaves the picture and the level blank.
    const auto skill = std::ranges::find(known, _libro_vnum());
    const bool his_own = skill != known.end();
    _book->picture = his_own ? skill_icon(*skill) : Picture();
    // The skill numbers and the companion's skills are in the same order, so the position found in
    // one list is the index into the other.
    _book_level->text = his_own ? level_text((*_companion)->skills[size_t(skill - known.begin())].level) : "";
}

void ShamanoUI::update(double) {
    // Hidden, it has nothing to count down, and it also keeps away from the companion before
    // follow has been called.
    if (!visible) return;
    for (size_t place = 0; place < _skills.size(); ++place) {
        const double left = (*_companion)->skills[place].ready_at - now();
        // Rounded up, so 2.1 seconds left show as "3" and "1" stays until the time is over; then
        // the text goes blank.
        _skills[place].wait->text = left > 0 ? std::to_string(int(std::ceil(left))) : "";
    }
}

// 0: it is no book.
int ShamanoUI::_libro_vnum() const {
    // The item numbered 50300 carries its skill in the first socket, and without sockets it counts
    // as no book. Numbers from 50494 to 50511 hold the skill themselves: less 50400 they give 94
    // to 111. The grand master item comes back unchanged, because read_book compares with that
    // number to tell it apart.
    constexpr int ANY_SKILL = 50300, FIRST_BOOK = 50494, LAST_BOOK = 50511, BEFORE_SKILLS = 50400;
    const ItemRecord* book = _items->at({ItemPlace::companion, BOOK});
    if (!book) return 0;
    if (book->vnum == ANY_SKILL) return book->sockets.empty() ? 0 : int(book->sockets[0]);
    if (book->vnum == GRAND_MASTER_ITEM) return GRAND_MASTER_ITEM;
    return book->vnum >= FIRST_BOOK && book->vnum <= LAST_BOOK ? book->vnum - BEFORE_SKILLS : 0;
}

// ---- What the player does ----

bool ShamanoUI::is_missing() {
    // When there is no companion it also tells the player so, which makes it more than a plain
    // test. Handlers that should stay quiet look at exists themselves.
    if ((*_companion)->exists) return false;
    tell(*this, interfaccia("TEKRO_BUFF_POPUP_NOT_ACTIVE_SHAMAN"));
    return true;
}

void ShamanoUI::summon() {
    // The same wish goes out whether the companion is there or away; just the button's text
    // differs. The receiver has to know which of the two is meant.
    if (!is_missing()) wished.emit(SUMMON, 0, 0);
}

void ShamanoUI::raise_skill(int place) {
    // What is sent is the skill's place in the row, not its number; read_book sends the number
    // instead.
    if ((*_companion)->skill_points != 0) wished.emit(RAISE_SKILL, u32(place), 0);
}

void ShamanoUI::switch_skill(int place) {
    // The second value is the present state, not the wanted one, so the receiver has to turn it
    // round.
    if ((*_companion)->exists) wished.emit(SWITCH_SKILL, u32(place), u32((*_companion)->skills[size_t(place)].use));
}

void ShamanoUI::describe_skill(int place) {
    const CompanionSkill& skill = (*_companion)->skills[size_t(place)];
    const std::string name = LocaleClient::nome_abilita(CompanionState::SKILLS[size_t(place)], skill.grade());
    _hint->text = name + " " + level_text(skill.level);
}

// Both item grids report here. Empty cells are ignored; for others the hint shows the item's name
// and the signal carries the cell, not the item.
void ShamanoUI::press_item(int cell) {
    const ItemRecord* item = _items->at({ItemPlace::companion, cell});
    if (!item) return;
    _hint->text = item_name(item->vnum);
    item_used.emit(cell);
}

// An ordinary book names its skill, so the wish can go out at once. The grand master item doesn't,
// so the player has to choose first, and the choice opens only if at least one skill fits;
// otherwise he is told that none does.
void ShamanoUI::read_book() {
    if (is_missing()) return;
    constexpr auto LEARN = CompanionSkillChoice::GRAND_MASTER;
    const CompanionState& his = **_companion;
    const auto can_go_on = [](const CompanionSkill& skill) { return CompanionSkillChoice::fits(LEARN, skill); };
    const int book = _libro_vnum();
    if (book == 0) chat_info.emit(interfaccia("TEKRO_BUFF_CHAT_NO_SKILL_ITEM"));
    else if (book != GRAND_MASTER_ITEM) wished.emit(READ_BOOK, u32(book), 0);
    else if (std::ranges::any_of(his.skills, can_go_on)) _choice->apri(LEARN, his);
    else tell(*this, interfaccia("TEKRO_BUFF_POPUP_GRANDMASTER_NO_SKILLS"));
}

void ShamanoUI::change_name() {
    if (!(*_companion)->exists) return;
    // No wish goes out from here, because the new name is still to be given; whoever hears the
    // signal has to get it.
    if (has_item(NAME_ITEM)) new_name_wanted.emit();
    else chat_info.emit(interfaccia("TEKRO_BUFF_CHAT_NO_CHANGE_NAME_ITEM"));
}

void ShamanoUI::change_sex() {
    if (is_missing()) return;
    if (!has_item(SEX_ITEM)) return chat_info.emit(interfaccia("TEKRO_BUFF_CHAT_NO_CHANGE_SEX_ITEM"));
    // The item was looked for first, so the question isn't put to someone who couldn't go through
    // with it. The wish is sent from the answer's handler, not by this call.
    ask(*this, interfaccia("TEKRO_BUFF_QUESTION_BEFORE_CHANGE_SEX"), [this] { wished.emit(CHANGE_SEX, 0, 0); });
}

void ShamanoUI::reset_skill() {
    constexpr auto RESET = CompanionSkillChoice::RESET;
    const CompanionState& his = **_companion;
    if (!has_item(RESET_ITEM)) return chat_info.emit(interfaccia("TEKRO_BUFF_CHAT_NO_RESET_SKILL_ITEM"));
    const auto is_learned = [](const CompanionSkill& skill) { return CompanionSkillChoice::fits(RESET, skill); };
    // The choice opens only with something to choose from. If no skill fits, nothing happens and
    // no wish is sent.
    if (std::ranges::any_of(his.skills, is_learned)) _choice->apri(RESET, his);
}

void ShamanoUI::esporta() {
    if (is_missing()) return;
    std::string question = interfaccia("TEKRO_BUFF_QUESTION_BEFORE_EXPORT_1");
    // A cost of 0 counts as false, and the question is then asked without its second line.
    if (const i64 cost = export_cost((*_companion)->level))
        question += "\n" + filled("TEKRO_BUFF_QUESTION_BEFORE_EXPORT_3", grouped(cost));
    ask(*this, question, [this] { wished.emit(EXPORT, 0, 0); });
}
