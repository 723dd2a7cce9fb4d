/*
 * Starts each guild or shop step whose option was given, and hands incoming packets to the table
 * of news handlers. Rows register themselves through static tables such as TALK.
 */
#include "src/LiveTest/Scenarios/guilds_and_shops.h"

#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Packets/chat_fields.h"

void LiveTestGilda::entered() {
    log("GILDA prove attive: %s", given_live_test_options());
    gc.network_manager.packet_received.connect(this, [this](int, BytesView packet) {
        GuildTestNews::all().receive(*this, packet);
    });
    // The lambda copies the row's function and the option's value, because it still runs after
    // this loop has ended.
    for (const GuildTestSteps::Row& step : GuildTestSteps::known())
        if (const auto value = live_test_option(step.option))
            repeat(step.first, step.between, [this, run = step.run, value = *value] { return run(*this, value); });
}

bool LiveTestGilda::clock_runs() const { return gc.is_in_game; }

namespace {

void tell_of_chat(LiveTestGilda& test, const Chat& p) {
    if (p.type == Chat::INFORMATION) test.log("SERVER chat info: %s", p.said);
}

const GuildTestNews TALK = {{GC_CHAT, tell_of_chat}};

}  // namespace

template MadeScenario made<LiveTestGilda>(GameClient& gc);
