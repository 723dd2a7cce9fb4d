// The guild's windows: what they show of the server's news, and what becomes of the player's wishes.
#include "src/UI/Social/guild_ui.h"

#include "practice/service/say_guilds.h"
#include "src/Network/guild_comandi.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/guild_name_dialog.h"
#include "src/UI/Social/guild_request_ui.h"
#include "tests/kit/told_client_test.h"

using namespace practice;

namespace {

class GuildWindowsTest : public ToldClientTest {
protected:
    GuildWindowsTest() { gc.game_manager.set_player_data({.name = "Ada"}); }

    // Ada has the first grade, or another one.
    Guild wolves(int people = 4, int her_grade = 1) {
        Guild guild = {.id = 7, .name = "Wolves", .level = 2, .exp = 1000};
        const char* names[] = {"Ada", "Bruno", "Carla", "Dorin"};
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
        std::swap(guild.members[0].name, guild.members[her_grade == 1 ? 0 : 1].name);
        guild.grades.fill({.name = "Member"});
        guild.grades[0] = {"Master", 15};
        guild.grades[1] = {"Captain", GuildComandi::AUTH_ADD_MEMBER | GuildComandi::AUTH_NOTICE};
        guild.posts = {{3, "Bruno", "!Tonight we meet by the lake"}, {2, "Ada", "Who has seen my horse?"}};
        guild.skill_points = 2;
        guild.skills[1] = 3;
        return guild;
    }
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
    bool asked(const std::string& order) const { return logged("[Gilda] CG_GUILD " + order); }
};

TEST_F(GuildWindowsTest, EachPageShowsWhatTheServerTells) {
    tell_all_of(wolves());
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
    EXPECT_NE(gc.guild_ui->descrivi().find("/11/25% G"), std::string::npos);
    look("guild_members");
    EXPECT_NE(open("SKILL").descrivi().find("punti 2 energia 50 / 120 | [152:lv3+"), std::string::npos);
    look("guild_skills");
    EXPECT_NE(open("GRADE").descrivi().find("1 Master xxxx, 2 Captain x-x-"), std::string::npos);
    look("guild_grades");
    gc.guild_ui->seleziona_pagina("BASE_INFO");
    EXPECT_EQ(gc.guild_ui->pagina(), "GRADE");
}

TEST_F(GuildWindowsTest, Requests) {
    GuildRequestUI& board = window(gc, gc.guild_request_ui);
    board.show_window();
    Guild a = wolves(), b = wolves(3), c = wolves(2);
    b.id = 8, b.name = "Old Oars", c.id = 9, c.name = "Herons";
    b.applicants = {{.id = 5}};
    hear(say::guild_page({.tab = 0, .page = 7, .pages = 12, .first = 48}, {&a, &b, &c}, 5));
    look("guild_requests");
}

}  // namespace
