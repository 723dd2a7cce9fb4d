// The practice service: a small game server, with which a player, a developer and every test can play at once.
//
// It lives in a tree like the client does, so a test drives both with the same frames, and the events of a game are
// calls:
//
//     auto& service = root.add<PracticeService>(world);
//     service.refuse_next_login = "FULL";                       // at the start, or behind a gate
//     service.next_login = PracticeService::Login::is_ignored;
//     service.player("Arvid").kill();
//     service.player("Arvid").line.hang_up();
//     service.map("map_a2").add_monster(101, service.player("Arvid").at);
//
// It listens on the ports of the build settings: one for the authentication, and from the game's port on one for each
// map. Where they are 0, it takes any free ones.
#pragma once

#include <optional>

#include "practice/service/line.h"
#include "practice/service/together/guild_wars.h"
#include "practice/service/together/guilds.h"
#include "practice/service/together/markets.h"
#include "practice/service/village/mall.h"
#include "practice/service/village/wheel.h"

namespace practice {

struct ServiceOptions {
    std::string address = "127.0.0.1";    // at which clients reach this machine
    std::string state = "practice.json";  // in the user data
};

class PracticeService : public Node, public EveryFrame {
public:
    explicit PracticeService(WorldFile its_world, ServiceOptions options = {});

    const WorldFile world;
    std::optional<std::string> refuse_next_login;  // with this status
    enum class Login { is_answered, is_ignored, ends_the_line } next_login = Login::is_answered;

    bool listens() const;  // false: a port is taken; the log says which
    int auth_port() const { return _door.port(); }
    const std::string& address() const { return _options.address; }

    // ---- Who plays ----
    Player* find_player(const std::string& name);
    Player& player(const std::string& name);  // this and the next throw when there is none
    GameMap& map(const std::string& name);
    std::vector<GameMap*> maps() const { return children<GameMap>(); }
    GameMap& village() const { return *maps().front(); }
    say::Address core_of(const Character& character);  // that of his map

    // ---- Accounts ----
    Account* account(const std::string& name);
    Account* account_with(const std::string& character);  // null: nobody is called so
    std::string called(const std::string& typed) const;   // as he writes it himself: capitals don't matter
    bool name_taken(const std::string& character) const;  // also by one that looks alike
    u32 new_login_key(Account& account, const TeaEncryption::Key& client_keys);
    Account* account_of(u32 login_key, const TeaEncryption::Key& client_keys);
    void hang_up_others(const Line& newest);  // of the same account

    // ---- What all of them share ----
    Guilds guilds{*this};
    GuildWars guild_wars{*this};
    Markets markets{*this};
    Mall mall{*this};
    Wheel wheel{*this};

    u32 new_vid() { return ++_last_vid; }
    void save();

    void update(double delta) override;

private:
    struct LoggedIn {
        Account* account = nullptr;
        TeaEncryption::Key client_keys = {};
    };

    void entered() override;
    void leaving() override { save(); }

    const ServiceOptions _options;
    TcpDoor _door;
    std::map<std::string, Account> _accounts;
    std::map<u32, LoggedIn> _logins;  // by login key
    u32 _last_vid = 1000;
};

}  // namespace practice
