// Chat, and the commands that are typed or sent as chat.
#include <algorithm>

#include "engine/core/find.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "practice/service/ailments.h"
#include "practice/service/answers.h"
#include "practice/service/crowd.h"
#include "practice/service/together/party.h"

namespace practice {

namespace answers {

namespace {

// Goes through the maps one by one, since each tells only those who are on it.
void tell_everybody(Player& player, const Bytes& line) {
    for (GameMap* map : player.map.service.maps()) map->tell_all(line);
}

// ---- Commands ----

void spend_stat_point(Player& player, const std::string& name) {
    // Each name leads to the field it raises, so a new stat needs only a line here.
    constexpr std::pair<std::string_view, int Character::*> STATS[] = {
        {"st", &Character::st},
        {"ht", &Character::ht},
        {"dx", &Character::dx},
        {"iq", &Character::iq},
    };
    const auto* stat = find_in(STATS, name, [](const auto& entry) { return entry.first; });
    if (!stat) return player.line.mistake("raises \"%s\"", name);
    if (player.character.stat_points == 0) return player.line.mistake("has no stat points");
    --player.character.stat_points;
    // The brackets are needed: ++ binds tighter than .* and would otherwise be applied to the
    // character and not to its stat.
    ++(player.character.*stat->second);
    player.refresh_points();
}

void set_pk_mode(Player& player, const std::string& mode) {
    // What can't be read becomes 0, and what lies outside is brought to the nearest end: 9 becomes
    // 4.
    player.character.pk_mode = std::clamp(read_number<int>(mode).value_or(0), 0, 4);
    player.refresh_look();
}

// The answer to both restart commands; the flag tells whether he rises in the village or where he
// lies.
void rise(Player& player, bool in_village) {
    if (player.dead()) player.rise(in_village);
    else player.line.mistake("wants to rise, but isn't dead");
}

// ---- Riding ----

void ride(Player& player, const std::string&) {
    if (player.dead()) return player.line.mistake("mounts, but is dead");
    player.ride(HORSE);
}

// 0 is no mount at all. Unlike mounting, this asks nothing about his being dead.
void dismount(Player& player, const std::string&) { player.ride(0); }

// One button does both.
void ride_or_dismount(Player& player, const std::string&) { player.mount ? dismount(player, "") : ride(player, ""); }

// ---- What game masters do; here everybody is one ----

// "/warp 584 505": in metres, of whatever map lies there.
void warp(Player& player, const std::string& place) {
    // Parted at the space: "584 505" is 584 m to the east and 505 m to the south.
    const auto [east, south] = halves(place);
    const auto x = read_number<float>(east), y = read_number<float>(south);
    // A half that can't be read becomes -1 and not 0, because 0 is a place one could mean.
    const Vec2 to = Vec2(x.value_or(-1), y.value_or(-1)) * METRE;
    // The first map whose area holds the place is taken, and the return ends the search there.
    for (const GameMap* map : player.map.service.maps())
        if (map->kind.area.contains(to)) return player.travel(map->kind.name, to);
    player.line.mistake("wants to go to \"%s\", where nothing is", place);
}

// "/item 401 20"
void make_item(Player& player, const std::string& wanted) {
    const auto [vnum, count] = halves(wanted);
    const auto& kinds = player.map.service.world.items;
    // An unreadable number is looked up as 0, and ends in the log unless there is such an item.
    const auto kind = kinds.find(read_number<u32>(vnum).value_or(0));
    if (kind == kinds.end()) return player.line.mistake("wants the item \"%s\", which isn't known here", wanted);
    // One piece if no count is given, and at most one full stack: where 200 is the most, "/item
    // 401 500" makes 200.
    const u32 pieces = u32(std::clamp(read_number<int>(count).value_or(1), 1, int(kind->second.most)));
    if (!player.take({&kind->second, pieces})) player.line.mistake("has no room for \"%s\"", wanted);
}

// "/mob 101 3"
void make_monsters(Player& player, const std::string& wanted) {
    constexpr int MOST = 50;
    const auto [vnum, count] = halves(wanted);
    const u32 kind = read_number<u32>(vnum).value_or(0);
    // Asked beforehand, so that the loop below only adds kinds the world knows.
    if (!player.map.service.world.monsters.contains(kind))
        return player.line.mistake("wants the monster \"%s\", which isn't known here", wanted);
    // "/mob 101" brings one and "/mob 101 80" brings 50; 0 or less brings none. For each one a
    // free place is sought anew, so that those already set down can count.
    for (int i = 0; i < std::min(read_number<int>(count).value_or(1), MOST); ++i)
        player.map.add_monster(kind, player.map.free_place(player.at, 5 * METRE));
}

// "/gold 3000000": so much he has then.
void own_gold(Player& player, const std::string& amount) {
    // Replaces what he had and adds nothing to it. Without a readable number he has none left.
    player.character.gold = read_number<u32>(amount).value_or(0);
    player.refresh_points();
}

// "/level 20"
void reach_level(Player& player, const std::string& level) {
    constexpr int HIGHEST = 120;
    // Each round gives just the experience that is missing for the next level, so the levels are
    // gained one after another in the usual way. It relies on gain_exp raising the level each
    // time. It can't lower one: at level 30, "/level 20" does nothing.
    while (player.level < std::min(read_number<int>(level).value_or(0), HIGHEST))
        player.gain_exp(player.character.next_exp() - player.character.exp);
}

// ---- For tries and pictures ----

// "/market 300": so many people come; "/market": they go.
void hold_market(Player& player, const std::string& size) {
    // The old crowd goes first in any case, so a second "/market 300" replaces the first and
    // doesn't add to it.
    for (Crowd* crowd : player.map.children<Crowd>()) crowd->free();
    // At most 1000 come. No number, 0 or less leaves it at sending the old ones away.
    if (const int people = std::min(read_number<int>(size).value_or(0), 1000); people > 0)
        player.map.add<Crowd>(player.map, people, player.at);
}

// "/notice The market opens!"
void give_notice(Player& player, const std::string& text) { tell_everybody(player, say::chat(say::NOTICE, 0, text)); }

// "/night", until "/day": for all who are on his map. It shows where the map has no air of its own.
void change_time(Player& player, const char* time) {
    // The word is passed on as it is, so the clients get "DayMode dark" or "DayMode light".
    for (Player* one : player.map.players()) one->tell_client(fill_text("DayMode %s", time));
}

// "/affect 3": that one works on him, or no longer does.
void toggle_affect(Player& player, const std::string& wanted) {
    constexpr int AN_HOUR = 3600;
    // Kept within 0 to 63: without a number it is 0, and 70 becomes 63.
    const int bit = std::clamp(read_number<int>(wanted).value_or(0), 0, 63);
    if (suffers(player, bit)) recover_from(player, bit);
    else suffer(player, bit, AN_HOUR);
}

// "/next_login silent": as service.h tells. A gate leads to the next one.
void spoil_next_login(Player& player, const std::string& how) {
    // This is kept in the service and not with the player, so it strikes whoever logs in next.
    auto& service = player.map.service;
    if (how == "silent") service.next_login = PracticeService::Login::is_ignored;
    else if (how == "lost") service.next_login = PracticeService::Login::ends_the_line;
    else service.refuse_next_login = how.empty() ? "SHUTDOWN" : how;
}

// "/lose_line": as if the network had failed.
void lose_line(Player& player, const std::string&) { player.line.hang_up(); }

// ---- Leaving ----

void choose_another_character(Player& player, const std::string&) {
    Line& line = player.line;  // outlives the player
    // After this the player may be gone, so only the line may be used from here on.
    line.leave_game();
    line.show_characters();
}

// Only tells the client to end; the line isn't hung up here, as "/logout" does.
void quit(Player& player, const std::string&) { player.tell_client("quit"); }

// Several words may lead to the same function, as the two for dismounting do. The small functions
// in between only add an argument that the table has no place for.
const Commands COMMANDS = {
    {"/affect", toggle_affect},
    {"/gold", own_gold},
    {"/item", make_item},
    {"/level", reach_level},
    {"/mob", make_monsters},
    {"/warp", warp},
    {"/market", hold_market},
    {"/next_login", spoil_next_login},
    {"/notice", give_notice},
    {"/day", [](Player& player, const std::string&) { change_time(player, "light"); }},
    {"/night", [](Player& player, const std::string&) { change_time(player, "dark"); }},
    {"/lose_line", lose_line},
    {"/ride", ride_or_dismount},
    {"/user_horse_ride", ride},
    {"/user_horse_back", dismount},
    {"/unmount", dismount},
    {"/stat", spend_stat_point},
    {"/pkmode", set_pk_mode},
    {"/restart_here", [](Player& player, const std::string&) { rise(player, false); }},
    {"/restart_town", [](Player& player, const std::string&) { rise(player, true); }},
    {"/phase_select", choose_another_character},
    {"/logout", [](Player& player, const std::string&) { player.line.hang_up(); }},
    {"/quit", quit},
};

void run_command(Player& player, const std::string& text) {
    // Parted at the first space only: "/item 401 20" gives the word "/item", with its stroke, and
    // "401 20", which the command takes apart itself.
    const auto [word, argument] = halves(text);
    // Asked of Commands as a whole and not of the table above, so words from other tables, such as
    // "/skillup", can be found too. Null if nobody knows the word.
    const Commands::Run run = Commands::named(word);
    if (!run) {
        player.hear("^UNKNOWN_COMMAND*^");
        return player.line.mistake("gives the unknown command %s", word);
    }
    run(player, argument);
}

// ---- Chat ----

// More than anybody types; the client reads no line longer than its packets.
bool too_long(Player& player, const std::string& said) {
    // Counted in bytes, not in letters: 1000 still pass, 1001 are dropped and logged.
    constexpr size_t MOST = 1000;
    if (said.size() > MOST) player.line.mistake("says %d bytes at once", said.size());
    return said.size() > MOST;
}

// The line already bears his name, as chat put it together.
void tell_party(Player& player, const std::string& line) {
    if (const Party* party = Party::of(player)) party->tell(say::chat(say::PARTY, player.vid, line));
    else player.hear("^NO_PARTY*^");
}

void tell_guild(Player& player, const std::string& line) {
    // The guild is found by his character, and the guilds pass the line on to its members.
    Guilds& guilds = player.map.service.guilds;
    if (const Guild* guild = guilds.of(player.character)) guilds.tell(*guild, say::chat(say::GUILD, player.vid, line));
    else player.hear("^GUILD_NONE*^");
}

struct Chat : Packet<5> {
    u8 type = at(3);
    std::string said = text(4, length());
};
void chat(Player& player, const Chat& p) {
    // Comes first, so it holds for commands as well as for talk.
    if (too_long(player, p.said)) return;
    // Before the type is looked at: a command works in whatever chat it is typed, and is never
    // said aloud.
    if (p.said.starts_with("/")) return run_command(player, p.said);
    const std::string line = player.name + " : " + p.said;
    switch (p.type) {
        // Talk goes to his own map only.
        case say::TALK: return player.map.tell_all(say::chat(p.type, player.vid, line));
        case say::PARTY: return tell_party(player, line);
        case say::GUILD: return tell_guild(player, line);
        // Goes to each map, also to those where his VID means nothing, so 0 stands in its place,
        // as with a notice.
        case say::SHOUT: return tell_everybody(player, say::chat(p.type, 0, line));
        default: player.line.mistake("talks to nobody, with chat type %d", p.type);
    }
}

struct Whisper : Packet<28> {
    // 25 bytes for the name, from 3 to 27, and the words follow right after it.
    std::string to = text(3, 25);
    std::string said = text(28, length());
};
void whisper(Player& player, const Whisper& p) {
    const std::string SUPPORT = "[QW]Support";  // every client has it among its contacts
    if (too_long(player, p.said)) return;
    // Answered at once, before anybody of that name is looked for.
    if (p.to == SUPPORT) return player.line.send(say::whisper(SUPPORT, "^SUPPORT_SAYS*^"));
    PracticeService& service = player.map.service;
    // Sought in the whole service, so the two needn't be on the same map.
    const Player* other = service.find_player(service.called(p.to));
    // The other one gets the sender's name with the words. The sender hears something back only if
    // nobody was found.
    if (other) other->line.send(say::whisper(player.name, p.said));
    else player.line.send(say::nobody_to_whisper_to(p.to));
}

}  // namespace

const Answers TALK = {{CG_CHAT, chat}, {CG_WHISPER, whisper}};

}  // namespace answers

}  // namespace practice
