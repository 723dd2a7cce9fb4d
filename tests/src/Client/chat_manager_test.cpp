// An evening's talk in the village, with the practice service between two players. Leaves a picture in build/pictures,
// as chat_evening.
#include "src/Client/chat_manager.h"

#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/tooltip_manager.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/notification_ui.h"
#include "src/UI/Social/whisper_ui.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"

namespace {

// Lines typed by Arvid go out through the whole client, and what comes of them is read from the
// chat log, the whisper window, the tooltip and the player himself. Selma is a second, bare client
// who answers and is searched for what has reached her. The test is one running conversation, so
// later steps lean on earlier ones, and a wait stands wherever an answer has to travel first.
class ChatManagerTest : public ClientTest {
protected:
    ChatManagerTest() { the_tree.add_services<TooltipManager>(); }
    std::string shown() const { return gc.game_hud->chat->chat_log->plain(); }
    void until_shown(const std::string& line) {
        // The line break belongs to the search, so a longer line that merely begins with the text
        // doesn't count; what stands before it, such as a time, would not matter.
        until([&] { return shown().find(line + "\n") != std::string::npos; });
    }
};

TEST_F(ChatManagerTest, AnEveningInTheVillage) {
    enter_game();
    Client& selma = log_in("guest2", 0);
    const practice::Player& she = service->player("Selma");
    until([&] { return gc.other(she.vid); });

    write("ciao a tutti");
    until_shown("Arvid : ciao a tutti");
    gc.network_manager.send_party_invite(she.vid);
    until([&] { return !selma.last(GC_PARTY_INVITE).empty(); });
    selma.send_party_invite_answer(true, arvid().vid);
    until([&] { return !selma.last(GC_PARTY_ADD).empty(); });
    // Neither the capital letter nor the second space may reach the others.
    write("/P  arrivo");
    until_shown("Arvid : arrivo");

    // Nobody has whispered yet, so there is no one to reply to; the same words work once Selma has
    // written.
    write("/r vengo");
    until_shown("Nessun whisper da rispondere");
    selma.send_whisper("Arvid", "vieni al mulino?");
    until([&] { return gc.chat.last_whisper_from == "Selma"; });
    write("/r vengo");
    until([&] { return selma.heard_text(GC_WHISPER, "vengo"); });
    EXPECT_EQ(gc.whisper_ui->descendant<RichText>()->plain(), "Selma: vieni al mulino?\nTu: vengo\n");
    // The name ends at the first space, and the rest is the message.
    write("\"Nessuno sei qui");
    until_shown("[Whisper] A Nessuno: sei qui");

    // A link is called by what it is, and shows it.
    selma.send_chat("vendo |cffffc700|Hitem:191:0:0|h[Spada dei re]|h|r");
    // Links carry the number in hexadecimal: 0x191 is 256 + 144 + 1 = 401. The name Selma wrote
    // into the link must give way to this one.
    const std::string potion = "[" + LocaleClient::nome_oggetto(0x191) + "]";
    until_shown("Selma : vendo " + potion);
    gc.game_hud->chat->chat_log->link_pressed.emit("item:191:0:0");
    frame();
    const auto* tooltip = ::service<TooltipManager>()->child<Control>("TooltipPanel");
    EXPECT_TRUE(is_shown(tooltip));

    selma.send_chat("مرحبا Arvid، أبيع |cffffc700|Hitem:191:0:0|h[سيف]|h|r لمن يريد");
    until_shown("Selma : \u2068مرحبا Arvid، أبيع " + potion + " لمن يريد\u2069");  // read from the right

    write("/notice Il mercato apre!");
    until([&] { return gc.notification_ui && gc.notification_ui->descendant<Label>(); });
    pass(0.5);
    look("chat_evening");

    write("/dance2");
    EXPECT_FALSE(is_shown(tooltip) && tooltip->tint->a > 0.99f);
    until([&] { return gc.player()->_emozione == "action_dance_2"; });
    until([&] { return selma.heard_text(GC_CHAT, "dance2 "); });
    selma.send_chat("/clap");
    until([&] { return gc.other(she.vid)->current_clip() == "action_clap"; });

    gc.game_hud->_on_chat_meta_clicked("msg:Arvid");
    EXPECT_FALSE(screen.keeps_keys());
    gc.game_hud->_on_chat_meta_clicked("msg:Selma");
    EXPECT_EQ(screen.focus, gc.whisper_ui->children<Control>().back()->descendant<LineEdit>());

    write("/clear");
    until_shown("Chat pulita");
    // The confirmation is written after the emptying, so it alone remains.
    EXPECT_EQ(shown(), "Chat pulita\n");
    EXPECT_EQ(mistakes(), std::vector<std::string>());
    write("/salta");
    until_shown("Questo comando non esiste: /help elenca gli altri");
}

}  // namespace
