/*
 * Keeps the list of everybody in the world by number, applies what is told about them, and drives
 * the frame of the player's own character. Calls that carry a number first ask whether it is the
 * player's own, who is a child node and not in the list, and otherwise look it up through
 * get_entity. The nodes belong to the tree; the lists hold references that turn null when a node
 * is freed, so each use checks them. Heights come from the terrain set last, through on_ground.
 * Once per frame update reads the movement, walks, then moves the camera.
 */
#include "src/World/world_manager.h"

#include <glm/geometric.hpp>
#include <limits>

#include "engine/core/find.h"
#include "src/Services/logger.h"
#include "src/Services/scene_cache.h"
#include "src/World/Ground/ground_item.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/weather_system.h"

namespace {

// Measured on x and z alone, so that a difference in height does not count as way.
float way_between(Vec3 from, float x, float z) { return glm::distance(from_above(from), Vec2(x, z)); }

}  // namespace

// player_id is a reference to the caller's variable, so what spawn_player stores there is seen
// outside this world too.
WorldManager::WorldManager(MapManager& maps, u32& own_vid)
    : Node3D(node3d{.name = "WorldManager"}), player_id(own_vid), _maps(maps) {}

// The children are looked up once, here, so they must be added before the world enters the tree.
// One that is missing stays null: without "Entities", actors and items are hung on the world
// itself.
void WorldManager::entered() {
    player_node = child<Player>("Player");
    _container = child<Node3D>("Entities");
    _camera = child<Camera3DController>("Camera3DController");
    if (auto* weather = child<WeatherSystem>(); weather && player_node) weather->set_player(*player_node);

    auto& actions = tree().input.actions;  // what the player has set stays
    actions.try_emplace("move_up", std::vector{Key::w, Key::up});
    actions.try_emplace("move_down", std::vector{Key::s, Key::down});
    actions.try_emplace("move_left", std::vector{Key::a, Key::left});
    actions.try_emplace("move_right", std::vector{Key::d, Key::right});
}

void WorldManager::update(double delta) {
    constexpr double HIDE_EVERY = 0.5, SWEEP_EVERY = 1;
    _last_delta = delta;
    read_movement();
    if (Player* player = player_node) {
        if (player->morto) {
            // Cleared after read_movement and in every frame of death, so that neither the stick
            // nor a walk begun by a click before it carries the character on.
            analog_move = {};
            click_moving = false;
            player->velocity = {};
        } else {
            walk(*player, delta);
        }
        // Read after walk, so that camera and shaders get the place of this frame and not that of
        // the last.
        const Vec3 place = player->world_position();
        if (_camera) _camera->segui_target(place);
        shader_globals["kalvo_pos_personaggio"] = place;
    }
    AmbienteKalvo::aggiorna_sole(delta);

    _since_hiding += delta;
    // The time is set to zero, not lowered by the interval: after a frame of 3 seconds there is
    // one pass, not six.
    if (_since_hiding >= HIDE_EVERY) _since_hiding = 0, hide_far_actors();
    _since_sweep += delta;
    if (_since_sweep >= SWEEP_EVERY) _since_sweep = 0, AssetIO::pulisci_cache();
}

void WorldManager::hide_far_actors() {
    constexpr float SEEN = 100;
    if (!player_node) return;
    // Only visibility changes: who is hidden stays in the list, still moves and is found by the
    // searches. Somebody exactly 100 metres away is still seen.
    for (Entity* actor : entities()) actor->visible = glm::distance(actor->position, player_node->position) <= SEEN;
}

// ---- Whom a number means ----

Actor* WorldManager::actor(u32 vid) {
    // The own number never falls through to the list, so the result is null while there is no
    // player node.
    if (is_own(vid)) return player_node;
    return get_entity(vid);
}

// Drops an entry of this number whose actor is gone before it searches, so that the dead entry
// can't hide a newer one. As this may shorten _entities, don't call it while looping over them.
Entity* WorldManager::get_entity(u32 id) {
    std::erase_if(_entities, [id](const Entry& entry) { return entry.id == id && !entry.actor; });
    const Entry* found = find_in(_entities, id, &Entry::id);
    return found ? static_cast<Entity*>(found->actor) : nullptr;
}

// ---- The player's own character ----

void WorldManager::spawn_player(u32 id, float x, float z, const AvatarData& data) {
    // Stored even without a player node, because is_own must know the number from here on.
    player_id = id;
    set_player_position(x, z);
    if (player_node) player_node->set_player_data(data);
}

void WorldManager::set_player_position(float x, float z) {
    // The height is that of the terrain known now. configurare_terreno lifts nobody afterwards, so
    // the ground should be set first.
    if (player_node) player_node->put_at(on_ground(x, z));
}

Vec3 WorldManager::get_player_position() const { return player_node ? player_node->position : Vec3(0); }

// ---- All others ----

std::vector<Entity*> WorldManager::entities() const {
    // An entry may bear the player's number if it came before that number was known, so it is left
    // out here. Gone actors are skipped, but their entries stay.
    std::vector<Entity*> there;
    for (const Entry& entry : _entities)
        if (entry.actor && !is_own(entry.id)) there.push_back(entry.actor);
    return there;
}

