// A drawing on the graphics card, where it can be shown again and again.
#pragma once

#include "engine/core/numbers.h"
#include "engine/ui/drawing.h"

class DrawingBuffer {
public:
    DrawingBuffer();
    ~DrawingBuffer();
    DrawingBuffer(const DrawingBuffer&) = delete;
    DrawingBuffer& operator=(const DrawingBuffer&) = delete;

    void write(const Drawing& drawing);
    void show(const Drawing& drawing, Vec2 pixels)
        const;  // above what is there; `pixels`: the size of the whole picture

private:
    u32 _layout = 0;
    u32 _corners = 0;
};
