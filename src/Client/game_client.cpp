/*
 * Builds the central node of the client, starts it and clears it when a character leaves the game.
 * The constructor adds the helpers that live as long as the client, and entered() adds the tools,
 * the loading overlay and the packet handler, then ties the network session to them before it asks
 * for the first screen. From then on the session's signals drive the login, the screens, the
 * reentry and the packets. Lookups of players and entities go through world_manager and answer
 * null without a world. The esc_ methods return whether they found something to do.
 */
#include "src/Client/game_client.h"

#include "engine/platform/platform.h"
#include "engine/text/split.h"
#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/Entry/character_flow.h"
#include "src/Client/Entry/last_run.h"
#include "src/Client/Entry/login_flow.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/Entry/world_assembly.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/item_requests.h"
#include "src/Client/Play/quickslots.h"
#include "src/Client/Play/shortcuts.h"
#include "src/Client/Play/skill_use.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/chat_manager.h"
#include "src/Client/diagnostics.h"
#include "src/Client/made_windows.h"
#include "src/Client/standing_windows.h"
#include "src/Guilds/guerra_gilda.h"
#include "src/Guilds/guild_marks.h"
#include "src/LiveTest/scenarios.h"
#include "src/Network/network_manager.h"
#include "src/Packets/packet_handler.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Developer/debug_profiler_hud.h"
#include "src/UI/Developer/graphics_settings_ui.h"
#include "src/UI/Developer/performance_watch.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Display/subtitle_overlay.h"
#include "src/UI/Display/system_menu.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Kit/catena_esc.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/text_readability.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Settings/hotkey_binding_ui.h"
#include "src/World/Effects/effect_manager.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Player/player.h"
#include "src/World/render_config.h"
#include "src/World/shader_warmup.h"
#include "src/World/world_manager.h"

namespace {

void apply(const TextReadability::Config& aids) {
    TextReadability::set_outline_size(aids.outline_size);
    // A scale of 1 changes nothing and is not passed on, unlike the outline size, which is set in
    // any case.
    if (aids.font_scale != 1) TextReadability::set_font_scale(aids.font_scale);
    log_line("[A158] TextReadability applicato: outline=%d scale=%.2f", aids.outline_size, aids.font_scale);
}

}  // namespace

// Members are initialised in the order in which the class declares them, not in the order of this
// list. A helper receives *this while the later ones don't exist yet, so its constructor may keep
// the reference but must not reach for them.
GameClient::GameClient()
    : Node("GameClient"),
      network_manager(add<NetworkManager>()),
      guild_marks(add<GuildMarks>(*this)),
      guild_wars(add<GuerraGilda>(*this)),
      map_manager(add<MapManager>()),
      chat(add<ChatManager>(*this)),
      item_requests(add<ItemRequests>(*this)),
      login(add<LoginFlow>(*this)),
      screens(add<ScreenFlow>(*this)),
      characters(add<CharacterFlow>(*this)),
      reentry(add<AutomaticReentry>(*this)),
      worlds(add<WorldAssembly>(*this)),
      quickslots(add<Quickslots>(*this)),
      standing_windows(add<StandingWindows>(*this)),
      targets(add<Targeting>(*this)),
      skill_use(add<SkillUse>(*this)),
      attacks(add<AttackControl>(*this)) {}

// ---- The start ----

