// What the player hears of the game, mostly by what comes out of the mixer.
#include <numbers>

#include "engine/files/settings.h"
#include "engine/scene/camera.h"
#include "src/Network/client_packets.h"
#include "src/Services/audio_manager.h"
#include "src/Services/heard_game.h"
#include "src/Services/item_sounds.h"
#include "tests/kit/content_test.h"
#include "tests/kit/sound_kit.h"

namespace {

using Files = std::vector<std::string>;

constexpr double SWING = 0.2;  // of every tone, as recorded

// Stands in for the game the sounds belong to. Worn cell 5 holds item 27, cell 3 of the bag and
// cell 8 of the storage hold 19, and every other cell is empty, which is 0.
struct TestGame : Node, HeardGame {
    Node3D* avatar() const override { return &player; }
    int item_at(ItemCell cell) const override {
        if (cell == ItemCell{ItemPlace::worn, 5}) return 27;
        return cell == ItemCell{ItemPlace::bag, 3} || cell == ItemCell{ItemPlace::storage, 8} ? 19 : 0;
    }
    Node3D& player = add<Node3D>();
};

class AudioTest : public ContentTest {
protected:
    AudioTest() {
        // All sounds must be listed before start(), which writes the index.
        for (const auto& [path, frequency] : TONES) add_sound(path, frequency);
        start();
    }
    // The manager goes first, then the mixer runs a little longer, so that the next test begins in
    // silence.
    ~AudioTest() override {
        audio->free();
        frame();
        hear(0.1);  // what played fades out
    }

    // Each path has a frequency of its own, by which its loudness can be picked out of the mix.
    // The data is wav even where the name ends in mp3.
    void add_sound(const std::string& path, double frequency) {
        const Tone tone = {.frequency = frequency, .left = SWING, .rate = 8000, .channels = 1};
        list_sound(path, as_text(tone_file("wav", tone)));
    }
    // The entry is only in memory until start() writes the index, so a sound listed later needs
    // another start().
    void list_sound(const std::string& path, std::string_view file) {
        put("Assets/Audio/" + path, file);
        _index.set(path, "Assets/Audio/" + path);
    }
    void start() {
        put("Assets/Audio/indice_audio.json", _index.to_text());
        // A new manager reads index and settings afresh. The signal has to be connected again, as
        // it belonged to the old one.
        if (audio) audio->free();
        audio = root.add(std::make_unique<AudioManager>());
        audio->suono_avviato.connect(audio, [this](const std::string&, const std::string& file, const std::string&) {
            _started.push_back(file);
        });
    }

    Files started() { return std::exchange(_started, {}); }  // since the last call
    // How loud a sound is now, 1 being as recorded.
    static double volume(const std::string& path) {
        // The first twentieth of a second is passed over, so that a change of volume has settled
        // before it is measured.
        hear(0.05);
        return swing(hear(0.1).left, TONES.at(path)) / SWING;
    }
    void fade_steps(int count) {
        for (int i = 0; i < count; ++i) frame(1.0 / 60);
    }

