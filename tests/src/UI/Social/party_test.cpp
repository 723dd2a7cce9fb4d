// The party's panel: what its leader and the others can do there.
#include "src/Player/game_manager.h"
#include "src/UI/Social/party_ui.h"
#include "tests/kit/window_test.h"

namespace {

// The window follows a party that the tests change directly, without packets. Its signals are
// written down as short texts, and heard() hands over those since the last call.
class PartyTest : public WindowTest<PartyUI> {
protected:
    // A member has two numbers: one in the party and one as a figure on the map. Requests about
    // the party use the first ("expel 2"), touching her as a target uses the second ("target 12").
    static constexpr u32 ME = 1, RUNA = 2, ODO = 3;
    static constexpr u32 MY_VID = 11, RUNAS_VID = 12;

    PartyTest() {
        player.player_id = MY_VID;
        window.follow(party);
        // The level is read anew at each call, so a test can change leadership without telling the
        // window.
        window.livello_comando = [this] { return leadership; };
        hear(window.party_kick_requested, "expel %d");
        hear(window.party_leave_requested, "leave");
        hear(window.party_loot_mode_changed, "share %d");
        hear(window.party_set_state_requested, "role %d %d %s");
        hear(window.party_use_skill_requested, "skill %d %d");
        hear(window.party_member_touched, "target %d");
        party.add_member(ME, "Arvid");
        party.add_member(RUNA, "Runa");
        // Odo has neither a name nor a figure on the map: he is the one who is far away.
        party.add_member(ODO, "");
        // The number is the player's own, by which the panel can tell that this member is he
        // himself.
        party.link_member(ME, MY_VID);
        party.link_member(RUNA, RUNAS_VID);
        frame();
    }
    void lead(int state = STATE_LEADER) {
        party.update_member(ME, state, 100, {});
        frame();
    }
    // No open row gives an empty list, so a closed choice can be compared like an open one.
    Texts roles() {  // that are offered
        Texts offered;
        if (const Row* roles = window.ruoli_aperti())
            for (const Button* button : roles->children<Button>()) offered.push_back(button->tooltip);
        return offered;
    }
    // Buttons that are hidden are passed over, since a press there is nothing a player could do.
    // When none is left the test fails but goes on.
    void press_role(const std::string& tooltip) {
        for (Button* button : window.descendants<Button>())
            if (button->tooltip == tooltip && is_shown(button)) return button->press();
        ADD_FAILURE() << "nobody offers " << tooltip;
    }
    int leadership = 0;
    GameManager player;
    PlayerParty party{player};
};

TEST_F(PartyTest, ItsLeaderGivesRoles) {
    lead();
    struct Case {
        int level;
        Texts offered;
    };
    const Texts all = {
        "PARTY_SET_ATTACKER",
        "PARTY_SET_BERSERKER",
        "PARTY_SET_TANKER",
        "PARTY_SET_BUFFER",
        "PARTY_SET_SKILL_MASTER",
        "PARTY_SET_DEFENDER",
        "TARGET_BUTTON_EXCLUDE"};
    // The positions in the list say what a level opens: at 9 just the exclusion, at 20 the first
    // three roles as well, at 40 the whole list.
    for (const Case& c : {Case{9, {all[6]}}, Case{20, {all[0], all[1], all[2], all[6]}}, Case{40, all}}) {
        leadership = c.level;
        window._tocco_scheda(RUNA);
        EXPECT_EQ(roles(), c.offered) << c.level;
        // A second touch on the same card closes the choice again.
        window._tocco_scheda(RUNA);
        EXPECT_EQ(roles(), Texts());
    }
    // What the touches above have told is thrown away, so that the comparisons below begin with an
    // empty list.
    heard();

    const auto choose = [&](int present, const char* role) {
        party.update_member(RUNA, present, 100, {});
        window._tocco_scheda(RUNA);
        press_role(role);
        return heard();
    };
    EXPECT_EQ(choose(STATE_NORMAL, "PARTY_SET_BUFFER"), Texts({"target 12", "role 2 4 true"}));
    // A role is taken away before another is given: first 2 is switched off, then 4 is switched
    // on. Whoever has no role yet needs just the second step.
    EXPECT_EQ(choose(STATE_ATTACKER, "PARTY_SET_BUFFER"), Texts({"target 12", "role 2 2 false", "role 2 4 true"}));
    EXPECT_EQ(choose(STATE_ATTACKER, "PARTY_SET_NORMAL"), Texts({"target 12", "role 2 2 false"}));
    EXPECT_EQ(choose(STATE_NORMAL, "TARGET_BUTTON_EXCLUDE"), Texts({"target 12", "expel 2"}));
    EXPECT_EQ(roles(), Texts());

    // Without the lead a touch still makes her the target, but no roles are offered.
    lead(STATE_NORMAL);
    window._tocco_scheda(RUNA);
    window._tocco_scheda(ODO);  // far away
    EXPECT_EQ(heard(), Texts({"target 12"}));
    EXPECT_EQ(roles(), Texts());
}

TEST_F(PartyTest, ItsMenuOffersWhatOneMay) {
    EXPECT_EQ(window.menu_visibili(), Texts()) << "who he is there, isn't known yet";
    lead(STATE_NORMAL);
    EXPECT_EQ(window.menu_visibili(), Texts({"exit"}));
    // The heal is announced while he isn't the leader, and it must still be there once he is.
    party.party_heal_ready();
    lead();
    EXPECT_EQ(window.menu_visibili(), Texts({"disband", "heal"}));
    EXPECT_TRUE(window.premi_menu("heal"));
    frame();
    // One use takes it away until it is announced again.
    EXPECT_FALSE(window.premi_menu("heal"));
    EXPECT_TRUE(window.premi_menu("disband"));
    EXPECT_EQ(heard(), Texts({"skill 1 0", "leave"}));

    window.premi_modo(1);
    EXPECT_EQ(heard(), Texts({"share 1"}));
    EXPECT_EQ(party.modo(), 0) << "the server decides";
    party.set_loot_mode(1);
    // Without the lead a press on the mode asks for nothing and changes nothing.
    lead(STATE_NORMAL);
    window.premi_modo(0);
    EXPECT_EQ(heard(), Texts());
    EXPECT_EQ(party.modo(), 1);
}

TEST_F(PartyTest, ShowsWhoIsNearAndHowHeIs) {
    const auto cards = [&] {
        frame();
        return window.descendants<PartyMemberCard>().size();
    };
    const auto icons = [&] {
        frame();
        return std::ranges::count_if(window.descendants<PictureBox>(), is_shown);
    };
    party.update_member(RUNA, STATE_ATTACKER, 150, {10, 0, -3, 5});
    // Nobody in the party has this number, so no card may come of it.
    party.update_member(99, STATE_ATTACKER, 50, {});
    EXPECT_EQ(icons(), 2);
    EXPECT_TRUE(shows("PARTY_MEMBER_OFFLINE"));
    party.unlink_member(RUNA);
    EXPECT_EQ(icons(), 0);
    // Linking her again brings the pictures back without another update: the party has kept her
    // state meanwhile.
    party.link_member(RUNA, RUNAS_VID);
    EXPECT_EQ(icons(), 2);
    // Adding a known member loses her link but not her role, and doesn't make a fourth card.
    party.add_member(RUNA, "Runa");  // again: she comes from elsewhere
    EXPECT_EQ(icons(), 0);
    EXPECT_EQ(party.member(RUNA)->role, STATE_ATTACKER);
    EXPECT_EQ(cards(), 3u);

    party.remove_member(ODO);
    EXPECT_EQ(cards(), 2u);
    EXPECT_TRUE(window.visible);
    party.unlink_all();
    party.remove_member(ME);  // even so he knows that it is he who leaves
    EXPECT_EQ(cards(), 0u);
    EXPECT_FALSE(window.visible);
    window.visible = true;  // whatever has hidden it doesn't know that the party is over
    frame();
    EXPECT_FALSE(window.visible);
}

}  // namespace
