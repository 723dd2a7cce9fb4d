// Goes from map to map and tells of each what was loaded, how it looks and what it costs. Then it ends the game, with 1
// if it didn't get everywhere.
//
//     --live-test --live-test-mappe="village:512 533|moor:2560 598"    places in metres
//     --live-test --live-test-mappe=maps.txt --live-test-mappe-giro-camera
//
// Such a file has a stop in each line, as in "moor 2560 598 misty", and comments after "#". The last option takes four
// more pictures of each, all around. They lie in the folder "mappe".
#include <fstream>

#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "engine/scene/environment.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/Reports/machine_state.h"
#include "src/Services/audio_manager.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

// The place is kept as text, "2560 598", and goes into the /warp command as it is. The name also
// begins the pictures' file names, so stops should have different ones.
struct MapTourStop {
    std::string name, place, note = "";
};

// "moor 2560 598 misty" gives the name "moor", the place "2560 598" and the note "misty". Lines
// with fewer than three words are passed over, and so are those whose first word starts with "#".
std::vector<MapTourStop> stops_in(std::istream& file) {
    std::vector<MapTourStop> stops;
    for (std::string line; std::getline(file, line);) {
        const std::vector<std::string> words = pieces(line, ' ');
        if (words.size() < 3 || words[0].starts_with('#')) continue;
        stops.push_back({words[0], words[1] + " " + words[2], words.size() > 3 ? words[3] : ""});
    }
    return stops;
}

// The option is first tried as the path of a file, and only if that can't be opened is it read as
// a list. "village:512 533|moor:2560 598" gives two stops; an entry without exactly one name and
// one place is dropped.
std::vector<MapTourStop> stops_of(const std::string& option) {
    if (std::ifstream file(option); file) return stops_in(file);
    std::vector<MapTourStop> stops;
    for (const std::string& stop : pieces(option, '|'))
        if (const auto parts = pieces(stop, ':'); parts.size() == 2) stops.push_back({parts[0], parts[1]});
    return stops;
}

// Gives for instance "bg2 GradientSky fog=..." where the sky is shown, "bg1" where it isn't, and
// "-" if the world has no such environment.
std::string sky_of(const WorldManager& world) {
    const auto* air = world.child<Environment>("WorldEnvironment");
    if (!air) return "-";
    const bool gradient = std::holds_alternative<GradientSky>(air->sky);
    const bool painted = std::holds_alternative<std::shared_ptr<ShaderMaterial>>(air->sky);
    const char* material = gradient ? "GradientSky" : painted ? "ShaderMaterial" : "nessuno";
    return fill_text("bg%d %s fog=%s", air->shows_sky ? 2 : 1, material, air->fog.on);
}

// Stands where a model is still missing.
bool is_capsule(const Actor& actor) {
    const auto* capsule = actor.child<MeshNode>("MeshInstance");
    return capsule && capsule->visible;
}

}  // namespace

// tour() takes the stops one by one: get_there() travels and measures, look_around() takes the
// pictures and writes the result. Beside it, each_frame() collects figures while _measuring is
// set, and hung_up() breaks off the tour when the connection is lost. The members at the end carry
// the state between them and always belong to the stop at _stop.
class LiveTestMappe : public Scenario {
public:
    explicit LiveTestMappe(GameClient& game_client) : Scenario(game_client, "MAPPE") {}

private:
    static constexpr double SETTLED = 4, LONGEST_WAY = 60, MEASURED = 6, A_PICTURE = 1.5;

    void entered() override {
        _stops = stops_of(live_test_option("--live-test-mappe=").value_or(""));
        user_data.make_folder("mappe");
        gc.network_manager.disconnected.connect(this, &LiveTestMappe::hung_up);
        tour();
    }
    bool clock_runs() const override { return true; }  // on the way to the next map, too

    void each_frame(double) override {
        // Leaves out the first second after the arrival, so of the 6 seconds measured about 5
        // count.
        if (!_measuring || clock() < _arrived_at + 1) return;
        _rates.push_back(platform.frames_per_second);
        _draw_calls = std::max(_draw_calls, scene_figures.draw_calls + scene_figures.for_interface);
    }

