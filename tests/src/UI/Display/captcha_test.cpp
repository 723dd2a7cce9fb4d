// What the server sends to see whether a person plays, readable or not.
#include "engine/data/text_forms.h"
#include "engine/net/packet_writer.h"
#include "practice/service/captcha_picture.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Packets/packet_handler.h"
#include "src/UI/Display/captcha_ui.h"
#include "tests/kit/test_window.h"
#include "tests/kit/user_data_test.h"

namespace {

class CaptchaTest : public UserDataTest {
protected:
    CaptchaTest() { open_test_window(); }  // it is a picture
    // Goes straight to the packet handler, without a connection. The text is put into a field of
    // 16384 bytes, as the handler expects it.
    void tell(const std::string& content) {
        const Bytes packet = packet_of(GC_CAPTCHA, fixed_text<16384>(content));
        gc.packet_handler->_handle_game_packet(packet[0], packet);
    }
    // The first label with this text decides, and one that is hidden counts as not said.
    bool says(std::string_view text) const {
        for (const Label* label : gc.captcha_ui->descendants<Label>())
            if (*label->text == text) return label->visible;
        return false;
    }
    bool says_unreadable() const { return says("CAPTCHA_UNREADABLE"); }

    GameClient& gc = root.add<GameClient>();
    const std::string picture = to_base64(practice::captcha_picture(7));
};

TEST_F(CaptchaTest, OnlyThreeDigitsAreAnAnswer) {
    std::vector<int> answers;
    tell(picture + "\n");
    ASSERT_TRUE(is_shown(gc.captcha_ui));
    gc.captcha_ui->captcha_submitted.connect(&root, [&](int answer) { answers.push_back(answer); });
    const Button& confirm = *gc.captcha_ui->descendant<Button>();
    // The field goes on from one round to the next and takes digits only: "0a0" leaves 00, which
    // is too short, and "b7" makes it 007, which is sent as 7.
    for (const auto& [typed, allowed] : {std::pair("0a0", false), {"b7", true}}) {
        the_tree.input.text(typed);
        EXPECT_EQ(!confirm.disabled, allowed) << typed;
        // Enter is pressed in both rounds, but with the button disabled it sends nothing, so a
        // single answer arrives.
        the_tree.input.key({.key = Key::enter});
    }
    the_tree.input.key({.key = Key::enter, .repeated = true});
    EXPECT_EQ(answers, std::vector{7});
    EXPECT_FALSE(says("CAPTCHA_WRONG"));
    // Another picture after an answer means that the answer was wrong. One that comes without an
    // answer in between is just a new picture.
    tell(picture);
    EXPECT_TRUE(says("CAPTCHA_WRONG"));
    tell(picture);  // he hasn't answered again
    EXPECT_FALSE(says("CAPTCHA_WRONG"));
}

TEST_F(CaptchaTest, AnUnreadablePictureIsNotTheLastOne) {
    tell("1000");  // nothing was asked
    EXPECT_FALSE(gc.captcha_ui);
    tell(picture);
    EXPECT_FALSE(says_unreadable());
    // One digit more than the "1000" that ends the question, so the text has to match as a whole.
    // Anything else is taken for a picture, here a broken one.
    tell("10000");
    EXPECT_TRUE(says_unreadable());
    // The old picture has to go, or the player would answer a question that no longer counts.
    EXPECT_FALSE(gc.captcha_ui->descendant<PictureBox>()->picture->operator bool());
    EXPECT_TRUE(gc.network_manager.captcha_pending);
    tell("1000");
    EXPECT_FALSE(gc.network_manager.captcha_pending);
    EXPECT_FALSE(is_shown(gc.captcha_ui));
}

}  // namespace
