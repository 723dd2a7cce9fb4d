#include "src/World/Effects/effetto_kalvo.h"

#include <glm/geometric.hpp>

#include "engine/data/image_files.h"
#include "engine/scene/camera.h"
#include "tests/kit/content_test.h"

namespace {

constexpr double FRAME = 1.0 / 60;

class EffectTest : public ContentTest {
protected:
    EffectTest() {
        put("Assets/EffettiKalvo/glow.png", as_text(encode_png(Image(2, 2))));
        root.add(camera{.position = {0, 0, 10}});
    }
    ~EffectTest() override { EXPECT_EQ(EffectParticles::particelle_vive, 0); }

    // An effect of that one group, or of several.
    EffettoKalvo* play(const std::string& groups, Vec3 place = {}) {
        put("Assets/EffettiKalvo/effetti.json", R"({"d:/fx/try.mse": "try"})");
        put("Assets/EffettiKalvo/try.json", R"({"particelle": [)" + groups + "]}");
        auto made = EffettoKalvo::crea("FX\\Try.mse");
        made->position = place;
        made->scale = Vec3(EffettoKalvo::SCALE);
        return &root.add(std::move(made));
    }
    void frames(int count) {
        for (; count > 0; --count) frame(FRAME);
    }
    static int alive() { return EffectParticles::particelle_vive; }
};

TEST_F(EffectTest, PathsAreFoundHoweverTheyAreWritten) {
    put("Assets/EffettiKalvo/effetti.json", R"({"d:/fx/stun.mse": "stun", "d:/fx/bare.mse": "bare"})");
    put("Assets/EffettiKalvo/stun.json", R"({"particelle": [{"texture": ["glow.png"]}]})");
    put("Assets/EffettiKalvo/bare.json", R"({"particelle": []})");
    for (const char* path : {"d:/fx/stun.mse", "D:\\FX\\Stun.MSE", "fx/stun.mse"})
        EXPECT_EQ(EffettoKalvo::id_di(path), "stun") << path;
    EXPECT_EQ(EffettoKalvo::id_di(" d:/fx/stun.mse"), "");

    const auto made = EffettoKalvo::crea("FX/Stun.mse");
    EXPECT_EQ(made->name, "Effetto_stun");
    EXPECT_EQ(made->percorso, "FX/Stun.mse");
    EXPECT_FALSE(EffettoKalvo::crea("d:/fx/bare.mse"));
    EXPECT_FALSE(EffettoKalvo::crea("d:/fx/lost.mse"));
}

TEST_F(EffectTest, ItEmitsForItsCyclesAndEndsWithTheLastParticle) {
    const Ref<EffettoKalvo> flash = play(R"({"texture": ["glow.png"], "max": 50, "ciclo": 0.5, "ciclo_loop": 1,
        "loop_count": 2, "e_rate": [[0, 30]], "e_life": [[0, 0.7]]})");
    frames(20);
    EXPECT_EQ(alive(), 10);  // one in every second frame
    frames(70);
    EXPECT_TRUE(flash);
    frames(15);
    EXPECT_FALSE(flash);
}

}  // namespace
