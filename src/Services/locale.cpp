/*
 * Loads the captions of all languages, remembers which language the player chose, and looks
 * captions up in it. The texts lie in one map by language and key, which is filled once on
 * entering; changing the language only changes which part of it is read. Several sources fill the
 * map, and the order in which they are read decides whose text wins.
 */
#include "src/Services/locale.h"

#include <utility>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Services/logger.h"

namespace {

constexpr const char* TABLE = "Assets/Locale/translations.csv";
constexpr const char* OWN_TABLE = "Assets/Locale/own.csv";  // what it says also without any content
constexpr const char* SETTINGS = "locale.cfg";

// Quotes keep the commas of a text together; they are never part of it.
std::vector<std::string> cells_of(std::string_view row) {
    // One cell is there from the start, for the letters before the first comma. The row a,"b,c",d
    // gives three cells: a, then b,c and then d.
    std::vector<std::string> cells(1);
    bool quoted = false;
    for (const char letter : row) {
        if (letter == '"') quoted = !quoted;
        else if (letter == ',' && !quoted) cells.emplace_back();
        else cells.back() += letter;
    }
    return cells;
}

}  // namespace

void Locale::entered() {
    // Before the language is set, so that whoever hears language_changed finds the texts in place.
    load_translations();
    const std::string saved = Settings(SETTINGS).get("locale", "current", DEFAULT_LANGUAGE.code);
    set_locale(find_language(saved) ? saved : std::string(DEFAULT_LANGUAGE.code));
    Logger::info("Locale: %s (%d chiavi)", get_locale(), present_translations().size());
}

void Locale::set_locale(const std::string& code) {
    const Language* wanted = find_language(code);
    if (!wanted) {
        wanted = &DEFAULT_LANGUAGE;
        log_warning("Locale non supportato: %s, uso %s", code, wanted->code);
    }
    // Both point into LANGUAGES, so comparing the pointers is enough. The choice is saved in any
    // case, but the signal goes out only when the language really changes.
    const bool changed = std::exchange(_language, wanted) != wanted;
    Settings settings(SETTINGS);
    settings.set("locale", "current", wanted->code);
    settings.save();
    if (changed) language_changed.emit(get_locale());
}

// ---- Translations ----

// The content's words go before the program's own.
void Locale::load_translations() {
    if (const std::optional<Bytes> table = resources.read(OWN_TABLE)) read_table(as_text(*table));
    // Set aside while the content is read, and merged at the end with insert(), which leaves
    // existing keys alone. So the program's own text shows only where the content has none.
    const auto own = std::exchange(translations, {});
    const std::optional<Bytes> table = resources.read(TABLE);
    if (table) read_table(as_text(*table));
    // Only the content's main texts count here: neither the own table nor the segnala files keep
    // the error from being logged.
    bool found = table.has_value();
    for (const auto& [code, language, server] : LANGUAGES) {
        if (!table) found |= add_translations(language, fill_text("Assets/Locale/translations.%s.translation", code));
        add_translations(language, fill_text("Assets/Locale/segnala.%s.translation", language));
    }
    if (!found) log_error("Locale: impossibile aprire %s", TABLE);
    for (const auto& [language, texts] : own) translations[language].insert(texts.begin(), texts.end());
}

// A column for each language, which the first row names; the first column holds the keys.
void Locale::read_table(std::string_view table) {
    const std::vector<std::string_view> rows = split(table, '\n');
    std::vector<std::string> languages;
    for (const std::string_view name : split(rows[0], ',')) languages.push_back(trimmed(name));
    if (languages.size() < 2) return log_error("Locale: CSV header invalido");
    for (size_t row = 1; row < rows.size(); ++row) {
        const std::vector<std::string> cells = cells_of(trimmed(rows[row]));
        // Column 0 is the key, so texts start at 1. Cells beyond the header are ignored, and empty
        // ones are left out so that they don't hide a text from another source. If a key comes
        // twice, the later row wins.
        for (size_t i = 1; i < std::min(cells.size(), languages.size()); ++i)
            if (!cells[i].empty()) translations[languages[i]][cells[0]] = cells[i];
    }
}

bool Locale::add_translations(std::string_view language, const std::string& path) {
    const std::optional<Bytes> content = resources.read(path);
    if (!content) return false;
    TextsByKey& texts = translations[std::string(language)];
    // emplace() keeps a text that is there already, so files read earlier take precedence.
    for (const auto& [key, text] : keyed_texts(as_text(*content))) texts.emplace(key, with_line_breaks(text));
    return true;
}

std::string translated(std::string_view key) {
    Locale* locale = service<Locale>();
    if (!locale) return std::string(key);
    const TextsByKey& texts = locale->present_translations();
    const std::string* text = find_in(texts, key);
    return text ? *text : std::string(key);
}
