/*
 * Deals a hand of numbered cards, lowest first, against a shuffled field of closed ones. deal()
 * fills the hand, play() compares it with one cell, opens what is caught and counts the points,
 * and the hand empties once its card is used up. written() and the constructor from Json carry a
 * game over a break.
 */
#include "practice/service/village/card_game.h"

#include <algorithm>
#include <utility>

#include "engine/files/json.h"
#include "engine/platform/platform.h"

namespace practice {

using namespace CardGameRules;

CardGame::CardGame(int its_bet) : bet(its_bet) {
    // The counts add up to 25, and FIELD has to agree, because fill_n doesn't look for the end of
    // the array.
    constexpr std::array<int, KINDS> COUNTS = {7, 6, 5, 3, 3, 1};
    auto card = _cards.begin();
    for (int number = 1; number <= KINDS; ++number) card = std::fill_n(card, COUNTS[size_t(number - 1)], number);
    // Each place from the last one down swaps with itself or an earlier one, which makes all
    // orders equally likely.
    for (int i = FIELD - 1; i > 0; --i) std::swap(_cards[size_t(i)], _cards[size_t(platform.random_whole(0, i))]);
}

// Reads the keys that written() makes, so the two have to change together.
CardGame::CardGame(const Json& saved)
    : bet(saved.get("bet", 1)), points(saved.get("points", 0)), hand(saved.get("hand", 0)) {
    for (size_t i = 0; i < _left.size(); ++i) _left[i] = saved["left"][i].as(0);
    for (size_t i = 0; i < _cards.size(); ++i) {
        _cards[i] = saved["cards"][i].as(1);
        _open[i] = saved["open"][i].as(false);
    }
}

Json CardGame::written() const {
    return {
        {"bet", bet},
        {"points", points},
        {"hand", hand},
        {"left", std::vector<int>(_left.begin(), _left.end())},
        {"cards", std::vector<int>(_cards.begin(), _cards.end())},
        {"open", std::vector<bool>(_open.begin(), _open.end())},
    };
}

std::optional<int> CardGame::deal() {
    const auto next = std::ranges::find_if(_left, [](int left) { return left > 0; });
    if (hand != 0 || next == _left.end()) return {};
    --*next;
    return hand = int(next - _left.begin()) + 1;
}

bool CardGame::is_over() const {
    // The last card may still be in his hand when nothing is left to deal, so both are asked.
    return hand == 0 && std::ranges::all_of(_left, [](int left) { return left == 0; });
}

// A higher card goes on, an equal one is used up, and so is a lower one, for nothing. The king catches anything, once.
std::optional<CardGame::Result> CardGame::play(int cell) {
    constexpr int FOR_A_PIP = 5, FOR_A_LINE = 25;
    if (hand == 0 || cell < 0 || cell >= FIELD || _open[size_t(cell)]) return {};
    const int value = _cards[size_t(cell)];
    // A 4 against a 3 catches it and stays in hand, a 3 against a 3 sets both flags, and a 2
    // against a 3 is only used up.
    Result result = {.value = value, .caught = hand >= value, .used_up = hand <= value || hand == KING};
    if (result.caught) {
        _open[size_t(cell)] = true;
        // The cell has to be open by now, or its own line would never count as complete. A 3 that
        // completes a row brings 5 * 3 + 25 = 40 points, and with the column too 65.
        result.lines = complete_lines(cell);
        points += FOR_A_PIP * value + FOR_A_LINE * (result.lines == BOTH ? 2 : result.lines != 0);
    }
    for (int other = 0; other < FIELD; ++other) {
        // Row and column are compared apart, so the end of one row isn't near the start of the
        // next.
        const bool near = std::abs(other % SIDE - cell % SIDE) <= 1 && std::abs(other / SIDE - cell / SIDE) <= 1;
        if (near && other != cell && closed_card(other) == 5) result.five_nearby = true;
    }
    if (result.used_up) hand = 0;
    return result;
}

// The cell must lie on the field. Lines and used_up follow from how the game stands now, and
// five_nearby stays false.
std::optional<CardGame::Result> CardGame::caught_card(int cell) const {
    if (!_open[size_t(cell)]) return {};
    return Result{
        .value = _cards[size_t(cell)],
        .caught = true,
        .used_up = hand == 0,
        .lines = complete_lines(cell),
    };
}

int CardGame::complete_lines(int cell) const {
    bool row = true, column = true;
    for (int i = 0; i < SIDE; ++i) {
        row = row && _open[size_t(cell / SIDE * SIDE + i)];
        column = column && _open[size_t(i * SIDE + cell % SIDE)];
    }
    return (row ? ROW : 0) | (column ? COLUMN : 0);
}

}  // namespace practice
