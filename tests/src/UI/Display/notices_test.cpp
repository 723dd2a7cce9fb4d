// What appears over the display for a moment.
#include "src/UI/Display/notification_ui.h"
#include "src/UI/Display/subtitle_overlay.h"
#include "tests/kit/game_test.h"

namespace {

using Texts = std::vector<std::string>;

class NoticesTest : public GameTest {
protected:
    // Labels that have faded out may still exist, so only those with some colour left count as
    // shown.
    static Texts texts(const Node& layer) {
        Texts shown;
        for (const Label* text : layer.descendants<Label>())
            if (text->tint->a > 0) shown.push_back(text->text);
        return shown;
    }
};

TEST_F(NoticesTest, FiveShowAtOnceAndTheOldestGoesFirst) {
    auto& notices = root.add<NotificationUI>();
    for (const char* text : {"1", "2", "3", "4", "5"}) notices.show_notice(text);
    pass(1);
    // Taken after a second, when the notices have come to rest.
    const float top = notices.descendants<Label>()[0]->position().y;
    notices.show_notification(std::string(400, 'w'), NotificationUI::LEVEL_UP);
    pass(1);
    // The sixth pushes out "1", and "2" moves up to exactly where that one stood.
    const std::vector<Label*> shown = notices.descendants<Label>();
    EXPECT_EQ(shown.size(), 5u);
    EXPECT_EQ(shown[0]->text, "2");
    EXPECT_EQ(shown[0]->position().y, top);
    EXPECT_LE(shown[4]->on_screen(shown[4]->size()).x, screen.size.x);
    EXPECT_GT(shown[4]->size().y, 2 * shown[0]->size().y) << "a long one has several lines";
    // The first five are now four seconds old and gone; the long one is three and stays for less
    // than another second.
    pass(2);
    EXPECT_EQ(notices.descendants<Label>().size(), 1u);
    pass(1);
    EXPECT_EQ(notices.descendants<Label>().size(), 0u);
}

TEST_F(NoticesTest, SubtitlesWaitForEachOther) {
    auto& subtitles = root.add<SubtitleOverlay>();
    subtitles.show_subtitle("");
    EXPECT_EQ(texts(subtitles), Texts());
    subtitles.queue_subtitle("first", 1);
    subtitles.queue_subtitle("second", 2);
    pass(1);
    EXPECT_EQ(texts(subtitles), Texts({"first"}));
    // "first" had one second and was still seen at its end, so the change comes only after it has
    // faded.
    pass(1.5);
    EXPECT_EQ(texts(subtitles), Texts({"second"}));
    // Showing one at once replaces the current one, and after clear() the waiting one doesn't come
    // either.
    subtitles.queue_subtitle("never");
    subtitles.show_subtitle("at once", 1);
    EXPECT_EQ(texts(subtitles), Texts({"at once"}));
    subtitles.clear();
    pass(3);
    EXPECT_EQ(texts(subtitles), Texts());
}

}  // namespace
