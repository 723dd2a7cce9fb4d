// What only a server's owner knows. The values here suit the practice service; `--build-settings=FILE` brings those
// of a real one:
//
//     {
//         "server_produzione": "game.example", "server_test": "test.example",
//         "auth_port": 31001, "game_port": 14002,
//         "default_key": "00112233445566778899aabbccddeeff", "derivation_key": "…",
//         "sequence_table": "sequence.hex",
//         "storage_password": "731956",
//         "client_version": ["program.exe", "1700000000"],
//         "whitelist": {"host": "www.example", "origin": "203.0.113.1", "key": "…"},
//         "packages": {"url": "https://www.example/packages/", "app_page": "https://www.example/download.html"},
//         "reports": {"url": "https://www.example/api/crash-report"}
//     }
#pragma once

#include <array>
#include <string>

#include "engine/core/bytes.h"
#include "src/Network/tea_encryption.h"

struct BuildSettings {
    static constexpr size_t SEQUENCE_SIZE = 32768;

    std::string server_produzione = "127.0.0.1";
    std::string server_test = "127.0.0.1";
    int auth_port = 31001;  // of the production servers
    int game_port = 14002;

    TeaEncryption::Key default_key = {0x63617250, 0x65636974, 0x726F7720, 0x3120646C};
    TeaEncryption::Key derivation_key = {0x69726544, 0x20646576, 0x7379656B, 0x31206F74};
    Bytes sequence_table = practice_sequence_table();
    std::array<std::string, 2> client_version = {"quenmar-world", "1700000000"};  // program and stamp

    // Of an account's storage, until the player changes it. Empty: he is always asked for it.
    std::string storage_password = "731956";

    struct Whitelist {
        std::string host;  // without one, there is nothing to register with
        std::string origin;
        Bytes key;  // 32 bytes
    } whitelist;

    struct Packages {          // the server that keeps the content up to date
        std::string url;       // without one, nothing is downloaded
        std::string app_page;  // where one gets the application by hand
    } packages;

    struct Reports {
        std::string url;  // who hears of crashes and errors; without one, nobody
    } reports;

    static Bytes practice_sequence_table();
};
inline BuildSettings build_settings;

// False, with a line in the log, when the file can't be used; then nothing changes.
bool load_build_settings(const std::string& path);
