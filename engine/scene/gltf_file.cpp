/*
 * Reads a glTF document and hands out its lists of numbers in the types the caller wants. The
 * constructor separates the JSON from the binary part and notes a view of each buffer. Each read()
 * then goes through read_entries() to list() and view(), which check the bounds, and converts
 * number by number by way of double. The file's bytes aren't copied, so they must outlive the
 * GltfFile.
 */
#include "engine/scene/gltf_file.h"

#include <algorithm>
#include <limits>
#include <string>
#include <type_traits>

#include "engine/data/byte_reader.h"
#include "engine/data/text_forms.h"

namespace {

constexpr int NONE = -1;

// "data:application/octet-stream;base64,AAAA"
Bytes spelled_out(const std::string& address) {
    constexpr std::string_view MARK = ";base64,";
    const size_t mark = address.find(MARK);
    if (!address.starts_with("data:") || mark == address.npos) return {};
    return from_base64(std::string_view(address).substr(mark + MARK.size())).value_or(Bytes());
}

struct NumberKind {
    int code;
    size_t size;
    double (*read)(const u8* from, bool part_of_one);
};

// Copies the bytes, as the address needn't be aligned for T. Parts of one are divided by the
// largest T: a u8 of 255 gives 1, and an i8 of -128 gives -1.008, which is raised to -1.
template <class T> double read_as(const u8* from, bool part_of_one) {
    T value;
    std::memcpy(&value, from, sizeof value);
    if (!part_of_one || std::is_floating_point_v<T>) return value;
    return std::max(double(value) / double(std::numeric_limits<T>::max()), -1.0);
}

// Whole numbers are held within their range: for u16, 70000 becomes 65535 and -3 becomes 0.
// Fractions are cut off, so parts of one read as whole numbers leave only 0 and 1.
template <class Number> Number fitted(double value) {
    if constexpr (std::is_floating_point_v<Number>) return static_cast<Number>(value);
    else return value > 0 ? static_cast<Number>(std::min<double>(value, std::numeric_limits<Number>::max())) : 0;
}

// The size must be that of the type read, since list() checks the bounds with it.
constexpr NumberKind NUMBER_KINDS[] = {
    {5120, 1, read_as<i8>},
    {5121, 1, read_as<u8>},
    {5122, 2, read_as<i16>},
    {5123, 2, read_as<u16>},
    {5125, 4, read_as<u32>},
    {5126, 4, read_as<f32>},
};

struct Shape {
    std::string_view name;
    int components;
};
constexpr Shape SHAPES[] = {{"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}, {"MAT4", 16}};

}  // namespace

struct GltfFile::List {
    const u8* first;
    size_t count;
    size_t stride;
    const NumberKind& kind;
    int components;
    bool parts_of_one;  // whole numbers that stand for 0 to 1

    double number(size_t entry, int component) const {
        return kind.read(first + entry * stride + component * kind.size, parts_of_one);
    }
};

GltfFile::GltfFile(BytesView file) {
    std::string_view document = as_text(file);
    if (document.starts_with("glTF")) {
        ByteReader in(file);
        constexpr size_t HEADER = 12;
        in.skip(HEADER);
        // A chunk is its size, four bytes of kind that are skipped, and its content. Order alone
        // tells them apart: first the JSON, then perhaps the binary part.
        const auto chunk = [&in] {
            const u32 size = in.u32();
            constexpr size_t KIND = 4;
            in.skip(KIND);
            return in.bytes(size);
        };
        document = as_text(chunk());
        if (in.left() > 0) _binary = chunk();
        if (in.failed()) throw BrokenModel("it ends too early");
    }
    const ParsedJson parsed = parse_json(document);
    if (!parsed.value.is_object()) throw BrokenModel("it is no glTF file " + parsed.error);
    json = parsed.value;
    const std::vector<Json> buffers = json["buffers"].items();
    // Makes all the room at once, so that no emplace_back moves the Bytes that earlier entries of
    // _buffers look at.
    _text_buffers.reserve(buffers.size());
    for (const Json& buffer : buffers) {
        const std::string address = buffer.get("uri", "");
        // Every buffer gets an entry, even an empty one, so that the document's numbers for them
        // fit.
        _buffers.push_back(address.empty() ? _binary : _text_buffers.emplace_back(spelled_out(address)));
    }
}

BytesView GltfFile::view(int number) const {
    const Json view = json["bufferViews"][size_t(number)];
    const size_t buffer = view.get("buffer", size_t(-1));
    const size_t offset = view.get("byteOffset", size_t(0)), size = view.get("byteLength", size_t(0));
    if (buffer >= _buffers.size()) throw BrokenModel("it names a buffer that isn't there");
    const BytesView bytes = _buffers[buffer];
    // Subtracts rather than adds, as offset + size could wrap around. Of 100 bytes, offset 40
    // leaves 60, and a size of 61 is refused.
    if (offset > bytes.size() || size > bytes.size() - offset) throw BrokenModel("a buffer is too short");
    return bytes.subspan(offset, size);
}

Bytes GltfFile::embedded(const Json& image) const {
    const int number = image.get("bufferView", NONE);
    if (number == NONE) return spelled_out(image.get("uri", ""));
    const BytesView bytes = view(number);
    return {bytes.begin(), bytes.end()};
}

GltfFile::List GltfFile::list(int accessor) const {
    const Json json_list = json["accessors"][size_t(accessor)];
    const auto kind = std::ranges::find(NUMBER_KINDS, json_list.get("componentType", 0), &NumberKind::code);
    const auto shape = std::ranges::find(SHAPES, json_list.get("type", ""), &Shape::name);
    if (kind == std::end(NUMBER_KINDS) || shape == std::end(SHAPES)) throw BrokenModel("a list is of an unknown kind");

    const BytesView bytes = view(json_list.get("bufferView", NONE));
    const size_t entry = kind->size * shape->components;
    const size_t stride = json["bufferViews"][json_list.get("bufferView", size_t(0))].get("byteStride", entry);
    const size_t offset = json_list.get("byteOffset", size_t(0)), count = json_list.get("count", size_t(0));
    if (stride < entry || offset > bytes.size()) throw BrokenModel("a list lies outside of its buffer");
    const size_t room = bytes.size() - offset;
    // The last entry needs no full stride. With 44 bytes of room, entries of 12 and a stride of
    // 16, (44 - 12) / 16 = 2 allows three entries, at 0, 16 and 32. Testing room < entry first
    // keeps the subtraction from wrapping.
    if (count > 0 && (room < entry || count - 1 > (room - entry) / stride)) throw BrokenModel("a list is too long");
    return {bytes.data() + offset, count, stride, *kind, shape->components, json_list.get("normalized", false)};
}

// Treats an Entry as SIZE Numbers in a row. Components that the file lacks become 1, surplus ones
// are dropped. list() comes first, so that a count beyond the file is refused before memory is
// taken for it.
template <class Number, class Entry> void GltfFile::read_entries(int accessor, std::vector<Entry>& entries) const {
    const List from = list(accessor);
    constexpr int SIZE = sizeof(Entry) / sizeof(Number);
    entries.assign(from.count, Entry());
    for (size_t i = 0; i < from.count; ++i) {
        Number* const numbers = reinterpret_cast<Number*>(&entries[i]);
        for (int component = 0; component < SIZE; ++component)
            numbers[component] = component < from.components ? fitted<Number>(from.number(i, component)) : 1;
    }
}

void GltfFile::read(int accessor, std::vector<float>& values) const { read_entries<float>(accessor, values); }
void GltfFile::read(int accessor, std::vector<Vec2>& values) const { read_entries<float>(accessor, values); }
void GltfFile::read(int accessor, std::vector<Vec3>& values) const { read_entries<float>(accessor, values); }
void GltfFile::read(int accessor, std::vector<Vec4>& values) const { read_entries<float>(accessor, values); }
void GltfFile::read(int accessor, std::vector<Mat4>& values) const { read_entries<float>(accessor, values); }
void GltfFile::read(int accessor, std::vector<u32>& values) const { read_entries<u32>(accessor, values); }
void GltfFile::read(int accessor, std::vector<std::array<u16, 4>>& values) const {
    read_entries<u16>(accessor, values);
}
