// Which other players one sees, and how they look. Several clients play on one map, each tells every few seconds whom
// it sees, and does at a given moment what one wants to look at.
//
//     --live-test-visti=5                              how many seconds lie between two reports; without a number 3
//     --live-test-visti-passi="guarda:Ada@4;chat:ciao Ada@5;foto:ada@6;esci@60"
#include <algorithm>
#include <boost/algorithm/string/join.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/platform/platform.h"
#include "engine/scene/mesh_node.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/World/Actors/entity.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

// Tells at steady intervals whom this client has in its world, and does single things at set
// times. entered() reads both options, then starts a coroutine for each step and the report()
// loop; from there on they run side by side on the scenario's clock and share no field of this
// class. run() picks what to do by the word before the colon. report() counts the actors by type
// and has text_of() describe the players, with small helpers adding model and mount.
class LiveTestVisti : public Scenario {
public:
    explicit LiveTestVisti(GameClient& game_client) : Scenario(game_client) {}

private:
    void entered() override;
    // Asks the client's flag alone, not whether a player or a world exists; look_at() and report()
    // test for those themselves.
    bool clock_runs() const override { return gc.is_in_game; }

    // The action comes by value because the coroutine outlives the list of steps that entered()
    // loops over.
    Task run(std::string action, double time);
    void take_photo(const std::string& name) const;
    void look_at(const std::string& name) const;

    Task report(double every);
    std::string text_of(const Entity& player) const;
    bool is_safe(Vec3 place) const { return gc.map_manager.is_ban_pk(place.x, place.z); }  // nobody may fight there
};

void LiveTestVisti::entered() {
    constexpr double USUAL = 3, LEAST = 0.5;
    const std::string period = live_test_option("--live-test-visti").value_or("");
    // The floor keeps report() from flooding the log: 0.1 becomes 0.5, and so does a negative
    // number.
    const double every = std::max(period.empty() ? USUAL : Json(period).as(USUAL), LEAST);
    // The option may be given several times. "chat:a@5" in one and "foto:b@6" in another are
    // joined to "chat:a@5;foto:b@6;".
    const std::string beginning = "--live-test-visti-passi=";
    std::string steps;
    for (const std::string& argument : platform.arguments)
        if (argument.starts_with(beginning)) steps += argument.substr(beginning.size()) + ";";
    log("VISTI prova attiva ogni %.1f s, passi %s", every, steps);
    for (const auto& [action, time] : timed_steps(steps)) run(action, time);
    report(every);
}

// ---- Steps ----

Task LiveTestVisti::run(std::string action, double time) {
    co_await at(time);
    log("PASSO %s (t=%.0f)", action, clock());
    const size_t colon = std::min(action.find(':'), action.size());
    // "chat:ciao Ada" has its colon at 4 and gives "chat" and "ciao Ada". "esci" has none, so
    // colon is its length, 4, and rest is empty; the min keeps substr from starting behind the
    // end, which would throw. Later colons stay in rest.
    const std::string kind = action.substr(0, colon), rest = action.substr(std::min(colon + 1, action.size()));
    // A word that is none of these four leaves just its PASSO line.
    if (kind == "chat") gc.network_manager.send_chat(rest);
    if (kind == "foto") take_photo(rest);
    if (kind == "guarda") look_at(rest);
    if (kind == "esci") platform.quit();
}

void LiveTestVisti::take_photo(const std::string& name) const {
    // The account in the file name keeps the pictures of several clients apart.
    const std::string account = platform.argument("--user").value_or("");
    log("FOTO %s", take_picture(fill_text("visti_%s_%s.png", account, name)));
}

// The camera too: it looks past him at the other.
void LiveTestVisti::look_at(const std::string& name) const {
    Player* own = gc.player();
    if (!own) return;
    // If several actors bear the name, he turns to each in turn and the last one counts.
    for (const Entity* other : actors_named(name)) {
        const Vec3 way = other->position - own->position;
        own->face(*other);
        // The angle is that of the way back from the other to him, hence the minus signs: with the
        // other 5 along +x it is atan2(-5, 0), -90 degrees. Without a camera only he turns.
        if (auto* camera = gc.world_manager->child<Camera3DController>())
            camera->rotazione_y = glm::degrees(std::atan2(-way.x, -way.z));
    }
}

