/*
 * Shows one mission at a time and sends the player's answers to the server as command lines. Each
 * load function first clears everything through begin, then fills in what its own stage needs.
 * Only load_data starts the clock: it sets need_update, and count_down runs each frame until the
 * time is over. The three tick boxes are kept in a file for each character, rewritten whenever one
 * of them is toggled.
 */
#include "src/UI/Events/biolog_ui.h"

#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "engine/files/user_data.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr int ELIXIR = 71035, POTION = 30250;  // that he may add

Picture picture(const std::string& name) { return "Assets/Textures/UI/bio/" + name + ".png"; }
ButtonStyle looks(const std::string& first, const std::string& second, const std::string& third) {
    return picture_looks(picture(first), picture(second), picture(third));
}

// The server's content may have drawn the ground in another size.
Vec2 ground_size() {
    constexpr Vec2 WITHOUT_PICTURE = {314, 228};
    const Vec2 size = picture("bg").size();
    // A picture without a size gives an x of 0; the fallback then keeps room for the lines laid
    // out on the ground.
    return size.x > 0 ? size : WITHOUT_PICTURE;
}

std::unique_ptr<ItemGrid> slot(const std::string& ground, Color tint = {}) {
    const BoxStyle box = {.picture = picture(ground), .tint = tint};
    // Normal and hover share one box, so the slot looks the same under the pointer.
    return item_grid{.place = centred, .side = 42, .style = ButtonStyle{.normal = {box}, .hover = {box}}}();
}

// What can't be pressed yet doesn't answer the pointer.
ButtonStyle bonus_style(bool active) {
    ButtonStyle style = ClassicStyle::button_style();
    if (!active) style.hover = style.pressed = style.normal;
    return style;
}

// Reading and writing both get the name here, so they meet in the same file. Characters that file
// names can't hold become underscores: "A:B" gives "bio_A_B.cfg", and an empty name gives
// "bio_pg.cfg".
std::string file_of(const std::string& player) {
    std::string name = player.empty() ? "pg" : player;
    std::ranges::replace_if(
        name,
        [](char letter) { return std::string_view(":/\\?*\"|%<>").find(letter) != std::string_view::npos; },
        '_'
    );
    return "bio_" + name + ".cfg";
}

}  // namespace

BiologUI::BiologUI() : DraggableWindow({.name = "BiologUI", .place = centred, .visible = false}) {
    constexpr float BESIDE = 10, FIRST_LINE = 58, SECOND_LINE = 160;  // of the ground
    // Both edges hang from the top of the ground, hence the negative last inset: strip(4, 54)
    // reaches from 4 to 54 below it, 10 in from either side.
    const auto strip = [](float from, float to) { return stretched({0, 0}, {1, 0}, {BESIDE, from, BESIDE, -to}); };
    add(board{
        .title = testo("BIO_TITLE"),
        .close = {this, &BiologUI::hide_window},
        .sides = {12, 10},
    }(space{.min_size = ground_size()}(
        picture_box{.picture = picture("bg")},
        column{.place = strip(4, FIRST_LINE - 4), .gap = 2}(
            _mission_name = label{.share = 1, .color = GOLD, .align = Align::centre, .ellipsis = true},
            row{}(
                _notify_check =
                    button{
                        .tooltip = testo("BIO_CAN_GIVE_ITEM"),
                        .style = theme.check_box,
                        .down = true,
                        .toggled = {this, [this](bool) { write_checks(); }},
                    },
                _status_text = label{.share = 1, .align = Align::centre, .ellipsis = true}
            )
        ),
        space{.place = strip(FIRST_LINE + 4, SECOND_LINE - 4)}(deliveries()),
        space{
            .place = stretched({0, 0}, {1, 1}, {BESIDE, SECOND_LINE + 4, BESIDE, 4}),
        }(rewards())
    )));
    // Needs the controls that the tree above has put into the members, so it comes last.
    load_empty();
}

std::unique_ptr<Control> BiologUI::deliveries() {
    constexpr Color BRIGHT = {2, 1.7f, 1.3f};  // the golden cell's picture is dark
    auto mission = slot("gold_slot", BRIGHT);
    // The reference is taken while the pointer still owns the slot; further down it is moved into
    // the row.
    _mission_item = *mission;
    return row{.gap = 14}(
        column{
            .place = centred,
            .gap = 4}(std::move(mission), _mission_status_text = label{.min_size = {56, 20}, .align = Align::centre}),
        support(_supports[0], _ozut_check),
        support(_supports[1], _unut_check),
        column{.place = pinned({1, 0.5f}), .share = 1, .gap = 8}(
            button{
                .place = pinned({1, 0}),
                .style = looks("btn_shop_0", "btn_shop_1", "btn_shop_2"),
                .pressed = {this, &BiologUI::open_shop},
            },
            button{
                .place = pinned({1, 0}),
                .text = testo("BIO_GIVE_MISSION"),
                .ellipsis = true,
                .style = looks("btn_normal", "btn_hover", "btn_down"),
                .pressed = {this, &BiologUI::give_mission},
            }
        )
    );
}

