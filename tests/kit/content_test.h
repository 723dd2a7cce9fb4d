// A test that writes the game's resources itself: `put("Assets/Locale/it/mob_names.txt", "101\tCane\n")`
#pragma once

#include "engine/files/resources.h"
#include "tests/kit/user_data_test.h"

class ContentTest : public UserDataTest {
protected:
    ContentTest() {
        // The folder is made before it is mounted; _folder, a member, already has its path by
        // then.
        user_data.make_folder("resources");
        resources.mount(_folder);
    }
    ~ContentTest() override { resources.unmount(_folder); }

    // Writes through user_data into the mounted folder, where resources finds it under the plain
    // path.
    void put(const std::string& path, std::string_view content) { user_data.write("resources/" + path, content); }

private:
    const std::string _folder = user_data.absolute("resources");
};
