/*
 * Turns each request of the player into one packet and hands it to the session: the opcode comes
 * first, then the fields in wire order, which often differs from the order of the parameters. The
 * casts inside `packet_of` set the width of each field, so changing one shifts everything behind
 * it. Signals go out before their packet, so listeners act without waiting for the server. Chat
 * and the making and deleting of characters first check the phase and drop the request with a log
 * line when it doesn't fit. The last group of methods only writes to the log.
 */
#include "src/Network/client_packets.h"

#include <algorithm>

#include "engine/core/secrets.h"
#include "engine/net/packet.h"
#include "engine/net/packet_writer.h"
#include "engine/text/lower_case.h"
#include "engine/text/utf8.h"
#include "src/Services/item_cell.h"

namespace {

constexpr size_t LONGEST = 65535;  // what a size field of two bytes can say
// Comes from the same mapping that places items on the wire, so listeners of `item_moved` hear the
// storage's window under that number.
const int STORAGE_WINDOW = wire_place({ItemPlace::storage}).window;

// A name of up to so many bytes, and the zero that ends it.
template <size_t most> std::array<u8, most + 1> name_field(std::string_view text) {
    // Cutting first leaves the last byte free for the zero. The field has the same size for every
    // text: `name_field<24>` takes 25 bytes.
    return fixed_text<most + 1>(cut_to_bytes(text, most));
}

// Without a space, `find` gives npos and the whole text comes back: "/quit now" and "/quit" both
// give "/quit".
std::string first_word(const std::string& text) { return text.substr(0, text.find(' ')); }

bool leaves_game(const std::string& message) {
    // 13 characters are enough for the longest command, "/phase_select". Lower case makes "/QUIT"
    // count too, and since only the start is compared, so does "/quit now".
    const std::string start = lower_case(message.substr(0, 13));
    constexpr std::string_view COMMANDS[] = {"/logout", "/quit", "/phase_select"};
    return std::ranges::any_of(COMMANDS, [&](std::string_view command) { return start.starts_with(command); });
}

// Merchants' shops: the arguments stand behind an empty title, where players' shops have one.
constexpr auto NO_TITLE = zeros<56>;

}  // namespace

// ---- Chat ----

void ClientPackets::send_chat(const std::string& message, int chat_type) {
    // Also covers commands, and with them `send_pk_mode`, which goes through here.
    if (!in_phase(PHASE_GAME) && !in_phase(PHASE_DEAD)) {
        // What follows a command may be a password.
        std::string shown = message.starts_with("/") ? first_word(message) : cut_to_length(message, 40);
        log_line("[Net] chat scartata fuori dal gioco (fase %d): %s", _current_phase, shown);
        return;
    }
    // Comes before the packet, so a listener knows that the player wants to leave before the
    // server can react. It gets the command without its arguments.
    if (leaves_game(message)) uscita_volontaria.emit(first_word(message));
    // Opcode 1, size 2, type 1, then the text and its zero: "hello" makes 4 + 5 + 1 = 10.
    const size_t size = 4 + message.size() + 1;
    // The cast to u16 would wrap beyond this: 65536 would go out as 0, and the receiver would lose
    // the packet's end.
    if (size > LONGEST) return _log("chat troppo lunga: %d byte", message.size());
    send(packet_of(CG_CHAT, u16(size), u8(chat_type), as_bytes(message), u8(0)));
}

void ClientPackets::send_whisper(const std::string& target_name, const std::string& message) {
    // Opcode 1, size 2 and the name field of 25 make 28. Unlike chat, the text has no zero behind
    // it, so its length follows from the size alone: "ciao" makes 32.
    const size_t size = 28 + message.size();
    if (size > LONGEST) return _log("sussurro troppo lungo: %d byte", message.size());
    send(packet_of(CG_WHISPER, u16(size), name_field<24>(target_name), as_bytes(message)));
}

void ClientPackets::send_pk_mode(int mode) {
    _log("PK mode -> /pkmode %d", mode);
    // Clamped only here, so the log line above shows the mode as it was asked for: 7 is logged as
    // 7 and sent as "/pkmode 4".
    send_chat(fill_text("/pkmode %d", std::clamp(mode, 0, 4)));
}

