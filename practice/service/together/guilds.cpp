/*
 * Keeps the guilds by number in _guilds, with copies of their members' data, and passes news to
 * those members who are in the game. begin puts the world's own guilds there first and lays the
 * saved ones over them; written turns all of them back into JSON. Characters come in through found
 * or join, both of which end in welcome, and go out through leave, which dissolves the guild if
 * its master goes. The first member is the master, so a guild may not stay in the map without
 * members.
 */
#include "practice/service/together/guilds.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/data/text_forms.h"
#include "engine/files/json.h"
#include "practice/service/naming.h"
#include "practice/service/say/guilds.h"
#include "practice/service/service.h"
#include "src/Network/guild_comandi.h"

namespace practice {

namespace {

// The four lowest bits, all set: allows then grants any right made up of them.
constexpr u8 ALL_RIGHTS = 15;

// ---- As it is saved. Members are known by their names, because neighbours are born anew with each start. ----

constexpr std::pair<const char*, int Guild::*> NUMBERS[] = {
    {"kingdom", &Guild::kingdom},
    {"level", &Guild::level},
    {"skill_points", &Guild::skill_points},
    {"power", &Guild::power},
};

Json state_of(const Guild& guild) {
    Json json = {{"name", guild.name}, {"exp", guild.exp}};
    // The same table serves read, so a number added there is both saved and restored.
    for (const auto& [name, number] : NUMBERS) json.set(name, guild.*number);
    json.set("skills", std::vector<int>(guild.skills.begin(), guild.skills.end()));
    std::vector<Json> members, applicants, grades, posts;
    for (const GuildMember& one : guild.members)
        members.push_back({{"name", one.name}, {"grade", one.grade}, {"general", one.general}, {"offer", one.offer}});
    for (const GuildMember& one : guild.applicants) applicants.push_back(one.name);
    for (const GuildGrade& grade : guild.grades) grades.push_back({{"name", grade.name}, {"rights", grade.rights}});
    for (const GuildPost& post : guild.posts)
        posts.push_back({{"id", post.id}, {"author", post.author}, {"text", post.text}});
    json.set("members", members);
    json.set("applicants", applicants);
    json.set("grades", grades);
    json.set("posts", posts);
    json.set("mark", to_base64(guild.mark.bytes));
    return json;
}

// Without its members.
void read(Guild& guild, const Json& json) {
    // What the JSON lacks keeps the value the guild has already, be it a default or one that begin
    // has set.
    guild.exp = json.get("exp", guild.exp);
    for (const auto& [name, number] : NUMBERS) guild.*number = json.get(name, guild.*number);
    for (size_t i = 0; i < guild.skills.size(); ++i) guild.skills[i] = json["skills"][i].as(u8(0));
    for (size_t i = 0; i < guild.grades.size(); ++i) {
        const Json grade = json["grades"][i];
        guild.grades[i] = {grade.get("name", guild.grades[i].name), grade.get("rights", guild.grades[i].rights)};
        // Older names such as "Master" for the first grade or "Grade 2" for i = 1 are emptied, so
        // that each client can use its own word.
        const std::string once_given = i == 0 ? "Master" : fill_text("Grade %d", i + 1);  // to all, in English
        if (guild.grades[i].name == once_given) guild.grades[i].name.clear();
    }
    // Pixels of the wrong size give an empty image, and then the mark from the world's own list
    // stays.
    if (Image mark = mark_of(from_base64(json.get("mark", "")).value_or(Bytes())); !mark.empty())
        guild.mark = std::move(mark);
    guild.posts.clear();
    for (const Json& post : json["posts"].items())
        guild.posts.push_back({post.get("id", 0u), post.get("author", ""), post.get("text", "")});
}

}  // namespace

// ---- One guild ----

Image mark_of(Bytes pixels) {
    // An image of 16 by 12 is made first only to learn how many bytes a mark must have.
    Image mark(16, 12);
    if (pixels.size() != mark.bytes.size()) return {};
    mark.bytes = std::move(pixels);
    return mark;
}

// Grade, general and offer keep their defaults, so whoever is added this way starts as a newcomer.
// Name and level are copies: came and has_risen have to renew the level.
GuildMember member_like(const Character& character) {
    return {
        .id = character.id,
        .name = character.name,
        .race = character.race,
        .level = character.level,
        .skill_group = character.skill_group,
    };
}

// The pointer leads into the vector of members and is lost as soon as somebody joins or leaves.
GuildMember* Guild::member(u32 character) { return find_in(members, character, &GuildMember::id); }

bool Guild::allows(u32 character, int right) {
    const GuildMember* one = member(character);
    // Grades count from 1 and the array from 0. All bits asked for must be there: rights 5 allow
    // 4, but not 6, as 5 & 6 is 4.
    return one && (grades[size_t(one->grade - 1)].rights & right) == right;
}

// Level 3 with exp 250 and 12 members makes 3000 + 25 + 12 = 3037; the division drops what is
// below ten.
u32 Guild::points() const { return u32(level) * 1000 + exp / 10 + u32(members.size()); }

// ---- All of them ----

void Guilds::begin(const Json& saved) {
    for (const auto& [name, people] : _service.world.guilds) {
        Guild& guild = add(name);
        if (_service.world.guild_marks.contains(name)) guild.mark = _service.world.guild_marks.at(name);
        for (const std::string& who : people) {
            Account& account = *_service.account_with(who);
            guild.kingdom = account.kingdom;
            join(guild, *account.character(who));
        }
    }
    for (const Json& json : saved.items()) {
        const std::string name = json.get("name", "");
        Guild* known = named(name);
        // named also returns a guild whose name merely looks alike, and a saved one must not be
        // poured into that, hence the exact comparison.
        Guild& guild = known && known->name == name ? *known : add(name);
        // The level has to be read before the members, because join measures the room by it: 32 at
        // level 1, 40 at level 5.
        read(guild, json);
        read_members(guild, json["members"]);
        for (const std::string& one : json.get("applicants", std::vector<std::string>()))
            if (Account* account = _service.account_with(one))
                guild.applicants.push_back(member_like(*account->character(one)));
    }
    // Guilds nobody is left in go before the next line, which takes front() of each. Whoever is
    // first then leads, even if the former master is gone.
    std::erase_if(_guilds, [](const auto& entry) { return entry.second.members.empty(); });
    for (auto& [id, guild] : _guilds) guild.members.front().grade = Guild::MASTER;
}

// Whoever is gone isn't one any more, and neighbours begin anew.
void Guilds::read_members(Guild& guild, const Json& saved) {
    for (const Json& one : saved.items()) {
        const std::string name = one.get("name", "");
        Account* account = _service.account_with(name);
        // join refuses whoever is in a guild already, so a name that is saved twice counts once.
        if (!account || account->kind->neighbour || !join(guild, *account->character(name))) continue;
        GuildMember& member = guild.members.back();
        // allows uses the grade as an index into the 15 grades, so it has to stay within 1 to 15.
        member.grade = std::clamp(one.get("grade", member.grade), Guild::MASTER, Guild::NEWCOMER);
        member.general = one.get("general", false);
        member.offer = one.get("offer", member.offer);
    }
}

Json Guilds::written() const {
    std::vector<Json> all;
    for (const auto& [id, guild] : _guilds) all.push_back(state_of(guild));
    return all;
}

Guild& Guilds::add(const std::string& name) {
    const u32 id = ++_last_id;  // never one that clients know as another's
    // A std::map leaves its other elements where they are, so references to guilds outlive the
    // adding of new ones.
    Guild& guild = _guilds[id];
    guild.id = id;
    guild.name = name;
    guild.grades.front().rights = ALL_RIGHTS;
    return guild;
}

Guild* Guilds::with_id(u32 id) {
    const auto found = _guilds.find(id);
    return found == _guilds.end() ? nullptr : &found->second;
}

// An exact match wins over any look-alike, even one with a lower number. Among several look-alikes
// the one with the highest number is returned, and null if there is none.
Guild* Guilds::named(const std::string& name) {
    Guild* found = nullptr;
    for (auto& [id, guild] : _guilds)
        if (guild.name == name) return &guild;
        else if (look_alike(guild.name, name)) found = &guild;
    return found;
}

Guild* Guilds::of(const Character& character) {
    for (auto& [id, guild] : _guilds)
        if (guild.member(character.id)) return &guild;
    return nullptr;
}

std::vector<Guild*> Guilds::all() {
    std::vector<Guild*> found;
    for (auto& [id, guild] : _guilds) found.push_back(&guild);
    return found;
}

Guild& Guilds::found(const std::string& name, Player& master) {
    // The founder must not be in a guild yet: unlike join, nothing here asks. His requests
    // elsewhere lapse, as he no longer needs them.
    withdraw_requests(master.character.id);
    Guild& guild = add(name);
    guild.kingdom = master.line.account->kingdom;
    guild.members.push_back(member_like(master.character));
    guild.members.front().grade = Guild::MASTER;
    for (GameMap* map : _service.maps()) map->tell_all(say::guild_names({&guild}));
    welcome(guild, master);
    return guild;
}

void Guilds::withdraw_requests(u32 character) {
    for (auto& [id, guild] : _guilds)
        std::erase_if(guild.applicants, [=](const GuildMember& one) { return one.id == character; });
}

bool Guilds::join(Guild& guild, Character& character) {
    if (of(character) || guild.members.size() >= guild.most_members()) return false;
    withdraw_requests(character.id);
    guild.members.push_back(member_like(character));
    Player* player = _service.find_player(character.name);
    // The newcomer is left out of these, since welcome sends him the full state. If he isn't in
    // the game, player is null and nobody is left out.
    tell(guild, say::guild_information(guild), player);
    tell(guild, say::guild_members(guild), player);
    if (!player) return true;
    tell(guild, say::guild_news(GuildNews::MEMBER_CAME, character.id), player);
    tell(guild, say::chat(say::INFORMATION, 0, character.name + " ^JOINS_GUILD*^"), player);
    welcome(guild, *player);
    return true;
}

void Guilds::welcome(Guild& guild, Player& newcomer) {
    tell_all_of(guild, newcomer);
    _service.guild_wars.tell_all(newcomer);
    newcomer.refresh_look();
    newcomer.hear(guild.name + ": ^GUILD_WELCOME*^");
}

void Guilds::leave(Guild& guild, u32 character, bool was_sent_away) {
    // The character must be a member. This is settled before anything is removed, because master()
    // is whoever stands first at that moment.
    const bool is_over = guild.master().id == character;
    hear(guild, guild.member(character)->name + (was_sent_away ? " ^SENT_FROM_GUILD*^" : " ^LEAVES_GUILD*^"));
    if (is_over) hear(guild, guild.name + ": ^GUILD_IS_OVER*^");
    // The wars end while the guild can still be found by its number, since end_all_of looks up its
    // name and tells its members.
    if (is_over) _service.guild_wars.end_all_of(guild.id);
    // A copy, because the members are about to be erased and the guild perhaps too.
    const std::vector<GuildMember> gone = is_over ? guild.members : std::vector{*guild.member(character)};
    // All removals are told before the first one is carried out, so those who go hear of them as
    // well.
    for (const GuildMember& one : gone) tell(guild, say::guild_news(GuildNews::MEMBER_REMOVED, one.id));
    for (const GuildMember& one : gone) std::erase_if(guild.members, [&](auto& other) { return other.id == one.id; });
    if (is_over) _guilds.erase(guild.id);
    else tell(guild, say::guild_information(guild));
    // The guild may be gone by now, so only the copies are used. Wars and look come last, when
    // these players no longer belong to it.
    for (const GuildMember& one : gone) {
        Player* player = _service.find_player(one.name);
        if (!player) continue;
        _service.guild_wars.tell_all(*player);
        player->refresh_look();
    }
}

// ---- What members hear ----

void Guilds::tell(const Guild& guild, const Bytes& packet, const Player* except) {
    // Members are looked up by name with each packet; those who aren't in the game are passed
    // over.
    for (const GuildMember& member : guild.members)
        if (const Player* player = _service.find_player(member.name); player && player != except)
            player->line.send(packet);
}

void Guilds::hear(const Guild& guild, const std::string& text) {
    tell(guild, say::chat(say::INFORMATION, 0, text));
}

void Guilds::tell_all_of(Guild& guild, Player& player) {
    using namespace say;
    for (const Bytes& packet :
         {guild_information(guild), guild_members(guild), guild_grades(guild), guild_board(guild), guild_skills(guild)})
        player.line.send(packet);
    // The list of members goes out first, then one message for each of them who is in the game
    // now, the player himself included.
    for (const GuildMember& member : guild.members)
        if (_service.find_player(member.name)) player.line.send(guild_news(GuildNews::MEMBER_CAME, member.id));
}

void Guilds::came(Player& player) {
    // Everybody gets the names, even if he is in no guild himself.
    player.line.send(say::guild_names(all()));
    Guild* guild = of(player.character);
    if (!guild) return;
    guild->member(player.character.id)->level = player.level;
    tell_all_of(*guild, player);
    tell(*guild, say::guild_members(*guild), &player);
    tell(*guild, say::guild_news(GuildNews::MEMBER_CAME, player.character.id), &player);
}

void Guilds::has_risen(const Player& player) {
    Guild* guild = of(player.character);
    if (!guild) return;
    guild->member(player.character.id)->level = player.level;
    tell(*guild, say::guild_members(*guild));
}

void Guilds::went(const Player& player) {
    if (const Guild* guild = of(player.character))
        tell(*guild, say::guild_news(GuildNews::MEMBER_WENT, player.character.id), &player);
}

}  // namespace practice
