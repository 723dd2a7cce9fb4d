#include "practice/service/service.h"

#include <arpa/inet.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "engine/core/wait.h"
#include "engine/data/cryptography.h"
#include "engine/files/user_data.h"
#include "engine/text/utf8.h"
#include "practice/service/naming.h"
#include "practice/service/village/dungeon_run.h"
#include "src/Network/build_settings.h"

namespace practice {

namespace {

// Among the accounts in the state.
constexpr std::string_view GUILDS = "guilds", GUILD_WARS = "guild wars", MARKETS = "markets";

}  // namespace

PracticeService::PracticeService(WorldFile its_world, ServiceOptions options)
    : Node("PracticeService"),
      world(std::move(its_world)),
      _options(std::move(options)),
      _door(_options.address, build_settings.auth_port),
      _accounts(read_accounts(world, user_data.read_json(_options.state))) {
    const Json state = user_data.read_json(_options.state);
    guilds.begin(state[GUILDS]);
    guild_wars.read(state[GUILD_WARS]);
    markets.begin(state[MARKETS]);
    int port = build_settings.game_port;
    for (const MapKind& kind : world.maps) add<GameMap>(*this, kind, port ? port++ : 0);
}

void PracticeService::entered() {
    constexpr double BETWEEN_SAVES = 60;
    every(BETWEEN_SAVES, [this] {
        markets.close_old_ones();
        save();
    });
}

bool PracticeService::listens() const {
    const auto open = [](const std::string& what, const TcpDoor& door) {
        if (door.port()) log_line("[practice] %s: port %d", what, door.port());
        else log_error("[practice] %s: %s", what, door.problem());
        return door.port() != 0;
    };
    bool all = open("authentication", _door);
    for (const GameMap* map : maps()) all &= open(map->kind.name, map->door);
    return all;
}

void PracticeService::update(double) {
    while (auto guest = _door.admit()) add<Line>(*this, std::move(guest), nullptr);
    for (GameMap* map : maps())
        while (auto guest = map->door.admit()) add<Line>(*this, std::move(guest), map);
}

void PracticeService::save() {
    if (!_door.port()) return;  // another service runs, and the state is its own
    for (const GameMap* map : maps())
        for (Player* player : map->players()) player->remember();
    Json state = written(_accounts);
    state.set(GUILDS, guilds.written());
    state.set(GUILD_WARS, guild_wars.written());
    state.set(MARKETS, markets.written());
    user_data.write_unsynced(_options.state, state.to_text({.indent = 1}));
}

// ---- Who plays ----

Player* PracticeService::find_player(const std::string& name) {
    for (const GameMap* map : maps())
        for (Player* player : map->players())
            if (player->name == name) return player;
    return nullptr;
}

Player& PracticeService::player(const std::string& name) {
    if (Player* found = find_player(name)) return *found;
    throw std::runtime_error(name + " isn't in the game");
}

GameMap& PracticeService::map(const std::string& name) {
    if (GameMap* found = child<GameMap>(name)) return *found;
    throw std::runtime_error("there is no map " + name);
}

say::Address PracticeService::core_of(const Character& character) {
    const bool in_tower = character.map == DungeonRun::MAP;
    const GameMap& there = in_tower ? DungeonRun::tower_of(*this, character) : map(character.map);
    say::Address core = {.host = {}, .port = u16(there.door.port())};
    inet_pton(AF_INET, _options.address.c_str(), core.host.data());
    return core;
}

// ---- Accounts ----

Account* PracticeService::account(const std::string& name) {
    const auto found = _accounts.find(name);
    return found == _accounts.end() ? nullptr : &found->second;
}

Account* PracticeService::account_with(const std::string& character) {
    for (auto& [name, account] : _accounts)
        if (account.character(character)) return &account;
    return nullptr;
}

// Earlier states may have two who differ in nothing else: then the exact one is meant.
std::string PracticeService::called(const std::string& typed) const {
    std::string found = typed;
    for (const auto& [name, account] : _accounts)
        for (const auto& character : account.characters) {
            if (character && character->name == typed) return typed;
            if (character && in_small_letters(character->name) == in_small_letters(typed)) found = character->name;
        }
    return found;
}

bool PracticeService::name_taken(const std::string& character) const {
    if (look_alike(character, "Tu")) return true;  // so each player's own whispers begin
    for (const auto& [name, account] : _accounts)
        for (const auto& one : account.characters)
            if (one && look_alike(one->name, character)) return true;
    return false;
}

// It stays valid: the client logs in with it on every core to which it comes.
u32 PracticeService::new_login_key(Account& account, const TeaEncryption::Key& client_keys) {
    u32 key = 0;
    while (key == 0 || _logins.contains(key)) std::memcpy(&key, random_bytes(sizeof key).data(), sizeof key);
    _logins[key] = {&account, client_keys};
    return key;
}

Account* PracticeService::account_of(u32 login_key, const TeaEncryption::Key& client_keys) {
    const auto found = _logins.find(login_key);
    return found != _logins.end() && found->second.client_keys == client_keys ? found->second.account : nullptr;
}

void PracticeService::hang_up_others(const Line& newest) {
    const std::string LOGGED_IN_ELSEWHERE = "633";  // the client doesn't try to come back then
    for (Line* line : children<Line>()) {
        if (line == &newest || line->account != newest.account) continue;
        line->send(say::chat(say::INFORMATION, 0, LOGGED_IN_ELSEWHERE));
        line->hang_up();
    }
}

}  // namespace practice
