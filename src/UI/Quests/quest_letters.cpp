#include "src/UI/Quests/quest_letters.h"

#include "src/UI/Kit/touch_ui.h"

QuestLetters::QuestLetters() : Control(control{.name = "QuestLetters", .pointer = Pointer::ignore}) {
    add(_column = column{.place = top_left({20, is_touch_ui() ? 200 : 170}), .gap = 6});
}

void QuestLetters::aggiungi(int idx, const std::string& letter_name) {
    const std::string scroll = "Assets/Textures/UI/icon/item/scroll_";
    Ref<Button>& letter = _lettere[idx];
    if (!letter)
        letter = _column->add(button{
            .min_size = Vec2(is_touch_ui() ? 56 : 40),
            .style = picture_looks(scroll + "close.png", scroll + "open.png", scroll + "open.png"),
            .focusable = false,
            .pressed = {this, [this, idx] { lettera_toccata.emit(idx); }},
        });
    letter->tooltip = letter_name;
}

void QuestLetters::togli(int idx) {
    const auto letter = _lettere.find(idx);
    if (letter == _lettere.end()) return;
    letter->second->free();
    _lettere.erase(letter);
}

void QuestLetters::svuota() {
    for (const auto& [idx, letter] : std::exchange(_lettere, {})) letter->free();
}
