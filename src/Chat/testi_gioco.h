// The texts of windows, in the player's language. One that is missing shows its key.
//
//     label{.text = interfaccia("SHOP_TITLE")}
//     notice.show(formatta("REFINE_COST", price));  // testo("REFINE_COST"), filled
#pragma once

#include <string>
#include <string_view>

#include "engine/text/fill.h"
#include "engine/text/numbers.h"

namespace TestiGioco {

std::string interfaccia(std::string_view key);  // captions
std::string testo(std::string_view key);        // what the game says
template <class... Values> std::string formatta(std::string_view key, const Values&... values) {
    return sizeof...(values) == 0 ? testo(key) : fill_text(testo(key), values...);
}
inline std::string vazo(std::integral auto amount) {  // money, with its word: "1.500 Vazo"
    return grouped(amount > 0 ? amount : 0) + " " + testo("MONETARY_UNIT0");
}
std::string file_testo(const std::string& name);  // a page of text, "card_game_rules"

std::string bonus(int type, int value);  // of an item: "Forza +12"
int apply(std::string_view name);        // the type of the bonus with that name; 0: there is none
int livello_oggetto(int vnum);           // 0: not known

}  // namespace TestiGioco

using TestiGioco::formatta;
using TestiGioco::interfaccia;
using TestiGioco::testo;
using TestiGioco::vazo;
