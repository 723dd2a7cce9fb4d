// From the handshake to the game.
#include <algorithm>
#include <utility>

#include "engine/platform/platform.h"
#include "practice/service/answers.h"
#include "practice/service/naming.h"
#include "practice/service/say/bonuses.h"
#include "practice/service/say/guilds.h"
#include "practice/service/service.h"
#include "practice/service/story.h"
#include "practice/service/together/friends.h"
#include "practice/service/together/marriage.h"
#include "practice/service/village/biologist.h"
#include "practice/service/village/companion.h"
#include "practice/service/village/dungeon_run.h"
#include "src/Network/build_settings.h"

namespace practice {

namespace answers {

namespace {

// ---- The client's clock ----

struct Handshake : Packet<13> {
    u32 value = at(1);
    u32 client_time = at(5);
};
void shake_hands(Line& line, const Handshake& p) { line.hand_shaken(p.value, p.client_time); }

struct MarkLogin : Packet<9> {};
// Such a client goes from the handshake straight to the login phase, without authenticating in
// between.
void come_for_marks(Line& line, const MarkLogin&) {
    line.for_marks = true;
    line.enter_phase(PHASE_LOGIN);
}

struct Pong : Packet<1> {};
void pong(Line& line, const Pong&) { line.pong(); }

// ---- Logging in ----

void refuse(Line& line, const std::string& status) {
    line.mistake("login refused: %s", status);
    line.send(packet_of(GC_LOGIN_FAILURE, fixed_text<9>(status)));
}

// What a script wants to go wrong; true: it has.
bool goes_wrong(Line& line) {
    using enum PracticeService::Login;
    // Both wishes of a script are taken out as they are read, so each spoils one login. A refusal
    // returns before next_login is read, which then waits for the login after it.
    if (const auto status = std::exchange(line.service.refuse_next_login, {})) return refuse(line, *status), true;
    const auto login = std::exchange(line.service.next_login, is_answered);
    if (login == ends_the_line) line.hang_up();
    // Whatever is neither is_answered nor ends_the_line leaves the client without any answer,
    // since the callers stop here too.
    return login != is_answered;
}

// The account, if the password is right.
Account* check_login(Line& line, const std::string& name, const std::string& password) {
    // This comes before the password is looked at, so a script's wish also spoils a login that
    // would have been right.
    if (goes_wrong(line)) return nullptr;
    Account* account = line.service.account(name);
    if (account && account->kind->password == password) return account;
    refuse(line, account ? "WRONGPWD" : "NOID");
    return nullptr;
}

// Byte 0 is the packet's number; the name fills 1 to 31, the password 32 to 48, and the keys begin
// at 49.
struct Login3 : Packet<259> {
    std::string name = text(1, 31);
    std::string password = text(32, 17);
    TeaEncryption::Key client_keys = at(49);
};
// The login key is made for this account together with the client's keys. The client has to show
// both again in Login2, where account_of looks the account up by them.
void authenticate(Line& line, const Login3& p) {
    Account* account = check_login(line, p.name, p.password);
    if (account) line.send(packet_of(GC_AUTH_SUCCESS, line.service.new_login_key(*account, p.client_keys), u8(1)));
}

// The account is put into the line first, because hang_up_others is given nothing but the line.
void welcome(Line& line, Account& account) {
    line.account = &account;
    line.service.hang_up_others(line);
    line.show_characters();
}

struct Login2 : Packet<52> {
    std::string name = text(1, 31);
    u32 login_key = at(32);
    TeaEncryption::Key client_keys = at(36);
};
void log_in_by_key(Line& line, const Login2& p) {
    // The keys are answered before anything can fail, so a refusal too goes out after that answer.
    line.answer_client_keys(p.client_keys);
    if (goes_wrong(line)) return;
    Account* account = line.service.account_of(p.login_key, p.client_keys);
    // The key alone is not enough: the name must be that of the account it was made for. An
    // unknown key and a wrong name get the same answer.
    if (account && account->name == p.name) welcome(line, *account);
    else refuse(line, "BESAMEKEY");
}

struct Login : Packet<49> {
    std::string name = text(1, 31);
    std::string password = text(32, 17);
};
// The way in without a login key: name and password are checked here, and no client keys are
// exchanged.
void log_in(Line& line, const Login& p) {
    if (Account* account = check_login(line, p.name, p.password)) welcome(line, *account);
}

// ---- Characters ----

struct Kingdom : Packet<2> {
    u8 number = at(1);
};
// The account is used unchecked, as welcome has set it before a client gets to choose. A number
// other than 1 to 3 changes nothing and gets no answer.
void choose_kingdom(Line& line, const Kingdom& p) {
    if (p.number < 1 || p.number > 3) return line.mistake("chooses kingdom %d", p.number);
    line.account->kingdom = p.number;
    line.send(say::kingdom(p.number));
}

// Null means that there is no such slot, and the mistake is noted already. A slot that exists may
// still be empty, so callers have to check both the pointer and what it points to. With five
// characters to an account, 4 is the last slot.
std::unique_ptr<Character>* slot_of(Line& line, u8 slot) {
    if (slot < line.account->characters.size()) return &line.account->characters[slot];
    line.mistake("names character slot %d", slot);
    return nullptr;
}

struct Create : Packet<34> {
    u8 slot = at(1);
    std::string name = text(2, 25);
    u16 race = at(27);
    u8 shape = at(29);
};
void create_character(Line& line, const Create& p) {
    constexpr int OTHER = 0, NAME_TAKEN = 1;
    // Hides the refuse for logins in this function: the client gets another packet with a mere
    // number, and the words go only into the noted mistake.
    const auto refuse = [&](int reason, std::string_view why) {
        line.mistake("can't create \"%s\": %s", p.name, why);
        line.send(packet_of(GC_PLAYER_CREATE_FAILURE, u8(reason)));
    };
    std::unique_ptr<Character>* slot = slot_of(line, p.slot);
    if (!slot || *slot) return refuse(OTHER, "the slot isn't free");
    if (!fits_somebody(p.name) || p.race > 7 || p.shape > 1) return refuse(OTHER, "no such name, race or shape");
    // The one refusal with a reason of its own; for all else the client hears OTHER.
    if (line.service.name_taken(p.name)) return refuse(NAME_TAKEN, "the name is taken");

    const auto& first_items = line.service.world.first_items;
    // Races 0 to 3 and 4 to 7 repeat the four classes with the other sex: WARRIOR is 0 and
    // WARRIOR_WOMAN 4, and both give 0. A class without a list in the world begins with no items.
    const size_t kind = p.race % 4;
    const std::vector<u32> items = kind < first_items.size() ? first_items[kind] : std::vector<u32>();
    *slot = new_character(line.service.world, {.name = p.name, .race = p.race, .items = items});
    (*slot)->shape = p.shape;
    // Saved before the client hears of it.
    line.service.save();
    line.send(say::character_created(p.slot, **slot, line.service.core_of(**slot)));
}

struct Delete : Packet<10> {
    u8 slot = at(1);
    std::string code = text(2, 8);
};
// A slot that is empty or doesn't exist gets the same answer as a wrong code.
void delete_character(Line& line, const Delete& p) {
    std::unique_ptr<Character>* slot = slot_of(line, p.slot);
    if (!slot || !*slot || p.code != line.account->kind->delete_code)
        return line.send(packet_of(GC_CHARACTER_DELETE_WRONG_SOCIAL_ID));
    // Guild and markets are told while the character still exists, for both need it to find what
    // is his; the reset below destroys it.
    Guilds& guilds = line.service.guilds;
    if (Guild* guild = guilds.of(**slot)) guilds.leave(*guild, (*slot)->id);
    line.service.markets.forget(**slot);
    slot->reset();
    line.service.save();
    line.send(packet_of(GC_PLAYER_DELETE_SUCCESS));
}

struct Select : Packet<2> {
    u8 slot = at(1);
};
void select_character(Line& line, const Select& p) {
    const std::unique_ptr<Character>* slot = slot_of(line, p.slot);
    if (!slot || !*slot) return line.mistake("selects the empty slot %d", p.slot);
    Character& character = **slot;
    // A line belongs to one map, and a character can only be played over a line of the map where
    // he is.
    if (character.map != line.map->kind.name)
        return line.mistake("selects %s here, who is on %s", character.name, character.map);
    // From here on the line has a player, but he joins the map only in enter_game, when his client
    // has loaded.
    line.player = std::make_unique<Player>(line, character, *line.map, line.service.new_vid());
    line.enter_phase(PHASE_LOADING);
    line.send(say::main_character(*line.player, line.account->kingdom));
    line.send(say::field_music(*line.player, line.account->kingdom));
    line.player->refresh_points();
    line.send(say::skills(character));
}

// ---- While the client loads ----

struct Version : Packet<67> {
    std::array<std::string, 2> version = {text(1, 33), text(34, 33)};
};
// Another version is only noted; the client may go on.
void check_version(Line& line, const Version& p) {
    const auto& [program, stamp] = build_settings.client_version;
    if (p.version != build_settings.client_version)
        line.mistake("is version %s %s, not %s %s", p.version[0], p.version[1], program, stamp);
}

// His client keeps what it knows through every gate, and what ended on his way has never reached it. So it forgets all
// that first. His party tells him of itself.
void tell_of_others(Player& player) {
    PracticeService& service = player.map.service;
    player.line.send(packet_of(GC_PARTY_REMOVE, player.character.id));
    player.line.send(say::guild_news(GuildNews::MEMBER_REMOVED, player.character.id));
    service.guilds.came(player);
    service.guild_wars.tell_all(player);
    meet_friends(player);
    recall_marriage(player);
}

struct Enter : Packet<2> {};
// Line.player is there because select_character makes it before it enters the loading phase, the
// only one in which this packet is answered.
void enter_game(Line& line, const Enter&) {
    Player& player = *line.player;
    line.enter_phase(PHASE_GAME);
    line.send(packet_of(GC_TIME, u32(platform.unix_time())));
    for (const auto& [cell, item] : player.character.bag.items()) line.send(say::cell(cell, &item));
    for (const auto& [place, bag] : player.character.storages)
        for (const auto& [cell, item] : bag.items()) line.send(say::cell(cell, &item, place));
    for (int i = 0; i < std::ssize(player.character.quickslots); ++i)
        line.send(say::quickslot(i, player.character.quickslots[i]));
    // His place is settled before he joins, so that nobody sees him at the old one first.
    player.at = line.map->place_beside_others(player.at);
    line.map->join(player);
    tell_of_others(player);
    line.service.markets.tell_sales(player);
    // On map_b2 this tells his stories "reached map_b2". It happens at every arrival, not only the
    // first.
    line.add<Stories>(player).done("reached " + line.map->kind.name);
    recall_companion(player);
    line.send(say::bonus_sets(line.service.world));
    line.send(say::drawing(drawing_of(player).cells));
    tell_research(player);
    player.tell_client("MiniGameCatchKing 1");  // one plays cards here
    // Only somebody who has no playing time yet is shown the first steps.
    if (player.character.minutes == 0) {
        player.hear("^FIRST_KEYS*^");
        player.hear("^FIRST_STEPS*^");
    }
    // This has to stay last: the player may be gone afterwards, and nothing may use him any more.
    DungeonRun::arrive(player);  // may end this player
}

}  // namespace

// One table for each phase, so the functions can rely on what the phase before has set up. The
// header declares them extern; without that, const tables would be visible in this file alone.
const PacketTable<Line> HANDSHAKE = {{CG_MARK_LOGIN, come_for_marks}, {CG_HANDSHAKE, shake_hands}};
const PacketTable<Line> AUTHENTICATION = {{CG_LOGIN3, authenticate}};
const PacketTable<Line> LOGIN = {{CG_LOGIN2, log_in_by_key}, {CG_LOGIN, log_in}};
// All of these use line.account without a check, which welcome sets before it shows the
// characters.
const PacketTable<Line> SELECTION = {
    {CG_EMPIRE, choose_kingdom},
    {CG_CHARACTER_CREATE, create_character},
    {CG_CHARACTER_DELETE, delete_character},
    {CG_CHARACTER_SELECT, select_character},
};
const PacketTable<Line> LOADING = {{CG_CLIENT_VERSION, check_version}, {CG_ENTERGAME, enter_game}};
const PacketTable<Line> ANY_PHASE = {{CG_PONG, pong}};

}  // namespace answers

}  // namespace practice
