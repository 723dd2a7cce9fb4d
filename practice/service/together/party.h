// People who play together. Wherever they go, each of their clients hears by itself what is new about the others.
//
//     Party::unite(leader, player);                 // founds one if he has none yet
//     if (Party* party = Party::of(player)) party->leave(player.character.id);
//
// Members are known by the numbers of their characters, also while they aren't in the game.
#pragma once

#include <map>

#include "practice/service/service.h"

namespace practice {

constexpr int LEADERSHIP = 121;  // a skill that one has as long as one leads a party

class Party : public Node, public EveryFrame {
public:
    enum Role { NORMAL, LEADER, ATTACKER, LAST_ROLE = 7 };
    enum Shares { BY_LEVEL, EQUALLY };

    explicit Party(PracticeService& its_service) : Node("Party"), service(its_service) {}
    static Party* of(const Player& player);  // null: he is in none
    static void unite(Player& leader, Player& newcomer);

    PracticeService& service;
    Shares shares = BY_LEVEL;  // how they divide experience

    bool leads(const Player& player) const { return role_of(player.character.id) == LEADER; }
    int role_of(u32 number) const;  // -1: he isn't in it
    void give_role(u32 number, Role role);
    bool full() const;
    void leave(u32 number, bool was_sent_away = false);  // without its leader, or with only one left, it ends
    void tell(const Bytes& packet) const;
    void hear(const std::string& text) const { tell(say::chat(say::INFORMATION, 0, text)); }
    Player* leader() const;                                 // null: he isn't in the game
    std::vector<Player*> near(const Player& player) const;  // with himself
    bool heal();                                            // all of them; false: it is too early for that again

private:
    struct News {  // what a client knows of a member
        std::string name = {};
        int role = -1, health = -1;
        std::array<i16, 7> bonuses = {};  // in percent: exp first, then by role
        u32 vid = 0;
    };
    struct Client {  // since its player has come to where he is
        u32 vid = 0;
        std::map<u32, News> told = {};
        int told_shares = -1;
        bool told_heal = false;
    };
    struct Member {
        std::string name;
        int role = NORMAL;
        double seen_at = now();
        Client client = {};
    };
    void update(double delta) override;
    void welcome(Member& member, Player& player);
    void tell_news(Client& client, Player& player);
    News news_of(const Member& member, const Player& to) const;
    void let_go(u32 number, Member& member);
    Player* player(const Member& member) const { return service.find_player(member.name); }

    std::map<u32, Member> _members;
    double _heals_at = now() + BEFORE_HEALING;
    static constexpr double BEFORE_HEALING = 30;
};

void gain_together(Player& player, i64 exp);  // all of his party who are near get their share
int strength_in_party(const Player& player);  // that his role adds to each blow

}  // namespace practice
