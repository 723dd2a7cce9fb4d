// Neighbours answer, come and go.
#include "src/Packets/together_fields.h"
#include "tests/kit/practice_test.h"

namespace {

TEST_F(PracticeTest, ANeighbourAnswersWhoeverWhispersToHim) {
    bring_in("Odo");
    Client& arvid = log_in("guest", 0);
    EXPECT_EQ(service->player("Odo").character.gold, 250000);

    arvid.send_whisper("Odo", "hello");
    // The answer comes back over the connection, so the test waits for it instead of looking at
    // once.
    until([&] { return arvid.heard_text(GC_WHISPER, "Good day!"); });
    EXPECT_TRUE(arvid.heard_text(GC_WHISPER, "Odo"));
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(PracticeTest, ANeighbourInvitesNobodyWhoIsFarAway) {
    Client& arvid = log_in("guest", 0);
    // He is moved on the service's side, so no walk of 90 metres has to be reported.
    service->player("Arvid").at.x += 90 * METRE;
    bring_in("Odo");
    arvid.send_whisper("Odo", "party");
    until([&] { return arvid.heard_text(GC_WHISPER, "Come to me first"); });
}

TEST_F(PracticeTest, ANeighbourIsAFriendWhoGoesAndComesBack) {
    bring_in("Odo");
    Client& arvid = log_in("guest", 0);

    arvid.send_messenger_add_by_name("Odo");
    // Byte 3 of the last messenger packet tells what kind of news it is. The name alone couldn't
    // tell his coming from his going.
    const auto hears = [&](ContactNews::Kind kind) {
        return arvid.heard_text(GC_MESSENGER, "Odo") && arvid.last(GC_MESSENGER)[3] == kind;
    };
    until([&] { return hears(ContactNews::COMES); });
    arvid.send_whisper("Odo", "go");
    until([&] { return hears(ContactNews::GOES); });
    // The same news as at first, but it can only be met anew here, since the wait before it ended
    // on a packet that said he goes.
    until([&] { return hears(ContactNews::COMES); });

    arvid.send_whisper("Odo", "befriend");
    // Sent right behind the whisper, without waiting for an answer. In the end the list of friends
    // has to be empty all the same.
    arvid.send_messenger_remove("Odo");
    until([&] { return service->player("Arvid").character.friends.empty(); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
