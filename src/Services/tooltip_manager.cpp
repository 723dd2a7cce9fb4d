/*
 * Fills, places and fades a single panel. In every frame it looks up what lies under the pointer,
 * compares that with what it found last and rebuilds the lines only upon a change; other code can
 * also call the show methods directly. Filling it means freeing the old lines, adding new ones and
 * ending in show(), which starts the fade and stops a running timer. `_shown` tells whether the
 * panel is meant to be seen, while its `visible` stays true until the fading out is over.
 */
#include "src/Services/tooltip_manager.h"

#include "engine/core/tree.h"
#include "engine/text/markup.h"
#include "engine/ui/boxes.h"
#include "engine/ui/hover_text.h"
#include "engine/ui/texts.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"

namespace {

constexpr int ABOVE_ALL = 128;
constexpr float MAX_WIDTH = 260, PADDING = 8;

constexpr Color TITLE = {1, 0.9f, 0.5f};
constexpr Color BODY = {0.88f, 0.84f, 0.76f};
constexpr Color SUMMARY = {190 / 255.0f, 180 / 255.0f, 125 / 255.0f};
constexpr Color BONUS = {0.5f, 0.85f, 1};
constexpr Color LEVEL = {0.6f, 1, 0.6f};

}  // namespace

TooltipManager::TooltipManager() : Layer(ABOVE_ALL, "TooltipManager") {
    const BoxStyle style = {
        .fill = {0.05f, 0.04f, 0.02f, 0.96f},
        .border = {0.55f, 0.42f, 0.15f, 0.95f},
        .border_width = 1,
        .radius = 3,
        .padding = PADDING,
    };
    // It ignores the pointer, since otherwise the hit test in lies_under() could find the panel
    // instead of the cell beneath it. The column is at least 260 - 2 * 8 = 244 wide, which makes
    // 260 with the padding.
    auto made = panel{.name = "TooltipPanel", .pointer = Pointer::ignore, .visible = false, .style = style}(
        _vbox = column{.min_size = {MAX_WIDTH - 2 * PADDING, 0}, .gap = 3}
    );
    // With its middle as the pivot, it grows evenly to all sides in fade_in().
    made->pivot = Vec2(0.5f);
    _panel = add(std::move(made));
}

// ---- What it tells ----

void TooltipManager::add_line(TextRuns runs, Color color, bool title) {
    // `|=` leaves runs bold that the markup made so, even outside titles.
    for (TextRun& run : runs) run.bold |= title;
    _vbox->add(rich_text{
        .pointer = Pointer::ignore,
        .runs = std::move(runs),
        .font_size = title ? 13 : 12,
        .color = color,
    });
}

void TooltipManager::add_separator() {
    _vbox->add(margin{.sides = {0, 1}}(separator{.color = {0.4f, 0.35f, 0.2f, 0.8f}}));
}

void TooltipManager::show_item_tooltip(const ItemRecord& item) {
    if (item == ItemRecord()) return;
    for (Node* line : _vbox->children()) line->free();
    TextRuns name = from_markup(item_name(item.vnum));
    // It goes in as plain text, without from_markup(), so that signs in it are shown and not
    // obeyed.
    if (name.empty()) name = {{.text = item.name}};  // which comes from a player or the server
    if (item.count > 1) name.push_back({.text = fill_text(" x%d", item.count)});
    add_line(name, TITLE, true);
    const auto add_text = [this](const std::string& text, Color color) {
        if (!text.empty()) add_line(from_markup(text), color);
    };
    add_text(LocaleClient::descrizione_oggetto(item.vnum), BODY);
    add_text(LocaleClient::riassunto_oggetto(item.vnum), SUMMARY);
    add_separator();
    for (const ItemBonus& bonus : item.attrs) add_text(TestiGioco::bonus(bonus.type, bonus.value), BONUS);
    const std::string kind = item_kind(item.vnum).type;
    if (kind == "ITEM_WEAPON" || kind == "ITEM_ARMOR") add_sockets(item);
    if (!item.note.empty()) add_line({{.text = item.note}}, TITLE);
    show();
}

void TooltipManager::show_tapped_item(const ItemRecord& item) {
    constexpr double TIME_TO_READ = 3;
    // With this forgotten and nothing under the pointer, the next update() sees no change and so
    // doesn't hide the panel.
    _pointed_at = {};
    show_item_tooltip(item);
    stand_beside_pointer();
    // This has to follow show_item_tooltip(), whose show() stops `_end`. While the timer runs,
    // update() leaves the panel in its place.
    _end = after(TIME_TO_READ, [this] { hide_tooltip(); });
}

