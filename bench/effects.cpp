// What effects cost: effects CONTENT MAP FIGHTERS AURAS
//
// So many fight in front of the player, everybody is hit twice a second, and so many more stand around them with an
// aura. Prints a line for the same scene without effects, with them, and while the player looks away; at last, what is
// left of them. PLAIN=1 draws as machines without a graphics card do, GALLIUM_NOOP=1 leaves only the client's own part.
//
//     build/play/effects build/play/content map_a2 50 0     # a fight
//     build/play/effects build/play/content map_a2 0 300    # a market day
#include <cstdio>

#include "bench/frame_costs.h"
#include "bench/stage.h"
#include "engine/render/draw_list.h"
#include "src/World/Effects/effect_manager.h"
#include "src/World/Effects/effetti_attore.h"

namespace {

constexpr const char* AURAS[] = {
    "d:/orvu work/pc/shaman/effect/3hosin_loop.mse",
    "d:/orvu work/pc/sura/effect/jumagap_loop.mse",
    "d:/orvu work/effect/hit/blow_flame/flame_loop.mse",
};

class Scene {
public:
    Scene(const Stage& on, int fighters, int auras) : _stage(on), _fighters(fighters) {
        for (int i = 0; i < fighters + auras; ++i) {
            const float angle = float(i) * 2.4f, away = 0.9f * std::sqrt(float(i));  // evenly spread
            const Vec2 place = {away * std::sin(angle), -10 + away * std::cos(angle)};
            _actors.push_back(_stage.put(1000 + i, EntityType::PLAYER, i % 8, place, "Somebody"));
        }
    }
    void set_auras(bool on) {
        for (size_t i = size_t(_fighters); i < _actors.size(); ++i)
            if (on) _auras.push_back(EffettiAttore::di(*_actors[i]).aggancia(AURAS[i % std::size(AURAS)]));
        if (on) return;
        for (EffettoKalvo* aura : std::exchange(_auras, {}))
            if (aura) aura->free();
    }
    void play(bool fighting) {
        constexpr int FRAMES_BETWEEN_HITS = 30;
        ++_frame;
        for (int i = 0; i < _fighters && fighting; ++i)
            if ((_frame + i * 7) % FRAMES_BETWEEN_HITS == 0)
                _effects.spawn_hit_effect(_actors[size_t(i)]->position, _stage.player().position);
        _stage.pass(Stage::FRAME);
    }

    void measure(const char* name, bool fighting) {
        const int measured = std::getenv("GALLIUM_NOOP") ? 300 : 30;
        for (int i = 0; i < 90; ++i) play(fighting);
        FrameCosts costs;
        for (int i = 0; i < measured; ++i) costs.begin(), play(fighting), _stage.draw_picture(), costs.end();
        Json report = {{"scene", name}};
        costs.add_to(report);
        report.set("particles", EffectParticles::particelle_vive);
        report.set("draw_calls", scene_figures.draw_calls);
        report.set("nodes", Node::count());
        std::puts(report.to_text().c_str());
    }

private:
    const Stage& _stage;
    const int _fighters;
    EffectManager& _effects = tree().root().add<EffectManager>();
    std::vector<Ref<Entity>> _actors;
    std::vector<Ref<EffettoKalvo>> _auras;
    int _frame = 0;
};

}  // namespace

int main(int count, char** arguments) {
    if (count < 5) return std::fprintf(stderr, "effects CONTENT MAP FIGHTERS AURAS\n"), 1;
    const Stage stage(arguments[1], arguments[2], {1280, 720});
    Scene scene(stage, std::atoi(arguments[3]), std::atoi(arguments[4]));
    stage.look_from(12, 0, 20);
    stage.pass(10);  // until everybody has his model
    scene.measure("without", false);
    scene.set_auras(true);
    scene.measure("with", true);
    stage.look_from(12, 180, 20);
    scene.measure("looking away", true);
    stage.look_from(12, 0, 20);
    scene.set_auras(false);
    scene.measure("afterwards", false);
}
