/*
 * Finds the game's texts in tables, one for each file of the language's folder. Every lookup goes
 * through texts() to a TextTable, which picks the table of the current lingua() and fills it from
 * its file at the first request; the functions of LocaleClient then take a text by number or key,
 * and where it has columns, one of these. The tables and the forced language are kept together at
 * the root of the tree, so a change of language needs no reloading: the next lookup simply goes to
 * another table.
 */
#include "src/Chat/locale_client.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/text/keyed_texts.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Services/locale.h"
#include "src/Services/touch_ui.h"

namespace {

using TextsByNumber = std::map<int, std::string>;

std::string path_of(std::string_view file) { return fill_text("Assets/Locale/%s/%s", LocaleClient::lingua(), file); }

TextsByKey by_key(std::string_view content) {
    TextsByKey texts;
    // When a key comes twice, the later text wins.
    for (const auto& [key, text] : keyed_texts(content)) texts.insert_or_assign(std::string(key), text);
    return texts;
}

TextsByKey by_key_with_breaks(std::string_view content) {
    TextsByKey texts = by_key(content);
    for (auto& [key, text] : texts) text = with_line_breaks(text);
    return texts;
}

TextsByNumber by_number(std::string_view content) {
    TextsByNumber texts;
    // Lines whose key isn't a number are left out.
    for (const auto& [key, text] : keyed_texts(content))
        if (const auto number = read_number<int>(key)) texts.insert_or_assign(*number, text);
    return texts;
}

struct ItemNameRange {
    int start;
    int count;
    std::string name;
};
struct ItemNames {
    TextsByNumber by_vnum;
    std::vector<ItemNameRange> ranges;
};

// "100~5" names five items, from 100 on.
ItemNames item_names(std::string_view content) {
    ItemNames names;
    for (const auto& [key, name] : keyed_texts(content)) {
        const std::vector<std::string_view> range = split(key, '~');
        const auto start = read_number<int>(range[0]);
        if (!start) continue;
        // The end is only a hint: it makes sorted files quick to read, and a number out of order
        // still lands in its place. The first number of a range is entered here too, under its own
        // name.
        names.by_vnum.insert_or_assign(names.by_vnum.end(), *start, name);  // they come sorted, mostly
        if (range.size() < 2) continue;
        if (const auto count = read_number<int>(range[1])) names.ranges.push_back({*start, *count, std::string(name)});
    }
    return names;
}

// One file of the language's folder, in every language that was asked for so far.
template <class Texts> struct TextTable {
    // Name of the file in the language's folder; read makes the table from its content.
    const char* file;
    Texts (*read)(std::string_view content);
    std::map<std::string, Texts> by_language = {};

    const Texts& operator()() {
        // The empty table is entered before the file is read. If the file is missing, it stays
        // empty, so there is one warning for each language and no new attempt. What is returned
        // stays valid when other languages are added, since a map doesn't move its entries.
        const auto [known, is_new] = by_language.try_emplace(LocaleClient::lingua());
        if (!is_new) return known->second;
        const std::string path = path_of(file);
        if (const std::optional<Bytes> content = resources.read(path)) known->second = read(as_text(*content));
        else log_warning("LocaleClient: manca %s (rilanciare Tools/genera_locale_client)", path);
        return known->second;
    }
};

struct GameTexts {
    TextTable<ItemNames> items{"item_names.txt", item_names};
    TextTable<TextsByNumber> item_descriptions{"item_desc.txt", by_number};
    TextTable<TextsByNumber> mobs{"mob_names.txt", by_number};
    TextTable<TextsByNumber> skills{"skilldesc.txt", by_number};
    // Only these two tables have their line breaks converted while being read; quest and server
    // texts stay as they are in the file.
    TextTable<TextsByKey> game{"locale_game.txt", by_key_with_breaks};
    TextTable<TextsByKey> captions{"locale_interface.txt", by_key_with_breaks};
    TextTable<TextsByKey> quest{"locale_quest.txt", by_key};
    TextTable<TextsByKey> server{"locale_string.txt", by_key};

