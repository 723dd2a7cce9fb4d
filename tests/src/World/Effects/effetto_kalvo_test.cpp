/*
 * Writes small effect files in JSON, plays them frame by frame and checks what they leave behind:
 * how many particles live, when the effect frees itself and which pixels light up. The base
 * fixture turns a snippet of JSON into a running effect; one fixture adds a camera for counting
 * and timing, another draws into a small view and reads its colours back. A Ref to an effect turns
 * false once the effect has gone, which is how the tests see its end. Particles are counted in one
 * static number shared by all effects, so a test must start with none left over.
 */
#include "src/World/Effects/effetto_kalvo.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/data/image_files.h"
#include "engine/net/packet_writer.h"
#include "engine/scene/environment.h"
#include "engine/scene/view3d.h"
#include "src/Services/metre.h"
#include "tests/kit/content_test.h"
#include "tests/kit/test_window.h"

namespace {

constexpr double FRAME = 1.0 / 60;
const std::string FOLDER = "Assets/EffettiKalvo/";

// Each effect gets a file named by a number, and the index made here knows the paths for 0 to 9. A
// test that puts no index of its own can therefore call play() ten times at most.
class EffectTest : public ContentTest {
protected:
    EffectTest() {
        EXPECT_EQ(alive(), 0);  // nothing is left of the test before
        Image white(2, 2);
        for (int i = 0; i < 4; ++i) white.set_color(i % 2, i / 2, {});
        put(FOLDER + "white.png", as_text(encode_png(white)));
        Json index = Json::object();
        for (int i = 0; i < 10; ++i) index.set(fill_text("d:/fx/%d.mse", i), i);
        put(FOLDER + "effetti.json", index.to_text());
        // A fixed number in place of chance makes counts and positions the same in each run, so
        // the tests can ask for exact values.
        platform.random = [] { return 0.5; };
    }

    // An effect with these groups of white particles, and these meshes.
    Ref<EffettoKalvo> play(const std::string& groups, const std::string& meshes = "") {
        // The snippets go inside the two lists without brackets of their own, and several may be
        // joined with commas. WHITE is replaced after joining, so it works in each group.
        const std::string all = R"({"particelle": [)" + groups + R"(], "meshe": [)" + meshes + "]}";
        put(fill_text("%s%d.json", FOLDER, _made),
            boost::replace_all_copy(all, "WHITE", R"("texture": ["white.png"])"));
        // The number goes up here and not above, so that the file just put and the path asked for
        // carry the same one.
        auto made = EffettoKalvo::crea(fill_text("d:/fx/%d.mse", _made++));
        // The files count in centimetres and the scene in metres: a place of 150 in a file is 1.5
        // m away here.
        made->scale = Vec3(CENTIMETRE);
        return world().add(std::move(made));
    }
    void frames(int count) {
        for (; count > 0; --count) frame(FRAME);
    }
    static int alive() { return EffectParticles::particelle_vive; }
    // Where play() adds its effects. The base constructor doesn't ask for it, as an override in a
    // derived class wouldn't be in force yet.
    virtual Node& world() { return root; }

private:
    int _made = 0;
};

TEST_F(EffectTest, PathsAreFoundHoweverTheyAreWritten) {
    // Replaces the numbered index of the fixture, since this test is about names.
    put(FOLDER + "effetti.json", R"({"d:/fx/stun.mse": "stun", "d:/fx/bare.mse": "bare", "d:/fx/torn.mse": "torn"})");
    put(FOLDER + "stun.json", R"({"particelle": [{}]})");
    put(FOLDER + "bare.json", R"({"particelle": []})");
    // The list is left open on purpose, so the text can't be parsed.
    put(FOLDER + "torn.json", R"({"particelle": [)");
    // Case, the direction of slashes and a missing drive make no difference to the id.
    for (const char* path : {"d:/fx/stun.mse", "D:\\FX\\Stun.MSE", "fx/stun.mse"})
        EXPECT_EQ(EffettoKalvo::id_di(path), "stun") << path;
    // A leading space isn't trimmed, and an unknown path gives an empty id.
    EXPECT_EQ(EffettoKalvo::id_di(" d:/fx/stun.mse"), "");

    const auto made = EffettoKalvo::crea("FX/Stun.mse");
    EXPECT_EQ(made->name, "Effetto_stun");
    EXPECT_EQ(made->percorso, "FX/Stun.mse");
    // Three ways to get no effect: a file without any particles or meshes, a file that can't be
    // read, and a path that isn't in the index.
    for (const char* path : {"fx/bare.mse", "fx/torn.mse", "fx/lost.mse"}) EXPECT_FALSE(EffettoKalvo::crea(path));
}

// ---- Time ----

class PlayedEffectTest : public EffectTest {
protected:
    // Effects rest while nobody sees them, so without a camera that looks at the origin the counts
    // below would mean nothing.
    Camera& eye = root.add(camera{.position = {0, 0, 10}});
};

TEST_F(PlayedEffectTest, ALongFrameHasFlamesOfEveryAge) {
    // Thirty are due within this one frame. If all were born at its end, 30 would live; spread
    // over the second, those younger than 0.85 s remain, and 0.85 * 30 = 25.5 leaves room for 26.
    play(R"({WHITE, "max": 30, "ciclo": 1, "ciclo_loop": 1, "e_rate": [[0, 30]], "e_life": [[0, 0.85]]})");
    frame(1);
    EXPECT_EQ(alive(), 26);  // the first ones have burnt out already
}

TEST_F(PlayedEffectTest, ItEmitsForItsCyclesAndEndsWithTheLastParticle) {
    // It waits 0.1 s, emits for two cycles of 0.5 s until 1.1 s, and its last particle dies by 1.8
    // s. After 5 frames (0.083 s) nothing has begun; after 26 (0.433 s) it has emitted for 0.333
    // s, which is 10 particles at 30 a second. After 96 frames (1.6 s) the last ones still burn,
    // and after 111 (1.85 s) all is over.
    const auto flash = play(R"({WHITE, "inizio": 0.1, "max": 50, "ciclo": 0.5, "ciclo_loop": 1, "loop_count": 2,
        "e_rate": [[0, 30]], "e_life": [[0, 0.7]]})");
    frames(5);
    EXPECT_EQ(alive(), 0);
    frames(21);
    EXPECT_EQ(alive(), 10);  // one in every second frame
    frames(70);
    EXPECT_TRUE(flash);
    frames(15);
    EXPECT_FALSE(flash);
}

