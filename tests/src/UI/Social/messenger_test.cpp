// The player's contacts, and what he does with them.
#include "practice/service/say.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/chat_manager.h"
#include "src/Network/guild_comandi.h"
#include "src/Packets/together_fields.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/messenger_ui.h"
#include "tests/kit/told_client_test.h"

namespace {

using Texts = std::vector<std::string>;

// The window is fed with packets, and what it asks for in return is gathered in one list. A test
// can thus check the order of the requests and also that nothing else was asked.
class MessengerTest : public ToldClientTest {
protected:
    MessengerTest() {
        screen.size = {420, 400};
        for (auto* told : {&window.friend_add_requested, &window.friend_remove_requested, &window.whisper_requested})
            told->connect(&window, [&](const std::string& name) { asked.push_back(name); });
        window.member_expelled.connect(&window, [&](u32 pid) { asked.push_back(std::to_string(pid)); });
        gc.chat.system_message.connect(&window, [&](const std::string& text) { asked.push_back(text); });
        window.show_window();
    }
    using enum ContactNews::Kind;
    // The 4 bytes before the names are the header, the two of the length and the kind.
    void hear_of(ContactNews::Kind kind, const std::string& names) {
        hear(packet_of(GC_MESSENGER, u16(4 + names.size()), kind, as_bytes(names)));
    }
    // A name stands behind its length, and in lists behind whether he plays.
    static std::string sized(const std::string& name) { return char(name.size()) + name; }
    static std::string off(const std::string& name) { return '\0' + sized(name); }
    static std::string on(const std::string& name) { return '\1' + sized(name); }
    // The groups from the first to the guild's.
    std::string friends() const { return window.descrivi().substr(0, window.descrivi().find(" ;")); }
    // The description holds the groups one after another, so the team's part is cut out between
    // its heading and the next bar.
    std::string team() const {
        const std::string all = window.descrivi();
        return all.substr(all.find("Team"), all.find(" |") - all.find("Team"));
    }
    Texts rows() const {  // below the first heading
        Texts texts;
        for (const Button* row : window.descendant<Scroll>()->descendants<Button>()) texts.push_back(row->text);
        return texts;
    }
    // Tooltips are compared as the player reads them, after the key has been looked up. An unknown
    // one throws, because a reference can't be empty.
    const Button& button(const char* tooltip) const {
        for (const Button* one : window.descendants<Button>())
            if (one->tooltip == interfaccia(tooltip)) return *one;
        throw std::runtime_error(tooltip);
    }
    // ASSERT_TRUE leaves this helper and not the test that called it, so the checks after a failed
    // answer still run.
    void answer(size_t number) {
        ASSERT_TRUE(window.child<Question>());
        window.child<Question>()->answer(number);
        frame();
    }

