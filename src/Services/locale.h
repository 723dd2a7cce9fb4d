// The player's language, and the captions of the interface in it.
//
//     translated("RESTART_TOWN")
//     translated("SHOP_PRICE_QTY", price, count)
//
// A text that is missing shows its key. Texts that come with the game's own tables: src/Chat/testi_gioco.h.
#pragma once

#include "engine/core/signal.h"
#include "engine/text/keyed_texts.h"
#include "src/Services/languages.h"

class Locale : public Node {
public:
    Locale() : Node("Locale") {}

    std::string get_locale() const { return std::string(_language->code); }
    void set_locale(const std::string& code);  // at any time; windows that are open keep their texts
    Signal<void(const std::string& new_locale)> language_changed;

    // By language, as Language::translations names it.
    std::map<std::string, TextsByKey, std::less<>> translations;
    // Adds what is still missing, from a file as keyed_texts() reads it. False: there is no such file.
    bool add_translations(std::string_view language, const std::string& path);
    const TextsByKey& present_translations() { return translations[std::string(_language->translations)]; }

private:
    void entered() override;
    void load_translations();
    void read_table(std::string_view table);

    const Language* _language = &DEFAULT_LANGUAGE;
};

std::string translated(std::string_view key);
template <class... Values> std::string translated(std::string_view key, const Values&... values) {
    return fill_text(translated(key), values...);
}
