// Every packet that the player can cause, byte by byte.
#include "src/Network/client_packets.h"

#include <functional>

#include "tests/kit/session_test.h"

namespace {

// "0B 01 00*56": hexadecimal, four and more equal bytes together.
std::string shown(BytesView packet) {
    std::string text;
    // Each round handles one run of equal bytes. The search starts at the byte itself, so a run
    // has at least one byte and the loop moves on.
    for (size_t at = 0, count; at < packet.size(); at += count) {
        const auto other = std::find_if(packet.begin() + at, packet.end(), [&](u8 byte) { return byte != packet[at]; });
        count = other - packet.begin() - at;
        // A short run is written byte by byte, one per round: three zeros give "00 00 00", four
        // give "00*4".
        if (count < 4) count = 1;
        text += fill_text(" %02X", packet[at]);
        if (count > 1) text += fill_text("*%d", count);
    }
    // Drops the space before the first byte. An empty packet would leave no text to cut and make
    // substr throw.
    return text.substr(1);
}

// Compares calls on the session with the bytes they cause. It listens to packet_sent, which hands
// out the packets still readable, so encryption plays no part in the expected texts.
class ClientPacketsTest : public SessionTest {
protected:
    struct Case {
        std::function<void()> call;
        std::string packet;  // EE is the sequence byte; empty: nothing is sent
    };
    // Runs the cases in order on one session. Whatever a call sends is appended to one text, so a
    // second, unexpected packet fails the case just as a wrong byte does.
    void expect(const std::vector<Case>& cases) {
        // With the same value everywhere in the table, the sequence byte is EE wherever the
        // counter stands, and cases can be added or moved freely.
        build_settings.sequence_table.assign(BuildSettings::SEQUENCE_SIZE, 0xEE);
        std::string sent;
        session->packet_sent.connect(session, [&sent](int, BytesView packet) { sent += shown(packet); });
        for (const Case& one : cases) {
            sent.clear();
            one.call();
            EXPECT_EQ(sent, one.packet);
        }
        // The listener refers to the local text above, so it must be gone before this function
        // returns.
        session->packet_sent.disconnect(session);
    }
};

// Numbers stand in the packets with their lowest byte first, which is why many arguments are like
// 0x0102: it shows as 02 01, and a swapped or shortened field is seen at once.
TEST_F(ClientPacketsTest, HaveTheirLayoutsInTheGame) {
    enter_game();
    // 0F423B is 999,995, the announced time plus the delta of -5. The moves below carry it as 3B
    // 42 0F 00.
    server->say(GC_HANDSHAKE, u32(7), u32(1'000'000), u32(-5));  // so the time is 0F423B
    step();
    NetworkManager& s = *session;
    const Bytes payload = {1, 2};
    // A search is handed over as a finished packet whose first byte must already be its opcode,
    // 143 or 8F. The same 45 bytes with a 0 in front are refused at the end of the list.
    Bytes search(45);
    search[0] = 143;
    // Besides layouts, the cases show limits. A captcha answer of 40000 becomes FF 7F, or 32767;
    // PK mode 9 becomes "/pkmode 4"; a guild comment of 60 letters is cut to 50, a guild name of
    // 20 to 12. Lengths inside packets leave out the sequence byte: "ciao" in chat counts 9, for 4
    // bytes of head, 4 letters and a zero. That field has 16 bits, so 65531 letters, which would
    // make 65536, send nothing.
    expect({
        {[&] { s.send_move(-2, 0x0102, 18); }, "07 01 00 12 FE FF FF FF 02 01 00 00 3B 42 0F 00 EE"},
        {[&] { s.send_combo(1, 2, 18, 14); }, "07 03 0E 12 01 00 00 00 02 00 00 00 3B 42 0F 00 EE"},
        {[&] { s.send_attack(9); }, "E1 00 09 00*5 EE"},
        {[&] { s.send_shoot(); }, "36 00 EE"},
        {[&] { s.send_add_fly_targeting(9, 1, -2); }, "35 09 00 00 00 01 00 00 00 FE FF FF FF EE"},
        {[&] { s.send_target(9); }, "3D 09 00 00 00 EE"},
        {[&] { s.send_captcha(40000); }, "ED FF 7F"},

        {[&] { s.send_chat("ciao"); }, "E7 09 00 00 63 69 61 6F 00 EE"},
        {[&] { s.send_whisper("Ada", "ciao"); }, "13 20 00 41 64 61 00*22 63 69 61 6F EE"},
        {[&] { s.send_pk_mode(9); }, "E7 0E 00 00 2F 70 6B 6D 6F 64 65 20 34 00 EE"},
        {[&] { s.send_use_skill(0x0102, 0x03040506); }, "E9 02 01 00 00 06 05 04 03 EE"},

        {[&] { s.send_item_use(0x0102); }, "0B 01 02 01 EE"},
        {[&] { s.send_item_move(0x0102, 0x0304, 5); }, "0D 01 02 01 01 04 03 05 00 00 00 EE"},
        {[&] { s.send_item_use_to_item(0x0102, 0x0304); }, "3C 01 02 01 01 04 03 EE"},
        {[&] { s.send_item_give(9, 0x0102, 5); }, "53 09 00 00 00 01 02 01 05 00 00 00 EE"},
        {[&] { s.send_item_pickup(9); }, "0F 09 00 00 00 EE"},
        {[&] { s.send_item_drop(0x0102, 1000); }, "E0 01 02 01 E8 03 00 00 EE"},
        {[&] { s.send_character_position(3); }, "1C 03 EE"},
        {[&] { s.send_quickslot_add(1, 2, 0x0304); }, "10 01 02 04 03 EE"},
        {[&] { s.send_quickslot_del(1); }, "11 01 EE"},
        {[&] { s.send_quickslot_swap(1, 2); }, "12 01 02 EE"},

        {[&] { s.send_on_click(9); }, "1A 09 00 00 00 EE"},
        {[&] { s.send_script_answer(2); }, "1D 02 EE"},
        {[&] { s.send_script_button(9); }, "42 09 00 00 00 EE"},
        {[&] { s.send_quest_input_string("ciao"); }, "1E 63 69 61 6F 00*61 EE"},
        {[&] { s.send_quest_input_long_string("ciao"); }, "D6 63 69 61 6F 00*508 EE"},
        {[&] { s.send_script_select_item(9); }, "72 09 00 00 00 EE"},
        {[&] { s.send_quest_confirm(true, 9); }, "1F 01 09 00 00 00 EE"},

        {[&] { s.send_shop(7, 1); }, "32 00*57 EE"},
        {[&] { s.send_shop(1, 7); }, "32 01 00*57 07 EE"},
        {[&] { s.send_shop(2, 0x0102); }, "32 02 00*56 02 01 EE"},
        {[&] { s.send_shop(3, 0x0102, 5); }, "32 03 00*56 01 02 01 05 00 00 00 EE"},

        {[&] { s.send_messenger_add_by_vid(9); }, "43 00 09 00 00 00 EE"},
        {[&] { s.send_messenger_add_by_name("Ada"); }, "43 01 41 64 61 00*21 EE"},
        {[&] { s.send_messenger_remove("Ada"); }, "43 02 41 64 61 00*21 EE"},
        {[&] { s.send_exchange(0, 5); }, "1B 00 05 00*11 EE"},
        {[&] { s.send_exchange(1, 0, 2, 1, 0x0304); }, "1B 01 00*8 02 01 04 03 EE"},
        {[&] { s.send_party_invite(9); }, "48 09 00 00 00 EE"},
        {[&] { s.send_party_invite_answer(true, 9); }, "49 09 00 00 00 01 EE"},
        {[&] { s.send_party_remove(9); }, "4A 09 00 00 00 EE"},
        {[&] { s.send_party_set_state(9, 2); }, "4B 09 00 00 00 02 01 EE"},
        {[&] { s.send_party_use_skill(1, 9); }, "4C 01 09 00 00 00 EE"},
        {[&] { s.send_party_parameter(1); }, "4E 01 EE"},

        {[&] { s.send_guild_command(GuildOrder::CHANGE_RIGHTS, payload); }, "50 03 01 02 EE"},
        {[&] { s.send_guild_post_comment(std::string(60, 'a')); }, "50 05 32 61*50 EE"},
        {[&] { s.send_guild_delete_comment(9); }, "50 06 09 00 00 00 EE"},
        {[&] { s.send_guild_refresh_comment(); }, "50 07 EE"},
        {[&] { s.send_guild_use_skill(0x0102, 9); }, "50 09 02 01 00 00 09 00 00 00 EE"},
        {[&] { s.send_answer_make_guild(std::string(20, 'a')); }, "51 61*12 00 EE"},
        {[&] { s.send_guild_request_page(2, 1); }, "EA 00 02 01 00 00 00 EE"},
        {[&] { s.send_guild_request_name(2, "Ada"); }, "EA 01 02 41 64 61 00*10 EE"},
        {[&] { s.send_guild_request(9, 3); }, "EA 02 09 00 00 00 03 EE"},

        {[&] { s.send_safebox_checkin(5, 1, 0x0102); }, "46 05 01 02 01 EE"},
        {[&] { s.send_safebox_checkout(5, 1, 0x0102); }, "47 05 01 02 01 EE"},
        {[&] { s.send_safebox_item_move(0x0102, 0x0304); }, "4D 01 02 01 01 04 03 00*4 EE"},
        {[&] { s.send_mall_checkout(5, 1, 0x0102); }, "45 05 01 02 01 EE"},
        {[&] { s.send_refine(255, 254, 253, 252); }, "60 FF 00 FE FD FC EE"},

        {[&] { s.send_offline_shop(MarketOrder::BUY, {}, "", 9, 7); }, "39 01 00*51 09 00 00 00 07 EE"},
        {[&] { s.send_offline_shop(MarketOrder::CHANGE_TITLE, payload, "Ada"); }, "39 09 41 64 61 00*53 01 02 EE"},
        {[&] {
             // Each item takes 20 bytes, and the slot given first is written last. For {3, 0x0102,
             // 1500} that is eight zeros, 01, the cell as 02 01, the price as DC 05 with six
             // zeros, then 03.
             s.send_my_offline_shop("Ada", 30004, 2, {{3, 0x0102, 1500}, {41, 5, 1}});
         },
         "3A 41 64 61 00*43 02 34 75 00 00 02 00*8 01 02 01 DC 05 00*6 03 00*8 01 05 00 01 00*7 29 EE"},
        {[&] { s.send_shop_search(search); }, "8F 00*44"},
        {[&] { s.send_switchbot(0, 3, Bytes(30, 1)); }, "AB 25 00*4 03 01*30 EE"},
        {[&] { s.send_switchbot(1, 3); }, "AB 07 00 00 00 01 03 EE"},
        {[&] { s.send_67_attr(10, 2, -1, 0x0102); }, "D0 0A 02 FF FF 02 01 EE"},
        {[&] { s.send_close_67_attr(); }, "D1 EE"},
        {[&] { s.send_dungeon(1, 9); }, "D5 01 09 00 00 00 EE"},
        {[&] { s.send_catch_king(2, 24); }, "A3 05 00 02 18 EE"},
        {[&] { s.send_catch_king(3); }, "A3 04 00 03 EE"},
        {[&] { s.send_buff_npc_create(1, "Ada", 1); }, "56 01 41 64 61 00*22 01 EE"},
        {[&] { s.send_buff_npc_action(1, 2, 3); }, "57 01 02 00 00 00 03 00*11 EE"},
        {[&] {
             // The one item is 01 03 02, and the 42 zeros after it are room for fourteen more of
             // three bytes. Like the captcha answer and the shop search, this packet ends without
             // a sequence byte.
             s.send_dragon_soul_refine(1, {{1, 0x0203}});
         },
         "CD 01 01 03 02 00*42"},
        {[&] { s.send_sash(1, 2, 3, 0x0405); }, "D3 01 00*5 02 03 05 04 00*12 EE"},
        {[&] { s.send_cube(1, 2, 3); }, "D8 01 02 00 00 00 03 00 00 00 EE"},

        // These don't fit, or belong elsewhere.
        {[&] { s.send_chat(std::string(65531, 'a')); }, ""},
        {[&] { s.send_whisper("Ada", std::string(65508, 'a')); }, ""},
        {[&] { s.send_switchbot(0, 3, Bytes(29)); }, ""},
        {[&] { s.send_shop_search(Bytes(45)); }, ""},
        {[&] { s.send_character_create(1, "Ada", 2); }, ""},
        {[&] { s.send_character_delete(1, "1234567"); }, ""},
    });
}

// The counterpart to the refusals above: creating and deleting a character work here, while chat
// sends nothing until the game is entered.
TEST_F(ClientPacketsTest, HaveTheirLayoutsAtTheSelection) {
    reach_selection();
    NetworkManager& s = *session;
    expect({
        {[&] { s.send_empire(2); }, "5A 02 EE"},
        {[&] { s.send_character_create(1, "Ada", 0x0102, 3); }, "04 01 41 64 61 00*22 02 01 03 00*4 EE"},
        {[&] { s.send_character_delete(1, "1234567"); }, "05 01 31 32 33 34 35 36 37 00 EE"},
        {[&] { s.send_character_select(1); }, "06 01 EE"},
        {[&] { s.send_chat("/safebox_password 4321"); }, ""},
    });
    EXPECT_TRUE(logged("=== DELETING CHARACTER slot=1 ==="));
    // The deletion is logged by its slot alone. The code typed for it must appear neither as text
    // nor as the hex bytes of a logged packet, and the same goes for the safebox password in the
    // refused chat line.
    for (const char* secret : {"31 32 33 34", "1234567", "4321"}) EXPECT_FALSE(logged(secret));
}

// The signal lets others tell a chosen exit from a lost connection, so it must fire for the
// commands that leave and for no others.
TEST_F(ClientPacketsTest, CommandsThatLeaveTheGameAreTold) {
    enter_game();
    std::vector<std::string> told;
    session->uscita_volontaria.connect(session, [&told](const std::string& command) { told.push_back(command); });
    // Three of the six are told. "/Logout" keeps its capital, "/quit now" loses its argument;
    // "logout" has no slash, and "/quiet" merely begins like a command.
    for (const char* line : {"/Logout", "logout", "/quit now", "/phase_selection", "/quiet", "/safebox_password 4321"})
        session->send_chat(line);
    EXPECT_EQ(told, (std::vector<std::string>{"/Logout", "/quit", "/phase_selection"}));
    // These are the bytes of "4321". In the game the line really is sent, so here the log of sent
    // packets has to hide it.
    EXPECT_FALSE(logged("34 33 32 31"));
}

}  // namespace
