// One member in the panel of the party: his role, his name, his health, and what the party gives him. While he is too
// far away to be seen, only a pale name is left of that.
#pragma once

#include <array>

#include "engine/ui/controls.h"
#include "src/Player/player_party.h"

// "party_state_leader", "party_menu_open", "party_exit", ...: the panel's own buttons.
ButtonStyle party_sprite(std::string_view name);
ButtonStyle role_sprite(int state);

class PartyMemberCard : public Control {
public:
    static constexpr Vec2 SIZE = {106, 36};
    explicit PartyMemberCard(u32 number);

    const u32 pid;
    void show(const PartyMemberRecord& member);
    Signal<> touched;

private:
    static constexpr int BONUSES = 9;
    void draw_gauge(const Canvas& canvas) const;
    bool pointer_input(const PointerEvent& event) override;

    int _hp = 100;  // percent
    Ref<Button> _role;
    Ref<Label> _name;
    Ref<Painting> _gauge;
    std::array<Ref<PictureBox>, BONUSES> _bonuses;
};
