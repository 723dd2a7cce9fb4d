// One character in a small 3D scene of its own. The player turns it by dragging; left alone, it turns back.
//
//     _preview = add<CharacterPreviewUI>();
//     _preview->set_character(slot.job, slot.main_part, slot.hair_part);
//     _preview->set_animation("intro_selected");
#pragma once

#include <optional>
#include <string>

#include "engine/core/signal.h"
#include "src/UI/Kit/figure_view.h"

class AnimationPlayer;

class CharacterPreviewUI : public FigureView, public EveryFrame {
public:
    static constexpr float FEET = 0.86f;  // how far down they are, as a part of the height

    CharacterPreviewUI();

    // `main_part` is one of two shapes, 0 or 1, or the number of an armour. The same looks again change nothing.
    void set_character(int race, u32 main_part = 0, int hair = 0);
    void set_animation(const std::string& clip);  // once, if the model has it
    void rotate_preview(float angle);             // in radians
    Signal<> preview_clicked;

private:
    struct Looks {
        int race = 0, shape = 0, hair = 0;
        friend bool operator==(const Looks&, const Looks&) = default;
    };

    std::unique_ptr<Node3D> assembled() const;  // null: there are no models
    void show_body(std::unique_ptr<Node3D> body, float facing);
    void show_capsule();
    void frame_height(float metres);
    void begin_idle();
    void _on_clip_finished(const std::string& clip);

    bool pointer_input(const PointerEvent& event) override;
    void update(double delta) override;

    Ref<AnimationPlayer> _player;

    std::optional<Looks> _shown;
    std::string _idle;
    float _angle = 0;
    bool _dragging = false;
    double _left_alone = 0;  // seconds
};
