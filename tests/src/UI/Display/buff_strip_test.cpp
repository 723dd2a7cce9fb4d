/*
 * Checks the strip of running effects by the tooltips of its squares. The fixture writes a small
 * table of effects and a text, the tests change PlayerAffects, and the strip follows when a frame
 * passes.
 */
#include "src/UI/Display/buff_strip.h"

#include "src/Player/player_affects.h"
#include "tests/kit/content_test.h"

namespace {

class BuffStripTest : public ContentTest {
protected:
    BuffStripTest() {
        put("Assets/Data/affect_icons.json", R"({
            "4": {"icon": "cry.png", "voce": "BATTLE_CRY", "name": {"it": "Grido"}},
            "200": {"icon": "boots.png", "voce": "", "name": {"it": "Passo svelto"}}
        })");
        put("Assets/Locale/it/locale_game.txt", "LEFT_TIME\tTempo rimasto\n");
    }
    std::vector<std::string> shown() {
        std::vector<std::string> texts;
        for (const Panel* square : strip.children<Panel>()) texts.push_back(square->tooltip);
        return texts;
    }
    using Texts = std::vector<std::string>;

    PlayerAffects affects;
    BuffStrip& strip = root.add<Layer>(1).add<BuffStrip>(affects);
};

TEST_F(BuffStripTest, CountsDownWhatThePlayerHas) {
    // 3700 seconds read 1h 1m 39s after one frame, as begun seconds aren't shown.
    affects.add(200, 3700);
    affects.add(99, 60);  // not in the table
    // Above FOR_EVER time stands still: the text stays at 100001 seconds, which is 1d 3h 46m 41s.
    affects.add(4, PlayerAffects::FOR_EVER + 1);
    frame();
    const std::string for_ever = "Grido\n(Tempo rimasto : 1d 3h 46m 41s)";
    EXPECT_EQ(shown(), (Texts{"Passo svelto\n(Tempo rimasto : 1h 1m 39s)", for_ever}));
    // The same effect again gets the new time and keeps its square and its place.
    affects.add(200, 61);  // again
    pass(1);
    EXPECT_EQ(shown(), (Texts{"Passo svelto\n(Tempo rimasto : 1m 0s)", for_ever}));
    pass(60);
    EXPECT_EQ(shown(), Texts{for_ever});
    affects.remove(4);
    frame();
    EXPECT_EQ(shown(), Texts());
}

}  // namespace
