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

    void use() const;
    int place(const std::string& uniform);            // -1 if the program doesn't read it
    void set(const std::string& uniform, int value);  // these need use() first
    void set(const std::string& uniform, float value);
    void set(const std::string& uniform, Vec2 value);
    void set(const std::string& uniform, Vec3 value);
    void set(const std::string& uniform, Vec4 value);
    void set(const std::string& uniform, const Mat4& value);
    void set(const std::string& uniform, const std::vector<float>& values);  // float name[SIZE]
    void set(const std::string& uniform, const std::vector<Vec4>& values);

private:
    u32 _program = 0;
    std::unordered_map<std::string, int> _places;
};
