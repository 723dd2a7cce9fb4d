// The fortune wheel, as the server turns it.
#include "src/UI/Trade/fortune_wheel.h"

#include "practice/service/say.h"
#include "src/Network/network_manager.h"
#include "src/UI/Trade/item_shop_ui.h"
#include "tests/kit/told_client_test.h"

namespace {

using Texts = std::vector<std::string>;

// Angles are in degrees. Sector 0 wraps round the top, from 341 through 0 to 20, while sector 1
// runs from 21 to 58, so the pairs test both sides of a border.
TEST_F(GameTest, TheNeedleCreepsUpToItsSector) {
    const std::pair<int, int> sectors[] = {{0, 0}, {20, 0}, {21, 1}, {58, 1}, {59, 2}, {126, 3}, {340, 9}, {341, 0}};
    for (const auto& [angle, sector] : sectors) EXPECT_EQ(WheelNeedle::sector_at(angle), sector) << angle;
    // Twenty spins go to each sector. The angle that angle_in() picks must bring the needle to
    // rest in the sector it was asked for.
    for (int sector = 0; sector < WheelNeedle::SECTORS; ++sector)
        for (int spin = 0; spin < 20; ++spin) {
            WheelNeedle needle;
            needle.start(WheelNeedle::angle_in(sector));
            double seconds = 0;
            // Only steps that leave the needle moving are counted. The limit of 20 s ends the test
            // when a needle never stops, and a spin must also last more than 11 s, which the waits
            // in the tests below rely on.
            for (; !needle.advance(0.05); seconds += 0.05) ASSERT_LT(seconds, 20);
            EXPECT_GT(seconds, 11);
            EXPECT_EQ(WheelNeedle::sector_at(needle.angle()), sector);
        }
}

class FortuneWheelTest : public ToldClientTest {
protected:
    FortuneWheelTest() {
        screen.size = {1366, 768};
        // The first 13 characters are cut from a command, so the tests compare just its words,
        // such as "start 1". Messages to the player go whole into the same list, which keeps the
        // order between the two.
        wheel.comando.connect(&mall, [this](const std::string& command) { _said.push_back(command.substr(13)); });
        wheel.messaggio.connect(&mall, [this](const std::string& message) { _said.push_back(message); });
        mall.apri();
        mall.apri_ruota();
        frame();
        said();
    }
    void command(const std::string& line) { hear(practice::say::chat(practice::say::COMMAND, 0, line)); }
    // Hands over what was said and empties the list, so an expectation sees only what came since
    // the last call. Calling it for nothing drops what a setup step has said.
    Texts said() { return std::exchange(_said, {}); }
    // Labels count only while they are shown, rich text counts even when hidden, and a button with
    // that text will do as well.
    bool shows(const std::string& text) {
        for (const Label* label : wheel.descendants<Label>())
            if (label->text->find(text) != std::string::npos && is_shown(label)) return true;
        for (const RichText* line : wheel.descendants<RichText>())
            if (line->plain().find(text) != std::string::npos) return true;
        return find_button(wheel, text);
    }

    // The order matters: wheel is taken out of mall, so mall has to be initialised first.
    ItemShopUI& mall = window(gc, gc.item_shop_ui);
    FortuneWheel& wheel = *mall.ruota;

private:
    Texts _said;
};

TEST_F(FortuneWheelTest, OnePressIsOneSpin) {
    wheel.gira();
    // The first press still waits for its answer, so this one sends nothing. A refusal sets the
    // wheel free again, and so does the end of a spin.
    wheel.gira();
    EXPECT_EQ(said(), Texts({"start 1"}));
    command("WheelSpinRefused");
    wheel.cambia_pagamento();
    wheel.gira();
    command("OnSetWhell 4");
    wheel.gira();
    // Ten seconds are less than the shortest spin, so no "done" may be heard yet. The next ten
    // take it past the longest.
    pass(10);
    EXPECT_EQ(said(), Texts({"start 1 ticket"}));
    pass(10);
    EXPECT_EQ(said(), Texts({"done"}));
    command("GetWheelGiftData 401 5");
    EXPECT_TRUE(shows("Pozione rossa x5"));
    EXPECT_EQ(said(), Texts({"jackpot", "history", "getlimits", "preview 1"}));

    wheel.gira();
    pass(6);  // the answer got lost
    // Six seconds without an answer are enough for a press to count again.
    wheel.gira();
    EXPECT_EQ(said(), Texts({"start 1 ticket", "start 1 ticket"}));
}

// It is paid for, whatever the player does meanwhile.
TEST_F(FortuneWheelTest, TheServerHearsOfTheEndOfEverySpinOnce) {
    // Ways to cut a running spin short. In the first a second result comes while the needle still
    // turns, and in the last the window is merely invisible when the phase changes, without
    // hide_window().
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"skipped", [&] { wheel.salta_animazione = true, command("OnSetWhell 3"); }},
        {"another tier", [&] { wheel.scegli_livello(2); }},
        {"back to the shop", [&] { find_button(wheel, "Alla bottega")->press(); }},
        {"closed", [&] { mall.hide_window(); }},
        {"a gate", [&] { mall.visible = false, gc.network_manager.phase_changed.emit(PHASE_GAME); }},
    };
    for (const auto& [name, end] : ends) {
        mall.apri();
        mall.apri_ruota();
        wheel.salta_animazione = false;
        command("OnSetWhell 12");
        pass(1);
        said();
        end();
        // Longer than a whole spin, so that a needle still turning after its early end would say
        // "done" a second time and be counted.
        pass(20);
        const Texts heard = said();
        EXPECT_EQ(std::ranges::count(heard, "done"), 1) << name;
    }
}