TEST_F(PlayedEffectTest, SlowMachinesShowFlashesToo) {
    // From a frame that ends within the flash to one that is longer than its delay, its emission
    // and the 0.5 s of a particle's life together.
    for (const double length : {0.02, 0.049, 0.051, 0.2, 1.0}) {
        const auto flash = play(R"({WHITE, "inizio": 0.01, "max": 9, "e_rate": [[0, 200], [0.06, 0]],
            "e_life": [[0, 0.5]]})");
        frame(length);
        EXPECT_GT(alive(), 0) << length;
        // The group may hold 9, so a count of at most 8 shows that the falling rate ended the
        // emission and not the limit.
        EXPECT_LE(alive(), 8) << length << ": only for as long as it emits";
        // The limit of 60 keeps the test from hanging if the effect stays. Even frames of 0.02 s
        // add up to 1.2 s, twice what the flash needs.
        for (int i = 0; i < 60 && flash; ++i) frame(length);
        EXPECT_FALSE(flash) << length;
    }
}

TEST_F(PlayedEffectTest, AllTogetherHaveAsManyParticlesAsAMachineCanBear) {
    // Such a rate is far beyond what an int can count, so the number due must be limited before it
    // is used as one.
    const std::string many = R"({WHITE, "max": 4000, "e_rate": [[0, 1e30]], "e_life": [[0, 100]]})";
    const auto first = play(many), second = play(many);
    frames(2);
    // The two groups may hold 4000 each, but 6000 is the limit for all effects together, so 2000
    // are left for the second.
    EXPECT_EQ(alive(), 6000);
    first->free();
    // Freeing gives the share back at once, without a frame in between. Otherwise the static count
    // would drift and starve later effects.
    EXPECT_EQ(alive(), 2000);
    second->free();
    EXPECT_EQ(alive(), 0);
}

TEST_F(PlayedEffectTest, WhatNobodySeesRests) {
    const auto fire = play(R"({WHITE, "max": 100, "ciclo_loop": 1, "e_rate": [[0, 60]], "e_life": [[0, 1]]})");
    frames(30);
    const int burning = alive();
    EXPECT_GT(burning, 25);
    // Three radians are about 172 degrees, so the camera looks away from the fire.
    eye.rotation = turn_y(3);
    frames(30);
    EXPECT_EQ(alive(), 0);
    eye.rotation = {};
    frames(1);
    // Half a second more of burning would have brought the count to about 60. It returns to the 30
    // or so from before, so the time out of sight didn't count.
    EXPECT_NEAR(alive(), burning, 1);  // goes on as if it had never stopped

    // The fire is in front of the camera again but 71 m away, which is too far to be shown.
    eye.position.z = 71;
    frames(1);
    EXPECT_EQ(alive(), 0);
    fire->free();
    const auto flash = play(R"({WHITE, "max": 9, "e_rate": [[0, 60]], "e_life": [[0, 1]]})");
    frames(5);
    // Its particles would live for a second, yet five frames are enough. An effect that doesn't
    // loop isn't kept waiting for someone to look.
    EXPECT_FALSE(flash);  // it is over all the same
}

