// Letters: one stays until its errand is done, and then there is the next one.
#include "practice/service/story.h"
#include "tests/kit/practice_test.h"

namespace {

class ErrandsTest : public PracticeTest {
protected:
    practice::Player& player() { return service->player("Arvid"); }
    practice::QuestProgress& progress(const char* story) { return player().character.quests[story]; }

    // Goes through all that was heard, in order, and keeps the latest state of each letter by the
    // digit after "idx;". A title "^FISH_TITLE" becomes "FISH", and a packet without a quest
    // button removes its letter. The rest is joined in the order of the digits, with a blank after
    // each, so expected texts end with one.
    void expect_letters(const std::string& titles) {
        const auto shown = [&] {
            std::map<std::string, std::string> letters;
            for (const Bytes& packet : arvid.heard) {
                const std::string text(as_text(packet));
                const size_t name = text.find("|name;^"), number = text.find("idx;");
                if (packet[0] != 45 || name == text.npos) continue;
                const bool open = text.find("[QUESTBUTTON ") != text.npos;
                letters[text.substr(number + 4, 1)] = open ? text.substr(name + 7, text.find("_TITLE") - name - 7) : "";
            }
            std::string all;
            for (const auto& [key, title] : letters) all += title.empty() ? "" : title + " ";
            return all;
        };
        until([&] { return shown() == titles; });
    }

    Client& arvid = log_in("guest", 0);
};

TEST_F(ErrandsTest, WhoHasHelpedIsSentFurtherOut) {
    expect_letters("HEN RHYME ");
    // 100 marks an errand as done, which makes room for the next ones. FISH is set to its first
    // step, so there is something to do in the list.
    progress("HEN").stage = progress("RHYME").stage = 100;
    progress("FISH").stage = 1;
    player().line.child<practice::Stories>()->done("refined");  // also before somebody asks for it
    expect_letters("FISH ALP ");
    EXPECT_TRUE(arvid.ever_heard(GC_CHAT, "LETTER_CAME"));
    EXPECT_TRUE(arvid.ever_heard(GC_QUEST_INFO, "^FISH_TITLE*^\n^FISH_DO_1*^")) << "the list says what to do";
    arvid.send_script_button(2);
    until([&] { return arvid.ever_heard(GC_SCRIPT, "letter][COLOR r;0.23|g;0.14|b;0.07]^FISH_DO_1*^"); });

    progress("FISH").stage = 100;
    // Letters from before the journey would still count as open, so the reading starts afresh with
    // those shown on the new map.
    arvid.heard.clear();
    player().warp("map_c2");
    expect_letters("DEEP BEAST ");
    until([&] { return service->find_player("Arvid"); });
    // Taken once the player is there again, since the warp has changed his map.
    practice::GameMap& meadow = player().map;
    meadow.hit(meadow.add_monster(106, player().at), player(), 5000);
    expect_letters("DEEP MOOR ");
    until([&] { return arvid.ever_heard(GC_CHAT, "GRATEFUL M9011"); });

    auto& stories = *player().line.child<practice::Stories>();
    for (const auto& [person, thanks] :
         {std::pair(practice::HERBALIST, "ALP_THANKS"), {practice::FISHERMAN, "BEAST_THANKS"}}) {
        // Thanks are given at the first talk and not at the second. Silence can't be waited for,
        // so a fixed time passes before the check.
        for (const bool first : {true, false}) {
            arvid.heard.clear();
            stories.talk(person);
            pass(1, 0.05);
            EXPECT_EQ(arvid.ever_heard(GC_SCRIPT, thanks), first) << thanks;
        }
    }
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(ErrandsTest, TheSongCountsItsDogs) {
    progress("RHYME").stage = 1;
    practice::GameMap& map = player().map;
    // Two dogs raise the count and the third leads to the next step. Each is waited for before the
    // next falls, so a dog that isn't counted shows at once.
    for (const char* told : {"RHYME_DO_1 1", "RHYME_DO_1 2", "RHYME_DO_2"}) {
        map.hit(map.add_monster(101, player().at), player(), 1000);
        until([&] { return arvid.ever_heard(GC_QUEST_INFO, told); });
    }
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
