// A game of cards: the player catches those that lie face down on a field with the ones that he is dealt.
//
//     CardGame game(2);  // a bet of two
//     game.deal();       // 1: the lowest ones come first
//     game.play(12);     // .value = 3, .caught = false: that was too high
#pragma once

#include <array>
#include <optional>

#include "src/Rules/card_game_rules.h"

class Json;

namespace practice {

class CardGame {
public:
    explicit CardGame(int its_bet);
    explicit CardGame(const Json& saved);
    Json written() const;

    int bet;
    int points = 0;
    int hand = 0;  // 0: none

    std::optional<int> deal();  // nothing: he holds one, or there are no more
    struct Result {
        int value = 0;
        bool caught = false;   // it stays open
        bool used_up = false;  // the one that he has played
        int lines = CardGameRules::NO_LINE;
        bool five_nearby = false;
    };
    std::optional<Result> play(int cell);  // nothing: he holds none, or that one is open
    bool is_over() const;
    int closed_card(int cell) const { return _open[size_t(cell)] ? 0 : _cards[size_t(cell)]; }
    std::optional<Result> caught_card(int cell) const;  // as it lies there now
    int dealt(int number) const { return CardGameRules::HAND[size_t(number - 1)] - _left[size_t(number - 1)]; }

private:
    int complete_lines(int cell) const;

    std::array<int, CardGameRules::FIELD> _cards;
    std::array<bool, CardGameRules::FIELD> _open = {};
    std::array<int, CardGameRules::KINDS> _left = CardGameRules::HAND;
};

}  // namespace practice
