// Packets that a receiver hears because a file says so, whoever else refers to that file or not:
//
//     using PacketSubject = HeardPackets<GameClient>;
//     const PacketSubject TRADE = {{GC_SHOP, shop}, {GC_REFINE_INFORMATION, refine}};  // in any file
//
//     PacketSubject::all().receive(gc, packet);
#pragma once

#include "engine/net/packet.h"

template <class Receiver> class HeardPackets {
public:
    HeardPackets(std::initializer_list<typename PacketTable<Receiver>::Row> rows) {
        const PacketTable<Receiver> own(rows);
        known() = PacketTable<Receiver>({&known(), &own});
    }
    static const PacketTable<Receiver>& all() { return known(); }

private:
    // In a function, because the files' tables come in any order.
    static PacketTable<Receiver>& known() {
        static PacketTable<Receiver> table({.kind_at = 0}, {});
        return table;
    }
};
