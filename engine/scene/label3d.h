// A text that hangs in the world and faces the eye.
//
//     Label3D& name = actor.add(label3d{
//         .position = {0, 2.4f, 0}, .text = "Ada", .font = {.size = 28}, .look = {.color = GOLD, .outline = 4},
//         .sign = {.reads_depth = false},
//     });
//     guild.sign = name.sign;
//     guild.sign.offset.y += name.size().y;  // a line higher
#pragma once

#include <string>
#include <tuple>
#include <vector>

#include "engine/scene/sign.h"
#include "engine/text/quads.h"

struct label3d {
    VISUAL3D_OPTIONS(Label3D)
    enum class Stands { above, around, below };  // its node

    std::string text = {};
    Font font = {};  // sizes count in the sign's pixels
    TextLook look = {};
    TextBox room = {.align = Align::centre};  // in the sign's pixels
    Stands stands = Stands::around;
    Sign sign = {};
};

class Label3D : public LiveVisual3D<label3d> {
public:
    explicit Label3D(label3d options = {}) : LiveVisual3D(std::move(options)) { casts_shadow = false; }
    Vec2 size() const;  // in the sign's pixels

private:
    struct Group {  // letters that are drawn together
        std::shared_ptr<const Material> material;
        std::vector<SignPart> parts;
    };
    // What they were made for: the options above, how large they are seen, and the edition of their pictures.
    using Drawn = std::tuple<std::string, Font, TextLook, TextBox, Stands, bool, int, float, u32>;
    void add_to(DrawList& list) const override;
    const Text& shaped() const;
    void write(float scale) const;

    mutable Text _shaped;
    mutable Drawn _drawn;
    mutable std::vector<Group> _groups;
};
