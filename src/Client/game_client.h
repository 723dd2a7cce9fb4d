// The main controller: the root of the running client, right below the tree's root. It owns the session with the
// servers, the player's state, the world and every screen and window; all of them reach each other through it.
//
//     auto* gc = service<GameClient>();  // or handed over, as to packet handlers
//     gc->network_manager.send_chat("hello");
//     gc->screens._on_logout();
//
// What it does is spread over concerns, each a node with a file of its own: a new one is a line here and one in the
// constructor. Children that nobody calls from outside are only a line in entered().
#pragma once

#include "engine/core/wait.h"
#include "engine/ui/control.h"
#include "src/Client/Play/dungeon_tracker.h"
#include "src/Client/windows.h"
#include "src/Player/game_manager.h"
#include "src/Player/player_affects.h"
#include "src/Player/player_companion.h"
#include "src/Player/player_friends.h"
#include "src/Player/player_guild.h"
#include "src/Player/player_items.h"
#include "src/Player/player_party.h"
#include "src/Player/player_points.h"
#include "src/Player/player_shop.h"
#include "src/Player/player_skills.h"
#include "src/Player/server_clock.h"
#include "src/Player/session_tables.h"
#include "src/Player/switchbot.h"
#include "src/Reports/reported_game.h"
#include "src/Services/heard_game.h"
#include "src/UI/Display/minimap_view.h"
#include "src/UI/Kit/catena_esc.h"
#include "src/World/Effects/known_effects.h"

class Actor;
class AttackControl;
class AutoCaccia;
class AutomaticReentry;
class CharacterFlow;
class ChatManager;
class Entity;
class GuerraGilda;
class GuildMarks;
class ItemRequests;
class LoadingOverlay;
class LoginFlow;
class MapManager;
class NetworkManager;
class PacketHandler;
class Player;
class Quickslots;
class ScreenFlow;
class SeguiBersaglio;
class SkillUse;
class StandingWindows;
class Targeting;
class WorldAssembly;
class WorldManager;

class GameClient : public Node,
                   public EveryFrame,
                   public EscapeGame,
                   public HeardGame,
                   public ReportedGame,
                   public SessionTables,
                   public Windows,
                   public MinimapView {
public:
    GameClient();

    NetworkManager& network_manager;
    ServerClock server_clock;
    GameManager& game_manager = add<GameManager>();
    PlayerPoints points = PlayerPoints(game_manager);
    PlayerItems items;
    Switchbot& switchbot = add<Switchbot>(items);  // which draws the bonuses of some of them anew
    PlayerAffects affects;
    PlayerSkills skills;
    PlayerCompanion companion;
    DungeonTracker& dungeons = add<DungeonTracker>();
    GuildMarks& guild_marks;  // of all whom he sees
    PlayerGuild guild = PlayerGuild(game_manager, guild_marks);
    PlayerParty party = PlayerParty(game_manager);
    PlayerFriends friends;
    PlayerShop own_shop;
    GuerraGilda& guild_wars;
    MapManager& map_manager;
    ChatManager& chat;                                   // what the player writes
    ItemRequests& item_requests;                         // what he does with his items
    Layer& ui_container = add<Layer>(1, "UIContainer");  // holds the screens and windows, later ones above

    LoginFlow& login;           // from the typed name to the list of characters
    ScreenFlow& screens;        // which screen is up, as the session's phases say; and leaving the game
    CharacterFlow& characters;  // selecting, creating and deleting one
    AutomaticReentry& reentry;  // after a lost connection
    WorldAssembly& worlds;      // one for each map on which he plays
    Quickslots& quickslots;
    StandingWindows& standing_windows;  // over the world
    Targeting& targets;                 // whom he has clicked, and what one can do with him
    SkillUse& skill_use;                // from the wish to use one to its motion
    AttackControl& attacks;             // from the wish to fight to the hit

    Ref<WorldManager> world_manager;
    Ref<SeguiBersaglio> segui_bersaglio;  // there once he has followed somebody
    Ref<AutoCaccia> auto_caccia;          // and this one once he has let his character hunt by itself
    Ref<LoadingOverlay> loading_overlay;
    Ref<PacketHandler> packet_handler;

    Signal<void(u32 vid, const EffectOnActor& effect)> effect_on_actor;
    Signal<void(const std::vector<int>& delays)> character_died;  // seconds until he may rise here, in town, and has to

    bool has_credentials() const { return !_last_username.empty() && !_last_password.empty(); }

    // ---- Whom a packet means by a VID ----
    Player* player() const;        // his character in the world; null while there is none
    Actor* actor(u32 vid) const;   // anybody, him included; null: nobody who is here
    Entity* other(u32 vid) const;  // the same, but never him
    bool is_own(u32 vid) const;    // his character's, also while it isn't in the world

    void mobile_toggle_window(std::string_view id);  // "inventory", "menu": see window_ids.h

    // The world and all that belonged to the character are gone.
    void leave_game();
    Signal<> character_left;  // whoever keeps something of the character forgets it now

private:
    void entered() override;
    void leaving() override;
    void set_up_window();
    Task _posiziona_finestra_top_left();
    void _parse_command_line();
    void connect_signals();
    void update(double delta) override;

    bool esc_in_gioco() const override { return is_in_game; }
    bool esc_lascia_bersaglio() override;
    bool esc_lascia_chat() override;
    bool esc_apre_menu() override;
    bool esc_annulla_creazione() override;
    bool esc_lascia_selezione() override;

    Node3D* avatar() const override;
    int item_at(ItemCell cell) const override { return items.vnum_at(cell); }

    // reported_state.cpp
    int fase() const override { return _fase_prec; }
    std::string schermata() const override;
    Json stato_gioco() const override;
    std::vector<std::string> finestre_aperte() const override;
    std::string hwid() override;
};

// Frees the controller with all that it owns, and starts it again at the end of the frame: in another language, say.
void reload_game();
