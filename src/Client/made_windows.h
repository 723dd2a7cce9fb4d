// Windows that are made when they are first needed.
//
//     window(gc, gc.shop_ui).open_shop(goods);  // the one that is there, or a new one
//
// What the player does with it is wired once, beside the packets that it leads to, in src/Packets/shops.cpp:
//
//     void ShopUI::wire(GameClient& gc) {       // declared in the window's class
//         shop_closed.connect(&gc.network_manager, &ClientPackets::send_shop_end);
//         ...
//     }
//
// Windows go when the player comes to another map, and the next use makes them anew: what has to last belongs into a
// table, such as `gc.items`. One that is a Layer, and one that StaysOnOtherMaps, lives on.
#pragma once

#include "src/Client/game_client.h"
#include "src/Services/logger.h"

template <std::derived_from<Control> Window> Window& window(GameClient& gc, Ref<Window>& field) {
    if (field) return *field;
    auto made = std::make_unique<Window>();
    field = *made;
    if constexpr (requires { made->wire(gc); }) made->wire(gc);
    Node* place = &gc.ui_container;
    if constexpr (std::derived_from<Window, Layer>) place = &gc;
    place->add(std::move(made));
    Logger::ui("%s created", field->kind());
    return *field;
}
