// The server's answers to creating and deleting a character.
#include "src/Client/Entry/character_flow.h"
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"

namespace {

struct PlayerCreated : Packet<32> {
    u8 slot = at(1);
    BytesView record = bytes(2, 72);
};

// As much as there is, when the record is too short for analizza_simple_player().
CharacterSlotRecord beginning_of(const PlayerCreated& p) {
    // Places count from the start of the record here, not of the packet. The base receives the
    // bytes first, and only then do the members below read from them.
    struct Record : Packet<0> {
        u32 id = at(0);
        std::string name = text(4, 25);
        u8 job = at(29);
        u8 level = at(30);
    } const record = {{p.record}};
    CharacterSlotRecord character;
    character.id = record.id;
    character.name = record.name;
    character.job = record.job;
    // The level is at place 30, so the record needs at least 31 bytes to hold it. With 30 or fewer
    // the default level of CharacterSlotRecord stays.
    if (record.length() > 30) character.level = record.level;
    // The slot comes from the packet around the record, as it does for analizza_simple_player().
    character.slot = p.slot;
    return character;
}

void _handle_player_create_success(GameClient& gc, const PlayerCreated& p) {
    // The full reading is preferred. value_or() takes a finished value, so beginning_of() runs
    // even when that reading succeeds and must cope with a record of any length.
    const CharacterSlotRecord created = analizza_simple_player(p.record, p.slot).value_or(beginning_of(p));
    constexpr auto CREATED = "Player created: slot=%d name='%s' job=%d level=%d";
    log_line(CREATED, p.slot, created.name, created.job, created.level);
    gc.characters.on_character_created(p.slot, created);
}

struct PlayerNotCreated : Packet<1> {
    u8 reason = at(1);  // 1: somebody has that name
};
void _handle_player_create_failure(GameClient& gc, const PlayerNotCreated& p) {
    log_line("Player create failed: tipo %d", p.reason);
    // The reason goes on as it came, so choosing what to tell the player is left to gc.characters.
    gc.characters.on_character_create_failed(p.reason);
}

// The opcode is the whole message, so no field is read. The same holds for the refusal below.
struct PlayerDeleted : Packet<1> {};
void _handle_player_delete_success(GameClient& gc, const PlayerDeleted&) {
    log_line("GC_PLAYER_DELETE_SUCCESS");
    gc.characters.on_character_deleted();
}

struct PlayerNotDeleted : Packet<1> {};
void _handle_player_delete_failure(GameClient& gc, const PlayerNotDeleted&) {
    log_line("GC_PLAYER_DELETE_WRONG_SOCIAL_ID");
    gc.characters.on_character_delete_failed();
}

}  // namespace

// Each row ties an opcode to its handler, and all four handlers end in a call to gc.characters.
const PacketSubject SELECTION = {
    {GC_PLAYER_CREATE_SUCCESS, _handle_player_create_success},
    {GC_PLAYER_CREATE_FAILURE, _handle_player_create_failure},
    {GC_PLAYER_DELETE_SUCCESS, _handle_player_delete_success},
    {GC_CHARACTER_DELETE_WRONG_SOCIAL_ID, _handle_player_delete_failure},
};
