/*
 * Reads the fields of chat links and decides which links a line may keep. with_honest_links takes
 * the runs of one link together, asks oggetto_da_link and giocatore_da_link where it leads, and
 * then renames it, keeps it or makes plain text of it.
 */
#include "src/Chat/chat_links.h"

#include <algorithm>

#include "engine/text/markup.h"
#include "engine/text/numbers.h"
#include "engine/text/one_line.h"
#include "engine/text/split.h"
#include "src/Chat/locale_client.h"
#include "src/Services/items.h"

ItemRecord oggetto_da_link(const std::vector<std::string_view>& parts) {
    // Places among the fields: sockets are 3 to 10, pairs of bonuses 11 to 40.
    constexpr size_t SOCKETS = 3, BONUSES = 11, END = BONUSES + 30;
    const auto hexadecimal = [&](size_t place) { return read_number<u32>(parts[place], 16); };
    if (parts.size() < 3 || parts[0] != "item") return {};
    // "item:13:0" is the item 19, as 13 is hexadecimal.
    const auto vnum = hexadecimal(1);
    if (!vnum || !LocaleClient::esiste_oggetto(int(*vnum))) return {};

    ItemRecord item = {.vnum = int(*vnum)};
    // A socket that can't be read is left out, and those after it move up.
    for (size_t i = SOCKETS; i < std::min(parts.size(), BONUSES); ++i)
        if (const auto stone = hexadecimal(i)) item.sockets.push_back(*stone);
    const size_t end = std::min(parts.size(), END);
    for (size_t i = BONUSES; i < end; i += 2) {
        // A last bonus without its value gets 0.
        const int value = i + 1 < end ? read_number<int>(parts[i + 1]).value_or(0) : 0;
        item.attrs.push_back({.type = int(hexadecimal(i).value_or(0)), .value = value});
    }
    return item;
}

std::string giocatore_da_link(const std::vector<std::string_view>& parts) {
    const bool leads_to_one = parts.size() > 1 && (parts[0] == "msg" || parts[0] == "chat_mp");
    return leads_to_one ? std::string(parts[1]) : "";
}

TextRuns with_honest_links(const TextRuns& line, bool by_others) {
    TextRuns honest;
    for (auto run = line.begin(); run != line.end();) {
        // Compared by link alone, so a change of colour inside a link doesn't split it.
        const auto end = std::find_if(run, line.end(), [&](const TextRun& next) { return next.link != run->link; });
        TextRuns link(run, end);  // it may have several colours
        run = end;
        if (!link[0].link.empty()) {
            const std::vector<std::string_view> parts = split(link[0].link, ':');
            const int vnum = oggetto_da_link(parts).vnum;
            const std::string player = giocatore_da_link(parts);
            if (vnum != 0 && by_others) {
                // One run is enough for the item's name; it keeps the first one's colour.
                link.resize(1);
                link[0].text = "[" + plain(from_markup(item_name(vnum))) + "]";
            }
            const std::string shown = in_one_line(plain(link));  // as it will stand there
            // From others, "msg:Ada" stays a link under "Ada" or "[Ada]"; under "Bob" the words
            // stay and the link goes.
            const bool names_him = !player.empty() && (!by_others || shown == player || shown == "[" + player + "]");
            if (vnum == 0 && !names_him)
                for (TextRun& part : link) part.link.clear();
        }
        honest.insert(honest.end(), link.begin(), link.end());
    }
    return honest;
}
