/*
 * Turns a folder of comma-separated tables into what the client reads its texts from: one table of
 * captions, text files for each language, and a JSON file of bonus numbers and item levels. Tables
 * come in through read_rows(), which checks them. Grades and figures are then added from the
 * world's items, and a loop over LANGUAGES writes one column at a time. A broken table throws a
 * Mistake, and by then put_bonuses() may already have written its file.
 */
#include "practice/maker/texts.h"

#include "engine/text/fill.h"
#include "engine/text/split.h"
#include "engine/text/utf8.h"
#include "src/Services/languages.h"

namespace practice {

namespace {

using std::filesystem::path;

// texts[i] belongs to LANGUAGES[i]. In the line of the table that was cell i + 1, as the key
// stands first.
struct Row {
    std::string key;
    std::vector<std::string> texts;  // in the order of LANGUAGES
};
using Rows = std::vector<Row>;

// A quotation mark only switches whether commas divide, and never gets into a cell: `a,"b, c"`
// gives "a" and "b, c". So translations() can put quotes around each text without looking for
// others inside. There is at least one cell, even for an empty line.
std::vector<std::string> cells_of(std::string_view line) {
    std::vector<std::string> cells(1);
    bool quoted = false;
    for (const char letter : line) {
        if (letter == '"') quoted = !quoted;
        else if (letter == ',' && !quoted) cells.emplace_back();
        else if (letter != '\r') cells.back() += letter;
    }
    // Carriage returns are dropped, so tables with either kind of line ending read the same.
    return cells;
}

// "%d of %s" gives "ds".
std::string placeholders(std::string_view text) {
    std::string kinds;
    // It goes on two letters after each find, so "%%" counts as one placeholder and its second
    // sign begins no other. A "%" at the very end has no letter behind it and is left out.
    for (size_t at = text.find('%'); at < text.size() - 1; at = text.find('%', at + 2)) kinds += text[at + 1];
    return kinds;
}

std::string header() {
    std::string line = "key";
    for (const Language& language : LANGUAGES) line += fill_text(",%s", language.translations);
    return line;
}

// The order of the lines is kept, which put_bonuses() needs for its numbers. Lines are split
// before quotes are looked at, so no text can hold a line break.
Rows read_rows(const path& file) {
    const std::string content(as_text(read_needed_file(file)));
    const std::vector<std::string_view> lines = split(content, '\n');
    // Compared by cells and not as text, so that quotes or a carriage return in the first line do
    // no harm.
    if (cells_of(lines[0]) != cells_of(header())) throw Mistake(file.string() + ": has to begin with " + header());
    Rows rows;
    for (size_t i = 1; i < lines.size(); ++i) {
        if (lines[i].empty()) continue;
        std::vector<std::string> cells = cells_of(lines[i]);
        const auto mistake = [&](std::string_view what) {
            // i counts from 0 and editors from 1, hence i + 1.
            return Mistake(fill_text("%s:%d: %s: %s", file.string(), i + 1, cells[0], what));
        };
        if (cells.size() != std::size(LANGUAGES) + 1) throw mistake("needs a text for each language, no more");
        for (const std::string& text : cells) {
            if (text.empty()) throw mistake("a text is missing");
            // The first language, cells[1], is the measure for the others. Order counts too: "%d
            // of %s" gives "ds", and a translation with "%s" first gives "sd" and is refused, as
            // the values are filled in by place.
            if (&text != &cells[0] && placeholders(text) != placeholders(cells[1]))
                throw mistake("the placeholders differ in: " + text);
        }
        rows.push_back({cells[0], {cells.begin() + 1, cells.end()}});
    }
    return rows;
}

Rows read_all_rows(const path& folder) {
    std::vector<path> files(std::filesystem::directory_iterator(folder), {});
    // A directory lists its files in no certain order. Sorted, the same folder gives the same
    // table each time.
    std::ranges::sort(files);
    Rows all;
    for (const path& file : files) std::ranges::move(read_rows(file), std::back_inserter(all));
    return all;
}

std::string translations(const Rows& rows) {
    std::string table = header() + "\n";
    for (const Row& row : rows) {
        table += row.key;
        for (const std::string& text : row.texts) table += fill_text(",\"%s\"", text);
        table += "\n";
    }
    return table;
}

std::string keyed_texts(const Rows& rows, size_t language) {
    std::string lines;
    for (const Row& row : rows) lines += fill_text("%s\t%s\n", row.key, row.texts[language]);
    return lines;
}

// What people say, in lines as long as the client has room for: it breaks none by itself.
constexpr size_t ON_A_BOARD = 50, ON_PAPER = 35, A_NAME = 14;

// Breaks already in the text stay, and each line between them is filled anew, word by word. With
// 14 as the longest, "Good morning friend" counts 5 after "Good" and 13 after "morning"; "friend"
// would make 20, so it becomes "Good morning[ENTER]friend". A word that is too long by itself
// stays whole on its own line.
std::string in_lines(std::string_view text, size_t longest) {
    constexpr std::string_view BREAK = "[ENTER]";
    std::string lines;
    for (const std::string_view line : split(text, BREAK)) {
        if (!lines.empty()) lines += BREAK;
        size_t letters = 0;
        for (const std::string_view word : split(line, ' ')) {
            // The name that replaces "%s" isn't known yet, so room for A_NAME letters is kept.
            const size_t needs = length(word) + (word.find("%s") == word.npos ? 0 : A_NAME);
            // The comma sets the count back to 0 before the word is added, as a new line begins
            // with it.
            if (letters > 0) lines += letters + 1 + needs > longest ? (letters = 0, BREAK) : " ";
            letters += needs + 1;
            lines += word;
        }
    }
    return lines;
}
// The rows are a copy, so the caller's table stays unbroken and can be used again for the next
// language.
Rows in_lines(Rows rows, size_t longest) {
    for (Row& row : rows)
        for (std::string& text : row.texts) text = in_lines(text, longest);
    return rows;
}

// Numbers, then columns: one that nobody reads, the name in three grades, the description.
std::string skills(const Rows& names, const Rows& descriptions, size_t language) {
    std::string lines;
    for (const Row& name : names) {
        const auto description = std::ranges::find(descriptions, name.key, &Row::key);
        if (description == descriptions.end()) throw Mistake("skill " + name.key + " has no description");
        const std::string& text = name.texts[language];
        lines += fill_text("%s\t\t%s\t%s\t%s\t%s\n", name.key, text, text, text, description->texts[language]);
    }
    return lines;
}

// Each of their texts ends with the grade, where `numbered`.
Rows with_grades(Rows rows, const WorldFile& world, bool numbered) {
    // Bases are looked up in this copy: push_back() may move `rows` and leave `base` pointing
    // nowhere. It also keeps a grade added here from being the base of another.
    const Rows first = rows;
    for (const auto& [vnum, item] : world.items) {
        // Grades follow their first item by number: vnum 17 with refined 7 belongs to 10. Where
        // the table has no row for 10, the grade gets none either.
        const auto base = std::ranges::find(first, std::to_string(vnum - u32(item.refined)), &Row::key);
        if (item.refined == 0 || base == first.end()) continue;
        Row row = *base;
        row.key = std::to_string(vnum);
        for (std::string& text : row.texts)
            if (numbered) text += fill_text("+%d", item.refined);
        rows.push_back(row);
    }
    return rows;
}

// Behind a tab, what one compares: "Attack 12-18", in the words of the character's window.
Rows with_figures(Rows descriptions, const Rows& captions, const WorldFile& world) {
    for (const auto& [vnum, item] : world.items) {
        // Damage goes first: an item with both damage and defence shows only its damage.
        const bool hurts = item.damage.most > 0;
        const auto row = std::ranges::find(descriptions, std::to_string(vnum), &Row::key);
        if (row == descriptions.end() || (!hurts && item.defence == 0)) continue;
        const std::string key = hurts ? "STAT_TOOLTIP_ATT" : "STAT_TOOLTIP_DEF";
        const auto caption = std::ranges::find(captions, key, &Row::key);
        if (caption == captions.end()) throw Mistake("there is no caption " + key);
        const std::string figure = hurts ? fill_text("%d-%d", item.damage.least, item.damage.most)
                                         : std::to_string(item.defence);
        for (size_t i = 0; i < row->texts.size(); ++i) row->texts[i] += fill_text("\t%s %s", caption->texts[i], figure);
    }
    return descriptions;
}

// The service calls a bonus by its number: its place in the list, from 1 on.
void put_bonuses(const ContentFolder& content, const Rows& bonuses, const WorldFile& world) {
    Json numbers = Json::object();
    Json texts = Json::object();
    for (size_t i = 0; i < bonuses.size(); ++i) {
        numbers.set(bonuses[i].key, i + 1);
        texts.set(std::to_string(i + 1), bonuses[i].key);
    }
    Json levels = Json::object();
    for (const auto& [vnum, item] : world.items)
        if (item.level) levels.set(std::to_string(vnum), item.level);
    content.put_json("Assets/Data/sistemi_extra.json", {{"apply", numbers}, {"affect", texts}, {"livello", levels}});
}

}  // namespace

Json texts_by_language(const path& table) {
    Json all = Json::object();
    for (const Row& row : read_rows(table)) {
        Json texts = Json::object();
        for (size_t i = 0; i < std::size(LANGUAGES); ++i) texts.set(LANGUAGES[i].code, row.texts[i]);
        all.set(row.key, texts);
    }
    return all;
}

void put_texts(const ContentFolder& content, const path& folder, const WorldFile& world) {
    Rows captions = read_all_rows(folder / "interface");
    const Rows bonuses = read_rows(folder / "bonuses.csv");
    put_bonuses(content, bonuses, world);
    // The bonuses join the captions here, after they got their numbers and before any captions are
    // searched or written.
    std::ranges::copy(bonuses, std::back_inserter(captions));
    // Names carry the grade, descriptions don't. With an empty world there are no items, and both
    // tables stay as they were read.
    const Rows items = with_grades(read_rows(folder / "items.csv"), world, true);
    const Rows item_descriptions = with_figures(
        with_grades(read_rows(folder / "item_descriptions.csv"), world, false),
        captions,
        world
    );
    const Rows creatures = read_rows(folder / "creatures.csv");
    const Rows skill_names = read_rows(folder / "skills.csv");
    const Rows skill_descriptions = read_rows(folder / "skill_descriptions.csv");
    const Rows pages = read_rows(folder / "pages.csv");
    const Rows quests = read_rows(folder / "quests.csv"), letters = read_rows(folder / "letters.csv");
    const Rows together = read_rows(folder / "together.csv");

    content.put("Assets/Locale/translations.csv", translations(captions));
    for (size_t i = 0; i < std::size(LANGUAGES); ++i) {
        const auto put = [&](std::string_view file, const std::string& text) {
            content.put(fill_text("Assets/Locale/%s/%s.txt", LANGUAGES[i].code, file), text);
        };
        // Windows ask in one or the other for their captions, so all of them have all.
        put("locale_interface", keyed_texts(captions, i));
        put("locale_game", keyed_texts(captions, i));
        // Broken into lines for each language, though only column i is used. The texts in
        // `together` are written as they stand.
        const std::string on_pages = keyed_texts(in_lines(quests, ON_A_BOARD), i) +
                                     keyed_texts(in_lines(letters, ON_PAPER), i);
        put("locale_quest", on_pages + keyed_texts(together, i));
        put("locale_string", "");  // this world's server has none
        put("item_names", keyed_texts(items, i));
        put("item_desc", keyed_texts(item_descriptions, i));
        put("mob_names", keyed_texts(creatures, i));
        put("skilldesc", skills(skill_names, skill_descriptions, i));
        // The key of a page is the name of its file, so each row makes a file of its own in each
        // language's folder.
        for (const Row& page : pages) put(page.key, page.texts[i]);
    }
}

}  // namespace practice
