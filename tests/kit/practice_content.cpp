#include "tests/kit/practice_content.h"

const std::string PracticeContentTest::FOLDER = BUILD_FOLDER "/content";
