// The whole client and the practice service in one tree, with the names, texts and figures that the player sees. A test
// plays like him:
//
//     enter_game();
//     the_tree.input.key({.key = Key::i});  // the bag
#pragma once

#include "src/Client/game_client.h"
#include "tests/kit/practice_content.h"
#include "tests/kit/practice_test.h"

class ClientTest : public PracticeTest {
    PracticeContent _content;

protected:
    ClientTest();

    void type(const std::string& name, const std::string& password);    // into the login screen, and press its button
    using PracticeTest::log_in;                                         // somebody else, who has no screens
    void log_in(const std::string& name, const std::string& password);  // up to the list of characters
    void enter_game();                                // as the guest's first character, until the world shows
    void warp(const std::string& map);                // until he plays there
    bool playing(const std::string& map = "") const;  // on that one; without a name on any
    void press_button(std::string_view name_or_text);
    void write(const std::string& text);  // into the chat, and send it
    void look(const std::string& name);   // for people, in build/pictures
    std::string login_status() const;
    practice::Player& arvid() { return service->player("Arvid"); }  // that character, as the service knows him

    GameClient& gc = root.add<GameClient>();
};
