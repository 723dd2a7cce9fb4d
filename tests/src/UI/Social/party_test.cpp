// The party's panel: what its leader and the others can do there.
#include "src/UI/Social/party_ui.h"
#include "tests/kit/window_test.h"

namespace {

class PartyTest : public WindowTest<PartyUI> {
protected:
    static constexpr u32 ME = 1, RUNA = 2, ODO = 3;
    static constexpr u32 MY_VID = 11, RUNAS_VID = 12;

    PartyTest() {
        window.mio_pid = [] { return ME; };
        window.livello_comando = [this] { return leadership; };
        hear(window.party_kick_requested, "expel %d");
        hear(window.party_leave_requested, "leave");
        hear(window.party_loot_mode_changed, "share %d");
        hear(window.party_set_state_requested, "role %d %d %s");
        hear(window.party_use_skill_requested, "skill %d %d");
        hear(window.party_member_touched, "target %d");
        window.add_member(ME, "Arvid");
        window.add_member(RUNA, "Runa");
        window.add_member(ODO, "");
        window.link_member(ME, MY_VID);
        window.link_member(RUNA, RUNAS_VID);
    }
    void lead(int state = STATE_LEADER) {
        window.update_member(ME, state, 100);
        frame();
    }
    Texts roles() {  // that are offered
        Texts offered;
        if (const Row* roles = window.ruoli_aperti())
            for (const Button* button : roles->children<Button>()) offered.push_back(button->tooltip);
        return offered;
    }
    void press_role(const std::string& tooltip) {
        for (Button* button : window.descendants<Button>())
            if (button->tooltip == tooltip && is_shown(button)) return button->press();
        ADD_FAILURE() << "nobody offers " << tooltip;
    }
    int leadership = 0;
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
    for (const Case& c : {Case{9, {all[6]}}, Case{20, {all[0], all[1], all[2], all[6]}}, Case{40, all}}) {
        leadership = c.level;
        window._tocco_scheda(RUNA);
        EXPECT_EQ(roles(), c.offered) << c.level;
        window._tocco_scheda(RUNA);
        EXPECT_EQ(roles(), Texts());
    }
    heard();

    const auto choose = [&](int present, const char* role) {
        window.update_member(RUNA, present, 100);
        window._tocco_scheda(RUNA);
        press_role(role);
        return heard();
    };
    EXPECT_EQ(choose(STATE_NORMAL, "PARTY_SET_BUFFER"), Texts({"target 12", "role 2 4 true"}));
    EXPECT_EQ(choose(STATE_ATTACKER, "PARTY_SET_BUFFER"), Texts({"target 12", "role 2 2 false", "role 2 4 true"}));
    EXPECT_EQ(choose(STATE_ATTACKER, "PARTY_SET_NORMAL"), Texts({"target 12", "role 2 2 false"}));
    EXPECT_EQ(choose(STATE_NORMAL, "TARGET_BUTTON_EXCLUDE"), Texts({"target 12", "expel 2"}));
    EXPECT_EQ(roles(), Texts());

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
    window.party_heal_ready();
    lead();
    EXPECT_EQ(window.menu_visibili(), Texts({"disband", "heal"}));
    EXPECT_TRUE(window.premi_menu("heal"));
    EXPECT_FALSE(window.premi_menu("heal"));
    EXPECT_TRUE(window.premi_menu("disband"));
    EXPECT_EQ(heard(), Texts({"skill 1 0", "leave"}));

    window.premi_modo(1);
    EXPECT_EQ(heard(), Texts({"share 1"}));
    EXPECT_EQ(window.modo(), 0) << "the server decides";
    window.set_loot_mode(1);
    lead(STATE_NORMAL);
    window.premi_modo(0);
    EXPECT_EQ(heard(), Texts());
    EXPECT_EQ(window.modo(), 1);
}

TEST_F(PartyTest, ShowsWhoIsNearAndHowHeIs) {
    const auto shown = [&](u32 pid) {
        for (const PartyCardSnapshot& card : window.membri())
            if (card.pid == pid) return fill_text("%s %d %s", card.nome, card.hp, card.in_vista);
        return std::string();
    };
    const auto icons = [&] { return std::ranges::count_if(window.descendants<PictureBox>(), is_shown); };
    window.update_member(RUNA, STATE_ATTACKER, 150, {10, 0, -3, 5});
    window.update_member(99, STATE_ATTACKER, 50);
    EXPECT_EQ(shown(RUNA), "Runa 150 true");
    EXPECT_EQ(shown(ODO), "PARTY_MEMBER_OFFLINE 100 false");
    EXPECT_EQ(icons(), 2);
    window.unlink_member(RUNA);
    EXPECT_EQ(icons(), 0);
    window.link_member(RUNA, RUNAS_VID);
    EXPECT_EQ(icons(), 2);
    window.add_member(RUNA, "Runa");  // again: she comes from elsewhere
    EXPECT_EQ(shown(RUNA), "Runa 150 false");
    EXPECT_EQ(window.membri().size(), 3u);

    window.remove_member(ODO);
    EXPECT_TRUE(window.visible);
    window.unlink_all();
    window.remove_member(ME);  // even so he knows that it is he who leaves
    EXPECT_FALSE(window.in_gruppo());
    EXPECT_FALSE(window.visible);
    window.visible = true;  // whatever has hidden it doesn't know that the party is over
    frame();
    EXPECT_FALSE(window.visible);
}

}  // namespace
