// Things that the player carries from one control to another.
//
//     button{.icon = sword, .pulled = {this, &SkillUI::_on_pulled, skill}}    // where it comes from:
//         start_drag(QuickslotDragData{"skill", skill}, picture_box{.min_size = {32, 32}, .picture = sword});
//
//     drop_area{                                                              // and where it may go
//         .accepts = [](const std::any& thing) { return std::any_cast<QuickslotDragData>(&thing) != nullptr; },
//         .dropped = {this, &GameHUD::_on_drop, slot},
//     }(button{...})
//
// `screen.dragged` is the picture under the pointer. Setting that to null cancels.
#pragma once

#include <any>
#include <functional>
#include <memory>

#include "engine/core/signal.h"
#include "engine/ui/control.h"

// `missed`: nobody took it. It is told which control lies there; null: none, it fell into the world.
using Missed = Callback<void(Vec2 point, const Control* there)>;
void start_drag(std::any thing, std::unique_ptr<Control> picture, Missed missed = {});
template <Description Picture> void start_drag(std::any thing, Picture picture, Missed missed = {}) {
    start_drag(std::move(thing), std::unique_ptr<Control>(std::move(picture)()), std::move(missed));
}

struct drop_area {
    CONTROL_OPTIONS(DropArea, pass)
    std::function<bool(const std::any& thing)> accepts = {};  // none: everything
    Signal<void(const std::any& thing)> dropped = {};
};

// A control on which things may be let go. False: not this one; then what lies around it is asked.
class DropTarget {
public:
    virtual bool drop(const std::any& thing, Vec2 own_point) = 0;

protected:
    ~DropTarget() = default;
};

class DropArea : public Live<drop_area>, public DropTarget {
    using Live::Live;
    bool drop(const std::any& thing, Vec2 own_point) override;
};
