// The item mall of the practice world. Whoever has seen its goods hears of every change.
//
//     service->mall.sell(player, 3, 2);          // two of article 3
//     service->mall.reprice(3, 1'000'000'000);
#pragma once

#include <set>
#include <string>

#include "engine/core/bytes.h"
#include "practice/service/actors.h"

namespace practice {

class PracticeService;

class Mall {
public:
    explicit Mall(PracticeService& its_service);

    void welcome(Player& player, int known_catalogue);
    void tell_purchases(Player& player) const;
    void tell_balance(Player& player, const Purchase* bought = nullptr) const;
    void sell(Player& player, u32 id, int count);
    void reprice(u32 id, i64 price);
    void tell_visitors(const Bytes& packet) const;

private:
    struct Offer : MallKind::Offer {
        double repriced = -1000;  // when, by the service's clock
    };
    Offer* find(u32 id);
    void tell(const Offer& offer) const;

    PracticeService& _service;
    std::vector<Offer> _offers;
    int _catalogue;                   // the number of its present edition
    std::set<std::string> _visitors;  // accounts
};

// All of them or none: false when there is no room in the bag.
bool take_all(Player& player, const ItemKind& kind, u32 count);

}  // namespace practice
