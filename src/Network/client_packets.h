// What the player can ask the game server for. Each of these is one packet; client_packets.cpp shows its layout.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "src/Network/client_orders.h"
#include "src/Network/session.h"

class ClientPackets : public Session {
public:
    using Session::Session;

    // ---- Chat ----
    void send_chat(const std::string& message, int chat_type = 0);  // a line with "/" is a command
    Signal<void(const std::string& comando)> uscita_volontaria;     // a command that leaves the game: "/quit"
    void send_whisper(const std::string& target_name, const std::string& message);
    void send_pk_mode(int mode);  // 0 to 4

    // ---- Characters, while one is being selected ----
    void send_character_create(int slot, const std::string& char_name, int job, int shape = 0);
    void send_create_character(int slot, const std::string& char_name, int job, int shape = 0);  // the same
    void send_character_delete(int slot, const std::string& private_code);

    // ---- Skills and items ----
    void send_use_skill(u32 skill_id, u32 target_vid = 0);
    void send_item_use(int slot, int window_type = 1);
    void send_item_move(int from_slot, int to_slot, u32 count = 1, int from_window = 1, int to_window = 1);
    void send_item_use_to_item(int cell, int target_cell, int window_type = 1, int target_window = 1);
    void send_item_give(u32 target_vid, int cell, u32 count, int window_type = 1);
    void send_item_pickup(u32 vid);
    void send_item_drop(int cell, u32 gold, int window_type = 1);  // money when `gold` is above 0, else the item
    void send_character_position(int position);
    void send_quickslot_add(int qs_pos, int slot_type, int slot_pos);  // type 1 item, 2 skill, 3 emotion
    void send_quickslot_del(int qs_pos);
    void send_quickslot_swap(int qs_pos, int qs_pos_to);

    // Whoever makes the sounds hears these before the packet goes out.
    Signal<void(int window, int cell)> item_used;
    Signal<void(int window, int cell)> item_moved;
    Signal<> money_dropped;

    // ---- Clicks, quests and scripts ----
    void send_on_click(u32 npc_vid);
    void send_script_answer(int answer);
    void send_script_button(u32 idx);
    void send_quest_input_string(const std::string& text);  // up to 64 bytes
    void send_quest_input_long_string(const std::string& text);
    void send_script_select_item(u32 selection);
    void send_quest_confirm(bool answer, u32 request_pid);

    // ---- Shops of the game's own merchants ----
    void send_shop_end();
    void send_shop_buy(int shop_pos);
    void send_shop_sell(int inv_pos);
    void send_shop_sell2(int window, int inv_pos, u32 count);
    void send_shop(int action, int slot, u32 count = 1);  // 1 buy, 2 sell, 3 sell so many, anything else close

    // ---- Friends, trade and party ----
    void send_messenger_add_by_vid(u32 vid);
    void send_messenger_add_by_name(const std::string& friend_name);
    void send_messenger_remove(const std::string& friend_name);
    // Actions: 0 start (value: the player's VID), 1 offer an item (position in the trade, window, cell), 3 offer money
    // (value: how much), 4 accept, 5 cancel.
    void send_exchange(int action, i64 value = 0, int position = 0, int window = 0, int cell = 0);
    void send_party_invite(u32 target_vid);
    void send_party_invite_answer(bool accept, u32 leader_vid);
    void send_party_remove(u32 target_pid);
    void send_party_set_state(u32 pid, int role, bool flag = true);
    void send_party_use_skill(int skill_idx, u32 target_vid);
    void send_party_parameter(int mode);

    // ---- Guild ----
    void send_guild_command(GuildOrder::Kind order, BytesView data_payload = {});
    void send_guild_post_comment(const std::string& content);
    void send_guild_delete_comment(u32 comment_id);
    void send_guild_refresh_comment();
    void send_guild_use_skill(u32 skill_vnum, u32 target_pid);
    void send_answer_make_guild(const std::string& guild_name);
    void send_guild_request_page(int tab_index, int page_index);
    void send_guild_request_name(int tab_index, const std::string& nome);
    void send_guild_request(u32 id, int request_index);

    // ---- Storage and refinement ----
    void send_safebox_checkin(int safe_pos, int item_window, int item_cell);
    void send_safebox_checkout(int safe_pos, int item_window, int item_cell);
    void send_safebox_item_move(int from_cell, int to_cell, u32 count = 0);
    void send_mall_checkout(int mall_pos, int inv_window, int inv_pos);
    void send_refine(int pos, int refine_type, int special_storage = 0, int index = 0);

    // ---- Players' shops ----
    void send_offline_shop(
        MarketOrder::Kind order, BytesView data_payload = {}, const std::string& title = "", u32 vid = 0, int pos = 0
    );
    struct OfferedStack {
        int place = 0;  // in the shop
        int cell = 0;   // of the bag
        i64 price = 0;
    };
    void send_my_offline_shop(const std::string& title, u32 model, int style, const std::vector<OfferedStack>& stock);
    void send_shop_search(const Bytes& packet);  // built whole by the search window

    // ---- Other systems ----
    void send_switchbot(int sub, int slot = 0, BytesView attrs = {});
    void send_67_attr(int materials, int supports, int support_cell, int cell);  // a sixth or seventh bonus for it
    void send_close_67_attr();
    void send_dungeon(int sub, int index = 0);
    void send_catch_king(int sub, int argument = -1);  // the game of cards; -1: nothing more to say
    void send_buff_npc_create(int azione, const std::string& nome, int sesso);
    void send_buff_npc_action(int azione, u32 first = 0, u32 second = 0, u32 third = 0, u32 fourth = 0);
    void send_dragon_soul_refine(int sub, const std::vector<std::pair<int, int>>& item_grid = {});  // window, cell
    void send_sash(int sub, int sash_pos = 0, int item_window = 0, int item_cell = 0);
    void send_cube(int sub, u32 index = 0, u32 count = 0);

    // ---- What this server doesn't take: these only say so in the log ----
    void send_symbol_crc(u32 guild_id, u32 crc, u32 size);
    void send_guild_symbol_upload(u32 guild_id, BytesView symbol_data);
    void send_battlepass_action(int action, int tier = 0);
    void send_new_offlineshop(int sub, BytesView data_payload);
};