// Fills both references as it builds: made.all lets show_supports hide the item together with its
// box, and check is what give_mission reads. The first support goes with _ozut_check, the second
// with _unut_check.
std::unique_ptr<Control> BiologUI::support(Support& made, Ref<Button>& check) {
    auto item = slot("grey_slot");
    made.item = *item;
    return made.all = column{.place = centred, .gap = 4}(
               std::move(item),
               check =
                   button{
                       .place = centred,
                       .min_size = {0, 20},
                       .style = theme.check_box,
                       .down = true,
                       .toggled = {this, [this](bool) { write_checks(); }},
                   }
           );
}

// The text and the buttons lie in the same space, since a mission uses one or the other: fixed
// bonuses are written out, those to choose from become buttons. Each button hands its index, from
// 0, to click_gift.
std::unique_ptr<Control> BiologUI::rewards() {
    const auto bonus = [this](int index) {
        return _bonus_buttons[size_t(index)] = button{
                   .share = 1,
                   .visible = false,
                   .font_size = FONT_SIZE,
                   .ellipsis = true,
                   .pressed = {this, &BiologUI::click_gift, index},
               };
    };
    return row{.gap = 8}(
        label{.min_size = {62, 0}, .text = testo("BIO_GIFT"), .font_size = FONT_SIZE, .color = GOLD},
        space{.share = 1}(
            _bonus_text = label{.font_size = FONT_SIZE, .wrap = true},
            column{.gap = 2}(each(BONUSES, bonus))
        )
    );
}

// ---- What shows ----

void BiologUI::show_window() {
    DraggableWindow::show_window();
    // Brings the time up to date at once, as it may have stood still while the window was hidden.
    count_down();
}

// Also the first step of begin, so nothing of an earlier mission outlives a new one. With
// need_update off, count_down leaves the status text alone.
void BiologUI::load_empty() {
    bio_level = bio_count = 0;
    bio_time = 0;
    need_update = can_select_bonus = false;
    show_item(0);
    show_supports(false);
    _mission_name->text = "-";
    _mission_status_text->text = _bonus_text->text = "";
    _status_text->text = testo("BIO_DONT_HAVE_MISSION");
    for (const auto& button : _bonus_buttons) button->visible = false;
}

// Clears before it looks the mission up. On an unknown level the window therefore stays empty with
// bio_level at 0, and the callers stop at the null.
const BiologMission* BiologUI::begin(int level, int count, i64 tempo) {
    load_empty();
    const BiologMission* mission = biolog_mission(level);
    if (!mission) return nullptr;
    bio_level = level;
    bio_count = count;
    bio_time = tempo;
    _mission_name->text = formatta("BIO_MISSION_TITLE", mission->level, item_name(mission->item));
    return mission;
}

void BiologUI::load_data(int level, int count, i64 tempo) {
    const BiologMission* mission = begin(level, count, tempo);
    if (!mission) return;
    need_update = true;
    // Once all the things are brought the stone is next: with a count of 5, 4 brought shows the
    // item and 5 shows the stone.
    show_item(count == mission->count ? mission->stone : mission->item);
    show_count(count, *mission);
    show_supports(true);
    show_bonuses(*mission);
    // Does nothing unless need_update is set, which therefore happens above.
    count_down();
}

void BiologUI::load_stone(int level) {
    const BiologMission* mission = begin(level, 0, 0);
    if (!mission) return;
    show_item(mission->stone);
    show_count(mission->count, *mission);
    show_bonuses(*mission);
    // This text stays, because begin has left need_update off and count_down won't write over it.
    _status_text->text = testo("BIO_FIND_STONE");
    if (!visible) show_window();
}

void BiologUI::load_gift(int level) {
    const BiologMission* mission = begin(level, 0, 0);
    if (!mission) return;
    // Must be set before offer_bonuses, which styles the buttons by it.
    can_select_bonus = true;
    show_item(mission->item);
    show_count(mission->count, *mission);
    offer_bonuses(*mission);
    _status_text->text = testo("BIO_CHOOSE_GIFT");
    if (!visible) show_window();
}

void BiologUI::show_item(int vnum) {
    const ItemRecord item = {.vnum = vnum};
    // For 0 it passes null instead of a record, as load_empty does when there is no mission.
    _mission_item->show(0, vnum ? &item : nullptr);
}