TEST_F(PlayedEffectTest, AnEndlessOneBurnsOut) {
    const auto fire = play(R"({WHITE, "max": 9, "ciclo_loop": 1, "e_rate": [[0, 60]], "e_life": [[0, 0.5]]})");
    frames(5);
    // Stops the emission but leaves what is in the air. The youngest particle has 0.5 s or 30
    // frames to go, so the effect is still there after 20 and gone after 35.
    fire->finish();
    frames(20);
    EXPECT_TRUE(fire);
    frames(15);
    EXPECT_FALSE(fire);
}

// ---- Meshes ----

// A square of four metres around the effect in each of so many frames, which are seen to these parts.
Bytes squares(std::initializer_list<float> opacities, int textures = 1) {
    // Stands where a frame's vertex count would be. Frames after the first carry just their
    // opacity, this mark and a zero, and show the vertices that came before.
    constexpr u32 REUSED = 0xFFFFFFFF;
    // In centimetres, with the same texture point for all corners, so the whole square takes its
    // colour from the middle of the picture.
    const auto corner = [](float x, float z) { return packet_of(200 * x, 0.0f, 200 * z, 0.5f, 0.5f); };
    const Bytes a = corner(-1, -1), b = corner(1, -1), c = corner(1, 1), d = corner(-1, 1);
    Bytes file = packet_of(u32(1), u32(opacities.size()), u8(textures));
    // The 9 is the length of the name that follows; both must change together.
    for (int i = 0; i < textures; ++i) append(file, packet_of(u16(9), as_bytes("white.png")));
    bool first = true;
    for (const float opacity : opacities) {
        append(file, opacity);
        // The exchange yields true once, so the first frame alone holds the six vertices of the
        // two triangles a b c and a c d.
        append(file, std::exchange(first, false) ? packet_of(u32(6), a, b, c, a, c, d) : packet_of(REUSED, u32(0)));
    }
    return file;
}

TEST_F(PlayedEffectTest, MeshesPlayTheirFramesAndPasses) {
    put(FOLDER + "ten.mde", as_text(squares({1, 1, 1, 1, 1, 1, 1, 1, 1, 1})));
    struct Case {
        const char* entry;
        int frames;  // until it is over
    };
    // Ten frames of 0.036 s last 0.36 s, or 21.6 frames of the game, so the effect ends with the
    // 22nd. Two rounds take 0.72 s, or 43.2, and end with the 44th. Textures that run out end a
    // mesh long before its own frames do, and a missing file ends it at the first.
    for (const auto& [entry, length] : {
             Case{R"({"file": "ten.mde", "ritardo": 0.036})", 22},
             Case{R"({"file": "ten.mde", "ritardo": 0.036, "inizio": 0.51})", 52},
             Case{R"({"file": "ten.mde", "ritardo": 0.036, "loop": 1, "loop_count": 2})", 44},
             Case{R"({"file": "ten.mde", "elementi": [{"tex_loop": 0}]})", 2},
             Case{R"({"file": "ten.mde", "elementi": [{"tex_inizio": 3}]})", 1},
             Case{R"({"file": "lost.mde"})", 1},
         }) {
        const auto slash = play("", entry);
        // Looks on both sides of the end: one frame earlier it must still be there.
        frames(length - 1);
        EXPECT_TRUE(slash) << entry;
        frames(1);
        EXPECT_FALSE(slash) << entry;
    }
}

// ---- Looks ----

// Four metres of the world, around its middle.
class SeenEffectTest : public EffectTest {
protected:
    SeenEffectTest() { open_test_window(); }

    Node& world() override { return view; }
    float light_at(Vec2 place) {  // to the right and up from the middle, in metres
        const Image picture = view.capture();
        // 160 pixels show four metres, so a metre is 40 pixels, and y is turned round because rows
        // count downwards. A place of (1, 0.5) is the pixel (120, 60). Places must stay less than
        // 2 m from the middle.
        const Vec2 pixel = Vec2(80, 80) + place * Vec2(40, -40);
        return picture.color(int(pixel.x), int(pixel.y)).g;
    }

