// The player's contacts: his friends, the members of his guild, and the game's own people. He adds and removes friends
// here, and whispers to whoever is there.
//
//     window(gc, gc.messenger_ui).friend_login("Ada");
//
// The server tells of friends and team only once, so the window lives on when he comes to another map.
#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/stays_on_other_maps.h"

class GameClient;

struct MessengerContact {
    std::string nome;
    bool online = false;
    bool mobile = false;  // shown only while he is offline
    bool afk = false;     // and this only while he is online
    bool gh = false;      // always there, to help
    u32 pid = 0;          // of a guild's member
    bool can_go = false;  // the player may remove him
    friend bool operator==(const MessengerContact&, const MessengerContact&) = default;
};

struct MessengerGroup {
    std::string nome;
    bool aperto = true;
    std::vector<MessengerContact> membri = {};  // in the order in which they came

    MessengerContact* find(const std::string& name);
};

class MessengerUI : public DraggableWindow, public StaysOnOtherMaps {
public:
    enum { GRUPPO_AMICI, GRUPPO_GILDA, GRUPPO_TEAM, GRUPPI };

    MessengerUI();
    void wire(GameClient& gc);

    // ---- What the server tells. Whoever isn't in a list stays as he was. ----
    using Presence = std::vector<std::pair<std::string, bool>>;  // whether he is online
    void set_friend_list(const Presence& friends) { set_presence(GRUPPO_AMICI, friends); }
    void set_team_list(const Presence& team) { set_presence(GRUPPO_TEAM, team); }
    void friend_login(const std::string& name) { set_friend_list({{name, true}}); }
    void friend_logout(const std::string& name) { set_friend_list({{name, false}}); }
    void team_login(const std::string& name) { set_team_list({{name, true}}); }
    void team_logout(const std::string& name) { set_team_list({{name, false}}); }
    void set_mobile(const std::string& name, bool flag) { set_flag(name, &MessengerContact::mobile, flag); }
    void set_afk(const std::string& name, bool flag) { set_flag(name, &MessengerContact::afk, flag); }

    void set_guild(const std::vector<MessengerContact>& members);  // all of them, without the player himself

    bool e_amico(const std::string& name) { return _gruppi[GRUPPO_AMICI].find(name); }

    // ---- What he does ----
    bool seleziona(const std::string& name);  // as a tap on him does; false: nobody has that name
    void premi_aggiungi();
    void premi_sussurra();
    void premi_cancella();
    std::string descrivi() const;  // "Amici: Ada (on), Bruno (off) ; Gilda: - ; ... | visibile=true"

    Signal<void(const std::string& name)> friend_add_requested;
    Signal<void(const std::string& name)> friend_remove_requested;
    Signal<void(u32 pid)> member_expelled;
    Signal<void(const std::string& name)> whisper_requested;
    Signal<void(const std::string& name)> away_contact_called;
    Signal<> guild_button_pressed;

private:
    struct Choice {
        int group = -1;  // none
        std::string name = {};
        friend bool operator==(const Choice&, const Choice&) = default;
    };

    void set_presence(int group, const Presence& contacts);
    void set_flag(const std::string& name, bool MessengerContact::*which, bool flag);

    void _ricostruisci();
    std::unique_ptr<Control> header(int group);
    std::unique_ptr<Control> row_of(int group, const MessengerContact& contact);
    void update_buttons();

    void flip(int group);
    void tap(const Choice& contact);
    void remove(const Choice& contact);
    MessengerContact* chosen() { return find(_chosen); }
    MessengerContact* find(const Choice& contact);

    std::array<MessengerGroup, GRUPPI> _gruppi;
    Choice _chosen, _tapped;
    double _tapped_at = 0;
    Ref<Column> _list;
    Ref<Button> _whisper, _delete;
};
