// What players do with each other, as it lies in packets: they befriend, invite, marry and challenge.
#pragma once

#include "engine/net/packet.h"

// About the player's friends, and about the game's own people.
struct ContactNews : Packet<4> {
    enum Kind : u8 { TEAM, TEAM_COMES, TEAM_GOES, FRIENDS, COMES, GOES, INVITATION, MOBILE, AWAY };
    u8 kind = at(3);
};

struct PartyInvite : Packet<5> {
    u32 leader = at(1);
};
struct PartyAdd : Packet<30> {
    u32 pid = at(1);
    std::string name = line(5, 25);  // empty: he isn't in the game
};
struct PartyRemove : Packet<5> {
    u32 pid = at(1);
};

struct Pvp : Packet<10> {
    enum Mode : u8 { END, CHALLENGE, FIGHT, REVENGE };
    u32 source = at(1);
    u32 target = at(5);
    u8 mode = at(9);
};

// Whatever another player wants to know at once.
struct QuestConfirm : Packet<74> {
    std::string message = text(1, 64);
    u32 timeout = at(65);  // seconds; 0: it can wait
    u32 pid = at(69);      // of the other
};
