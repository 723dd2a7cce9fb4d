// The player's party, at the left edge of the screen: a card for each member, and a menu below them. Whoever leads it
// gives the others their roles there.
//
//     party_ui.follow(gc.party);  // it shows whoever is in it
//
// It only shows what the server tells: a role, or how experience is shared, changes when its answer comes.
#pragma once

#include <functional>
#include <vector>

#include "src/UI/Kit/stays_on_other_maps.h"
#include "src/UI/Social/party_member_card.h"

class GameClient;

class PartyUI : public Control, public EveryFrame, public StaysOnOtherMaps {
public:
    PartyUI();
    void wire(GameClient& gc);
    void follow(PlayerParty& party);
    std::function<int()> livello_comando;  // how well he leads: it decides which roles he may give
    std::function<Vec2()> angolo;          // where there is room for it

    // ---- What the player wants ----
    Signal<void(u32 pid)> party_kick_requested;
    Signal<> party_leave_requested;
    Signal<void(int mode)> party_loot_mode_changed;
    Signal<void(u32 pid, int state, bool flag)> party_set_state_requested;  // false: he takes that role away
    Signal<void(int skill, u32 vid)> party_use_skill_requested;
    Signal<void(u32 vid)> party_member_touched;

    // ---- For the live test ----
    std::vector<std::string> menu_visibili() const;  // "disband" or "exit", and "heal"
    void _tocco_scheda(u32 pid);
    Row* ruoli_aperti() const { return _roles; }  // their buttons beside the touched card; null: there are none
    bool espelli(u32 pid);
    bool premi_menu(const std::string& chiave);
    void premi_modo(int modo);

private:
    void entered() override;
    void update(double delta) override;
    bool stays_open() const override { return true; }

    std::vector<PartyMemberCard*> cards() const;
    PartyMemberCard* card(u32 pid) const;
    std::unique_ptr<Panel> menu_panel();
    void show();
    void open_roles(const PartyMemberRecord& member);
    void place_roles();
    void close_roles();
    void choose_role(u32 pid, int choice);
    void open_menu(bool open);
    void press_mode(int mode);
    void heal();

    PlayerParty* _party = nullptr;
    Ref<Grid> _cards;
    Ref<Row> _roles;  // beside the card of `_roles_of`, above all others
    u32 _roles_of = 0;
    Ref<Button> _menu_button, _disband, _exit, _heal;
    Ref<Panel> _menu;
    std::array<Ref<Button>, 2> _modes;
};