// ---- Whom one sees ----

Task LiveTestVisti::report(double every) {
    co_await next_frame();
    while (true) {
        std::map<int, int> kinds;
        std::vector<std::string> players;
        // Without a world the list is empty, and the line still comes, with PG=0.
        for (const Entity* actor : gc.world_manager ? gc.world_manager->entities() : std::vector<Entity*>()) {
            ++kinds[actor->char_type_server];
            // PG counts both types, so it can be higher than the number beside CT_PC in "attori".
            if (actor->char_type_server == RegoleNomi::CT_PC || actor->char_type_server == 7)
                players.push_back(text_of(*actor));
        }
        std::string own;
        if (const Player* avatar = gc.player()) {
            const auto [x, y] = place_to_tell(avatar->position);
            own = fill_text("io=(%d,%d) sicuro=%s", x, y, is_safe(avatar->position));
        }
        // Twelve actors of type 0 and two of type 6 give "0: 12, 6: 2", the map keeping the types
        // in rising order.
        std::string counted;
        for (const auto& [kind, count] : kinds)
            counted += fill_text(counted.empty() ? "%d: %d" : ", %d: %d", kind, count);
        log("VISTI t=%.0f mappa=%s %s duello=%s attori={%s} PG=%d: %s",
            clock(),
            gc.map_manager.current_map,
            own,
            gc._duel_mode,
            counted,
            players.size(),
            players.empty() ? "nessuno" : boost::join(players, " | "));
        // No actor's pointer is kept over this wait, in which actors may vanish: players holds
        // finished text, and all is gathered anew each round.
        co_await pause(every);
    }
}

namespace {

// Reads the node's own flag and not its parents', so a model can be "visibile" while its player is
// "NASCOSTO".
const char* seen(const Node3D& node, const char* yes, const char* no) { return node.visible ? yes : no; }

// Without a model it tells whether the "MeshInstance" child stands in for it. With one it counts
// just the nodes that hold a mesh, so "pc(0 mesh, visibile)" is a model with nothing to draw.
std::string model_of(const Entity& player) {
    const Node3D* model = player.modello_3d;
    if (!model) return player.child<MeshNode>("MeshInstance") ? "CAPSULA" : "nessuno";
    const auto has_mesh = [](const MeshNode* node) { return node->mesh != nullptr; };
    const auto meshes = std::ranges::count_if(model->descendants<MeshNode>(), has_mesh);
    return fill_text("pc(%d mesh, %s)", meshes, seen(*model, "visibile", "NASCOSTO"));
}

// Brings its own leading blank, so that text_of() can append it directly and nothing shows when
// there is no mount.
std::string mount_of(const Entity& player) {
    const Mount* mount = player._mount_node;
    if (!mount) return "";
    return fill_text(" cavalcatura=%d(%s)", player.worn.mount, seen(*mount, "visibile", "NASCOSTA"));
}

}  // namespace

std::string LiveTestVisti::text_of(const Entity& player) const {
    const auto [x, y] = place_to_tell(player.position);
    const std::string who = fill_text(
        "%s vid=%d razza=%d lv=%d corpo=%d arma=%d capelli=%d stola=%d%s",
        player.entity_name,
        player.entity_id,
        player.entity_vnum,
        player.level,
        player.worn.body,
        player.worn.weapon,
        player.worn.hair,
        player.worn.sash,
        mount_of(player)
    );
    // May hold no value, told as "-", which is not the same as a 0.
    const auto pk = player.stato_pc.pk;
    return who + fill_text(
                     " modello=%s nodo=%s dist=%.1f pos=(%d,%d) hp=%d/%d pk=%s anim=%s stato=%d sicuro=%s",
                     model_of(player),
                     seen(player, "visibile", "NASCOSTO"),
                     gc.player() ? glm::length(from_above(player.position - gc.player()->position)) : -1,
                     x,
                     y,
                     player.hp,
                     player.max_hp,
                     pk ? std::to_string(*pk) : "-",
                     player.current_clip(),
                     int(player.get_state()),
                     is_safe(player.position)
                 );
}

template MadeScenario made<LiveTestVisti>(GameClient& gc);
