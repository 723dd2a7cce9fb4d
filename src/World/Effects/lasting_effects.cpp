/*
 * Works out which effects an actor carries while something about him lasts: an affect, his race or
 * empire, his weapon, armour, sash or shining items. Each of these functions takes plain numbers
 * and returns a new list of files and bones, empty if nothing applies; putting them on the actor
 * is left to the caller. Some rules are constant tables in the code, the others come from the JSON
 * behind table(). For gear, Item first gathers what that JSON says about a vnum, and its type then
 * decides.
 */
#include "src/World/Effects/lasting_effects.h"

#include <algorithm>
#include <limits>
#include <map>

#include "engine/core/find.h"
#include "engine/text/fill.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/World/Actors/pc_models.h"

namespace lasting_effects {

namespace {

constexpr const char *BODY = "Bip01", *HEAD = "Bip01 Head";
// Places rather than bones of a skeleton. weapon_bone turns them into the bone of a race, so lists
// that name them need that step.
constexpr const char *PART_WEAPON = "PART_WEAPON", *PART_WEAPON_LEFT = "PART_WEAPON_LEFT";

struct ActorEffectTable {
    Json json;
};

// Keys in JSON are text, so the number is written out first: ("item", 290) finds
// table()["item"]["290"].
template <class Key> Json entry(const char* kind, const Key& key) { return table()[kind][fill_text("%s", key)]; }

}  // namespace

const Json& table() {
    // Handed over as a function instead of being called here, so that content_table decides when
    // the file is read.
    const auto read = [] { return ActorEffectTable{AssetIO::read_json("Assets/Data/effetti_attore.json")}; };
    return content_table<ActorEffectTable>(read).json;
}

// ---- What works on him ----

Effects of_affect(int bit) {
    // Looked up by the number of the bit, not by its mask. Some bits share a file, such as 48 and
    // 49, so the lists of two bits can be equal.
    static const std::map<int, EffectOnActor> AFFETTI = {
        {0, {"d:/locale/en/effect/gm.mse", BODY}},
        {3, {"d:/orvu work/effect/hit/blow_poison/poison_loop.mse", BODY}},
        {4, {"d:/orvu work/effect/affect/slow.mse"}},
        {5, {"d:/orvu work/effect/etc/stun/stun_loop.mse", HEAD}},
        {6, {"d:/orvu work/effect/etc/ready/ready.mse"}},
        {16, {"d:/orvu work/pc/warrior/effect/gyeokgongjang_loop.mse"}},
        {17, {"d:/orvu work/pc/assassin/effect/gyeonggong_loop.mse"}},
        {19, {"d:/orvu work/pc/sura/effect/gwigeom_loop.mse", "Bip01 R Finger2"}},
        {20, {"d:/orvu work/pc/sura/effect/fear_loop.mse"}},
        {21, {"d:/orvu work/pc/sura/effect/jumagap_loop.mse"}},
        {22, {"d:/orvu work/pc/shaman/effect/3hosin_loop.mse"}},
        {23, {"d:/orvu work/pc/shaman/effect/boho_loop.mse"}},
        {24, {"d:/orvu work/pc/shaman/effect/10kwaesok_loop.mse"}},
        {25, {"d:/orvu work/pc/sura/effect/heuksin_loop.mse"}},
        {26, {"d:/orvu work/pc/sura/effect/muyeong_loop.mse"}},
        {28, {"d:/orvu work/effect/hit/blow_flame/flame_loop.mse", BODY}},
        {29, {"d:/orvu work/pc/shaman/effect/6gicheon_hand.mse", "Bip01 R Hand"}},
        {30, {"d:/orvu work/pc/shaman/effect/jeungryeok_hand.mse", "Bip01 L Hand"}},
        {32, {"d:/orvu work/pc/sura/effect/pabeop_loop.mse", HEAD}},
        {33, {"d:/orvu work/pc/warrior/effect/gyeokgongjang_loop.mse"}},
        {35, {"d:/orvu work/effect/etc/guild_war_flag/flag_red.mse"}},
        {36, {"d:/orvu work/effect/etc/guild_war_flag/flag_blue.mse"}},
        {37, {"d:/orvu work/effect/etc/guild_war_flag/flag_yellow.mse"}},
        {45, {"d:/orvu work/pc/shaman/effect/chunwoon_4_target.mse"}},
        {46, {"d:/orvu work/pc/shaman/effect/chunwoon_moojuk.mse", BODY}},
        {48, {"d:/orvu work/effect/monster2/redd_moojuk.mse"}},
        {49, {"d:/orvu work/effect/monster2/redd_moojuk.mse"}},
        {50, {"d:/orvu work/effect/monster2/redd_moojuk_blue.mse"}},
        {51, {"d:/orvu work/effect/dorvek_work/dorvek_traitor/dorvek_pvpeffect.mse", BODY}},
        {52, {"d:/orvu work/effect/dorvek_work/dorvek_traitor/dorvek_pvpeffect.mse", BODY}},
        {53, {"d:/locale/common/effect/auto_hunt.mse", BODY}},
    };
    const auto* shown = find_in(AFFETTI, bit);
    // A bit without a row gives an empty list, so lists can be joined without a check.
    return shown ? Effects{*shown} : Effects();
}

// ---- Who he is ----

Effects of_race(int number, bool pc) {
    Effects found;
    // Players and all others share one section, and the prefix keeps them apart: number 1 is "pc1"
    // for a player and "1" otherwise.
    const Json race = entry("razze", pc ? fill_text("pc%d", number) : std::to_string(number));
    for (const Json& worn : race["agganciati"].items()) found.push_back({worn.get("mse", ""), worn.get("osso", "")});
    return found;
}

Effects of_damaged_stone(int number, int level) {
    const Json stone = entry("razze", number);
    // Each level of damage has its own file, and a level that isn't listed has no smoke. The bone
    // is the same for all levels.
    const std::string smoke = stone["fumo"].get(std::to_string(level), "");
    return smoke.empty() ? Effects() : Effects{{smoke, stone.get("osso_fumo", "")}};
}

Effects of_empire(int empire) {
    // Guards the index below, where 1 to 3 become 0 to 2: empire 2 gives "empire_B".
    if (empire < 1 || empire > 3) return {};
    return {
        {fill_text("d:/orvu work/effect/etc/empire/empire_%s.mse", std::array{"A", "B", "C"}[size_t(empire - 1)]),
         BODY}};
}

// ---- What he wears ----

namespace {

// What three sections of the table say about one vnum. If they lack it, type and subtype are
// empty, the level is 0 and nothing shines, so the tests on its type fail by themselves.
struct Item {
    explicit Item(int vnum) : Item(entry("item", vnum), entry("raffinamento", vnum).as(0), entry("shining", vnum)) {}
    std::string type, subtype;  // empty: the table lacks it
    int stands_for;             // of a costume: the kind of weapon
    int shining_number;         // below 0: none
    int refined;
    std::vector<std::string> shining;

