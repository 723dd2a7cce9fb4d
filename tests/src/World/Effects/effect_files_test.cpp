/*
 * Checks the readers of effect files: curves of values over time, tracks of places, and meshes
 * that change from frame to frame. The mesh tests build their files field by field with packet_of,
 * plain or packed with zlib, and hand them to read_mesh_frames. Damaged input must give an empty
 * or shortened result, however large the counts it tells.
 */
#include <gtest/gtest.h>
#include <zlib.h>

#include "engine/net/packet_writer.h"
#include "src/World/Effects/effect_description.h"
#include "src/World/Effects/mesh_frames.h"

namespace {

Json json(const std::string& text) { return parse_json(text).value; }

TEST(EffectFiles, ValuesFollowTheirKeys) {
    // Two keys share the time 1: at exactly 1 the first gives 10, later the last gives 20. Before
    // the first key its value holds.
    const EffectCurve rising = EffectCurve::read(json("[[0, 0], [1, 10], [1, 20]]"), 1);
    for (const auto& [time, value] : {std::pair(-1.0f, 0.0f), {0.25f, 2.5f}, {1, 10}, {5, 20}})
        EXPECT_FLOAT_EQ(rising.at(time), value) << time;
    for (const char* nothing : {"[]", "null", "7", "[[1]]"})
        EXPECT_EQ(EffectCurve::read(json(nothing), 1).at(3), 1) << nothing;
}

TEST(EffectFiles, PlacesFollowTheirWay) {
    // The 1 after the first place bends the way towards (0, 0, 100). Halfway that is 0.25 * start
    // + 0.5 * bend + 0.25 * end, so x is 0.25 * 100 = 25 and z is 0.5 * 100 = 50.
    EXPECT_EQ(EffectTrack::read(json("[[0, 0, 0, 0, 1, 0, 0, 100], [1, 100, 0, 0]]")).at(0.5f), Vec3(25, 0, 50));
    EXPECT_EQ(EffectTrack::read(json("[[0, 0, 0, 0], [1, 100, 0, 0]]")).at(0.5f), Vec3(50, 0, 0));
    EXPECT_EQ(EffectTrack::read(json("[]")).at(0.5f), Vec3(0));
}

// ---- Meshes ----

constexpr u32 REUSED = 0xFFFFFFFF;

Bytes triangle() {
    const auto corner = [](float x) { return packet_of(x, 2.0f, 3.0f, 0.5f, 0.25f); };
    return packet_of(u32(3), corner(1), corner(4), corner(7));
}

// One geometry of four frames: a triangle, the same again, two vertices, and one that names no earlier frame.
Bytes body() {
    return packet_of(
        u32(1),
        u32(4),
        u8(1),
        u16(3),
        as_bytes("a.b"),
        packet_of(1.0f, triangle()),
        packet_of(0.5f, REUSED, u32(0)),
        packet_of(1.0f, u32(2), zeros<40>),
        packet_of(1.0f, REUSED, u32(3))
    );
}

Bytes packed(const Bytes& plain, u32 told_size) {
    Bytes small(compressBound(plain.size()));
    uLongf size = small.size();
    compress(small.data(), &size, plain.data(), plain.size());
    small.resize(size);
    return packet_of(as_bytes("QWMZ"), told_size, small);
}

TEST(EffectFiles, MeshesAreReadPlainAndPacked) {
    for (const Bytes& file : {body(), packed(body(), u32(body().size()))}) {
        const std::vector<MeshFrames> read = read_mesh_frames(file);
        ASSERT_EQ(read.size(), 1);
        EXPECT_EQ(read[0].textures, std::vector<std::string>{"a.b"});
        ASSERT_EQ(read[0].frames.size(), 4);
        const auto& [triangle, again, too_few, nowhere] = std::tie(
            read[0].frames[0],
            read[0].frames[1],
            read[0].frames[2],
            read[0].frames[3]
        );
        // The file has z up, so its (1, 2, 3) is read as (x, z, -y).
        EXPECT_EQ(triangle.mesh->surfaces[0].positions[0], Vec3(1, 3, -2));
        EXPECT_EQ(again.mesh, triangle.mesh);
        EXPECT_EQ(again.opacity, 0.5f);
        EXPECT_FALSE(too_few.mesh);
        EXPECT_FALSE(nowhere.mesh);
    }
}

TEST(EffectFiles, DamagedMeshesGiveWhatIsLeft) {
    const Bytes whole = body();
    EXPECT_TRUE(read_mesh_frames({}).empty());
    EXPECT_TRUE(read_mesh_frames(packed(whole, 10)).empty());        // it gives more than it has told
    EXPECT_TRUE(read_mesh_frames(packed(whole, 1u << 31)).empty());  // nobody has that much memory for an effect
    // The last 60 bytes are the last two frames, 48 and 12 long, so the first two are left whole.
    const std::vector<MeshFrames> cut = read_mesh_frames(BytesView(whole).first(whole.size() - 60));
    ASSERT_EQ(cut.size(), 1);
    EXPECT_EQ(cut[0].frames.size(), 2);
    EXPECT_EQ(read_mesh_frames(packet_of(REUSED, REUSED, u8(0), 1.0f, REUSED - 1)).size(), 1);
    EXPECT_TRUE(read_mesh_frames(packet_of(REUSED, u32(0), u8(0), u8(0), u8(0))).empty());  // a byte for each geometry
    // A geometry takes 9 bytes here: 1 for its texture count, 4 for the opacity and 4 for the
    // vertex count. The bytes for all 5000 are there, so the size of the file alone doesn't keep
    // the result down to 1000.
    Bytes many = packet_of(REUSED, u32(1));
    many.resize(many.size() + 9 * 5000);  // each with a frame that shows nothing
    EXPECT_LE(read_mesh_frames(many).size(), 1000);
}

}  // namespace
