/*
 * Shows the guild's members in a fixed set of lines over which the list is scrolled. show() keeps
 * a pointer to the guild, sets the scroll bar's range and fills the lines; moving the bar fills
 * the same lines again with other members. Which member a line stands for is worked out by
 * member_in() from the bar's position each time it is needed, also when a choice is made. Choices
 * of grade and general leave the page as signals carrying the member's pid.
 */
#include <numeric>

#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Social/guild_pages.h"

using namespace Kalvo2Ui;

namespace {

constexpr const char* JOB_NAMES[] = {"JOB_WARRIOR", "JOB_ASSASSIN", "JOB_SURA", "JOB_SHAMAN", "JOB_WOLFMAN"};
constexpr float LINE = 26;
constexpr float DRAG_BY = 20;  // for each member

// Captions and member lines both come from here with the same widths, so the columns agree.
label cell(float width, Align align = Align::centre) {
    return {.min_size = {width, LINE}, .font_size = FONT_SIZE, .align = align, .ellipsis = true};
}
label caption(const char* key, float width, Align align = Align::centre) {
    label made = cell(width, align);
    made.text = interfaccia(key);
    made.color = GOLD;
    return made;
}

}  // namespace

GuildMembersPage::GuildMembersPage() : GuildPage(column{.pointer = Pointer::pass, .gap = 8}) {
    constexpr float NAME = 112, GRADE = 112, JOB = 72, LEVEL = 34, SHARE = 46, GENERAL = 58;
    const float list_font = for_fingers(FONT_SIZE, 22);
    auto lines = grid{.pointer = Pointer::ignore, .columns = 6, .gap = 4, .row_gap = 1}(
        caption("GUILD_MEMBER_NAME", NAME, Align::left),
        caption("GUILD_MEMBER_RANK", GRADE, Align::left),
        caption("GUILD_MEMBER_JOB", JOB),
        caption("GUILD_MEMBER_LEVEL", LEVEL),
        caption("GUILD_MEMBER_SPECIFIC_GRAVITY", SHARE),
        caption("GUILD_MEMBER_KNIGHT", GENERAL)
    );
    for (int i = 0; i < LINES; ++i) {
        Line& line = _lines[size_t(i)];
        // Captures the line's number, not a member, since scrolling puts other members into the
        // line. Grade 1, the master's, is never emitted.
        const auto choose_grade = [this, i](int grade) {
            const GuildMemberRecord* member = member_in(i);
            if (member && grade > 1) grade_chosen.emit(member->pid, grade);
        };
        const auto choose_general = [this, i](bool) {
            const GuildMemberRecord* member = member_in(i);
            if (!member) return;
            // The press has already flipped the box. It goes back to the known state, and the
            // opposite is only asked for.
            _lines[size_t(i)].general->down = member->general;  // until the server has agreed
            general_chosen.emit(member->pid, !member->general);
        };
        lines->add(line.name = cell(NAME, Align::left));
        lines->add(
            line.grade =
                drop_down{
                    .min_size = {GRADE, 0},
                    .font_size = FONT_SIZE,
                    .list_font_size = list_font,
                    .changed = {this, choose_grade},
                }
        );
        lines->add(line.job = cell(JOB));
        lines->add(line.level = cell(LEVEL));
        lines->add(line.share = cell(SHARE));
        lines->add(
            line.general = button{.place = centred, .style = theme.check_box, .toggled = {this, choose_general}}
        );
    }
    const auto scrolled = [this](float) { show_lines(); };
    _bar = add(row{.gap = 6}(std::move(lines), scroll_bar{.page = LINES, .step = 1, .moved = {this, scrolled}})
    ).child<ScrollBar>();
    add(_note = small_text(testo("GUILD_ONLY_MASTER"), GREY));
}

void GuildMembersPage::show(const PlayerGuild& guild) {
    // Only the address is kept, and later scrolling reads through it, so the guild must outlive
    // its use by this page.
    _guild = &guild;
    _grades.clear();
    for (const GuildGradeRecord& grade : guild->grades) _grades.push_back({.text = grade.name, .id = grade.num});
    // The furthest first line: 40 members give 40 - 13 = 27, and 13 or fewer give 0, which also
    // turns dragging off.
    const float most = std::max(0.0f, float(guild->members.size()) - LINES);
    _bar->most = most;
    // When members have left, the old position may lie past the new end. It is pulled back before
    // the lines are filled.
    _bar->value = std::min(*_bar->value, most);
    _note->visible = guild.ha_gilda() && !guild.sono_capo();
    show_lines();
}

