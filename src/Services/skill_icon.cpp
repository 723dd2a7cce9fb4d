/*
 * Finds a skill's picture: first among the guilds' scattered cells, then by arithmetic on the
 * sheet of its class, and last as a file named by its number. If the file isn't there, the picture
 * is empty.
 */
#include "src/Services/skill_icon.h"

#include "engine/text/fill.h"
#include "src/Services/asset_io.h"
#include "src/Services/skill_database.h"

namespace {

constexpr float SIDE = 32;

// Those of guilds lie scattered over a sheet that they once shared with others.
constexpr struct {
    int skill;
    Vec2 corner;
} OF_GUILDS[] = {
    {152, {0, 96}}, {153, {192, 64}}, {154, {0, 128}}, {155, {32, 96}}, {156, {160, 64}}, {157, {160, 96}}};

}  // namespace

std::optional<SkillIconPlace> skill_icon_place(int skill) {
    for (const auto& [of_guild, corner] : OF_GUILDS)
        if (of_guild == skill) return SkillIconPlace{"newskillcommon.png", {corner, Vec2(SIDE)}};
    constexpr const char* SHEETS[] = {"skillwarrior.png", "skillassassin.png", "skillsura.png", "skillshaman.png"};
    constexpr int SHOWN = 6, ROWS_A_BRANCH = 3, IN_A_ROW = 3;
    const int number = skill - 1, place = number % SKILLS_OF_A_BRANCH;
    // Each branch has 15 numbers but only its first 6 have a cell; the rest, and all above 120,
    // get nothing here.
    if (number < 0 || number >= SKILLS_OF_A_CLASS * std::ssize(SHEETS) || place >= SHOWN) return {};
    const int branch = number % SKILLS_OF_A_CLASS / SKILLS_OF_A_BRANCH;
    // Columns are two cells apart. Skill 20 has number 19, place 4 and branch 1: cell (2, 4),
    // corner (64, 128) on the warrior's sheet.
    const Vec2 cell = {2 * (place % IN_A_ROW), ROWS_A_BRANCH * branch + place / IN_A_ROW};
    return SkillIconPlace{SHEETS[number / SKILLS_OF_A_CLASS], {cell * SIDE, Vec2(SIDE)}};
}

Picture skill_icon(int skill) {
    const auto place = skill_icon_place(skill);
    const std::string file = place ? place->sheet : fill_text("icon/skill/%d.png", skill);
    const std::string path = "Assets/Textures/UI/" + file;
    return AssetIO::exists(path) ? Picture(path, place ? place->part : Rect()) : Picture();
}
