// Reading, writing and throwing away mails.
#include "engine/files/resources.h"
#include "src/Chat/testi_gioco.h"
#include "src/Spare/Windows/mailbox_ui.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/window_test.h"

namespace {

// Each signal is noted as a line of text, a sent mail as recipient, two texts, item and gold. One
// received mail is unread and one is read, so the count starts at 1. The sent mail carries an
// item, to show that attachments in that folder can't be taken.
class MailboxTest : public WindowTest<MailboxUI> {
protected:
    MailboxTest() {
        hear(window.mail_send, "%s|%s|%s|%d|%d");
        hear(window.mail_delete, "delete %d");
        hear(window.mail_take_attachments, "take %d");
        window.set_received_mails({
            {.id = 1, .sender = "Ada", .subject = "Ponte", .body = "A [b]mezzogiorno[/b]", .gold = 2'500'000},
            {.id = 2, .sender = "Bruno", .read = true},
        });
        window.set_sent_mails({{.id = 7, .recipient = "Carla", .read = true, .item_vnum = 19, .item_name = "Spada"}});
        frame();
    }
};

TEST_F(MailboxTest, MailsAreReadTakenAndThrownAway) {
    EXPECT_TRUE(shows("(1)") && shows("Da: ---") && !shows("Prendi allegati"));
    // This must send nothing, which the list of heard lines further down confirms.
    press("Elimina");  // nothing is chosen
    // Opening a mail marks it as read, so the count falls to 0.
    press("[!] Ada");
    EXPECT_EQ(window.get_unread_count(), 0);
    EXPECT_TRUE(shows("Ada") && shows("Da: Ada") && shows(vazo(2'500'000)));
    EXPECT_TRUE(shows("A [b]mezzogiorno[/b]")) << "who writes can't dress it up";
    press("Prendi allegati");
    press("Elimina");
    // The first press removed the mail and the choice with it. The second finds nothing chosen and
    // must not go on to delete Bruno's mail.
    press("Elimina");
    EXPECT_EQ(heard(), Texts({"take 1", "delete 1"}));
    EXPECT_FALSE(shows("Ada"));
    window.add_received_mail({.id = 3, .sender = "Dora"});
    EXPECT_TRUE(shows("[!] Dora") && shows("(1)"));

    press("Inviate");
    press("Carla");
    EXPECT_TRUE(shows("A: Carla") && shows("o") && !shows("Prendi allegati"));
    // It was the only sent mail, so the folder now shows its text for an empty list.
    press("Elimina");
    EXPECT_TRUE(shows("Nessun messaggio"));
}

TEST_F(MailboxTest, AmountsAreReadAsTheyAreMeant) {
    constexpr i64 MOST = std::numeric_limits<i64>::max();
    // Dots and spaces between digits are dropped, so "1.500" means 1500. Words, an empty field and
    // negative amounts count as 0, and a number too large for i64 stops at the greatest value
    // instead of wrapping round.
    for (const auto& [typed, gold] : {
             std::pair<const char*, i64>("1.500", 1500),
             {"2 000", 2000},
             {"molto", 0},
             {"", 0},
             {"-50", 0},
             {"99999999999999999999", MOST},
         }) {
        press("Scrivi");
        // The blanks round the name are cut off before it is sent.
        write("Nome giocatore", " Ada ");
        write("0", typed);
        press("Invia");
        // With no item the vnum is -1. Each round expects one line alone, so heard() has to empty
        // its list when it is read.
        EXPECT_EQ(heard(), Texts({fill_text("Ada|||-1|%d", gold)})) << typed;
    }
}

TEST_F(MailboxTest, SheetBeginsEmptyAndEscapeClosesItFirst) {
    window.set_compose_item(12, "Spada");
    press("Scrivi");
    // A name of blanks counts as none: nothing is sent and the sheet stays open for another try.
    write("Nome giocatore", "   ");
    press("Invia");
    EXPECT_TRUE(shows("Invia"));  // to nobody
    write("Nome giocatore", "Ada");
    // The item set last is the one that goes out, 4 and not 12.
    window.set_compose_item(4, "Scudo");
    press("Invia");
    EXPECT_EQ(heard(), Texts({"Ada|||4|0"}));

    // The shield went out with the last mail, so a new sheet shows the empty slot again.
    press("Scrivi");
    EXPECT_TRUE(shows("[Item]"));
    // The first Escape closes the sheet and leaves the window, the second closes the window. Both
    // report the key as used. The order within each condition matters, as the call comes before
    // the checks of its effect.
    EXPECT_TRUE(window.esc_premuto() && window.visible && shows("Da: ---"));
    EXPECT_TRUE(window.esc_premuto() && !window.visible);
}

TEST_F(PictureTest, TheMailboxLooksFinished) {
    resources.mount("practice/content");
    screen.size = {700, 480};
    auto& mailbox = layer.add<MailboxUI>();
    const std::string body = "Ci vediamo a mezzogiorno al ponte.\nPorta lo scudo.";
    mailbox.set_received_mails({
        {.id = 1, .sender = "Ada", .subject = "Il ponte", .date = "12/03", .body = body, .gold = 2500000},
        {.id = 2, .sender = "Bruno", .date = "11/03"},
        {.id = 3, .sender = "Carla", .subject = "Un oggetto dal nome molto lungo", .date = "10/03", .read = true},
    });
    mailbox.show_window();
    // Opens a mail through the first button of the list, so the picture also covers the reading
    // side.
    mailbox.descendant<Scroll>()->descendant<Button>()->press();
    draw();
    wait_for_pictures();
    expect_picture("mailbox");
    resources.unmount("practice/content");
}

}  // namespace