std::vector<Entity*> WorldManager::get_entities_in_radius(Vec3 center, float radius, bool include_dead) const {
    std::vector<Entity*> found = entities();
    std::erase_if(found, [&](const Entity* actor) {
        // The distance includes height, and the edge counts as inside: with a radius of 5, an
        // actor at 5 metres is kept and one at 5.1 is not.
        return glm::distance(actor->position, center) > radius || (!actor->is_alive && !include_dead);
    });
    return found;
}

std::vector<Entity*> WorldManager::get_monsters_in_radius(Vec3 center, float radius) const {
    std::vector<Entity*> found = get_entities_in_radius(center, radius);
    std::erase_if(found, [](const Entity* actor) { return actor->entity_type != EntityType::MONSTER; });
    return found;
}

std::vector<Entity*> WorldManager::get_players_in_radius(Vec3 center, float radius) const {
    std::vector<Entity*> found = get_entities_in_radius(center, radius, true);
    std::erase_if(found, [](const Entity* actor) { return actor->entity_type != EntityType::PLAYER; });
    return found;
}

Task WorldManager::show_aoe_indicator(Vec3 center, float radius, Color color, double duration) {
    constexpr float ABOVE_GROUND = 0.05f;
    // Depth isn't read, so that uneven ground rising above the flat square doesn't cut holes into
    // it.
    const standard_material look = {.alpha = Alpha::blended, .reads_depth = false, .color = color, .lit = false};
    const auto painted = make_material(look);
    mesh_node square = {.position = center + UP * ABOVE_GROUND, .material = painted};
    square.mesh = make_mesh({plane_surface(Vec2(2 * radius))});
    const Ref<MeshNode> shown = add(std::move(square));
    // The material is held by the function itself, so fading goes on harmlessly if the node is
    // freed meanwhile; hence also the check after the wait. With the usual alpha of 0.3, a left of
    // 0.5 gives 0.15.
    const auto fade = [painted, color](double left) { painted->color.a = color.a * float(left); };
    co_await slide(1, 0, duration, fade);
    if (shown) shown->free();
}

void WorldManager::update_entity_hp(u32 id, float hp_percent) {
    if (Entity* actor = get_entity(id)) actor->set_hp_percent(hp_percent);
}

void WorldManager::spawn_entity(u32 id, float x, float z, const EntitySpawnRecord& data) {
    // Somebody known is only put elsewhere; the new record is ignored, so a changed name or level
    // needs a removal first.
    if (Entity* known = get_entity(id)) return known->put_at(on_ground(x, z));
    // Filled in before it is added, so that nothing in the tree meets it half done. The container
    // then owns it, and the list keeps a mere reference.
    auto actor = std::make_unique<Entity>(id);
    actor->entity_name = data.name;
    actor->entity_type = data.type;
    actor->entity_vnum = data.vnum;
    actor->char_type_server = data.char_type;
    actor->level = data.level.value_or(actor->level);
    actor->entity_data = data;
    actor->caricamento_progressivo = true;
    actor->position = on_ground(x, z);
    Node& container = _container ? static_cast<Node&>(*_container) : *this;
    _entities.push_back({id, container.add(std::move(actor))});
}

void WorldManager::remove_entity(u32 id) {
    // The node lives until the frame ends, but its number is forgotten at once, so a new actor may
    // take it in the same frame.
    if (Entity* actor = get_entity(id)) actor->free_at_frame_end();
    std::erase_if(_entities, [id](const Entry& entry) { return entry.id == id; });
}

void WorldManager::remove_entity_fade(u32 id) {
    const Ref<Entity> actor = get_entity(id);
    std::erase_if(_entities, [id](const Entry& entry) { return entry.id == id; });  // another one may come meanwhile
    if (actor) actor->dissolvi_e_rimuovi();
}

void WorldManager::clear_entities() {
    // The list is emptied before anybody is freed, so whatever runs during that finds no entries
    // and can't change the list being walked.
    for (const Entry& entry : std::exchange(_entities, {}))
        if (entry.actor) entry.actor->free();
}

void WorldManager::clear_all_entities() {
    clear_entities();
    for (const auto& [_, item] : std::exchange(_ground_items, {}))
        if (item) item->free();
}

void WorldManager::move_entity(u32 id, float x, float z, int duration_ms) {
    Entity* actor = get_entity(id);
    // An order for somebody who can't move is dropped, not kept for later.
    if (!actor || !actor->can_move()) return;
    actor->move_to(x, z, duration_ms);
    actor->target_position = on_ground(x, z);
}

