// The time of day. It moves the sun and colours the sky, and at night it shows a moon and stars. On maps that have a
// record of their own air all this stays as the record says, but the signals still come.
//
//     cycle.imposta_notte(true);  // as the server wants it
//     cycle.notte_iniziata.connect(this, &PostProcessCompositor::begin_night);
#pragma once

#include <optional>

#include "engine/core/signal.h"
#include "engine/scene/material.h"
#include "engine/scene/node3d.h"

class DirectionalLight;
class Environment;
class Visual3D;

class DayNightCycle : public Node3D, public EveryFrame {
public:
    static constexpr double TEMPO_GIORNO_PIENO = 0.27, TEMPO_NOTTE = 0.75;
    static constexpr double INTERVALLO_AGGIORNAMENTO = 2;  // seconds until a new time shows, and is announced

    DayNightCycle();

    double tempo = TEMPO_GIORNO_PIENO;  // from 0, just before dawn, to 1
    bool ciclo_automatico = false;      // it goes on by itself, as with --day-length=120,
    double durata_giorno = 600;         // and a day takes so many seconds

    void imposta_notte(bool notte);  // shows in the next frame
    void reset_time();               // full day, at once
    void light_again();              // after somebody else has lit the world; in the next frame
    static float night_now();        // as the world shows it: 0 by day, 1 at night and in dungeons

    // There are six phases: 5 is the night, and the first change comes from -1.
    Signal<void(int fase_vecchia, int fase_nuova)> fase_cambiata;
    Signal<> notte_iniziata, giorno_iniziato;

    // Tells a sky with a shader of its own the `time_of_day`, from -1 at night to 1 at noon, and the `sun_direction`.
    void _update_custom_sky_time_of_day();

private:
    void entered() override;
    void leaving() override;
    void update(double delta) override;
    void light_world();
    void light_things();
    void color_air(Environment& around) const;
    bool in_dungeon() const;
    void show_night_sky(float night);

    int _phase = -1;
    double _since_update = 0;
    std::optional<double> _lit_for;  // the time whose light the world has
    Vec3 _light_of_things = {};
    std::shared_ptr<ShaderMaterial> _moonshine, _starshine;
    Ref<Visual3D> _moon, _stars;
    Ref<DirectionalLight> _moonlight;
};
