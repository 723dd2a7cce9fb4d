#include "src/Network/network_log.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/secrets.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/harmless.h"

namespace {

constexpr const char* DEBUG_LOG_PATH = "debug_output.txt";

// clang-format off
constexpr std::pair<u8, std::string_view> OPCODES[] = {
    {1, "CHARACTER_ADD"}, {2, "CHARACTER_DEL"}, {3, "MOVE"}, {4, "CHAT"}, {5, "SYNC_POSITION"}, {6, "LOGIN_SUCCESS"},
    {7, "LOGIN_FAILURE"}, {8, "PLAYER_CREATE_SUCCESS"}, {9, "PLAYER_CREATE_FAILURE"}, {10, "PLAYER_DELETE_SUCCESS"},
    {13, "STUN"}, {14, "DEAD"}, {16, "CHARACTER_POINTS"}, {17, "CHARACTER_POINT_CHANGE"}, {18, "CHANGE_SPEED"},
    {19, "CHARACTER_UPDATE"}, {20, "ITEM_DEL"}, {21, "ITEM_SET"}, {22, "ITEM_USE"}, {23, "ITEM_DROP"},
    {25, "ITEM_UPDATE"}, {26, "ITEM_GROUND_ADD"}, {27, "ITEM_GROUND_DEL"}, {28, "QUICKSLOT_ADD"}, {29, "QUICKSLOT_DEL"},
    {30, "QUICKSLOT_SWAP"}, {31, "ITEM_OWNERSHIP"}, {32, "LOGIN_SUCCESS_NEWSLOT"}, {34, "WHISPER"}, {36, "MOTION"},
    {38, "SHOP"}, {39, "EVENT_MANAGER"}, {40, "DUEL_START"}, {41, "PVP"}, {42, "EXCHANGE"}, {44, "PING"},
    {45, "SCRIPT"}, {46, "QUEST_CONFIRM"}, {47, "OFFLINE_SHOP"}, {48, "OFFLINE_SHOP_SIGN"}, {58, "TARGET_INFO"},
    {61, "MOUNT"}, {62, "OWNERSHIP"}, {63, "TARGET"}, {65, "WARP"}, {66, "CHESTDROP"}, {68, "KILL_LOG"},
    {72, "SKILL_LEVEL_OLD"}, {73, "SKILL_COOLTIME_END"}, {74, "MESSENGER"}, {75, "GUILD"}, {76, "SKILL_LEVEL_NEW"},
    {77, "PARTY_INVITE"}, {78, "PARTY_ADD"}, {79, "PARTY_UPDATE"}, {80, "PARTY_REMOVE"}, {81, "QUEST_INFO"},
    {83, "PARTY_PARAMETER"}, {84, "SAFEBOX_MONEY_CHANGE"}, {85, "SAFEBOX_SET"}, {86, "SAFEBOX_DEL"},
    {88, "SAFEBOX_SIZE"}, {89, "FISHING"}, {90, "EMPIRE"}, {93, "ITEMSHOP"}, {95, "REFINE_INFORMATION"},
    {99, "VIEW_EQUIP"}, {106, "TIME"}, {107, "CHANGE_NAME"}, {111, "WALK_MODE"}, {113, "MAIN_CHARACTER"},
    {114, "SPECIAL_EFFECT"}, {115, "NPC_POSITION"}, {117, "CHARACTER_UPDATE2"}, {118, "LOGIN_KEY"},
    {119, "REFINE_INFORMATION_NEW"}, {120, "CHARACTER_ADD2"}, {121, "CHANNEL"}, {122, "MALL_OPEN"},
    {123, "TARGET_UPDATE"}, {124, "TARGET_DELETE"}, {125, "TARGET_CREATE"}, {126, "AFFECT_ADD"}, {127, "AFFECT_REMOVE"},
    {128, "MALL_SET"}, {134, "DIG_MOTION"}, {135, "DAMAGE_INFO"}, {136, "CHAR_ADDITIONAL_INFO"},
    {137, "MAIN_CHARACTER3_BGM"}, {138, "MAIN_CHARACTER4_BGM_VOL"}, {141, "BANK"}, {148, "SUPPORT_SKILL"},
    {150, "AUTH_SUCCESS"}, {152, "HYBRIDCRYPT_KEYS"}, {153, "HYBRIDCRYPT_SDB"}, {154, "AUTH_SUCCESS_OPENID"},
    {171, "SWITCHBOT"}, {208, "SPECIFIC_EFFECT"}, {209, "DRAGON_SOUL_REFINE"}, {214, "CALENDAR_SYSTEM"}, {215, "SASH"},
    {220, "DROP_ITEM_SYSTEM"}, {224, "ELEMENTS_SPELL"}, {235, "EXCHANGE_LOG"}, {238, "CLIENT_CHECK"},
    {241, "MINI_GAME_CATCH_KING"}, {250, "KEY_AGREEMENT_COMPLETED"}, {251, "KEY_AGREEMENT"}, {252, "TIME_SYNC"},
    {253, "PHASE"}, {255, "HANDSHAKE"},
};
// clang-format on

constexpr std::pair<int, std::string_view> PHASES[] = {
    {0, "CLOSE"},
    {1, "HANDSHAKE"},
    {2, "LOGIN"},
    {3, "SELECT"},
    {4, "LOADING"},
    {5, "GAME"},
    {6, "DEAD"},
    {10, "AUTH"},
};

}  // namespace

void NetworkLog::open() {
    user_data.remove(DEBUG_LOG_PATH);
    _file = user_data.append(DEBUG_LOG_PATH);
    if (!_file) log_error("Failed to open log file: %s", user_data.absolute(DEBUG_LOG_PATH));
}

void NetworkLog::write(const std::string& message) {
    const LocalTime time = platform.local_time(platform.unix_time());
    const std::string day = fill_text("%04d-%02d-%02d", time.year, time.month, time.day);
    const std::string line = fill_text("[%sT%02d:%02d:%02d] %s", day, time.hour, time.minute, time.second, message);
    write_log({.text = line});
    _file << harmless(without_secrets(line)) << '\n';

    const i64 now = platform.milliseconds();
    if (now - _flushed_ms < 1000) return;
    _file.flush();
    _flushed_ms = now;
}

std::string opcode_name(u8 opcode) {
    const auto* found = std::ranges::find(OPCODES, opcode, &std::pair<u8, std::string_view>::first);
    return found == std::end(OPCODES) ? fill_text("UNKNOWN(0x%02X)", opcode) : "GC_" + std::string(found->second);
}

std::string phase_name(int phase) {
    const auto* found = std::ranges::find(PHASES, phase, &std::pair<int, std::string_view>::first);
    return found == std::end(PHASES) ? fill_text("UNKNOWN(%d)", phase) : std::string(found->second);
}

std::string _bytes_to_hex(BytesView data) {
    std::string text;
    for (const u8 byte : data) text += fill_text(text.empty() ? "%02X" : " %02X", byte);
    return text;
}