// Small errors of the own character are left alone: 1.5 metres off changes nothing, 2.5 puts him
// right. Others are put in place at once when 0.4 or 40 metres off, but walk there when it is 10.
void WorldManager::sync_entity_position(u32 id, float x, float z) {
    constexpr float NEAR = 0.5f, FAR = 30, PLAYER_TOLERANCE = 2;
    if (is_own(id) && player_node) {
        if (way_between(player_node->position, x, z) > PLAYER_TOLERANCE) set_player_position(x, z);
        return;
    }
    Entity* actor = get_entity(id);
    if (!actor) return;
    const float way = way_between(actor->position, x, z);
    // If can_move refuses, the actor stays where it is, as this returns without putting it in
    // place.
    if (way > NEAR && way < FAR) return move_entity(id, x, z);
    actor->put_at(on_ground(x, z));
    actor->stop_moving();
}

void WorldManager::entity_attack(u32 id) {
    if (is_own(id)) return;
    if (Entity* actor = get_entity(id)) actor->play_attack();
}

void WorldManager::entity_stun(u32 id) {
    if (is_own(id)) return log_line("[World] Player stunnato!");
    Entity* actor = get_entity(id);
    if (actor && actor->is_moving) actor->stop_moving();
}

void WorldManager::entity_dead(u32 id) {
    if (is_own(id)) {
        log_line("[World] Player morto!");
        if (player_node) player_node->play_dead();
    } else if (Entity* actor = get_entity(id)) {
        // The dead one keeps its entry until it is removed, so the number still leads to it.
        actor->die();
    }
}

void WorldManager::entity_damage(u32 id, int damage, int flag, int damage_type) {
    constexpr int SHOWS_NOTHING = 2;  // bit of the flag
    const bool is_player = is_own(id);
    Entity* actor = is_player ? nullptr : get_entity(id);
    Player* player = player_node;
    // From here on the pointer that is_player selects is not null; the lines below rely on it.
    if (is_player ? !player : !actor) return;
    // Negative damage heals others. The lowest int has no positive counterpart, so it is raised by
    // one before its sign is turned.
    if (damage < 0 && actor) actor->heal(-std::max(damage, -std::numeric_limits<int>::max()));
    if (damage <= 0 || damage_type == int(DamageType::MISS)) return;

    if (is_player) player->take_damage(damage, damage_type);
    else if (damage_type == int(DamageType::CRITICAL)) actor->show_critical(damage);
    else actor->take_damage(damage, damage_type);

    // The damage has been dealt by now; only the signal is held back. A flag of 3 or 6 contains
    // the bit, 1 or 4 doesn't.
    if (flag & SHOWS_NOTHING) return;
    // Nobody tells who struck: for the player it stays unknown, for others the player's place is
    // given.
    if (is_player) hit.emit(player->position, std::nullopt);
    else hit.emit(actor->position, player ? std::optional(player->position) : std::nullopt);
}

// ---- The ground, and what lies on it ----

void WorldManager::configurare_terreno(std::shared_ptr<const TerrainData> ground) {
    // Null takes the ground away, and heights are 0 again. An offset of 10 with a scale of 50 is
    // logged as alt=10.0-60.0.
    _ground = std::move(ground);
    if (!_ground) return;
    log_line(
        "Terreno configurato: base=(%.1f, %.1f) dim=%.0fx%.0f alt=%.1f-%.1f",
        _ground->base_x,
        _ground->base_z,
        _ground->width,
        _ground->depth,
        _ground->alt_offset,
        _ground->alt_offset + _ground->alt_scale
    );
}

float WorldManager::calcola_altezza_terreno(float x, float z) const { return _ground ? _ground->height_at({x, z}) : 0; }

// Asked of the map and not of _ground, and the height of the place plays no part.
bool WorldManager::is_water(Vec3 place) const { return _maps.is_water(place.x, place.z); }

// Looked up anew with each call, so the body may be added or exchanged after the world was
// entered.
StaticBody* WorldManager::ground_body() const { return child<StaticBody>("Terreno"); }

void WorldManager::spawn_ground_item(u32 vid, float x, float z, const std::string& item_name, int vnum) {
    constexpr float ABOVE_GROUND = 0.1f;
    // Merely overwriting the entry would leave the old node lying in the tree with no number
    // leading to it.
    remove_ground_item(vid);
    auto item = std::make_unique<GroundItem>(vid, vnum, item_name);
    item->position = on_ground(x, z) + UP * ABOVE_GROUND;
    Node& container = _container ? static_cast<Node&>(*_container) : *this;
    _ground_items[vid] = container.add(std::move(item));
    Logger::item("Ground item spawned: %s (VID:%d VNUM:%d) at %.1f,%.1f", item_name, vid, vnum, x, z);
}

void WorldManager::remove_ground_item(u32 vid) {
    const auto known = _ground_items.find(vid);
    if (known == _ground_items.end()) return;
    if (known->second) known->second->free_at_frame_end();
    _ground_items.erase(known);
    Logger::item("Ground item removed: VID %d", vid);
}

GroundItem* WorldManager::ground_item(u32 vid) const { return value_in(_ground_items, vid); }

// Sorted by VID, as the map is, not by when they came.
std::vector<GroundItem*> WorldManager::ground_items() const {
    std::vector<GroundItem*> there;
    for (const auto& [_, item] : _ground_items)
        if (item) there.push_back(item);
    return there;
}
