/*
 * Hangs effects on an actor's model, or one of its bones, and keeps his lasting ones in step with
 * what he shows. The lasting ones are kept in named sets: show compares a set with what is wanted,
 * place hangs each new one through aggancia, and place_all hangs everything again for a new model.
 * Each frame the code looks for a changed model, then for steps and dust, then for a mount. The
 * model comes first because the others hang their effects on it.
 */
#include "src/World/Effects/effetti_attore.h"

#include <algorithm>
#include <boost/algorithm/string/replace.hpp>
#include <filesystem>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "src/Services/metre.h"
#include "src/World/Actors/motion_eventi.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Effects/lasting_effects.h"
#include "src/World/Objects/object_frame.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

// Made for this one effect, and gone with it.
BoneAttachment& holder_on(Skeleton& skeleton, const std::string& bone) {
    const std::string name = "Eff_" + boost::replace_all_copy(bone, " ", "_");
    BoneAttachment& holder = skeleton.add(bone_attachment{.name = name, .bone = bone});
    // EffettoKalvo::end looks for this mark. Without it the effect would free itself alone and
    // leave an empty holder on the skeleton.
    holder.notes.set(SoloEffetto{});
    return holder;
}

float way_between(Vec3 from, Vec3 to) { return glm::distance(from_above(from), from_above(to)); }

}  // namespace

EffettiAttore& EffettiAttore::di(Actor& actor) {
    EffettiAttore* known = actor.child<EffettiAttore>();
    return known ? *known : actor.add<EffettiAttore>(actor);
}

// ---- Placing one ----

EffettoKalvo* EffettiAttore::aggancia(const std::string& path, const std::string& bone, Vec3 offset, Node3D* root) {
    Node3D* model = root ? root : static_cast<Node3D*>(attore.modello_3d);
    // An invisible actor gets nothing at all. Lasting effects stay in their sets and are tried
    // again by place_all when that affect changes, but a passing one is lost.
    if (path.empty() || !model || _ha(AFFECT_INVISIBILITY)) return nullptr;
    // Notes his first model, so that the next follow_model doesn't take it for a new one and hang
    // everything twice. A later model isn't noted here, which lets follow_model still see the
    // change.
    if (!root && !std::exchange(_had_model, true)) _model = model;
    auto made = EffettoKalvo::crea(path);
    if (!made) return nullptr;
    made->position = to_scene(offset);
    // Unlike under AFFECT_INVISIBILITY, the effect is made even while he is hidden, and hide_all
    // can simply show it later.
    made->visible = !is_hidden();
    Skeleton* skeleton = bone.empty() ? nullptr : PCModels::skeleton_of(*model);
    const std::string known_bone = nome_osso(skeleton, bone);
    // A negative index means that the skeleton lacks the bone. The effect then hangs on the model
    // itself, without the turn that bones need.
    const bool follows_bone = skeleton && skeleton->bone(known_bone) >= 0;
    if (follows_bone) made->rotation = turn_x(PCModels::ROTAZIONE_ARMA_X);
    Node3D& holder = follows_bone ? holder_on(*skeleton, known_bone) : *model;
    EffettoKalvo& effect = holder.add(std::move(made));
    if (osservatore) osservatore(path, &attore, known_bone);
    return &effect;
}

EffettoKalvo* EffettiAttore::nel_mondo(Node& world, const std::string& path, Vec3 position, float yaw_degrees) {
    EffettoKalvo* effect = nel_mondo(world, EffettoKalvo::crea(path), position, yaw_degrees);
    if (effect && osservatore) osservatore(path, nullptr, "");
    return effect;
}

EffettoKalvo* EffettiAttore::nel_mondo(
    Node& world, std::unique_ptr<EffettoKalvo> effect, Vec3 position, float yaw_degrees
) {
    if (!effect) return nullptr;
    effect->position = position;
    effect->rotation = turn_y(glm::radians(yaw_degrees));
    // The position is already in the world's metres, but the effect's own content is in
    // centimetres. In aggancia it is the offset that is converted instead.
    effect->scale = Vec3(CENTIMETRE);
    return &world.add(std::move(effect));
}

// Some skeletons have only a second bone of a name.
std::string EffettiAttore::nome_osso(const Skeleton* skeleton, const std::string& bone) {
    const std::string second = bone + "_2";
    // With "Bip01 Head" missing and "Bip01 Head_2" there, the second is the answer. With both,
    // neither or no skeleton, the name stays as it was asked.
    const bool only_second = skeleton && skeleton->bone(bone) < 0 && skeleton->bone(second) >= 0;
    return only_second ? second : bone;
}

Node& EffettiAttore::mondo() const {
    auto* world = attore.ancestor<WorldManager>();
    return world ? *world : tree().root();
}

float EffettiAttore::altezza_modello() {
    constexpr float USUAL = 1.8f, LOWEST = 0.5f, HIGHEST = 20;
    const Node3D* model = attore.modello_3d;
    // Below 0 means not yet measured. Without a model the usual height is answered but not kept,
    // so the model that comes later is still measured.
    if (_height >= 0 || !model) return _height >= 0 ? _height : USUAL;
    const Box box = box_of_meshes(*model);
    // Clamped to between half a metre and 20: a box that rises 25 metres counts as 20. A model
    // without meshes keeps the usual 1.8.
    _height = box.empty() ? USUAL : std::clamp(box.moved(model->transform()).high.y, LOWEST, HIGHEST);
    return _height;
}

