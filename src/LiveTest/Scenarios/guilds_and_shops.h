// Two accounts and their guild, the shops of players who are away, and the guilds' marks. Which options there are
// stands at the top of the file of each subject.
//
// What it does and what it tells of the server's packets comes from tables in these files. One more thing to do is a
// function, which tells whether it is done, and its row:
//
//     bool click_shop(LiveTestGilda& test, const std::string& text) { ... }
//     const GuildTestSteps SHOPS = {{"--live-test-mercatino=", 8, 5, click_shop}, ...};  // at 8, then every 5 seconds
//
//     struct ShopNews : Packet<4> { ... };
//     void tell_of_shop(LiveTestGilda& test, const ShopNews& p) { test.log("MERCATINO server ..."); }
//     const GuildTestNews SHOP_NEWS = {{GC_OFFLINE_SHOP, tell_of_shop}, ...};
#pragma once

#include "engine/net/heard_packets.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/opcodes.h"

class LiveTestGilda : public Scenario {
public:
    explicit LiveTestGilda(GameClient& game_client) : Scenario(game_client) {}
    using Scenario::actors_named, Scenario::gc, Scenario::log;

private:
    void entered() override;
    bool clock_runs() const override;
};

using GuildTestNews = HeardPackets<LiveTestGilda>;

class GuildTestSteps {
public:
    struct Row {
        std::string_view option;
        double first, between;  // seconds
        bool (*run)(LiveTestGilda& test, const std::string& value);
    };
    GuildTestSteps(std::initializer_list<Row> rows) { known().insert(known().end(), rows); }
    static std::vector<Row>& known() {  // in a function, because the files' tables come in any order
        static std::vector<Row> steps;
        return steps;
    }
};
