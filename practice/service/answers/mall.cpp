// The item mall and its fortune wheel. All that one asks there is chat: "/ishop buy 3 1", "/ishop wheel start 2
// ticket".
#include "engine/core/find.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"

namespace practice {

namespace answers {

namespace {

// One word and what it starts. Plain function pointers let the tables be constexpr, so their
// lambdas can't capture anything and get the player handed in.
struct Order {
    std::string_view word;
    void (*run)(Player& player, const std::string& argument);
};

// Text that is no number counts as 0, and the mall or the wheel has to deal with that 0.
int number(const std::string& text) { return read_number<int>(text).value_or(0); }
Mall& mall(Player& player) { return player.map.service.mall; }
Wheel& wheel(Player& player) { return player.map.service.wheel; }

// Takes off one word and hands on the rest. "wheel start 2 ticket" finds "wheel" in the mall's
// table, which calls this again with "start 2 ticket"; there "start" gets "2 ticket". The table
// comes by reference, so its length is known.
template <size_t count> void follow(Player& player, const std::string& line, const Order (&orders)[count]) {
    const auto [word, argument] = halves(line);
    const Order* order = find_in(orders, word, &Order::word);
    if (!order) return player.line.mistake("asks the mall to \"%s\"", line);
    order->run(player, argument);
}

// Stands before the mall's table, whose "wheel" leads here.
constexpr Order AT_THE_WHEEL[] = {
    {"getcosts", [](Player& player, const std::string&) { wheel(player).tell_costs(player); }},
    {"preview", [](Player& player, const std::string& tier) { wheel(player).tell_prizes(player, number(tier)); }},
    {"history", [](Player& player, const std::string&) { wheel(player).tell_winners(player); }},
    {"jackpot", [](Player& player, const std::string&) { wheel(player).tell_jackpot(player); }},
    {"getlimits", [](Player& player, const std::string&) { wheel(player).tell_limits(player); }},
    {"start",
     [](Player& player, const std::string& how) {
         const auto [tier, paid_with] = halves(how);
         // Any word but "ticket", or none, counts as not paying with one.
         wheel(player).spin(player, number(tier), paid_with == "ticket");
     }},
    {"done", [](Player& player, const std::string&) { wheel(player).done(player); }},
};

constexpr Order IN_THE_MALL[] = {
    {"data", [](Player& player, const std::string& known) { mall(player).welcome(player, number(known)); }},
    {"log", [](Player& player, const std::string&) { mall(player).tell_purchases(player); }},
    {"buy",
     [](Player& player, const std::string& what) {
         // "3 1" is one piece of the ware with id 3.
         const auto [id, count] = halves(what);
         mall(player).sell(player, u32(number(id)), number(count));
     }},
    {"wheel", [](Player& player, const std::string& line) { follow(player, line, AT_THE_WHEEL); }},
};

const Commands MALL = {
    {"/ishop", [](Player& player, const std::string& line) { follow(player, line, IN_THE_MALL); }},
};

}  // namespace

}  // namespace answers

}  // namespace practice
