#include "src/World/Effects/effetti_attore.h"

#include <boost/algorithm/string/replace.hpp>
#include <glm/trigonometric.hpp>

#include "engine/scene/skeleton.h"
#include "src/World/Actors/actor.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Objects/object_frame.h"

namespace {

// Skeletons of some models have a second bone of a name, and lack the first.
std::string nome_osso(const Skeleton& skeleton, const std::string& bone) {
    const bool only_second = skeleton.bone(bone) < 0 && skeleton.bone(bone + "_2") >= 0;
    return only_second ? bone + "_2" : bone;
}

// Made for this one effect, and gone with it.
BoneAttachment& holder_on(Skeleton& skeleton, const std::string& bone) {
    auto& holder = skeleton.add(bone_attachment{.name = "Eff_" + boost::replace_all_copy(bone, " ", "_"), .bone = bone}
    );
    holder.notes.set(SoloEffetto{});
    return holder;
}

}  // namespace

EffettiAttore& EffettiAttore::di(Actor& actor) {
    EffettiAttore* known = actor.child<EffettiAttore>();
    return known ? *known : actor.add<EffettiAttore>(actor);
}

EffettoKalvo* EffettiAttore::aggancia(const std::string& path, const std::string& bone, Vec3 offset, Node3D* root) {
    Node3D* model = root ? root : static_cast<Node3D*>(attore.modello_3d);
    if (path.empty() || !model) return nullptr;
    auto effect = EffettoKalvo::crea(path);
    if (!effect) return nullptr;
    effect->position = to_scene(offset);
    Skeleton* skeleton = bone.empty() ? nullptr : model->descendant<Skeleton>();
    const std::string known_bone = skeleton ? nome_osso(*skeleton, bone) : "";
    if (!skeleton || skeleton->bone(known_bone) < 0) return &model->add(std::move(effect));
    effect->rotation = turn_x(PCModels::ROTAZIONE_ARMA_X);
    return &holder_on(*skeleton, known_bone).add(std::move(effect));
}

EffettoKalvo* EffettiAttore::nel_mondo(Node& world, const std::string& path, Vec3 position, float yaw_degrees) {
    auto effect = EffettoKalvo::crea(path);
    if (!effect) return nullptr;
    effect->position = position;
    effect->rotation = turn_y(glm::radians(yaw_degrees));
    effect->scale = Vec3(EffettoKalvo::SCALE);
    return &world.add(std::move(effect));
}
