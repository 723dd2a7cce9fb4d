/*
 * Reports effects as they are made, through the one static observer of EffettoKalvo, which is set
 * on entering the tree and cleared on leaving, so one watch at a time can listen. At the end of
 * the frame tell() climbs from the effect to the nearest entity or player, to name its wearer and
 * bone. It then hands the path to photograph(), which takes one delayed picture for each effect
 * name, up to a limit. An effect that is gone by then is told with "-/-" and not photographed.
 */
#include "src/LiveTest/Scenarios/effect_watch.h"

#include "engine/core/wait.h"
#include "engine/scene/skeleton.h"
#include "src/LiveTest/scenario.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

// Those of the land, such as torches, are too many. An effect is put into its place only after it was made.
void EffectWatch::entered() {
    EffettoKalvo::osservatore = [this](const std::string& path, EffettoKalvo& made) {
        if (path.find("/background/") != path.npos || path.find("/zone/") != path.npos) return;
        at_frame_end([this, path, effect = Ref(made)] { tell(path, effect); });
    };
}

void EffectWatch::tell(const std::string& path, const EffettoKalvo* effect) {
    if (!effect || !effect->in_tree()) return tell_live_test(fill_text("EFFETTO %s su -/-", path));
    std::string bone;
    u32 vid = 0;
    for (const Node* node = effect->parent(); node; node = node->parent()) {
        const auto* joint = dynamic_cast<const BoneAttachment*>(node);
        // Only the first joint on the way up counts, which is the one nearest to the effect.
        if (joint && bone.empty()) bone = joint->bone;
        const auto* other = dynamic_cast<const Entity*>(node);
        const bool own = dynamic_cast<const Player*>(node);
        if (other) vid = other->entity_id;
        // For the player the number comes from the world manager and replaces one just taken from
        // entity_id.
        if (own) vid = node->ancestor<WorldManager>()->player_id;
        if (other || own) break;
    }
    tell_live_test(fill_text("EFFETTO %s su %d/%s", path, vid, bone));
    photograph(path);
}

void EffectWatch::photograph(const std::string& path) {
    constexpr size_t MOST = 24;
    constexpr double IN_FULL_SWING = 0.6;
    const std::string file = path.substr(path.find_last_of("/\\") + 1);
    const std::string effect = file.substr(0, file.rfind('.'));
    if (!takes_pictures || _foto_effetti.size() >= MOST || effect.find("dust") != effect.npos) return;
    // The name is noted before the picture is taken, so it uses up one of the 24 places even if
    // the picture then fails.
    if (!_foto_effetti.insert(effect).second) return;
    after(IN_FULL_SWING, [this, effect] {
        const std::string picture = fill_text("eff_%s.png", effect);
        // Asked again, since pictures may have been switched off during the delay.
        if (takes_pictures && !take_picture("autoshot_effetti/" + picture).empty())
            tell_live_test("foto effetto: " + picture);
    });
}
