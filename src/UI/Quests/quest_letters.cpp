/*
 * Keeps one button per letter, under its idx. aggiungi and togli change the map and the buttons
 * together, while update lays the buttons out anew in each frame, so the others close up when one
 * goes.
 */
#include "src/UI/Quests/quest_letters.h"

#include <algorithm>

#include "src/UI/Kit/touch_ui.h"

namespace {

Picture scroll_picture(const char* state) {
    return "Assets/Textures/UI/icon/item/scroll_" + std::string(state) + ".png";
}

// From the left edge on, one below the other, and the next column beside it before they reach the chat or the stick.
Place place_of(int number) {
    const float step = for_fingers(46, 62), lowest = screen.size.y - for_fingers(190, 250);
    const Vec2 first = {margini_sicuri(12).left + 8, for_fingers(170, 200)};  // a turned phone has its notch elsewhere
    // At least one row, since the number is divided by it. A height of 720 with steps of 46 gives
    // int((530 - 170) / 46) = 7 rows, so number 9 stands in column 1, row 2.
    const int rows = std::max(1, int((lowest - first.y) / step));
    return top_left(first + step * Vec2(number / rows, number % rows));
}

}  // namespace

QuestLetters::QuestLetters() : Control(space{.name = "QuestLetters"}) {}

void QuestLetters::aggiungi(int idx, const std::string& letter_name) {
    constexpr size_t MOST = 100;  // nobody reads more
    // Has to come before _lettere[idx], which makes an entry by itself.
    if (_lettere.size() >= MOST && !_lettere.contains(idx)) return;
    const float side = for_fingers(40, 56);
    const Vec2 size = scroll_picture("close").size();
    Ref<Button>& letter = _lettere[idx];
    if (!letter)
        letter = add(button{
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
    int number = 0;
    for (Button* letter : children<Button>()) {
        letter->place = place_of(number++);
        letter->icon = scroll_picture(screen.hovered == letter ? "open" : "close");
    }
}

void QuestLetters::togli(int idx) {
    const auto letter = _lettere.find(idx);
    if (letter == _lettere.end()) return;
    letter->second->free();
    _lettere.erase(letter);
}
