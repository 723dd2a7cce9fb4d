/*
 * Finds texts by key, with the key itself as the answer where the locale has none, and reads bonus
 * types and item levels from a JSON file. Its tables are kept in a note on the tree's root, which
 * all lookups share. For a bonus the two meet: the table gives the key, and the key's text is the
 * pattern for the value.
 */
#include "src/Chat/testi_gioco.h"

#include "engine/core/tree.h"
#include "engine/files/json.h"
#include "engine/files/resources.h"
#include "src/Chat/locale_client.h"

namespace {

// Types of bonuses by name, the keys of their texts, and the levels of items.
struct ExtraSystems {
    Json tables;
};

Json table(std::string_view name) {
    Json& tables = tree().root().notes.get_or_add<ExtraSystems>().tables;
    // Parsed at the first use. Empty tables count as not yet read, so a file that yields nothing
    // is read again at the next call.
    if (tables.size() == 0) tables = parse_json(resources.read_text("Assets/Data/sistemi_extra.json")).value;
    return tables[name];
}

}  // namespace

namespace TestiGioco {

std::string interfaccia(std::string_view key) {
    return LocaleClient::ha_interfaccia(key) ? LocaleClient::interfaccia(key) : std::string(key);
}
std::string testo(std::string_view key) {
    return LocaleClient::ha_testo(key) ? LocaleClient::testo(key) : std::string(key);
}
std::string file_testo(const std::string& name) { return LocaleClient::file_testo(name + ".txt"); }

std::string bonus(int type, int value) {
    if (type == 0) return "";
    const std::string key = table("affect").get(std::to_string(type), "");
    if (key.empty()) return fill_text("UNKNOWN_TYPE[%d] %d", type, value);
    const std::optional<std::string> text = try_fill(testo(key), {fill_value(value)});
    return text ? *text : fill_text("UNKNOWN_VALUE[%d] %d", type, value);
}
int apply(std::string_view name) { return table("apply").get(name, 0); }
int livello_oggetto(int vnum) { return table("livello").get(std::to_string(vnum), 0); }

}  // namespace TestiGioco
