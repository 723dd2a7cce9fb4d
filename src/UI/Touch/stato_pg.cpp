/*
 * Shows the player's face, health, magic, experience, level and name on pieces cut from one
 * picture. The constructor builds the parts and connects them to the signals of PlayerPoints,
 * which bring all numbers and texts. update() does what no signal tells: it moves the liquid in
 * the two gauges and changes the face when the player's race does.
 */
#include "src/UI/Touch/stato_pg.h"

#include "engine/text/fill.h"
#include "src/Client/game_client.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/intro_tables.h"
#include "src/UI/Kit/classic_style.h"

namespace {

const std::string PICTURES = "Assets/Textures/UI/";

// From the corner of what it lies in, in pixels of the pictures.
constexpr Place on_frame(Vec2 corner, Vec2 size) {
    return {.offset = corner * StatoPG::SCALE, .end_offset = (corner + size) * StatoPG::SCALE};
}

picture_box part(Rect of_taskbar, Vec2 corner) {
    return {.place = on_frame(corner, of_taskbar.size), .picture = Picture(PICTURES + "taskbar.png", of_taskbar)};
}

label figures(Place place, float size = 12, Color color = {}) {
    return {
        .place = place,
        .font_size = size,
        .bold = true,
        .color = color,
        .align = Align::centre,
        .outline = 1.5f,
    };
}

}  // namespace

StatoPG::StatoPG(GameClient& game_client) : Control(space{.name = "StatoPG"}), gc(game_client) {
    constexpr Rect FRAME = {{}, {158, 47}}, EXPERIENCE = {{158, 0}, {105, 37}}, ORB = {{487, 0}, {19, 19}};
    constexpr Vec2 BESIDE = {158, 10};
    add(part(FRAME, {}));
    add(_face = picture_box{.place = on_frame({10, 8}, Vec2(34)), .clipping = Clipping::circle});
    _health = add_gauge("hpgauge", 14);
    _magic = add_gauge("spgauge", 24);

    add(part(EXPERIENCE, BESIDE));
    for (size_t i = 0; i < _orbs.size(); ++i)
        add(_orbs[i] = progress_bar{
                .place = on_frame(BESIDE + Vec2(5 + 25 * float(i), 9), ORB.size),
                .most = 1,
                .upwards = true,
                .under = BoxStyle(),
                .fill = BoxStyle{.picture = Picture(PICTURES + "taskbar.png", ORB)},
            });
    add(_experience = figures({.offset = {252.8f, 72}, .end_offset = {420.8f, 90}}));
    show_experience(0, 0);  // nobody tells it at the highest level
    add(_level_and_name = figures({.offset = {4, 77.2f}, .end_offset = {256.8f, 97.2f}}, 15, ClassicStyle::GOLD));

    PlayerPoints& points = gc.points;
    points.hp_changed.connect(this, [this](int hp, int most) { _health.show(hp, most); });
    points.mp_changed.connect(this, [this](int mp, int most) { _magic.show(mp, most); });
    points.exp_changed.connect(this, &StatoPG::show_experience);
    points.player_changed.connect(this, [this](const std::string& player, int level) {
        _level_and_name->text = translated("HUD_LEVEL", level) + "  " + player;
    });
}

StatoPG::Gauge StatoPG::add_gauge(const std::string& kind, float top) {
    constexpr int FRAMES = 7;
    constexpr Vec2 SIZE = {95, 11};
    Gauge made;
    // Files are numbered from 01 to 07. One that can't be loaded is left out, so `liquid` may be
    // shorter or empty.
    for (int i = 1; i <= FRAMES; ++i)
        if (const Picture frame = ClassicStyle::_carica_texture_ui(fill_text("%sgauges/%s/%02d.png", PICTURES, kind, i)
            ))
            made.liquid.push_back(frame);
    const Place place = on_frame({59, top}, SIZE);
    add(made.bar = progress_bar{.place = place, .under = BoxStyle(), .fill = BoxStyle()});
    // Added after the bar, so that the figures lie on top of it.
    add(made.numbers = figures(place));
    return made;
}

void StatoPG::Gauge::show(int value, int most) {
    // Without a positive maximum the bar stays as it was, while the text below still changes.
    if (most > 0) bar->most = float(most), bar->value = float(value);
    numbers->text = fill_text("%d / %d", value, most);
}

void StatoPG::show_experience(i64 exp, i64 next_exp) {
    // A next_exp of 0 or less counts as no progress, which also avoids dividing by zero.
    const double part = next_exp > 0 ? double(exp) / double(next_exp) : 0;
    // Each orb stands for an equal share and fills after the one before it. If there were four, a
    // part of 0.6 would give 2.4, 1.4, 0.4 and -0.6: two full, one at 0.4, one empty. The bar has
    // to cope with values outside 0 to 1.
    for (size_t i = 0; i < _orbs.size(); ++i) _orbs[i]->value = float(part * double(_orbs.size()) - double(i));
    _experience->text = fill_text("%.2f%%", 100 * part);
}

void StatoPG::update(double delta) {
    constexpr double FRAMES_PER_SECOND = 10;
    _time += delta;
    // The picture follows from the time alone: with seven frames, 0.95 seconds give 9 % 7, the
    // frame at index 2. A gauge without frames keeps its fill.
    for (const Gauge* gauge : {&_health, &_magic})
        if (!gauge->liquid.empty())
            gauge->bar->fill = BoxStyle{
                .picture = gauge->liquid[size_t(_time * FRAMES_PER_SECOND) % gauge->liquid.size()]};
    // The face is fetched only when the race differs from the one shown, not in every frame.
    if (_race == gc._player_race) return;
    _race = gc._player_race;
    _face->picture = IntroStyle::faccia(*_race);
}
