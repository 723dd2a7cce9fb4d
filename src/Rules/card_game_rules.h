// What the window and the servers of the card game have to agree upon.
#pragma once

#include <array>

namespace CardGameRules {

inline constexpr int CARD_SET_ITEM_VNUM = 79604;  // what one bets
inline constexpr int CARD_SET_BET_MAX_NUM = 5;
inline constexpr int PRICE = 30000;  // of each of them

inline constexpr int SIDE = 5, FIELD = SIDE * SIDE;
inline constexpr int KINDS = 6, KING = 6;
inline constexpr std::array<int, KINDS> HAND = {5, 2, 2, 1, 1, 1};  // how many of each number one draws
enum Lines { NO_LINE, ROW, COLUMN, BOTH };                          // complete ones through a card

inline constexpr int MID_SCORE = 400, HIGH_SCORE = 550;
inline constexpr int LOW_SCORE_VNUM = 50930, MID_SCORE_VNUM = 50929, HIGH_SCORE_VNUM = 50928;  // what one wins

}  // namespace CardGameRules