    MessengerUI& window = ::window(gc, gc.messenger_ui);
    Texts asked;
};

TEST_F(MessengerTest, FollowsWhatTheServerTells) {
    // Bruno's 3 counts as playing, like 1. The last entry keeps five bytes: the flag, the length
    // 10 and "Car". Ten letters are promised and three are there, so the name is dropped instead
    // of being read past the end.
    hear_of(FRIENDS, off("Ada") + '\3' + sized("Bruno") + on("Car is cut").substr(0, 5));
    EXPECT_EQ(friends(), "Amici: Ada (off), Bruno (on)") << "the last name is cut off";
    hear_of(COMES, sized("Carla"));
    hear_of(AWAY, on("Carla"));
    // Dario is no friend, so the news about him leaves no trace in the list.
    hear_of(AWAY, on("Dario"));
    // A second list brings the named ones up to date and keeps the others: Ada stays although she
    // isn't in it.
    hear_of(FRIENDS, off("Bruno"));
    EXPECT_EQ(friends(), "Amici: Ada (off), Bruno (off), Carla (in pausa)");
    // Within a group, whoever is away still stands above those who are off.
    EXPECT_EQ(rows(), Texts({"Amici", "Carla", "Ada", "Bruno", "Gilda", "Team", "[QW]Support"}));
    hear_of(TEAM, '\3' + sized("Elsa"));
    hear_of(TEAM_GOES, sized("[QW]Support"));
    EXPECT_EQ(team(), "Team: [QW]Support (on), Elsa (on)") << "support is always there";
    look("messenger", 2);

    hear_of(GOES, sized("Carla"));
    hear_of(COMES, sized("Carla"));
    EXPECT_NE(friends().find("Carla (on)"), std::string::npos) << "whoever goes is no longer away";
    EXPECT_TRUE(gc.friends.e_amico("Carla"));
    EXPECT_FALSE(gc.friends.e_amico("Elsa"));

    // The 1200 names are all different, so nothing but the limit can stop the list at 1000.
    std::string crowd;
    for (int i = 0; i < 1200; ++i) crowd += on(std::to_string(i));
    hear_of(FRIENDS, crowd);
    EXPECT_EQ(gc.friends.friends().size(), 1000u) << "no server makes the list longer";
}

TEST_F(MessengerTest, OffersWhatCanBeDoneWithTheChosenOne) {
    gc.game_manager.player_name = "Arvid";
    gc.guild.update_guild_members({{.pid = 5, .name = "Arvid", .grade = 2}, {.pid = 7, .name = "Gino", .grade = 3}});
    gc.guild.set_member_online(7, true);
    hear_of(FRIENDS, off("Ada") + on("Bruno") + on("Carla"));
    hear_of(AWAY, on("Carla"));
    // Whispering needs somebody who is on and not away. Removing works for friends in whatever
    // state, but not for Gino: the player's grade has no right to expel yet.
    const struct {
        const char* name;
        bool whisper, remove;
    } cases[] = {
        {"Ada", false, true},
        {"Bruno", true, true},
        {"Carla", false, true},
        {"Gino", true, false},
        {"[QW]Support", true, false},
    };
    for (const auto& [name, whisper, remove] : cases) {
        ASSERT_TRUE(window.seleziona(name));
        EXPECT_EQ(!button("MESSENGER_WHISPER").disabled, whisper) << name;
        EXPECT_EQ(!button("MESSENGER_DELETE_FRIEND").disabled, remove) << name;
        pass(0.5);
    }
    EXPECT_FALSE(window.seleziona("Arvid")) << "he is no contact of his own";
    EXPECT_EQ(asked, Texts());

    // Twice is a call.
    for (const char* name : {"Bruno", "Carla", "Ada"}) {
        // The two presses are 0.3 seconds apart. Bruno is on and gets a whisper, Carla is away and
        // a message says so, Ada is off and nothing happens.
        find_button(window, name)->press();
        frame(0.3);
        find_button(window, name)->press();
        frame(0.3);
    }
    EXPECT_EQ(std::exchange(asked, {}), Texts({"Bruno", formatta("AFK_CONTATTO_IN_PAUSA", "Carla")}));

    // Whom he has chosen while he was asked, stays.
    window.seleziona("Bruno");
    // The question keeps the name it was opened for. Choosing Ada before the answer must not make
    // her the one who is removed.
    window.premi_cancella();
    window.seleziona("Ada");
    answer(0);
    EXPECT_EQ(friends(), "Amici: Ada (off), Carla (in pausa)");
    // With this right the same button expels a guild member. It then asks with his number, 7,
    // where a friend is removed by name.
    gc.guild.update_grade_auth(2, GuildComandi::AUTH_REMOVE_MEMBER);
    window.seleziona("Gino");
    window.premi_cancella();
    answer(0);
    EXPECT_EQ(asked, Texts({"Bruno", "7"}));
    // A press on a heading folds its group, so Ada has no row any more.
    find_button(window, "Amici")->press();
    EXPECT_TRUE(button("MESSENGER_WHISPER").disabled && !find_button(window, "Ada"));
}

TEST_F(MessengerTest, AFriendIsAddedByName) {
    // Blanks alone ask for nothing, and those around a name are cut off.
    for (const char* name : {"   ", " Ada "}) {
        window.premi_aggiungi();
        window.descendant<LineEdit>()->text = name;
        answer(0);
    }
    EXPECT_EQ(asked, Texts({"Ada"}));
    EXPECT_EQ(friends(), "Amici: -") << "he hasn't agreed yet";
    // The question belongs to the window and must not outlive its hiding, or an answer could come
    // from a window nobody sees.
    window.premi_aggiungi();
    window.hide_window();
    frame();
    EXPECT_FALSE(window.child<Question>());
}

// Each of them would cost more than the server's whole packet if it made the list anew.
TEST_F(MessengerTest, ThousandsOfChangesMakeOneList) {
    std::string all;
    for (int i = 0; i < 680; ++i) all += off("Friend" + std::to_string(i));
    hear_of(FRIENDS, all);
    frame();
    // The address of the first row serves as the mark: a list made anew would have other buttons.
    const auto* first = window.descendant<Scroll>()->descendant<Button>();
    // The names go round, 3000 changes over 680 friends. As 680 is even, a friend gets the same
    // news in each round: those with even numbers come, the others go.
    for (int i = 0; i < 3000; ++i) {
        const std::string name = sized("Friend" + std::to_string(i % 680));
        const Bytes news = packet_of(GC_MESSENGER, u16(4 + name.size()), i % 2 ? GOES : COMES, as_bytes(name));
        // The packets go straight to the handler with no frame between them, so the changes pile
        // up until the frame below draws them together.
        gc.packet_handler->_handle_game_packet(news[0], news);
    }
    EXPECT_EQ(window.descendant<Scroll>()->descendant<Button>(), first) << "nobody could have seen another one";
    frame();
    EXPECT_GE(rows().size(), 680u);
}

}  // namespace
