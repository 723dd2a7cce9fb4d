// What the game's content knows about a number or a name: the model of a monster or a weapon, an item's kind and
// size, a monster's level.
//
//     const ItemProtoEntry item = service<AssetRegistry>()->get_item_info(vnum);
//     if (item.type == "ITEM_WEAPON") ...
//
// Lookups never fail: an unknown one gives an empty text, 0, or an entry without a type.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "engine/core/node.h"
#include "engine/files/json.h"

struct ItemProtoEntry {
    std::string type = {};     // "ITEM_WEAPON"; empty: the table lacks the item
    std::string subtype = {};  // "WEAPON_BOW"
    std::string wear = {};     // where it is worn: "WEAR_HEAD|WEAR_BODY"
    int size = 1;              // cells of the inventory that it covers from top to bottom, 1 to 3
    std::array<int, 6> values = {};
    std::string name = {};  // in the current language; only get_item_info() knows it
};

class AssetRegistry : public Node {
public:
    AssetRegistry() : Node("AssetRegistry") {}

    // ---- Items ----
    ItemProtoEntry get_item_info(int vnum) const;
    int get_item_size(int vnum) const;
    std::unordered_map<int, ItemProtoEntry> item_proto;

    // ---- Monsters and merchants ----
    std::string get_nome_mob(int vnum) const;
    std::string nome_kalvo_mob(int vnum) const;  // with a star behind an aggressive one
    int get_livello_mob(int vnum) const;         // 0: not listed

    // ---- Models, as paths of files that may be missing ----
    std::string get_modello_mob(int vnum) const;  // also of merchants and mounts
    std::string get_modello_arma(int vnum) const;
    std::string get_modello_scudo(int vnum) const { return get_modello_arma(vnum); }
    std::string get_modello_capelli(int vnum) const;
    std::string get_modello_armatura(const std::string& name) const;  // armour, costumes and hair
    std::string get_modello_armatura_da_vnum(int vnum) const;
    std::string get_modello_sash(int vnum) const { return get_modello_armatura_da_vnum(vnum); }
    std::string get_modello_npc_per_nome(const std::string& name) const;
    std::string get_modello_mount(const std::string& name) const;
    std::string get_modello_pet(const std::string& name) const;
    std::string get_modello_property(int vnum) const;
    static std::string get_modello_personaggio(int race);
    Json costume_vnum_to_name;

    static inline const std::string MODELLI_MOB_BASE = "Assets/Models/Monsters/";
    static inline const std::string MODELLI_NPC_BASE = "Assets/Models/NPCs/";
    static inline const std::string MODELLI_MOUNT_BASE = "Assets/Models/Mounts/";
    static inline const std::string MODELLI_PET_BASE = "Assets/Models/Pets/";

    // ---- Entries that are handed out as they are ----
    Json get_dati_terreno(const std::string& map) const { return _maps[map]; }
    Json get_animazioni(const std::string& character) const { return _animations[character]; }

    // The client's own table of models puts itself here. What it knows goes before all registries.
    std::function<std::string(int vnum)> client_model_of_mob = [](int) { return ""; };

private:
    void entered() override;
    void read_items();
    void read_mob_lists();

    // By number, with the whole path as "model".
    Json _mobs, _npcs, _properties;
    // By number or name, a file in the folder of that kind. The order of the entries decides over similar names.
    Json _mob_files, _npc_files, _mount_files, _pet_files, _weapon_files, _armor_files;
    Json _hair_names;
    Json _animations, _maps;
    std::unordered_set<int> _aggressive_mobs;
    std::unordered_map<int, int> _mob_levels;
};
