// The camera that circles around the player's character. The mouse turns it and its wheel brings it closer; it never
// dips below the ground, and stays as it was when the world is built anew.
#pragma once

#include <string_view>

#include "engine/core/input.h"
#include "engine/scene/camera.h"

class Camera3DController : public Node3D, public EveryFrame, public RawInput {
public:
    static constexpr float DISTANZA_MIN = 2, DISTANZA_MAX_VICINA = 25, DISTANZA_MAX_LONTANA = 35;
    static constexpr float DISTANZA_INIZIALE = 15.5f, PITCH_INIZIALE = 27, PITCH_LIMITE = 80;

    Camera3DController();

    void segui_target(Vec3 posizione_target);  // the character's feet, every frame
    Camera* get_camera() const { return _camera; }
    Vec3 get_direzione_avanti() const;  // on the ground, as the player sees it
    Vec3 get_direzione_destra() const;
    void auto_rotazione(Vec2 dir_schermo, double delta);  // turns after who walks sideways

    void touch_orbit(Vec2 relative);
    void touch_zoom_rapporto(float rapporto);  // of two fingers: their last distance by the present one
    void touch_zoom(float amount);
    void imposta_distanza_max(int indice);  // 0: near, 1: far
    static int indice_distanza_max();

    void shake(float intensity = 0.15f, float duration = 0.3f);
    void shake_preset(std::string_view preset_name);  // "critical"
    void imposta_fov(float valore);
    static float fov_kalvo();  // degrees, as the player has set it
    float distanza_effettiva() const;

    float distanza_zoom = DISTANZA_INIZIALE;
    float distanza_min = DISTANZA_MIN;
    float distanza_max = DISTANZA_MAX_VICINA;
    float rotazione_x = -PITCH_INIZIALE;  // degrees; below 0 it looks down
    float rotazione_y = 0;

private:
    void entered() override;
    void leaving() override;
    void update(double delta) override;
    bool raw_pointer(const PointerEvent& event) override;

    void turn_and_zoom();
    void place();
    Vec3 above_ground(Vec3 target, Vec3 eye);
    void shake_on(double delta);
    Quat turn() const;
    void set_distance(float distance);

    Ref<Camera> _camera;
    std::optional<Vec3> _target;
    Vec2 _dragged = {};
    bool _is_dragged = false;
    bool _orbits = false;
    Vec2 _turning = {};  // degrees a frame: yaw, pitch
    float _zooming = 0;
    float _look_height = 0;      // above the character's feet; 0: not known yet
    bool _on_ground = false;     // the last picture had to be taken from higher up
    bool _hill_between = false;  // it hides the character
    float _shake = 0, _shake_duration = 0, _shake_left = 0;
};
