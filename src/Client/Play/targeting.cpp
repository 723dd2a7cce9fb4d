/*
 * Keeps the player's target and what follows from it: the mark on the character, the display and
 * the menu of another player; it also sends pickups from the ground. The target is held as an id
 * in gc, -1 for none, and target() looks the character up anew each time, so one who isn't here
 * gives null. choose() and _on_target_deselected() tell the server, while select() and forget()
 * change the client alone. The menu is built afresh in every update() from the present state of
 * parties, guilds and duels.
 */
#include "src/Client/Play/targeting.h"

#include <glm/geometric.hpp>

#include "src/Chat/locale_client.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/segui_bersaglio.h"
#include "src/Client/chat_manager.h"
#include "src/Client/made_windows.h"
#include "src/Network/guild_comandi.h"
#include "src/Network/network_manager.h"
#include "src/Player/regole_pvp.h"
#include "src/Services/locale.h"
#include "src/Services/metre.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/UI/Social/whisper_ui.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Ground/ground_item.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

// ---- Whom ----

Entity* Targeting::target() const { return gc._target_entity_id >= 0 ? gc.other(u32(gc._target_entity_id)) : nullptr; }

// Takes the mark off but leaves the id. Callers overwrite it afterwards, because target() needs
// the old id to find him.
void Targeting::_deselect_current_target() {
    if (Entity* old = target()) old->set_targeted(false);
}

void Targeting::select(u32 vid) {
    if (gc._target_entity_id != vid) _deselect_current_target();
    gc._target_entity_id = vid;
    if (Entity* chosen = target()) chosen->set_targeted(true);
}

void Targeting::forget() {
    _deselect_current_target();
    gc._target_entity_id = -1;
    if (gc.game_hud) gc.game_hud->hide_target();
}

// Unless it hears so, the server goes on telling of him, and he would be the target again.
void Targeting::end_fight() {
    // This tells the server and sets the id to -1, so forget() finds nobody to unmark and is left
    // with hiding the display.
    _on_target_deselected();
    forget();
}

// Animals that belong to somebody are named by him, or not at all: then their kind has a name.
std::string Targeting::name_of(const Entity& actor) {
    // A player without a name gives an empty text rather than the name of a creature; show() then
    // falls back on "Entity_" and his id.
    const bool own_name = !actor.entity_name.empty() || actor.entity_type == EntityType::PLAYER;
    return own_name ? actor.entity_name : LocaleClient::nome_mob(actor.entity_vnum);
}

// Null gets the colour of an enemy, like whatever is neither PLAYER nor NPC.
Color Targeting::color_of(const Entity* actor) {
    constexpr Color PLAYER = {1, 1, 1}, PEACEFUL = {0.45f, 0.9f, 0.95f};
    if (actor && actor->entity_type == EntityType::PLAYER) return PLAYER;
    return actor && actor->entity_type == EntityType::NPC ? PEACEFUL : GameHUD::ENEMY;
}

void Targeting::show(const Entity& actor) {
    if (!gc.game_hud) return;
    const std::string name = name_of(actor), shown = name.empty() ? fill_text("Entity_%d", actor.entity_id) : name;
    const int hp = actor.hp_told ? actor.hp : 0, max_hp = actor.hp_told ? actor.max_hp : 0;
    gc.game_hud->show_target(shown, actor.get_hp_percent(), actor.level, hp, max_hp, color_of(&actor));
}

void Targeting::_on_entity_clicked(u32 entity_id) {
    log_line("[Combat] Entity clicked: VID=%d", entity_id);
    // The dead talk to nobody: the answer would wait until the player has risen, and come in the midst of a fight.
    if (!gc.network_manager.player_dead) gc.network_manager.send_on_click(entity_id);
    choose(entity_id);
    // He only goes to enemies: all others answer from where they are, if the server thinks them near enough.
    Entity* chosen = target();
    if (chosen && gc.attacks.is_enemy(*chosen)) gc.attacks.attack(*chosen);
}

void Targeting::choose(u32 vid) {
    // Somebody chosen again right after he was let go must not count as just left.
    _left = -1;
    select(vid);
    gc.network_manager.send_target(vid);
    if (const Entity* chosen = target()) show(*chosen);
}

// Let go at 10.0, he counts until just before 11.0. A _left of -1 equals no u32 vid, so then this
// is false for everybody.
bool Targeting::was_just_left(u32 vid) const {
    constexpr double ON_THE_WAY = 1;
    return _left == vid && now() - _left_at < ON_THE_WAY;
}