// ---- Every frame ----

void EffettiAttore::entered() {
    // The signal tells of later changes, so what already holds for him is taken over at once as
    // well.
    attore.looks_changed.connect(this, &EffettiAttore::follow_news);
    follow_news();
}

void EffettiAttore::update(double) {
    follow_model();
    if (!attore.modello_3d) return;
    follow_steps();
    follow_mount();
}

void EffettiAttore::follow_model() {
    Node3D *model = attore.modello_3d, *before = _model;
    if (model == before) return;
    _model = model;
    _had_model |= model != nullptr;
    // The measured height belonged to the model before.
    _height = -1;
    if (model) place_all();
}

void EffettiAttore::follow_steps() {
    constexpr float STANDS = 0.0005f;
    const std::optional<Vec3> before = std::exchange(_place, attore.position);
    // On the first frame there is no place before, so he stands. The limit is half a millimetre a
    // frame, whatever the frame's length.
    const bool walks = before && way_between(*before, *_place) > STANDS;
    if (std::exchange(_walks, walks) != walks) walking_changed();
    if (walks) raise_dust();
}

// Only on dry land, and near the player: a crowd would hide itself.
void EffettiAttore::raise_dust() {
    constexpr float PASSO_POLVERE = 2.5f, PASSO_POLVERE_CAVALLO = 5;  // metres
    constexpr float SEEN = 10, SEEN_OF_PLAYERS = 20;
    const Player* player = own_character();
    const bool near = player &&
                      glm::distance(attore.position, player->position) <= (attore.is_player() ? SEEN_OF_PLAYERS : SEEN);
    // own_character is null outside a WorldManager, so past this line the ancestor that is asked
    // about water is there.
    if (_pietra || !near) return;
    if (!_dust_place) _dust_place = attore.position;
    const bool rides = attore.worn.mount > 0;
    if (way_between(*_dust_place, attore.position) <= (rides ? PASSO_POLVERE_CAVALLO : PASSO_POLVERE)) return;
    // Set before the water is looked at, so that a way through water counts too and the next dust
    // on land needs a full 2.5 metres, or 5 when riding.
    _dust_place = attore.position;
    if (!attore.ancestor<WorldManager>()->is_water(attore.position))
        aggancia(rides ? effects::DUST_OF_RIDERS : effects::DUST);
}

void EffettiAttore::follow_mount() {
    constexpr const char* EVENTS = "EventiCavalcatura";
    Node3D *mount = attore._mount_node, *before = _mount;
    // Getting off must be noticed even if the mount's node is already gone: _mount then reads as
    // null, just like the new value, and _rode alone tells the difference.
    const bool rode = std::exchange(_rode, mount != nullptr);
    if (mount == before && _rode == rode) return;
    _mount = mount;
    show("cav", {});
    if (!mount) {
        if (auto* events = attore.child<MotionEventi>(EVENTS)) events->free();
        return;
    }
    const int vnum = attore.worn.mount;
    show("cav", lasting_effects::of_race(vnum, false), mount);
    const std::filesystem::path model = PCModels::modello_cavalcatura(vnum);
    MotionEventi::di(attore, EVENTS).imposta_mob(*mount, model.stem());
}

// ---- What lasts ----

// What he shows already goes on as it is; what has played to its end doesn't begin again.
void EffettiAttore::show(const std::string& what, const std::vector<EffectOnActor>& wanted, Node3D* root) {
    std::vector<Lasting>& shown = _persistenti[what];
    // With A and B shown and B and C wanted, B moves over untouched, C is placed and A is left
    // behind to fade out.
    std::vector<Lasting> before = std::exchange(shown, {});
    for (const EffectOnActor& effect : wanted) {
        const auto same = std::ranges::find_if(before, [&](const Lasting& lasting) {
            const bool same_root = root ? lasting.root && *lasting.root == root : !lasting.root;
            return same_root && lasting.effect.file == effect.file && lasting.effect.bone == effect.bone;
        });
        if (same == before.end()) {
            place(shown.emplace_back(effect, root ? std::optional<Ref<Node3D>>(root) : std::nullopt));
        } else {
            shown.push_back(std::move(*same));
            // One that has been matched can't be matched again: if the same effect is wanted twice
            // and was there once, the second is placed anew.
            before.erase(same);
        }
    }
    for (const Lasting& gone : before)
        if (gone.node) gone.node->fade_out();
}

void EffettiAttore::place(Lasting& lasting) {
    if (lasting.node) lasting.node->end();
    const std::string bone = lasting_effects::weapon_bone(attore.race(), lasting.effect.bone);
    // An empty bone that was asked for means the model itself. One that became empty in
    // weapon_bone means that there is nowhere to hang it, so nothing is placed.
    const bool has_bone = !bone.empty() || lasting.effect.bone.empty();
    Node3D* root = lasting.root ? static_cast<Node3D*>(*lasting.root) : nullptr;
    // A root that was given but now reads as null has gone. The effect must not move to his own
    // model instead.
    if (has_bone && (root || !lasting.root)) lasting.node = aggancia(lasting.effect.file, bone, {}, root);
    if (lasting.node) lasting.node->fade_in();
}

void EffettiAttore::place_all() {
    for (auto& [_, shown] : _persistenti)
        for (Lasting& lasting : shown) place(lasting);
}