void GameClient::entered() {
    log_line("GameClient starting...");
    set_up_window();
    start_diagnostics(*this);

    _spawn_version_banner();
    _check_lastrun_prompt();
    _check_crash_recovery_banner();
    // Waits for the end of the frame, so it runs after the two checks above have been called. The
    // flag is false here and true when the window closes or the client leaves the tree.
    at_frame_end([this] { _save_lastrun_state(*this, false); });

    // In this order. Others find them by their kind.
    auto& render = add<RenderConfig>();
    // Evaluated whenever it is asked, which is why it can name loading_overlay, set only further
    // down. A world behind the loading screen doesn't count as shown.
    render.world_is_shown = [this] { return is_in_game && !is_shown(loading_overlay); };
    after(2, [&render] {
        render.set_dynamic_resolution(true);
        log_line("[A58] Dynamic resolution scaling abilitato");
    });
    add<ShaderWarmup>();
    add<CatenaEsc>();
    add<DebugProfilerHUD>();
    add<GraphicsSettingsUI>(render);
    add<PerformanceWatch>(render);
    add<Shortcuts>(*this);
    add<HotkeyBindingUI>();
    if (const auto aids = TextReadability::load_config()) after(1, [aids] { apply(*aids); });
    // Fills cmd_username and cmd_password before the steps below, the first screen among them, can
    // need them.
    _parse_command_line();
    add<SubtitleOverlay>();
    loading_overlay = add<LoadingOverlay>(*this);
    play_as_options_say(*this);
    // Has to exist before connect_signals, which hands this pointer to packet_received.
    packet_handler = add<PacketHandler>(*this);
    connect_signals();

    // Comes last, so that whatever the first screen sets going finds its listeners connected.
    screens.first_screen();
}

void GameClient::set_up_window() {
    if (const auto size = platform.argument("--dev-size")) {
        // "800x600" gives two parts and resizes the window; a text with one part or three is
        // passed over.
        const std::vector<std::string_view> parts = split(*size, 'x');
        if (parts.size() == 2) platform.resize_window({Json(parts[0]).as(0), Json(parts[1]).as(0)});
    }
    if (is_touch_ui()) {
        platform.canvas = {1280, 720};
        // Off a mobile device the pointer has to stand in for the finger; on one, real touches
        // arrive.
        tree().input.touch_from_pointer = !platform.mobile;
        const Vec2 window = platform.window_size;
        log_line("[Mobile] UI touch: base 1280x720 expand, finestra (%d, %d)", window.x, window.y);
    }
    _posiziona_finestra_top_left();
}

// Three times, because some desktops move a new window once more.
Task GameClient::_posiziona_finestra_top_left() {
    for (const double pause : {0.0, 0.5, 0.0}) {
        platform.move_window({0, 0});
        co_await seconds(pause);
    }
}

void GameClient::_parse_command_line() {
    std::string shown, before;
    for (const std::string& argument : platform.arguments) {
        const auto is = [&](std::string_view name) { return argument.starts_with(name); };
        if (!is("--")) {  // it may be a password, so it isn't shown
            // Names the option before it and not the stray word: for "--pass abc" the log says
            // "--pass" and keeps "abc" out.
            log_line("What follows \"%s\" is ignored: write --option=value, with no blank between them", before);
            continue;
        }
        before = argument.substr(0, argument.find('='));
        // In "--user=Ada" the '=' is at 6, so the value starts at 7. Without a '=' the minimum
        // picks the last character, and one past it is the end, which gives an empty value. The
        // argument begins with "--" here, so size() - 1 can't wrap round.
        const std::string value = argument.substr(std::min(argument.find('='), argument.size() - 1) + 1);
        if (is("--user=") || is("--username=")) cmd_username = value;
        const bool password = is("--pass=") || is("--password=");
        if (password) cmd_password = value;
        // These are logged only up to their '=', so "--pass=abc" appears as "--pass=". A new
        // option that carries a login belongs in this condition.
        const bool secret = password || is("--intro-login=") || is("--guest-login=");
        shown += (shown.empty() ? "" : " ") + (secret ? argument.substr(0, argument.find('=') + 1) : argument);
    }
    log_line("User args: %s", shown);
    // One star for a password of whatever length, so not even its length is told.
    log_line("Parsed: user=%s, pass=%s", cmd_username, cmd_password.empty() ? "" : "*");
}

