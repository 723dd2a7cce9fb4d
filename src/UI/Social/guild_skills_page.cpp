/*
 * Lays out the guild's skills: the passive points, a grid of cells with icon, level and "+"
 * button, and a gauge of the guild's power. The constructor builds the widgets once and keeps
 * references to those that change; show() then rewrites them from the guild's record. A press
 * changes nothing here: it only emits `used`, `raised` or `refill_pressed`, and what is shown
 * follows with the next show(). descrivi() reads the widgets back rather than the record, so it
 * tells what the player sees.
 */
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/guild_comandi.h"
#include "src/Services/skill_icon.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Social/guild_pages.h"

using namespace Kalvo2Ui;

namespace {

// Multiplied over the icon of a skill at level 0; show() puts the default tint back once it has a
// level.
constexpr Color UNLEARNED = {0.45f, 0.45f, 0.45f};

}  // namespace

GuildSkillsPage::GuildSkillsPage() : GuildPage(column{.gap = 10}) {
    add(row{}(heading(interfaccia("GUILD_SKILL_PASSIVE")), _points = value()));
    add(heading(interfaccia("GUILD_SKILL_ACTIVE")));
    add(grid{.columns = 3, .gap = 8}(each(COUNT, [this](int number) { return cell(number); })));
    add(_note = small_text(testo("GUILD_NO_SKILL_PERMISSION"), GREY));
    add(row{}(heading(interfaccia("GUILD_SKILL_POWER")), _power = value()));
    add(row{.gap = 10}(
        _gauge =
            progress_bar{
                .place = stretched({0, 0.5f}, {1, 0.5f}, {0, -7}),
                .share = 1,
                .fill = BoxStyle{.picture = "Assets/Textures/UI/pattern/spgauge/01.png", .tiled = true},
            },
        _refill =
            button{
                .name = "Heal_GSP_Button",
                .text = interfaccia("GUILD_SKIlL_HEAL_GSP"),
                .pressed = {this, [this] { refill_pressed.emit(); }},
            }
    ));
}

// `number` is the place in the grid and in `_skills`, from 0; `skill` is the number that names,
// icons and signals go by. The lambdas capture `skill` by value, since they run long after this
// call has ended.
std::unique_ptr<Column> GuildSkillsPage::cell(int number) {
    const int skill = FIRST + number;
    Skill& made = _skills[size_t(number)];
    return column{.share = 1, .gap = 3}(
        row{.place = centred}(
            made.icon =
                button{
                    .name = fill_text("Skill_%d", skill),
                    .tooltip = LocaleClient::descrizione_abilita(skill),
                    .icon = skill_icon(skill),
                    .icon_size = {32, 32},
                    .style = theme.slot,
                    .pressed = {this, [this, skill] { used.emit(skill); }},
                },
            made.level = label{.min_size = {16, 0}, .color = GOLD, .align = Align::centre},
            made.raise =
                button{
                    .name = fill_text("Learn_%d", skill),
                    .place = centred,
                    .text = "+",
                    .bold = true,
                    .pressed = {this, [this, skill] { raised.emit(skill); }},
                }
        ),
        label{
            .min_size = {128, 0},
            .text = LocaleClient::nome_abilita(skill),
            .font_size = FONT_SIZE,
            .align = Align::centre,
            .ellipsis = true,
        }
    );
}

void GuildSkillsPage::show(const PlayerGuild& guild) {
    const GuildSkillsRecord& skills = guild->skills;
    const bool may = guild.ho_permesso(GuildComandi::AUTH_SKILL);
    for (size_t i = 0; i < _skills.size(); ++i) {
        // The record's levels start at its own FIRST, the page's cells at the page's. Were the
        // page's FIRST 2 greater, cell 0 would read levels[2]. COUNT cells from there on must lie
        // within the record's array.
        const int level = skills.levels[i + FIRST - GuildSkillsRecord::FIRST];
        _skills[i].level->text = level > 0 ? std::to_string(level) : "";
        _skills[i].icon->tint = level > 0 ? Color() : UNLEARNED;
        // To use a skill takes a level and the permission; to raise it takes the permission, a
        // point to spend and a level below the highest. So with one point left a skill at level 0
        // shows "+" beside a disabled icon.
        _skills[i].icon->disabled = level == 0 || !may;
        _skills[i].raise->visible = may && skills.points > 0 && level < GUILD_SKILL_MAX_LEVEL;
    }
    _points->text = std::to_string(skills.points);
    // Without a guild the permission is no matter, so the note stays hidden.
    _note->visible = guild.ha_gilda() && !may;
    // At least 1, so that the gauge never gets an empty range: with no power at all the text reads
    // "0 / 1".
    const int most = std::max(skills.max_power, 1);
    _power->text = fill_text("%d / %d", skills.power, most);
    _gauge->most = float(most);
    _gauge->value = float(skills.power);
    _refill->disabled = !guild.ha_gilda();
}

std::string GuildSkillsPage::descrivi() const {
    std::string text = fill_text("punti %s energia %s | [", *_points->text, *_power->text);
    for (int i = 0; i < COUNT; ++i) {
        const Skill& skill = _skills[size_t(i)];
        // A skill at level 3 that can be raised ends in "lv3+"; one at level 0 has nothing after
        // "lv", since its label is empty.
        text += fill_text("%s%d:lv%s%s", i ? ", " : "", FIRST + i, *skill.level->text, skill.raise->visible ? "+" : "");
    }
    return text + "]";
}
