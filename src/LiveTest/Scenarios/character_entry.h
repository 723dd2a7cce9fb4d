// Brings the live test into the world on a fresh account, too: where the wanted slot is empty, it makes a character
// there and enters the game with it. One that is there already is selected by the automatic login.
#pragma once

#include <string>

#include "engine/core/wait.h"
#include "src/Network/character_slot.h"

class GameClient;

class CharacterEntry : public Node {
public:
    static constexpr auto TEST_CHAR_NAME = "VelmoProva2";

    explicit CharacterEntry(GameClient& game_client);

private:
    void list_came(const CharacterList& characters);
    Task make_character(int slot);
    void choose_kingdom();

    GameClient& gc;
    Task _making;
    bool _has_kingdom = false;  // or has asked for one; neither this ...
    bool _create_sent = false;  // ... nor this is done twice
};
