/*
 * Runs the practice service and its clients in the test's own tree and drives them by frames until
 * something has happened. The service starts on free ports, which are written back to the global
 * build settings for the clients that connect later. Logging in and bringing in a neighbour both
 * wait through until(), which gives the network real time between frames. A Client keeps each
 * packet it receives, so a test can search them afterwards.
 */
#include "tests/kit/practice_test.h"

#include <chrono>
#include <thread>

#include "practice/service/neighbours/neighbour.h"
#include "src/Network/build_settings.h"

using namespace practice;

Client::Client(const std::string& account, const std::string& password, int slot)
    : PlayingSession(account, password, slot) {
    // Copies the bytes, as the view needn't outlive the signal.
    packet_received.connect(this, [this](int, BytesView packet) { heard.emplace_back(packet.begin(), packet.end()); });
}

Bytes Client::last(u8 opcode) const {
    // From the newest back, so a repeated opcode gives its latest packet.
    for (auto packet = heard.rbegin(); packet != heard.rend(); ++packet)
        if (packet->front() == opcode) return *packet;
    return {};
}

bool Client::heard_text(u8 opcode, std::string_view text) const {
    // Without such a packet the text is empty, and only an empty search text is found in it.
    return as_text(last(opcode)).find(text) != std::string_view::npos;
}

bool Client::ever_heard(u8 opcode, std::string_view text) const {
    return std::ranges::any_of(heard, [=](const Bytes& packet) {
        return packet.front() == opcode && as_text(packet).find(text) != std::string_view::npos;
    });
}

PracticeTest::PracticeTest() {
    platform.arguments = {"--no-whitelist"};
    // Before the service starts, so that it sees the test's time from the beginning.
    stop_clock();
    service = start_service();
}

PracticeTest::~PracticeTest() {
    if (service) service->free();  // it saves its state, for which there must still be a folder
    // The settings are global; the next test shall not find this one's ports.
    build_settings = {};
}

// Doesn't set the member "service": whoever starts another one has to assign it, since log_in()
// and bring_in() use the member.
PracticeService& PracticeTest::start_service() {
    build_settings = {};
    build_settings.auth_port = build_settings.game_port = 0;  // any free ones: other tests run beside this one
    auto& started = root.add<PracticeService>(*read_world_file("practice/world.json"));
    // The real port numbers replace the zeros; the game's is that of the first map's door.
    build_settings.auth_port = started.auth_port();
    build_settings.game_port = started.maps().front()->door.port();
    return started;
}

Client& PracticeTest::log_in(const std::string& account, int slot) {
    Client& client = root.add<Client>(account, service->account(account)->kind->password, slot);
    client.connect_to_server();
    // Without a slot the login ends at the list of characters, so an account that has none would
    // wait until the time runs out.
    until([&] { return slot == Client::NO_SLOT ? !client.characters.empty() : client.in_game(); });
    return client;
}

Neighbour& PracticeTest::bring_in(const std::string& name) {
    Neighbour& neighbour = root.add<Neighbour>(service->world, name);
    neighbour.connect_to_server();
    until([&] { return neighbour.in_game(); });
    return neighbour;
}

// The frames are the test's, but the way through the system takes real time.
void PracticeTest::until(const std::function<bool()>& reached) {
    using namespace std::chrono_literals;
    // The steady clock, because the platform's stands still between frames.
    const auto latest = std::chrono::steady_clock::now() + 120s;  // the machine may be busy
    while (!reached()) {
        // Ends only this function: the test is marked as failed, but log_in() and bring_in() still
        // return their node.
        ASSERT_LT(std::chrono::steady_clock::now(), latest) << testing::PrintToString(mistakes());
        frame(0.05);
        std::this_thread::sleep_for(100us);
    }
}

// Lines that other threads wrote appear here only once a frame or logged() has taken them into the
// log.
std::vector<std::string> PracticeTest::mistakes() const {
    std::vector<std::string> found;
    for (const std::string& line : log)
        if (line.starts_with("[practice] ") || line.starts_with("ERROR")) found.push_back(line);
    return found;
}
