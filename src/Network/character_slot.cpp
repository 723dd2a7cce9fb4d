/*
 * Reads one character of the login list from its fixed byte offsets into a CharacterSlotRecord;
 * the slot number comes from the caller, not from the data.
 */
#include "src/Network/character_slot.h"

#include "engine/net/packet.h"
#include "engine/text/fill.h"

std::string dotted_address(BytesView bytes) { return fill_text("%d.%d.%d.%d", bytes[0], bytes[1], bytes[2], bytes[3]); }

std::optional<CharacterSlotRecord> analizza_simple_player(BytesView player_data, int slot) {
    // The furthest field, the port, takes bytes 64 and 65, so 67 bytes cover all offsets below. A
    // shorter entry gives no record.
    if (player_data.size() < 67) return {};
    const auto at = [player_data](size_t offset) { return PacketField{player_data, offset}; };
    return CharacterSlotRecord{
        .addr = dotted_address(player_data.subspan(60, 4)),
        .port = u16(at(64)),
        .id = u32(at(0)),
        .name = field_text(player_data.subspan(4, 25)),
        .job = u8(at(29)),
        .level = u8(at(30)),
        .play_minutes = u32(at(31)),
        .st = u8(at(35)),
        .ht = u8(at(36)),
        .dx = u8(at(37)),
        .iq = u8(at(38)),
        .slot = slot,
        .main_part = u32(at(39)),
        .change_name = u8(at(43)),
        .hair_part = u16(at(44)),
        .sash_part = u16(at(46)),
    };
}
