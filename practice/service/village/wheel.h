// The fortune wheel of the item mall. A prize belongs to the player from the moment in which he has paid for the spin:
// until the wheel stands still, it waits in the account's mall.
#pragma once

#include <array>
#include <deque>
#include <map>
#include <string>

#include "practice/service/actors.h"
#include "src/Rules/wheel_prize.h"

namespace practice {

class PracticeService;

class Wheel {
public:
    explicit Wheel(PracticeService& its_service);

    void tell_costs(Player& player) const;
    void tell_prizes(Player& player, int tier) const;
    void tell_winners(Player& player) const;
    void tell_jackpot(Player& player) const;
    void tell_limits(Player& player) const;

    void spin(Player& player, int tier, bool with_ticket);
    void done(Player& player);  // it stands still before his eyes

private:
    struct Spin {
        int tier = 1;
        WheelPrize prize;
        int kept_at = 0;  // a cell of the account's mall
    };
    struct Win {
        std::string name;
        Spin spin;
    };
    const char* objection(const Player& player, int tier, bool with_ticket) const;  // null: he may
    void pay(Player& player, int tier, bool with_ticket);
    WheelPrize draw(int tier) const;
    WheelPrize any_of(int tier, WheelPrize::Rarity rarity) const;
    void tell_tiers(Player& player) const;
    int spins_today(const Account& account, bool with_tickets) const;

    PracticeService& _service;
    std::map<std::string, Spin> _turning;         // by account
    std::map<std::string, double> _closed_until;  // the higher tiers, after a golden spin
    std::deque<Win> _winners;                     // the latest first
    i64 _jackpot;
};

}  // namespace practice
