// Runs of the live test against the practice service, in seconds instead of minutes:
//
//     start("guest", {"--live-test-seconds=30", "--live-test-fermo"});
//     play_until("PASS tempo");
#pragma once

#include <chrono>
#include <thread>

#include "src/Client/game_client.h"
#include "src/Services/asset_registry.h"
#include "src/Services/locale.h"
#include "src/Services/tooltip_manager.h"
#include "src/World/Actors/modelli_client.h"
#include "tests/kit/practice_content.h"
#include "tests/kit/practice_test.h"
#include "tests/kit/test_window.h"

class LiveRunTest : public PracticeTest {
    PracticeContent _content;

protected:
    LiveRunTest() {
        open_test_window();  // the figures of the selection are drawn
        screen.size = {1280, 720};
        the_tree.add_services<Locale, AssetRegistry, TooltipManager>();
        ::service<AssetRegistry>()->client_model_of_mob = ModelliClient::percorso;
    }

    // The guest's first character, also before he enters the game.
    practice::Character& arvid() const { return *service->account("guest")->characters[0]; }

    void start(const std::string& account, const std::vector<std::string>& options) {
        platform.arguments = {"--no-whitelist", "--live-test", "--user=" + account, "--pass=" + account};
        platform.arguments.insert(platform.arguments.end(), options.begin(), options.end());
        gc = root.add<GameClient>();
    }
    // Up to such a line, for so many seconds of the game at most.
    void play_until(std::string_view line, double at_most = 60) {
        for (double played = 0; !logged(line); played += FRAME) {
            ASSERT_LT(played, at_most) << "no line \"" << line << "\" in\n" << told();
            frame(FRAME);
            std::this_thread::sleep_for(std::chrono::microseconds(200));  // the packets need real time
        }
    }
    std::string told() const {  // by the live test
        std::string lines;
        for (const std::string& line : log)
            if (line.starts_with("[LIVETEST ")) lines += line + "\n";
        return lines;
    }

    static constexpr double FRAME = 0.05;
    static constexpr u32 STRAY_DOG = 101, SWORD = 10;
    Ref<GameClient> gc;
};
