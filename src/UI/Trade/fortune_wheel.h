// The fortune wheel of the item mall. The player pays a spin with coins or tickets, the server draws the prize, and the
// needle finds it. Beside it stand the prizes, the odds, who has won lately, and what the player has spent.
//
//     _wheel->comando.connect(...);  // "/ishop wheel start 2"
//     _wheel->gira();                // as if the player pressed the hub
//     _wheel->vince(4);              // the server has drawn that sector
#pragma once

#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Trade/wheel_disc.h"
#include "src/UI/Trade/wheel_limits.h"
#include "src/UI/Trade/wheel_needle.h"
#include "src/UI/Trade/wheel_prizes.h"

class FortuneWheel : public Control, public EveryFrame {
public:
    static constexpr int GETTONE = 77077;  // the ticket
    static constexpr int TIERS = 3;
    enum TierState { CLOSED, OPEN, READY };

    FortuneWheel();

    Signal<void(const std::string& testo)> comando;    // for the server
    Signal<void(const std::string& testo)> messaggio;  // for the player's chat
    Signal<> chiudi_ruota;
    std::function<int(int vnum)> conta_in_inventario = [](int) { return 0; };

    void apri();
    void chiudi();  // what turns has arrived

    // ---- What the player does ----
    void gira();
    void scegli_livello(int tier);
    void cambia_pagamento();
    void apri_limiti();
    bool salta_animazione = false;

    // ---- What the server tells ----
    void imposta_premi(const std::vector<WheelPrize>& prizes) { _disc->show(prizes); }  // of this spin
    void vince(int sector);
    void rifiuta();  // there is no spin
    void mostra_premio(const WheelPrize& prize);
    void imposta_costi(const std::array<i64, TIERS>& costs);
    void imposta_anteprima(int tier, const std::vector<WheelPrize>& prizes);
    void imposta_storico(const std::vector<WheelWin>& wins) { _prizes->show_wins(wins); }  // the latest first
    void aggiungi_vincita(const std::string& name, const std::string& prize, const std::string& count, Color color) {
        _prizes->add_win(name, prize, count, color);
    }
    void imposta_jackpot(i64 amount);
    void jackpot_vinto(i64 amount);
    void imposta_stato_livelli(int state, int seconds);
    void imposta_giri(int with_tickets, int with_coins, int most);
    void imposta_limiti(const WheelSpendings& limits);

    int livello = 1;
    std::map<int, std::vector<WheelPrize>> anteprime;  // what can be won in each tier
    std::string descrizione() const;                   // for whoever looks for a fault

private:
    std::unique_ptr<Control> disc_and_hub();
    std::unique_ptr<Control> payment();

    void update(double delta) override;
    void arrived();
    void end_spin();
    void ask(const std::string& what) { comando.emit("/ishop wheel " + what); }
    void show_any_prizes();
    void show_payment();
    void show_tier_state();
    void flash(Color color);
    int seconds_left() const;

    WheelNeedle _needle;
    double _asked_until = 0;  // the server has yet to answer until then
    bool _with_tickets = false;
    std::array<i64, TIERS> _costs = {50, 100, 300};
    i64 _jackpot = 0;
    WheelSpendings _limits = {{{0, 20000}, {0, 50000}, {0, 150000}}};
    int _tier_state = READY;
    double _tier_state_ends = 0;
    int _shown_seconds = -1;
    int _ticket_spins = 0, _coin_spins = 0, _most_spins = 0;

    Ref<WheelPrizes> _prizes;
    std::array<Ref<Button>, TIERS> _tiers;
    Ref<Disco> _disc;
    Ref<Label> _jackpot_line, _tickets, _spins, _state_line;
    Ref<Button> _pay;
    Ref<Panel> _flash;
    Ref<WheelLimits> _limits_board;
    Ref<Control> _prize;
};