void BiologUI::show_count(int count, const BiologMission& mission) {
    _mission_status_text->text = fill_text("%d / %d", count, mission.count);
}

void BiologUI::show_supports(bool visible) {
    for (const auto& [support, vnum] : {std::pair(&_supports[0], ELIXIR), {&_supports[1], POTION}}) {
        const ItemRecord item = {.vnum = vnum};
        support->item->show(0, &item);
        // A support whose item has no icon stays hidden, even when the mission would show it.
        support->all->visible = visible && item_icon(vnum);
    }
}

void BiologUI::show_bonuses(const BiologMission& mission) {
    // Here can_select_bonus is still off, so the buttons only show what there will be to choose.
    if (mission.by_choice) return offer_bonuses(mission);
    std::vector<std::string> lines;
    // Names that apply turns into 0 are left out; if none remains, a text says so.
    for (const auto& [name, value] : mission.bonuses)
        if (const int type = TestiGioco::apply(name)) lines.push_back(TestiGioco::bonus(type, value));
    _bonus_text->text = lines.empty() ? testo("BIO_EMPTY_BONUS") : boost::join(lines, "\n");
}

void BiologUI::offer_bonuses(const BiologMission& mission) {
    // Takes what fits into the four buttons. Those beyond the mission's bonuses stay hidden, as
    // load_empty left them.
    for (size_t i = 0; i < std::min(mission.bonuses.size(), _bonus_buttons.size()); ++i) {
        const auto& [name, value] = mission.bonuses[i];
        const int type = TestiGioco::apply(name);
        Button& button = *_bonus_buttons[i];
        button.visible = type != 0;
        button.text = button.tooltip = TestiGioco::bonus(type, value);
        button.style = bonus_style(can_select_bonus);
    }
}

// ---- The time until he takes the next one ----

void BiologUI::update(double) { count_down(); }

void BiologUI::count_down() {
    constexpr i64 MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    // When hidden with the notice unticked it waits, and need_update stays on, so the next showing
    // or ticking takes it up again.
    if (!need_update || !(visible || _notify_check->down)) return;
    const i64 left = bio_time == 0 ? 0 : bio_time - _ora_server();
    if (left > 0) {
        // Each remainder feeds the next unit: 93784 seconds give 1 day, 2 hours, 3 minutes and 4
        // seconds.
        _status_text
            ->text = formatta("BIO_TIME_TEXT", left / DAY, left % DAY / HOUR, left % HOUR / MINUTE, left % MINUTE);
        return;
    }
    // Turned off before the notice, so that it comes once and not each frame.
    need_update = false;
    _status_text->text = testo("BIO_CAN_GIVE_ITEM");
    // Told in the chat only if the window is hidden and there was a time to wait for; a bio_time
    // of 0 meant now from the start.
    if (!visible && bio_time != 0) chat_info.emit("[Biolog] - " + testo("BIO_CAN_GIVE_ITEM"));
}

// ---- What the player does ----

void BiologUI::give_mission() {
    const BiologMission* mission = biolog_mission(bio_level);
    if (!mission) return;
    // A player below the mission's level gets a message and nothing is sent.
    if (_livello_pg() < mission->level) return chat_info.emit(formatta("BIO_NEED_LEVEL", mission->level));
    // The boxes go as 1 or 0: "/bio_dra mission 1 0" adds the first support alone.
    command.emit(fill_text("/bio_dra mission %d %d", int(_ozut_check->down), int(_unut_check->down)));
}

void BiologUI::click_gift(int indice) {
    // Sends the index from 0. Before the choice is open, a click only tells what is still to be
    // done.
    if (can_select_bonus) return command.emit(fill_text("/bio_dra gift %d", indice));
    const BiologMission* mission = biolog_mission(bio_level);
    if (mission) chat_info.emit(testo(bio_count >= mission->count ? "BIO_FIND_STONE" : "BIO_CAN_GIVE_ITEM"));
}

// ---- The boxes that he ticks, for each character ----

void BiologUI::read_checks(const std::string& player) {
    const std::string text = trimmed(user_data.read_text(file_of(player)));
    // The parts point into text, which must live as long as they do.
    const std::vector<std::string_view> parts = split(text, '#');
    // Anything but three parts leaves the boxes as they were.
    if (parts.size() != 3) return;
    size_t part = 0;
    // The order is that of write_checks: "1#0#1" ticks the first and the third.
    for (const auto& check : {_ozut_check, _unut_check, _notify_check}) check->down = parts[part++] == "1";
}

void BiologUI::write_checks() const {
    const auto ticked = [](const Ref<Button>& check) { return int(check->down); };
    const auto line = fill_text("%d#%d#%d", ticked(_ozut_check), ticked(_unut_check), ticked(_notify_check));
    user_data.write(file_of(_player_name()), line);
}
