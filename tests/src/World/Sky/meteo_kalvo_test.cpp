// Rain and snow that the player has chosen.
#include "src/World/Sky/meteo_kalvo.h"

#include "engine/files/json.h"
#include "engine/scene/camera.h"
#include "src/Services/audio_manager.h"
#include "tests/kit/content_test.h"
#include "tests/kit/sound_kit.h"

namespace {

// Runs the chosen rain and snow frame by frame and checks the drops, the music and the thunder.
// The fixture replaces the clock, provides short sound files with an index, and starts the audio
// service on top of them. Tests call imposta() with a strength and a choice of snow, let frames
// pass, and then read the instances, the current track or the number of thunders.
class MeteoKalvoTest : public ContentTest {
protected:
    MeteoKalvoTest() {
        platform.unix_time = [this] { return clock; };
        // Only the second is filled in, so a clock of 70 reads as second 10.
        platform.local_time = [](double time) { return LocalTime{.second = int(time) % 60}; };
        Json index = Json::object();
        for (const std::string file : {"rain_light", "rain", "blizzard", "snow", "thunder1"}) {
            put("Assets/Audio/" + file, as_text(tone_file("wav", {})));
            index.set("data/sound/" + file + ".mp3", "Assets/Audio/" + file);
        }
        // Index and sounds are in place before the service exists, so it finds them whenever it
        // reads them.
        put("Assets/Audio/indice_audio.json", index.to_text());
        the_tree.add_services<AudioManager>();
        audio = service<AudioManager>();
        audio->suono_avviato.connect(&root, [this](const std::string&, const std::string& file, const std::string&) {
            thunders += file.find("thunder1") != file.npos;
        });
    }
    ~MeteoKalvoTest() override {
        // The handler above captures this, so the service is ended while the counter still exists.
        audio->free();
        frame();
        hear(0.1);  // what played fades out
    }
    void play(int frames) {
        for (int i = 0; i < frames; ++i) frame(1.0 / 60);
    }

    double clock = 1;
    int thunders = 0;
    Ref<AudioManager> audio;
    Camera& eye = root.add(camera{});
    MeteoKalvo& weather = root.add<MeteoKalvo>();
};

TEST_F(MeteoKalvoTest, DropsFallUntilTheLastHasLanded) {
    weather.imposta(3, false);
    play(1);
    EXPECT_EQ(weather.instances.size(), 25u);
    // Fifty long steps make five seconds of heavy rain, which must not exceed the limit.
    for (int i = 0; i < 50; ++i) frame(0.1);
    EXPECT_LE(weather.instances.size(), MeteoKalvo::MAX);
    play(60);
    const size_t heavy = weather.instances.size();
    weather.imposta(1, false);
    play(60);
    EXPECT_LT(weather.instances.size(), heavy / 2);
    EXPECT_GT(weather.instances.size(), 0u);
    weather.imposta(0, false);
    play(60);
    // Nothing new falls at level 0, and one second is enough for the drops still in the air.
    EXPECT_EQ(weather.instances.size(), 0u);
}

TEST_F(MeteoKalvoTest, SoundsLikeWhatFalls) {
    const auto track = [&](int level, bool snow) {
        weather.imposta(level, snow);
        play(90);  // what was heard before fades out
        return audio->musica_corrente();
    };
    EXPECT_EQ(track(1, false), "data/sound/rain_light.mp3");
    EXPECT_EQ(track(2, false), "data/sound/rain.mp3");
    EXPECT_EQ(track(3, true), "data/sound/blizzard.mp3");
    EXPECT_EQ(track(1, true), "data/sound/snow.mp3");
    EXPECT_EQ(track(0, false), "");
}

TEST_F(MeteoKalvoTest, ThunderComesWithTheClock) {
    const auto heard_at = [this](double second) {
        clock = second;
        thunders = 0;
        // The clock stands still during these three frames, so one second is seen several times
        // and its thunder must not start again each time.
        play(3);
        return thunders;
    };
    weather.imposta(1, false);
    EXPECT_EQ(heard_at(10), 0);
    weather.imposta(3, false);
    EXPECT_EQ(heard_at(29), 0);
    EXPECT_EQ(heard_at(30), 5);
    // The same second as before: its five sounds have been spent.
    EXPECT_EQ(heard_at(30), 0);
    EXPECT_EQ(heard_at(50), 5);
    weather.imposta(3, true);
    EXPECT_EQ(heard_at(70), 0);
}

}  // namespace