    // Must be declared before the camera and the surroundings, as members are made in this order
    // and both are added to it.
    View3D& view = root.add(view3d{.settings = {.size = {160, 160}, .samples = 1}});
    Camera& eye = view.add(camera{.position = {0, 0, 10}, .flat_height = 4});
    // With black behind and no sky, a light of 0 means that nothing was drawn there.
    Environment& around = view.add(environment{.background = {0, 0, 0}, .shows_sky = false});
};
// The inside of a group without its braces, so that tests can add keys. The high rate brings the
// single particle at once and ten seconds of life outlast the test. It reaches 20 cm to each side
// of its middle.
const std::string
    ONE = R"(WHITE, "max": 1, "e_rate": [[0, 200]], "e_life": [[0, 10]], "e_sx": [[0, 20]], "e_sy": [[0, 20]])";

TEST_F(SeenEffectTest, ParticlesFlyFallAndFollow) {
    play("{" + ONE + R"(, "posizione": [[0, -150, 0, 0]], "e_dz": [[0, 100]], "e_vel": [[0, 1]]})");
    play("{" + ONE + R"(, "posizione": [[0, 150, 0, 150]], "p_grav": [[0, 200]]})");
    const auto behind = play("{" + ONE + R"(, "attach": 0})"), with_it = play("{" + ONE + R"(, "attach": 1})");
    frames(2);
    EXPECT_GT(light_at({0, 0}), 0.9f);
    // Moved only after both particles are born. Had the effects moved before, the particles would
    // have started at the new places and attach would make no difference.
    behind->position.y = 1;
    with_it->position.y = -1;
    frames(60);
    EXPECT_GT(light_at({-1.5f, 1}), 0.9f);    // a metre a second
    EXPECT_GT(light_at({1.5f, 0.5f}), 0.9f);  // half of 2 m/s² for a second
    EXPECT_GT(light_at({0, 0}), 0.9f);
    EXPECT_GT(light_at({0, -1}), 0.9f);
    EXPECT_EQ(light_at({0, 1}), 0);
}

TEST_F(SeenEffectTest, ParticlesStretchAndFade) {
    // At 600 cm/s it covers 10 cm in the one frame after its birth. The half length of 20 cm grows
    // by 1 + ln 11 = 3.4 to 68 cm, so there is light 60 cm from its middle and none at 75; its
    // width stays as it was.
    play("{" + ONE + R"(, "stretch": 1, "e_dx": [[0, 600]], "e_vel": [[0, 1]], "p_a": [[0, 0.5]], "dst": 6})");
    frames(2);
    // It moved 10 cm, and is drawn 1 + ln 11 times as long.
    EXPECT_GT(light_at({0.1f + 0.6f, 0}), 0.4f);
    EXPECT_EQ(light_at({0.1f + 0.75f, 0}), 0);
    EXPECT_EQ(light_at({0.1f, 0.25f}), 0);
    // The picture holds sRGB values, in which half of the linear light is 0.735 and a quarter
    // 0.54.
    EXPECT_NEAR(light_at({0.1f, 0}), 0.735f, 0.02f);  // half the light
}

TEST_F(SeenEffectTest, MeshesFadeFrameByFrame) {
    // The opacity of each frame is multiplied by the alpha of the element: 0.5 * 0.5 = 0.25 in the
    // first, 2 * 0.5 = 1 in the second.
    put(FOLDER + "square.mde", as_text(squares({0.5f, 2})));
    const auto square = play(
        "",
        R"({"file": "square.mde", "ritardo": 0.1, "elementi": [{"dst": 6, "alpha": [[0, 0.5]], "colore": [1, 0, 1, 1]}]})"
    );
    frames(1);
    const Color dim = view.capture().color(80, 80);
    EXPECT_NEAR(dim.r, 0.54f, 0.02f);  // a quarter of the light
    EXPECT_EQ(dim.g, 0);
    // Seven frames are 0.117 s, past the 0.1 s that the first mesh frame lasts.
    frames(6);
    EXPECT_EQ(view.capture().color(80, 80).r, 1);
}

TEST_F(SeenEffectTest, NothingIsSeenOfAMissingPicture) {
    play(
        R"({"texture": ["lost.png"], "max": 1, "e_rate": [[0, 200]], "e_life": [[0, 10]], "e_sx": [[0, 90]], "e_sy": [[0, 90]]})"
    );
    frames(2);
    // The particle does exist, so the darkness comes from the missing picture and not from an
    // empty effect.
    EXPECT_EQ(alive(), 1);
    EXPECT_EQ(light_at({0, 0}), 0);
}

}  // namespace
