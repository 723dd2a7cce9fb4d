// A program for the graphics card, read from Shaders/NAME.glsl of the resources.
//
//     shader_type canvas_item;      // first line: spatial, sky or canvas_item
//     #include "frame.glsl"         // from the same folder
//     varying vec2 uv;              // from the vertex to the fragment stage
//     #ifdef VERTEX ... #else ... #endif
//
// One file holds both stages. Switches are names that it asks for with #ifdef; each set of them gives a program of
// its own.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"

class Shader {
public:
    // Made at the first call, then the same for everybody. A broken one is logged once, and draws nothing.
    static Shader& load(const std::string& name, const std::vector<std::string>& switches = {});

    Shader(const std::string& name, const std::vector<std::string>& switches);
    ~Shader();
    Shader(const Shader&) = delete;
    Shader& operator=(const Shader&) = delete;

    // What the program reads, but for what all share.
    struct Uniform {
        std::string name;
        int place;
        u32 type;  // as the card calls it
        int size;  // of a list
        int unit;  // of the card's texture units, from which a texture is read; -1: it is a plain value
    };
    const std::vector<Uniform>& uniforms() const { return _uniforms; }

    void use() const;
    int place(const std::string& uniform);  // -1 if the program doesn't read it
    // These need use() first.
    template <class Value> void set(const std::string& uniform, const Value& value) { set_at(place(uniform), value); }
    static void set_at(int place, int value);
    static void set_at(int place, float value);
    static void set_at(int place, Vec2 value);
    static void set_at(int place, Vec3 value);
    static void set_at(int place, Vec4 value);
    static void set_at(int place, const Mat4& value);
    static void set_at(int place, const std::vector<float>& values);  // float name[SIZE]
    static void set_at(int place, const std::vector<Vec4>& values);
    void set_to_zero(const Uniform& uniform) const;

private:
    void find_uniforms();

    u32 _program = 0;
    std::vector<Uniform> _uniforms;
    std::unordered_map<std::string, int> _places;
};
