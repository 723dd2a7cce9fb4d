// The one panel beside the pointer that tells about an item or a skill.
//
//     service<TooltipManager>()->show_item_tooltip(record);  // the pointer has come upon it,
//     service<TooltipManager>()->hide_tooltip();             // and has left it
//
// Cells with items need none of this: they derive from ShowsItems, and the panel asks them; what stands for a skill
// derives from ShowsSkill. Nor do controls whose `tooltip` is a plain text: see engine/ui/hover_text.h.
#pragma once

#include <string>
#include <variant>

#include "engine/core/wait.h"
#include "engine/text/runs.h"
#include "engine/ui/containers.h"
#include "src/Services/item_record.h"

class ShowsItems {
public:
    virtual const ItemRecord* item_under(Vec2 own_point) const = 0;  // null: none

protected:
    ~ShowsItems() = default;
};

struct SkillTip {
    std::string name = {};
    int level = 0, max_level = 0;
    std::string description = {};
    friend bool operator==(const SkillTip&, const SkillTip&) = default;
};
class ShowsSkill {
public:
    virtual SkillTip skill_tip() const = 0;

protected:
    ~ShowsSkill() = default;
};

class TooltipManager : public Layer, public EveryFrame {
public:
    TooltipManager();

    void show_item_tooltip(const ItemRecord& item);  // an empty record changes nothing
    void show_tapped_item(const ItemRecord& item);   // for a moment, and where it is: the finger has left already
    void show_skill_tooltip(const SkillTip& skill);
    void show_tooltip(const std::string& text);
    void hide_tooltip();

private:
    void update(double delta) override;
    using Told = std::variant<std::monostate, ItemRecord, SkillTip>;
    static Told lies_under(Vec2 pointer);
    void tell_of_what_lies_under(Vec2 pointer);
    void add_line(TextRuns runs, Color color, bool title = false);
    void add_separator();
    void add_sockets(const ItemRecord& item);
    void show();
    void stand_beside_pointer();
    Task fade_in();
    Task fade_out();

    Ref<Control> _panel;
    Ref<Column> _vbox;  // its lines
    Task _fade, _end;
    bool _shown = false;
    Told _pointed_at;  // by those who are asked
};
