// A game that draws, without a display.
//
//     TEST_F(MyPictures, ShopWindow) {
//         layer.add<ShopUI>();
//         expect_picture("shop");
//     }
//
// Compares with tests/pictures/shop.png. What was drawn is left in build/pictures/shop.png: look at it, and copy it
// over the other one if it is right.
#pragma once

#include "engine/data/image.h"
#include "tests/kit/user_data_test.h"

void expect_picture(const std::string& name, const Image& image);
void keep_picture(const std::string& name, const Image& image);  // for people, in build/pictures

// The window's world, or a plain colour without a camera in one, and above it the interface, as they look now.
Image drawn_screen(float scale = 1, Color background = {});

class PictureTest : public UserDataTest {
protected:
    PictureTest();

    Image draw(float scale = 1) { return drawn_screen(scale, background); }  // with so many pixels a unit
    void expect_picture(const std::string& name, float scale = 1);

    Color background = {0.2f, 0.19f, 0.17f};
    Layer& layer = root.add<Layer>(1);
};
