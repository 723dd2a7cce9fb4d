#include "src/UI/Quests/quest_letters.h"

#include <algorithm>

#include "src/UI/Kit/touch_ui.h"

namespace {

Picture scroll_picture(const char* state) {
    return "Assets/Textures/UI/icon/item/scroll_" + std::string(state) + ".png";
}

Place at_left_edge() { return top_left({margini_sicuri(12).left + 8, for_fingers(170, 200)}); }

}  // namespace

QuestLetters::QuestLetters() : Control(space{.name = "QuestLetters"}) {
    add(_column = column{.place = at_left_edge(), .gap = 6});
}

void QuestLetters::aggiungi(int idx, const std::string& letter_name) {
    const float side = for_fingers(40, 56);
    const Vec2 size = scroll_picture("close").size();
    Ref<Button>& letter = _lettere[idx];
    if (!letter)
        letter = _column->add(button{
            .min_size = Vec2(side),
            .icon = scroll_picture("close"),
            .icon_size = size * side / std::max({size.x, size.y, 1.0f}),
            .style = ButtonStyle(),
            .focusable = false,
            .pressed = {this, [this, idx] { lettera_toccata.emit(idx); }},
        });
    letter->tooltip = letter_name;
}

void QuestLetters::update(double) {
    _column->place = at_left_edge();  // a turned phone has its notch on the other side
    for (const auto& [idx, letter] : _lettere)
        letter->icon = scroll_picture(screen.hovered == letter ? "open" : "close");
}

void QuestLetters::togli(int idx) {
    const auto letter = _lettere.find(idx);
    if (letter == _lettere.end()) return;
    letter->second->free();
    _lettere.erase(letter);
}
