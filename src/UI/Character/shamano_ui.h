// The shaman who goes along with the player: how he is, what he can do, and what he wears. On a second page books and
// other things teach and change him.
//
//     window(gc, gc.buff_npc_ui).toggle_window();  // it follows gc.companion and the player's items
#pragma once

#include <array>

#include "src/Player/player_companion.h"
#include "src/Player/player_items.h"
#include "src/UI/Kit/draggable_window.h"

class CompanionSkillChoice;
class GameClient;
class ItemGrid;
class Label;
class PictureBox;
class ProgressBar;

class ShamanoUI : public DraggableWindow, public EveryFrame {
public:
    ShamanoUI();
    void wire(GameClient& gc);
    void follow(const PlayerItems& items, PlayerCompanion& companion);

    void show_window() override;
    void hide_window() override;
    bool esc_premuto() override;

    enum Wish { SUMMON = 1, RAISE_SKILL, READ_BOOK, LEARN_GRAND_MASTER, SWITCH_SKILL, CHANGE_SEX, RESET_SKILL, EXPORT };
    Signal<void(Wish wish, u32 first, u32 second)> wished;
    Signal<> new_name_wanted;
    Signal<void(const std::string& text)> chat_info;
    Signal<void(int cell)> item_used;

    void prova_evoca() { summon(); }

private:
    struct SkillCell {
        Ref<Button> icon, raise, use;
        Ref<Label> level, wait;
    };
    std::unique_ptr<Control> portrait();
    std::unique_ptr<Control> skills_page();
    std::unique_ptr<Control> skill_cell(int place);
    std::unique_ptr<Control> improvement_page();

    void update(double delta) override;
    void _aggiorna();
    void show_page(int page);
    void show_skill(size_t place);
    void show_book();
    int _libro_vnum() const;
    bool has_item(int cell) const { return _items->at({ItemPlace::companion, cell}) != nullptr; }

    // ---- What the player does ----
    bool is_missing();  // and he is told so
    void summon();
    void raise_skill(int place);
    void switch_skill(int place);
    void describe_skill(int place);
    void press_item(int cell);
    void read_book();
    void change_name();
    void change_sex();
    void reset_skill();
    void esporta();

    const PlayerItems* _items = nullptr;
    const PlayerCompanion* _companion = nullptr;
    Ref<Control> _skills_page, _improvement_page;
    Ref<PictureBox> _face, _book;
    Ref<Label> _name, _level, _exp, _points, _intelligence, _book_level, _hint;
    Ref<ProgressBar> _exp_bar;
    Ref<Button> _summon;
    std::array<SkillCell, CompanionState::SKILLS.size()> _skills;
    Ref<ItemGrid> _worn, _given;
    Ref<CompanionSkillChoice> _choice;
};
