// The needle of the fortune wheel, and its way to the sector that the server has drawn. Angles are in degrees,
// clockwise from the top.
//
//     _needle.start(WheelNeedle::angle_in(sector));
//     if (_needle.advance(delta)) ...  // it has just arrived
#pragma once

class WheelNeedle {
public:
    static constexpr int SECTORS = 10;
    static int sector_at(int angle);
    static int angle_in(int sector);  // anywhere in it

    int angle() const { return _angle; }
    bool turns() const { return _speed > 0; }

    void start(int target);
    bool advance(double delta);  // in steps of a sixtieth of a second, however long the frames are
    void jump_to(int target);
    void stop() { _speed = 0; }  // where it is
    void finish() { jump_to(_target); }

private:
    bool step();

    int _angle = 0, _target = 0;
    int _speed = 0;  // degrees a step
    double _time = 0;
};
