/*
 * Answers each phase of the connection with the next step: log in, move on to the game server, log
 * in there, select the character. After a warp it does so again by itself, which is why account
 * and password are copied into the handler.
 */
#include "practice/service/neighbours/playing_session.h"

namespace practice {

PlayingSession::PlayingSession(const std::string& account, const std::string& password, int character_slot)
    : slot(character_slot) {
    phase_changed.connect(this, [=, this](int phase) {
        if (phase == PHASE_AUTH || phase == PHASE_LOGIN) send_login(account, password);
        if (phase == PHASE_SELECT && _is_warping) send_character_select(slot);
        if (phase == PHASE_GAME) _is_warping = false;
    });
    login_success.connect(this, [=, this](const CharacterList& list) {
        // The first success only opens the way to the game server; the list that counts comes with
        // the second.
        if (get_current_phase() == PHASE_AUTH) return connect_to_game_server();
        characters = list;
        // During a warp the select phase does this instead, so the character isn't chosen twice.
        if (slot != NO_SLOT && !_is_warping) send_character_select(slot);
    });
    login_failed.connect(this, [this](const std::string& reason) { refused = reason; });
}

}  // namespace practice
