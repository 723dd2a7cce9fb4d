// What can be seen in the 3D world: meshes, and whatever else puts triangles onto a DrawList.
#pragma once

#include "engine/scene/listed.h"
#include "engine/scene/node3d.h"

class DrawList;

// How far away it is still drawn, in metres from the camera to its middle.
struct VisibleRange {
    float end = 0;   // 0: at any distance
    float fade = 0;  // it grows transparent over so much of the way before
};

#define VISUAL3D_OPTIONS(Class)                                                  \
    NODE3D_OPTIONS(Class)                                                        \
    u32 layers = 1; /* seen by cameras that share one of these bits */           \
    bool casts_shadow = true;                                                    \
    float transparency = 0;    /* 1: nothing left to see */                      \
    bool keeps_shadow = false; /* however transparent it is */                   \
    float cull_margin = 0;     /* for what moves outside of its box by itself */ \
    VisibleRange visible_range = {};

class Visual3D : public Node3D, public Listed<Visual3D> {
public:
    template <Description Options> explicit Visual3D(const Options& options)
        : Node3D(options),
          layers(options.layers),
          casts_shadow(options.casts_shadow),
          transparency(options.transparency),
          keeps_shadow(options.keeps_shadow),
          cull_margin(options.cull_margin),
          visible_range(options.visible_range) {}

    u32 layers;
    bool casts_shadow;
    float transparency;
    bool keeps_shadow;
    float cull_margin;
    VisibleRange visible_range;

    virtual void add_to(DrawList& list) const = 0;  // for each picture in whose world it is shown
    float opacity_from(float distance) const;       // 0: leave it out

protected:
    void look_like(const Visual3D& other);  // in all that every one of them has
};

template <class Options> class LiveVisual3D : public Visual3D, public Options {
public:
    explicit LiveVisual3D(Options options = {}) : Visual3D(options), Options(std::move(options)) {}
    // Visual3D has taken over the common options; those in `Options` are of no more use.
    using Visual3D::name, Visual3D::position, Visual3D::rotation, Visual3D::scale, Visual3D::visible, Visual3D::layers,
        Visual3D::casts_shadow, Visual3D::transparency, Visual3D::keeps_shadow, Visual3D::cull_margin,
        Visual3D::visible_range;

private:
    std::unique_ptr<Node3D> copy_options() const override {
        auto copy = std::make_unique<typename Options::Described>(static_cast<const Options&>(*this));
        copy->look_like(*this);
        return copy;
    }
};
