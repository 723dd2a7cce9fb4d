// The game's windows without a server: the test tells them what that would.
//
//     tell(GC_SAFEBOX_SIZE, u8(36));  // a packet: the storage opens
//     find_button(*gc.safebox_ui, ">")->press();
//     look("storage");
#pragma once

#include "engine/net/packet_writer.h"
#include "src/Client/made_windows.h"
#include "src/Network/opcodes.h"
#include "src/Packets/packet_handler.h"
#include "src/Services/asset_registry.h"
#include "src/Services/locale.h"
#include "tests/kit/find_button.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/practice_content.h"

class ToldClientTest : public PictureTest {
    PracticeContent _content;

protected:
    ToldClientTest() {
        the_tree.add_services<Locale, AssetRegistry>();
        frame();
        for (Control* screen_before : gc.ui_container.children<Control>()) screen_before->free();
    }
    template <class... Values> void tell(u8 opcode, Values... values) { hear(packet_of(opcode, values...)); }
    void hear(const Bytes& packet) {
        gc.packet_handler->_handle_game_packet(packet[0], packet);
        frame();
    }
    void look(const std::string& name, float scale = 1) {  // for people, in build/pictures
        frame();
        draw();
        wait_for_pictures();
        frame();
        keep_picture(name, draw(scale));
    }

    GameClient& gc = root.add<GameClient>();
};
