// Who plays cards, and what he wins.
#include "practice/service/village/card_game.h"

#include "engine/net/packet_writer.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"

namespace practice {

namespace say {

namespace {

// Runs a card game between a player and his client. WISHES sorts his packets to start(), deal(),
// play() and claim(), which all work on the one CardGame in player.character.cards. start() takes
// the payment and creates the game, or resumes one that still exists. play() may bring it to its
// end, and only then does claim() pay the prize and destroy it. The client hears of each step
// through say::cards, with a News value in front.
enum News : u8 { STARTS = 1, DEALT, PLAYED, LEFT_OVER, REWARD };
// Each value goes out in the width of its own type, which is why callers cast: points as u32,
// everything else as u8.
template <class... Values> Bytes cards(News what, const Values&... values) {
    return sized_packet(GC_MINI_GAME_CATCH_KING, u8(what), values...);
}

}  // namespace

}  // namespace say

namespace answers {

namespace {

using namespace CardGameRules;

// Points into the optional itself, so the pointer is dead as soon as claim() resets it.
CardGame* game(Player& player) { return player.character.cards ? &*player.character.cards : nullptr; }

struct Wish : Packet<4> {
    u8 number = at(4);  // the bet, or the card on the field
};

// Serves a fresh move and the replay in go_on() alike: the result belongs to the cell, but points
// and is_over() are those of the present moment.
void tell_played(Player& player, const CardGame& playing, int cell, const CardGame::Result& result) {
    player.line.send(say::cards(
        say::PLAYED,
        u32(playing.points),
        u8(result.lines),
        u8(cell),
        u8(result.value),
        u8(result.caught),
        u8(result.used_up),
        u8(playing.is_over()),
        u8(result.five_nearby)
    ));
}

// The count is the best score so far, which claim() keeps there.
void tell_start(Player& player) {
    player.line.send(say::cards(say::STARTS, u32(player.character.quests["CARDS"].count)));
}

// He has paid for it, but his client has forgotten it: another character has played there meanwhile, or he was away.
void go_on(Player& player, CardGame& playing) {
    player.hear("^CARDS_ARE_PAID*^");
    tell_start(player);
    playing.deal();  // his client believes to hold the last one that it hears of
    for (int cell = 0; cell < FIELD; ++cell)
        if (const auto caught = playing.caught_card(cell)) tell_played(player, playing, cell, *caught);
    // The cards are told by kind, not in the order they came: two of kind 1 and one of kind 3 go
    // out as 1, 1, 3.
    for (int number = 1; number <= KINDS; ++number)
        for (int i = 0; i < playing.dealt(number); ++i) player.line.send(say::cards(say::DEALT, u8(number)));
}

void start(Player& player, const Wish& p) {
    if (CardGame* playing = game(player)) return go_on(player, *playing);
    if (p.number < 1 || p.number > CARD_SET_BET_MAX_NUM) return player.line.mistake("bets %d decks", p.number);
    // Widened before multiplying. A bet of 3 costs three times PRICE and three decks from one
    // cell.
    const i64 price = i64(PRICE) * p.number;
    const Bag& bag = player.character.bag;
    const auto deck = bag.cell_with(player.map.service.world.items.at(CARD_SET_ITEM_VNUM));
    // Everything is checked before anything is taken, so a refusal costs neither decks nor gold.
    if (!deck || bag.at(*deck)->count < p.number || player.character.gold < price)
        return player.hear("^CARDS_TOO_POOR*^");
    player.remove_item(*deck, p.number);
    player.character.gold -= price;
    player.refresh_points();
    player.character.cards.emplace(int(p.number));
    tell_start(player);
}

void deal(Player& player, const Wish&) {
    CardGame* playing = game(player);
    const std::optional<int> card = playing ? playing->deal() : std::nullopt;
    if (card) player.line.send(say::cards(say::DEALT, u8(*card)));
    else player.line.mistake("wants a card, but gets none");
}

// Once the last one has had its effect.
void show_left_over(Player& player) {
    constexpr double AFTER_THE_EFFECT = 2;
    // The callback keeps the line and not the player: two seconds later he may be gone or have
    // claimed his prize, so player and game are looked up anew.
    player.line.after(AFTER_THE_EFFECT, [&line = player.line] {
        const CardGame* playing = line.player ? game(*line.player) : nullptr;
        if (!playing || !playing->is_over()) return;
        for (int cell = 0; cell < FIELD; ++cell)
            if (const int card = playing->closed_card(cell)) line.send(say::cards(say::LEFT_OVER, u8(cell), u8(card)));
    });
}

void play(Player& player, const Wish& p) {
    CardGame* playing = game(player);
    const std::optional<CardGame::Result> result = playing ? playing->play(p.number) : std::nullopt;
    if (!result) return player.hear("^CARDS_OPEN*^");
    tell_played(player, *playing, p.number, *result);
    if (playing->is_over()) show_left_over(player);
}

void claim(Player& player, const Wish&) {
    enum { GIVEN, FAILED };
    const CardGame* playing = game(player);
    if (!playing) return player.line.send(say::cards(say::REWARD, u8(FAILED)));
    if (!playing->is_over())
        return player.hear("^CARDS_ARE_PAID*^");  // after the other answer he could only begin anew
    // A score that equals a threshold already earns the better prize: exactly MID_SCORE gives the
    // middle one.
    const u32 prize = playing->points < MID_SCORE    ? LOW_SCORE_VNUM
                      : playing->points < HIGH_SCORE ? MID_SCORE_VNUM
                                                     : HIGH_SCORE_VNUM;
    // The bet is the number of prizes: three decks win three of them.
    const Item reward = {&player.map.service.world.items.at(prize), u32(playing->bet)};
    // With no room for it, the prize falls to the ground where he stands.
    if (!player.take(reward)) player.map.drop(player.at, reward);
    QuestProgress& record = player.character.quests["CARDS"];
    record = {.stage = 1, .count = std::max(record.count, playing->points)};
    // This destroys what `playing` points to, so prize, bet and record have to be read before it.
    player.character.cards.reset();
    player.line.send(say::cards(say::REWARD, u8(GIVEN)));
}

const PacketTable<Player> WISHES = {{.kind_at = 3}, {{0, start}, {1, deal}, {2, play}, {3, claim}}};

const Answers CARDS = {{CG_MINI_GAME_CATCH_KING, WISHES}};

}  // namespace

}  // namespace answers

}  // namespace practice
