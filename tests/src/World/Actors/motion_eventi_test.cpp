// What the content lists for a clip happens at its moments.
#include "src/World/Actors/motion_eventi.h"

#include <glm/geometric.hpp>

#include "engine/data/image_files.h"
#include "engine/net/packet_writer.h"
#include "src/Services/audio_manager.h"
#include "src/World/Effects/effetto_kalvo.h"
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
    // run lists step at 0 and again at 0.2 to show that a sound repeated so soon is left out. The
    // entry with an unknown type has to be passed over.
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
    // Each call goes on where the last one stopped and forgets what was heard before. The three
    // calls on run therefore cover 0 to 0.15, 0.15 to 0.35 and 0.35 to 0.60 seconds.
    const auto hear_for = [&](double seconds) {
        heard.clear();
        play(seconds, [] { hear(FRAME); });
        return heard;
    };
    actor.clip_player()->play("run");
    EXPECT_EQ(hear_for(0.15), "step ");
    EXPECT_EQ(hear_for(0.2), "pant ") << "the same step again, too soon for one of many";
    // The clip lasts 0.5 and loops, so 0.60 is 0.1 into its second round. The step at 0 sounds
    // again there, 0.5 after the last one that was heard.
    EXPECT_EQ(hear_for(0.25), "step ");
    actor.clip_player()->play("bite");
    EXPECT_EQ(hear_for(0.4), "growl ");
}

TEST_F(MotionEventiTest, OnesOwnBlowsAndWhatIsNearShakeTheCamera) {
    const std::string roars = R"({"roar": [{"t": 0, "tipo": "scossa", "raggio": 500, "forza": 100, "durata": 9}]})";
    put(MONSTERS, R"({"wolf": )" + roars + "}");
    put(PLAYERS, R"({"0": )" + roars + "}");
    // The shake lasts 9 seconds, far longer than the 0.1 played here. It is stopped before
    // returning, or the next actor would be credited with the shake of the one before.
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
    // From here on leap takes the events listed for vanish, though the actor has no clip of that
    // name. Its own list is empty, which is why the first leap hid nothing.
    MotionEventi::di(actor).imposta_alias("leap", "vanish");
    actor.clip_player()->play("leap");
    play(0.5);
    EXPECT_FALSE(seen());
    actor.clip_player()->play("wait");
    play(0.1);
    EXPECT_TRUE(seen());
}