const GuildMemberRecord* GuildMembersPage::member_in(int line) const {
    const size_t number = size_t(line) + size_t(*_bar->value);
    return _guild && number < (*_guild)->members.size() ? &(*_guild)->members[number] : nullptr;
}

// Needs _guild, so show() must have run. The total covers the whole guild and not just the lines
// in view, or the shares would change with scrolling.
void GuildMembersPage::show_lines() {
    const auto& members = (*_guild)->members;
    const auto add_offer = [](u64 sum, const GuildMemberRecord& member) { return sum + member.offer; };
    const u64 all_offers = std::accumulate(members.begin(), members.end(), u64(0), add_offer);
    for (int i = 0; i < LINES; ++i) show_line(_lines[size_t(i)], member_in(i), all_offers);
}

void GuildMembersPage::show_line(Line& line, const GuildMemberRecord* member, u64 all_offers) {
    const std::array<Control*, 6> cells = {line.name, line.grade, line.job, line.level, line.share, line.general};
    // An unused line is made transparent rather than taken out, so the grid keeps its cells.
    for (Control* one : cells) one->tint = member ? Color() : Color(0, 0, 0, 0);
    const u32 pid = member ? member->pid : 0;
    // What is chosen in an open list was meant for whom the line showed before.
    if (std::exchange(line.pid, pid) != pid) line.grade->child<PopupMenu>()->close();
    line.grade->disabled = line.general->disabled = !member || !_guild->sono_capo();
    if (!member) return;
    const bool known_job = member->job >= 0 && member->job < std::ssize(JOB_NAMES);
    line.name->text = member->name;
    line.job->text = known_job ? testo(JOB_NAMES[member->job]) : "?";
    line.level->text = std::to_string(member->level);
    // Rounded down: 250 of 1000 is 25%, while three equal offers read 33% each. As long as nobody
    // has offered anything, it is 0%.
    line.share->text = fill_text("%d%%", all_offers ? member->offer * u64(100) / all_offers : 0);
    line.general->down = member->general;

    // The master keeps his grade, and nobody else can get it.
    const bool leads = member->grade == 1;
    // Counts on the first grade in the list being the master's. He gets that entry alone, the
    // others get the rest.
    line.grade->entries = leads ? std::vector(_grades.begin(), _grades.begin() + 1)
                                : std::vector(_grades.begin() + 1, _grades.end());
    line.grade->chosen = member->grade;
    // Has to follow the general rule above, which enables the list for a player who is master,
    // even on his own line.
    if (leads) line.grade->disabled = true;
}

// ---- Scrolling: by the wheel, or by dragging the list itself ----

bool GuildMembersPage::pointer_input(const PointerEvent& event) {
    if (event.kind == PointerEvent::wheel) return _bar->pointer_input(event);
    if (event.kind == PointerEvent::press) _dragged = 0;
    if (event.kind == PointerEvent::motion && screen.held == this) {
        _dragged += event.movement.y / to_screen().scale();
        // Whole members are taken off and the remainder is kept for the next motion: 50 down moves
        // the list back by 2 and leaves 10. Without the remainder, slow drags would never move it.
        const float members = std::trunc(_dragged / DRAG_BY);
        _dragged -= members * DRAG_BY;
        scroll_by(-members);
    }
    return _bar->most > 0;
}

bool GuildMembersPage::takes_drag(Vec2 way) {
    constexpr float TREMBLING = 8;  // of a finger that only taps
    _dragged = 0;
    // The way must be more vertical than sideways and longer than the trembling: (5, 12) is taken,
    // (12, 10) and (0, 6) are not.
    return _bar->most > 0 && std::abs(way.y) > std::max(TREMBLING, std::abs(way.x));
}

// One entry reads like "X[Member*]Warrior/30/25% G": the star means that the grade can't be
// changed, the G marks a general. Empty lines are skipped.
std::string GuildMembersPage::descrivi() const {
    std::string text;
    for (int i = 0; i < LINES; ++i) {
        const Line& line = _lines[size_t(i)];
        if (!member_in(i)) continue;
        text += fill_text(
            "%s%s[%s%s]",
            text.empty() ? "" : ", ",
            *line.name->text,
            line.grade->text(),
            line.grade->disabled ? "*" : ""
        );
        text += fill_text(
            "%s/%s/%s%s",
            *line.job->text,
            *line.level->text,
            *line.share->text,
            line.general->down ? " G" : ""
        );
    }
    return text;
}
