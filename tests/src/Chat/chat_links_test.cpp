/*
 * Checks what item and player links lead to, and which links in a chat line may keep their text.
 * The readers take a link already split at its colons, while with_honest_links takes the runs of
 * from_chat_codes and is stricter with lines written by others.
 */
#include "src/Chat/chat_links.h"

#include "engine/text/split.h"
#include "src/Chat/chat_codes.h"
#include "tests/kit/content_test.h"

namespace {

class ChatLinksTest : public ContentTest {
protected:
    // Links write the vnum in hexadecimal: 13 is 19, which has a name here, and 14 is 20, which
    // has none.
    ChatLinksTest() { put("Assets/Locale/it/item_names.txt", "19\tSpada+9\n"); }
};

TEST_F(ChatLinksTest, TellWhatLiesBehindThem) {
    // The x leaves no trace among the seven sockets. After them 5 and -12 make a pair, and the 6
    // without a partner gets the value 0.
    const ItemRecord sword = oggetto_da_link(split("item:13:0:1:x:6d7e:0:0:0:0:0:5:-12:6", ':'));
    EXPECT_EQ(sword.vnum, 19);
    EXPECT_EQ(sword.sockets, std::vector<u32>({1, 0x6d7e, 0, 0, 0, 0, 0}));
    EXPECT_EQ(sword.attrs, std::vector<ItemBonus>({{5, -12}, {6, 0}}));
    for (const char* nothing : {"item:13", "item:14:0", "item:+13:0", "item::0", "msg:13:0", "", "item:ffffffff:0"})
        EXPECT_EQ(oggetto_da_link(split(nothing, ':')), ItemRecord()) << nothing;
    EXPECT_EQ(giocatore_da_link(split("chat_mp:Ada", ':')), "Ada");
    EXPECT_EQ(giocatore_da_link(split("msg", ':')), "");
}

TEST_F(ChatLinksTest, AreWhatTheySeemToBe) {
    // In a line by others an item link shows the item's real name, and a player link whose text
    // doesn't match its target becomes plain text.
    const struct {
        const char *line, *by_game, *by_others;
    } cases[] = {
        {"a |Hitem:13:0|h[Re|cffffffffgno]|r|h", "a <[Re><gno]>", "a <[Spada+9]>"},
        {"|Hitem:14:0|h[Regno]|h", "[Regno]", "[Regno]"},
        {"|Hurl:somewhere|hqui|h", "qui", "qui"},
        {"|Hmsg:Ada|h[Ada]|h e |Hmsg:Eva|h[Ada]|h", "<[Ada]> e <[Ada]>", "<[Ada]> e [Ada]"},
        {"|Hmsg:Odo\u00ad|h[Odo\u00ad]|h", "<[Odo\u00ad]>", "[Odo\u00ad]"},
        {"|Hmsg:do|h[Odo]|h o |Hmsg:do|h[do] Odo|h", "<[Odo]> o <[do] Odo>", "[Odo] o [do] Odo"},
    };
    const auto shown = [](const char* line, bool by_others) {
        std::string text;
        for (const TextRun& run : with_honest_links(from_chat_codes(line), by_others))
            text += run.link.empty() ? run.text : "<" + run.text + ">";
        return text;
    };
    for (const auto& [line, by_game, by_others] : cases) {
        EXPECT_EQ(shown(line, false), by_game);
        EXPECT_EQ(shown(line, true), by_others);
    }
}

}  // namespace
