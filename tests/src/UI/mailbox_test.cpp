// Reading, writing and throwing away mails.
#include "src/UI/mailbox_ui.h"
#include "tests/kit/game_test.h"

namespace {

using Texts = std::vector<std::string>;

// Works the mailbox as a player would, through its buttons and fields, and records what it asks
// for. The constructor joins the three signals to told, where each request becomes a line of text,
// and fills both lists. Tests press, write and look by visible text, then compare taken() with the
// requests they expect.
class MailboxTest : public GameTest {
protected:
    MailboxTest() {
        mailbox.mail_send.connect(
            &mailbox,
            [this](std::string to, std::string subject, std::string, int item, i64 gold) {
                told.push_back(fill_text("%s|%s|%d|%d", to, subject, item, gold));
            }
        );
        mailbox.mail_delete.connect(&mailbox, [this](int id) { told.push_back(fill_text("delete %d", id)); });
        mailbox.mail_take_attachments.connect(&mailbox, [this](int id) { told.push_back(fill_text("take %d", id)); });
        mailbox.show_window();
        mailbox.set_received_mails({
            {.id = 1, .sender = "Ada", .subject = "Ponte", .body = "A mezzogiorno", .gold = 2'500'000},
            {.id = 2, .sender = "Bruno", .read = true},
        });
        mailbox.set_sent_mails({{.id = 7, .recipient = "Carla", .read = true, .item_vnum = 19, .item_name = "Spada"}});
        frame();
    }
    // Text must match exactly and be visible. Labels are searched unless another type is named, as
    // with shows<Button>.
    template <class Wanted = Label> bool shows(const std::string& text) {
        return std::ranges::any_of(mailbox.descendants<Wanted>(), [&](const Wanted* one) {
            return one->text == text && is_shown(one);
        });
    }
    void press(const std::string& text) {
        for (Button* button : mailbox.descendants<Button>()) {
            const auto labels = button->descendants<Label>();
            const bool fits = button->text == text || (!labels.empty() && labels[0]->text == text);
            // Stops at the first match, so the gathered buttons are not touched again after a
            // press that may change the list.
            if (fits && is_shown(button)) return button->press(), frame();
        }
        // Ends only this helper; the test is marked as failed but goes on.
        FAIL() << text;
    }
    // Fills every field with this placeholder, and does nothing without a word if none has it.
    void write(const std::string& placeholder, const std::string& text) {
        for (LineEdit* field : mailbox.descendants<LineEdit>())
            if (field->placeholder == placeholder) field->text = text;
    }
    // Empties the record as it hands it over, so each check sees only the requests since the last
    // one.
    Texts taken() { return std::exchange(told, {}); }

    Texts told;
    MailboxUI& mailbox = root.add<Layer>(1).add<MailboxUI>();
};

TEST_F(MailboxTest, MailsAreReadTakenAndThrownAway) {
    EXPECT_TRUE(shows("(1)") && shows("Da: ---") && !shows<Button>("Prendi allegati"));
    press("Elimina");  // nothing is chosen
    press("[!] Ada");
    EXPECT_EQ(mailbox.get_unread_count(), 0);
    EXPECT_TRUE(shows("Ada") && shows("Da: Ada") && shows("2.500.000 Vazo"));
    press("Prendi allegati");
    press("Elimina");
    // The mail is gone and nothing is chosen, so this second press sends nothing: delete 1 appears
    // once.
    press("Elimina");
    EXPECT_EQ(taken(), Texts({"take 1", "delete 1"}));
    EXPECT_FALSE(shows("Ada"));
    mailbox.add_received_mail({.id = 3, .sender = "Dora"});
    EXPECT_TRUE(shows("[!] Dora") && shows("(1)"));

    press("Inviate");
    press("Carla");
    EXPECT_TRUE(shows("A: Carla") && shows("o") && !shows<Button>("Prendi allegati"));
    press("Elimina");
    EXPECT_TRUE(shows("Nessun messaggio"));
}

TEST_F(MailboxTest, AmountsAreReadAsTheyAreMeant) {
    // Blanks inside a number are dropped, so "2 000" is 2000. Words, an empty field and negative
    // amounts all become 0. The name loses its outer blanks, and -1 means that no item is
    // attached.
    for (const auto& [typed, gold] : {std::pair("1.500", 1), {"2 000", 2000}, {"molto", 0}, {"", 0}, {"-50", 0}}) {
        press("Scrivi");
        write("Nome giocatore", " Ada ");
        write("0", typed);
        press("Invia");
        EXPECT_EQ(taken(), Texts({fill_text("Ada||-1|%d", gold)})) << typed;
    }
}

TEST_F(MailboxTest, SheetBeginsEmptyAndEscapeClosesItFirst) {
    mailbox.set_compose_item(12, "Spada");
    press("Scrivi");
    write("Nome giocatore", "   ");
    press("Invia");
    // A name of blanks counts as none, so the sheet stays open and nothing is sent.
    EXPECT_TRUE(shows<Button>("Invia"));  // to nobody
    write("Nome giocatore", "Ada");
    mailbox.set_compose_item(4, "Scudo");
    press("Invia");
    EXPECT_EQ(taken(), Texts({"Ada||4|0"}));

    press("Scrivi");
    // The shield sent before is not kept: each new sheet starts without an item.
    EXPECT_TRUE(shows("[Item]"));
    // The first escape closes only the sheet and leaves the mailbox open; the second closes the
    // mailbox.
    EXPECT_TRUE(mailbox.esc_premuto() && mailbox.visible && shows("Da: ---"));
    EXPECT_TRUE(mailbox.esc_premuto() && !mailbox.visible);
}

}  // namespace