TEST_F(MotionEventiTest, EffectsFollowHimOrStayWhereTheyBegan) {
    put("Assets/EffettiKalvo/glow.png", as_text(encode_png(Image(2, 2))));
    put("Assets/EffettiKalvo/effetti.json", R"({"d:/glow.mse": "glow"})");
    put("Assets/EffettiKalvo/glow.json", R"({"particelle": [{"texture": ["glow.png"], "ciclo_loop": 1}]})");
    Entity &actor = wolf(), &victim = put(6, {18, 10}, {.type = EntityType::MONSTER, .vnum = 101});
    play(0.1);
    // Each event is the rest of a JSON object after "tipo", and the same text names its clip, so a
    // clip holds one event. Places use the axes and units of the files: [0, 0, 100] there comes
    // out as one UP here.
    struct Case {
        const char* event;
        const Node* below;  // null: it isn't there
        Vec3 place = {};
    };
    const Node* model = actor.modello_3d;
    const Vec3 here = actor.position, there = victim.position;
    // Without a bone the effect hangs on the model unless indip is set; with one it stays in the
    // world unless segue is set. A missing bone such as Tail drops the effect, but with segue it
    // falls back to the model's own place. Effects on the target stay in the world unless segue is
    // set.
    const Case CASES[] = {
        {R"("effetto", "pos": [0, 0, 100])", model, here + UP},
        {R"("effetto", "indip": 1, "pos": [0, 0, 100])", world, here + UP},
        {R"("effetto", "osso": "Bip01 Head", "segue": 1)", model, here},
        {R"("effetto", "osso": "Bip01 Head")", world, here},
        {R"("effetto", "osso": "Tail")", nullptr},
        {R"("effetto", "osso": "Tail", "segue": 1)", model, here},
        {R"("effetto_bersaglio", "pos": [0, 0, 100])", world, there + UP},
        {R"("effetto_bersaglio", "segue": 1)", victim.modello_3d, there},
        {R"("effetto_bersaglio", "pesca": 1)", nullptr},
    };
    Json events = Json::object();
    std::map<std::string, double> clips;
    for (const Case& one : CASES) {
        const std::string event = fill_text(R"([{"t": 0, "mse": "d:/glow.mse", "tipo": %s}])", one.event);
        events.set(one.event, parse_json(event).value);
        clips[one.event] = 1;
    }
    put(MONSTERS, Json({{"wolf", events}}).to_text());
    give_clips(actor, clips);
    actor.bersaglio_volo = Ref<Node3D>(victim);
    for (const auto& [event, below, place] : CASES) {
        actor.clip_player()->play(event);
        play(0.05);
        const Ref<EffettoKalvo> shown = world->descendant<EffettoKalvo>();
        ASSERT_EQ(shown != nullptr, below != nullptr) << event;
        if (!shown) continue;
        EXPECT_NEAR(glm::distance(shown->world_position(), place), 0, 0.02f) << event;
        const bool follows = below != world;
        EXPECT_EQ(follows, shown->parent() != world) << event;
        // The effect may hang deeper than directly under the model, so the owning actors are
        // compared and not the parents.
        EXPECT_TRUE(!follows || shown->ancestor<Actor>() == below->ancestor<Actor>()) << event;
        // The effect loops, so without this the next round could find it in place of its own.
        shown->end();
    }
}

// Whatever the frames are like, and however fast he strikes.
TEST_F(MotionEventiTest, EffectsAreAsFarAsTheMotion) {
    constexpr double LENGTH = 0.3, BEGINS = 0.1;
    const Bytes corner = packet_of(0.0f, 0.0f, 0.0f, 0.0f, 0.0f);
    put("Assets/EffettiKalvo/arc.mde", as_text(packet_of(u32(1), u32(1), u8(0), 1.0f, u32(3), corner, corner, corner)));
    put("Assets/EffettiKalvo/arc.json", fill_text(R"({"meshe": [{"file": "arc.mde", "ritardo": %.1f}]})", LENGTH));
    put("Assets/EffettiKalvo/effetti.json", R"({"d:/arc.mse": "arc"})");
    put(MONSTERS, fill_text(R"({"wolf": {"slash": [{"t": %.1f, "tipo": "effetto", "mse": "d:/arc.mse"}]}})", BEGINS));
    Entity& actor = wolf();
    give_clips(actor, {{"slash", 9}, {"wait", 9}});
    for (const double speed : {1.0, 2.0})
        for (const double each : {0.01, 0.08, 0.19}) {
            actor.clip_player()->play("wait");
            frame(0.01);
            actor.clip_player()->play("slash", {.speed = speed});
            double seen_until = 0;
            while (actor.clip_player()->position() < 1) {
                frame(each);
                if (world->descendant<EffettoKalvo>()) seen_until = actor.clip_player()->position();
            }
            // Both limits are in clip position, so at speed 2 the effect has to be gone after 0.15
            // real seconds, not 0.3.
            EXPECT_LE(seen_until, BEGINS + LENGTH + 0.001) << speed << " " << each;
            // One frame moves the clip by speed * each, so the last sighting may fall short of the
            // end by that much. At speed 2 with frames of 0.19 the limit is 0.4 - 0.38 - 0.001 =
            // 0.019, still above 0, so an effect that never showed would fail.
            EXPECT_GT(seen_until, BEGINS + LENGTH - speed * each - 0.001) << speed << " " << each;
        }
}

}  // namespace
