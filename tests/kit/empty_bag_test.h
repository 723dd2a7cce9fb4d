// A player of the practice service whose bag is empty, until the test puts something into it.
//
//     give(0, SWORD);
//     arvid.send_item_use(0);
//     settle();
#pragma once

#include "tests/kit/practice_test.h"

class EmptyBagTest : public PracticeTest {
protected:
    EmptyBagTest() {
        for (const auto& [cell, item] : std::map(player.character.bag.items())) player.remove_item(cell, item.count);
    }
    const practice::ItemKind& kind(u32 vnum) const { return service->world.items.at(vnum); }
    void give(int cell, u32 vnum, u32 count = 1) { player.put_item(cell, {&kind(vnum), count}); }
    void settle() {  // the service has heard everything, and so has the client
        const std::string line = fill_text("line %d.", ++_lines);
        arvid.send_chat(line);
        until([&] { return arvid.heard_text(GC_CHAT, line); });
    }

    Client& arvid = log_in("guest", 0);
    practice::Player& player = service->player("Arvid");

private:
    int _lines = 0;
};
