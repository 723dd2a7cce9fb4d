// A picture of the interface: from a file of the resources, made by code, or drawn by a 3D view.
//
//     Picture coin = "Assets/Textures/UI/coin.png";
//     Picture cross = {"Assets/Textures/UI/public.png", {{155, 0}, {88, 21}}};  // a part of a larger one
//
// It is a mere name until it is drawn: then the file is read, once for everybody. A large one comes a little later,
// without holding up the game. A missing one is logged once and shows nothing.
#pragma once

#include <concepts>
#include <memory>
#include <string>

#include "engine/core/geometry.h"
#include "engine/render/sheets.h"

struct Image;
struct PictureSource;

class Picture {
public:
    Picture() = default;
    template <std::convertible_to<std::string> Text> Picture(const Text& file, Rect part = {})
        : Picture(find_source(file), part) {}
    explicit Picture(const Image& image);
    explicit Picture(std::shared_ptr<const Texture> drawn_by_a_view);

    Picture part(Rect rect) const;
    Vec2 size() const;  // waits for the file; nothing if there is none
    explicit operator bool() const { return _source != nullptr; }
    friend bool operator==(const Picture&, const Picture&) = default;

    // Where its pixels are now. Without a texture while it is on its way.
    using Place = PicturePlace;
    Place place() const;

private:
    Picture(std::shared_ptr<PictureSource> source, Rect part) : _source(std::move(source)), _part(part) {}
    static std::shared_ptr<PictureSource> find_source(const std::string& file);

    std::shared_ptr<PictureSource> _source;
    Rect _part;  // without a size: all of it
};

bool pictures_came();  // since the last call, so that what was drawn without them is drawn again
void wait_for_pictures();
