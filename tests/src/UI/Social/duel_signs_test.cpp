// The signs of a duel follow each other, and what is new takes their place.
#include "src/UI/Social/duel_overlay_ui.h"
#include "tests/kit/window_test.h"

namespace {

class DuelSignsTest : public GameTest {
protected:
    // Reads the log while the time runs and keeps the picture names. A sign begun before the call
    // is missing, which is why the tests check the first one through ultimo_evento.
    Texts shown_for(double time) {  // the signs that began meanwhile
        Texts signs;
        const auto watch = watch_log([&](const LogEntry& entry) {
            const std::string line = line_of(entry), sign = "[DuelFX] mostro ";
            if (line.starts_with(sign)) signs.push_back(line.substr(sign.size()));
        });
        pass(time);
        return signs;
    }
    DuelOverlayUI& duel = root.add<DuelOverlayUI>();
};

TEST_F(DuelSignsTest, CountDownToTheFight) {
    // There are pictures for 3, 2 and 1, so a count from 5 begins at 3, and the one from 0 below
    // begins at 1.
    duel.avvia_conto(5, "Arvid", "Odo");
    EXPECT_EQ(duel.ultimo_evento, "mostro 3.tga");
    EXPECT_EQ(shown_for(3.5), Texts({"2.tga", "1.tga", "go.tga"}));
    duel.via();  // has been said
    EXPECT_EQ(shown_for(2), Texts());
    EXPECT_FALSE(duel.visible);

    duel.avvia_conto(0);
    EXPECT_EQ(duel.ultimo_evento, "mostro 1.tga");
    // Called in the middle of the count, it cuts the 1 short. The count must not bring a second go
    // afterwards.
    duel.via();
    EXPECT_EQ(duel.ultimo_evento, "mostro go.tga");
    EXPECT_EQ(shown_for(2), Texts());
}

TEST_F(DuelSignsTest, TellWhoHasWon) {
    struct Case {
        const char *winner, *loser, *title, *line;
    };
    for (const Case& c : {
             Case{"Arvid", "Odo", "VITTORIA", "Hai battuto Odo"},
             Case{"Odo", "Arvid", "SCONFITTA", "Ha vinto Odo"},
             Case{"Odo", "Runa", "", ""},
         }) {
        // The last name is the one who is looking. Arvid reads of his victory or defeat, and of a
        // duel between two others he reads nothing.
        duel.risultato(c.winner, c.loser, "Arvid");
        frame();
        Texts read;
        for (const Label* label : duel.descendants<Label>())
            if (is_shown(label)) read.push_back(label->text);
        EXPECT_EQ(read, *c.title ? Texts({c.title, c.line}) : Texts());
        // By then the sign has gone, so the next case starts with nothing on the screen.
        pass(3.25);
        EXPECT_FALSE(duel.visible);
    }
}

}  // namespace