    static inline const std::map<std::string, double> TONES = {
        {"sound/ui/click.wav", 300},
        {"sound/ui/drop.wav", 400},
        {"sound/ui/type.wav", 450},
        {"sound/ui/equip_metal_weapon.wav", 500},
        {"sound/ui/money.wav", 600},
        {"sound/common/etc/salute.mp3", 700},
        {"bgm/login_window.mp3", 800},
        {"bgm/characterselect.mp3", 900},
        {"bgm/k2bg.mp3", 1000},
        {"bgm/castle.mp3", 1100},
        {"bgm/xmas.mp3", 1200},
    };
    TestGame& game = root.add<TestGame>();
    Ref<AudioManager> audio;

private:
    Json _index = Json::object();
    Files _started;
};

// ---- Voices ----

TEST_F(AudioTest, PathsMayBeWrittenInAnyWay) {
    for (const char* path : {" D:\\Sound\\UI\\Click.WAV ", "d:/sound//ui///click.wav", "sound/ui/click.wav"})
        EXPECT_EQ(SoundFiles::normalizza(path), "sound/ui/click.wav");
    EXPECT_EQ(SoundFiles::normalizza("d:///x"), "/x");
}

TEST_F(AudioTest, WhatCannotBeHadIsToldOnce) {
    // This one is listed but holds no sound, while missing.wav isn't listed at all. Both are told
    // the first time and passed over silently the second.
    list_sound("broken.wav", "RIFF");
    start();
    for (const char* path : {"missing.wav", "broken.wav"}) {
        log.clear();
        audio->suona_2d(path);
        EXPECT_TRUE(logged("[AudioManager] file sonoro non "));
        log.clear();
        audio->suona_2d(path);
        EXPECT_TRUE(log.empty());
    }
    EXPECT_EQ(started(), Files());
}

TEST_F(AudioTest, FourPlainVoicesAndNoFifth) {
    for (int i = 0; i < 5; ++i) audio->suona_2d("sound/ui/click.wav");
    // Equal tones started together add up, so the sum tells how many play: four of the five.
    EXPECT_NEAR(volume("sound/ui/click.wav"), 4, 0.1);
    // After a second they have ended and their voices are free again.
    hear(1);
    audio->suona_2d("sound/ui/click.wav");
    EXPECT_NEAR(volume("sound/ui/click.wav"), 1, 0.03);
}

constexpr double AHEAD = 0.595;  // of what comes from ahead, each side gets so much

TEST_F(AudioTest, DistanceMakesQuieter) {
    const std::string sound = "sound/common/etc/salute.mp3";
    // Far from the origin, so that a distance measured from there instead of from the avatar would
    // show.
    game.player.position = {1000, 0, 1000};
    audio->set_sound_volume(0.25);
    // Plain sounds lose by 2 m / distance: at 4 m 0.25 becomes 0.125. At 150 m that would be a
    // 75th, so the limit of a 50th holds: 0.005. Thunder starts from 0.5 and loses by 10 m /
    // distance.
    const struct {
        const char* what;
        float metres;
        bool far_reaching;
        double volume;
    } CASES[] = {
        {"up to 2 m nothing is lost", 2, false, 0.25},
        {"half at twice that", 4, false, 0.125},
        {"never less than a fiftieth", 150, false, 0.005},
        {"thunder is twice as loud, up to 10 m", 10, true, 0.5},
        {"and half of that at 20 m", 20, true, 0.25},
    };
    for (const auto& [what, metres, far_reaching, expected] : CASES) {
        const Vec3 place = game.player.position - Vec3(0, 0, metres);
        if (far_reaching) audio->suona_musica_3d(sound, place);
        else audio->suona_3d(sound, place);
        EXPECT_NEAR(volume(sound) / AHEAD, expected, 0.03 * expected) << what;
        // The sound must end before the next case, or the two would add up.
        hear(1);
    }
}

TEST_F(AudioTest, PlacesAreHeardByTheAvatarAsTheCameraLooks) {
    // Turned a quarter to the left, the camera has the sound on its right. It stands 1000 m away,
    // yet the sound is loud, because distance is taken from the avatar.
    root.add(camera{.position = {1000, 0, 0}, .rotation = turn_y(std::numbers::pi_v<float> / 2)});  // to the left
    audio->suona_3d("sound/ui/click.wav", {0, 0, -2});
    hear(0.05);
    const Heard heard = hear(0.1);
    EXPECT_GT(swing(heard.right, 300), 0.8 * SWING);
    EXPECT_LT(swing(heard.left, 300), 0.2 * SWING);
}

TEST_F(AudioTest, FightOfThirtySounds) {
    const auto frequency = [](int i) { return 300.0 + 50 * i; };
    for (int i = 0; i < 30; ++i) add_sound("hit" + std::to_string(i), frequency(i));
    start();
    // At this volume all thirty together reach at most 15 * (0.2 + 0.1) * 0.595 * 0.2 = 0.54, so
    // the mixer doesn't have to hold anything back.
    audio->set_sound_volume(0.2);
    for (int i = 0; i < 30; ++i) audio->suona_personaggio_3d("hit" + std::to_string(i), {0, 0, i % 2 ? -4 : -1}, true);
    hear(0.1);
    // In half a second each of these frequencies makes a whole number of swings, so neighbours
    // only 50 Hz apart don't blur into each other.
    const Heard heard = hear(0.5);
    for (int i = 0; i < 30; ++i) {
        const double expected = (i % 2 ? 0.1 : 0.2) * AHEAD * SWING;
        EXPECT_NEAR(swing(heard.left, frequency(i)), expected, 0.05 * expected) << i;
    }
}

TEST_F(AudioTest, CrowdsDontUseUpTheVoices) {
    const std::string step = "sound/ui/drop.wav";
    audio->suona_personaggio_3d(step, {51, 0, 0}, true);  // too far, and doesn't count as heard
    audio->suona_personaggio_3d(step, {0, 60, 0}, true);  // height doesn't matter
    audio->suona_personaggio_3d(step, {1, 0, 0}, true);
    // Only the second call is heard. The third comes too soon after it with the same sound.
    EXPECT_EQ(started().size(), 1u);
    frame(0.31);
    audio->suona_personaggio_3d(step, {1, 0, 0}, true);
    // With false neither the distance nor the sound just before holds it back.
    audio->suona_personaggio_3d(step, {51, 0, 0}, false);
    EXPECT_EQ(started().size(), 2u);
}

// ---- Music ----

TEST_F(AudioTest, TracksCrossFade) {
    audio->fade_in_music("BGM/K2BG.mp3");
    // A track rises by 0.016 with each step, so 31 steps make 0.496 and 63 reach full volume.
    fade_steps(31);
    EXPECT_NEAR(volume("bgm/k2bg.mp3"), 0.496, 0.01);
    fade_steps(32);
    audio->fade_in_music("BGM/castle.mp3");
    // The old track falls more slowly, by 0.01 a step: after 25 steps it is at 0.75 and the new
    // one at 0.4. After 100 it is gone.
    fade_steps(25);
    EXPECT_NEAR(volume("bgm/k2bg.mp3"), 0.75, 0.01);
    EXPECT_NEAR(volume("bgm/castle.mp3"), 0.4, 0.01);
    fade_steps(75);
    EXPECT_NEAR(volume("bgm/k2bg.mp3"), 0, 0.001);
    EXPECT_NEAR(volume("bgm/castle.mp3"), 1, 0.01);
}

TEST_F(AudioTest, TracksTurnBackAndAFourthIsLeftOut) {
    audio->fade_in_music("BGM/K2BG.mp3");
    fade_steps(50);
    // The first is already playing and goes on without a new start. When the fourth is asked for,
    // the first two are still fading, so all three places are taken.
    for (const char* track : {"BGM/K2BG.mp3", "BGM/castle.mp3", "BGM/xmas.mp3", "BGM/login_window.mp3"}) {
        audio->fade_in_music(track);
        fade_steps(10);
    }
    EXPECT_EQ(started(), (Files{"BGM/K2BG.mp3", "BGM/castle.mp3", "BGM/xmas.mp3"}));
    // The track before is faded out all the same, so none is the current one.
    EXPECT_EQ(audio->musica_corrente(), "");
    // Still fading, it turns back from where it is and isn't started again.
    audio->fade_in_music("BGM/xmas.mp3");
    EXPECT_EQ(audio->musica_corrente(), "bgm/xmas.mp3");
    EXPECT_EQ(started(), Files());
    frame(10);  // counts as a quarter of a second
    // Ten steps up, ten down, and a quarter of a second, which is 15 steps, up again: 0.16 - 0.1 +
    // 0.24 = 0.3.
    EXPECT_NEAR(volume("bgm/xmas.mp3"), 10 * 0.016 - 10 * 0.01 + 15 * 0.016, 0.01);
}

TEST_F(AudioTest, MusicFollowsThePlayerThroughTheScreens) {
    const auto expect = [this](const std::string& track, double expected) {
        // More than the 100 steps a full track needs to fall silent, so only the new one is left.
        fade_steps(110);
        EXPECT_EQ(audio->musica_corrente(), track);
        EXPECT_NEAR(volume(track), expected, 0.03 * expected) << track;
    };
    audio->imposta_opzione_musica(0.5);
    audio->apri_login();
    expect("bgm/login_window.mp3", 0.5);
    audio->chiudi_login();
    audio->apri_selezione();
    expect("bgm/characterselect.mp3", 0.5);
    audio->avvia_gioco_da_selezione();
    // The track goes on at a twentieth of what the option allows: 0.5 * 0.05.
    expect("bgm/characterselect.mp3", 0.025);
    audio->chiudi_selezione();
    audio->entra_in_gioco();
    expect("bgm/k2bg.mp3", 0.01);
    audio->imposta_musica_campo("castle.mp3", 0.5);
    audio->entra_in_gioco();
    // The map's own volume and the player's option are multiplied: 0.5 * 0.5. With the option at 1
    // it is 0.5.
    expect("bgm/castle.mp3", 0.25);
    audio->imposta_opzione_musica(1);
    expect("bgm/castle.mp3", 0.5);

    audio->comando_play_music(1, "xmas.mp3");
    expect("bgm/xmas.mp3", 0.5);
    audio->comando_play_music(0, "");
    expect("bgm/k2bg.mp3", 0.5);
    audio->xmas_song(true);
    expect("bgm/xmas.mp3", 0.5);
    audio->xmas_song(false);
    expect("bgm/k2bg.mp3", 0.5);

    // The track of the map was kept through all the others and comes back on entering.
    audio->entra_in_gioco();
    expect("bgm/castle.mp3", 0.5);
    audio->esci_dal_gioco();
    fade_steps(110);
    hear(0.05);
    EXPECT_EQ(peak(hear(0.1).left), 0);
}

TEST_F(AudioTest, FireworksAreHeardWhereTheyAreWanted) {
    audio->xmas_boom(true, "map_a1");
    audio->xmas_boom(false, "map_a1");
    audio->xmas_boom(true, "map_deviltower1");
    audio->xmas_boom(true, "kalvo2_map_deviltower1");
    std::vector<size_t> bursts;
    // Each round is one second of game time. The mixer runs a little longer, so that earlier
    // bursts don't hold voices the next ones need. Seconds without a burst are not written down.
    for (int second = 0; second < 21; ++second) {
        pass(1);
        hear(1.1);
        if (const size_t count = started().size()) bursts.push_back(count);
    }
    EXPECT_EQ(bursts, (std::vector<size_t>{5, 2, 3, 3, 5}));
}

// ---- What the player sets ----

TEST_F(AudioTest, OptionsComeFromTheSettings) {
    Settings settings("settings.cfg");
    settings.set("audio", "music_volume", 40);
    settings.set("audio", "sound_volume", 50.0);
    // Saved before the start, because the manager reads its options then.
    settings.save();
    start();
    EXPECT_DOUBLE_EQ(audio->get_music_volume(), 0.4);
    EXPECT_NEAR(audio->get_sound_volume(), 0.2512, 0.0001);  // the second of five grades
    audio->imposta_opzione_suoni(0.5);
    // The loudness is a power of ten: half gives 10^(0.5 - 1) = 0.3162. On entering, the option
    // goes down to the grade of 0.4, which gives 10^(0.4 - 1) = 0.2512.
    EXPECT_NEAR(audio->get_sound_volume(), 0.3162, 0.0001);  // between two, until the game is entered
    audio->entra_in_gioco();
    EXPECT_NEAR(audio->get_sound_volume(), 0.2512, 0.0001);
    started();
    audio->imposta_opzione_suoni(0);
    audio->suona_2d("sound/ui/click.wav");
    audio->suona_3d("sound/ui/click.wav", {});
    // At 0 a sound isn't even started, so it takes no voice.
    EXPECT_EQ(started(), Files());
}

TEST_F(AudioTest, GameIsSilentWhileThePlayerIsElsewhere) {
    audio->fade_in_music("BGM/K2BG.mp3");
    fade_steps(70);
    the_tree.lost_focus.emit();
    audio->suona_2d("sound/ui/click.wav");
    // Changed in silence, the option must not be heard at once, but has to hold when the player
    // comes back.
    audio->imposta_opzione_musica(0.5);
    hear(0.05);
    EXPECT_EQ(peak(hear(0.1).left), 0);
    the_tree.gained_focus.emit();
    EXPECT_NEAR(volume("bgm/k2bg.mp3"), 0.5, 0.01);

    // With this argument the volume stays as it is when the window loses the focus.
    platform.arguments = {"--live-test"};
    start();
    the_tree.lost_focus.emit();
    EXPECT_EQ(audio->get_music_volume(), 1);
}

// ---- Windows and items ----

TEST_F(AudioTest, ButtonsClick) {
    // Buttons that stay down and check boxes make no click, but tabs do, though they belong to a
    // group. The last one frees its own window while it is pressed and must still be heard.
    Control& window = root.add(control{}(
        button{.name = "plain"},
        button{.name = "silent"},
        button{.name = "stays down", .toggled = {&root, [](bool) {}}},
        button{.name = "check box", .style = theme.check_box},
        button{.name = "tab", .group = std::make_shared<ButtonGroup>()},
        button{.name = "closes", .pressed = {&root, [this] { root.child<Control>()->free(); }}}
    ));
    window.child("silent")->notes.set(AudioMuto{});
    Button& plain = *window.child<Button>("plain");
    // Taken out of the window and put back, the button enters the tree again but must still click
    // only once.
    plain.move_to(root);
    plain.move_to(window);
    // "closes" has to come last, since the others are gone with the window.
    for (const auto& [name, clicks] : {
             std::pair("plain", 1u),
             {"silent", 0},
             {"stays down", 0},
             {"check box", 0},
             {"tab", 1},
             {"closes", 1},
         }) {
        window.child<Button>(name)->press();
        EXPECT_EQ(started().size(), clicks) << name;
    }
}

TEST_F(AudioTest, TypingIsHeard) {
    LineEdit& field = root.add(line_edit{});
    field.changed.emit("a");
    field.submitted.emit("a");
    EXPECT_EQ(started(), (Files{"sound/ui/type.wav", "sound/ui/click.wav"}));
    field.notes.set(AudioMuto{});
    field.changed.emit("ab");
    field.submitted.emit("ab");
    EXPECT_EQ(started(), Files());
}

TEST_F(AudioTest, ItemsSoundByTheirKind) {
    // Kinds without a sound of their own fall back to drop, as quiver and fish do. Of these only
    // the talisman sounds different when used than when moved.
    const struct {
        const char *type, *subtype, *used, *moved;
    } CASES[] = {
        {"ITEM_WEAPON", "WEAPON_SWORD", "equip_metal_weapon", "equip_metal_weapon"},
        {"ITEM_WEAPON", "WEAPON_BOW", "equip_bow", "equip_bow"},
        {"ITEM_WEAPON", "WEAPON_QUIVER", "drop", "drop"},
        {"ITEM_ARMOR", "ARMOR_EAR", "equip_ring_amulet", "equip_ring_amulet"},
        {"ITEM_ARMOR", "ARMOR_HEAD", "drop", "drop"},
        {"ITEM_USE", "USE_TALISMAN", "potal_scroll", "drop"},
        {"ITEM_FISH", "0", "drop", "drop"},
    };
    for (const auto& [type, subtype, used, moved] : CASES) {
        const ItemSounds sounds = sounds_of_item({.type = type, .subtype = subtype});
        EXPECT_EQ(sounds.used, fill_text("sound/ui/%s.wav", used)) << subtype;
        EXPECT_EQ(sounds.moved, fill_text("sound/ui/%s.wav", moved)) << subtype;
    }
}

TEST_F(AudioTest, ItemsAreHeardAsThePlayerHandlesThem) {
    AssetRegistry& registry = root.add<AssetRegistry>();
    registry.item_proto[19] = {.type = "ITEM_WEAPON", .subtype = "WEAPON_SWORD"};
    registry.item_proto[27] = {.type = "ITEM_USE", .subtype = "USE_POTION"};
    ClientPackets& session = root.add<ClientPackets>();
    // The first number is the place and the second the cell: 1 is the bag, whose cell 3 holds the
    // sword.
    session.item_used.emit(1, 3);
    EXPECT_EQ(started(), Files{"sound/ui/equip_metal_weapon.wav"});
    // Cell 365 of the bag means worn cell 5, where the potion is.
    session.item_used.emit(1, 365);  // the potion, which is heard once it works
    session.item_used.emit(2, 3);
    // An empty cell has no item and so no sound.
    session.item_moved.emit(1, 4);
    EXPECT_EQ(started(), Files());
    session.item_moved.emit(1, 365);
    // Place 4 is the storage, where cell 8 holds another sword.
    session.item_moved.emit(4, 8);
    session.money_dropped.emit();
    EXPECT_EQ(started(), (Files{"sound/ui/drop.wav", "sound/ui/equip_metal_weapon.wav", "sound/ui/money.wav"}));
    audio->suona_oggetto_terra(19, {});
    // The registry doesn't know item 20, so it stays silent. The sword is heard only after a
    // delay, as it lands.
    audio->suona_oggetto_terra(20, {});
    EXPECT_EQ(started(), Files());
    pass(0.5);
    EXPECT_EQ(started(), Files{"sound/ui/equip_metal_weapon.wav"});
}

// ---- Places and effects ----

class MapSoundsTest : public AudioTest {
protected:
    // One sound, 11 m east of the middle and 17 m south, half a metre up.
    void enter_map(const std::string& kind) {
        // The file counts in centimetres, with its second axis to the north: (1000 + 100) / 100 =
        // 11 m east, (2000 - 300) / 100 = 17 m south. The radius is 10 m.
        const std::string sound = R"("pos": [100, 300, 50], "raggio": 1000, "file": "sound/ui/drop.wav", )" + kind;
        // The map is listed with a prefix but asked for without it. The second entry has no file
        // and isn't counted.
        put("Assets/Audio/ambienti_mappe.json",
            R"({"kalvo2_map_a": {"base": [1000, 2000], "oggetti": [{)" + sound + R"(}, {"raggio": 5}]}})");
        start();
        audio->carica_ambienti("map_a");
        EXPECT_TRUE(logged("[AudioManager] ambienti di map_a: 1"));
    }
    void stand(float metres_away) {
        // The way leads south from the sound at its own height, so the distance is exactly the
        // number given. The frame lets the manager notice the move.
        game.player.position = Vec3(11, 0.5f, 17 + metres_away);
        frame();
    }
    double volume() { return AudioTest::volume("sound/ui/drop.wav") / AHEAD; }
};

TEST_F(MapSoundsTest, OnceForEachVisit) {
    enter_map(R"("tipo": "ONCE")");
    // At 10 m the player is still outside, at 9.9 m inside. Going nearer changes nothing, and only
    // after leaving does it sound again.
    for (const auto& [metres, sounds] : {std::pair(10.0f, 0u), {9.9f, 1}, {1.0f, 0}, {11.0f, 0}, {5.0f, 1}}) {
        stand(metres);
        EXPECT_EQ(started().size(), sounds) << metres;
        hear(1.1);
    }
}

TEST_F(MapSoundsTest, NowAndThenWhileNear) {
    // With the chance fixed in the middle, the pause is 5 + 2 * 0.5 = 6 s.
    platform.random = [] { return 0.5; };
    enter_map(R"("tipo": "STEP", "intervallo": 5, "variazione": 2)");
    stand(1);
    EXPECT_EQ(started().size(), 1u);
    pass(6);
    EXPECT_EQ(started().size(), 0u);
    frame();
    EXPECT_EQ(started().size(), 1u);
    // Leaving ends the wait, so coming back is heard at once.
    stand(20);
    stand(1);
    EXPECT_EQ(started().size(), 1u);
}

TEST_F(MapSoundsTest, LoopsFadeTowardsTheirEdge) {
    enter_map(R"("tipo": "LOOP", "perc": 0.5)");
    // Up to half of the 10 m it is at full volume, then it falls evenly to the edge: at 7.5 m (10
    // - 7.5) / (10 - 5) = 0.5.
    stand(5);
    EXPECT_NEAR(volume(), 1, 0.03);
    // Longer than the tone itself, so what is heard afterwards has begun again.
    hear(2);
    stand(7.5);
    EXPECT_NEAR(volume(), 0.5, 0.02);
    // Silence must not end the loop, or it would be missing when the volume comes back.
    audio->set_sound_volume(0);
    frame();
    EXPECT_NEAR(volume(), 0, 0.001);
    audio->set_sound_volume(1);
    frame();
    EXPECT_NEAR(volume(), 0.5, 0.02);
    stand(10);
    EXPECT_NEAR(volume(), 0, 0.001);
    stand(1);
    EXPECT_NEAR(volume(), 1, 0.03);
    // Another map ends the loop, although the player hasn't moved.
    audio->carica_ambienti("another");
    EXPECT_NEAR(volume(), 0, 0.001);
}

TEST_F(MapSoundsTest, LeavingAMapStopsOnlyItsOwnSounds) {
    enter_map(R"("tipo": "ONCE")");
    stand(1);
    hear(1.1);  // it has ended, and its voice is free for others
    // These take all 32 voices, among them the one the map's sound had. Leaving the map must not
    // stop the click that uses it now.
    for (int i = 0; i < 32; ++i) audio->suona_3d("sound/ui/click.wav", game.player.position);
    EXPECT_EQ(started().size(), 33u);
    audio->carica_ambienti("another");
    audio->suona_3d("sound/ui/click.wav", game.player.position);
    EXPECT_EQ(started(), Files());  // because all 32 still play
}

TEST_F(MapSoundsTest, EffectsSoundWhileTheyLast) {
    // Each sound stands with the seconds after which it is due, counted from the start of the
    // effect.
    put("Assets/Audio/suoni_effetti.json", R"({"d:/fx/level_up.mse": [[0, "sound/ui/click.wav"],
        [0.5, "sound/ui/drop.wav"], [2, "sound/ui/money.wav"]]})");
    start();
    Node3D& effect = root.add<Node3D>();
    // Paths of effects are matched as freely as those of sounds, here without the drive and in
    // another case.
    audio->suona_effetto(" FX\\Level_Up.mse", effect);
    audio->suona_effetto("fx/unknown.mse", effect);
    // Even a sound due at 0 waits for the next frame.
    EXPECT_EQ(started(), Files());
    frame();
    EXPECT_EQ(started(), Files{"sound/ui/click.wav"});
    pass(0.5);
    EXPECT_EQ(started(), Files{"sound/ui/drop.wav"});
    // Gone after half a second, the effect takes the sound due at 2 s with it.
    effect.free();
    pass(3);
    EXPECT_EQ(started(), Files());
}

}  // namespace
