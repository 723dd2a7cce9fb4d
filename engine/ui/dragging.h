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

void start_drag(std::any thing, std::unique_ptr<Control> picture);
template <Description Picture> void start_drag(std::any thing, Picture picture) {
    start_drag(std::move(thing), std::unique_ptr<Control>(std::move(picture)()));
}

struct drop_area {
    CONTROL_OPTIONS(DropArea, pass)
    std::function<bool(const std::any& thing)> accepts = {};  // none: everything
    Signal<void(const std::any& thing)> dropped = {};
};
class DropArea : public Live<drop_area> {
    using Live::Live;
};