// ---- Characters ----

void ClientPackets::send_character_create(int slot, const std::string& char_name, int job, int shape) {
    if (!in_phase(PHASE_SELECT)) return _log("Cannot create character: not in SELECT phase");
    _log("=== CREATING CHARACTER ===");
    _log("Slot: %d, Name: %s, Job: %d, Shape: %d", slot, char_name, job, shape);
    const auto name = name_field<24>(char_name);
    // 1 + 1 + 25 + 2 + 1 + 4 = 34 bytes, the number in the log line below. The job takes two
    // bytes, the shape one.
    const Bytes packet = packet_of(CG_CHARACTER_CREATE, u8(slot), name, u16(job), u8(shape), zeros<4>);
    _log("Create character packet (34B+seq): %s", _bytes_to_hex(packet));
    send(packet);
}

void ClientPackets::send_create_character(int slot, const std::string& char_name, int job, int shape) {
    send_character_create(slot, char_name, job, shape);
}

void ClientPackets::send_character_delete(int slot, const std::string& private_code) {
    if (!in_phase(PHASE_SELECT)) return _log("Cannot delete character: not in SELECT phase");
    // Has to come before the first log line and before the code goes into a packet. The line below
    // names only the slot.
    keep_secret(private_code);
    _log("=== DELETING CHARACTER slot=%d ===", slot);
    send(packet_of(CG_CHARACTER_DELETE, u8(slot), fixed_text<8>(private_code)));
}

// ---- Skills and items ----

void ClientPackets::send_use_skill(u32 skill_id, u32 target_vid) {
    send(packet_of(CG_USE_SKILL, skill_id, target_vid));
}

void ClientPackets::send_item_use(int slot, int window_type) {
    // The signal takes the window first, this method the slot first. Both are int, so the compiler
    // won't notice a swap.
    item_used.emit(window_type, slot);
    send(packet_of(CG_ITEM_USE, u8(window_type), u16(slot)));
}

void ClientPackets::send_item_move(int from_slot, int to_slot, u32 count, int from_window, int to_window) {
    // Listeners hear only where the item came from. On the wire each window stands before its own
    // cell, while the parameters have both slots first and both windows last.
    item_moved.emit(from_window, from_slot);
    send(packet_of(CG_ITEM_MOVE, u8(from_window), u16(from_slot), u8(to_window), u16(to_slot), count));
}

void ClientPackets::send_item_use_to_item(int cell, int target_cell, int window_type, int target_window) {
    send(packet_of(CG_ITEM_USE_TO_ITEM, u8(window_type), u16(cell), u8(target_window), u16(target_cell)));
}

void ClientPackets::send_item_give(u32 target_vid, int cell, u32 count, int window_type) {
    send(packet_of(CG_ITEM_GIVE, target_vid, u8(window_type), u16(cell), count));
}

void ClientPackets::send_item_pickup(u32 vid) { send(packet_of(CG_ITEM_PICKUP, vid)); }

void ClientPackets::send_item_drop(int cell, u32 gold, int window_type) {
    // The signal is the only difference between dropping money and dropping an item here: the
    // packet has the same layout, and window and cell are written in both cases.
    if (gold > 0) money_dropped.emit();
    send(packet_of(CG_ITEM_DROP, u8(window_type), u16(cell), gold));
}

void ClientPackets::send_character_position(int position) { send(packet_of(CG_CHARACTER_POSITION, u8(position))); }

void ClientPackets::send_quickslot_add(int qs_pos, int slot_type, int slot_pos) {
    send(packet_of(CG_QUICKSLOT_ADD, u8(qs_pos), u8(slot_type), u16(slot_pos)));
}
void ClientPackets::send_quickslot_del(int qs_pos) { send(packet_of(CG_QUICKSLOT_DEL, u8(qs_pos))); }
void ClientPackets::send_quickslot_swap(int qs_pos, int qs_pos_to) {
    send(packet_of(CG_QUICKSLOT_SWAP, u8(qs_pos), u8(qs_pos_to)));
}

// ---- Clicks, quests and scripts ----

