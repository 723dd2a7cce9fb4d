/*
 * Wars live in _wars from declare until end: begin makes one run, defeated counts its points, and
 * the side that has enough of them closes it. A war that ran leaves its pair of guilds in _ended,
 * from which tell_all later tells players who come in. Wars hold their guilds by number only, so
 * the guilds have to be read before the wars, and end_all_of has to come before a guild is erased.
 */
#include "practice/service/together/guild_wars.h"

#include <algorithm>

#include "engine/files/json.h"
#include "practice/service/say/guilds.h"
#include "practice/service/service.h"
#include "src/Player/player_guild.h"

namespace practice {

void GuildWars::read(const Json& saved) {
    for (const Json& one : saved.items()) {
        const Guild* by = _service.guilds.named(one.get("by", ""));
        const Guild* on = _service.guilds.named(one.get("on", ""));
        if (!by || !on) continue;
        const std::array points = {one.get("points", 0u), one.get("others_points", 0u)};
        // Only running wars are written, so whatever is read here counts as accepted.
        _wars.push_back({.guilds = {by->id, on->id}, .type = one.get("type", 0), .runs = true, .points = points});
    }
}

// By the guilds' names: their numbers are new with each start.
Json GuildWars::written() const {
    std::vector<Json> all;
    // Both guilds of a running war must still exist here, since their names are taken without
    // asking; end_all_of sees to that when a guild goes.
    for (const GuildWar& war : _wars)
        if (war.runs)
            all.push_back({
                {"by", _service.guilds.with_id(war.guilds[0])->name},
                {"on", _service.guilds.with_id(war.guilds[1])->name},
                {"type", war.type},
                {"points", war.points[0]},
                {"others_points", war.points[1]},
            });
    return all;
}

// Either order of the two finds the same war, and null means there is none. The pointer leads into
// _wars, so it may not be kept across a declare or an end.
GuildWar* GuildWars::between(u32 a, u32 b) {
    const auto found = std::ranges::find_if(_wars, [=](const GuildWar& war) {
        return war.guilds == std::array{a, b} || war.guilds == std::array{b, a};
    });
    return found == _wars.end() ? nullptr : &*found;
}

bool GuildWars::run_between(u32 a, u32 b) {
    const GuildWar* war = between(a, b);
    return war && war->runs;
}

void GuildWars::tell_both(const GuildWar& war, const Bytes& packet) {
    for (const u32 id : war.guilds)
        if (const Guild* guild = _service.guilds.with_id(id)) _service.guilds.tell(*guild, packet);
}

// Each guild hears it from its own side.
void GuildWars::tell_state(const GuildWar& war, int state) {
    for (const size_t side : {0, 1})
        if (const Guild* guild = _service.guilds.with_id(war.guilds[side]))
            _service.guilds.tell(
                *guild,
                say::guild_news(GuildNews::WAR, guild->id, war.guilds[1 - side], u8(war.type), u8(state))
            );
}

void GuildWars::declare(const Guild& by, const Guild& on, int type) {
    // The old one goes first, whichever of the two declared it, so that a pair has one war at
    // most. After the push_back, end could erase the new one as well, as it goes by the guilds'
    // numbers.
    if (const GuildWar* unanswered = between(by.id, on.id)) end(*unanswered);
    _wars.push_back({.guilds = {by.id, on.id}, .type = type});
    const Bytes news = say::guild_news(GuildNews::WAR, on.id, by.id, u8(type), u8(GuildWarRecord::IS_DECLARED));
    _service.guilds.tell(on, news);
}

void GuildWars::begin(GuildWar& war) {
    war.runs = true;
    tell_state(war, GuildWarRecord::RUNS);
    for (GameMap* map : _service.maps()) map->tell_all(say::guild_news(GuildNews::WARS_RUN, war.guilds));
}

void GuildWars::end(const GuildWar& war) {
    if (war.runs) {
        tell_state(war, GuildWarRecord::IS_OVER);
        for (GameMap* map : _service.maps()) map->tell_all(say::guild_news(GuildNews::WARS_ENDED, war.guilds));
        _ended.insert(war.guilds);
    }
    // The numbers are copied because war may itself be an element of _wars, which erase_if moves
    // about while it is still comparing.
    std::erase_if(_wars, [guilds = war.guilds](const GuildWar& one) { return one.guilds == guilds; });
}

void GuildWars::end_all_of(u32 guild) {
    // A copy is walked through, as end erases from _wars.
    for (const GuildWar& war : std::vector(_wars)) {
        if (war.guilds[0] != guild && war.guilds[1] != guild) continue;
        // The comparison is the index of the other one: if guilds[0] is the guild that goes, it is
        // 1, otherwise 0.
        const Guild* enemy = _service.guilds.with_id(war.guilds[war.guilds[0] == guild]);
        if (war.runs && enemy) _service.guilds.hear(*enemy, _service.guilds.with_id(guild)->name + ": ^GUILD_IS_OVER*^");
        end(war);
    }
}

void GuildWars::defeated(const Player& loser, const Player& by) {
    GuildWar* war = between(loser.guild(), by.guild());
    if (!war || !war->runs) return;
    const size_t side = war->guilds[0] == by.guild() ? 0 : 1;
    const u32 points = ++war->points[side];
    tell_both(*war, say::guild_news(GuildNews::WAR_POINTS, war->guilds[side], war->guilds[1 - side], points));
    // With 5 points to win, the fourth defeat returns here and the fifth goes on to the
    // announcement and the end.
    if (points < GuildWar::POINTS_TO_WIN) return;
    const std::string winner = _service.guilds.with_id(by.guild())->name;
    const std::string news = fill_text("%s ^GUILD_WINS_WAR %d %d*^", winner, points, war->points[1 - side]);
    tell_both(*war, say::chat(say::INFORMATION, 0, news));
    end(*war);
}

void GuildWars::tell_all(const Player& player) {
    const auto is_over = [&](const std::array<u32, 2>& guilds) {
        player.line.send(say::guild_news(GuildNews::WAR, guilds, u8(0), u8(GuildWarRecord::IS_OVER)));
    };
    // Ended wars come before the running ones: a pair that has fought before and fights again is
    // thus reported over first and running last.
    for (const auto& guilds : _ended) {
        player.line.send(say::guild_news(GuildNews::WARS_ENDED, guilds));
        is_over(guilds);
    }
    // Whoever has just left a guild may still be shown its wars as his own, so those he has no
    // part in are reported over to him before the list of running ones.
    for (const GuildWar& war : _wars)
        if (war.runs && std::ranges::count(war.guilds, player.guild()) == 0) is_over(war.guilds);  // for him
    for (const GuildWar& war : _wars) {
        if (!war.runs) continue;
        player.line.send(say::guild_news(GuildNews::WARS_RUN, war.guilds));
        for (const size_t side : {0, 1}) {
            const u32 own = war.guilds[side], other = war.guilds[1 - side];
            if (player.guild() != own) continue;
            player.line.send(say::guild_news(GuildNews::WAR, own, other, u8(war.type), u8(GuildWarRecord::RUNS)));
            player.line.send(say::guild_news(GuildNews::WAR_POINTS, own, other, war.points[side]));
            player.line.send(say::guild_news(GuildNews::WAR_POINTS, other, own, war.points[1 - side]));
        }
    }
}

}  // namespace practice