TEST_F(FortuneWheelTest, ASpinThatBeginsOnceThePlayerHasLeftEndsAtOnce) {
    const std::function<void()> ways_out[] = {
        [&] { find_button(wheel, "Alla bottega")->press(); },
        [&] { mall.hide_window(); },
    };
    for (const auto& leave : ways_out) {
        mall.apri();
        mall.apri_ruota();
        frame();
        wheel.gira();
        // He leaves between the press and its answer. The result must then be confirmed with no
        // time passing, as there is nobody to show the needle to.
        leave();
        said();
        command("OnSetWhell 3");
        EXPECT_EQ(said(), Texts({"done"}));
    }
}

TEST_F(FortuneWheelTest, HigherTiersRestForAWhile) {
    wheel.scegli_livello(3);
    said();
    // A state of 0 closes the higher tiers for 125 s, told as 2 min 4 s, and throws the player
    // from tier 3 back to tier 1. Once they have passed, the wheel asks for the costs again.
    command("WheelTierState 0 125");
    EXPECT_EQ(wheel.livello, 1);
    EXPECT_TRUE(shows("riposano: 2 min 4 s"));
    said();
    wheel.scegli_livello(3);
    EXPECT_EQ(said(), Texts({"Quella ruota riposa ancora 2 min 4 s", "preview 1"}));
    pass(126);
    EXPECT_EQ(said(), Texts({"getcosts"}));
    // A state of 1 opens them for 10 s. After 11 s the wheel has gone back to tier 1 by itself,
    // said why, and asked for the costs.
    command("WheelTierState 1 10");
    wheel.scegli_livello(3);
    EXPECT_EQ(wheel.livello, 3);
    said();
    pass(11);
    EXPECT_EQ(said(), Texts({"preview 1", "Argento e oro si sono chiusi", "getcosts"}));
}

TEST_F(FortuneWheelTest, TellsWhatTheServerSays) {
    // The greatest 64-bit number is cut down to 10^16, here in a cost and below in the jackpot.
    command("SetWheelTierCosts 60 120 9223372036854775807");
    // The entries "x" and "1|2|3" are not pairs of a vnum and a count. They are left out, and the
    // three good ones keep their order.
    command("SetWheelPreviewData 1 401|20#402|20#x#1|2|3#85004|1");
    command("SetWheelHistory Ada|401|5|1#Berta|85004|1|3#broken");
    command("SetWheelJackpot 9223372036854775807");
    command("WheelSpins 1 2 30");
    command("SetWheelLimits 10 20 30 40 50 60");
    EXPECT_TRUE(shows("10000000000000000  Oro"));
    EXPECT_TRUE(shows("10.000.000.000.000.000 monete"));
    EXPECT_EQ(wheel.anteprime[1], std::vector<WheelPrize>({{401, 20}, {402, 20}, {85004, 1}}));
    // The last field, 3, gives the [G], and the prize's name is cut to 12 characters.
    EXPECT_TRUE(shows("[G] Berta: Ali della fe x1"));
    EXPECT_TRUE(shows("1/30 con biglietti, 2/30"));
    // Square brackets in what the server sends must come out as they are and not be taken for
    // markup.
    command("WheelWinFeed Carla [b]|Red Potion|3|Silver");
    EXPECT_TRUE(shows("Carla [b]: 3x Red Potion"));
    EXPECT_FALSE(shows("[B] Ada"));
    wheel.apri_limiti();
    EXPECT_TRUE(shows("30 / 40 monete"));
    look("wheel_limits");
    wheel.apri_limiti();
    command("SetWheelPreviewData 2");
    EXPECT_FALSE(shows("x20"));
    command("GetWheelGiftData 85004 1");
    look("wheel_prize");
}

}  // namespace
