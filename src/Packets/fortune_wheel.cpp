// What the server tells about the fortune wheel of the item mall. All of it comes as lines for the client to follow.
#include "src/UI/Trade/fortune_wheel.h"

#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/UI/Trade/item_shop_ui.h"
#include "src/UI/Trade/wheel_tiers.h"

namespace {

using Words = ServerCommand::Words;

// Goes through window(), so it may make the shop window. Use it for what the server tells this
// player; news for everybody goes through if_there.
FortuneWheel& wheel(GameClient& gc) { return *window(gc, gc.item_shop_ui).ruota; }

// What everybody is told is no reason to make the window.
template <class Follow> auto if_there(Follow follow) {
    // Does nothing while there is no shop window. The wrapped function gets the wheel itself and
    // so needs no check of its own.
    return [follow](GameClient& gc, const Words& words) {
        if (gc.item_shop_ui) follow(*gc.item_shop_ui->ruota, words);
    };
}

// Text that is no number counts as 0, so one bad field does not lose the whole entry.
int number(std::string_view text) { return read_number<int>(text).value_or(0); }

// "401|5#10|1": five of item 401, and one of item 10.
std::vector<WheelPrize> prizes(const std::string& list) {
    // An entry without exactly two fields is skipped. That also covers an empty list or a "#" at
    // the end, whose empty piece has only one field.
    std::vector<WheelPrize> found;
    for (const std::string_view entry : split(list, '#'))
        if (const auto fields = split(entry, '|'); fields.size() == 2)
            found.push_back({number(fields[0]), number(fields[1])});
    return found;
}

// "Ada|401|5|1": Ada has won five of item 401 in the first tier.
std::vector<WheelWin> wins(const std::string& list) {
    // Here four fields are the least, and further ones are ignored. The name is copied into a
    // string, because the pieces only point into the list.
    std::vector<WheelWin> found;
    for (const std::string_view entry : split(list, '#'))
        if (const auto fields = split(entry, '|'); fields.size() >= 4)
            found.push_back({std::string(fields[0]), {number(fields[1]), number(fields[2])}, number(fields[3])});
    return found;
}

// "Ada|Pozione rossa|5|Gold"
void somebody_won(FortuneWheel& wheel, const Words& words) {
    // from(1) takes the rest of the line, since names of items hold spaces: "Pozione rossa" would
    // otherwise be cut in two. The string needs a name of its own because the fields point into
    // it.
    const std::string entry = words.from(1);
    const auto fields = split(entry, '|');
    if (fields.size() < 4) return;
    // The tier comes as a word here, not as a number as in wins. Any word but "Gold" and "Silver"
    // counts as the first tier.
    const int tier = fields[3] == "Gold" ? 3 : fields[3] == "Silver" ? 2 : 1;
    const std::string name(fields[0]), prize(fields[1]), count(fields[2]);
    wheel.aggiungi_vincita(name, prize, count, wheel_tier(tier)->color);
}

// A 0 beside a command lets it come without further words. "OnSetWhell" alone has a size of 1, so
// the place that wins is 0; "OnSetWhell 4" gives 4.
const ServerCommand SPIN[] = {
    {"SetWheelItemData", 0, [](GameClient& gc, const Words& w) { wheel(gc).imposta_premi(prizes(w.from(1))); }},
    {"OnSetWhell", 0, [](GameClient& gc, const Words& w) { wheel(gc).vince(w.size() > 1 ? w.number(1) : 0); }},
    {"GetWheelGiftData",
     2,
     [](GameClient& gc, const Words& w) {
         wheel(gc).mostra_premio({w.number(1), w.number(2)});
     }},
    {"WheelSpinRefused", 0, [](GameClient& gc, const Words&) { wheel(gc).rifiuta(); }},
};

// In SetWheelPreviewData word 1 is a number on its own and the list of prizes begins at word 2,
// while SetWheelItemData has its list from word 1.
const ServerCommand BEFORE_IT[] = {
    {"SetWheelTierCosts",
     3,
     [](GameClient& gc, const Words& w) {
         wheel(gc).imposta_costi({w.amount(1), w.amount(2), w.amount(3)});
     }},
    {"SetWheelPreviewData",
     1,
     [](GameClient& gc, const Words& w) { wheel(gc).imposta_anteprima(w.number(1), prizes(w.from(2))); }},
    {"WheelTierState",
     2,
     [](GameClient& gc, const Words& w) { wheel(gc).imposta_stato_livelli(w.number(1), w.number(2)); }},
    {"WheelSpins",
     3,
     [](GameClient& gc, const Words& w) { wheel(gc).imposta_giri(w.number(1), w.number(2), w.number(3)); }},
    {"SetWheelLimits",
     6,
     [](GameClient& gc, const Words& w) {
         // Six amounts are taken as three pairs, in the order of the words: "1 2 3 4 5 6" becomes
         // {1, 2}, {3, 4}, {5, 6}.
         wheel(gc).imposta_limiti({{
             {w.amount(1), w.amount(2)},
             {w.amount(3), w.amount(4)},
             {w.amount(5), w.amount(6)},
         }});
     }},
};

// SetWheelJackpot and UpdateWheelJackpot set the same amount, but the update goes through if_there
// and so does not open a window for somebody who is not looking at the wheel.
const ServerCommand WINNERS[] = {
    {"SetWheelHistory", 0, [](GameClient& gc, const Words& w) { wheel(gc).imposta_storico(wins(w.from(1))); }},
    {"WheelWinFeed", 1, if_there(somebody_won)},
    {"SetWheelJackpot", 1, [](GameClient& gc, const Words& w) { wheel(gc).imposta_jackpot(w.amount(1)); }},
    {"UpdateWheelJackpot", 1, if_there([](FortuneWheel& wheel, const Words& w) {
         wheel.imposta_jackpot(w.amount(1));
     })},
    {"WheelJackpotWon", 1, [](GameClient& gc, const Words& w) { wheel(gc).jackpot_vinto(w.amount(1)); }},
};

}  // namespace
