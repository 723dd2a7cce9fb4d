/*
 * Builds the skill window for one class and keeps it in step with the player's tables. set_race
 * lays out a page for each of the two branches, and cell records the controls of each skill in
 * _cells. set_skill_data and set_skill_points keep what they are given and call refresh, which
 * goes through _cells and has show repaint each one; update does the same for the cooldowns alone.
 * The kept values outlive a rebuild, so these setters may be called before or after set_race. The
 * plus button only emits skill_levelup: the level shown stays as it is until the window is
 * refreshed from the table.
 */
#include "src/UI/Character/skill_tree_ui.h"

#include <cmath>

#include "engine/text/trim.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/locale.h"
#include "src/Services/skill_database.h"
#include "src/Services/skill_icon.h"
#include "src/Services/tooltip_manager.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr int CLASSES = 4;
// Indexed by race % CLASSES, so the order must follow that of the races: race 5 gives 1, the
// ASSASSIN. The word becomes part of a text key; the two branch names stand in where the texts
// lack that key.
constexpr struct {
    const char* word;
    const char* branches[2];
} SKILL_TREES[CLASSES] = {
    {"WARRIOR", {"Corpo", "Mente"}},
    {"ASSASSIN", {"Pugnale", "Arco"}},
    {"SURA", {"Magia Nera", "Arma Magica"}},
    {"SHAMAN", {"Drago", "Guarigione"}},
};

constexpr int MASTER = 2;
struct GradeLook {
    const char* key;  // of its name
    Color text, bar;
};
constexpr GradeLook GRADES[] = {
    // from the master on
    {"SKILL_GRADE_NAME_MASTER", {0.9f, 0.6f, 0.15f}, {0.9f, 0.4f, 0.15f}},
    {"SKILL_GRADE_NAME_GRAND_MASTER", {0.95f, 0.3f, 0.2f}, {0.95f, 0.25f, 0.2f}},
    {"SKILL_GRADE_NAME_PERFECT_MASTER", {0.85f, 0.2f, 0.85f}, {0.85f, 0.2f, 0.85f}},
};
constexpr Color LEARNED = {0.5f, 0.8f, 0.4f}, UNKNOWN = {0.6f, 0.55f, 0.4f}, GOLDEN = {0.78f, 0.62f, 0.18f};
constexpr Color COOLING = {0.4f, 0.3f, 0.3f, 0.75f};

// Grades below MASTER have no look and give nullptr, which callers must check. From there on the
// index is grade - 2, held at the last entry: 2 gives 0, 4 gives 2, and 5 or more still gives 2.
const GradeLook* look_of(int grade) {
    return grade < MASTER ? nullptr : &GRADES[std::min<size_t>(size_t(grade - MASTER), std::size(GRADES) - 1)];
}

label badge(SkillType type) {
    label made = small_text("[A]", {0.95f, 0.6f, 0.25f});
    if (type == SkillType::PASSIVE) made.text = "[P]", made.color = {0.45f, 0.85f, 0.4f};
    if (type == SkillType::SUPPORT) made.text = "[S]", made.color = {0.45f, 0.65f, 1};
    return made;
}

// The branch counts from 0 but the key from 1: class 0 with branch 0 asks for
// SKILL_GROUP_WARRIOR_1.
std::string branch_name(int of_class, int branch) {
    const std::string key = fill_text("SKILL_GROUP_%s_%d", SKILL_TREES[of_class].word, branch + 1);
    return LocaleClient::ha_testo(key) ? testo(key) : SKILL_TREES[of_class].branches[branch];
}

BoxStyle icon_slot(bool learned) {
    return {
        .fill = {0.05f, 0.04f, 0.03f},
        .border = learned ? Color(0.95f, 0.78f, 0.35f) : Color(0.3f, 0.24f, 0.15f),
        .border_width = 2,
        .radius = 3,
        .padding = 3,
    };
}

