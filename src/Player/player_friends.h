// The friends of the player's character, and the game's own people, as the server tells who of them is there. It
// outlives the windows.
//
//     if (gc.friends.e_amico("Ada")) ...
//     gc.friends.changed.connect(this, &MessengerUI::refresh);
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/core/changes.h"

struct ContactRecord {
    std::string nome;
    bool online = false;
    bool mobile = false;  // shown only while he is offline
    bool afk = false;     // and this only while he is online
    bool gh = false;      // always there, to help
    friend bool operator==(const ContactRecord&, const ContactRecord&) = default;
};
using Contacts = std::vector<ContactRecord>;

class PlayerFriends {
public:
    const Contacts& friends() const { return _friends; }  // in the order in which they came
    const Contacts& team() const { return _team; }
    bool e_amico(const std::string& name) const;
    Changes changed;

    void remove(const std::string& name);  // the player wants no more of him

    // ---- What the server tells. Whoever isn't in a list stays as he was. ----
    using Presence = std::vector<std::pair<std::string, bool>>;  // whether he is online
    void set_friend_list(const Presence& friends) { set_presence(_friends, friends); }
    void set_team_list(const Presence& team) { set_presence(_team, team); }
    void friend_login(const std::string& name) { set_friend_list({{name, true}}); }
    void friend_logout(const std::string& name) { set_friend_list({{name, false}}); }
    void team_login(const std::string& name) { set_team_list({{name, true}}); }
    void team_logout(const std::string& name) { set_team_list({{name, false}}); }
    void set_mobile(const std::string& name, bool flag) { set_flag(name, &ContactRecord::mobile, flag); }
    void set_afk(const std::string& name, bool flag) { set_flag(name, &ContactRecord::afk, flag); }
    void forget();  // the next character has others

private:
    void set_presence(Contacts& known, const Presence& told);
    void set_flag(const std::string& name, bool ContactRecord::*which, bool flag);

    static inline const ContactRecord SUPPORTO = {.nome = "[QW]Support", .online = true, .gh = true};
    Contacts _friends;
    Contacts _team = {SUPPORTO};
};
