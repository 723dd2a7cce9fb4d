// The server wants to know that a person plays. What it sends is a picture, and at last that the answer was right.
#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "src/Client/chat_manager.h"
#include "src/Client/made_windows.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/Services/locale.h"
#include "src/UI/Display/captcha_ui.h"
#include "src/UI/Display/notification_ui.h"

namespace {

constexpr std::string_view CAPTCHA_SOLVED_MARKER = "1000";

struct Captcha : Packet<2> {
    std::string content = text(1, length());  // a TGA file as base64, or the marker
};

void solved(GameClient& gc) {
    log_line("GC_CAPTCHA: risolto");
    gc.network_manager.captcha_pending = false;
    if (gc.captcha_ui) gc.captcha_ui->hide_captcha();
    gc.chat.system_message.emit(translated("CAPTCHA_SOLVED"));
}

// For whoever watches a live test, and answers it there.
void keep(const Image& picture) {
    if (platform.debug_build || platform.has_argument("--live-test"))
        user_data.write("captcha_last.png", as_text(encode_png(picture)));
}

void _handle_captcha(GameClient& gc, const Captcha& p) {
    if (p.content == CAPTCHA_SOLVED_MARKER) return solved(gc);
    gc.network_manager.captcha_pending = true;
    const Image picture = window(gc, gc.captcha_ui).show_captcha(p.content);
    const size_t letters = p.content.size();
    if (picture.empty()) return log_line("GC_CAPTCHA: immagine non decodificabile (%d caratteri)", letters);
    log_line("GC_CAPTCHA: immagine %dx%d (%d caratteri base64)", picture.width, picture.height, letters);
    keep(picture);
}

}  // namespace

void CaptchaUI::wire(GameClient& gc) {
    NetworkManager& session = gc.network_manager;
    captcha_submitted.connect(this, [&session](int answer) {
        log_line("CG_CAPTCHA: risposta %d", answer);
        session.send_captcha(answer);
    });
    session.attack_blocked_by_captcha.connect(this, [this, &gc] {
        visible = true;
        window(gc, gc.notification_ui).show_notice(translated("CAPTCHA_PROMPT"));
    });
    // This window goes with the character. Whoever comes back to the game is asked anew.
    gc.character_left.connect(this, [&session] { session.captcha_pending = false; });
}

const PacketSubject CAPTCHA = {{GC_CAPTCHA, _handle_captcha}};
