/*
 * Loads the content's tables once, when the node enters the tree, and answers lookups from memory
 * afterwards. Numbers and names are first turned into the keys that the tables use, then find_file
 * joins the listed file to the folder of its kind. Lookups by name try the exact key before a
 * similar one. Costumes and hair turn their number into a name and go on through
 * get_modello_armatura.
 */
#include "src/Services/asset_registry.h"

#include <algorithm>
#include <boost/algorithm/string/replace.hpp>
#include <sstream>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/text/lower_case.h"
#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "src/Chat/locale_client.h"
#include "src/Services/asset_io.h"

namespace {

const std::string WEAPONS = "Assets/Models/Weapons/";
const std::string ARMORS = "Assets/Models/Armors/";
const std::string DATA = "Assets/Data/";

// A missing file, or one whose top level isn't an object, becomes an empty object, so the readers
// can go through its entries without asking.
Json read_table(const std::string& path) {
    const Json table = AssetIO::read_json(path);
    return table.is_object() ? table : Json::object();
}

bool contains(const std::string& text, const std::string& part) { return text.find(part) != text.npos; }
bool similar(const std::string& a, const std::string& b) { return contains(a, b) || contains(b, a); }

std::string without_dashes(const std::string& name) { return boost::replace_all_copy(name, "-", "_"); }
std::string as_key(const std::string& name) {  // "Dragon Armor" is listed as "dragon_armor"
    return boost::replace_all_copy(lower_case(name), " ", "_");
}

std::string find_file(const std::string& folder, const Json& files, const std::string& key) {
    const Json file = files[key];
    return file.is_null() ? "" : folder + file.as("");
}

// The one of that very name, else the first whose name fits.
template <class Fits>
std::string find_file(const std::string& folder, const Json& files, const std::string& key, Fits fits) {
    // Without this an empty key would fit the very first entry, since similar() finds an empty
    // text within any other.
    if (key.empty()) return "";
    if (const std::string exact = find_file(folder, files, key); !exact.empty()) return exact;
    for (const auto& [name, file] : files.entries())
        if (fits(name)) return folder + file.as("");
    return "";
}

}  // namespace

// ---- Reading ----

void AssetRegistry::entered() {
    _mobs = read_table("Tools/mob_registry.json");
    _npcs = read_table("Tools/npc_registry.json");
    _properties = read_table("Tools/property_registry.json");
    _animations = read_table("Tools/animation_registry.json");
    _maps = read_table("Tools/map_registry.json");

    _mob_files = read_table(MODELLI_MOB_BASE + "mob_vnum_to_glb.json");
    _npc_files = read_table(MODELLI_NPC_BASE + "npc_registry.json");
    // The second registry only fills gaps: a key that both list keeps the file of the first.
    for (const auto& [key, file] : read_table(MODELLI_NPC_BASE + "npc2_registry.json").entries())
        if (_npc_files[key].is_null()) _npc_files.set(key, file);
    _mount_files = read_table(MODELLI_MOUNT_BASE + "mount_registry.json");
    _pet_files = read_table(MODELLI_PET_BASE + "pet_registry.json");
    _weapon_files = read_table(WEAPONS + "weapon_vnum_to_glb.json");
    _armor_files = read_table(ARMORS + "armor_name_to_glb.json");
    read_mob_lists();
    costume_vnum_to_name = read_table(DATA + "costume_vnum_to_name.json");
    _hair_names = read_table(DATA + "hair_vnum_to_glb.json");
    read_items();

    log_line(
        "[AssetRegistry] Mob:%d VNUM, NPC:%d, Armi:%d, Armature:%d, Costumi:%d, Capelli:%d",
        _mob_files.size(),
        _npc_files.size(),
        _weapon_files.size(),
        _armor_files.size(),
        costume_vnum_to_name.size(),
        _hair_names.size()
    );
    // The item registry is read here just to be counted; nothing of it is kept.
    log_line(
        "[AssetRegistry] Inizializzato - mob:%d, npc:%d, item:%d, property:%d",
        _mobs.size(),
        _npcs.size(),
        read_table("Tools/item_registry.json").size(),
        _properties.size()
    );
}

