/*
 * Polls the captcha's window and follows it through the states of the header. A window newly seen
 * resets answered, an answer file is then read and typed in, and a window that hides after an
 * answer counts as solved. Nothing waits in here, so look() has to be called again and again.
 */
#include "src/LiveTest/Scenarios/captcha_hand_off.h"

#include "engine/files/user_data.h"
#include "engine/text/trim.h"
#include "engine/ui/line_edit.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"

namespace {

constexpr const char *PICTURE = "captcha_last.png", *ANSWER = "captcha_answer.txt";

}  // namespace

CaptchaHandOff::CaptchaHandOff(GameClient& game_client) : gc(game_client) {
    if (user_data.exists(ANSWER)) user_data.remove(ANSWER);  // to an earlier run's question
}

void CaptchaHandOff::look() {
    const auto* window = gc.ui_container.child<Control>("CaptchaUI");
    if (!window) return;  // gone with its map, perhaps; that tells nothing of the answer
    if (!is_shown(window)) {
        if (state != shown || !answered) return;
        state = solved;
        solved_at = time_of_day();
        return tell_live_test("captcha chiuso (risolto) alle " + solved_at);
    }
    if (state != shown) {
        state = shown;
        answered = false;
        tell_live_test("captcha mostrato: immagine in " + user_data.absolute(PICTURE));
    }
    if (!user_data.exists(ANSWER)) return;
    const std::string answer = trimmed(user_data.read_text(ANSWER));
    // Removed before it is typed, so that the next look does not enter the same answer again.
    user_data.remove(ANSWER);
    tell_live_test("risposta captcha dalla finestra: " + answer);
    if (auto* field = window->descendant<LineEdit>()) {
        write(*field, answer);
        press_key(Key::enter);
    }
    answered = true;
}
