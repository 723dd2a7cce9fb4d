#include "practice/maker/skills.h"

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

}  // namespace practice
