// What the content lists for a clip happens at its moments.
#include "src/World/Actors/motion_eventi.h"

#include "src/Services/audio_manager.h"
#include "tests/kit/sound_kit.h"
#include "tests/kit/world_test.h"

namespace {

class MotionEventiTest : public WorldTest {
protected:
    static constexpr const char* PLAYERS = "Assets/Models/PC/eventi_motion.json";
    static constexpr const char* MONSTERS = "Assets/Models/Monsters/eventi_motion_mob.json";

    Entity& wolf(Vec2 place = {14, 10}) { return put(5, place, {.type = EntityType::MONSTER, .vnum = 101}); }
    const Vec2& shaken() { return world->descendant<Camera>()->offset; }
};

TEST_F(MotionEventiTest, SoundsComeOnceAClipAndAgainWhenItBeginsAnew) {
    put(MONSTERS, R"({"wolf": {
        "run": [{"t": 0, "tipo": "suono", "file": "step"}, {"t": 0.2, "tipo": "suono", "file": "pant"}, {"t": 0.2, "tipo": "unknown"},
                {"t": 0.2, "tipo": "suono", "file": "step"}],
        "bite": [{"t": 0.1, "tipo": "suono", "file": "growl"}]}})");
    Json index = Json::object();
    for (const char* sound : {"step", "pant", "growl"}) {
        put(fill_text("Assets/Audio/%s.wav", sound), as_text(tone_file("wav", {.seconds = 0.01})));
        index.set(sound, fill_text("Assets/Audio/%s.wav", sound));
    }
    put("Assets/Audio/indice_audio.json", index.to_text());
    AudioManager& audio = root.add<AudioManager>();
    std::string heard;
    audio.suono_avviato.connect(&root, [&](const std::string&, const std::string& file, const std::string&) {
        heard += file + " ";
    });

    Entity& actor = wolf();
    give_clips(actor, {{"run", 0.5}, {"bite", 0.5}});
    actor.clip_player()->clips->find("run")->loops = true;
    const auto hear_for = [&](double seconds) {
        heard.clear();
        play(seconds, [] { hear(FRAME); });
        return heard;
    };
    actor.clip_player()->play("run");
    EXPECT_EQ(hear_for(0.15), "step ");
    EXPECT_EQ(hear_for(0.2), "pant ") << "the same step again, too soon for one of many";
    EXPECT_EQ(hear_for(0.25), "step ");
    actor.clip_player()->play("bite");
    EXPECT_EQ(hear_for(0.4), "growl ");
}

TEST_F(MotionEventiTest, OnesOwnBlowsAndWhatIsNearShakeTheCamera) {
    const std::string roars = R"({"roar": [{"t": 0, "tipo": "scossa", "raggio": 500, "forza": 100, "durata": 9}]})";
    put(MONSTERS, R"({"wolf": )" + roars + "}");
    put(PLAYERS, R"({"0": )" + roars + "}");
    const auto shakes = [this](Actor& actor) {
        give_clips(actor, {{"roar", 5}});
        actor.clip_player()->play("roar");
        play(0.1);
        const bool shook = shaken() != Vec2(0);
        world->descendant<Camera3DController>()->shake(0, 0);
        return shook;
    };
    play(0.1);
    EXPECT_FALSE(shakes(wolf({16.5f, 10})));
    world->remove_entity(5);
    play(0.1);
    EXPECT_TRUE(shakes(wolf({13, 10})));
    EXPECT_TRUE(shakes(*player));
}

TEST_F(MotionEventiTest, ASkillsClipMayServeSeveralAndHiddenOnesComeBack) {
    put(MONSTERS, R"({"wolf": {"leap": [], "vanish": [{"t": 0.1, "tipo": "nascondi"}]}})");
    Entity& actor = wolf();
    give_clips(actor, {{"leap", 1}, {"wait", 1}});
    const auto seen = [&] { return actor.modello_3d->descendant<MeshNode>()->visible; };
    actor.clip_player()->play("leap");
    play(0.5);
    EXPECT_TRUE(seen());
    actor.clip_player()->play("wait");
    play(0.1);
    MotionEventi::di(actor).imposta_alias("leap", "vanish");
    actor.clip_player()->play("leap");
    play(0.5);
    EXPECT_FALSE(seen());
    actor.clip_player()->play("wait");
    play(0.1);
    EXPECT_TRUE(seen());
}

}  // namespace