// A picture that tells about its skill, and that the player can drag away.
class SkillIcon : public Button, public ShowsSkill {
public:
    SkillIcon(button options, std::function<SkillTip()> tip) : Button(std::move(options)), _tip(std::move(tip)) {}
    // Worked out anew at each call, so the tip tells the level known at that moment and not the
    // one at building.
    SkillTip skill_tip() const override { return _tip(); }

private:
    const std::function<SkillTip()> _tip;
};

}  // namespace

SkillTreeUI::SkillTreeUI() : DraggableWindow({.name = "SkillTreeUI", .place = top_left({240, 60}), .visible = false}) {}

// ---- What it consists of ----

void SkillTreeUI::set_race(int race) {
    for (Node* old : children()) old->free();
    // The cells refer to the controls just freed; if they stayed, refresh and update would still
    // go through them.
    _cells.clear();
    if (race < 0) return;
    // Skill ids start at 1 and run on from class to class, so class 0 begins at 1 and class 2 at 2
    // * SKILLS_OF_A_CLASS + 1.
    const int of_class = race % CLASSES, first = of_class * SKILLS_OF_A_CLASS + 1;
    add(board{
        .min_size = {300, 0},
        .title = interfaccia("CHARACTER_SKILL"),
        .close = {this, &SkillTreeUI::hide_window},
    }(column{.gap = 8}(
        tabs{.titles = {branch_name(of_class, 0), branch_name(of_class, 1)}}(
            branch(first),
            branch(first + SKILLS_OF_A_BRANCH)
        ),
        barra_orizzontale{},
        row{}(small_text(translated("MOB_STAT_POINTS"), GOLD), _points_label = value("0"))
    )));
    // The new controls hold only starting values such as "0"; this fills in the table and points
    // that were set earlier.
    refresh();
}

// Takes six ids in sequence, two to a row: from 1 these are 1 and 2, 3 and 4, 5 and 6.
std::unique_ptr<Column> SkillTreeUI::branch(int first_skill) {
    constexpr int ROWS = 3, IN_A_ROW = 2;
    auto made = column{.gap = 2}();
    for (int line = 0; line < ROWS; ++line) {
        if (line > 0) made->add(separator{.place = centred, .min_size = {2, 8}, .thickness = 2, .color = GOLDEN});
        const int left = first_skill + IN_A_ROW * line;
        made->add(row{.gap = 10}(cell(left), cell(left + 1)));
    }
    return made;
}

std::unique_ptr<Column> SkillTreeUI::cell(int skill) {
    SkillCell made = {.skill = skill};
    const SkillDataRow data = SkillDatabase::get_skill(skill);
    // The database row is copied into the tip, but _skills is read through this at each call, so a
    // table set after building counts as well.
    const auto tip = [this, skill, data] {
        const PlayerSkillEntry known = _skills ? (*_skills)[skill] : PlayerSkillEntry();
        // Grades beyond the last one look like that in the window, but have no name of their own here.
        const GradeLook* grade = known.master_type < MASTER + std::ssize(GRADES) ? look_of(known.master_type) : nullptr;
        const std::string title = grade ? formatta(grade->key, data.name) : data.name;
        return SkillTip{title, known.level, data.max_level, data.description};
    };
    auto icon = std::make_unique<SkillIcon>(
        button{
            .name = fill_text("Skill_%d", skill),
            .min_size = {32, 32},
            .icon = skill_icon(skill),
            .icon_size = {32, 32},
            .style = {},
            .focusable = false,
            .pulled = {this, &SkillTreeUI::drag, skill},
        },
        tip
    );
    // Must be taken before the icon is moved into its panel below, which leaves this pointer
    // empty.
    made.icon = *icon;
    made.cooldown = icon->add(label{.place = centred, .font_size = 15, .bold = true, .color = GOLD, .outline = 2.5f});
    label level = small_text("0");
    level.font_size = 13;
    auto shown = column{.min_size = {182, 72}, .share = 1, .gap = 3}(
        row{.gap = 6}(
            made.slot = panel{.place = centred, .style = icon_slot(false)}(std::move(icon)),
            column{.share = 1, .gap = 0}(
                label{.text = data.name, .font_size = FONT_SIZE},
                row{.gap = 5}(badge(data.type), made.level = std::move(level)),
                made.grade = label{.font_size = 11, .ellipsis = true}
            )
        ),
        row{.gap = 6}(
            made.bar = progress_bar{.place = stretched({0, 0.5f}, {1, 0.5f}, {0, -4}), .share = 1},
            made.learn =
                button{
                    .name = fill_text("Learn_%d", skill),
                    .min_size = {22, 20},
                    .text = "+",
                    .bold = true,
                    .focusable = false,
                    .pressed = {this, [this, skill] { skill_levelup.emit(skill); }},
                }
        )
    );
    // Stored last, because _cells gets a copy: a Ref set on made after this would be missing
    // there.
    _cells.push_back(made);
    return shown;
}