void ClientPackets::send_on_click(u32 npc_vid) { send(packet_of(CG_ON_CLICK, npc_vid)); }
void ClientPackets::send_script_answer(int answer) { send(packet_of(CG_SCRIPT_ANSWER, u8(answer))); }
void ClientPackets::send_script_button(u32 idx) { send(packet_of(CG_SCRIPT_BUTTON, idx)); }
void ClientPackets::send_quest_input_string(const std::string& text) {
    send(packet_of(CG_QUEST_INPUT_STRING, name_field<64>(text)));
}
// A field of 512 bytes, sent in full even for a short text; what goes beyond 511 bytes is cut off.
void ClientPackets::send_quest_input_long_string(const std::string& text) {
    send(packet_of(CG_QUEST_INPUT_LONG_STRING, name_field<511>(text)));
}
void ClientPackets::send_script_select_item(u32 selection) { send(packet_of(CG_SCRIPT_SELECT_ITEM, selection)); }
void ClientPackets::send_quest_confirm(bool answer, u32 request_pid) {
    send(packet_of(CG_QUEST_CONFIRM, u8(answer), request_pid));
}

// ---- Merchants ----

void ClientPackets::send_shop_end() { send(packet_of(CG_SHOP, u8(0), NO_TITLE)); }
// The 56 zeros of NO_TITLE are as long as title (51), vid (4) and position (1) together in
// `send_offline_shop`. The arguments start only behind them, here with a zero byte before the
// position.
void ClientPackets::send_shop_buy(int shop_pos) { send(packet_of(CG_SHOP, u8(1), NO_TITLE, u8(0), u8(shop_pos))); }
void ClientPackets::send_shop_sell(int inv_pos) { send(packet_of(CG_SHOP, u8(2), NO_TITLE, u16(inv_pos))); }
void ClientPackets::send_shop_sell2(int window, int inv_pos, u32 count) {
    send(packet_of(CG_SHOP, u8(3), NO_TITLE, u8(window), u16(inv_pos), count));
}

void ClientPackets::send_shop(int action, int slot, u32 count) {
    switch (action) {
        case 1: return send_shop_buy(slot);
        case 2: return send_shop_sell(slot);
        // The window is fixed at 1 here, so selling from another one needs `send_shop_sell2`
        // itself. The count matters only in this case; buying and plain selling ignore it.
        case 3: return send_shop_sell2(1, slot, count);
        default: return send_shop_end();
    }
}

// ---- Friends, trade and party ----

void ClientPackets::send_messenger_add_by_vid(u32 vid) {
    send(packet_of(CG_MESSENGER, ContactOrder::ADD_BY_CLICK, vid));
}
// The name takes 24 bytes here and in `send_messenger_remove`, one less than the 25 that
// `name_field<24>` gives a whisper.
void ClientPackets::send_messenger_add_by_name(const std::string& friend_name) {
    send(packet_of(CG_MESSENGER, ContactOrder::ADD_BY_NAME, fixed_text<24>(friend_name)));
}
void ClientPackets::send_messenger_remove(const std::string& friend_name) {
    send(packet_of(CG_MESSENGER, ContactOrder::REMOVE, fixed_text<24>(friend_name)));
}

void ClientPackets::send_exchange(int action, i64 value, int position, int window, int cell) {
    // All actions share this layout of 14 bytes, and what an action doesn't use goes out as 0. The
    // value has 64 bits because it also carries amounts of money.
    send(packet_of(CG_EXCHANGE, u8(action), value, u8(position), u8(window), u16(cell)));
}

void ClientPackets::send_party_invite(u32 target_vid) { send(packet_of(CG_PARTY_INVITE, target_vid)); }
void ClientPackets::send_party_invite_answer(bool accept, u32 leader_vid) {
    // The leader goes first on the wire, although the answer is the first parameter.
    send(packet_of(CG_PARTY_INVITE_ANSWER, leader_vid, u8(accept)));
}
void ClientPackets::send_party_remove(u32 target_pid) { send(packet_of(CG_PARTY_REMOVE, target_pid)); }
void ClientPackets::send_party_set_state(u32 pid, int role, bool flag) {
    send(packet_of(CG_PARTY_SET_STATE, pid, u8(role), u8(flag)));
}
void ClientPackets::send_party_use_skill(int skill_idx, u32 target_vid) {
    send(packet_of(CG_PARTY_USE_SKILL, u8(skill_idx), target_vid));
}
void ClientPackets::send_party_parameter(int mode) { send(packet_of(CG_PARTY_PARAMETER, u8(mode))); }

