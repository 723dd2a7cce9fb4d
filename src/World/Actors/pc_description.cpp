// What a player's character consists of, as tests and reports want to know it.
#include "engine/scene/mesh_node.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/stola_pc.h"

namespace PCModels {

namespace {

// Without a slash rfind gives npos, and adding 1 wraps that to 0, so the whole name is returned.
std::string file_name(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Gives the mesh's name with one picture per surface, such as "body[a.dds,-]", where "-" is a
// surface without one. The mesh must have its geometry; descrivi skips those that don't.
std::string description_of(const MeshNode& mesh) {
    std::string pictures;
    for (int surface = 0; surface < int(mesh.mesh->surfaces.size()); ++surface)
        pictures += (surface > 0 ? "," : "") + immagine(mesh.active_material(surface).get());
    return mesh.name + "[" + pictures + "]";
}

std::string description_of(const StolaPC& sash) {
    // Relies on the note that aggiungi_stola leaves on each sash it makes.
    const Stola& what = *sash.notes.get<Stola>();
    std::string scale;
    for (const float number : what.scala) scale += (scale.empty() ? "" : ", ") + fill_text("%s", number);
    const auto* player = sash.descendant<AnimationPlayer>();
    return fill_text(
        "%s:%s scala=[%s] osso=%s motion=%s",
        what.vnum,
        file_name(what.glb),
        scale,
        sash.scheletro ? sash.scheletro->bones->list[size_t(sash.osso)].name : "-",
        player && player->playing() ? player->current() : "-"
    );
}

}  // namespace

std::string immagine(const Material* materiale) {
    std::shared_ptr<MaterialTexture> picture;
    // Both casts give null for a null material, so that too ends as "-". A shader's picture is
    // looked for under "tex".
    if (const auto* standard = dynamic_cast<const StandardMaterial*>(materiale)) picture = standard->texture;
    else if (const auto* own = dynamic_cast<const ShaderMaterial*>(materiale)) picture = own->get("tex", picture);
    return picture ? file_name(picture->path) : "-";
}

Descrizione descrivi(const Node3D& modello) {
    const Node3D* body = &modello;
    // The body may lie below the node that was passed in. If that has no Corpo note itself, the
    // first node below that has one is taken; if there is none, the node itself is described and
    // the Corpo fields keep their defaults.
    for (const Node3D* node : modello.descendants<Node3D>())
        if (!body->notes.get<Corpo>() && node->notes.get<Corpo>()) body = node;
    Descrizione found;
    if (const Corpo* note = body->notes.get<Corpo>()) static_cast<Corpo&>(found) = *note;

    const Skeleton* skeleton = skeleton_of(*body);
    for (const MeshNode* mesh : body->descendants<MeshNode>()) {
        if (!mesh->visible || !mesh->mesh) continue;
        found.mesh.push_back(description_of(*mesh));
        // Meshes that move with a skeleton of their own, as a sash's may, have other bones and
        // must not be counted against the body's.
        const bool on_body = mesh->skin && (mesh->skeleton == skeleton || !mesh->skeleton);
        if (!on_body || !skeleton) continue;
        // Counts the named binds whose bone the body's skeleton lacks.
        for (const Skin::Bind& bind : mesh->skin->binds)
            found.bind_orfani += !bind.bone.empty() && skeleton->bone(bind.bone) < 0;
    }
    for (const BoneAttachment* weapon : body->descendants<BoneAttachment>())
        if (weapon->name.starts_with("AgganciArma")) found.armi.push_back(weapon->bone);
    if (const auto* sash = body->descendant<StolaPC>()) found.stola = description_of(*sash);
    return found;
}

}  // namespace PCModels