    Task tour() {
        co_await until([this] { return in_world() && clock() >= SETTLED; });
        take_over();
        // Set only while stops are being visited, so that hung_up() ignores a connection that
        // closes before the tour or after its end.
        _touring = true;
        log("giro di %d mappe", _stops.size());
        for (; _stop < _stops.size(); ++_stop) {
            co_await get_there();
            // One stop that isn't reached ends the whole tour, and _arrived stays false for the
            // lines below.
            if (!_arrived) break;
            co_await look_around();
        }
        _touring = false;
        log(_arrived ? "GIRO FINITO" : "GIRO INTERROTTO");
        co_await pause(1);
        // _arrived starts as true, so an empty list has to be ruled out separately or it would
        // count as a success.
        end_game(_arrived && !_stops.empty());
    }

    // A client may be sent on once more right after it has arrived. Then all begins anew, except for the time.
    Task get_there() {
        const auto& [name, place, note] = _stops[_stop];
        // Taken before the command is sent: arrived_from() needs the mark of the world being left
        // to recognise the new one.
        WorldMark earlier = world_mark();
        log("INIZIO %s %s /warp %s", name, note, place);
        gc.world_manager->click_moving = false;
        gc.network_manager.send_chat("/warp " + place);
        // Not set anew when the client is sent on, so the 60 seconds cover all arrivals together.
        // Set off at 10, arrived at 14, sent on at 16 and arrived again at 21: one bounce and a
        // way of 11 seconds.
        const double set_off = clock();
        for (_bounces = 0;; ++_bounces) {
            co_await until([&] { return arrived_from(earlier) || clock() - set_off > LONGEST_WAY; });
            // The wait also ends when the time is up, so the arrival itself is tested once more.
            _arrived = arrived_from(earlier);
            if (!_arrived) {
                const std::string& map = gc.map_manager.current_map;
                log("FINE %s esito=TIMEOUT warp mai completato in 60 s mondo=%s", name, map);
                co_return;
            }
            // From here on this map is the one to compare with, both for noticing that the client
            // leaves it and for the next arrival.
            earlier = world_mark();
            _arrived_at = clock();
            // Figures from a map that was only passed through must not mix with those of the final
            // one.
            _rates.clear();
            _draw_calls = 0;
            _measuring = true;
            const auto left = [&] { return world_mark() != earlier || gc.network_manager._is_warping; };
            // Measures for 6 seconds, or less if the client is sent on meanwhile; then the loop
            // counts a bounce and waits for the next arrival.
            co_await within(MEASURED, left);
            _measuring = false;
            if (left()) continue;
            _way = _arrived_at - set_off;
            co_return;
        }
    }

    // ---- Pictures ----

    void photograph(const std::string& what) const { take_picture("mappe/" + _stops[_stop].name + what + ".png"); }

    Task look_around() {
        photograph("");
        // Gathered before the camera is moved and the further pictures take their time, though it
        // is logged only at the end.
        const std::string survey = found();
        const Ref<Camera3DController> camera = gc.world_manager->child<Camera3DController>();
        co_await look_at_sky(camera);
        if (camera && live_test_option("--live-test-mappe-giro-camera")) co_await turn(camera);
        log("FINE %s esito=ARRIVATO rimandi=%d %s", _stops[_stop].name, _bounces, survey);
    }

    // Turns the camera nearly level and far back for one picture, then restores both values. The
    // camera may be gone after the pause, hence the second test; without a camera the picture is
    // taken from the present view.
    Task look_at_sky(Ref<Camera3DController> camera) {
        constexpr float NEARLY_LEVEL = -4, FAR = 25;
        float pitch = 0, distance = 0;
        if (camera) {
            pitch = std::exchange(camera->rotazione_x, NEARLY_LEVEL);
            distance = std::exchange(camera->distanza_zoom, FAR);
        }
        co_await pause(A_PICTURE);
        photograph("_cielo");
        if (camera) camera->rotazione_x = pitch, camera->distanza_zoom = distance;
    }

    Task turn(Ref<Camera3DController> camera) {
        constexpr int SIDES = 4;
        const float yaw = camera->rotazione_y;
        // Yaw plus 0, 90, 180 and 270 degrees, saved as "_g0" to "_g3". The loop stops if the
        // camera vanishes during a pause.
        for (int side = 0; side < SIDES && camera; ++side) {
            camera->rotazione_y = yaw + 90.0f * float(side);
            co_await pause(A_PICTURE);
            photograph(fill_text("_g%d", side));
        }
        if (camera) camera->rotazione_y = yaw;
    }

    // ---- What is there ----

    std::string found() const { return land() + " " + inhabitants() + " " + costs(); }