    // Empty: it is no weapon.
    std::string weapon() const {
        // A real weapon names its kind in its subtype. A costume has only a number for it, which
        // is turned into the same sort of name, so callers can compare both alike.
        if (type == "ITEM_WEAPON") return subtype;
        const bool costume = type == "ITEM_COSTUME" && subtype == "COSTUME_WEAPON";
        if (!costume) return "";
        // A number outside the known kinds is moved to the nearest one before its name is asked
        // for.
        return std::string(PCModels::sottotipo_arma(std::clamp<int>(stands_for, PCModels::SPADA, PCModels::FRECCIA)));
    }

private:
    // The record is a list read by position: type, subtype, kind of weapon, shining number. The
    // order has to match that of the JSON.
    Item(const Json& record, int refine_level, const Json& shining_effects)
        : type(record[0].as("")),
          subtype(record[1].as("")),
          stands_for(record[2].as(0)),
          shining_number(record[3].as(-1)),
          refined(refine_level),
          shining(shining_effects.as(std::vector<std::string>())) {
        // Empty names go here, so that the loops over shining needn't check for them.
        std::erase(shining, "");
    }
};

// "sword_%d_s" for 7, 8 and 9. Higher ones shine like these.
EffectOnActor refined(const std::string& file, int level, const char* bone) {
    // The file becomes part of the format, so it must hold one %d for the level: "armor/armor_%d"
    // at 8 ends in "armor/armor_8.mse", and at 12 in "armor/armor_9.mse".
    return {fill_text("d:/orvu work/pc/common/effect/" + file + ".mse", std::min(level, 9)), bone};
}
// Callers have to test for this themselves, because refined() limits the level only upwards and
// would name a file for 6 as well.
constexpr int SHINES_FROM = 7;

void add_glow_of(const Item& weapon, Effects& effects) {
    const std::string& kind = weapon.subtype;
    const auto add = [&](const char* file, const char* bone) {
        effects.push_back(refined(file, weapon.refined, bone));
    };
    if (weapon.refined < SHINES_FROM || kind == "WEAPON_SWORD") return;
    if (kind == "WEAPON_BOW") return add("sword/sword_%d_b", PART_WEAPON_LEFT);
    if (kind == "WEAPON_FAN") return add("sword/sword_%d_f", PART_WEAPON);
    const bool small = kind == "WEAPON_DAGGER" || kind == "WEAPON_BELL" || kind == "WEAPON_ARROW";
    // At level 8 a bell gets sword_8_s and a two-handed weapon sword_8, once each. A dagger gets
    // sword_8_s twice, as the line below adds the left hand.
    add(small ? "sword/sword_%d_s" : "sword/sword_%d", PART_WEAPON);
    if (kind == "WEAPON_DAGGER") add("sword/sword_%d_s", PART_WEAPON_LEFT);
}

bool lies_between(int vnum, int first, int last) { return first <= vnum && vnum <= last; }

}  // namespace

Effects of_sword_aura(int weapon) {
    // Compares the subtype of the item itself, so a costume counts as a sword here, even if it
    // stands for a two-handed weapon.
    const bool long_one = Item(weapon).subtype == "WEAPON_TWO_HANDED";
    return {
        {fill_text("d:/orvu work/pc/warrior/effect/geom_%s_loop.mse", long_one ? "spear" : "sword"),
         "equip_right_hand"}};
}

Effects of_weapon(int vnum, bool rides) {
    const Item item(vnum);
    Effects effects;
    // Refinement shows on real weapons only. A costume skips this and can still shine below.
    if (item.type == "ITEM_WEAPON") {
        if (item.subtype == "WEAPON_SWORD" && lies_between(vnum, 290, 299))
            effects.push_back({"d:/orvu work/pc/common/effect/armor/armor-5-1.mse", BODY});
        add_glow_of(item, effects);
    }
    const std::string kind = item.weapon();
    if (kind.empty()) return effects;
    // A dagger shines in both hands, a fan only while its owner rides.
    const bool in_both_hands = kind == "WEAPON_DAGGER" || (kind == "WEAPON_FAN" && rides);
    for (const std::string& file : item.shining) {
        // A bow is held in the left hand alone, so it is left out here and added by the next line.
        if (kind != "WEAPON_BOW") effects.push_back({file, PART_WEAPON});
        if (kind == "WEAPON_BOW" || in_both_hands) effects.push_back({file, PART_WEAPON_LEFT});
    }
    return effects;
}

Effects of_armour(int vnum) {
    const Item item(vnum);
    const bool armour = item.type == "ITEM_ARMOR" && item.subtype == "ARMOR_BODY";
    Effects effects;
    // These come on top of what refinement and shining add: 12010 at level 9 has both of these
    // files and armor_9 too.
    if (armour && lies_between(vnum, 12010, 12049))
        for (const char* file : {"armor-4-2-1", "armor-4-2-2"})
            effects.push_back({fill_text("d:/orvu work/pc/common/effect/armor/%s.mse", file), BODY});
    if (armour && item.refined >= SHINES_FROM) effects.push_back(refined("armor/armor_%d", item.refined, BODY));
    // A costume of the body gets here without the two steps above, so it shows just its shining.
    if (armour || (item.type == "ITEM_COSTUME" && item.subtype == "COSTUME_BODY"))
        for (const std::string& file : item.shining) effects.push_back({file, BODY});
    return effects;
}

Effects of_sash(int part) {
    constexpr int FIRST = 85000;
    static const std::map<int, const char*> WINGS = {
        {87014, "d:/orvu work/effect/dorvek_thunderangel/dorvek_wing.mse"},
        {86081, "d:/orvu work/effect/dorvek_akatsuki/dorvek_sash.mse"},
        {85101, "d:/orvu work/effect/tivaro/rado_48/armor.mse"},
        {85102, "d:/orvu work/effect/tivaro/rado_48/sword.mse"},
    };
    // The upper limit keeps the sum below from overflowing an int. A part of 0 or less means that
    // there is no sash.
    if (part <= 0 || part > std::numeric_limits<int>::max() - FIRST) return {};
    const int vnum = FIRST + part;
    Effects effects;
    // Looked up by the sash's own vnum, before a model is chosen: part 2014 is 87014 and has
    // wings.
    if (const auto* wings = find_in(WINGS, vnum)) effects.push_back({*wings, BODY});
    const bool looks_like_another = lies_between(vnum, 85500, 85999) || lies_between(vnum, 86500, 86999);
    // In these two ranges the shining is that of the sash 500 lower, so 85512 shines like 85012.
    const Item model(looks_like_another ? vnum - 500 : vnum);
    if (model.type == "ITEM_COSTUME" && (model.subtype == "COSTUME_SASH" || model.subtype == "COSTUME_NEW_SASH"))
        for (const std::string& file : model.shining) effects.push_back({file, BODY});
    return effects;
}

Effects of_shining(const std::array<u32, 3>& items, int weapon) {
    // Each kind of weapon has its own block of numbers under "W". A dagger with the shining number
    // 5 looks up "W10005", and "W12005" for the left hand.
    static const std::map<std::string, int> NUMBERS_OF = {
        {"WEAPON_DAGGER", 10000},
        {"WEAPON_FAN", 8000},
        {"WEAPON_BELL", 6000},
        {"WEAPON_BOW", 4000},
        {"WEAPON_TWO_HANDED", 2000},
    };
    constexpr int IN_THE_LEFT_HAND = 12000;
    Effects effects;
    const auto add = [&effects](const char* kind, int number) {
        const Json shown = entry("shining_slot", kind + std::to_string(number));
        // A number without a row adds nothing, so a missing variant doesn't leave an entry with an
        // empty file.
        if (!shown.is_null()) effects.push_back({shown[0].as(""), shown[1].as("")});
    };
    for (size_t place = 0; place < items.size(); ++place) {
        const Item item{int(items[place])};
        // An item of any other type gets -1, like a shining one without a number, and its place is
        // skipped.
        const int number = item.type == "ITEM_SHINING" ? item.shining_number : -1;
        if (number < 0) continue;
        if (place == 1) add("A", number);
        if (place == 2) add("S", number);
        // Only place 0 goes with the weapon. The other places have added theirs by now and leave
        // through the empty kind, as does place 0 when no weapon is held.
        const std::string kind = place == 0 ? Item(weapon).weapon() : "";
        if (kind.empty()) continue;
        add("W", value_in(NUMBERS_OF, kind) + number);
        if (kind == "WEAPON_DAGGER") add("W", IN_THE_LEFT_HAND + number);
    }
    return effects;
}

Effects of_own_shop() { return {{"d:/orvu work/effect/etc/myshop/2.mse", BODY}}; }

// ---- Where he holds his weapons ----

std::string weapon_bone(int race, const std::string& bone) {
    constexpr int RACES = 8, WARRIOR = 0, ASSASSIN = 1, SHAMAN = 3;
    // The eight races are the four classes twice over, so race 5 counts as 1, an assassin. The
    // range is tested first because a negative race would leave a negative remainder.
    const int of_class = race >= 0 && race < RACES ? race % 4 : -1;
    if (bone == PART_WEAPON) return of_class < 0 ? "" : of_class == WARRIOR ? "equip_right_hand" : "equip_right";
    // An empty answer to one of the PART names means that the race has no such place. In
    // EffectOnActor an empty bone means the actor himself, so callers must tell the two apart.
    if (bone == PART_WEAPON_LEFT) return of_class == ASSASSIN || of_class == SHAMAN ? "equip_left" : "";
    return bone;
}

}  // namespace lasting_effects
