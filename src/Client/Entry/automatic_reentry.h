// After a lost connection: back to the login screen, and into the game again by itself.
//
//     idle  --arma_rientro-->  armed  --connection lost-->  waiting  <-->  an attempt runs
//       ^______________________________________________________|  given up, cancelled, refused
//
// Whoever reaches the selection or the game is armed; whoever leaves on purpose is not.
#pragma once

#include <optional>
#include <string>

#include "engine/core/node.h"

class GameClient;

class AutomaticReentry : public Node {
public:
    static constexpr double RIENTRO_FINESTRA_S = 600;               // no attempt begins later than this
    static constexpr double RIENTRO_OGNI_S = 10;                    // from a failure to the next attempt
    static constexpr double RIENTRO_TIMEOUT_S = 20;                 // an attempt may take this long, and a warp
    static constexpr double RIENTRO_RITARDO_SHUTDOWN_S = 20;        // the server restarts first
    static constexpr double RIENTRO_PAUSA_SESSIONE_CHIUSA_S = 360;  // in the background; then the server has let go
    static constexpr int TO_THE_SELECTION = -1;                     // in place of a character's slot

    explicit AutomaticReentry(GameClient& game_client) : Node("AutomaticReentry"), gc(game_client) {}
    void _aggiorna_rientro(double delta);  // in every frame

    void arma_rientro(int slot);
    void disarma_rientro(const std::string& perche);
    bool rientro_armato() const { return _rientro_armato.has_value(); }
    bool rientro_attivo() const { return _rientro.has_value(); }
    int slot() const { return _rientro ? _rientro->slot : TO_THE_SELECTION; }  // of the character to come back with

    bool comando_quit_shutdown();  // false: nothing to come back to, so the game should quit
    void app_in_pausa();
    void app_ripresa(double secondi_pausa = -1);  // -1: since app_in_pausa

    // ---- What the session tells ----
    void _on_disconnected(const std::string& reason);
    void _on_warp_failed(const std::string& motivo);
    void _on_uscita_volontaria(const std::string& comando);
    void logged_in_elsewhere();  // coming back would throw the other one out
    // These are offered here first. True: handled, the player needn't know.
    bool connection_failed(const std::string& reason);
    bool login_refused(const std::string& reason);
    void selection_reached();
    void stay_at_selection();  // the character to come back with is no longer there

    void _annulla_rientro();  // the player's cancel

private:
    struct Reentry {
        int slot;
        double fino;                         // no attempt begins after this
        double prossimo;                     // when the next one begins
        int tentativi = 0;                   // attempts made
        std::optional<double> in_volo = {};  // when the running one began
    };

    void fall_back(const std::string& reason);  // to the login screen
    void _avvia_rientro(const std::string& motivo, double primo_ritardo = 0);
    void begin_attempt();
    void give_up_silent_warp(double delta);
    void _rientro_riprogramma(const std::string& perche);
    void _ferma_rientro(const std::string& perche, const std::string& messaggio = "");
    void _rientro_popup();

    GameClient& gc;
    double _rientro_t = 0;               // all times here are on this clock, in seconds
    std::optional<int> _rientro_armato;  // the slot
    std::optional<Reentry> _rientro;
    std::optional<double> _pausa_dal;
    bool _leaving_on_purpose = false;
    bool _plays_elsewhere = false;
    double _warps_for = 0;  // seconds
};