// ---- Guild ----

void ClientPackets::send_guild_command(GuildOrder::Kind order, BytesView data_payload) {
    // The payload follows the order byte as it is, without a length. Each caller has to build
    // exactly the fields that belong to its order.
    send(packet_of(CG_GUILD, order, data_payload));
}
void ClientPackets::send_guild_post_comment(const std::string& content) {
    // Cut before the length is taken, so that the length byte matches what follows: a text of 60
    // one-byte letters goes out as 50 and 50 bytes, without a zero at the end.
    const std::string text = cut_to_bytes(content, 50);
    send_guild_command(GuildOrder::POST, packet_of(u8(text.size()), as_bytes(text)));
}
void ClientPackets::send_guild_delete_comment(u32 comment_id) {
    send_guild_command(GuildOrder::DELETE_POST, packet_of(comment_id));
}
void ClientPackets::send_guild_refresh_comment() { send_guild_command(GuildOrder::READ_BOARD); }
void ClientPackets::send_guild_use_skill(u32 skill_vnum, u32 target_pid) {
    send_guild_command(GuildOrder::USE_SKILL, packet_of(skill_vnum, target_pid));
}
void ClientPackets::send_answer_make_guild(const std::string& guild_name) {
    send(packet_of(CG_ANSWER_MAKE_GUILD, name_field<12>(guild_name)));
}

// The byte behind the opcode tells the three guild requests apart: 0 asks for a page, 1 for a
// name, 2 refers to one entry. Only the first two carry the tab.
void ClientPackets::send_guild_request_page(int tab_index, int page_index) {
    send(packet_of(CG_GUILD_REQUEST, u8(0), u8(tab_index), u32(page_index)));
}
void ClientPackets::send_guild_request_name(int tab_index, const std::string& nome) {
    send(packet_of(CG_GUILD_REQUEST, u8(1), u8(tab_index), name_field<12>(nome)));
}
void ClientPackets::send_guild_request(u32 id, int request_index) {
    send(packet_of(CG_GUILD_REQUEST, u8(2), id, u8(request_index)));
}

// ---- Storage and refinement ----

void ClientPackets::send_safebox_checkin(int safe_pos, int item_window, int item_cell) {
    item_moved.emit(item_window, item_cell);
    send(packet_of(CG_SAFEBOX_CHECKIN, u8(safe_pos), u8(item_window), u16(item_cell)));
}
void ClientPackets::send_safebox_checkout(int safe_pos, int item_window, int item_cell) {
    // The item leaves the storage, so listeners get the storage's window and position. The window
    // and cell in the parameters are where it goes, the reverse of `send_safebox_checkin`.
    item_moved.emit(STORAGE_WINDOW, safe_pos);
    send(packet_of(CG_SAFEBOX_CHECKOUT, u8(safe_pos), u8(item_window), u16(item_cell)));
}
void ClientPackets::send_safebox_item_move(int from_cell, int to_cell, u32 count) {
    item_moved.emit(STORAGE_WINDOW, from_cell);
    // Both window bytes are fixed at 1 on the wire, while listeners are told STORAGE_WINDOW.
    send(packet_of(CG_SAFEBOX_ITEM_MOVE, u8(1), u16(from_cell), u8(1), u16(to_cell), count));
}
void ClientPackets::send_mall_checkout(int mall_pos, int inv_window, int inv_pos) {
    _log("CG_MALL_CHECKOUT pos=%d window=%d cell=%d", mall_pos, inv_window, inv_pos);
    send(packet_of(CG_MALL_CHECKOUT, u8(mall_pos), u8(inv_window), u16(inv_pos)));
}
void ClientPackets::send_refine(int pos, int refine_type, int special_storage, int index) {
    send(packet_of(CG_REFINE, u16(pos), u8(refine_type), u8(special_storage), u8(index)));
}

