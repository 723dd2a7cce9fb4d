// Shows a thing from the item mall as one will have it: on a dummy that wears or holds it, or as the creature that it
// is. The figure turns by itself, and the player turns it by dragging.
//
//     const std::string problem = _figure->show(vnum, race);  // empty: it stands there
#pragma once

#include <string>

#include "src/Services/asset_registry.h"
#include "src/UI/Kit/figure_view.h"

class AnimationPlayer;

class ItemShopFigure : public FigureView, public EveryFrame {
public:
    ItemShopFigure();

    std::string show(int vnum, int race);
    static bool is_creature(const ItemProtoEntry& item);

private:
    std::string show_creature(int vnum, int creature);
    std::unique_ptr<Node3D> dressed(int vnum, const ItemProtoEntry& item, int race) const;
    void frame(float height, const Box& around = {});
    void begin_idle(const Node3D& model);
    void turn(float degrees);

    bool pointer_input(const PointerEvent& event) override;
    void update(double delta) override;

    const Ref<Node3D> _glow;  // behind the figure
    Ref<AnimationPlayer> _player;
    std::string _idle;
    float _angle = 0;
    bool _dragging = false;
};
