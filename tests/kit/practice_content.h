// The practice world's content, as the build has laid it out, in place while this lives.
#pragma once

#include "tests/kit/user_data_test.h"

class PracticeContent {
public:
    PracticeContent();
    ~PracticeContent();
};

class PracticeContentTest : public UserDataTest {
    PracticeContent _content;
};