void AssetRegistry::read_items() {
    const Json table = read_table(DATA + "item_proto.json");
    item_proto.reserve(table.size());
    for (const auto& [key, item] : table.entries()) {
        // Entries whose key isn't a number are passed over, as are those that aren't objects.
        const std::optional<int> vnum = read_number<int>(key);
        if (!vnum || !item.is_object()) continue;
        ItemProtoEntry& entry = item_proto[*vnum];
        entry.type = item.get("type", "ITEM_NONE");
        entry.subtype = item.get("subtype", "0");
        entry.wear = item.get("wear", "");
        // Keeps the promise of 1 to 3 cells whatever the table says: 0 becomes 1 and 5 becomes 3.
        entry.size = std::clamp(item.get("size", 1), 1, 3);
        const Json values = item["values"];
        for (size_t i = 0; i < entry.values.size(); ++i) entry.values[i] = values[i].as(0);
    }
}

void AssetRegistry::read_mob_lists() {
    std::string line;
    std::istringstream aggressive(AssetIO::read_text(DATA + "mob_aggressivi.txt"));
    while (std::getline(aggressive, line))
        if (const auto vnum = read_number<int>(trimmed(line))) _aggressive_mobs.insert(*vnum);

    const std::string path = DATA + "mob_levels.txt";
    if (!AssetIO::exists(path)) log_warning("[AssetRegistry] mob_levels.txt non trovato: %s", path);
    std::istringstream levels(AssetIO::read_text(path));
    while (std::getline(levels, line)) {
        std::string vnum_column, level_column;
        // Columns are parted by any white space, and what follows the second is ignored: "101 5 x"
        // gives monster 101 level 5. A line with fewer columns leaves a text empty and is skipped.
        // For a number listed twice the last level holds.
        std::istringstream(line) >> vnum_column >> level_column;
        const auto vnum = read_number<int>(vnum_column);
        const auto level = read_number<int>(level_column);
        if (vnum && level) _mob_levels[*vnum] = *level;
    }
}

// ---- Items and monsters ----

ItemProtoEntry AssetRegistry::get_item_info(int vnum) const {
    // This is a copy, so the name never gets into the table but is asked for anew each time. An
    // item that the table lacks can still come back with a name; only its empty type tells that it
    // is unknown.
    ItemProtoEntry item = value_in(item_proto, vnum);
    item.name = LocaleClient::nome_oggetto(vnum);
    return item;
}

int AssetRegistry::get_item_size(int vnum) const {
    const ItemProtoEntry* known = find_in(item_proto, vnum);
    return known ? known->size : 1;
}

std::string AssetRegistry::get_nome_mob(int vnum) const { return LocaleClient::nome_mob(vnum); }

std::string AssetRegistry::nome_kalvo_mob(int vnum) const {
    const std::string name = get_nome_mob(vnum);
    // An unknown name stays empty even for an aggressive monster, rather than turning into a lone
    // star.
    return name.empty() || !_aggressive_mobs.contains(vnum) ? name : name + "*";
}

int AssetRegistry::get_livello_mob(int vnum) const { return value_in(_mob_levels, vnum); }

// ---- Models ----

std::string AssetRegistry::get_modello_mob(int vnum) const {
    const std::string key = std::to_string(vnum);
    // The order is the precedence, and the merchants' files go before the monsters'. The whole
    // list is built before the loop starts, so the four lookups run even if the first one has the
    // answer, and client_model_of_mob must always hold something that can be called.
    for (const std::string& model : {
             client_model_of_mob(vnum),
             find_file(MODELLI_NPC_BASE, _npc_files, key),
             find_file(MODELLI_MOB_BASE, _mob_files, key),
             _mobs[key].get("model", ""),
         })
        if (!model.empty()) return model;
    return _npcs[key].get("model", "");
}

