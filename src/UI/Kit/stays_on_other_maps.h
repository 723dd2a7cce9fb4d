// A window that lives on when the player comes to another map, because it holds what the server doesn't tell again. All
// others are made anew.
//
//     class GuildUI : public DraggableWindow, public StaysOnOtherMaps {
#pragma once

class StaysOnOtherMaps {
public:
    virtual bool stays_open() const { return false; }    // rather than hidden
    virtual bool above_display() const { return true; }  // the new map's, as it was above the last one's

protected:
    ~StaysOnOtherMaps() = default;
};
