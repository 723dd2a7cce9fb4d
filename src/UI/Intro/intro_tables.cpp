/*
 * Looks up names and pictures in the tables of classes, and cuts event files into pages. For the
 * pages, delays and raw line breaks go first; then [WAIT] separates pages and [ENTER] the lines
 * within them.
 */
#include "src/UI/Intro/intro_tables.h"

#include <algorithm>

#include "engine/text/fill.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Intro/intro_style.h"

namespace IntroStyle {

namespace {

std::string without_delays(std::string text) {
    // "a[DELAY 5]b" becomes "ab". Without a closing bracket everything up to the end is erased, so
    // the loop still ends.
    for (size_t from; (from = text.find("[DELAY")) != text.npos;)
        text.erase(from, std::min(text.find(']', from), text.size() - 1) + 1 - from);
    return text;
}

std::string lines_of(std::string_view page) {
    std::string lines;
    for (const std::string_view line : split(page, "[ENTER]")) lines += trimmed(line) + '\n';
    // Drops the last line break and blank lines at both ends; those in the middle stay.
    return trimmed(lines);
}

}  // namespace

std::string nome_classe(int classe) { return testo(CLASSI[std::clamp(classe, 0, int(std::size(CLASSI)) - 1)].chiave); }

Picture faccia(int race) {
    const Classe& classe = CLASSI[classe_di_race(race)];
    return tex(fill_text("faces/face_%s_%s.png", classe.file, race_donna(race) ? "w" : "m"));
}

// Unlike in nome_classe(), the index isn't clamped: it has to be a valid one.
Picture calligrafia(int classe) { return tex(fill_text("names/%s.png", CLASSI[classe].calligrafia)); }

std::vector<std::string> pagine_evento(const std::string& file) {
    if (file.empty()) return {};
    std::string text = without_delays(LocaleClient::file_testo(file));
    std::erase_if(text, [](char letter) { return letter == '\r' || letter == '\n'; });  // only [ENTER] ends a line
    std::vector<std::string> pages;
    for (const std::string_view page : split(text, "[WAIT]")) pages.push_back(lines_of(page));
    // A [WAIT] at the end, or two in a row, would otherwise give blank pages.
    std::erase(pages, "");
    return pages;
}

}  // namespace IntroStyle