void Targeting::_on_target_deselected() {
    _deselect_current_target();
    // Has to be taken before the id is reset. If nobody was targeted, this stores -1.
    _left = gc._target_entity_id;
    _left_at = now();
    gc._target_entity_id = -1;
    gc.network_manager.send_target(0);
}

// ---- What one can do with another player ----

std::vector<TargetMenuEntry> Targeting::aggiorna_menu_bersaglio() {
    if (!gc.game_hud) return {};
    const Entity* other = target();
    // A PLAYER that carries a BuffCompanion note gets no menu. The empty list is still passed on,
    // so that the display doesn't keep the entries of an earlier target.
    const bool is_player = other && other->entity_type == EntityType::PLAYER && !other->notes.get<BuffCompanion>();
    const std::vector<TargetMenuEntry> entries = is_player ? menu_for(*other) : std::vector<TargetMenuEntry>();
    gc.game_hud->mostra_menu_bersaglio(entries);
    return entries;
}

std::vector<TargetMenuEntry> Targeting::menu_for(const Entity& other) {
    constexpr float EXCHANGE_LIMIT_RANGE = 3000;
    const Player* own = gc.world_manager->player_node;
    if (!own) return {};
    const u32 vid = other.entity_id, own_vid = gc.game_manager.player_id;
    const PcStateRecord &mine = own->stato_pc, &his = other.stato_pc;
    const bool at_war = RegolePvp::in_guerra(mine.guild.value_or(0), his.guild.value_or(0), gc);
    const bool fighting = gc._pvp_chiavi.contains(RegolePvp::chiave(own_vid, vid));
    if (fighting || at_war || gc._duel_mode != RegolePvp::DUEL_NONE) return {};

    const int his_empire = his.empire.value_or(0);
    const PartyMemberRecord *me = gc.party.near(own_vid), *companion = gc.party.near(vid);
    // His empire must be known: 0 is never foreign. With mine 1 and his 2 he is foreign, unless he
    // is in the party, and gets neither FRIEND nor INVITE_PARTY.
    const bool foreign = !companion && his_empire != 0 && his_empire != mine.empire.value_or(0);
    // Revenge goes before a waiting challenge, and that before a new one, so at most one of the
    // three holds. All three send the same /pvp, and a companion gets none.
    const bool wants_revenge = !companion && gc._pvp_vendette.contains(vid);
    const bool challenges = !companion && !wants_revenge && gc._pvp_sfide.contains(vid);
    const bool can_be_challenged = !companion && !wants_revenge && !challenges && !gc._pvp_non_sfidabili.contains(vid);

    NetworkManager& session = gc.network_manager;
    const std::string name = other.entity_name;
    const auto duel = [this, vid] { ask_in_chat("/pvp", vid); };
    std::vector<TargetMenuEntry> menu;
    // The actions run later, when he may be gone: they hold copies of vid, name and pid, not the
    // Entity.
    const auto offer = [&menu](bool offered, const std::string& what, std::function<void()> action) {
        if (offered) menu.push_back({"TARGET_MENU_" + what, std::move(action)});
    };
    const bool near = glm::distance(own->position, other.position) * METRE <= EXCHANGE_LIMIT_RANGE;
    offer(true, "WHISPER", [this, name] { window(gc, gc.whisper_ui).open_conversation(name); });
    offer(near, "TRADE", [&session, vid] { session.send_exchange(0, vid); });
    offer(can_be_challenged, "DUEL", duel);
    offer(true, "EMOTIONS", [this, vid] { ask_in_chat("/emotion_allow", vid); });
    offer(true, "FOLLOW", [this, vid, name] { segui_giocatore(vid, name); });
    // Either sign of a guild is enough to leave the invitation out: the number he carries, or his
    // name among the members of one's own.
    const bool guildless = his.guild.value_or(0) == 0 && !gc.guild->member(name);
    const bool may_invite_him = guildless && gc.guild.ho_permesso(GuildComandi::AUTH_ADD_MEMBER);
    offer(may_invite_him, "INVITE_GUILD", [&session, vid] { GuildComandi::invita(session, vid); });
    offer(!foreign && !gc.friends.e_amico(name), "FRIEND", [&session, vid] { session.send_messenger_add_by_vid(vid); });

    // For a companion the menu ends here. A member sees LEAVE_PARTY on the leader, the leader sees
    // EXCLUDE on the others, and two plain members see neither.
    if (companion) {
        offer(companion->leads(), "LEAVE_PARTY", [this] { leave_party(); });
        const bool may_exclude = !companion->leads() && me && me->leads();
        offer(may_exclude, "EXCLUDE", [&session, pid = companion->pid] { session.send_party_remove(pid); });
        return menu;
    }
    const bool in_another = !me && his.party.value_or(false);
    offer(in_another, "JOIN_PARTY", [this, vid] { ask_in_chat("/party_request", vid); });
    // In a party its leader alone may invite; without one, he may invite whoever isn't in another
    // party.
    const bool may_invite = me ? me->leads() : !in_another;
    offer(may_invite && !foreign, "INVITE_PARTY", [&session, vid] { session.send_party_invite(vid); });
    offer(wants_revenge && !own->morto, "REVENGE", duel);  // first he has to rise
    offer(challenges, "ACCEPT", duel);
    return menu;
}