// ---- Players' shops ----

void ClientPackets::send_offline_shop(
    MarketOrder::Kind order, BytesView data_payload, const std::string& title, u32 vid, int pos
) {
    // Every order has the same head of 58 bytes: opcode, order, title (51), vid (4) and position.
    // An order that needs no title still sends the empty field, because the payload is found
    // behind it.
    send(packet_of(CG_OFFLINE_SHOP, order, name_field<50>(title), vid, u8(pos), data_payload));
    _log("CG_OFFLINE_SHOP sub=%d payload=%d bytes", int(order), data_payload.size());
}

void ClientPackets::send_my_offline_shop(
    const std::string& title, u32 model, int style, const std::vector<OfferedStack>& stock
) {
    // The head takes 53 bytes and each stack 20, so three stacks make 53 + 3 * 20 = 113. The
    // number of stacks has one byte, so the caller must keep to 255 at most.
    Bytes packet = packet_of(CG_MY_OFFLINE_SHOP, name_field<45>(title), u8(stock.size()), model, u8(style));
    for (const auto& [place, cell, price] : stock) {
        // The cell counts within the bag, but the wire wants a window and a cell in it, so it has
        // to be translated first.
        const auto [window, wire_cell] = wire_place({ItemPlace::bag, cell});
        append(packet, packet_of(zeros<8>, u8(window), u16(wire_cell), price, u8(place)));
    }
    send(packet);
}

void ClientPackets::send_shop_search(const Bytes& packet) {
    // The packet comes ready-made, so its size and opcode are checked before anything is read from
    // it. The size also covers the reads below: the vnum takes the last four bytes, 41 to 44.
    if (packet.size() != 45 || packet[0] != CG_SHOP_SEARCH)
        return _log("CG_SHOP_SEARCH non inviato: pacchetto di %d byte", packet.size());
    const u32 vnum = PacketField{packet, 41};
    const u16 page = PacketField{packet, 21};
    _send_encrypted(packet);
    _log("CG_SHOP_SEARCH inviato (vnum=%d, pagina=%d)", vnum, page);
}

// ---- Other systems ----

void ClientPackets::send_switchbot(int sub, int slot, BytesView attrs) {
    constexpr size_t SWITCHBOT_ALTERNATIVES_SIZE = 30;
    // Only sub 0 carries attributes, and then exactly 30 bytes or nothing is sent. For any other
    // sub, whatever the caller passed is dropped.
    if (sub != 0) attrs = {};
    else if (attrs.size() != SWITCHBOT_ALTERNATIVES_SIZE)
        return _log(
            "CG_SWITCHBOT START non inviato: servono %d byte di attributi, ricevuti %d",
            SWITCHBOT_ALTERNATIVES_SIZE,
            attrs.size()
        );
    // The size counts the whole packet: opcode 1, the size itself 4, sub 1 and slot 1 make 7. A
    // start is therefore 37 and everything else 7.
    send(packet_of(CG_SWITCHBOT, u32(7 + attrs.size()), u8(sub), u8(slot), attrs));
    _log("CG_SWITCHBOT sub=%d slot=%d attrs=%d bytes", sub, slot, attrs.size());
}

void ClientPackets::send_67_attr(int materials, int supports, int support_cell, int cell) {
    // The cells are signed here, unlike the u16 of most item packets, so a support cell of -1
    // keeps its sign.
    send(packet_of(CG_67_ATTR, u8(materials), u8(supports), i16(support_cell), i16(cell)));
    _log("CG_67_ATTR materiali=%d supporti=%d cella_supporto=%d cella=%d", materials, supports, support_cell, cell);
}

void ClientPackets::send_close_67_attr() {
    send(packet_of(CG_CLOSE_67_ATTR));
    _log("CG_CLOSE_67_ATTR");
}

void ClientPackets::send_dungeon(int sub, int index) {
    send(packet_of(CG_DUNGEON_INFO_SYSTEM, u8(sub), u32(index)));
    _log("CG_DUNGEON_INFO sub=%d index=%d", sub, index);
}

