// What becomes of an item that the player uses, takes to another place, or gives to somebody.
#include "src/Client/Play/item_requests.h"

#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/asset_registry.h"
#include "tests/kit/world_test.h"

namespace {

class ItemRequestsTest : public WorldTest {
protected:
    // The kinds of packets that would have gone to the server.
    std::string asked() {
        // Taking the log away leaves an empty one, so each call tells only what came since the
        // last. The searched text has 14 characters and the cut is made after 13, which keeps the
        // blank: one packet gives " 83", two give " 27 27".
        std::string kinds;
        for (const std::string& line : std::exchange(log, {}))
            if (const size_t at = line.find("scarto header "); at != line.npos) kinds += line.substr(at + 13);
        return kinds;
    }
    GameClient gc;
};

TEST_F(ItemRequestsTest, AreUsedWhereTheServerCountsThem) {
    std::vector<std::pair<int, int>> used;  // window and cell
    gc.network_manager.item_used.connect(&gc, [&](int window, int cell) { used.emplace_back(window, cell); });
    gc.items.use_wanted.emit({ItemPlace::bag, 7});
    gc.items.use_wanted.emit({ItemPlace::belt, 2});
    gc.items.use_wanted.emit({ItemPlace::worn, 4});
    // Bag and belt keep their cell and differ by window. Worn things are counted in the bag's
    // window after its cells: place 4 becomes 360 + 4 = 364.
    EXPECT_EQ(used, (std::vector<std::pair<int, int>>{{1, 7}, {13, 2}, {1, 364}}));
}

TEST_F(ItemRequestsTest, EveryPlaceHasItsPacket) {
    // Item 20 is the one that lies in the kept cell, and the table below expects that it can't go
    // into the storage.
    put("Assets/Data/item_commercio.json", R"({"20": [1, 0, 1, 0, 0, ""]})");
    put("Assets/Data/item_proto.json", R"({
        "19": {"type": "ITEM_WEAPON", "wear": "WEAR_WEAPON"},
        "30": {"type": "ITEM_KALVO", "wear": "WEAR_WEAPON"},
        "401": {"type": "ITEM_USE"}
    })");
    the_tree.add_services<AssetRegistry>();
    // Nothing is put into cell 3 of the bag, and still its moves are passed on.
    const ItemCell bag = {ItemPlace::bag, 3}, kept = {ItemPlace::bag, 4}, storage = {ItemPlace::storage, 5};
    const ItemCell mall = {ItemPlace::mall, 1}, worn = {ItemPlace::worn, 4}, companion = {ItemPlace::companion, 2};
    const ItemCell sword = {ItemPlace::bag, 5}, stone = {ItemPlace::bag, 6}, potions = {ItemPlace::bag, 7};
    gc.items.put(kept, {.vnum = 20});
    gc.items.put(sword, {.vnum = 19});
    gc.items.put(stone, {.vnum = 30});
    gc.items.put(potions, {.vnum = 401, .count = 5});
    // Each row names a move and the packet it must cause; an empty text means that nothing may be
    // sent. The count matters for the potions: of five, all may go into the storage but two may
    // not, while two may be moved within the bag.
    const struct {
        ItemCell from, to;
        std::string kind;
        int count = 1;
    } moves[] = {
        {bag, kept, " 13"},
        {bag, storage, " 70"},
        {kept, storage, ""},
        {storage, bag, " 71"},
        {storage, storage, " 77"},
        {mall, bag, " 69"},
        {bag, mall, ""},
        {bag, companion, " 13"},
        {companion, bag, " 11"},
        {sword, worn, " 11"},
        {stone, worn, ""},
        {potions, worn, "", 5},  // it isn't drunk
        {potions, storage, " 70", 5},
        {potions, storage, "", 2},  // all of them would go
        {potions, bag, " 13", 2},
        {worn, bag, " 11"},
    };
    // The rows share the things laid out above and rely on their staying there, as no server
    // answers: the potions must still be five in their last row.
    for (const auto& [from, to, kind, count] : moves) {
        log.clear();
        gc.items.move_wanted.emit({from, count}, to);
        EXPECT_EQ(asked(), kind) << int(from.place) << " to " << int(to.place);
    }
}

TEST_F(ItemRequestsTest, MerchantsGetThingsAndPlayersAreOfferedThem) {
    gc.world_manager = world;
    // Drops three of a thing onto somebody in the world. The point is taken one unit above his
    // feet and turned into a place on the picture, so he must be within the camera's view. He is
    // removed afterwards, which frees number 5 for the next one.
    const auto give_to = [&](EntityType type, ItemCell cell) {
        Entity& other = put(5, {10, 4}, {.type = type, .vnum = 101});
        play(0.1);
        const auto point = *active_camera()->on_picture(other.position + Vec3(0, 1, 0));
        log.clear();
        gc.items.given_to_world.emit({cell, 3}, point);
        world->remove_entity(5);
        return asked();
    };
    EXPECT_EQ(give_to(EntityType::NPC, {ItemPlace::bag, 1}), " 83");
    // A player gets two packets of the same kind, where a merchant gets a single one of another.
    EXPECT_EQ(give_to(EntityType::PLAYER, {ItemPlace::bag, 1}), " 27 27");
    EXPECT_EQ(give_to(EntityType::MONSTER, {ItemPlace::bag, 1}), "");
    // What is worn isn't offered, even to a player who would be offered the same from the bag.
    EXPECT_EQ(give_to(EntityType::PLAYER, {ItemPlace::worn, 1}), "");
}

}  // namespace
