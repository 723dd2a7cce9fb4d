/*
 * Shows the guild's grades as a table of names and rights, and turns clicks into wishes. show
 * takes over what the guild data says as `told`; a click flips a bit in `wanted` and emits the
 * result through rights_chosen. The boxes are drawn from `told` alone, so a tick moves only when a
 * later show brings the new rights.
 */
#include <utility>

#include "engine/core/tree.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/guild_comandi.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Social/guild_pages.h"

using namespace Kalvo2Ui;

namespace {

// This order is that of the columns, of each line's buttons and of the marks in descrivi.
constexpr struct {
    const char* caption;
    int bit;
} RIGHTS_SHOWN[] = {
    {"GUILD_GRADE_PERMISSION_JOIN", GuildComandi::AUTH_ADD_MEMBER},
    {"GUILD_GRADE_PERMISSION_DELETE", GuildComandi::AUTH_REMOVE_MEMBER},
    {"GUILD_GRADE_PERMISSION_NOTICE", GuildComandi::AUTH_NOTICE},
    {"GUILD_GRADE_PERMISSION_SKILL", GuildComandi::AUTH_SKILL},
};

label caption(const char* key, Align align = Align::centre) {
    label made = small_text(interfaccia(key), GOLD);
    made.align = align;
    return made;
}

}  // namespace

GuildGradesPage::GuildGradesPage() : GuildPage(column{.gap = 8}) {
    // Number, name and one column for each right. The cells are added one by one, so each row has
    // to fill exactly this many or the following ones shift.
    auto lines = grid{
        .columns = 2 + RIGHTS,
        .gap = 10,
        .row_gap = 1}(caption("GUILD_GRADE_NUM"), caption("GUILD_GRADE_RANK", Align::left));
    for (const auto& right : RIGHTS_SHOWN) lines->add(caption(right.caption));
    for (int grade = 1; grade <= GRADES; ++grade) {
        Line& line = _lines[size_t(grade - 1)];
        lines->add(label{.text = std::to_string(grade), .font_size = FONT_SIZE, .align = Align::centre});
        lines->add(
            line.name =
                button{
                    .min_size = {110, 24},
                    .share = 1,
                    .font_size = FONT_SIZE,
                    .align = Align::left,
                    .style = theme.flat_button,
                    .pressed = {this, [this, grade] { name_pressed.emit(grade); }},
                }
        );
        for (size_t i = 0; i < std::size(RIGHTS_SHOWN); ++i) {
            const int bit = RIGHTS_SHOWN[i].bit;
            // The button's new state is ignored, for the wish is worked out from the bits.
            const auto flip = [this, grade, bit](bool) { cambia_permesso_grado(grade, bit); };
            lines->add(line.rights[i] = button{.place = centred, .style = theme.check_box, .toggled = {this, flip}});
        }
    }
    add(std::move(lines));
    add(_note = small_text(testo("GUILD_ONLY_MASTER"), GREY));
}

// Quick clicks are as many wishes, though the server hasn't answered the first one yet.
void GuildGradesPage::cambia_permesso_grado(int grado, int permesso) {
    constexpr double ANSWERED = 2;  // or refused
    if (grado < 1 || grado > GRADES) return;
    Line& line = _lines[size_t(grado - 1)];
    // Gives the time since the last click on this line and restarts the clock. With told = 1,
    // quick clicks on bits 2 and 4 send 3 and then 7; starting from `told` each time would send 5
    // and lose the first. After more than two seconds it starts from `told` again.
    if (now() - std::exchange(line.wished_at, now()) > ANSWERED) line.wanted = line.told;
    line.wanted ^= permesso;
    // The click has already flipped the box; this puts it back to what is known.
    show_rights(line);
    rights_chosen.emit(grado, line.wanted);
}

void GuildGradesPage::show_rights(const Line& line) {
    for (size_t i = 0; i < line.rights.size(); ++i) line.rights[i]->down = (line.told & RIGHTS_SHOWN[i].bit) != 0;
}

void GuildGradesPage::show(const PlayerGuild& guild) {
    const bool leads = guild.sono_capo();
    _note->visible = guild.ha_gilda() && !leads;
    for (const GuildGradeRecord& grade : guild->grades) {
        Line& line = _lines[size_t(grade.num - 1)];
        // `wanted` stays untouched, so an answer arriving between quick clicks doesn't undo the
        // later ones.
        line.told = grade.auth_flag;
        line.name->text = grade.name;
        // The first grade stays locked for the leader too, both its name and its rights.
        line.name->disabled = !leads || grade.num == 1;
        for (const Ref<Button>& right : line.rights) right->disabled = *line.name->disabled;
        show_rights(line);
    }
}

std::string GuildGradesPage::descrivi() const {
    std::string text;
    for (int i = 0; i < GRADES; ++i) {
        const Line& line = _lines[size_t(i)];
        // Reads the buttons and not the bits, so it tells what is on the screen: "1 Master xxxx, 2
        // Elder x---".
        text += fill_text("%s%d %s ", i ? ", " : "", i + 1, *line.name->text);
        for (const Ref<Button>& right : line.rights) text += right->down ? "x" : "-";
    }
    return text;
}
