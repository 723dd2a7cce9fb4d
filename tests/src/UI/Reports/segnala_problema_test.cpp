// How a player reports a problem.
#include "src/Reports/crash_files.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/catena_esc.h"
#include "src/UI/Reports/problem_photo.h"
#include "src/UI/Reports/segnala_problema_ui.h"
#include "tests/kit/find_button.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/practice_content.h"

namespace {

// The window is opened through its own static function and used by its captions, and the finished
// report is read back from the queue on disk. The other tests look at what lies around it: the
// Escape key and the size of the photo.
class SegnalaProblemaTest : public PictureTest {
    PracticeContent _content;

protected:
    SegnalaProblemaTest() {
        the_tree.add_services<Locale, CrashReporter>();
        // The buttons are found by their captions, so the language must be fixed before the window
        // opens.
        service<Locale>()->set_locale("en");
    }
    SegnalaProblemaUI& open(Control* hidden = nullptr) {
        auto& opened = SegnalaProblemaUI::apri(hidden);
        frame();
        frame();
        return opened;
    }
    // The first drawing asks for the pictures; the second, after they have come, is the one that
    // is kept.
    void look(const std::string& name) {
        draw();
        wait_for_pictures();
        frame();
        keep_picture(name, draw());
    }
};

TEST_F(SegnalaProblemaTest, AsksForWhatIsMissingAndTellsWhatCameOfIt) {
    Control& menu = layer.add(panel{});
    SegnalaProblemaUI& window = open(&menu);
    EXPECT_FALSE(menu.visible);
    // Opening it again gives the same window, so what has been written isn't lost.
    EXPECT_EQ(&open(), &window);
    const auto& status = *window.descendant<Label>("Stato");
    auto& description = *window.descendant<LineEdit>("Descrizione");
    const auto press = [&](const char* name) {
        find_button(window, name)->press();
        frame();
    };
    look("report_problem");
    // What is missing is asked for one thing at a time, first the kind of problem and then the
    // text.
    press("Send");
    EXPECT_EQ(status.text, translated("SEGNALA_NEED_TYPE"));
    press("Maps");
    EXPECT_EQ(status.text, "");
    EXPECT_TRUE(window.descendant<Button>("Cat_mappe")->down);
    // Five characters, but without the spaces around them only two letters, which is too little.
    description.text = "  ab ";
    press("Send");
    EXPECT_EQ(status.text, translated("SEGNALA_NEED_TEXT"));
    description.text = "The bridge ends in the lake.";
    press("Send");
    EXPECT_EQ(status.text, translated("SEGNALA_QUEUED"));  // there is no address
    look("report_problem_sent");

    ASSERT_EQ(ReportQueue::files().size(), 1u);
    const Json report = parse_json(user_data.read_text(CrashFiles::QUEUE + ReportQueue::files()[0])).value;
    // The report holds the key of the category, not the caption that was pressed, so it is the
    // same in every language.
    EXPECT_EQ(report["segnalazione"].get("categoria", ""), "mappe");
    EXPECT_EQ(report["segnalazione"].get("descrizione", ""), "The bridge ends in the lake.");
    EXPECT_TRUE(report["foto"].is_null());
    press("Close");
    EXPECT_FALSE(root.child<Layer>("SegnalaProblema"));
}

TEST_F(SegnalaProblemaTest, EscapeNeitherClosesItNorOpensAMenuBelow) {
    // A game that would open its menu on Escape. The chain is added below it, and the window has
    // to take the key before it gets that far.
    struct Game : Node, EscapeGame {
        bool esc_in_gioco() const override { return true; }
        bool esc_apre_menu() override { return true; }
    };
    auto& chain = root.add<Game>().add<CatenaEsc>();
    const SegnalaProblemaUI& window = open();
    EXPECT_NE(chain.premi_esc(), "menu");
    EXPECT_TRUE(is_shown(&window));
}

TEST_F(SegnalaProblemaTest, ThePhotoGetsSmallEnough) {
    // The longer side is brought down to 1280, and the other follows: 2000 * 1280 / 4000 = 640.
    const ProblemPhoto plain = photo_of(Image(4000, 2000));
    EXPECT_EQ(Vec2(plain.picture.width, plain.picture.height), Vec2(1280, 640));
    // Noise can hardly be compressed. Its width already fits, but the file would be too large, so
    // the picture has to shrink further until it is within 300 KB.
    Image noise(1280, 1280);
    u32 state = 1;
    // The fixed start gives the same noise in every run. The highest bits are taken, as the low
    // ones of such a sequence soon repeat.
    for (u8& byte : noise.bytes) byte = u8((state = state * 1664525 + 1013904223) >> 24);
    const ProblemPhoto noisy = photo_of(noise);
    EXPECT_LT(noisy.picture.width, 1280);
    EXPECT_LE(noisy.jpeg.size(), 300u * 1024);
    EXPECT_TRUE(photo_of({}).jpeg.empty());
}

}  // namespace