void TooltipManager::add_sockets(const ItemRecord& item) {
    constexpr size_t SHOWN = 3;
    constexpr u32 NONE = 0, SILVER = 1, GOLD = 2;  // both are empty
    for (size_t i = 0; i < std::min(SHOWN, item.sockets.size()); ++i) {
        const u32 stone = item.sockets[i];
        // Sockets {2, 0, 1} give two lines: an empty one in the title's colour, nothing for the 0,
        // and an empty one in the body's colour.
        if (stone == SILVER || stone == GOLD)
            add_line({{.text = testo("TOOLTIP_SOCKET_EMPTY")}}, stone == GOLD ? TITLE : BODY);
        else if (const std::string name = item_name(int(stone)); stone != NONE && !name.empty())
            add_line(from_markup(name), BONUS);
    }
}

void TooltipManager::show_skill_tooltip(const SkillTip& skill) {
    for (Node* line : _vbox->children()) line->free();
    add_line(from_markup(skill.name), TITLE, true);
    add_line({{.text = formatta("TOOLTIP_SKILL_LEVEL_WITH_MAX", skill.level, skill.max_level)}}, LEVEL);
    if (!skill.description.empty()) {
        add_separator();
        add_line(from_markup(skill.description), BODY);
    }
    show();
}

void TooltipManager::show_tooltip(const std::string& text) {
    for (Node* line : _vbox->children()) line->free();
    add_line(from_markup(text), BODY);
    show();
}

// ---- How it comes and goes ----

void TooltipManager::show() {
    _shown = true;
    _panel->visible = true;
    _end.stop();
    // A fading out that went on would hide the panel again at its end.
    _fade.stop();
    _fade = fade_in();
}

void TooltipManager::hide_tooltip() {
    if (!std::exchange(_shown, false)) return;
    _fade.stop();
    _fade = fade_out();
}

Task TooltipManager::fade_in() {
    const auto grow = [this](double part) {
        _panel->tint = Color(1, 1, 1, float(part));
        _panel->scale = float(0.9 + 0.1 * back_out(part));
    };
    grow(0);
    co_await slide(0, 1, 0.15, grow);
}

Task TooltipManager::fade_out() {
    const auto fade = [this](double alpha) { _panel->tint = Color(1, 1, 1, float(alpha)); };
    // It starts from the present alpha, so that a fade_in() cut short doesn't jump to full.
    co_await slide(_panel->tint->a, 0, 0.1, fade);
    _panel->visible = false;
}

void TooltipManager::update(double) {
    tell_of_what_lies_under(tree().input.pointer_position());
    const bool follows = _end.done();
    // The lines have been renewed by now, so the place is reckoned with their size.
    if (_shown && follows) stand_beside_pointer();
}

void TooltipManager::stand_beside_pointer() {
    _panel->place = top_left(place_beside(tree().input.pointer_position(), _panel->wanted_size()));
}

TooltipManager::Told TooltipManager::lies_under(Vec2 pointer) {
    const Control* there = screen.dragged ? nullptr : screen.hovered;
    const auto* cells = dynamic_cast<const ShowsItems*>(there);
    const auto* shows_skill = dynamic_cast<const ShowsSkill*>(there);
    // The second hit test makes sure that the hovered control is still what the pointer meets.
    if (!(cells || shows_skill) || screen.hit(pointer) != there) return {};
    if (shows_skill) return shows_skill->skill_tip();
    const ItemRecord* item = cells->item_under(there->to_screen().undone(pointer));
    return item ? Told(*item) : Told();
}

// The pointer may rest while something else comes there, or covers it.
void TooltipManager::tell_of_what_lies_under(Vec2 pointer) {
    Told thing = lies_under(pointer);
    // Told holds a copy of the record, so one that changes under a resting pointer, and no longer
    // compares equal, is told anew.
    if (thing == _pointed_at) return;
    _pointed_at = std::move(thing);
    if (const auto* item = std::get_if<ItemRecord>(&_pointed_at)) return show_item_tooltip(*item);
    if (const auto* skill = std::get_if<SkillTip>(&_pointed_at)) return show_skill_tooltip(*skill);
    hide_tooltip();
}
