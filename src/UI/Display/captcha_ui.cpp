/*
 * Turns the server's base64 text into a picture, shows it enlarged and sends back the number typed
 * below it. Each show_captcha empties the field and locks the button; _on_answer_changed unlocks
 * it when the answer is complete, and submit locks it again before it emits captcha_submitted. The
 * flag _answered links one round to the next: it is set by an answer, and the next picture uses it
 * up to show that the answer was wrong. Hiding the window clears it.
 */
#include "src/UI/Display/captcha_ui.h"

#include <utility>

#include "engine/data/image_files.h"
#include "engine/data/text_forms.h"
#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr size_t DIGITS = 3;
constexpr float IMAGE_SCALE = 3;
constexpr Vec2 PICTURE = Vec2(96, 32) * IMAGE_SCALE;

}  // namespace

CaptchaUI::CaptchaUI() : Control(space{.name = "CaptchaUI", .visible = false}) {
    _board = add(Kalvo2Ui::board{
        .place = centred,
        .title = translated("CAPTCHA_TITLE"),
    }(column{.min_size = {PICTURE.x, 0}, .gap = 10}(
        _wrong =
            label{
                .visible = false,
                .text = translated("CAPTCHA_WRONG"),
                .color = Kalvo2Ui::RED,
                .align = Align::centre,
                .wrap = true,
            },
        label{.text = translated("CAPTCHA_PROMPT"), .align = Align::centre, .wrap = true},
        space{.min_size = PICTURE}(
            _picture = picture_box{.min_size = PICTURE, .fit = Fit::keep, .sharp = true},
            _unreadable =
                label{
                    .visible = false,
                    .text = translated("CAPTCHA_UNREADABLE"),
                    .color = Kalvo2Ui::RED,
                    .align = Align::centre,
                    .wrap = true,
                }
        ),
        _answer =
            line_edit{
                .placeholder = translated("CAPTCHA_PLACEHOLDER"),
                .most_characters = DIGITS,
                .only_digits = true,
                .align = Align::centre,
                .font_size = 20,
                .changed = {this, &CaptchaUI::_on_answer_changed},
                .submitted = {this, [this](const std::string&) { submit(); }},
            },
        _confirm =
            button{
                .min_size = {0, for_fingers(0, 40)},
                .text = translated("CAPTCHA_CONFIRM"),
                .disabled = true,
                .pressed = {this, &CaptchaUI::submit}}
    )));
}

Image CaptchaUI::decode_captcha_image(std::string_view image_b64) {
    constexpr size_t TGA_HEADER = 18;
    // 18 bytes of header and 96 * 32 pixels of 3 bytes make 9234 bytes. That divides by 3, so the
    // base64 text is exactly 9234 / 3 * 4 = 12312 characters, without padding. A shorter text is
    // taken as it is.
    constexpr size_t TGA_B64_LEN = (TGA_HEADER + 96 * 32 * 3) / 3 * 4;  // what follows is filling
    const std::optional<Bytes> file = from_base64(trimmed(image_b64).substr(0, TGA_B64_LEN));
    // Text that isn't base64, or is too short for a header, gives an empty Image, which callers
    // test with empty().
    return file && file->size() >= TGA_HEADER ? decode_image(*file) : Image();
}

// An earlier picture would ask for the wrong number.
Image CaptchaUI::show_captcha(std::string_view image_b64) {
    const Image image = decode_captcha_image(image_b64);
    _picture->picture = image.empty() ? Picture() : Picture(image);
    _unreadable->visible = image.empty();
    // Reads the flag and clears it in one step, so that one answer brings up the line at most
    // once, even if this picture can't be read.
    _wrong->visible = std::exchange(_answered, false);
    _answer->text = "";
    _confirm->disabled = true;
    // An unreadable picture does not open a closed window; one that is already open stays so, with
    // the message in place of the picture.
    if (image.empty()) return image;
    visible = true;
    screen.focus = _answer;
    return image;
}

void CaptchaUI::hide_captcha() {
    visible = _answered = false;
    // The focus is given up only if it is on this field, so hiding the window doesn't take it from
    // another control.
    if (screen.focus == _answer) screen.focus = nullptr;
}

void CaptchaUI::stand_at(Vec2 corner) { _board->place = top_left(corner); }

bool CaptchaUI::esc_premuto() {
    hide_captcha();
    return true;
}

// Counts characters and not the value: "007" is complete, "7" is not.
void CaptchaUI::_on_answer_changed(const std::string& written) { _confirm->disabled = written.size() != DIGITS; }

// Once for each number that he writes, however long he holds Enter.
void CaptchaUI::submit() {
    const std::optional<int> number = read_number<int>(*_answer->text);
    // Enter in the field comes here without passing the button, so its lock has to be checked here
    // as well.
    if (_confirm->disabled || !number) return;
    // Set before the signal, so that a handler which hides the window or shows a new picture has
    // the last word on both.
    _confirm->disabled = _answered = true;
    captcha_submitted.emit(*number);
}