// Called once from entered(), when all receivers exist. Each connection names its receiver along
// with the method.
void GameClient::connect_signals() {
    NetworkManager& session = network_manager;
    session.connected.connect(&login, &LoginFlow::_on_connected);
    session.disconnected.connect(&reentry, &AutomaticReentry::_on_disconnected);
    session.connection_failed.connect(&login, &LoginFlow::_on_connection_failed);
    session.phase_changed.connect(&screens, &ScreenFlow::_on_phase_changed);
    session.login_success.connect(&login, &LoginFlow::_on_login_success);
    session.login_failed.connect(&login, &LoginFlow::_on_login_failed);
    session.packet_received.connect(packet_handler, &PacketHandler::_handle_game_packet);
    session.warp_failed.connect(&reentry, &AutomaticReentry::_on_warp_failed);
    session.uscita_volontaria.connect(&reentry, &AutomaticReentry::_on_uscita_volontaria);
    character_died.connect(&screens, &ScreenFlow::mostra_riavvio);
    dungeons.wire(*this);

    tree().close_requested.connect(this, [this] { _save_lastrun_state(*this, true); });
    tree().went_to_background.connect(&reentry, &AutomaticReentry::app_in_pausa);
    tree().came_to_foreground.connect(&reentry, [this] { reentry.app_ripresa(); });
}

// ---- While it runs ----

void GameClient::update(double delta) { reentry._aggiorna_rientro(delta); }

Player* GameClient::player() const { return world_manager ? world_manager->player_node : nullptr; }
Actor* GameClient::actor(u32 vid) const { return world_manager ? world_manager->actor(vid) : nullptr; }
// Null for the player's own vid too, so a caller that gets an entity knows it is somebody else.
Entity* GameClient::other(u32 vid) const {
    return world_manager && !is_own(vid) ? world_manager->get_entity(vid) : nullptr;
}
// A vid of 0 is nobody's, even while player_id is itself still 0.
bool GameClient::is_own(u32 vid) const { return vid != 0 && vid == game_manager.player_id; }

// is_in_game falls first, so what runs during the clearing no longer takes the game for running.
// The effects are cleared before the world is freed, and character_left is emitted last, so its
// listeners find the old character's data already forgotten. New data that belongs to a character
// has to be forgotten here as well.
void GameClient::leave_game() {
    is_in_game = false;
    if (auto* audio = service<AudioManager>()) audio->esci_dal_gioco();
    if (auto* effects = service<EffectManager>()) effects->pulisci_tutti();
    if (Node* world = child("WorldManager")) world->free();
    for (Question* question : children<Question>()) question->free();  // nobody waits for the answer any more
    forget_character();
    items.forget();
    switchbot.forget();
    affects.forget();
    skills.forget();
    companion.forget();
    guild.forget();
    party.forget();
    friends.forget();
    own_shop.forget();
    character_left.emit();
}

void GameClient::leaving() { _save_lastrun_state(*this, true); }

// The callback hangs on the root and not on the client, because it frees the client and adds a new
// one. Waiting for the end of the frame lets the caller, which may be a part of the old client,
// finish first.
void reload_game() {
    tree().root().at_frame_end([] {
        if (auto* gc = service<GameClient>()) gc->free();
        tree().root().add<GameClient>();
    });
}

// ---- Escape ----

bool GameClient::esc_lascia_bersaglio() { return game_hud && game_hud->leave_target(); }
bool GameClient::esc_lascia_chat() { return game_hud && game_hud->chat->stop_writing(); }

// Has something to do each time, so a chain that stops at the first true must ask it after the
// more particular steps.
bool GameClient::esc_apre_menu() {
    window(*this, system_menu).show_window();
    return true;
}

// False while the window isn't shown, which leaves the key to others.
bool GameClient::esc_annulla_creazione() {
    if (!is_shown(char_create_ui)) return false;
    char_create_ui->_on_cancel();
    return true;
}

bool GameClient::esc_lascia_selezione() {
    if (!is_shown(char_select_ui)) return false;
    char_select_ui->_on_back_pressed();
    return true;
}

// ---- What one hears of the game ----

Node3D* GameClient::avatar() const { return player(); }
