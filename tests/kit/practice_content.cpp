/*
 * Mounts the built content folder and unmounts the same one at the end.
 */
#include "tests/kit/practice_content.h"

#include "engine/files/resources.h"

namespace {
constexpr auto FOLDER = BUILD_FOLDER "/content";
}

PracticeContent::PracticeContent() { resources.mount(FOLDER); }
PracticeContent::~PracticeContent() { resources.unmount(FOLDER); }
