// Chat, and the commands that are typed or sent as chat.
#include <algorithm>

#include "engine/files/json.h"
#include "practice/service/answers.h"
#include "practice/service/crowd.h"
#include "practice/service/service.h"

namespace practice {

namespace answers {

namespace {

constexpr int TALK_TYPE = 0, COMMAND_TYPE = 5, SHOUT_TYPE = 6;

// ---- Commands ----

void spend_stat_point(Player& player, const std::string& name) {
    constexpr std::pair<std::string_view, int Character::*> STATS[] = {
        {"st", &Character::st},
        {"ht", &Character::ht},
        {"dx", &Character::dx},
        {"iq", &Character::iq},
    };
    const auto stat = std::ranges::find(STATS, name, [](const auto& entry) { return entry.first; });
    if (stat == std::end(STATS)) return player.line.mistake("raises \"%s\"", name);
    if (player.character.stat_points == 0) return player.line.mistake("has no stat points");
    --player.character.stat_points;
    ++(player.character.*stat->second);
    player.refresh_points();
}

void learn_skill(Player& player, const std::string& number) {
    constexpr int MOST = 20;
    constexpr int OF_A_CLASS = 30, OF_A_GROUP = 15, IN_A_GROUP = 6;
    Character& character = player.character;
    const int first = character.race % 4 * OF_A_CLASS + (character.skill_group - 1) * OF_A_GROUP + 1;
    const int skill = Json(number).as(0);
    if (skill < first || skill >= first + IN_A_GROUP) return player.line.mistake("can't learn skill \"%s\"", number);
    if (character.skill_points == 0) return player.line.mistake("has no skill points");
    int& level = character.skills[skill];
    if (level == MOST) return;
    ++level;
    --character.skill_points;
    player.line.send(say::skills(character));
    player.refresh_points();
}

void set_pk_mode(Player& player, const std::string& mode) {
    player.character.pk_mode = std::clamp(Json(mode).as(0), 0, 4);
    player.refresh_look();
}

void rise(Player& player, bool in_town) {
    if (player.dead()) player.rise(in_town);
    else player.line.mistake("wants to rise, but isn't dead");
}

// ---- Riding ----

void ride(Player& player, const std::string&) {
    if (player.dead()) return player.line.mistake("mounts, but is dead");
    player.mount = HORSE;
    player.refresh_look();
}

void dismount(Player& player, const std::string&) {
    player.mount = 0;
    player.refresh_look();
}

// ---- For tries and pictures ----

// "/market 300": so many people come; "/market": they go.
void hold_market(Player& player, const std::string& size) {
    for (Crowd* crowd : player.map.children<Crowd>()) crowd->free();
    if (const int people = std::min(Json(size).as(0), 1000); people > 0)
        player.map.add<Crowd>(player.map, people, player.at);
}

// "/affect 21": that one works on him, or no longer does.
void toggle_affect(Player& player, const std::string& bit) {
    player.affects ^= u64(1) << std::clamp(Json(bit).as(0), 0, 63);
    player.refresh_look();
}

// "/next_login silent": as service.h tells. A gate leads to the next one.
void spoil_next_login(Player& player, const std::string& how) {
    auto& service = player.map.service;
    if (how == "silent") service.next_login = PracticeService::Login::is_ignored;
    else if (how == "lost") service.next_login = PracticeService::Login::ends_the_line;
    else service.refuse_next_login = how.empty() ? "SHUTDOWN" : how;
}

// ---- Leaving ----

void choose_another_character(Player& player, const std::string&) {
    Line& line = player.line;  // outlives the player
    line.leave_game();
    line.show_characters();
}

void quit(Player& player, const std::string&) { player.line.send(say::chat(COMMAND_TYPE, 0, "quit")); }

struct Command {
    std::string_view word;
    void (*run)(Player& player, const std::string& argument);
};
constexpr Command COMMANDS[] = {
    {"/affect", toggle_affect},
    {"/market", hold_market},
    {"/next_login", spoil_next_login},
    {"/ride", ride},
    {"/user_horse_ride", ride},
    {"/user_horse_back", dismount},
    {"/unmount", dismount},
    {"/stat", spend_stat_point},
    {"/skillup", learn_skill},
    {"/pkmode", set_pk_mode},
    {"/restart_here", [](Player& player, const std::string&) { rise(player, false); }},
    {"/restart_town", [](Player& player, const std::string&) { rise(player, true); }},
    {"/phase_select", choose_another_character},
    {"/logout", [](Player& player, const std::string&) { player.line.hang_up(); }},
    {"/quit", quit},
};

void run_command(Player& player, const std::string& text) {
    const size_t blank = std::min(text.find(' '), text.size());
    const std::string word = text.substr(0, blank);
    const auto* command = std::ranges::find(COMMANDS, word, &Command::word);
    if (command == std::end(COMMANDS)) return player.line.mistake("gives the unknown command %s", word);
    command->run(player, text.substr(std::min(blank + 1, text.size())));
}

// ---- Chat ----

// More than anybody types; the client reads no line longer than its packets.
bool too_long(Player& player, const std::string& said) {
    constexpr size_t MOST = 1000;
    if (said.size() > MOST) player.line.mistake("says %d bytes at once", said.size());
    return said.size() > MOST;
}

struct Chat : Packet<5> {
    u8 type = at(3);
    std::string said = text(4, length());
};
void chat(Player& player, const Chat& p) {
    if (too_long(player, p.said)) return;
    if (p.said.starts_with("/")) return run_command(player, p.said);
    const Bytes line = say::chat(p.type, player.vid, player.name + " : " + p.said);
    if (p.type == TALK_TYPE) return player.map.tell_all(line);
    if (p.type != SHOUT_TYPE) return player.line.mistake("talks to nobody, with chat type %d", p.type);
    for (GameMap* map : player.map.service.maps()) map->tell_all(line);
}

struct Whisper : Packet<28> {
    std::string to = text(3, 25);
    std::string said = text(28, length());
};
void whisper(Player& player, const Whisper& p) {
    if (too_long(player, p.said)) return;
    if (const Player* other = player.map.service.find_player(p.to)) other->line.send(say::whisper(player.name, p.said));
    else player.line.send(say::nobody_to_whisper_to(p.to));
}

}  // namespace

const PacketTable<Player> TALK = {{231, chat}, {19, whisper}};

}  // namespace answers

}  // namespace practice
