// The title of a player's shop on its plate, in one of six styles.
//
//     _plate = shop_plate{.style = 2, .text = "Good swords"}
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/controls.h"

inline constexpr std::array<const char*, 6> SHOP_PLATE_STYLES = {
    "normale", "fuoco", "ghiaccio", "carta", "nastro", "ali"};

// The pictures around a text: corners (left top, left bottom, right top, right bottom), then the edges left, right, top
// and bottom.
std::array<std::string, 8> shop_plate_files(int style);

struct shop_plate {
    CONTROL_OPTIONS(ShopPlate, pass)
    Watched<int> style = 0;  // another number than those of the styles looks like 0
    Watched<std::string> text = "";
    bool of_controls = false;  // each picture is one, for developers to compare: it costs more, and looks the same
};
class ShopPlate : public Live<shop_plate> {
public:
    explicit ShopPlate(shop_plate options = {});

private:
    struct Piece {
        Picture picture;
        Rect place;
        bool edge;  // shown again and again, as far as it reaches
    };
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    void arrange() override;
    std::vector<Piece> pieces() const;
    Rect text_room() const;

    mutable Text _line;
    mutable std::array<Picture, 8> _pictures;  // in the order of their files
    mutable int _pictures_of = 0;              // that style
};
