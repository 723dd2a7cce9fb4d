// The practice world's cards and its biologist: what they ask, what they give, and what they refuse.
#include "practice/service/village/card_game.h"

#include "engine/files/json.h"
#include "practice/service/village/workbench.h"
#include "src/Rules/card_game_rules.h"
#include "tests/kit/practice_test.h"

using namespace practice;
using namespace CardGameRules;

namespace {

TEST(CardGame, HigherCardsGoOnAndLowerOnesAreLost) {
    // There is no fixture here to set up the platform, and the cards are dealt at random. That is
    // also why fifty rounds are played.
    platform = real_platform();
    for (int round = 0; round < 50; ++round) {
        CardGame game(1);
        EXPECT_FALSE(game.play(0)) << "he holds nothing";
        int points = 0, dealt = 0;
        // Steps of seven go through all cells as long as FIELD is no multiple of seven. Cells that
        // are open already come up again, and play must refuse them.
        for (int cell = 0; !game.is_over(); cell = (cell + 7) % FIELD) {
            const bool empty_handed = game.hand == 0;
            EXPECT_EQ(game.deal().has_value(), empty_handed);
            dealt += empty_handed;
            // Both are read before play, which changes the hand and opens the cell. An open cell
            // has the value 0, and playing on it gives no result.
            const int card = game.hand, value = game.closed_card(cell);
            const auto result = game.play(cell);
            EXPECT_EQ(result.has_value(), value > 0);
            if (!result) continue;
            EXPECT_EQ(result->value, value);
            EXPECT_EQ(result->caught, card >= value);
            // A 4 on a 2 catches it and stays in hand, a 4 on a 4 catches it and is gone, a 4 on a
            // 5 is lost. The king is gone after one turn, whatever he meets.
            EXPECT_EQ(game.hand, card > value && card != KING ? card : 0);
            EXPECT_EQ(game.points > points, result->caught);
            points = game.points;
        }
        EXPECT_EQ(dealt, 12);
        EXPECT_FALSE(game.deal());
    }
}

class BesideTheGameTest : public PracticeTest {
protected:
    void give(u32 vnum, u32 count = 1) { ASSERT_TRUE(player.take({&service->world.items.at(vnum), count})); }
    // Waits for a packet of the game, so it can't be used where the service refuses by chat alone.
    // The answer is returned as a copy, since the next call clears what was heard.
    Bytes answer(int wish, int number = -1) {  // to what he wants of the cards
        arvid.heard.clear();
        arvid.send_catch_king(wish, number);
        until([&] { return !arvid.last(GC_MINI_GAME_CATCH_KING).empty(); });
        return arvid.last(GC_MINI_GAME_CATCH_KING);
    }
    void says(const std::string& wish, std::string_view said) {  // about what he wants of the biologist
        arvid.heard.clear();
        arvid.send_chat("/bio_dra " + wish);
        until([&] { return arvid.heard_text(GC_CHAT, said); });
    }

