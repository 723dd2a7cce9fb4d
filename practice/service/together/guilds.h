// The guilds of the practice world, and who is in which. They survive the service's end.
//
//     Guild& wolves = service.guilds.found("Wolves", player);
//     if (Guild* guild = service.guilds.of(player.character)) service.guilds.tell(*guild, say::guild_board(*guild));
//
// Those that `guilds` in practice/world.json lists are always there, with the neighbours who began them.
#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/data/image.h"
#include "practice/service/accounts.h"

namespace practice {

class PracticeService;
class Player;

struct GuildMember {
    u32 id = 0;  // the character's
    std::string name = {};
    int race = 0, level = 1, skill_group = 0;
    int grade = 15;
    bool general = false;
    u32 offer = 0;
};

GuildMember member_like(const Character& character);

struct GuildGrade {
    std::string name = {};  // empty: clients call it something in their language
    u8 rights = 0;          // see GuildComandi::Auth
};

struct GuildPost {
    u32 id = 0;
    std::string author = {}, text = {};
};

struct Guild {
    static constexpr int MASTER = 1, NEWCOMER = 15;
    static constexpr size_t MOST_POSTS = 12;

    u32 id = 0;
    std::string name = {};
    int kingdom = 0;
    int level = 1;
    u32 exp = 0;  // in hundreds
    std::array<GuildGrade, 15> grades = {};
    std::vector<GuildMember> members = {};     // the first one leads it
    std::vector<GuildMember> applicants = {};  // who would like to be one
    std::vector<GuildPost> posts = {};         // the newest first
    int skill_points = 1;
    std::array<u8, 12> skills = {};
    int power = 50;   // that its skills take
    Image mark = {};  // red and blue as its master's client has sent them; empty: none

    const GuildMember& master() const { return members.front(); }
    GuildMember* member(u32 character);
    bool allows(u32 character, int right);
    size_t most_members() const { return size_t(30 + 2 * level); }
    int most_power() const { return 80 + 20 * level; }
    u32 points() const;  // by which guilds are compared
};

Image mark_of(Bytes pixels);  // empty unless they are exactly one

class Guilds {
public:
    explicit Guilds(PracticeService& its_service) : _service(its_service) {}
    void begin(const Json& saved);
    Json written() const;

    Guild* with_id(u32 id);
    Guild* named(const std::string& name);  // or one that looks so
    Guild* of(const Character& character);
    std::vector<Guild*> all();

    Guild& found(const std::string& name, Player& master);
    bool join(Guild& guild, Character& character);  // false: he is in one already, or it is full
    void leave(Guild& guild, u32 character, bool was_sent_away = false);  // without its master it is over

    // ---- What members hear ----
    void tell(const Guild& guild, const Bytes& packet, const Player* except = nullptr);
    void hear(const Guild& guild, const std::string& text);
    void came(Player& player);  // into the game
    void has_risen(const Player& player);  // to another level
    void went(const Player& player);

private:
    void read_members(Guild& guild, const Json& saved);
    Guild& add(const std::string& name);
    void withdraw_requests(u32 character);
    void tell_all_of(Guild& guild, Player& player);
    void welcome(Guild& guild, Player& newcomer);

    PracticeService& _service;
    std::map<u32, Guild> _guilds;  // by number
    u32 _last_id = 0;
};

}  // namespace practice
