// One figure in a small 3D scene of its own, on a pivot that turns. Which figure that is, and from where it is seen, a
// class below says:
//
//     class Stage : public FigureView {
//         Stage() : FigureView("Stage", {.shows_sky = false, .ambient = warm}) { look_at({0, 1, 0}, {0, 1, 4}); }
//         void show(int race) { show_figure(PCModels::crea(race)); }
//     };
//
// It is drawn only while it shows.
#pragma once

#include <memory>
#include <numbers>
#include <string>

#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/view3d.h"
#include "engine/ui/control.h"

class FigureView : public Control {
public:
    static constexpr float FIELD_OF_VIEW = 30;  // degrees

    Node3D* figure() const { return _figure; }  // null: there is none

protected:
    static constexpr float DEGREE = std::numbers::pi_v<float> / 180;

    FigureView(const std::string& view_name, environment air, ViewSettings settings = {.samples = 2});
    void add_light(float pitch, float turn, Color color, float energy);  // both in degrees

    // In place of the earlier one. Its model counts in centimetres.
    Node3D& show_figure(std::unique_ptr<Node3D> model, float facing = 0);
    void clear();
    void turn_to(float angle) { _pivot->rotation = turn_y(angle); }
    void look_at(Vec3 point, Vec3 from);

    View3D& _view;
    const Ref<Node3D> _pivot;
    Ref<Node3D> _figure;

private:
    const Ref<Camera> _camera;
};
