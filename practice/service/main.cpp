// practice-service [--state=FILE] [--world=FILE] [--build-settings=FILE] [--address=IPV4] [--resources=CONTENT]
//                  [--for-all=FOLDER]
//
// With the world's content, its monsters know where walls are. practice/service/one_for_all.h tells how several people
// on one machine share a service.
#include <csignal>
#include <filesystem>

#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "practice/service/neighbours/neighbour.h"
#include "practice/service/one_for_all.h"
#include "src/Network/build_settings.h"

using namespace practice;

namespace {

// The handler does nothing but set this. The loop in main() looks at it between frames, so the
// service ends in order.
volatile std::sig_atomic_t ended = 0;

// The state is a file of the user data; --state=FILE takes the folder of that file for it.
std::string open_state() {
    // An empty path counts as none. With --state=/a/b.json the folder becomes /a and the name
    // b.json.
    const std::filesystem::path file = platform.argument("--state").value_or("");
    if (file.empty()) {
        user_data.open("quenmar-practice");
        return "practice.json";
    }
    user_data.folder = std::filesystem::absolute(file).parent_path();
    return file.filename();
}

}  // namespace

int main(int count, char** arguments) {
    platform.arguments = {arguments + 1, arguments + count};
    for (const int signal : {SIGTERM, SIGINT}) std::signal(signal, [](int) { ended = 1; });
    if (const auto settings = platform.argument("--build-settings"); settings && !load_build_settings(*settings))
        return 1;
    std::optional<OneForAll> for_all;
    if (const auto folder = platform.argument("--for-all")) {
        // A result is already the exit code, and no service starts here. Otherwise the ports
        // become 0, which lets the system pick free ones; the real numbers are filled in below.
        if (const auto result = for_all.emplace(*folder).begin()) return *result;
        build_settings.auth_port = build_settings.game_port = 0;
    }
    resources.open();
    auto world = read_world_file(platform.argument("--world").value_or("practice/world.json"));
    if (!world) return 1;

    // The tree owns the service. Declared after for_all, it is destroyed before it.
    Tree tree;
    ServiceOptions options;
    options.state = open_state();
    options.address = platform.argument("--address").value_or(options.address);
    auto& service = tree.root().add(std::make_unique<PracticeService>(std::move(*world), options));
    if (!service.listens()) return 1;
    if (for_all) for_all->listens(service);

    // Set before the neighbours connect, since the numbers asked for may have been 0.
    build_settings.auth_port = service.auth_port();
    build_settings.game_port = service.maps().front()->door.port();
    for (const auto& [name, account] : service.world.accounts)
        if (account.neighbour) tree.root().add<Neighbour>(service.world, name).connect_to_server();

    constexpr double FRAME = 0.02;
    for (i64 last = platform.microseconds(); !ended && !(for_all && for_all->is_over(service));) {
        platform.sleep(FRAME);
        // A frame gets the time that really passed, not FRAME: from 1000000 to 1021000
        // microseconds makes 0.021 seconds. The exchange yields the old time and keeps the new one
        // for the next round.
        const i64 time = platform.microseconds();
        tree.frame(double(time - std::exchange(last, time)) / 1e6);
    }
    log_line("[practice] ends");
}
