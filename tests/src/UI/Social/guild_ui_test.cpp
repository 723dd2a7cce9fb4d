// The guild's windows: what they show of the server's news, and what becomes of the player's wishes.
#include "src/UI/Social/guild_ui.h"

#include "practice/service/say/guilds.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/guild_comandi.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/guild_name_dialog.h"
#include "src/UI/Social/guild_request_ui.h"
#include "tests/kit/told_client_test.h"

using namespace practice;

namespace {

class GuildWindowsTest : public ToldClientTest {
protected:
    // Must be the name used in wolves(), since that is how the client knows which member the
    // player is.
    GuildWindowsTest() { gc.game_manager.player_name = "Ada"; }

    // Ada has the first grade, or another one.
    Guild wolves(int people = 4, int her_grade = 1) {
        Guild guild = {.id = 7, .name = "Wolves", .level = 2, .exp = 1000};
        const char* names[] = {"Ada", "Bruno", "Carla", "Dorin"};
        // Ids begin at 1 and levels at 10. The first member has grade 1, the others 2 + i % 14,
        // which stays between 2 and 15: Bruno gets 3, Carla 4. With equal offers of 100, four
        // people have given a quarter each.
        for (int i = 0; i < people; ++i)
            guild.members.push_back({
                .id = u32(i + 1),
                .name = i < 4 ? names[i] : "Member " + std::to_string(i),
                .race = i % 8,
                .level = 10 + i,
                .grade = i == 0 ? 1 : 2 + i % 14,
                .general = i == 1,
                .offer = 100,
            });
        // Just the names change places. The first member keeps id 1 and grade 1, so Bruno leads
        // when Ada does not. For grade 1 the name is swapped with itself.
        std::swap(guild.members[0].name, guild.members[her_grade == 1 ? 0 : 1].name);
        // Fills all grades first, without rights, so the two lines below must come after it.
        guild.grades.fill({.name = "Member"});
        guild.grades[0] = {"Master", 15};
        guild.grades[1] = {"Captain", GuildComandi::AUTH_ADD_MEMBER | GuildComandi::AUTH_NOTICE};
        // The exclamation mark at the start makes a post a notice. The board shows the text
        // without it.
        guild.posts = {{3, "Bruno", "!Tonight we meet by the lake"}, {2, "Ada", "Who has seen my horse?"}};
        guild.skill_points = 2;
        guild.skills[1] = 3;
        return guild;
    }
    // Plays the server's part: members, information, grades, board and skills come as separate
    // messages.
    void tell_all_of(const Guild& guild) {
        hear(say::guild_members(guild));
        hear(say::guild_information(guild));
        hear(say::guild_grades(guild));
        hear(say::guild_board(guild));
        hear(say::guild_skills(guild));
    }
    GuildUI& open(const char* page) {
        GuildUI& ui = window(gc, gc.guild_ui);
        ui.show_window();
        ui.seleziona_pagina(page);
        frame();
        return ui;
    }
    // Looks for the order in the client's log. The beginning of an order is enough, so one can
    // also check that none of a kind was sent.
    bool asked(const std::string& order) { return logged("[Gilda] CG_GUILD " + order); }
};

TEST_F(GuildWindowsTest, EachPageShowsWhatTheServerTells) {
    tell_all_of(wolves());
    // Experience is shown a hundredfold, 1000 as 100.000. The levels 10 to 13 make 46, and 46 / 4
    // = 11.5 is cut to 11.
    EXPECT_NE(
        open("GUILD_INFO")
            .descrivi()
            .find("nome=Wolves, capo=Ada, livello=2, exp=100.000, exp_rest=1.700.000, membri=4 / 34, media=11"),
        std::string::npos
    ) << gc.guild_ui->descrivi();
    look("guild_info");
    EXPECT_NE(open("BOARD").descrivi().find("Bruno: Tonight we meet by the lake / Ada: Who"), std::string::npos);
    look("guild_board");
    EXPECT_NE(open("MEMBER").descrivi().find("Ada[Master*]"), std::string::npos);
    // This is Bruno: level 11, 100 of the 400 offered, and G for general.
    EXPECT_NE(gc.guild_ui->descrivi().find("/11/25% G"), std::string::npos);
    look("guild_members");
    EXPECT_NE(open("SKILL").descrivi().find("punti 2 energia 50 / 120 | [152:lv3+"), std::string::npos);
    look("guild_skills");
    EXPECT_NE(open("GRADE").descrivi().find("1 Master xxxx, 2 Captain x-x-"), std::string::npos);
    look("guild_grades");
    // There is no page of that name, so the open one stays.
    gc.guild_ui->seleziona_pagina("BASE_INFO");
    EXPECT_EQ(gc.guild_ui->pagina(), "GRADE");
}

TEST_F(GuildWindowsTest, WhatHisGradeForbidsHeSeesBeforeHeTries) {
    tell_all_of(wolves(4, 2));  // Bruno leads, and Ada is a captain
    GuildUI& ui = open("MEMBER");
    // Grades are the master's to give, so the lists are there to be read but can't be opened.
    for (const DropDown* grade : ui.members->descendants<DropDown>()) EXPECT_TRUE(grade->disabled);
    EXPECT_TRUE(shows_text(*ui.members, testo("GUILD_ONLY_MASTER")));
    ui.seleziona_pagina("GRADE");
    frame();
    EXPECT_TRUE(shows_text(*ui.grades, testo("GUILD_ONLY_MASTER")));
    EXPECT_TRUE(find_button(*ui.grades, "Captain")->disabled);
    ui.seleziona_pagina("SKILL");
    frame();
    EXPECT_TRUE(shows_text(*ui.skills, testo("GUILD_NO_SKILL_PERMISSION")));
    EXPECT_FALSE(find_button(*ui.skills, "Learn_152"));

    // Notices are hers, until the master takes that back. Of the posts, only her own can go.
    std::vector<std::string> posted;
    // Collects what the board passes on, which shows what was held back before it reached the
    // server.
    ui.board->posted.connect(&ui, [&](const std::string& text) { posted.push_back(text); });
    ui.seleziona_pagina("BOARD");
    ui.board->commento->text = "!Rain tonight";
    ui.board->invia_commento();
    hear(say::guild_news(GuildNews::GRADE_RIGHTS, u8(2), u8(0)));
    ui.board->commento->text = "!Snow";
    // Setting the text from code is not typing, so the signal is sent by hand.
    ui.board->commento->changed.emit("!Snow");
    frame();
    EXPECT_TRUE(shows_text(*ui.board, testo("GUILD_NO_NOTICE_PERMISSION")));
    ui.board->invia_commento();
    EXPECT_EQ(posted, std::vector<std::string>({"!Rain tonight"}));
    EXPECT_EQ(ui.board->commento->text, "!Snow") << "she may still change it";
    // Rows follow the order of the posts: Bruno's first, then Ada's, the one with a way to delete
    // it.
    const auto rows = ui.board->descendant<Scroll>()->descendants<Row>();
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_FALSE(rows[0]->child("Delete"));
    EXPECT_TRUE(rows[1]->child("Delete"));
}

TEST_F(GuildWindowsTest, TheMastersWishesGoToTheServerWhichDecides) {
    tell_all_of(wolves());
    GuildUI& ui = open("MEMBER");
    ui.members->descendants<DropDown>()[1]->choose(5);
    EXPECT_TRUE(asked("CHANGE_MEMBER_GRADE pid=2 grado=5"));
    // The choice is only a wish. Her own copy keeps the old grade until the server sends the new
    // one.
    EXPECT_EQ(gc.guild->member(2)->grade, 3);
    DropDown& grade_of_carla = *ui.members->descendants<DropDown>()[2];
    grade_of_carla.open();
    // Elin's grade 2 puts her between Ada and Bruno, and everybody below moves down a row. Carla's
    // list now belongs to Bruno's row, so it must close, or a choice would go to the wrong member.
    gc.guild.update_guild_members({{.pid = 9, .name = "Elin", .grade = 2}});
    frame();
    EXPECT_FALSE(grade_of_carla.child<PopupMenu>()->visible) << "Bruno stands there now";
    // With Elin gone, index 1 is Bruno again.
    gc.guild.rimuovi_membro(9);
    frame();
    ui.members->descendants<Button>()[1]->press();
    EXPECT_TRUE(asked("CHANGE_MEMBER_GENERAL pid=2 generale=false"));
    EXPECT_NE(ui.descrivi().find("25% G"), std::string::npos) << "until it has agreed";

    // Clicks before an answer are as many wishes, and the answer to the first doesn't take back the second.
    ui.grades->cambia_permesso_grado(3, GuildComandi::AUTH_ADD_MEMBER);
    // 9 holds both rights, so the second click builds on the first, though no answer has come yet.
    ui.grades->cambia_permesso_grado(3, GuildComandi::AUTH_SKILL);
    EXPECT_TRUE(asked("CHANGE_GRADE_AUTHORITY grado=3 permessi=9"));
    hear(say::guild_news(GuildNews::GRADE_RIGHTS, u8(3), u8(GuildComandi::AUTH_ADD_MEMBER)));
    // 13 is 9 with the right to post notices added. Had the answer above, which names one right,
    // replaced the wishes, the one for skills would be missing here.
    ui.grades->cambia_permesso_grado(3, GuildComandi::AUTH_NOTICE);
    EXPECT_TRUE(asked("CHANGE_GRADE_AUTHORITY grado=3 permessi=13"));
    ui.seleziona_pagina("GRADE");
    frame();
    // Accented letters go through as written, and a blank name becomes Membro. The button is still
    // called Captain the second time, as the server has not agreed to the first name.
    for (const auto& [written, meant] : {std::pair("Città di mare", "Città di mare"), {" ", "Membro"}}) {
        find_button(ui, "Captain")->press();
        ui.descendant<Question>()->descendant<LineEdit>()->text = written;
        ui.descendant<Question>()->answer(0);
        EXPECT_TRUE(asked(std::string("CHANGE_GRADE_NAME grado=2 nome=") + meant));
    }

    // Experience and power: no more than there is, and no question when there is nothing to ask for.
    ui.seleziona_pagina("GUILD_INFO");
    // Too little to offer, so the window explains this instead of asking for an amount.
    gc.points.set(POINT_EXP, 100);
    ui.info->offer_pressed.emit();
    EXPECT_EQ(ui.descendant<Question>()->text(), testo("GUILD_SHORT_EXP"));
    gc.points.set(POINT_EXP, 5000);
    ui.info->offer_pressed.emit();
    // More than she has: the order is cut to her 5000.
    ui.descendant<Question>()->descendant<LineEdit>()->text = "9999";
    ui.descendant<Question>()->answer(0);
    EXPECT_TRUE(asked("OFFER exp=5000"));
    // 2 to the power of 33 doesn't fit in 32 bits, hence the wide type. The order is cut to nine
    // digits.
    gc.points.set(POINT_EXP, i64(1) << 33);
    ui.info->offer_pressed.emit();
    ui.descendant<Question>()->descendant<LineEdit>()->text = std::to_string(i64(1) << 33);
    ui.descendant<Question>()->answer(0);
    EXPECT_TRUE(asked("OFFER exp=999999999")) << "the order has no room for more";
    ui.skills->refill_pressed.emit();  // 50 of 120
    ui.descendant<Question>()->descendant<LineEdit>()->text = "4";
    ui.descendant<Question>()->answer(0);
    frame();
    // The first question asks how many, the second names the price, 100 for each point. The order
    // goes out after the second yes.
    EXPECT_EQ(ui.descendant<Question>()->text(), formatta("GUILD_DO_YOU_HEAL_GSP", 400, 4));
    ui.descendant<Question>()->answer(0);
    EXPECT_TRUE(asked("CHARGE_GSP punti=4"));

    Guild refilled = wolves();
    // The guild starts again at 50 of 120 and she asks for 4, but before the last yes the power
    // has risen to 3 below the top, or to the top. The first time the order shrinks to 3; the
    // second time she is told that nothing is missing.
    for (const int missing : {3, 0}) {  // by others, while he thinks about it
        hear(say::guild_skills(wolves()));
        ui.skills->refill_pressed.emit();
        ui.descendant<Question>()->descendant<LineEdit>()->text = "4";
        ui.descendant<Question>()->answer(0);
        refilled.power = refilled.most_power() - missing;
        hear(say::guild_skills(refilled));
        ui.descendant<Question>()->answer(0);
    }
    EXPECT_TRUE(asked("CHARGE_GSP punti=3"));
    EXPECT_EQ(ui.descendant<Question>()->text(), testo("GUILD_CANNOT_HEAL_GSP_ANYMORE"));
}

TEST_F(GuildWindowsTest, TwoHundredMembersPassByOneAtATime) {
    tell_all_of(wolves(200));
    GuildUI& ui = open("MEMBER");
    // The members begin after the first bar in the description. Nine characters are enough to tell
    // one from the next.
    const auto first = [&] { return ui.descrivi().substr(ui.descrivi().find("| ") + 2, 9); };
    const Vec2 middle = ui.members->on_screen(ui.members->size() / 2.0f);
    EXPECT_EQ(first(), "Ada[Maste");
    const auto turn = [&](float notches) {
        the_tree.input.pointer({.kind = PointerEvent::wheel, .position = middle, .movement = {0, notches}});
    };
    turn(-1);
    const std::string second = first();
    EXPECT_NE(second, "Ada[Maste");
    // More notches than there are members, so the list must stop at its end by itself. Members
    // stand by grade, and 195 % 14 = 13 gives Member 195 grade 15, the lowest there is, so he is
    // near the end and not Member 199.
    for (int i = 0; i < 300; ++i) turn(-1);
    EXPECT_NE(ui.descrivi().find("Member 195"), std::string::npos) << ui.descrivi();
    look("guild_members_200");

    // A finger on a grade drags the list, unless it only taps.
    const std::string last = first();
    // A point inside the seventh grade list on the screen, so the finger lands on a control and
    // not on bare list.
    const Vec2 grade = ui.members->descendants<DropDown>()[6]->on_screen({20, 10});
    const auto finger = [&](PointerEvent::Kind kind, float down) {
        the_tree.input.pointer(
            {.kind = kind, .position = grade + Vec2(0, down), .movement = {0, down}, .by_touch = true}
        );
    };
    finger(PointerEvent::press, 0);
    // Four units are still a tap and must not move anything. At 65 it has become a drag, and the
    // list goes back towards its beginning.
    finger(PointerEvent::motion, 4);
    EXPECT_EQ(first(), last);
    finger(PointerEvent::motion, 65);
    finger(PointerEvent::release, 65);
    EXPECT_NE(first(), last);

    // When most of them leave, the list follows.
    for (u32 id = 11; id <= 200; ++id) gc.guild.rimuovi_membro(id);
    frame();
    EXPECT_EQ(first(), "Ada[Maste");
    // Ada has id 1. Losing her own place ends the guild for this client and closes the window.
    hear(say::guild_news(GuildNews::MEMBER_REMOVED, u32(1)));  // she herself
    EXPECT_FALSE(gc.guild.ha_gilda());
    EXPECT_FALSE(ui.visible);
}

TEST_F(GuildWindowsTest, InvitationsAndNewNamesAreAnsweredOnce) {
    hear(say::guild_news(GuildNews::INVITATION, u32(7), fixed_text<12>("Wolves")));
    bool said_yes = false;
    // An unrelated question comes between two invitations. It is the direct child of gc, so the
    // answer below reaches it and must not count as a yes to a guild.
    ask(gc, "Something else?", [&] { said_yes = true; });
    hear(say::guild_news(GuildNews::INVITATION, u32(8), fixed_text<12>("Old Oars")));
    ASSERT_EQ(gc.descendants<Question>().size(), 3u);
    gc.child<Question>()->answer(0);
    EXPECT_TRUE(said_yes);
    EXPECT_FALSE(asked("GUILD_INVITE_ANSWER"));
    frame();
    look("guild_invitation");
    for (const char* guild : {"Wolves ", "Old Oars "}) {  // each a question of its own, so no yes goes to the wrong one
        EXPECT_EQ(gc.descendant<Question>()->text(), guild + testo("GUILD_DO_YOU_JOIN"));
        gc.descendant<Question>()->answer(0);
        // The answered question must be gone before the next one can be found.
        frame();
    }
    for (const int guild : {7, 8}) EXPECT_TRUE(asked(fill_text("GUILD_INVITE_ANSWER guild=%d accetta=true", guild)));

    hear(say::ask_for_guild_name());
    NomeGildaDialog& dialog = *gc.guild_name_ui;
    std::vector<std::string> names;
    dialog.chosen.connect(&dialog, [&](const std::string& name) { names.push_back(name); });
    // The field is still empty, so nothing is sent and the dialog stays.
    dialog.conferma();
    EXPECT_TRUE(dialog.visible) << "nothing is no name";
    dialog.campo->text = "Herons";
    look("guild_name");
    dialog.conferma();
    // The first confirmation has closed the dialog, so a second one, as from a double click, sends
    // no second name.
    dialog.conferma();
    EXPECT_EQ(names, std::vector<std::string>({"Herons"}));
    EXPECT_FALSE(dialog.visible);
}

// ---- The board for those who look for each other ----

class GuildRequestsTest : public GuildWindowsTest {
protected:
    // Listens before showing the window, because showing it already asks for the first page. All
    // wishes become short texts: tab and page, tab and name, or id and wish.
    GuildRequestsTest() {
        board.page_wanted.connect(&board, [&](int tab, int page) { asked_for(fill_text("%d:%d", tab, page)); });
        board.name_wanted.connect(&board, [&](int tab, const std::string& name) {
            asked_for(fill_text("%d:%s", tab, name));
        });
        board.wished.connect(&board, [&](u32 id, GuildRequestUI::Wish wish) {
            asked_for(fill_text("%d wish %d", id, int(wish)));
        });
        board.show_window();
    }
    void asked_for(const std::string& what) { heard.push_back(what); }
    // Hands over what was heard and empties the list, so each check sees what came since the one
    // before.
    std::vector<std::string> told() { return std::exchange(heard, {}); }

