// What becomes of the packets with which a server tells its stories.
#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Packets/packet_handler.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Quests/quest_letters.h"
#include "src/UI/Quests/quest_log_ui.h"
#include "tests/kit/find_button.h"
#include "tests/kit/game_test.h"

namespace {

// Packets go in through receive(), and the tests then look at what the client shows. The clock is
// stopped, so a countdown depends on pass() and not on how fast the machine runs.
class QuestPacketsTest : public GameTest {
protected:
    QuestPacketsTest() { stop_clock(); }

    // size is the length that the packet claims for its text. A negative one stands for the true
    // length.
    void tell(const std::string& text, int size = -1) {
        const Bytes body = packet_of(u8(1), u16(size < 0 ? text.size() : size), as_bytes(text));
        // The outer size counts the whole packet: one byte for the opcode, two for the size
        // itself, then the body, hence the 3.
        receive(packet_of(GC_SCRIPT, u16(body.size() + 3), body));
    }
    void receive(const Bytes& packet) { gc.packet_handler->_handle_game_packet(packet[0], packet), frame(); }
    std::string letters() const {
        std::string names;
        // A null _lettere_quest reads as no letters at all.
        if (gc._lettere_quest)
            for (const Button* letter : gc._lettere_quest->descendants<Button>()) names += letter->tooltip + ";";
        return names;
    }

    GameClient& gc = root.add<GameClient>();
};

TEST_F(QuestPacketsTest, LettersComeAndGoWithoutAPage) {
    tell("[QUESTBUTTON idx;3|name;Fish][DONE][ENTER] ");
    // A button with no idx or a negative one gives no letter, so of these three just Hen is added.
    tell("[QUESTBUTTON idx;7|name;Hen][QUESTBUTTON name;Nobody][QUESTBUTTON idx;-1|name;Nobody]");
    // A tab after the tag's name does as well as a space. As idx 3 is already there, its letter
    // gets a new name and no second one appears.
    tell("[QUESTBUTTON\tidx;3|name;Big fish]");
    EXPECT_EQ(letters(), "Big fish;Hen;");
    EXPECT_FALSE(gc.npc_dialog_ui);

    // While input_ignore is set, the text makes no page, but the letter's tag in the same packet
    // must still be obeyed.
    gc.input_ignore = true;
    tell("[QUESTBUTTON_CLOSE idx;3]unseen");
    EXPECT_EQ(letters(), "Hen;");
    EXPECT_FALSE(gc.npc_dialog_ui);
    gc.input_ignore = false;
    // The packet claims 60000 bytes and holds far fewer; what is there is read all the same, and
    // so is a tag that ends in an empty part.
    tell("[QUESTBUTTON_CLOSE idx;7|]seen", 60000);
    EXPECT_EQ(letters(), "");
    pass(1);
    EXPECT_EQ(gc.npc_dialog_ui->testo_pagina(), "seen");
}

TEST_F(QuestPacketsTest, QuestionsInAHurryEndInANo) {
    const auto ask = [this](const std::string& message, u32 seconds, u32 pid) {
        receive(packet_of(GC_QUEST_CONFIRM, fixed_text<64>(message), seconds, pid, u8(0)));
    };
    ask("First?", 0, 5);
    ask("Patient?", 0, 5);  // the same one: his first question is gone
    ask("Quick?", 10, 6);
    ask("Quicker?", 5, 6);  // the server waits for both answers
    const auto open = [this] { return gc.ui_container.descendants<Question>(); };
    // Four were asked and three are open: the second for pid 5 took the place of the first, while
    // both for pid 6 stay.
    ASSERT_EQ(open().size(), 3u);
    EXPECT_FALSE(open()[0]->esc_aperta()) << "he may be fighting";
    EXPECT_EQ(open()[1]->descendant<Label>()->text, "UI_LEFT_TIME");
    // After 6 seconds the question with 5 has run out; after 5 more, 11 in all, so has the one
    // with 10. The log is cleared in between, so that the second refusal can't be mistaken for the
    // first.
    for (const double seconds : {6, 5}) {
        log.clear();
        pass(seconds);
        EXPECT_TRUE(logged("Quest confirm rejected: pid=6"));
    }
    // The question asked with 0 seconds has no time limit and is still open after those 11.
    ASSERT_EQ(open().size(), 1u);
    open()[0]->answer(0);
    EXPECT_TRUE(logged("Quest confirm accepted: pid=5"));
    EXPECT_FALSE(gc.ui_container.child("QuestConfirm 5"));
}

TEST_F(QuestPacketsTest, TheListKeepsWhatIsUnderWay) {
    // The flag tells which fields follow: bit 1 a single byte, bit 2 a title of 31 bytes. With
    // neither, the quest leaves the list.
    const auto inform = [this](u16 quest, u8 flag, const std::string& title) {
        Bytes packet = packet_of(GC_QUEST_INFO, u16(0), quest, flag);
        if (flag & 1) append(packet, u8(9));
        if (flag & 2) append(packet, fixed_text<31>(title));
        receive(packet);
    };
    inform(12, 3, "Twelve");
    inform(3, 2, "Three");
    inform(12, 1, "");  // without a title it keeps its own
    // This local name hides the fixture's log until the end of the test.
    QuestLogUI& log = *gc.quest_log_ui;
    log.toggle();
    frame();
    ItemList& list = *log.descendant<ItemList>();
    const auto read = [&] {
        std::string texts;
        for (const ListItem& item : *list.items) texts += item.text + ";";
        return texts;
    };
    // Twelve came first but stands second, so the rows don't keep the order of arrival.
    EXPECT_EQ(read(), "• Three;• Twelve;");
    list.press(1);
    Button* track = find_button(log, "QUEST_TRACK");
    ASSERT_TRUE(track);
    track->press();
    EXPECT_EQ(read(), "• Three;★ Twelve;");
    // The chosen quest goes away, so the button has nothing left to act on and must be disabled.
    inform(12, 0, "");
    EXPECT_EQ(read(), "• Three;");
    EXPECT_TRUE(track->disabled);
    // The star is back without another press: which quest is tracked outlives its absence from the
    // list.
    inform(12, 2, "Twelve");
    EXPECT_EQ(read(), "• Three;★ Twelve;");
    inform(3, 0, "");
    inform(12, 0, "");
    const auto says_so = [](const Label* one) { return one->text == "QUEST_LOG_EMPTY"; };
    EXPECT_TRUE(std::ranges::any_of(log.descendants<Label>(), says_so));
}

}  // namespace
