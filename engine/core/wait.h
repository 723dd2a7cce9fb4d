// Waits: a member function of a node that returns Task may pause, and goes on later.
//
//     Task Entity::apply_stun(double duration_sec) {
//         set_state(EntityState::STUN);
//         co_await seconds(duration_sec);
//         if (get_state() == EntityState::STUN) set_state(EntityState::WAITING);
//     }
//
// The caller gets control back at the first wait. It may forget the Task, wait for its end
// (co_await actor.standup()), or keep it and stop() it.
//
// The rest never runs if the node is freed meanwhile, nor if the node of an awaited signal is. The world has
// gone on during a wait: ask again whatever the rest relies on.
#pragma once

#include <chrono>
#include <coroutine>
#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "engine/core/signal.h"
#include "engine/core/tree.h"

// ---- What one can wait for: these, any signal, another Task, and the value of a std::future ----

struct Wait {
    std::function<bool(double delta)> over;  // asked once a frame, from the next one on
    bool is_over = false;                    // already: there is nothing to wait for
};

inline Wait next_frame() {
    return {[](double) { return true; }};
}
inline Wait seconds(double duration) {
    constexpr double ROUNDING = 1e-6;  // sixty sixtieths are not quite one
    return {[left = duration](double delta) mutable { return (left -= delta) < ROUNDING; }};
}
inline Wait until(std::function<bool()> condition) {
    return {[condition = std::move(condition)](double) { return condition(); }};
}

// How a slide goes on: takes the part of the time that has passed, and gives the part of the way.
using Curve = double (*)(double part);
double linear(double part);
double back_out(double part);  // fast at first, a little too far, and back

// Calls `apply` in every frame with a value on its way: slide(1, 0, 0.5, [&](double alpha) { ... })
Wait slide(double from, double to, double duration, std::function<void(double value)> apply, Curve curve = linear);

// ---- What stands behind it ----

// What is known of a Task while it lasts. Its node holds it, and so does whatever will wake it.
struct TaskState {
    explicit TaskState(Node& node) : owner(node) {}

    Node& owner;
    std::coroutine_handle<> coroutine;  // null once it has ended
    bool running = true;                // rather than at a co_await
    bool stopped = false;

    bool done() const { return !coroutine; }
    void go_on();
    void stop();
    bool pause();  // false: it was stopped while it ran, and has ended now
};

class Task {
public:
    struct promise_type;

    Task() = default;
    void stop() {  // what comes after its present wait never runs
        if (_state) _state->stop();
    }
    bool done() const { return !_state || _state->done(); }

private:
    explicit Task(std::shared_ptr<TaskState> state) : _state(std::move(state)) {}
    std::shared_ptr<TaskState> _state;
};

struct FrameWait {
    std::shared_ptr<TaskState> task;
    Wait wait;

    bool await_ready() const { return wait.is_over; }
    void await_suspend(std::coroutine_handle<>) {
        if (task->pause()) tree().wait(task, std::move(wait.over));
    }
    void await_resume() const {}
};

template <class... Values> struct SignalWait {
    std::shared_ptr<TaskState> task;
    Signal<void(Values...)>& signal;
    std::optional<std::tuple<std::decay_t<Values>...>> told = {};

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<>) {
        if (!task->pause()) return;
        const auto heard = [this, call = std::make_shared<Call>(task)](Values... values) {
            if (call->task->done()) return;  // stopped, and `this` with it
            told.emplace(values...);
            std::exchange(call->task, nullptr)->go_on();
        };
        signal.connect_once({&task->owner, heard});
    }
    // What the signal tells: nothing, its value, or a tuple of its values.
    auto await_resume() {
        if constexpr (sizeof...(Values) == 1) return std::get<0>(*told);
        else if constexpr (sizeof...(Values) > 1) return *told;
    }

private:
    // Lives among the signal's handlers. If they go before the signal came, the wait ends too.
    struct Call {
        explicit Call(std::shared_ptr<TaskState> waiting) : task(std::move(waiting)) {}
        ~Call() {
            if (task) task->stop();
        }
        std::shared_ptr<TaskState> task;
    };
};

template <class Value> struct FutureWait {
    std::shared_ptr<TaskState> task;
    std::future<Value> future;

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<>) {
        const auto there = [this] { return future.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
        if (task->pause()) tree().wait(task, until(there).over);
    }
    Value await_resume() { return future.get(); }
};

struct Task::promise_type {
    template <class Owner, class... Arguments> explicit promise_type(Owner& owner, const Arguments&...)
        : state(std::make_shared<TaskState>(owner)) {
        state->coroutine = std::coroutine_handle<promise_type>::from_promise(*this);
        state->owner._tasks.push_back(state);
    }
    ~promise_type() {
        state->coroutine = nullptr;
        std::erase(state->owner._tasks, state);
    }

    Task get_return_object() { return Task(state); }
    std::suspend_never initial_suspend() const { return {}; }
    std::suspend_never final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() const {
        guarded([] { throw; });
    }

    FrameWait await_transform(Wait wait) { return {state, std::move(wait)}; }
    FrameWait await_transform(Task task) {
        return {state, until([=] { return task.done(); })};
    }
    template <class... Values> SignalWait<Values...> await_transform(Signal<void(Values...)>& signal) {
        return {state, signal};
    }
    template <class Value> FutureWait<Value> await_transform(std::future<Value> future) {
        return {state, std::move(future)};
    }

    std::shared_ptr<TaskState> state;
};

template <class T>
concept MayDangle = std::is_reference_v<T> || std::is_pointer_v<T> || std::same_as<T, std::string_view>;

template <class Owner, class... Parameters> struct std::coroutine_traits<Task, Owner, Parameters...> {
    static_assert(std::derived_from<std::remove_cvref_t<Owner>, Node>, "a Task is a member function of a node");
    static_assert(!(MayDangle<Parameters> || ...), "a Task outlives its call: take std::string, Ref<Node>, values");
    using promise_type = Task::promise_type;
};
