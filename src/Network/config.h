// Numbers for the client, and a small file with some of them, "config.ini" of the user data. Nothing asks for them:
// what is in force stands where it is used, and what a server's owner sets in build_settings.h.
#pragma once

#include <string>

#include "engine/files/json.h"
#include "src/Network/build_settings.h"

struct Config {
    static const std::string& SERVER_ADDRESS() { return build_settings.server_produzione; }
    static const TeaEncryption::Key& TEA_KEY() { return build_settings.default_key; }
    static constexpr int AUTH_SERVER_PORT = 31001;
    static constexpr int GAME_SERVER_PORT = 14002;
    static constexpr int SERVER_PORT = AUTH_SERVER_PORT;

    static constexpr const char* CLIENT_VERSION = "2.0.0";
    static constexpr int PROTOCOL_VERSION = 1;

    static constexpr int DEFAULT_WINDOW_WIDTH = 1280;
    static constexpr int DEFAULT_WINDOW_HEIGHT = 720;

    static constexpr double MOVEMENT_SPEED = 300;
    static constexpr double ATTACK_RANGE = 50;
    static constexpr double CLICK_MOVE_THRESHOLD = 5;

    static constexpr int MAX_CHAT_HISTORY = 100;  // lines
    static constexpr int MAX_MESSAGE_LENGTH = 200;
    static constexpr int INVENTORY_COLS = 5;
    static constexpr int INVENTORY_ROWS = 9;
    static constexpr int INVENTORY_SLOT_SIZE = 40;  // pixels
    static constexpr int NUM_QUICKSLOTS = 8;

    static constexpr double CONNECTION_TIMEOUT = 30;
    static constexpr double LOGIN_TIMEOUT = 10;
    static constexpr double PACKET_TIMEOUT = 5;

    static constexpr bool DEBUG_NETWORK = true;
    static constexpr bool DEBUG_PACKETS = false;
    static constexpr bool LOG_TO_FILE = true;
    static constexpr const char* DEBUG_LOG_PATH = "debug_output.txt";

    static void save_config();  // the values above, whatever the file held
    static Json load_config();  // {"window_width": 1280, ...}; without entries where there is no file
};
