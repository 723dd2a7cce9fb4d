// Two players who find each other, with the practice service between them.
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/made_windows.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/messenger_ui.h"
#include "src/UI/Social/whisper_ui.h"
#include "tests/kit/client_test.h"

namespace {

// Arvid plays through the real client and Selma through a bare one, both on the same practice
// service. The constructor enters the game first and then waits until Arvid's client sees her.
// Arvid acts through menus, windows and keys, Selma by sending packets, and what each of them
// learns has passed through the service. That takes time, so steps wait with until() for their
// effect before the next one builds on it.
class FriendsTest : public ClientTest {
protected:
    FriendsTest() {
        enter_game();
        come();
    }
    // Waiting for her to appear matters, as the menu helpers click on her by her vid.
    void come() {
        selma = log_in("guest2", 0);
        until([&] { return gc.other(service->player("Selma").vid); });
    }
    // Emptiness is tested first because entry 0 is read. She has to be the first in the list, with
    // the expected state.
    bool lists_her(bool online) const {
        return !gc.friends.friends().empty() && gc.friends.friends()[0].online == online && gc.friends.e_amico("Selma");
    }
    std::string offered() {  // with her
        gc.targets._on_entity_clicked(service->player("Selma").vid);
        std::string keys;
        for (const TargetMenuEntry& entry : gc.targets.aggiorna_menu_bersaglio()) keys += entry.key + " ";
        return keys;
    }
    // Returning right after the action ends the loop over the menu. FAIL is reached only when no
    // entry has the key.
    void press_in_menu(const std::string& key) {
        gc.targets._on_entity_clicked(service->player("Selma").vid);
        for (const TargetMenuEntry& entry : gc.targets.aggiorna_menu_bersaglio())
            if (entry.key == key) return entry.action();
        FAIL() << "no " << key;
    }

    Ref<Client> selma;
};

TEST_F(FriendsTest, FriendsSeeEachOtherComeAndGo) {
    press_in_menu("TARGET_MENU_FRIEND");
    until([&] { return selma->heard_text(GC_CHAT, "messenger_auth Arvid"); });
    // The "n" refuses, and the refusal must come back to Arvid in words.
    selma->send_chat("/messenger_auth n Arvid");
    until([&] { return logged("Selma: ^NO_FRIENDSHIP*^"); });
    pass(6);  // asked again at once, she would hear nothing of it

    // Now she asks and he is the one to get a question. Answer 0 accepts, after which both lists
    // must name the other.
    selma->send_messenger_add_by_name("Arvid");
    until([&] { return gc.child<Question>(); });
    EXPECT_NE(gc.child<Question>()->text().find("Selma"), std::string::npos);
    gc.child<Question>()->answer(0);
    until([&] { return lists_her(true); });
    until([&] { return selma->heard_text(GC_MESSENGER, "Arvid"); });
    // The entry for making friends must be gone from the menu once they are friends.
    EXPECT_EQ(offered().find("FRIEND"), std::string::npos);

    arvid().warp("map_b2");
    until([&] { return service->find_player("Arvid") && playing(); });
    EXPECT_TRUE(lists_her(true));
    // Leaves time for news of his going to reach her, so that the next check would notice it.
    pass(6);
    EXPECT_EQ(selma->last(GC_MESSENGER)[3], 4) << "whoever goes to another map hasn't gone";

    selma->free();
    // She must stay listed as a friend, only offline: lists_her() also asks e_amico().
    until([&] { return lists_her(false); });
    // A new client has heard nothing yet, so the packet naming Arvid below must come from this
    // login.
    selma = log_in("guest2", 0);
    until([&] { return lists_her(true); });
    EXPECT_TRUE(selma->heard_text(GC_MESSENGER, "Arvid")) << "her list lasts";

    gc.mobile_toggle_window("messenger");
    gc.messenger_ui->seleziona("Selma");
    gc.messenger_ui->premi_cancella();
    gc.messenger_ui->child<Question>()->answer(0);
    // Looks at the character kept by the service, so the removal must have arrived there and not
    // only in the window.
    until([&] { return arvid().character.friends.empty(); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(FriendsTest, WhispersGoBothWays) {
    press_in_menu("TARGET_MENU_WHISPER");
    // Typed without a click into the field, so the menu entry must have opened the window ready
    // for writing.
    the_tree.input.text("ci sei?");
    the_tree.input.key({.key = Key::enter});
    until([&] { return selma->heard_text(GC_WHISPER, "ci sei?"); });
    selma->send_whisper("Arvid", "al mulino");
    // The same text is read until both lines are in it, so what he sends and what she answers must
    // land in one talk.
    const RichText& talk = *gc.whisper_ui->descendant<RichText>();
    until([&] { return talk.plain() == "Tu: ci sei?\nSelma: al mulino\n"; });
    the_tree.input.key({.key = Key::escape});
    EXPECT_FALSE(gc.whisper_ui->esc_aperta());

    // The entry is chosen by its whole name, with the tag in front.
    window(gc, gc.messenger_ui).seleziona("[QW]Support");
    gc.messenger_ui->premi_sussurra();
    the_tree.input.text("aiuto");
    the_tree.input.key({.key = Key::enter});
    // The text is looked up anew, since this is another talk than Selma's.
    until([&] { return gc.whisper_ui->descendant<RichText>()->plain().find("Odo") != std::string::npos; });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