void ClientPackets::send_catch_king(int sub, int argument) {
    // A negative argument leaves the byte out instead of sending 0, since 0 is an argument of its
    // own. The packet is then one byte shorter.
    if (argument < 0) send(sized_packet(CG_MINI_GAME_CATCH_KING, u8(sub)));
    else send(sized_packet(CG_MINI_GAME_CATCH_KING, u8(sub), u8(argument)));
    _log("CG_MINI_GAME_CATCH_KING sub=%d arg=%d", sub, argument);
}

void ClientPackets::send_buff_npc_create(int azione, const std::string& nome, int sesso) {
    send(packet_of(CG_BUFF_NPC_CREATE, u8(azione), name_field<24>(nome), u8(sesso)));
    _log("CG_BUFF_NPC_CREATE azione=%d nome=%s sesso=%d", azione, nome, sesso);
}

void ClientPackets::send_buff_npc_action(int azione, u32 first, u32 second, u32 third, u32 fourth) {
    send(packet_of(CG_BUFF_NPC_ACTION, u8(azione), first, second, third, fourth));
    _log("CG_BUFF_NPC_ACTION azione=%d valori=%d,%d,%d,%d", azione, first, second, third, fourth);
}

void ClientPackets::send_dragon_soul_refine(int sub, const std::vector<std::pair<int, int>>& item_grid) {
    constexpr size_t GRID = 15;
    Bytes packet = packet_of(CG_DRAGON_SOUL_REFINE, u8(sub));
    for (size_t i = 0; i < GRID; ++i) {
        // The packet has exactly 15 places, 2 + 15 * 3 = 47 bytes. Missing ones are filled with
        // window 0, cell 0, and entries beyond the fifteenth are ignored, though the log line
        // below still counts them.
        const auto [window, cell] = i < item_grid.size() ? item_grid[i] : std::pair(0, 0);
        append(packet, u8(window));
        append(packet, u16(cell));
    }
    _send_encrypted(packet);
    _log("CG_DRAGON_SOUL_REFINE sub=%d celle=%d", sub, item_grid.size());
}

void ClientPackets::send_sash(int sub, int sash_pos, int item_window, int item_cell) {
    // 23 bytes for every sub: the five zeros before the position and the twelve at the end keep
    // the fields at their offsets and must stay even when the arguments are left at 0.
    send(packet_of(CG_SASH, u8(sub), zeros<5>, u8(sash_pos), u8(item_window), u16(item_cell), zeros<12>));
    _log("CG_SASH sub=%d pos=%d item=(%d,%d)", sub, sash_pos, item_window, item_cell);
}

void ClientPackets::send_cube(int sub, u32 index, u32 count) {
    send(packet_of(CG_CUBE_RENEWAL, u8(sub), index, count));
    _log("CG_CUBE_RENEWAL sub=%d index=%d count=%d", sub, index, count);
}

// ---- What this server doesn't take ----

void ClientPackets::send_symbol_crc(u32 guild_id, u32 crc, u32 size) {
    // Nothing is returned, so a caller can't tell from here that no packet went out; the same
    // holds for the three methods below.
    _log(
        "CG_SYMBOL_CRC non inviato: serve la connessione al mark server (guild=%d crc=%d size=%d)",
        guild_id,
        crc,
        size
    );
}
void ClientPackets::send_guild_symbol_upload(u32 guild_id, BytesView symbol_data) {
    constexpr auto
        TEXT = "CG_GUILD_SYMBOL_UPLOAD non inviato sul canale di gioco: lo manda GuildMarkUploader (guild=%d, %d byte)";
    // Only the size of the symbol is logged, not its bytes.
    _log(TEXT, guild_id, symbol_data.size());
}
void ClientPackets::send_battlepass_action(int action, int tier) {
    _log("CG_BATTLEPASS non inviato: il server non gestisce il battle pass (action=%d tier=%d)", action, tier);
}
void ClientPackets::send_new_offlineshop(int sub, BytesView data_payload) {
    _log("CG_NEW_OFFLINESHOP non inviato: header non gestito dal server (sub=%d, %d byte)", sub, data_payload.size());
}
