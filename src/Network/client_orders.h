// What the player asks for in those of the client's packets that carry many orders, by the byte behind their number.
//
//     session.send_offline_shop(MarketOrder::TAKE_MONEY);  // the client
//     {MarketOrder::TAKE_MONEY, take_money}                // who answers it, in a PacketTable
#pragma once

#include "engine/core/numbers.h"

namespace MarketOrder {  // in CG_OFFLINE_SHOP
enum Kind : u8 {
    // Whoever visits a shop; its owner leaves, too.
    LEAVE = 0,
    BUY = 1,
    // Its owner.
    ADD = 4,
    TAKE_BACK = 5,
    CLOSE = 6,
    PRESS_BUTTON = 8,  // opens it, or what he needs to set one up
    CHANGE_TITLE = 9,
    TAKE_MONEY = 10,
    CLEAR_SALES = 11,
    DECORATE = 12,
    OPEN_PLACE = 13,
    GET_ALL_BACK = 14,
    STAY_LONGER = 15,
};
}  // namespace MarketOrder

namespace GuildOrder {  // in CG_GUILD
enum Kind : u8 {
    INVITE,
    REMOVE,
    RENAME_GRADE,
    CHANGE_RIGHTS,
    OFFER_EXPERIENCE,
    POST,
    DELETE_POST,
    READ_BOARD,
    GIVE_GRADE,
    USE_SKILL,
    MAKE_GENERAL,
    ANSWER_INVITATION,
    REFILL_POWER,
};
}  // namespace GuildOrder

namespace ContactOrder {  // in CG_MESSENGER
enum Kind : u8 { ADD_BY_CLICK, ADD_BY_NAME, REMOVE };
}  // namespace ContactOrder
