// Guilds of the practice world: two players found one and run it, and neighbours come and go.
#include "src/Network/guild_comandi.h"
#include "tests/kit/practice_test.h"

using namespace practice;
using namespace GuildComandi;

namespace {

class GuildsTest : public PracticeTest {
protected:
    Guild* guild_of(const std::string& name) { return service->guilds.of(service->player(name).character); }
    // For somebody who is in a guild only: neither the guild nor the membership is checked for
    // null.
    GuildMember& member(const std::string& name) { return *guild_of(name)->member(service->player(name).character.id); }
    // Arvid founds it and is its master, Selma joins as a plain member. She can answer once the
    // invitation, kind 14 at byte 3, is the last guild packet she has; both steps end when the
    // server knows of them.
    Guild& wolves() {  // with Arvid and Selma
        arvid.send_answer_make_guild("Wolves");
        until([&] { return guild_of("Arvid"); });
        invita(arvid, service->player("Selma").vid);
        until([&] { return !selma.last(GC_GUILD).empty() && selma.last(GC_GUILD)[3] == 14; });
        rispondi_invito(selma, guild_of("Arvid")->id, true);
        until([&] { return guild_of("Selma"); });
        return *guild_of("Arvid");
    }

    Client& arvid = log_in("guest", 0);
    Client& selma = log_in("guest2", 0);
};

TEST_F(GuildsTest, TwoPlayersFoundOneAndEachMayDoWhatHisGradeAllows) {
    arvid.send_chat("/found_guild");
    until([&] { return !arvid.last(GC_REQUEST_MAKE_GUILD).empty(); });
    // Neither is written like the name it collides with: case, a space at the end and a "!" make
    // no difference, so nobody can pass for another that way.
    for (const char* taken : {"old oars ", "Odo!"}) {  // a guild, and a player
        arvid.heard.clear();
        arvid.send_answer_make_guild(taken);
        until([&] { return arvid.heard_text(GC_CHAT, "GUILD_NAME_TAKEN"); });
    }
    for (const char* unfit : {"Wol\nves", "\ua4f3\ua4d3\ua4f3"}) {  // the last looks like ODO
        arvid.heard.clear();
        arvid.send_answer_make_guild(unfit);
        until([&] { return arvid.heard_text(GC_CHAT, "NAME_UNFIT"); });
    }
    Guild& guild = wolves();
    const u32 id = service->player("Selma").character.id;
    EXPECT_EQ(service->player("Selma").guild(), guild.id);
    until([&] { return arvid.heard_text(GC_CHAT, "Selma ^JOINS_GUILD*^"); });
    Player& risen = service->player("Selma");
    // Enough for the next level, which her entry in the guild must follow.
    risen.gain_exp(risen.character.next_exp());
    EXPECT_EQ(member("Selma").level, risen.level);

    selma.send_guild_post_comment("!Meeting");  // a notice, which isn't hers to give
    until([&] { return selma.heard_text(GC_CHAT, "GUILD_NOT_ALLOWED"); });
    EXPECT_TRUE(guild.posts.empty());
    // Arvid puts her into grade 5, names it and lets it give notices.
    cambia_grado_membro(arvid, id, 5);
    cambia_nome_grado(arvid, 5, "Herald");
    cambia_permessi_grado(arvid, 5, AUTH_NOTICE);
    // The two clients have lines of their own, so her notice could overtake his orders without
    // this wait.
    until([&] { return guild.allows(id, AUTH_NOTICE); });
    selma.send_guild_post_comment("!Meeting");
    until([&] { return arvid.heard_text(GC_GUILD, "!Meeting"); });

    // Orders that only the master may give change nothing.
    cambia_permessi_grado(selma, 5, 15);
    espelli(selma, service->player("Arvid").character.id);
    cambia_generale(selma, id, true);
    // Sent last on the same line: once the post is gone, the three orders before it have been
    // handled too, and the checks below don't come too early.
    selma.send_guild_delete_comment(guild.posts[0].id);  // her own
    until([&] { return guild.posts.empty(); });
    EXPECT_EQ(guild.members.size(), 2u);
    EXPECT_FALSE(member("Selma").general);
    // Grades are counted from 1 but stored from 0, so grade 5 is at index 4. Had her order worked,
    // its rights would be 15.
    EXPECT_EQ(guild.grades[4].rights, AUTH_NOTICE);

    selma.send_chat("/leave_guild");
    until([&] { return !guild_of("Selma"); });
    until([&] { return arvid.heard_text(GC_CHAT, "Selma ^LEAVES_GUILD*^"); });
    // A member just goes, but the guild ends with its master, so he is warned first and has to add
    // "yes".
    arvid.send_chat("/leave_guild");
    until([&] { return arvid.heard_text(GC_CHAT, "^GUILD_ENDS_WITH_YOU*^"); });
    arvid.send_chat("/leave_guild yes");
    until([&] { return !guild_of("Arvid"); });
    EXPECT_EQ(service->guilds.named("Wolves"), nullptr);
}

TEST_F(GuildsTest, ItGrowsByWhatItsMembersGive) {
    Guild& guild = wolves();
    service->player("Selma").character.exp = 250;
    // Refused as a whole and not cut down to 250, or nothing would be left for the next offer.
    offri_exp(selma, 9999);  // more than she has
    offri_exp(selma, 200);
    // Half of what is given reaches the guild: 200 become 100. Selma keeps 250 - 200 = 50, and her
    // entry remembers the full 200.
    until([&] { return guild.exp == 100; });
    EXPECT_EQ(service->player("Selma").character.exp, 50);
    EXPECT_EQ(member("Selma").offer, 200u);

    const i64 gold = service->player("Selma").character.gold;
    ricarica_energia(selma, 3);
    until([&] { return guild.power == 53; });
    // Three units at 100 gold each.
    EXPECT_EQ(service->player("Selma").character.gold, gold - 300);

    alza_skill(arvid, 152);
    // Skill 152 is kept at index 1.
    until([&] { return guild.skills[1] == 1; });
    const int strength = service->player("Selma").strength();
    arvid.send_guild_use_skill(152, 0);
    // Power stood at 53, so falling below 50 shows that the skill was paid for.
    until([&] { return guild.power < 50; });
    // Arvid used the skill, yet Selma grows stronger: it works for members, not just for him.
    EXPECT_GT(service->player("Selma").strength(), strength);
}

TEST_F(GuildsTest, OneAppliesToAGuildAndItsMasterDecides) {
    bring_in("Odo");
    // Part of the name in small letters is enough to find the guild.
    arvid.send_guild_request_name(0, "oars");
    until([&] { return arvid.heard_text(GC_GUILD_REQUEST, "Old Oars"); });
    // With 0 the request applies to a guild; further down the master sends 2 to take an applicant
    // in.
    arvid.send_guild_request(service->guilds.named("Old Oars")->id, 0);
    until([&] { return guild_of("Arvid"); });  // Odo looks at his list
    EXPECT_EQ(guild_of("Arvid")->name, "Old Oars");

    // A neighbour without a guild asks for one, and writes on its board.
    selma.send_answer_make_guild("Wolves");
    until([&] { return guild_of("Selma"); });
    bring_in("Runa");
    selma.send_whisper("Runa", "apply Wolves");
    until([&] { return !guild_of("Selma")->applicants.empty(); });
    selma.send_guild_request(guild_of("Selma")->applicants[0].id, 2);
    until([&] { return guild_of("Runa"); });
    selma.send_whisper("Runa", "post I brought bread");
    until([&] { return selma.heard_text(GC_GUILD, "I brought bread"); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

// Fills a guild with all that has to be kept, stops the service, starts another and compares:
// members, grades, posts, applicants and a war with its points.
TEST_F(GuildsTest, TheyOutliveTheService) {
    Guild &wolves = this->wolves(), &oars = *service->guilds.named("Old Oars");
    wolves.posts.push_back({1, "Selma", "Hello"});
    member("Selma").grade = 3;
    Ref<Client> torben = log_in("guest3", 0);
    torben->send_guild_request(wolves.id, 0);
    until([&] { return wolves.applicants.size() == 1; });
    // Set up on the server directly, as declaring by chat would need Odo to be there and to agree.
    service->guild_wars.declare(wolves, oars, 1);
    service->guild_wars.begin(*service->guild_wars.between(oars.id, wolves.id));
    service->guild_wars.between(oars.id, wolves.id)->points = {2, 1};
    // The clients go before the service that they are connected to.
    for (Client* client : {&arvid, &selma, &*torben}) client->free();
    service->free();
    service = start_service();
    // Looked up again, because the references from above belong to the service that was stopped.
    Guild* guild = service->guilds.named("Wolves");
    ASSERT_TRUE(guild);
    EXPECT_EQ(guild->master().name, "Arvid");
    EXPECT_EQ(guild->members.at(1).grade, 3);
    EXPECT_EQ(guild->posts.at(0).text, "Hello");
    EXPECT_EQ(service->guilds.named("Old Oars")->members.size(), 2u);
    const GuildWar* war = service->guild_wars.between(guild->id, service->guilds.named("Old Oars")->id);
    ASSERT_TRUE(war && war->runs);
    // 2 is for the Wolves, who declared the war, 1 for Old Oars; the order must survive as well.
    EXPECT_EQ(war->points, (std::array{2u, 1u}));

    EXPECT_EQ(guild->applicants.size(), 1u);
    torben = log_in("guest3", 0);
    // Founding a guild withdraws the application that was still waiting with the Wolves, even
    // though it was made before the restart.
    torben->send_answer_make_guild("Ravens");
    until([&] { return guild_of("Torben"); });
    EXPECT_TRUE(guild->applicants.empty()) << "he has one of his own";
}

}  // namespace
