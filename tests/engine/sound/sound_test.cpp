// What comes out of the speakers.
#include <cmath>

#include "engine/platform/platform.h"
#include "engine/sound/sound_player.h"
#include "engine/sound/speakers.h"
#include "tests/kit/game_test.h"
#include "tests/kit/sound_kit.h"

namespace {

// The speakers' state outlives a single test. So the listener is put back at the origin before
// each one, and the fading rest is heard out afterwards, lest it leak into the next test's
// measurements.
class SoundTest : public GameTest {
protected:
    SoundTest() { place_listener({0, 0, 0}, {}); }
    ~SoundTest() override { hear(0.1); }  // what the test's players left behind fades out

    static SoundRef sound(const std::string& kind, const Tone& tone) { return read_sound(kind, tone_file(kind, tone)); }
};

constexpr double SMOOTH = 0.0015;  // the bends of a pure tone of 440 Hz that swings by 0.25, and a little more

TEST_F(SoundTest, EveryKindOfFileIsHeardAsRecordedAndEnds) {
    for (const char* kind : {"wav", "wav8", "ogg", "mp3"}) {
        // The first tone differs between left and right, which shows swapped or mixed channels.
        // The second has one channel, which must come out on both sides, and a rate of its own.
        for (const Tone& tone : {Tone{.right = 0.1}, Tone{.rate = 22050, .channels = 1}}) {
            SCOPED_TRACE(std::string(kind) + ", channels: " + std::to_string(tone.channels));
            SoundPlayer player;
            player.play(sound(kind, tone));
            const Heard heard = hear(0.9);
            EXPECT_NEAR(swing(heard.left, 440), 0.25, 0.005);
            EXPECT_NEAR(swing(heard.right, 440), tone.channels == 1 ? 0.25 : 0.1, 0.005);
            EXPECT_LT(peak(heard.left), 0.28);
            // The tone is still there after 0.9 seconds and must be over by 1.05, so neither its
            // speed nor its length may be off by much.
            EXPECT_TRUE(player.playing());
            hear(0.15);
            EXPECT_FALSE(player.playing());
        }
    }
}

TEST_F(SoundTest, WhatCannotBePlayedIsSilentAndLogged) {
    Bytes cut = tone_file("wav", {});
    // Ends the file within its header, before any samples.
    cut.resize(30);
    Bytes six_channels = tone_file("wav", {});
    // Byte 22 of a WAV header is the low byte of the channel count.
    six_channels[22] = 6;
    Bytes unknown_coding = tone_file("wav", {});
    // Byte 20 is the low byte of the code that tells how the samples are written.
    unknown_coding[20] = 0x55;
    for (const Bytes& file :
         {Bytes(), Bytes(1000, 7), tone_file("wav", {.seconds = 0}), cut, six_channels, unknown_coding}) {
        log.clear();
        EXPECT_EQ(read_sound("thunder.wav", file), nullptr);
        EXPECT_TRUE(logged("ERROR: can't play thunder.wav: "));
    }

    SoundPlayer player;
    // Null is what read_sound gives for a file it can't use, so a player has to accept it and stay
    // silent.
    player.play(nullptr);
    EXPECT_FALSE(player.playing());
}

TEST_F(SoundTest, LoopsHaveNoSeam) {
    // MP3 itself bends the first and last waves a little; a gap is five times as sharp.
    const double coded_edge = 0.006;
    for (const auto& [kind, smooth] : {std::pair("wav", SMOOTH), {"ogg", SMOOTH}, {"mp3", coded_edge}}) {
        for (const double length : {0.5, 10.5}) {  // kept in memory, and decoded again each time
            SCOPED_TRACE(std::string(kind) + ", seconds: " + std::to_string(length));
            SoundPlayer player;
            player.play(sound(kind, {.seconds = length}), {.looping = true});
            // Stops a quarter of a second before the end, so the next half second has the seam in
            // its middle. Both lengths hold whole waves of 440 Hz (220 and 4620), so the tone
            // itself joins without a jump.
            hear(length - 0.25);
            const Heard seam = hear(0.5);
            EXPECT_NEAR(swing(seam.left, 440), 0.25, 0.01);
            EXPECT_LT(roughness(seam.left), smooth);
            EXPECT_TRUE(player.playing());
        }
    }
}

TEST_F(SoundTest, VolumesSlideAndStopsFade) {
    SoundPlayer player;
    player.play(sound("wav", {}), {.volume = 0.5});
    // Half the volume of a tone that swings by 0.25.
    EXPECT_NEAR(swing(hear(0.1).left, 440), 0.125, 0.002);
    player.set_volume(1);
    // The change falls into this stretch and must slide, since a sudden step would be a sharp
    // bend. The next stretch is measured once the volume has settled.
    EXPECT_LT(roughness(hear(0.1).left), SMOOTH);
    EXPECT_NEAR(swing(hear(0.1).left, 440), 0.25, 0.002);
    player.stop();
    // The player counts as stopped at once, though its sound is still fading out for a moment.
    EXPECT_FALSE(player.playing());
    EXPECT_LT(roughness(hear(0.02).left), SMOOTH);
    // Exactly zero: the fade has to be over within the 0.02 seconds heard above.
    EXPECT_EQ(peak(hear(0.1).left), 0);
}

TEST_F(SoundTest, PlacesGiveASideAndNothingElse) {
    const SoundRef only_left = sound("wav", {.right = 0});  // must be heard wherever it is
    // The order is w, x, y, z: a quarter turn about y, which takes the view from -z to -x. What
    // lies at -z is then on the right.
    const Quat to_the_left = glm::quat(std::sqrt(0.5f), 0, std::sqrt(0.5f), 0);
    const struct {
        const char* what;
        Vec3 place;
        Quat turn;
        // 1 is right, -1 is left, 0 is the middle.
        int side;
    } CASES[] = {
        {"right", {5, 0, 0}, {}, 1},
        {"left, far away", {-5000, 0, 0}, {}, -1},
        {"ahead", {0, 0, -5}, {}, 0},
        {"behind", {0, 0, 5}, {}, 0},
        {"at the listener", {0, 0, 0}, {}, 0},
        {"ahead, but the listener looks left", {0, 0, -5}, to_the_left, 1},
    };
    for (const auto& [what, place, turn, side] : CASES) {
        SCOPED_TRACE(what);
        // Away from the origin, so a place taken as relative to the world instead of the listener
        // would show.
        const Vec3 listener = {100, 20, 300};
        place_listener(listener, turn);
        SoundPlayer player;
        player.play(only_left, {.place = listener + place});
        const Heard heard = hear(0.5);
        const double left = swing(heard.left, 440);
        const double right = swing(heard.right, 440);
        // Both sides together stay between 0.1 and 0.13, whether the sound is at the listener or
        // 5000 away: a place shifts the balance but not the loudness.
        EXPECT_NEAR(std::hypot(left, right), 0.115, 0.015);
        if (side == 0) EXPECT_NEAR(left, right, 0.001);
        else EXPECT_GT(side * (right - left), 0.08);
        player.stop();
        // Lets the fade end before the next case is measured.
        hear(0.1);
    }
}

TEST_F(SoundTest, FightOfThirtySounds) {
    std::vector<SoundPlayer> players(30);
    // The tones are 50 Hz apart, and 0.6 seconds hold whole waves of each, so every one can be
    // measured within the crowd.
    const auto frequency = [](int i) { return 200.0 + 50 * i; };
    for (int i = 0; i < 30; ++i) {
        const double volume = i % 2 ? 0.25 : 1;
        const Vec3 place = {i % 3 - 1, 0, -1};
        players[i].play(sound("ogg", {.frequency = frequency(i), .channels = 1}), {.volume = volume, .place = place});
    }
    hear(0.2);
    const Heard heard = hear(0.6);
    // The tones could add up to 15 * 0.25 + 15 * 0.0625, about 4.7, before they are placed. The
    // sum has to be held down to 1 without becoming faint.
    EXPECT_LE(peak(heard.left), 1);
    EXPECT_GT(peak(heard.left), 0.5);
    for (int i = 1; i < 30; i += 6) {  // these are ahead: i % 3 == 1
        const double quiet = swing(heard.left, frequency(i));
        // i is odd and so has volume 0.25; i + 3 is even, with volume 1, and is ahead as well.
        // Holding the crowd down must keep their ratio of 4.
        const double loud = swing(heard.left, frequency(i + 3));
        EXPECT_NEAR(loud / quiet, 4, 0.3) << i;
    }
    hear(3);
    for (const SoundPlayer& player : players) EXPECT_FALSE(player.playing());
    players[0].play(sound("wav", {}));  // the crowd no longer holds it down
    EXPECT_NEAR(swing(hear(0.5).left, 440), 0.25, 0.02);
}

TEST_F(SoundTest, MusicCrossFade) {
    SoundPlayer old_track, new_track;
    old_track.play(sound("mp3", {.frequency = 300, .seconds = 11}), {.looping = true});
    new_track.play(sound("ogg", {.frequency = 500, .seconds = 11}), {.volume = 0, .looping = true});
    hear(0.5);
    const int steps = 60;
    for (int step = 1; step < steps; ++step) {
        const double part = static_cast<double>(step) / steps;
        old_track.set_volume(1 - part);
        new_track.set_volume(part);
        // One volume step for each sixtieth of a second, as a game would set it from frame to
        // frame.
        const Heard heard = hear(1.0 / steps);
        EXPECT_LT(roughness(heard.left), 0.002) << step;
        if (step != steps / 2) continue;
        // Halfway both volumes are 0.5, so each track swings by 0.125. A longer stretch is needed
        // here to tell the two tones apart.
        const Heard middle = hear(0.5);
        EXPECT_NEAR(swing(middle.left, 300), 0.125, 0.005);
        EXPECT_NEAR(swing(middle.left, 500), 0.125, 0.005);
    }
    old_track.stop();
    hear(0.1);
    const Heard heard = hear(0.5);
    EXPECT_LT(swing(heard.left, 300), 0.001);
    // The last step left the volume at 59/60, a swing of about 0.246, which is within the
    // tolerance.
    EXPECT_NEAR(swing(heard.left, 500), 0.25, 0.01);
}

// On a machine with a device this one is really played, so it is silence.
TEST_F(SoundTest, SpeakersPlayInRealTimeEvenWithoutADevice) {
    // Not named again, but it has to live as long as the player is to be heard: nothing here calls
    // hear().
    const Speakers speakers;
    SoundPlayer player;
    player.play(sound("wav", {.seconds = 0.25, .left = 0, .right = 0}));
    // The loop gives up after ten seconds, so a sound that never ends fails the test instead of
    // hanging it.
    const i64 start = platform.milliseconds();
    while (player.playing() && platform.milliseconds() < start + 10000) platform.sleep(0.01);
    EXPECT_FALSE(player.playing());
    // The quarter second has to take about its real time, not be rushed through.
    EXPECT_GE(platform.milliseconds(), start + 200);
}

}  // namespace
