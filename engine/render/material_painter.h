// Makes the graphics card draw like a material, and tells it only what has changed since the last one.
#pragma once

#include <string>

#include "engine/render/shader.h"
#include "engine/render/surface_buffers.h"
#include "engine/scene/material.h"

class MaterialPainter {
public:
    // The switches are for all shaders that it uses.
    explicit MaterialPainter(std::vector<std::string> switches = {}, bool simple = false);
    ~MaterialPainter();  // leaves the card as the interface expects it
    MaterialPainter(const MaterialPainter&) = delete;
    MaterialPainter& operator=(const MaterialPainter&) = delete;

    struct Job {
        const Material* material = nullptr;
        int bones_per_vertex = 0;
        bool blended = false;  // whatever the material says: the thing is fading
        bool mirrored = false;
        friend bool operator==(const Job&, const Job&) = default;
    };
    void use(const Job& job);
    // With the last job's material.
    void draw(const SurfaceBuffers& buffers, int list, int first_instance, int count, bool only_edges = false);

private:
    Shader& shader_of(const Job& job) const;
    void use_shader(Shader& shader);
    void set(const StandardMaterial& material);
    void set(const ShaderMaterial& material);
    void mix_as(const Job& job) const;
    bool only_foremost() const;

    const std::vector<std::string> _switches;
    const bool _simple;  // see ViewSettings
    Job _job;
    Shader* _shader = nullptr;
    int _first_instance = -1;  // place of that uniform
};