    std::vector<std::string> heard;
    GuildRequestUI& board = window(gc, gc.guild_request_ui);
};

using Told = std::vector<std::string>;

TEST_F(GuildRequestsTest, OneAsksAGuildAndGuildsAnswer) {
    EXPECT_EQ(told(), Told({"0:1"}));
    Guild wolves_ = wolves(), oars = wolves(3);
    oars.id = 8, oars.name = "Old Oars";
    // The player has id 5 here and has already applied to the Old Oars. Her box there takes the
    // request back, wish 1, while the one at the Wolves makes a new one, wish 0.
    oars.applicants = {{.id = 5}};
    hear(say::guild_page({}, {&wolves_, &oars}, 5));
    look("guild_requests");
    const auto boxes = [&] {
        std::vector<Button*> found;
        for (Button* one : board.descendants<Button>())
            if (one->name == "request") found.push_back(one);
        return found;
    };
    for (Button* box : boxes()) {
        box->press();
        board.descendant<Question>()->answer(0);
    }
    EXPECT_EQ(told(), Told({"7 wish 0", "8 wish 1"}));
    board.campo->text = "  ";
    // Blanks are no name, so this search sends nothing and the list below holds one entry.
    board.cerca_nome();
    board.campo->text = "Oars";
    board.cerca_nome();
    EXPECT_EQ(told(), Told({"0:Oars"}));
    hear(say::guilds_found(0, {&oars}, 5));
    EXPECT_EQ(board.campo->text, "");

    // As a member she asks nobody else, and as one who may invite she reads who has asked.
    EXPECT_TRUE(board.descendant<Tabs>()->title(GuildRequestUI::RICHIESTE).disabled);
    // She now leads the Wolves. Of the two boxes one is left, and it can't be pressed.
    tell_all_of(wolves());
    hear(say::guild_page({}, {&wolves_, &oars}, 5));
    ASSERT_EQ(boxes().size(), 1u);
    EXPECT_TRUE(boxes()[0]->disabled);
    board.imposta_scheda(GuildRequestUI::RICHIESTE);
    // The tab with the applicants has the number 4 and asks for its first page on being opened.
    EXPECT_EQ(told(), Told({"4:1"}));
    hear(say::applicant_page({.tab = 4}, {{.id = 9, .name = "Runa", .race = 8, .level = 3, .skill_group = 1}}));
    look("guild_applicants");
    find_button(board, "1")->press();
    // Answer 1 is the question's second choice, which sends wish 3 for applicant 9.
    board.descendant<Question>()->answer(1);
    EXPECT_EQ(told(), Told({"9 wish 3"}));
}

TEST_F(GuildRequestsTest, PagesComeInGroupsOfFive) {
    struct Case {
        int page, pages;
        std::string ways;  // with where each leads; in brackets: where one is
    };
    // Page 7 of 12 lies in the group 6 to 10: back leads to 1, next to 11, and the outer buttons
    // to 1 and 12. Page 5 of 6 needs one step forward and no jump to the last. With one page or
    // none there is nothing to press.
    for (const Case& c : {
             Case{7, 12, "backLastBtn1 backBtn1 6 [7] 8 9 10 nextBtn11 nextLastBtn12"},
             Case{5, 6, "1 2 3 4 [5] nextBtn6"},
             Case{3, 3, "1 2 [3]"},
             Case{1, 1, ""},
             Case{0, 0, ""},
         }) {
        hear(say::guild_page({.page = c.page, .pages = c.pages}, {}, 0));
        told();
        std::string ways;
        // Fetched anew at each use, because every answer about a page may build the row again.
        const auto buttons = [&] { return board.descendant<Row>("pages")->children<Button>(); };
        for (size_t i = 0; i < buttons().size(); ++i) {
            Button* way = buttons()[i];
            if (way->disabled) continue;
            // Read before the press, which may change it.
            const bool there = way->down;
            const std::string text = way->text->empty() ? way->name : *way->text;
            way->press();
            // The wish reads like 0:11, so the page starts at the third character. If a press sent
            // nothing, at() throws.
            const std::string target = told().at(0).substr(2);
            ways += (ways.empty() ? "" : " ") + (there ? "[" + text + "]" : text == target ? text : text + target);
            // Answers with the starting page again, so the next button is pressed from the same
            // place.
            hear(say::guild_page({.page = c.page, .pages = c.pages}, {}, 0));
        }
        EXPECT_EQ(ways, c.ways);
    }
}

}  // namespace
