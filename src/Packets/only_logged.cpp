// What servers tell though nothing in the game shows it. The log keeps it.
#include "src/Network/network_log.h"
#include "src/Packets/subjects.h"
#include "src/Services/logger.h"

namespace {

// Needs nothing but the opcode byte, from which it also takes the name for the log. That is why
// one function can serve many rows below, whatever their layout.
void log_size(GameClient&, const Packet<1>& p) { Logger::net("%s (%d byte)", opcode_name(p.packet[0]), p.length()); }

struct StorageMoney : Packet<5> {
    u32 money = at(1);
};
void log_money(GameClient&, const StorageMoney& p) { Logger::net("GC_SAFEBOX_MONEY_CHANGE money=%d", p.money); }

struct ChannelNumber : Packet<3> {
    u16 channel = at(1);
};
void log_channel(GameClient&, const ChannelNumber& p) { Logger::net("GC_CHANNEL channel=%d", p.channel); }

// The file name is a field of fixed size: 5 + 128 = 133 bytes.
struct FileOnActor : Packet<133> {
    u32 vid = at(1);
    std::string file = text(5, 128);
};
void log_effect(GameClient&, const FileOnActor& p) { Logger::net("GC_SPECIFIC_EFFECT vid=%d %s", p.vid, p.file); }

struct SeenEquipment : Packet<5> {
    u32 vid = at(1);
};
void log_equipment(GameClient&, const SeenEquipment& p) { Logger::net("GC_VIEW_EQUIP vid=%d", p.vid); }

// Only kind is sure to matter for each packet. The fields behind the first two bytes depend on it,
// so the length is checked before they are told.
struct BattlePassNews : Packet<2> {
    enum Kind : u8 { MISSION = 1, TIER = 2 };
    u8 kind = at(1);
    u8 number = at(2);
    u32 progress = at(3);
    u32 total = at(7);
};
void log_battle_pass(GameClient&, const BattlePassNews& p) {
    // A TIER of 3 bytes is logged, a MISSION of 3 bytes is dropped without a line. An unknown kind
    // needs just the 2 bytes that the packet must have.
    const size_t least = p.kind == BattlePassNews::MISSION ? 10 : p.kind == BattlePassNews::TIER ? 3 : 2;
    if (p.length() < least) return;
    constexpr auto TOLD = "GC_BATTLEPASS sub=%d numero=%d progresso=%d/%d";
    Logger::net(TOLD, p.kind, p.number, p.progress, p.total);
}

// Offsets count from the start of each record. Only its first 12 bytes are read, but the full 36
// are needed to find the next one.
struct GuildLand : Packet<36> {
    u32 guild = at(0);
    u32 x = at(4);
    u32 y = at(8);
};
struct LandList : Packet<3> {
    // Two lands make a packet of 3 + 2 * 36 = 75 bytes.
    std::vector<GuildLand> lands = pieces<GuildLand>(3);
};
// An empty list still leaves the line with its count.
void log_lands(GameClient&, const LandList& p) {
    Logger::net("GC_LAND_LIST: %d", p.lands.size());
    for (const GuildLand& land : p.lands) Logger::net("  gilda %d: %d, %d", land.guild, land.x, land.y);
}

struct Address : Packet<5> {
    std::array<u8, 4> address = at(1);
};
void log_address(GameClient&, const Address& p) {
    // The bytes are told in the order in which they came.
    const auto [a, b, c, d] = p.address;
    Logger::net("GC_BINDUDP %d.%d.%d.%d", a, b, c, d);
}

const PacketSubject ONLY_LOGGED = {
    {GC_ITEM_DROP, log_size},
    {GC_EVENT_MANAGER, log_size},
    {GC_SAFEBOX_MONEY_CHANGE, log_money},
    {GC_VIEW_EQUIP, log_equipment},
    {GC_LOGIN_KEY, log_size},
    {GC_CHANNEL, log_channel},
    {GC_LAND_LIST, log_lands},
    {GC_BANK, log_size},
    {GC_HYBRIDCRYPT_KEYS, log_size},
    {GC_HYBRIDCRYPT_SDB, log_size},
    {GC_AUTH_SUCCESS_OPENID, log_size},
    {GC_SPECIFIC_EFFECT, log_effect},
    {GC_CALENDAR_SYSTEM, log_size},
    {GC_DROP_ITEM_SYSTEM, log_size},
    {GC_ELEMENTS_SPELL, log_size},
    {GC_BATTLEPASS, log_battle_pass},
    {GC_EXCHANGE_LOG, log_size},
    {GC_BINDUDP, log_address},
};

}  // namespace
