/*
 * Offers curves and a timed slide, and decides when a coroutine is resumed or destroyed: stop()
 * only marks a running one, and pause() destroys it later.
 */
#include "engine/core/wait.h"

double linear(double part) { return part; }

double back_out(double part) {
    constexpr double TOO_FAR = 1.70158;  // a tenth of the way
    const double left = part - 1;
    return 1 + left * left * ((TOO_FAR + 1) * left + TOO_FAR);
}

Wait slide(double from, double to, double duration, std::function<void(double value)> apply, Curve curve) {
    apply(from);
    return {[=, age = 0.0](double delta) mutable {
        age += delta;
        // The last step applies `to` itself, whatever the curve gives. A duration of 0 ends here
        // too, without dividing.
        apply(age < duration ? from + (to - from) * curve(age / duration) : to);
        return age >= duration;
    }};
}

void TaskState::go_on() {
    if (!pause() || owner.freed()) return;
    running = true;
    coroutine.resume();
}

void TaskState::stop() {
    stopped = true;
    if (coroutine && !running) coroutine.destroy();
}

bool TaskState::pause() {
    running = false;
    if (!stopped) return true;
    coroutine.destroy();
    return false;
}
