#include "src/UI/Display/loading_overlay.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/platform/heap.h"
#include "engine/platform/platform.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/touch_ui.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Ground/zone_names.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/world_manager.h"

namespace {

constexpr int LAYER = 100;
constexpr double CONNECTING_S = 0.5;                 // at first
constexpr double WAITING_S = 0.4, READY_S = 0.8;     // after the world was first seen ready
constexpr double FULL_S = 0.25, FADE_S = 0.4;        // at the end
constexpr double OBJECTS_FROM = 56, OBJECTS = 0.39;  // a percent of the objects moves the bar by so much

constexpr std::string_view BEFORE_ZONE = "  -  ";

}  // namespace

LoadingOverlay::LoadingOverlay(GameClient& game_client) : Layer(LAYER, "LoadingOverlay"), gc(game_client) {
    visible = false;
    _window.way_back->pressed.connect(this, [this] { esc_premuto(); });
}

// ---- Showing and hiding ----

void LoadingOverlay::show_ingresso(const std::string&) {
    show_passaggio();
    lead_back(true);
}

void LoadingOverlay::lead_back(bool offered) {
    _leads_back = offered;
    _window.escape_hint->visible = offered && !is_touch_ui();
    _window.way_back->visible = offered && is_touch_ui();
}

void LoadingOverlay::show_passaggio() {
    _prepara("");
    _entering = true;
    _entry_time = 0;
    _ready_time = -1;
    set_passo(0, "LOADING_CONNECT");
}

void LoadingOverlay::show_loading(const std::string& map) {
    _prepara(map);
    _entering = false;
    set_passo(10, "LOADING_INIT");
    set_passo(30, "LOADING_MAP");
}

void LoadingOverlay::_prepara(const std::string& map) {
    _fade.stop();
    _window.slide->picture = fill_text(
        "Assets/Textures/UI/intro/slides/slide_%03d.jpg",
        platform.random_whole(1, NUM_SLIDE)
    );
    _window.title->text = testo("LOADING_TITLE");
    name_zone(map);
    _window.escape_hint->text = testo("LOADING_ESC_HINT");
    _window.way_back->text = LocaleClient::interfaccia("SYSTEM_LOGOUT");
    lead_back(false);
    _percent = 0;
    _window.show_percent(0);
    _tip = -1;
    next_tip();
    tint = Color();
    visible = true;
}

void LoadingOverlay::hide_loading() {
    if (!visible) return;
    _entering = false;
    if (gc.world_manager) gc.world_manager->visible = true;
    _fade.stop();
    set_passo(100, "");
    _fade = fade_away();
}

Task LoadingOverlay::fade_away() {
    give_up_returned_memory();  // the map before has left gaps everywhere, and now nobody notices the moment
    co_await seconds(FULL_S);
    co_await slide(1, 0, FADE_S, [this](double alpha) { tint = Color(1, 1, 1, float(alpha)); });
    visible = false;
    tint = Color();
}

// ---- How far it is ----

void LoadingOverlay::set_passo(double percent, const std::string& key) {
    if (percent < _percent) return;
    _percent = std::clamp(percent, 0.0, 100.0);
    if (!key.empty()) _window.step->text = testo(key);
    _window.show_percent(_percent);
}

// Called in the midst of long work: it shows how far that is, and keeps the connection served.
void LoadingOverlay::passo_immediato(double percent, const std::string& key) {
    if (!visible) return;
    set_passo(percent, key);
    hide_unfinished_world();
    draw_now();
    NetworkManager::pompa_caricamento();
}

void LoadingOverlay::set_progress(double percent) {
    if (visible) set_passo(OBJECTS_FROM + std::clamp(percent, 0.0, 100.0) * OBJECTS, "LOADING_MAP");
}

void LoadingOverlay::name_zone(const std::string& map) {
    const std::string zone = zone_name_key(map);
    if (zone.empty() || _window.title->text->find(BEFORE_ZONE) != std::string::npos) return;
    _window.title->text = *_window.title->text + std::string(BEFORE_ZONE) + testo(zone);
}

void LoadingOverlay::next_tip() {
    _tip = (_tip + 1) % NUM_TIP;
    _tip_timer = 0;
    _window.tip->text = testo(fill_text("LOADING_TIP_%d", _tip + 1));
}

// ---- Into the game ----

void LoadingOverlay::update(double delta) {
    if (!visible) return;
    if ((_tip_timer += delta) > TIP_SECONDI) next_tip();
    if (_entering) follow_entry(delta);
}

void LoadingOverlay::follow_entry(double delta) {
    _entry_time += delta;
    if (gc.login_ui) {
        _entering = visible = false;
        return;
    }
    const bool in_new_map = gc.is_in_game && !gc.network_manager._is_warping;  // before, the last one is still known
    if (in_new_map) name_zone(gc.map_manager.current_map);

    const auto* objects = gc.at<BuildingLoader>("WorldManager/BuildingLoader");
    if (!in_new_map) {
        if (_entry_time > CONNECTING_S) set_passo(10, "LOADING_INIT");
        else set_passo(0, "LOADING_CONNECT");
    } else if (!gc.at("WorldManager/Player")) {
        set_passo(30, "LOADING_MAP");
    } else if (objects && !objects->completato) {
        set_passo(56, "LOADING_RACES");
    } else if (_ready_time < 0) {
        _ready_time = _entry_time;
        set_passo(100, "LOADING_ENTER");
    } else if (_entry_time > _ready_time + WAITING_S) {
        set_passo(100, "LOADING_WAIT_SERVER");
        if (_entry_time > _ready_time + READY_S) hide_loading();
    }
    hide_unfinished_world();
    if (!_entering || _entry_time <= MOST_SECONDS) return;
    if (gc.is_in_game) hide_loading();
    else gc.network_manager._on_disconnected("No answer");  // there is nothing below that one could see or use
}

// Nobody sees it yet, and drawing it would take the time that building it needs. The last moments before it appears
// are for what only the first pictures have to do.
void LoadingOverlay::hide_unfinished_world() {
    if (_entering && gc.world_manager) gc.world_manager->visible = _ready_time >= 0;
}

bool LoadingOverlay::esc_premuto() {
    if (!esc_aperta()) return false;
    if (!_leads_back) return true;  // in the game Escape never logs out
    _entering = visible = false;
    gc.screens._on_back_to_login();
    return true;
}