void SkillTreeUI::drag(int skill) {
    const std::string name = SkillDatabase::get_skill(skill).name;
    start_drag(
        QuickslotDragData{"skill", skill, name},
        picture_box{.min_size = {32, 32}, .picture = skill_icon(skill)}(label{
            .place = {.parent_point = {1, 0.5f}, .own_point = {0, 0.5f}, .offset = {6, 0}},
            .text = name,
            .color = GOLD,
            .outline = 2})
    );
}

// ---- What it shows ----

void SkillTreeUI::set_skill_data(const PlayerSkills& skills) {
    // Only the address is kept, so the table must stay alive as long as this window uses it;
    // update reads the cooldowns straight from it.
    _skills = &skills;
    refresh();
}

void SkillTreeUI::set_skill_points(i64 points, int group) {
    _points = points;
    _group = group;
    refresh();
}

void SkillTreeUI::refresh() {
    if (_points_label) _points_label->text = std::to_string(_points);
    for (const SkillCell& cell : _cells) show(cell, _skills ? (*_skills)[cell.skill] : PlayerSkillEntry());
}

void SkillTreeUI::show(const SkillCell& cell, const PlayerSkillEntry& known) {
    const GradeLook* grade = look_of(known.master_type);
    cell.level->text = std::to_string(known.level);
    cell.level->color = grade ? grade->text : known.level > 0 ? LEARNED : UNKNOWN;
    // The grade's text has room for a skill's name. Filled with an empty one and trimmed, it
    // leaves the grade alone.
    cell.grade->text = grade ? trimmed(formatta(grade->key, "")) : "";
    cell.grade->color = grade ? grade->text : UNKNOWN;
    cell.slot->style = icon_slot(known.level > 0);
    cell.bar->most = float(SkillDatabase::get_skill(cell.skill).max_level);
    cell.bar->value = float(known.level);
    const Color fill = grade ? grade->bar : GOLDEN;
    cell.bar->fill = BoxStyle{.fill = fill, .fill_below = fill * Color(0.6f, 0.6f, 0.6f)};

    // Always to be pressed: the server decides. It shines where there is something to learn.
    const int group = (cell.skill - 1) % SKILLS_OF_A_CLASS / SKILLS_OF_A_BRANCH + 1;
    // The group comes from the skill's place within its class: the first skill gives 1, the one
    // SKILLS_OF_A_BRANCH further on gives 2. With points left, a _group of 0 lets both branches
    // shine, otherwise only the matching one.
    const bool can_learn = _points > 0 && (_group == 0 || _group == group);
    cell.learn->tint = can_learn ? Color(1.7f, 1.5f, 1.1f) : Color(0.75f, 0.75f, 0.75f);
}

void SkillTreeUI::update(double) {
    if (!_skills || !visible) return;
    for (const SkillCell& cell : _cells) {
        const double left = _skills->cooldown_left(cell.skill);
        // Rounded to the nearest second, so 2.6 shows 3. Text and tint are put back here when the
        // time is up, since show touches neither.
        cell.cooldown->text = left > 0 ? std::to_string(std::lround(left)) : "";
        cell.icon->own_tint = left > 0 ? COOLING : Color();
    }
}
