#include "src/Services/skill_icon.h"

#include "engine/text/fill.h"
#include "src/Services/asset_io.h"
#include "src/Services/skill_database.h"

std::optional<SkillIconPlace> skill_icon_place(int skill) {
    constexpr const char* SHEETS[] = {"skillwarrior.png", "skillassassin.png", "skillsura.png", "skillshaman.png"};
    constexpr int SHOWN = 6, ROWS_A_BRANCH = 3, IN_A_ROW = 3, SIDE = 32;
    const int number = skill - 1, place = number % SKILLS_OF_A_BRANCH;
    if (number < 0 || number >= SKILLS_OF_A_CLASS * std::ssize(SHEETS) || place >= SHOWN) return {};
    const int branch = number % SKILLS_OF_A_CLASS / SKILLS_OF_A_BRANCH;
    const Vec2 cell = {2 * (place % IN_A_ROW), ROWS_A_BRANCH * branch + place / IN_A_ROW};
    return SkillIconPlace{SHEETS[number / SKILLS_OF_A_CLASS], {cell * float(SIDE), Vec2(SIDE)}};
}

Picture skill_icon(int skill) {
    const auto place = skill_icon_place(skill);
    const std::string file = place ? place->sheet : fill_text("icon/skill/%d.png", skill);
    const std::string path = "Assets/Textures/UI/" + file;
    return AssetIO::exists(path) ? Picture(path, place ? place->part : Rect()) : Picture();
}