std::string AssetRegistry::get_modello_arma(int vnum) const {
    if (vnum <= 0) return "";
    // Keys are tried padded to five digits first, then plain: 19 looks for "weapon_00019" and then
    // for "weapon_19". From 10000 on both are the same.
    const std::string model = find_file(WEAPONS, _weapon_files, fill_text("weapon_%05d", vnum));
    return model.empty() ? find_file(WEAPONS, _weapon_files, fill_text("weapon_%d", vnum)) : model;
}

std::string AssetRegistry::get_modello_armatura(const std::string& name) const {
    // Tried with its dashes first, as the table may list the name that way. After that dashes
    // count as underscores on both sides: "Dragon-Armor" becomes "dragon_armor", which also fits a
    // listed "dragon-armor-red" if no exact entry is found.
    if (const std::string exact = find_file(ARMORS, _armor_files, as_key(name)); !exact.empty()) return exact;
    const std::string key = without_dashes(as_key(name));
    return find_file(ARMORS, _armor_files, key, [&](const std::string& known) {
        return similar(without_dashes(known), key);
    });
}

std::string AssetRegistry::get_modello_armatura_da_vnum(int vnum) const {
    return get_modello_armatura(costume_vnum_to_name.get(std::to_string(vnum), ""));
}

std::string AssetRegistry::get_modello_capelli(int vnum) const {
    const Json listed = _hair_names[std::to_string(vnum)];
    // A listed number is settled here: if no model fits its name the answer is empty, and the
    // numbering of the old styles isn't tried.
    if (!listed.is_null()) return get_modello_armatura(listed.as(""));
    // The old styles come in colours, a hundred numbers each.
    if (vnum < 60001 || vnum > 60399) return "";
    // The colour drops out and the style remains: 60001 and 60101 both give "hair_1_1", 60100
    // gives "hair_100_1".
    return get_modello_armatura(fill_text("hair_%d_1", (vnum - 60001) % 100 + 1));
}

std::string AssetRegistry::get_modello_npc_per_nome(const std::string& name) const {
    const std::string key = as_key(name);
    // The listed name must be part of the one asked for, not the other way round: "old_blacksmith"
    // finds "blacksmith", but "black" doesn't. The table has numbers among its keys; these are
    // left out, or "guard_20" would fit the entry "20".
    return find_file(MODELLI_NPC_BASE, _npc_files, key, [&](const std::string& known) {
        return !read_number<int>(known) && contains(key, known);
    });
}

std::string AssetRegistry::get_modello_mount(const std::string& name) const {
    const std::string key = without_dashes(as_key(name));
    return find_file(MODELLI_MOUNT_BASE, _mount_files, key, [&](const std::string& known) {
        return similar(known, key);
    });
}

std::string AssetRegistry::get_modello_pet(const std::string& name) const {
    const std::string key = without_dashes(as_key(name));
    return find_file(MODELLI_PET_BASE, _pet_files, key, [&](const std::string& known) { return similar(known, key); });
}

std::string AssetRegistry::get_modello_property(int vnum) const {
    return _properties[std::to_string(vnum)].get("model", "");
}

std::string AssetRegistry::get_modello_personaggio(int race) {
    // The race is the index, so the order must stay: 0 to 3 are the "_m" models and 4 to 7 the
    // "_f" ones, each four in the same order. Race 5 gives "assassin_f".
    constexpr std::array FILES = {
        "warrior_m",
        "assassin_m",
        "sura_m",
        "shaman_m",
        "warrior_f",
        "assassin_f",
        "sura_f",
        "shaman_f",
    };
    if (race < 0 || race >= static_cast<int>(FILES.size())) return "";
    return fill_text("Assets/Models/Characters/%s.glb", FILES[race]);
}
