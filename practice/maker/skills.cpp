#include "practice/maker/skills.h"

#include "engine/data/image_files.h"
#include "engine/text/fill.h"

namespace practice {

namespace {

const std::map<std::string, std::string> KINDS = {
    {"blow", "MELEE_ATTACK|NEED_TARGET|CAN_CHANGE_DIRECTION"},
    {"charge", "CHARGE_ATTACK|NEED_TARGET|CAN_CHANGE_DIRECTION"},
    {"shot", "NEED_TARGET|CAN_CHANGE_DIRECTION"},
    {"friend", "CAN_USE_FOR_ME|ONLY_FOR_ALLIANCE"},
    {"around", ""},
    {"myself", ""},
};

// The client puts a skill's strength in for k; at each level it is at least what the service asks for.
constexpr const char* PRICE = "8 + 100 * k";

// Each class has thirty numbers, the second branch from the sixteenth on. Its pictures lie below those of the first.
Image picture_of(int skill, const std::filesystem::path& pictures) {
    constexpr const char* CLASSES[] = {"warrior", "assassin", "sura", "shaman"};
    constexpr int SIDE = 32, IN_A_ROW = 3;
    const int number = skill - 1, branch = number % 30 / 15, place = number % 15;
    const std::string sheet = read_text_file(pictures / fill_text("skill%s.png", CLASSES[number / 30]));
    const int row = 3 * branch + place / IN_A_ROW;
    return decode_image(as_bytes(sheet)).part(place % IN_A_ROW * 2 * SIDE, row * SIDE, SIDE, SIDE);
}

}  // namespace

void put_skills(const ContentFolder& content, const Json& skills) {
    std::string table, attributes;
    for (const auto& [number, skill] : skills.entries()) {
        const auto kind = KINDS.find(skill.get("kind", ""));
        if (kind == KINDS.end()) throw Mistake("skill " + number + " is of no kind that there is");
        std::vector<std::string> columns(27);
        columns[0] = number;
        columns[8] = PRICE;
        columns[11] = skill.get("wait", "0");
        columns[25] = skill.get("reach", "0");
        std::string line;
        for (const std::string& column : columns) line += (line.empty() ? "" : "\t") + column;
        table += line + "\n";

        const std::string weapons = skill.get("with", "");
        const std::string limited = weapons.empty() ? "" : "|WEAPON_LIMITATION";
        attributes += fill_text("%s\t%s\t%s\n", number, kind->second + limited, weapons);
    }
    content.put("Assets/Data/skilltable.txt", table);
    content.put("Assets/Data/skill_attributi.txt", attributes);
}

void put_affect_icons(
    const ContentFolder& content, const Json& skills, const Json& skill_names, const Json& other_names,
    const std::filesystem::path& pictures
) {
    Json table = Json::object();
    const auto add = [&table](const std::string& number, const Json& name) {
        const std::string icon = fill_text("Assets/Textures/UI/icon/affect/%s.png", number);
        table.set(number, {{"icon", icon}, {"voce", ""}, {"name", name}});
        return icon;
    };
    for (const auto& [number, skill] : skills.entries())
        if (skill.get("lasts", 0) > 0)
            content.put(add(number, skill_names[number]), encode_png(picture_of(Json(number).as(1), pictures)));
    for (const auto& [number, name] : other_names.entries()) add(number, name);  // their pictures are drawn
    content.put_json("Assets/Data/affect_icons.json", table);
}

}  // namespace practice
