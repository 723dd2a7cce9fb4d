// Covers the screen while the player enters the game or another map.
//
//     gc.loading_overlay->show_ingresso("Ada");                     // it follows the controller, and ends by itself
//     gc.loading_overlay->passo_immediato(30, "LOADING_MAP");       // before long work: shown at once
//     gc.loading_overlay->set_progress(100 * placed / all);         // of the map's objects, with the next frame
//
// The bar never goes back: a step that it has passed is ignored.
#pragma once

#include <string>

#include "engine/core/wait.h"
#include "src/UI/Display/loading_window.h"
#include "src/UI/Kit/escape_chain_window.h"
#include "src/World/Ground/loads_slowly.h"

class GameClient;

class LoadingOverlay : public Layer, public EveryFrame, public EscapeChainWindow {
public:
    static constexpr int NUM_SLIDE = 7, NUM_TIP = 7;
    static constexpr double TIP_SECONDI = 4;
    static constexpr double MOST_SECONDS = 60;  // whatever the world does

    explicit LoadingOverlay(GameClient& game_client);

    void show_ingresso(const std::string& character = "");  // into the game; Escape leads back to the login
    void show_passaggio();                                  // through a gate: the same, without a way back
    void show_loading(const std::string& map);              // to another map, until hide_loading()
    void hide_loading();                                    // fades away

    void set_passo(double percent, const std::string& key);  // shows with the next frame
    void passo_immediato(double percent, const std::string& key);
    void set_progress(double percent);

    bool esc_premuto() override;
    bool esc_aperta() const override { return visible && _entering; }
    bool esc_bloccante() const override { return esc_aperta(); }

    const LoadingWindow& window() const { return _window; }

private:
    void update(double delta) override;
    void follow_entry(double delta);
    void hide_unfinished_world();
    void _prepara(const std::string& map);
    void lead_back(bool offered);
    void name_zone(const std::string& map);
    void next_tip();
    Task fade_away();

    GameClient& gc;
    double _percent = 0;
    int _tip = 0;
    double _tip_timer = 0;
    bool _entering = false;
    bool _leads_back = false;  // to the login
    double _entry_time = 0;
    double _ready_time = -1;  // when the world was first seen ready; -1: not yet
    Task _fade;

    LoadingWindow& _window = add<LoadingWindow>();
};
