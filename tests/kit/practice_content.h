// A test that finds the practice world's content in place, as the build has laid it out.
#pragma once

#include "engine/files/resources.h"
#include "tests/kit/user_data_test.h"

class PracticeContentTest : public UserDataTest {
protected:
    PracticeContentTest() { resources.mount(FOLDER); }
    ~PracticeContentTest() override { resources.unmount(FOLDER); }

private:
    static const std::string FOLDER;
};