    // Null: the language comes from the Locale service, or is the default one while there is no
    // such service.
    const Language* forced = nullptr;
};
GameTexts& texts() { return tree().root().notes.get_or_add<GameTexts>(); }  // they last as long as the game

// A text that names keys may have another one beside it, for those who play with fingers: "FIRST_KEYS_TOUCH".
std::string text_for_hands(const TextsByKey& texts, std::string_view key) {
    // Without a text for fingers, the usual one serves there too.
    const std::string* found = is_touch_ui() ? find_in(texts, std::string(key) + "_TOUCH") : nullptr;
    return found ? *found : value_in(texts, key);
}

// Some texts have several columns, with a TAB between them.
std::string column(const std::string& text, size_t wanted) {
    const std::vector<std::string_view> columns = split(text, '\t');
    // A column that a line doesn't have is empty, not an error; nome_abilita relies on that.
    return wanted < columns.size() ? std::string(columns[wanted]) : "";
}

}  // namespace

namespace LocaleClient {

std::string lingua() {
    if (const Language* forced = texts().forced) return std::string(forced->code);
    if (const Locale* locale = service<Locale>()) return locale->get_locale();
    return std::string(DEFAULT_LANGUAGE.code);
}
// find_language gives null for an unknown code, and that is what lifts the force.
void forza_lingua(const std::string& code) { texts().forced = find_language(code); }
int codice_server() { return find_language(lingua())->server; }

// ---- Names by number ----

std::string nome_oggetto(int vnum) {
    const ItemNames& names = texts().items();
    // An item's own entry goes before any range that also covers it.
    if (const std::string* own = find_in(names.by_vnum, vnum)) return *own;
    const auto covers = [vnum](const ItemNameRange& range) {
        // The start itself is left to by_vnum, where item_names has put it: of "100~5", 101 to 104
        // are found here. The sum is made in 64 bits, as it could overflow an int.
        return vnum > range.start && vnum < i64(range.start) + range.count;
    };
    const auto range = std::ranges::find_if(names.ranges, covers);
    return range == names.ranges.end() ? "" : range->name;
}
// The second question is for items inside a range, which the map doesn't contain.
bool esiste_oggetto(int vnum) { return nomi_oggetti().contains(vnum) || !nome_oggetto(vnum).empty(); }
const std::map<int, std::string>& nomi_oggetti() { return texts().items().by_vnum; }

std::string descrizione_oggetto(int vnum) { return column(value_in(texts().item_descriptions(), vnum), 0); }
std::string riassunto_oggetto(int vnum) { return column(value_in(texts().item_descriptions(), vnum), 1); }

std::string nome_mob(int vnum) { return value_in(texts().mobs(), vnum); }

std::string nome_abilita(int skill, int grade) {
    const std::string columns = value_in(texts().skills(), skill);
    // Columns 1 to 3 are the names by grade, and grades beyond 2 count as 2. Where a grade has no
    // name of its own, the one in column 1 is used.
    const std::string name = column(columns, 1 + std::clamp(grade, 0, 2));
    return name.empty() ? column(columns, 1) : name;
}
std::string descrizione_abilita(int skill) { return column(value_in(texts().skills(), skill), 4); }
std::vector<std::string> condizioni_abilita(int skill) {
    std::vector<std::string> conditions;
    for (const size_t place : {5, 6, 7, 8}) conditions.push_back(column(value_in(texts().skills(), skill), place));
    // Skills may have fewer than four conditions; empty columns would otherwise become empty
    // lines.
    std::erase(conditions, "");
    return conditions;
}

// ---- Texts by key ----

std::string testo(std::string_view key) { return text_for_hands(texts().game(), key); }
// Looks up just the key, as lc does; testo and quest first try the one for touch.
std::string interfaccia(std::string_view key) { return value_in(texts().captions(), key); }
std::string quest(std::string_view key) { return text_for_hands(texts().quest(), key); }
std::string lc(std::string_view id) { return value_in(texts().server(), id); }

// These four ask for the very key; a text that exists only with "_TOUCH" doesn't count.
bool ha_testo(std::string_view key) { return texts().game().contains(key); }
bool ha_interfaccia(std::string_view key) { return texts().captions().contains(key); }
bool ha_quest(std::string_view key) { return texts().quest().contains(key); }
bool ha_lc(std::string_view id) { return texts().server().contains(id); }

// Goes past the tables: the file is asked for at each call.
std::string file_testo(const std::string& name) { return resources.read_text(path_of(name)); }

}  // namespace LocaleClient
