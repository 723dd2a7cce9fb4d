/*
 * Checks which window and cell numbers the client's requests hand to the network manager when an
 * item is used or taken off.
 */
#include "src/Client/game_requests.h"

#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "tests/kit/game_test.h"

namespace {

TEST(GameRequests, ItemsAreUsedWhereTheServerCountsThem) {
    log_to_console(false);
    GameClient gc;
    std::vector<std::pair<int, int>> used;  // window and cell
    gc.network_manager.item_used.connect(&gc, [&](int window, int cell) { used.emplace_back(window, cell); });
    gc.requests._on_item_used(7);
    gc.requests._on_belt_item_used(2);
    gc.requests._on_equipment_unequipped(4);
    // Worn cell 4 goes out as 360 + 4 in window 1, while the belt has window 13 for itself.
    EXPECT_EQ(used, (std::vector<std::pair<int, int>>{{1, 7}, {13, 2}, {1, 364}}));
}

}  // namespace
