// Nodes: everything in the game that has a place, a name and a life.
//
// A parent owns its children. Everybody else holds a `Ref` to what may be freed, and a reference to what
// lives at least as long as oneself.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/notes.h"
#include "engine/core/numbers.h"

class Input;
class Task;
class Tree;
struct TaskState;

[[noreturn]] void throw_gone(const std::type_info& type);

// What a node can be made from: `label{.text = "Hello"}`, see engine/ui/controls.h.
template <class D>
concept Description = std::is_aggregate_v<D> && requires {
    typename D::Described;
};

// Refers to a node that others may free. From that moment it reads as null, everywhere:
//     if (GameHUD* hud = gc.game_hud) hud->hide_target();
// Calling through a null one throws: the running handler ends with a line in the log, the game goes on.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(T* node) : _node(node), _alive(node ? node->alive_mark() : nullptr) {}
    Ref(T& node) : Ref(&node) {}
    template <std::derived_from<T> N> Ref(const Ref<N>& node) : Ref(static_cast<N*>(node)) {}

    operator T*() const { return _alive && *_alive ? _node : nullptr; }
    T* operator->() const {
        if (T* node = *this) return node;
        throw_gone(typeid(T));
    }
    T& operator*() const { return *operator->(); }

    // In a window's tree: `_buy = button{...}` puts the button there, and `_buy` refers to it.
    template <std::derived_from<T> N> [[nodiscard]] std::unique_ptr<N> operator=(std::unique_ptr<N> node) {
        *this = Ref(node.get());
        return node;
    }
    template <Description D> [[nodiscard]] auto operator=(D description) { return *this = std::move(description)(); }

private:
    T* _node = nullptr;
    std::shared_ptr<const bool> _alive;
};

// ---- Abilities: what a node can do stands in the first line of its class ----

// Called once a frame, parents before their children.
class EveryFrame {
public:
    virtual void update(double delta) = 0;             // seconds since the last frame
    virtual int update_priority() const { return 0; }  // lower ones run earlier
    bool updating = true;                              // false: left out until it is true again

protected:
    ~EveryFrame() = default;
};

// Goes on while the tree is paused, with everything below it.
class WhilePaused {};

class Node {
public:
    Node() : Node("") {}
    explicit Node(std::string node_name);
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    std::string name;
    Notes notes;
    std::string kind() const;  // the name of its class, "ShopUI"

    template <class T, class... Arguments> T& add(Arguments&&... arguments) {  // layer.add<ShopUI>()
        return add(std::make_unique<T>(std::forward<Arguments>(arguments)...));
    }
    template <std::derived_from<Node> T> T& add(std::unique_ptr<T> node) {
        T& child = *node;
        attach(std::move(node));
        return child;
    }
    template <Description D> auto& add(D description) {  // column.add(label{.text = "Hello"})
        return add(std::move(description)());
    }
    template <class T> void add(std::vector<T> several) {  // see each() in engine/ui/controls.h
        for (T& one : several) add(std::move(one));
    }

    // The node is gone at once for everybody: out of the tree, its Refs empty, its handlers and waits never
    // called again. Its memory stays until the end of the frame, so a handler may free its own node.
    void free();
    void free_at_frame_end();  // until then it stays where it is, and is still drawn
    bool freed() const { return !*_alive; }

    void move_to(Node& new_parent);
    void move_to_end();  // after its siblings: drawn above them

    Node* parent() const { return _parent; }
    bool in_tree() const { return _in_tree; }
    bool paused() const;
    bool before(const Node& other) const;  // in the whole tree: parents, then their children; later ones lie above

    // Copies, so free and move nodes as you like while you walk. Descendants: parents before their children.
    template <class T = Node> std::vector<T*> children() const { return collect(std::vector<T*>(), false); }
    template <class T = Node> std::vector<T*> descendants() const { return collect(std::vector<T*>(), true); }
    // The first of that kind and name, or null. Without a name: the first of that kind.
    template <class T = Node> T* child(std::string_view wanted = "") const {
        return dynamic_cast<T*>(find_child(wanted, is_a<T>));
    }
    template <class T = Node> T* descendant(std::string_view wanted = "") const {
        return dynamic_cast<T*>(find_descendant(wanted, is_a<T>));
    }
    // Down a path of names: gc.at<Camera>("WorldManager/Camera3DController")
    template <class T = Node> T* at(std::string_view path) const { return dynamic_cast<T*>(find_at(path)); }
    template <class T> T* ancestor() const {  // the nearest
        for (Node* node = _parent; node; node = node->_parent)
            if (T* match = dynamic_cast<T*>(node)) return match;
        return nullptr;
    }

    // These three end with the node; see engine/core/wait.h.
    void at_frame_end(std::function<void()> work);
    Task after(double seconds, std::function<void()> work);
    Task every(double seconds, std::function<void()> work);

    std::shared_ptr<const bool> alive_mark() const { return _alive; }
    static int count();  // nodes that exist, in the tree or not

protected:
    virtual void entered() {}  // now in the tree, as are its parents and children
    virtual void leaving() {}  // about to leave it
    virtual void parent_changed() {}
    virtual void children_changed() {}

private:
    friend class Task;
    friend class Tree;

    using Test = bool (*)(const Node& node);
    template <class T> static bool is_a(const Node& node) {
        const auto* match = dynamic_cast<const T*>(&node);
        return match;
    }
    Node* find_child(std::string_view wanted, Test fits) const;
    Node* find_descendant(std::string_view wanted, Test fits) const;
    Node* find_at(std::string_view path) const;

    template <class T> std::vector<T*> collect(std::vector<T*> found, bool deep) const {
        for (const auto& child : _children) {
            if (T* match = dynamic_cast<T*>(child.get())) found.push_back(match);
            if (deep) found = child->collect(std::move(found), true);
        }
        return found;
    }

    void put(std::unique_ptr<Node> child);  // among the children, without entering the tree
    void attach(std::unique_ptr<Node> child);
    std::unique_ptr<Node> detach();
    void enter();
    void leave();
    void mark_freed();
    void stop_tasks();

    Node* _parent = nullptr;
    std::vector<std::unique_ptr<Node>> _children;
    std::shared_ptr<bool> _alive = std::make_shared<bool>(true);
    std::vector<std::shared_ptr<TaskState>> _tasks;
    bool _in_tree = false;
    bool _known = false;  // the tree knows its abilities
    u64 _came = 0;        // the later it came to its parent, the higher; so it stands for its place among its siblings
};
