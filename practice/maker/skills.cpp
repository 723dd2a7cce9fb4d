/*
 * Turns the list of skills into two tables of tab-separated rows, and builds the index of icons
 * for whatever works on the player for a while. Passive skills stay out of the two tables, but can
 * still get an icon if they last. Rows and pictures are made in memory and handed to the content
 * folder under fixed paths.
 */
#include "practice/maker/skills.h"

#include "engine/data/image_files.h"
#include "engine/text/fill.h"
#include "practice/service/world_file.h"
#include "src/Services/skill_icon.h"

namespace practice {

namespace {

const std::map<std::string, std::string> KINDS = {
    {"blow", "MELEE_ATTACK|NEED_TARGET|CAN_CHANGE_DIRECTION"},
    {"charge", "CHARGE_ATTACK|NEED_TARGET|CAN_CHANGE_DIRECTION"},
    {"shot", "NEED_TARGET|CAN_CHANGE_DIRECTION"},
    {"friend", "SEARCH_TARGET|CAN_USE_FOR_ME|ONLY_FOR_ALLIANCE"},
    {"around", ""},
    {"myself", ""},
};

// Reads and decodes the whole sheet for each skill. A number without a place on any sheet fails at
// value(), so only skills that have an icon may be given `lasts`.
Image picture_of(int skill, const std::filesystem::path& pictures) {
    const SkillIconPlace place = skill_icon_place(skill).value();
    const Image sheet = decode_image(read_needed_file(pictures / place.sheet));
    const glm::ivec2 corner = place.part.position, size = place.part.size;
    return sheet.part(corner.x, corner.y, size.x, size.y);
}

}  // namespace

void put_skills(const ContentFolder& content, const Json& skills) {
    std::string table, attributes;
    for (const auto& [number, skill] : skills.entries()) {
        if (skill.get("kind", "") == "passive") continue;  // there is nothing to pay, to wait for or to aim at
        const auto kind = KINDS.find(skill.get("kind", ""));
        if (kind == KINDS.end()) throw Mistake("skill " + number + " is of no kind that there is");
        // Columns count by position: those that aren't set stay empty but keep their tabs.
        std::vector<std::string> columns(27);
        columns[0] = number;
        columns[8] = SkillKind::PRICE;
        columns[11] = skill.get("wait", "0");
        if (skill.get("toggles", false)) columns[14] = "TOGGLE";
        columns[25] = skill.get("reach", "0");
        std::string line;
        // A tab is put only once the line holds something, so column 0 must never be empty, or the
        // columns after it would move one to the left.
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
    // Gives back the path that it entered, so that the picture is put just where the table says.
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
