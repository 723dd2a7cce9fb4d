// What stands ready beside the session, though nothing calls it.
#include "engine/files/user_data.h"
#include "src/Network/config.h"
#include "src/Network/opcodes.h"
#include "src/Spare/Network/cipher_manager.h"
#include "src/Spare/Network/login_manager.h"
#include "src/Spare/Network/packet_reader.h"
#include "src/Spare/Network/packet_writer.h"
#include "tests/kit/user_data_test.h"

namespace {

class SparePartsTest : public UserDataTest {};

TEST_F(SparePartsTest, OpcodesHaveNames) {
    the_tree.add_services<Opcodes>();
    EXPECT_NE(root.child("Opcodes"), nullptr);
    EXPECT_EQ(Opcodes::get_opcode_name(GC_PING), "GC_PING");
    // An unknown opcode is told in hexadecimal, an unknown phase in decimal.
    EXPECT_EQ(Opcodes::get_opcode_name(5), "UNKNOWN(0x05)");
    EXPECT_EQ(Opcodes::get_phase_name(PHASE_AUTH), "AUTH");
    EXPECT_EQ(Opcodes::get_phase_name(PHASE_TEEN), "UNKNOWN(11)");
}

TEST_F(SparePartsTest, PacketsReadAsTheyWereWritten) {
    PacketWriter out(7);
    out.write_sbyte(-1).write_uint16(65535).write_int32(-2).write_int64(i64(1) << 40).write_float(0.5);
    // The fixed string gives its last byte to the closing zero, so "abcd" in four bytes comes back
    // as "abc". The 2 written next is the length that read_prefixed_string expects before its
    // text.
    out.write_fixed_string("abcd", 4).write_uint16(2).write_bytes(as_bytes("\xE8!"));
    const Bytes packet = out.get_packet();
    EXPECT_EQ(packet[0], packet.size());
    EXPECT_EQ(packet[1], 7);

    // Reading starts at 2, behind the length and the opcode. The reads below follow the order of
    // the writes, but with the other sign in places: 65535 comes back as -1, and -2 as 0xFFFFFFFE.
    PacketReader in(packet, 2);
    EXPECT_EQ(in.read_sbyte(), -1);
    // Peeking doesn't move on, so the next line reads the same two bytes.
    EXPECT_EQ(in.peek_uint16(), 65535);
    EXPECT_EQ(in.read_int16(), -1);
    EXPECT_EQ(in.read_uint32(), 0xFFFFFFFE);
    EXPECT_EQ(in.read_uint64(), i64(1) << 40);
    EXPECT_EQ(in.read_float(), 0.5);
    EXPECT_EQ(in.read_fixed_string(4), "abc");
    // The dump starts at the place reached so far and doesn't move it either: the low byte of the
    // length comes first, then its high byte and the text.
    EXPECT_EQ(in.get_hex_dump(3), "02 00 E8 ... (1 more bytes)");
    EXPECT_EQ(in.read_prefixed_string(), "\u00E8!");  // Latin-1
    EXPECT_FALSE(in.has_data());
    // Reading past the end gives 0 and a line in the log instead of failing.
    EXPECT_EQ(in.read_uint32(), 0);
    EXPECT_TRUE(logged("PacketReader: Not enough data: need 4 bytes, have 0 remaining"));

    // Up to 255 bytes in all, one byte holds the length: 253 + 2 = 255. Beyond that a 0 comes
    // first and two bytes follow, low one first, so 254 bytes of data make 258, written as 2, 1.
    const struct {
        size_t data, packet;
        Bytes head;
    } sizes[] = {{0, 2, {2, 7}}, {253, 255, {255, 7}}, {254, 258, {0, 2, 1, 7}}, {65531, 65535, {0, 255, 255, 7}}};
    for (const auto& [data, size, head] : sizes) {
        const Bytes whole = PacketWriter(7).write_zeros(data).get_packet();
        ASSERT_EQ(whole.size(), size);
        EXPECT_TRUE(std::equal(head.begin(), head.end(), whole.begin()));
    }
    // 65532 + 4 = 65536 no longer fits into two bytes, so no packet is made. The data itself stops
    // at 65535, and a further byte is not taken.
    EXPECT_TRUE(PacketWriter(7).write_zeros(65532).get_packet().empty());
    EXPECT_EQ(PacketWriter(7).write_zeros(65535).write_byte(1).get_data_length(), 65535u);
}

TEST_F(SparePartsTest, CipherGoesOnWithEveryRun) {
    CipherManager cipher;
    Bytes run(64), next(64);
    cipher.encrypt(run);
    EXPECT_EQ(run, Bytes(64));  // not before it is activated
    // The key material must be exactly 256 bytes, as many as prepare() gives. A cipher already
    // active refuses to be activated again.
    EXPECT_FALSE(cipher.activate(true, Bytes(255)));
    EXPECT_EQ(cipher.prepare().size(), 256u);
    ASSERT_TRUE(cipher.activate(true, Bytes(256, 1)));
    EXPECT_FALSE(cipher.activate(true, Bytes(256, 1)));
    EXPECT_NE(cipher.get_encode_algorithm(), CipherAlgorithm::DEFAULT);
    // Both runs begin as the same zeros and end up different, because the second goes on where the
    // first stopped. Both sides therefore have to process all bytes in order.
    cipher.encrypt(run);
    cipher.encrypt(next);
    EXPECT_NE(run, Bytes(64));
    EXPECT_NE(run, next);
}

TEST_F(SparePartsTest, ConfigKeepsWhatTheFileSays) {
    // Without a file the result is empty, with no defaults. Once there is one, values it lacks are
    // filled in, such as the height of 720, and a quoted port stays a text.
    EXPECT_EQ(Config::load_config().size(), 0u);
    user_data.write("config.ini", "[display]\nwidth=800\n[network]\nport=\"12\"\n[other]\nkey=1\n");
    const Json edited = Config::load_config();
    EXPECT_EQ(edited["window_width"], Json(800));
    EXPECT_EQ(edited["window_height"], Json(720));
    EXPECT_EQ(edited["port"], Json("12"));
    // Saving writes the defaults and not what was loaded: the width is 1280 again, and the section
    // it doesn't know is gone.
    Config::save_config();
    EXPECT_EQ(Config::load_config()["window_width"], Json(1280));
    EXPECT_EQ(user_data.read_text("config.ini").find("other"), std::string::npos);
}

TEST_F(SparePartsTest, LoginPhasesHaveNames) {
    LoginManager& login = root.add<LoginManager>();
    std::string told;
    login.login_phase_changed.connect(&login, [&told](const std::string& phase) { told += phase; });
    login.character_selected.connect(&login, [&](int slot) { told += " " + std::to_string(slot); });
    login.set_phase(9);
    login.select_character(2);
    EXPECT_EQ(told, "Sconosciuto 2");
    EXPECT_EQ(login.get_phase_name(), "Caricamento");
    login.reset();
    EXPECT_EQ(login.get_phase(), LoginManager::DISCONNECTED);
}

}  // namespace
