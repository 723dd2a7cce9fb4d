// The player's contacts: his friends, the members of his guild, and the game's own people. He adds and removes friends
// here, and whispers to whoever is there.
//
//     window(gc, gc.messenger_ui).seleziona("Ada");
//
// It shows `gc.friends` and `gc.guild`, and lives on when he comes to another map: he has put it where he wants it.
#pragma once

#include <array>
#include <string>

#include "engine/ui/controls.h"
#include "src/Player/player_friends.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/stays_on_other_maps.h"

class GameClient;
class PlayerGuild;

class MessengerUI : public DraggableWindow, public StaysOnOtherMaps {
public:
    enum { GRUPPO_AMICI, GRUPPO_GILDA, GRUPPO_TEAM, GRUPPI };

    MessengerUI();
    void wire(GameClient& gc);
    void follow(PlayerFriends& friends, PlayerGuild& guild);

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
    struct Group {
        std::string nome;
        bool aperto = true;
        Contacts membri = {};

        const ContactRecord* find(const std::string& name) const;
    };

    void refresh();
    void _ricostruisci();
    std::unique_ptr<Control> header(int group);
    std::unique_ptr<Control> row_of(int group, const ContactRecord& contact);
    void update_buttons();

    void flip(int group);
    void tap(const Choice& contact);
    void remove(const Choice& contact);
    bool may_remove(const Choice& contact) const;
    const ContactRecord* find(const Choice& contact) const;  // null: he has gone

    const PlayerFriends* _friends = nullptr;
    const PlayerGuild* _guild = nullptr;
    std::array<Group, GRUPPI> _gruppi;
    Choice _chosen, _tapped;
    double _tapped_at = 0;
    Ref<Column> _list;
    Ref<Button> _whisper, _delete;
};