    Client& arvid = log_in("guest", 0);
    Player& player = service->player("Arvid");
};

TEST_F(BesideTheGameTest, CardsCostAndPay) {
    // The numbers of the orders, as send_catch_king takes them first. They are not the kinds of
    // the answers, which stand in byte 3.
    enum { START, DRAW, PLAY, CLAIM };
    arvid.send_catch_king(START, 2);
    until([&] { return arvid.heard_text(GC_CHAT, "^CARDS_TOO_POOR*^"); });
    EXPECT_EQ(answer(CLAIM)[4], 1);

    player.character.gold = 70'000;
    give(CARD_SET_ITEM_VNUM, 3);
    EXPECT_EQ(answer(START, 2)[3], 1);
    // A game at stake 2 takes two of the three card sets and 60'000 of the 70'000 gold.
    EXPECT_EQ(player.character.gold, 10'000);
    EXPECT_EQ(owned(player, CARD_SET_ITEM_VNUM), 1u);
    const auto claim_too_early = [&] {
        arvid.heard.clear();
        arvid.send_catch_king(CLAIM);
        until([&] { return arvid.heard_text(GC_CHAT, "^CARDS_ARE_PAID*^"); });
        EXPECT_TRUE(arvid.last(GC_MINI_GAME_CATCH_KING).empty()) << "clients end the game then";
    };
    claim_too_early();
    EXPECT_EQ(answer(DRAW)[4], 1);
    const Bytes result = answer(PLAY, 12);
    // Byte 3 is the kind, 3 for a card played, byte 9 the cell and byte 11 whether the card there
    // was caught.
    EXPECT_EQ(result[3], 3);
    EXPECT_EQ(result[9], 12);
    claim_too_early();

    // Another character has played meanwhile, and the client knows nothing any more.
    enum { DEALT = 2, PLAYED };
    // Counts packets of one kind in which the byte at flag isn't zero. By default that is the
    // header byte, so the flag then leaves none out.
    const auto told = [&](u8 kind, size_t flag = 0) {
        return std::ranges::count_if(arvid.heard, [=](const Bytes& packet) {
            return packet[0] == GC_MINI_GAME_CATCH_KING && packet[3] == kind && packet[flag] != 0;
        });
    };
    // A start while a paid game runs takes it up again, whatever the stake asked for. The answer
    // clears what was heard, so the counts below begin with this start.
    answer(START, 1);
    until([&] { return told(DEALT) == 2; });
    EXPECT_EQ(player.character.gold, 10'000) << "it has been paid for";
    EXPECT_EQ(told(PLAYED), result[11]) << "what he has caught lies open";
    constexpr size_t OVER = 13;
    int turns = 0;
    // Each look at the condition plays a turn too: it draws, then tries the next cell. Orders that
    // don't fit the moment do no harm, and it ends with the card that ends the game.
    until([&] {
        arvid.send_catch_king(DRAW);
        arvid.send_catch_king(PLAY, turns++ % FIELD);
        return told(PLAYED, OVER) > 0;
    });
    EXPECT_EQ(answer(CLAIM)[4], 0);
    // The score is left to chance, so any of the three prizes will do, but there are two of them,
    // as the stake was 2.
    EXPECT_EQ(owned(player, LOW_SCORE_VNUM) + owned(player, MID_SCORE_VNUM) + owned(player, HIGH_SCORE_VNUM), 2u);
    EXPECT_EQ(answer(CLAIM)[4], 1) << "once";
}

TEST_F(BesideTheGameTest, APaidGameOutlivesTheService) {
    CardGame& game = player.character.cards.emplace(2);
    // Plays until something is caught, so that the state to be kept differs from that of a new
    // game.
    for (int cell = 0; game.points == 0; ++cell) {
        game.deal();
        game.play(cell);
    }
    // Taken before the service goes, because game and player belong to it. Afterwards the player
    // is looked up anew.
    const Json before = game.written();
    arvid.free();
    service->free();
    service = start_service();
    log_in("guest", 0);
    const auto& after = service->player("Arvid").character.cards;
    // A lost game compares as an empty Json, so the test fails here instead of reading a game that
    // isn't there.
    EXPECT_EQ(after ? after->written() : Json(), before);
}

TEST_F(BesideTheGameTest, ScienceTakesOneAfterTheOther) {
    constexpr u32 FLY_AGARIC = 30006, ELIXIR = 71035, POTION = 30250, MOSSY_STONE = 30220, KINGS_STONE = 30223;
    // The clock stands still, so the wait, which ends at 1800000030, never runs out by itself.
    platform.unix_time = [] { return 1'800'000'000.0; };
    until([&] { return arvid.ever_heard(GC_CHAT, "MiniGameCatchKing 1"); });
    arvid.send_chat("/level 60");
    until([&] { return player.level == 60; });
    says("mission 1 1", "^BIO_NOTHING*^");
    give(FLY_AGARIC, 20);
    says("mission 1 1", "biodata 1 1 1800000030");
    says("mission 1 1", "^BIO_EARLY*^");
    EXPECT_EQ(owned(player, FLY_AGARIC), 19u);
    give(ELIXIR, 10);
    give(POTION, 10);
    // Despite the clock this one is taken, now that he has the means to skip the wait. It counts
    // one, so there are two.
    says("mission 0 1", "biodata 1 2 ");
    // With an elixir a piece counts double: 4, 6, 8, and then 10, at which the stone is asked for.
    // That makes five more agarics and four elixirs, as the sums below check.
    for (int count = 4; count < 10; count += 2) says("mission 1 1", fill_text("biodata 1 %d ", count));
    says("mission 1 1", "biostone 1");
    EXPECT_EQ(owned(player, FLY_AGARIC), 14u);
    EXPECT_EQ(owned(player, ELIXIR), 6u);
    says("mission 1 1", "^BIO_NOTHING*^");
    give(MOSSY_STONE);
    says("mission 1 1", "biodata 2 0 0");

    // Puts him straight before the end of the fourth task, where the stone is still to be given.
    player.character.quests["BIOLOGIST"] = {.stage = 4, .count = 20, .word = "stone"};
    give(KINGS_STONE);
    says("mission 0 0", "bioodul 4");
    // This order gets no answer to wait for. It shows in the mistakes at the end, while "gift 1"
    // is answered and isn't listed there.
    arvid.send_chat("/bio_dra gift 2");
    says("gift 1", "bioempty");  // there is no fifth here
    EXPECT_EQ(mistakes(), std::vector<std::string>({"[practice] Arvid: wants the biologist's gift \"2\""}));
}

}  // namespace
