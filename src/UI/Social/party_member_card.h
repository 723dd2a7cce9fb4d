// One member in the panel of the party: his role, his name, his health, and what the party gives him. While he is too
// far away to be seen, only a pale name is left of that.
#pragma once

#include <array>
#include <map>

#include "engine/ui/controls.h"

enum PartyState {  // a member's role, as the server counts them
    STATE_NORMAL,
    STATE_LEADER,
    STATE_ATTACKER,
    STATE_TANKER,
    STATE_BUFFER,
    STATE_SKILL_MASTER,
    STATE_BERSERKER,
    STATE_DEFENDER,
};

// "party_state_leader", "party_menu_open", "party_exit", ...: the panel's own buttons.
ButtonStyle party_sprite(std::string_view name);
ButtonStyle role_sprite(int state);

class PartyMemberCard : public Control {
public:
    static constexpr Vec2 SIZE = {106, 36};
    explicit PartyMemberCard(u32 number);

    const u32 pid;
    u32 vid = 0;     // 0: he is too far away
    int stato = -1;  // a PartyState; -1: not known yet
    int hp = 100;
    std::map<int, int> affetti;  // bonuses by their place in the row

    void set_name(const std::string& member_name);
    std::string shown_name() const { return _name->text; }
    void refresh();

    Signal<> touched;

private:
    static constexpr int BONUSES = 9;
    void draw_gauge(const Canvas& canvas) const;
    bool pointer_input(const PointerEvent& event) override;

    Ref<Button> _role;
    Ref<Label> _name;
    Ref<Painting> _gauge;
    std::array<Ref<PictureBox>, BONUSES> _bonuses;
};
