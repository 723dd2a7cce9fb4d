// A test with a user-data folder of its own, which is gone afterwards.
#pragma once

#include <cstdlib>
#include <filesystem>

#include "engine/files/user_data.h"
#include "tests/kit/game_test.h"

class UserDataTest : public GameTest {
protected:
    UserDataTest() {
        // In memory where that is possible: every setting waits for the disk.
        const bool memory = std::filesystem::exists("/dev/shm");
        const std::filesystem::path place = memory ? "/dev/shm" : std::filesystem::temp_directory_path();
        std::string name = place / "user-data-XXXXXX";
        user_data.folder = mkdtemp(name.data());
    }
    ~UserDataTest() override {
        std::filesystem::remove_all(user_data.folder);
        user_data.folder.clear();
    }
};
