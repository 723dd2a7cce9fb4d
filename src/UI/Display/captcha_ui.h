// Now and then the server wants to know that a person plays: a picture of three digits, and a field to write them into.
// Until that is done, the player's attacks are held back.
//
//     const Image picture = window(gc, gc.captcha_ui).show_captcha(text_of_the_packet);
//
// Escape only puts it aside: the next attack that is held back brings it again.
#pragma once

#include <string_view>

#include "engine/ui/controls.h"
#include "src/UI/Kit/escape_chain_window.h"

class GameClient;

class CaptchaUI : public Control, public EscapeChainWindow {
public:
    CaptchaUI();
    void wire(GameClient& gc);

    Signal<void(int answer)> captcha_submitted;

    Image show_captcha(std::string_view image_b64);  // empty: it can't be read, and the window says so once it shows
    void hide_captcha();
    void stand_at(Vec2 corner);  // of the screen, rather than in its middle
    bool esc_premuto() override;

    static Image decode_captcha_image(std::string_view image_b64);

private:
    void _on_answer_changed(const std::string& written);
    void submit();

    Ref<Control> _board;
    Ref<PictureBox> _picture;
    Ref<Label> _unreadable, _wrong;
    Ref<LineEdit> _answer;
    Ref<Button> _confirm;
    bool _answered = false;  // then another picture says that it was wrong
};
