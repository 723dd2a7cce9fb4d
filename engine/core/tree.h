// The one tree of nodes, and its time.
#pragma once

#include <deque>
#include <functional>
#include <mutex>
#include <vector>

#include "engine/core/input.h"
#include "engine/core/node.h"
#include "engine/core/numbers.h"
#include "engine/core/signal.h"

class Tree {
public:
    Tree();
    ~Tree();

    Node& root() { return *_root; }
    Input input;
    Signal<void(Node& node)> node_added;  // any node, anywhere
    Signal<> frame_drawn;                 // the picture of this frame is finished

    // What happens to the program as a whole.
    Signal<> close_requested;  // by the window's cross, Ctrl+C or the system; the game ends after this frame
    Signal<> went_to_background;
    Signal<> came_to_foreground;
    Signal<> lost_focus;
    Signal<> gained_focus;

    bool paused = false;  // nodes stand still, unless they go on WhilePaused

    // What the whole game leans on, right below the root. All are made before the first enters the tree; they
    // enter in this order, and are found by service<Locale>().
    template <class... Services> void add_services() { enter_together({&put<Services>()...}); }

    // One frame: waits, updates, work left for the end of the frame, memory of freed nodes.
    void frame(double delta);
    double now() const { return _now; }
    i64 frame_number() const { return _frame_number; }

    void post(std::function<void()> work);  // from any thread: runs on the main thread at the frame's end

    // What co_await asks for: `over` is asked once a frame from the next one on.
    void wait(std::shared_ptr<TaskState> task, std::function<bool(double delta)> over);

private:
    friend class Node;

    struct Updating {
        Ref<Node> node;
        EveryFrame* ability;
        bool before(const Updating& other) const;
    };
    struct Waiting {
        std::shared_ptr<TaskState> task;
        std::function<bool(double delta)> over;
    };

    template <class Service> Service& put() {
        auto service = std::make_unique<Service>();
        Service& made = *service;
        _root->put(std::move(service));
        return made;
    }
    void enter_together(const std::vector<Node*>& nodes);
    void ask_waits(double delta);
    void sort_updates();
    void update_nodes(double delta);
    void run_posted();
    void empty_graveyard();
    void node_entered(Node& node);

    std::unique_ptr<Node> _root;
    double _now = 0;
    i64 _frame_number = 0;
    std::deque<Waiting> _waits;      // a deque, because waits begin while others are asked
    std::vector<Updating> _updates;  // in the order in which they are called
    std::vector<Updating> _new_updates;
    std::vector<std::unique_ptr<Node>> _graveyard;
    std::mutex _posted_lock;
    std::vector<std::function<void()>> _posted;
    bool _updates_sorted = true;
};

Tree& tree();
inline double now() { return tree().now(); }  // seconds since the start, the same for the whole frame

// The global service of that kind, or null where there is none: `if (auto* audio = service<AudioManager>())`
template <class Service> Service* service() {
    static Ref<Service> known;
    if (!known) known = tree().root().child<Service>();
    return known;
}
