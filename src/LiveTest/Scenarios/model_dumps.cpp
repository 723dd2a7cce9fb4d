/*
 * Describes the models of the actors in view as lines of text, for comparing what is shown with
 * what was meant to be loaded. One righe() handles players, gathering lines and a sum of orphans
 * in Characters; the other takes the actors handed to it and looks at the textures of monsters and
 * NPCs. Both only read the actors and close with a line of totals.
 */
#include "src/LiveTest/Scenarios/model_dumps.h"

#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "src/Client/game_client.h"
#include "src/World/Actors/modelli_client.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/sella_pc.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

// "a/b/wolf.glb" gives "wolf.glb". Without a slash rfind() returns npos, npos + 1 is 0, and the
// whole text comes back.
std::string file_name(const std::string& path) { return path.substr(path.rfind('/') + 1); }

namespace {

// ---- Players' characters ----

struct Characters {
    std::vector<std::string> lines = {};
    int orphans = 0;

    void add(const Actor& actor, const std::string& name);
};

// Begins with a space because it is appended to the character's line. Heights of -1 mean that
// there is no saddle, and motion "-" that nothing is playing.
std::string mount_of(const Actor& actor) {
    const Mount* mount = actor._mount_node;
    if (!mount) return " cavalcatura=-";
    const auto* player = mount->descendant<AnimationPlayer>();
    auto* saddle = actor.child<SellaPC>();
    const Vec2 heights = saddle ? saddle->quote() : Vec2(-1);
    return fill_text(
        " cavalcatura=%d:%s motion=%s bip01=%.2f sella=%.2f",
        actor.worn.mount,
        file_name(PCModels::modello_cavalcatura(actor.worn.mount)),
        player && player->playing() ? player->current() : "-",
        heights.x,
        heights.y
    );
}

void Characters::add(const Actor& actor, const std::string& name) {
    // A character without a model gets no line and so isn't in the total either.
    if (!actor.modello_3d) return;
    const PCModels::Descrizione model = PCModels::descrivi(*actor.modello_3d);
    orphans += model.bind_orfani;
    const std::string line = fill_text(
        "PG: %s razza %d forma %d capelli %d arma %d glb=%s ossa_arma=%s bind_orfani=%d stola=[%s] mesh=%s",
        name,
        actor.race(),
        model.forma,
        model.capelli,
        actor.worn.weapon,
        file_name(model.glb),
        Json(model.armi).to_text(),
        model.bind_orfani,
        model.stola,
        boost::join(model.mesh, ", ")
    );
    lines.push_back(line + mount_of(actor));
}

// ---- Monsters and merchants ----

// "body:wolf.png": a mesh by the first part of its name, and what is painted on it.
std::string picture_of(const MeshNode& mesh) {
    // "body_01" becomes "body". A name that begins with "_" is kept whole, as its first part would
    // be empty, and so is one without "_".
    const size_t end = mesh.name.find('_');
    const std::string part = end == 0 ? mesh.name : mesh.name.substr(0, end);
    return part + ":" + (mesh.mesh ? PCModels::immagine(mesh.active_material(0).get()) : "-");
}

}  // namespace

std::vector<std::string> LiveTestPG::righe(const GameClient& gc) {
    Characters seen;
    // The own player and the world may both be absent; then only the totals are returned.
    if (const Player* own = gc.player()) seen.add(*own, "(io) " + own->player_name);
    if (gc.world_manager)
        for (const Entity* actor : gc.world_manager->entities())
            if (actor->is_player()) seen.add(*actor, actor->entity_name);
    constexpr size_t MOST = 5;
    const std::vector<std::string>& errors = PCModels::ultimi_errori();
    const std::vector<std::string> first(errors.begin(), errors.begin() + std::min(errors.size(), MOST));
    constexpr auto LAST = "PG FINE: %d personaggi, bind orfani %d, errori PCModels %d: %s";
    // The text is made before it is appended, so the size counts the characters alone: with three
    // of them it says 3, and four lines are returned.
    seen.lines.push_back(fill_text(LAST, seen.lines.size(), seen.orphans, errors.size(), Json(first).to_text()));
    return seen.lines;
}

std::vector<std::string> LiveTestTextureMob::righe(const std::vector<Entity*>& actors) {
    std::vector<std::string> lines;
    int count = 0, from_client = 0, without = 0;
    for (const Entity* actor : actors) {
        if (actor->entity_type == EntityType::PLAYER || actor->entity_type == EntityType::ITEM) continue;
        ++count;
        const int vnum = actor->entity_vnum;
        if (!actor->modello_3d || actor->model_path().empty()) {
            ++without;
            lines.push_back(fill_text("texture mob: vnum %d senza modello", vnum));
            continue;
        }
        // True if the actor's model is the very file that ModelliClient names for this vnum.
        const bool is_from_client = ModelliClient::percorso(vnum) == actor->model_path();
        from_client += is_from_client;
        std::vector<std::string> pictures;
        for (const MeshNode* mesh : actor->modello_3d->descendants<MeshNode>()) pictures.push_back(picture_of(*mesh));
        lines.push_back(fill_text(
            "texture mob: vnum %d '%s' glb=%s da_client=%s mesh=[%s]",
            vnum,
            actor->entity_name,
            file_name(actor->model_path()),
            is_from_client ? "si" : "no",
            boost::join(pictures, ", ")
        ));
    }
    constexpr auto LAST = "texture mob FINE: %d attori, %d dal client, %d senza modello";
    // Actors without a model are part of the first number. With 12 actors, 9 from the client and 2
    // without, one has a model from another path.
    lines.push_back(fill_text(LAST, count, from_client, without));
    return lines;
}
