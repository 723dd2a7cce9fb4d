// "/war Old Oars 1" declares a war on that guild, "/war Old Oars" accepts the one that it has declared, and "/nowar Old
// Oars" doesn't. Only masters may.
#include "engine/text/numbers.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"
#include "practice/service/together/questions.h"

namespace practice {

namespace answers {

namespace {

// What that guild's master asks the other one's.
std::string war_by(u32 guild) { return fill_text("war by %d", guild); }

Guild* guild_led_by(Player& player) {
    Guild* guild = player.map.service.guilds.of(player.character);
    if (guild && guild->master().id == player.character.id) return guild;
    player.hear(guild ? "^GUILD_NOT_ALLOWED*^" : "^GUILD_NONE*^");
    return nullptr;
}

// The war that `other` has declared on the player's guild.
GuildWar* declared_war(const Player& player, const Guild* other) {
    GuildWar* war = other ? player.map.service.guild_wars.between(other->id, player.guild()) : nullptr;
    return war && !war->runs && war->guilds[0] == other->id ? war : nullptr;
}

// Both may declare it at once: then both want it.
void declare(Player& player, const Guild& own, const std::string& name, int type) {
    PracticeService& service = player.map.service;
    const Guild* other = service.guilds.named(name);
    if (!other || other == &own) return player.hear("^GUILD_UNKNOWN*^");
    GuildWar* declared = declared_war(player, other);
    if (declared && answer(player, war_by(declared->guilds[0]), true)) return service.guild_wars.begin(*declared);
    Player* master = service.find_player(other->master().name);
    if (!master) return player.hear(other->master().name + ": ^NOT_PLAYING*^");
    if (!service.guild_wars.run_between(own.id, other->id) && ask(player, *master, war_by(own.id)))
        service.guild_wars.declare(own, *other, type);
}

void war(Player& player, const std::string& words) {
    GuildWars& wars = player.map.service.guild_wars;
    const Guild* own = guild_led_by(player);
    if (!own) return;
    if (GuildWar* declared = declared_war(player, player.map.service.guilds.named(words)))
        return answer(player, war_by(declared->guilds[0]), true) ? wars.begin(*declared) : wars.end(*declared);
    const size_t last = words.rfind(' ');
    const auto type = last == words.npos ? std::nullopt : read_number<int>(words.substr(last + 1));
    if (type && *type >= 0 && *type <= 2) declare(player, *own, words.substr(0, last), *type);
    else player.line.mistake("declares war by \"%s\"", words);
}

void no_war(Player& player, const std::string& name) {
    if (!guild_led_by(player)) return;
    const GuildWar* declared = declared_war(player, player.map.service.guilds.named(name));
    if (!declared) return player.line.mistake("refuses a war with %s, who wants none", name);
    if (Player* asker = answer(player, war_by(declared->guilds[0]), false)) asker->hear(player.name + ": ^NO_THANKS*^");
    player.map.service.guild_wars.end(*declared);
}

}  // namespace

const Commands GUILD_WARS = {{"/war", war}, {"/nowar", no_war}};

}  // namespace answers

}  // namespace practice
