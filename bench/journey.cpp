// Plays the road into the game and from map to map, as fast as it goes, and tells how long each way took, the most that
// a frame cost while one plays, and how much memory there is:
//
//     build/play/journey build/play/content 50                 # warps; every fifth goes wrong in one way or another
//     GALLIUM_NOOP=1 build/play/journey build/play/content 10  # frames without drawing; this driver leaks memory
//
// The practice service runs in the same program, so its work counts too.
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/application.h"
#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "engine/platform/processor_time.h"
#include "practice/service/service.h"
#include "src/Client/Entry/character_flow.h"
#include "src/Client/Entry/login_flow.h"
#include "src/Client/game_client.h"
#include "src/Network/build_settings.h"
#include "src/Services/asset_registry.h"
#include "src/Services/audio_manager.h"
#include "src/Services/locale.h"
#include "src/Services/texture_streamer.h"
#include "src/Services/tooltip_manager.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/World/Actors/modelli_client.h"
#include "src/World/Effects/effect_manager.h"
#include "src/World/world_manager.h"

using namespace practice;

namespace {

// The second number in statm is the resident memory in pages: 25,600 pages of 4,096 bytes give
// 100. If the file can't be read, the result is 0.
int megabytes() {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return int(resident * sysconf(_SC_PAGESIZE) >> 20);
}

double processor_time() { return processor_seconds() * 1e3; }

// Two halves work side by side: travel() is a coroutine that starts when the node enters the tree
// and plays the whole way, while update() looks at every frame. They meet in _longest, which
// update() raises and tell() prints and clears.
class Journey : public Node, public EveryFrame {
public:
    Journey(GameClient& client, PracticeService& its_service, int warps)
        : Node("Journey"), gc(client), service(its_service), _warps(warps) {}

private:
    void entered() override { travel(); }

    void update(double) override {
        const double time = processor_time();
        // Counts a frame only if one was playing at its beginning and its end, so the frames in
        // which loading starts or stops are left out. It compares processor time, not the time
        // that passed.
        if (_played && playing()) _longest = std::max(_longest, time - _last);
        _last = time;
        _played = playing();
    }
    bool playing() const { return gc.is_in_game && gc.world_manager && !gc.loading_overlay->visible; }

    Task travel() {
        using enum PracticeService::Login;
        // The first slot is selected below, so there must be one.
        co_await until([this] { return gc.char_select_ui && !gc.char_select_ui->character_slots.empty(); });
        co_await seconds(2);
        _began = now();
        gc.characters._on_character_selected(0);
        // Held down before the game is entered, so that the character walks as soon as it can; the
        // wait for a changed position below depends on it.
        tree().input.hold("move_up", true);
        co_await until([this] { return gc.is_in_game; });
        const double entered_after = now() - _began;
        const Vec3 start = gc.world_manager->get_player_position();
        co_await until([=, this] { return gc.world_manager->get_player_position() != start; });
        const double walks_after = now() - _began;
        co_await until([this] { return playing(); });
        // All three times count from the selection of the character, so they include one another.
        constexpr auto TIMES = "in the game after %.2f s, walks after %.2f, sees it after %.2f\n";
        std::printf(TIMES, entered_after, walks_after, now() - _began);
        co_await seconds(5);
        tree().input.hold("move_up", false);
        tell("walked");

        constexpr const char* WAYS[] = {"refused", "silent", "lost", "cut later", "cut in the game"};
        for (int i = 1; i <= _warps; ++i) {
            const bool goes_wrong = i % 5 == 0;
            // Warp 5 is silent, 10 lost, 15 cut later, 20 cut in the game and 25 refused; then it
            // starts over. Fifty warps thus go wrong twice in each way. The -1 never reaches WAYS,
            // since goes_wrong is asked first.
            const int way = goes_wrong ? i / 5 % 5 : -1;
            _began = now();
            // What shall go wrong with the login has to be set before the warp is asked for.
            if (way == 0) service.refuse_next_login = "FULL";
            if (way == 1) service.next_login = is_ignored;
            if (way == 2) service.next_login = ends_the_line;
            auto& arvid = service.player("Arvid");
            // Here the line is cut instead of a warp. Otherwise the way leads to whichever of the
            // two maps the player isn't on.
            if (way == 4) arvid.line.hang_up();
            else arvid.warp(arvid.map.kind.name == "map_a2" ? "map_b2" : "map_a2");
            // Without this wait the one for playing() below could be over at once, because the old
            // map is still being played, and the time would be close to 0.
            co_await until([this] { return !playing(); });
            if (way == 3) {
                // Cuts all lines only after the client has left the game phase, so it hits the
                // change of maps halfway.
                co_await until([this] { return gc._fase_prec != PHASE_GAME; });
                for (Line* line : service.descendants<Line>()) line->hang_up();
            }
            co_await until([this] { return playing(); });
            const double took = now() - _began;
            // These two seconds aren't part of the time taken, but their frames count for the
            // longest one.
            co_await seconds(2);
            tell(fill_text("%d %s %.2f s", i, goes_wrong ? WAYS[way] : "", took));
        }
        platform.quit(0);
    }

    void tell(const std::string& what) {
        std::printf(
            "%-28s longest frame %5.1f ms, %4d MB, %d nodes, %d particles\n",
            what.c_str(),
            std::exchange(_longest, 0.0),
            megabytes(),
            Node::count(),
            EffectParticles::particelle_vive
        );
        // Output into a file or pipe is buffered; this way each line is there even if a later warp
        // hangs.
        std::fflush(stdout);
    }

    GameClient& gc;
    PracticeService& service;
    const int _warps;
    bool _played = false;            // in the last frame
    // _last is renewed in every frame, also while loading, so the first frame played isn't charged
    // with the loading before it.
    double _last = 0, _longest = 0;  // milliseconds
    double _began = 0;
};

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return std::puts("journey CONTENT WARPS"), 1;
    // The 0 keeps a driver that is already set in the environment.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const std::string content = arguments[1];
    // The process number keeps journeys that run at the same time apart; the folder is removed at
    // the end.
    const std::string data = std::filesystem::temp_directory_path() / fill_text("journey_%d", int(getpid()));
    const int warps = std::atoi(arguments[2]);
    const auto start = [&](Tree& tree) {
        // Port 0 lets the system choose free ports. The service has to be added next, since its
        // real ports are written back before the client is made and logs in.
        build_settings.auth_port = build_settings.game_port = 0;
        auto& service = tree.root().add<PracticeService>(*read_world_file("practice/world.json"));
        build_settings.auth_port = service.auth_port();
        build_settings.game_port = service.maps().front()->door.port();
        tree.add_services<Locale, AssetRegistry, AudioManager, EffectManager, TextureStreamer, TooltipManager>();
        ::service<AssetRegistry>()->client_model_of_mob = ModelliClient::percorso;
        auto& gc = tree.root().add<GameClient>();
        tree.root().add<Journey>(gc, service, warps);
        // Comes last: the journey is already in the tree and waits for the characters that follow
        // this login.
        gc.login._on_login_requested("guest", "guest");
    };
    const int result = run_application(
        {.title = "Journey", .folder = "journey"},
        {"--no-whitelist", "--user-data=" + data, "--resources=" + content},
        start
    );
    std::filesystem::remove_all(data);
    return result;
}
