// The player's reading aids, on the labels that are there.
#include "src/UI/Kit/text_readability.h"

#include "tests/kit/user_data_test.h"

namespace {

// A Label and a RichText of the same size lie on one layer, and the settings are made through
// static calls that have to find them there. The first test looks at sizes, the second at outlines
// and at the file that keeps them.
class ReadabilityTest : public UserDataTest {
protected:
    Layer& layer = root.add<Layer>(1);
    Label& name = layer.add(label{.font_size = 12, .outline = 1});
    RichText& log = layer.add(rich_text{.font_size = 12});
};

TEST_F(ReadabilityTest, ScalesFromTheSizeThatALabelHadAtFirst) {
    // The steps follow each other on one label. 1.5 twice gives 18 twice, not 27, as each step
    // starts from 12. 3.0 stops at 30 instead of 36, 0.2 at 6, and 13.2 becomes 13.
    for (const auto& [scale, size] : {std::pair(1.5, 18), {1.5, 18}, {3.0, 30}, {0.2, 6}, {1.1, 13}, {1.0, 12}}) {
        TextReadability::set_font_scale(scale);
        EXPECT_FLOAT_EQ(name.font_size, float(size)) << scale;
    }
    EXPECT_FLOAT_EQ(log.font_size, 12);
}

TEST_F(ReadabilityTest, OutlinesAreKeptWithinReasonAndForTheNextStart) {
    EXPECT_FALSE(TextReadability::load_config());
    user_data.write("accessibility.cfg", "[text]\noutline_size=12\n\n[other]\nkept=true\n");
    // Loading hands out the 12 as it is written; the limit of 8 is applied when the size is set,
    // and then saved.
    EXPECT_EQ(TextReadability::load_config()->outline_size, 12);
    EXPECT_EQ(TextReadability::load_config()->font_scale, 1);
    TextReadability::set_outline_size(12);
    EXPECT_FLOAT_EQ(name.outline, 8);
    EXPECT_FLOAT_EQ(log.outline, 8);
    EXPECT_EQ(TextReadability::load_config()->outline_size, 8);
    // Saving must leave the sections of others in the same file alone.
    EXPECT_NE(user_data.read_text("accessibility.cfg").find("kept=true"), std::string::npos);
    TextReadability::set_outline_size(-1);
    EXPECT_FLOAT_EQ(name.outline, 0);
}

}  // namespace