// Sent as chat, say "/pvp 1234". It goes straight to the network, past the commands of
// ChatManager.
void Targeting::ask_in_chat(const std::string& command, u32 vid) {
    gc.network_manager.send_chat(fill_text("%s %d", command, vid));
}

void Targeting::leave_party() {
    // Leaving is the removal of one's own pid. Without a party the number is 0 and nothing is
    // sent.
    const u32 number = gc.party.me() ? gc.party.me()->pid : 0;
    log_line("Party leave (pid %d)", number);
    if (number) gc.network_manager.send_party_remove(number);
}

void Targeting::segui_giocatore(u32 vid, const std::string& nome) {
    if (!gc.segui_bersaglio) gc.segui_bersaglio = gc.add<SeguiBersaglio>(gc);
    gc.segui_bersaglio->premi(vid, nome);
}
void Targeting::stop_following() {
    if (gc.segui_bersaglio) gc.segui_bersaglio->stop();
}

// ---- Whom he wants to fight ----

void Targeting::cambia_pk(int modo) {
    constexpr int PVPMODE_PROTECTED_LEVEL = 15;
    const Player* own = gc.player();
    if (!own) return;
    if (gc.points.level() < PVPMODE_PROTECTED_LEVEL)
        return gc.chat.system_message.emit(translated("OPTION_PVPMODE_PROTECT", PVPMODE_PROTECTED_LEVEL));
    if (modo == RegolePvp::PK_GUILD && own->stato_pc.guild.value_or(0) == 0)
        return gc.chat.system_message.emit(translated("OPTION_PVPMODE_CANNOT_SET_GUILD_MODE"));
    // Just a request: the message and the settings follow in pk_cambiato().
    gc.network_manager.send_pk_mode(modo);
}

void Targeting::pk_cambiato(int modo) {
    constexpr const char* MESSAGGI_PK[] = {"NORMAL", "REVENGE", "KILL", "PROTECT", "GUILD"};
    // The mode is the index, so 2 gives PVP_MODE_KILL and the order of the names must stay. A mode
    // outside the table gets no message, but the settings still hear of it.
    if (modo >= 0 && modo < std::ssize(MESSAGGI_PK))
        gc.chat.system_message.emit(translated(std::string("PVP_MODE_") + MESSAGGI_PK[modo]));
    if (gc.settings_ui) gc.settings_ui->aggiorna_pk(modo);
}

// ---- The ground ----

void Targeting::_on_ground_item_clicked(u32 vid) {
    log_line("[Pickup] Ground item clicked: VID=%d", vid);
    gc.network_manager.send_item_pickup(vid);
}

void Targeting::_pickup_nearest_ground_item() {
    constexpr float ARM = 5;
    const WorldManager* world = gc.world_manager;
    if (!world || !world->player_node) return;
    const GroundItem* nearest = nullptr;
    float distance = ARM;
    for (const GroundItem* item : world->ground_items()) {
        const float way = glm::distance(item->position, world->player_node->position);
        // distance starts as the reach and shrinks to the nearest found so far. An item at exactly
        // 5 is out, and of two equally near the first stays.
        if (way >= distance) continue;
        distance = way;
        nearest = item;
    }
    if (!nearest) return;
    log_line("[Pickup] Z key: nearest item VID=%d dist=%.1f", nearest->vid, distance);
    gc.network_manager.send_item_pickup(nearest->vid);
}