    std::string land() const {
        const WorldManager& world = *gc.world_manager;
        const MapManager& maps = gc.map_manager;
        const TerrainData* ground = maps.current_map_data.get();
        const auto* audio = service<AudioManager>();
        std::vector<std::string> water;
        for (const Node* part : world.children())
            if (part->name.starts_with("Acqua")) water.push_back(part->name);
        // Without terrain data the folder is told as "-". Otherwise only its last part is:
        // "a/b/moor" becomes "moor", and a name without a slash stays whole, because npos + 1 is
        // 0.
        const std::string folder = ground ? ground->terrain_folder : "";
        return fill_text(
            "mappa=%s client=%s formato=%d cartella=%s terreno=%s acqua=%s erba=%s meteo=%s cielo=[%s] musica=%s",
            maps.current_map,
            maps.nome_client,
            ground ? ground->formato : 1,
            folder.empty() ? "-" : folder.substr(folder.rfind('/') + 1),
            world.child("Terreno") ? "Terreno" : "nessuno",
            Json(water).to_text(),
            world.child("ErbaKalvo") != nullptr,
            world.child("MeteoKalvo") != nullptr,
            sky_of(world),
            audio ? audio->musica_campo : "-"
        );
    }

    std::string inhabitants() const {
        constexpr size_t TOLD = 8;
        std::map<EntityType, int> of;
        int capsules = 0;
        std::vector<std::string> names;
        for (const Entity* actor : gc.world_manager->entities()) {
            ++of[actor->entity_type];
            if (!is_capsule(*actor)) continue;
            // All capsules are counted, but only the first eight are named: ten of them give
            // capsule=10 and eight names. The own character's is told apart, as pg_capsula.
            if (++capsules <= int(TOLD)) names.push_back(fill_text("%d/%s", actor->entity_vnum, actor->entity_name));
        }
        // Without a loader the number of models is -1, which tells this case from a loader whose
        // cache is empty.
        const auto* objects = gc.world_manager->child<BuildingLoader>();
        size_t things = 0;
        if (objects)
            for (const auto& [area, node] : objects->_aree)
                if (node) things += node->children().size();
        const Player& own = *gc.player();
        return fill_text(
            "pg=(%.1f, %.2f, %.1f) pg_capsula=%s pc=%d mob=%d npc=%d item=%d capsule=%d %s oggetti=%d modelli=%d",
            own.position.x,
            own.position.y,
            own.position.z,
            is_capsule(own),
            of[EntityType::PLAYER],
            of[EntityType::MONSTER],
            of[EntityType::NPC],
            of[EntityType::ITEM],
            capsules,
            Json(names).to_text(),
            things,
            objects ? int(objects->_model_cache.size()) : -1
        );
    }

    // Rates of 60, 30 and 60 give a minimum of 30 and a mean of 50. If no frame was measured both
    // are 0; the divisor of at least 1 keeps the mean from becoming 0/0.
    std::string costs() const {
        const Json memory = MachineState::memoria();
        double sum = 0;
        for (const double rate : _rates) sum += rate;
        return fill_text(
            "tempo=%.1fs fps_min=%.0f fps_medio=%.0f draw_max=%d statica=%sMB video=%sMB texture=%sMB nodi=%s",
            _way,
            _rates.empty() ? 0 : *std::ranges::min_element(_rates),
            sum / double(std::max<size_t>(1, _rates.size())),
            _draw_calls,
            memory.get("statica_mb", "?"),
            memory.get("video_mb", "?"),
            memory.get("texture_mb", "?"),
            memory.get("nodi", "?")
        );
    }

    // _touring is cleared first, so a second signal does nothing. free() ends the waiting tour()
    // with this node; otherwise it would go on to the next stop or end the game a second time.
    void hung_up(const std::string& reason) {
        if (!_touring) return;
        _touring = false;
        if (_stop < _stops.size()) log("FINE %s esito=DISCONNESSO %s", _stops[_stop].name, reason);
        log("GIRO INTERROTTO");
        end_game(false);
        free();
    }

    std::vector<MapTourStop> _stops;
    size_t _stop = 0;  // the present one
    bool _touring = false;

    bool _arrived = true;  // everywhere until now
    double _arrived_at = 0, _way = 0;
    int _bounces = 0;

    bool _measuring = false;
    std::vector<double> _rates;  // frames per second
    int _draw_calls = 0;         // the most in a frame
};

template MadeScenario made<LiveTestMappe>(GameClient& gc);
