// A glTF file: a JSON document, and lists of numbers that it tells where to find. Every list is checked against
// what is there before it is read.
#pragma once

#include <array>
#include <stdexcept>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/core/geometry.h"
#include "engine/files/json.h"

struct BrokenModel : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class GltfFile {
public:
    explicit GltfFile(BytesView file);  // GLB, or glTF as text; BrokenModel if it is neither
    GltfFile(const GltfFile&) = delete;
    GltfFile& operator=(const GltfFile&) = delete;

    Json json;
    Bytes embedded(const Json& image) const;  // the picture's file; empty if it lies elsewhere

    // Reads the accessor of that number. Another form of numbers than the list wants is changed into it.
    void read(int accessor, std::vector<float>& values) const;
    void read(int accessor, std::vector<Vec2>& values) const;
    void read(int accessor, std::vector<Vec3>& values) const;
    void read(int accessor, std::vector<Vec4>& values) const;  // colours without alpha get 1
    void read(int accessor, std::vector<Mat4>& values) const;
    void read(int accessor, std::vector<u32>& values) const;
    void read(int accessor, std::vector<std::array<u16, 4>>& values) const;

private:
    struct List;
    BytesView view(int number) const;
    List list(int accessor) const;
    template <class Number, class Entry> void read_entries(int accessor, std::vector<Entry>& entries) const;

    BytesView _binary;                 // the GLB's own buffer
    std::vector<Bytes> _text_buffers;  // those that the document spells out
    std::vector<BytesView> _buffers;
};
