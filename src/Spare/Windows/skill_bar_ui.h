// Eight skills on the keys F1 to F8. One that was used lies in the shade until it can be used again.
//
//     bar.set_skill(2, skill, icon, "Tagliente");
//     bar.skill_activated.connect(this, &Skills::use_slot);
//     bar.start_cooldown(2, 1.5);
#pragma once

#include <array>
#include <string>

#include "engine/ui/controls.h"

class SkillBarUI : public Control, public EveryFrame, public RawInput {
public:
    static constexpr int NUM_SLOTS = 8;

    SkillBarUI();

    void set_skill(int slot, int skill_id, const Picture& icon = {}, const std::string& skill_name = "");
    void clear_skill(int slot);
    void start_cooldown(int slot, double seconds);
    int get_skill_id(int slot) const;  // -1: none
    bool is_slot_ready(int slot) const;

    Signal<void(int slot)> skill_activated;

private:
    struct Slot {
        int skill = -1;
        double cooldown = 0;  // seconds
        Ref<Button> button = {};
        Ref<Panel> shade = {};
    };
    static bool known(int slot) { return slot >= 0 && slot < NUM_SLOTS; }
    std::unique_ptr<Button> slot_button(int slot);
    void update(double delta) override;
    bool raw_key(const KeyEvent& event) override;
    void activate(int slot);

    std::array<Slot, NUM_SLOTS> _slots;
};
