// What the server has told about a player that decides who may fight him. Only some packets tell some of it.
//
//     actor.stato_pc.merge({.guild = 7, .pk = 2});
#pragma once

#include <optional>

struct PcStateRecord {
    std::optional<bool> killer = {};
    std::optional<bool> party = {};
    std::optional<int> guild = {};
    std::optional<int> alignment = {};
    std::optional<int> pk = {};      // the mode that he has chosen
    std::optional<int> empire = {};  // 1 to 3

    void merge(const PcStateRecord& news) {  // what they don't tell stays
        if (news.killer) killer = news.killer;
        if (news.party) party = news.party;
        if (news.guild) guild = news.guild;
        if (news.alignment) alignment = news.alignment;
        if (news.pk) pk = news.pk;
        if (news.empire) empire = news.empire;
    }
};
