// While the reports work, faults in that very work are written down but never reported: each would bring the next.
//
//     const OwnWork own;  // on this thread, to the end of the block
#pragma once

class OwnWork {
public:
    OwnWork() { ++_depth; }
    ~OwnWork() { --_depth; }
    OwnWork(const OwnWork&) = delete;
    OwnWork& operator=(const OwnWork&) = delete;

    static bool going_on() { return _depth > 0; }

private:
    static inline thread_local int _depth = 0;
};
