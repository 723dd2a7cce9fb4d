/*
 * Starts the game: main hands the title, the folder and the arguments to run_application, together
 * with start, which fills the tree. There the build settings are read first, then the services are
 * added, and the client comes last, so that it finds all of them in place.
 */
#include "engine/application.h"
#include "engine/platform/platform.h"
#include "engine/ui/hover_text.h"
#include "src/Client/game_client.h"
#include "src/Network/build_settings.h"
#include "src/Network/opcodes.h"
#include "src/Reports/crash_reporter.h"
#include "src/Reports/health_check.h"
#include "src/Reports/sessione_guardia.h"
#include "src/Services/asset_registry.h"
#include "src/Services/audio_manager.h"
#include "src/Services/cursor_manager.h"
#include "src/Services/locale.h"
#include "src/Services/logger.h"
#include "src/Services/texture_streamer.h"
#include "src/Services/tooltip_manager.h"
#include "src/Updates/pacchetti.h"
#include "src/World/Actors/modelli_client.h"
#include "src/World/Actors/motion_constants.h"
#include "src/World/Effects/effect_manager.h"
#include "src/World/Effects/flying_object_manager.h"

namespace {

void start(Tree& tree) {
    // Without this argument the start goes on; only a file that was named and can't be loaded ends
    // the program, with code 1, before any service exists.
    const auto file = platform.argument("--build-settings");
    // Going on without them would send the player's password to another server.
    if (file && !load_build_settings(*file)) return platform.quit(1);
    tree.add_services<
        Pacchetti,  // the first, because the others read what it brings
        SessioneGuardia,
        CrashReporter,
        Logger,
        Locale,
        AssetRegistry,
        AudioManager,
        EffectManager,
        TextureStreamer,
        TooltipManager,
        HoverText,
        CursorManager,
        MotionConstants,
        Opcodes,
        FlyingObjectManager>();
    // Must follow add_services, which makes the registry that is asked for here.
    service<AssetRegistry>()->client_model_of_mob = ModelliClient::percorso;
    HealthCheck::log_report(HealthCheck::run());
    tree.root().add<GameClient>();
}

}  // namespace

int main(int count, char** arguments) {
    return run_application(
        {.title = "Quenmar World", .folder = "quenmar-world"},
        {arguments + 1, arguments + count},
        start
    );
}
