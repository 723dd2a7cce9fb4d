#include "practice/service/neighbours/neighbour.h"

#include "tests/kit/practice_content.h"
#include "tests/kit/practice_test.h"

using practice::Neighbour;

namespace {

TEST_F(PracticeTest, ANeighbourAnswersWhoeverWhispersToHim) {
    Neighbour& odo = root.add<Neighbour>(service->world, "Odo");
    odo.connect_to_server();
    until([&] { return odo.in_game(); });
    Client& arvid = log_in("guest", 0);
    EXPECT_EQ(service->player("Odo").character.gold, 250000);

    arvid.send_whisper("Odo", "hello");
    until([&] { return arvid.heard_text(34, "Good day!"); });
    EXPECT_TRUE(arvid.heard_text(34, "Odo"));
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
