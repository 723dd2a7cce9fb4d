/*
 * Lets guilds declare war by chat command and follows each war both on the server and in the
 * packets that members get. One war is fought against a neighbour's guild until it is won; the
 * other is first refused by a master, then agreed to, and joined and left by a third player while
 * it runs. A guild has to be founded before its war is looked up, as the lookups take both guilds
 * for granted.
 */
#include "practice/service/fighting.h"
#include "tests/kit/practice_test.h"

using namespace practice;

namespace {

class PracticeGuildWarsTest : public PracticeTest {
protected:
    void found(Client& master, const std::string& name) {
        master.send_answer_make_guild(name);
        until([&] { return service->guilds.named(name); });
    }
    // Null before the war is declared and again once it is over, so callers check it before they
    // read points.
    GuildWar* war() {
        const Guild *wolves = service->guilds.named("Wolves"), *others = service->guilds.named("Old Oars");
        return service->guild_wars.between(wolves->id, others->id);
    }
    // Of the war's state, or of anything else that guilds hear.
    static bool heard(const Client& client, u8 kind, u8 last_byte) {
        return std::ranges::any_of(client.heard, [=](const Bytes& packet) {
            return packet[0] == 75 && packet[3] == kind && packet.back() == last_byte;
        });
    }
};

TEST_F(PracticeGuildWarsTest, ANeighboursGuildFightsWhoeverDeclaresWar) {
    Client& arvid = log_in("guest", 0);
    found(arvid, "Wolves");
    arvid.send_chat("/war Old Oars 1");  // its master isn't there
    until([&] { return arvid.heard_text(GC_CHAT, "Odo: ^NOT_PLAYING*^"); });
    arvid.send_chat("/war Old Owls 1");
    until([&] { return arvid.heard_text(GC_CHAT, "GUILD_UNKNOWN"); });
    bring_in("Odo");
    arvid.send_chat("/war Old Oars 1");
    until([&] { return war() && war()->runs; });
    until([&] { return heard(arvid, 15, 6); });

    Player &he = service->player("Arvid"), &odo = service->player("Odo");
    for (u32 points = 1; points <= GuildWar::POINTS_TO_WIN; ++points) {
        hit(he, odo.vid, 100'000);
        // The winning point ends the war, so in the last round war() may be null already.
        until([&] { return heard(arvid, 19, 0) && (!war() || war()->points[0] == points); });
        // Odo has to stand again, or the next hit would find nobody to kill.
        odo.rise(false);
    }
    EXPECT_FALSE(war());
    until([&] { return heard(arvid, 15, 7); });
    EXPECT_TRUE(arvid.ever_heard(GC_CHAT, "Wolves ^GUILD_WINS_WAR 5 0*^"));
}

TEST_F(PracticeGuildWarsTest, AMasterMayRefuse) {
    Client &arvid = log_in("guest", 0), &selma = log_in("guest2", 0);
    found(arvid, "Wolves");
    found(selma, "Ravens");
    selma.send_chat("/war Wolves 0");
    until([&] { return heard(arvid, 15, 3); });
    arvid.send_chat("/nowar Ravens");
    const auto between = [&] {
        return service->guild_wars.between(service->guilds.named("Wolves")->id, service->guilds.named("Ravens")->id);
    };
    until([&] { return !between() && selma.heard_text(GC_CHAT, "Arvid: ^NO_THANKS*^"); });
    EXPECT_FALSE(heard(selma, 15, 6));

    pass(6);  // before she may ask again
    selma.send_chat("/war Wolves 0");
    arvid.send_chat("/war Ravens 0");  // each means yes
    until([&] { return heard(selma, 15, 6) && heard(arvid, 15, 6); });

    Client& torben = log_in("guest3", 0);
    Character& he = service->player("Torben").character;
    Guild& wolves = *service->guilds.named("Wolves");
    EXPECT_FALSE(heard(torben, 15, 6));
    // A newcomer is told of the running war as he joins, and as he leaves that it is over for him,
    // though the guilds fight on.
    service->guilds.join(wolves, he);
    until([&] { return heard(torben, 15, 6); });
    torben.heard.clear();
    service->guilds.leave(wolves, he.id);
    until([&] { return heard(torben, 15, 7); });
}

}  // namespace
