/*
 * Opens the test window first, and finds pixels by fractions: 0.5 of 320 columns is column 159.
 */
#include "tests/kit/scene_test.h"

#include "tests/kit/test_window.h"

SceneTest::SceneTest() { open_test_window(); }

Color SceneTest::color_at(Vec2 part) {
    const Image picture = view.capture();
    return picture.color(int(part.x * (picture.width - 1)), int(part.y * (picture.height - 1)));
}
