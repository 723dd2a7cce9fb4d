/*
 * Keeps nodes in a tree of owners and takes them through entering, moving and leaving. put() links
 * a node in and detach() hands its ownership back; enter() and leave() walk the subtree and call
 * the hooks. Freeing runs through leave(), detach(), the tree's graveyard and mark_freed(), in
 * that order. Hooks may themselves free or move nodes, so _parent and _in_tree are checked again
 * after they ran.
 */
#include "engine/core/node.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/core/wait.h"

namespace {

int nodes = 0;

std::string class_name(const std::type_info& type) {
    char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    const std::string full = readable ? readable : type.name();
    std::free(readable);
    // Without a colon rfind() gives npos, and npos + 1 wraps to 0, so the whole name is kept.
    return full.substr(full.rfind(':') + 1);  // without its namespaces
}

}  // namespace

void throw_gone(const std::type_info& type) { throw std::logic_error("used a " + class_name(type) + " that is gone"); }

Node::Node(std::string node_name) : name(std::move(node_name)) { ++nodes; }

Node::~Node() {
    *_alive = false;
    stop_tasks();
    --nodes;
}

int Node::count() { return nodes; }

std::string Node::kind() const { return class_name(typeid(*this)); }

bool Node::before(const Node& other) const {
    const auto depth = [](const Node* node) {
        int count = 0;
        for (; node->_parent; node = node->_parent) ++count;
        return count;
    };
    const int own_depth = depth(this), other_depth = depth(&other);
    const Node* mine = this;
    const Node* its = &other;
    for (int level = own_depth; level > other_depth; --level) mine = mine->_parent;
    for (int level = other_depth; level > own_depth; --level) its = its->_parent;
    // With own depth 3 and other depth 1, mine has climbed two levels. If it landed on the other
    // node, that one is an ancestor, and 3 < 1 gives false. Equal nodes give false too, as sorting
    // requires.
    if (mine == its) return own_depth < other_depth;
    while (mine->_parent != its->_parent) {
        mine = mine->_parent;
        its = its->_parent;
    }
    return mine->_came < its->_came;
}

bool Node::paused() const {
    return tree().paused && !dynamic_cast<const WhilePaused*>(this) && !ancestor<WhilePaused>();
}

// ---- Finding ----

Node* Node::find_child(std::string_view wanted, Test fits) const {
    for (const auto& child : _children)
        if ((wanted.empty() || child->name == wanted) && fits(*child)) return child.get();
    return nullptr;
}

Node* Node::find_descendant(std::string_view wanted, Test fits) const {
    for (const auto& child : _children) {
        if ((wanted.empty() || child->name == wanted) && fits(*child)) return child.get();
        if (Node* found = child->find_descendant(wanted, fits)) return found;
    }
    return nullptr;
}

Node* Node::find_at(std::string_view path) const {
    // For "A/B" end is 1: child A is found and looks for "B" itself. Without a slash npos is cut
    // to the size, and the search ends with this child.
    const size_t end = std::min(path.find('/'), path.size());
    Node* next = find_child(path.substr(0, end), is_a<Node>);
    return next && end < path.size() ? next->find_at(path.substr(end + 1)) : next;
}

// ---- Later ----

void Node::at_frame_end(std::function<void()> work) {
    tree().post([self = Ref<Node>(this), work = std::move(work)] {
        if (self) work();
    });
}

Task Node::after(double duration, std::function<void()> work) {
    co_await seconds(duration);
    work();
}

Task Node::every(double period, std::function<void()> work) {
    while (true) {
        co_await seconds(period);
        guarded(work);
    }
}

// ---- Coming, moving and going ----

void Node::free() {
    if (freed()) return;
    if (!_parent) throw std::logic_error("a node without a parent belongs to whoever made it: " + name);
    leave();
    if (!_parent) return;  // its own leaving() has freed it
    tree()._graveyard.push_back(detach());
    // Comes last, so that leaving(), parent_changed() and children_changed() still ran with
    // working Refs. The graveyard owns the node by now, which keeps `this` valid.
    mark_freed();
}

void Node::free_at_frame_end() {
    at_frame_end([this] { free(); });
}

void Node::move_to(Node& new_parent) {
    // Starts at the new parent itself. A cycle would own itself, and every walk up through _parent
    // would go on forever.
    for (const Node* node = &new_parent; node; node = node->_parent)
        if (node == this) throw std::logic_error("a node can't move into itself: " + name);
    if (!_parent || new_parent.freed()) throw std::logic_error("can't move " + name);
    // Within the tree a move calls neither leaving() nor entered(); attach() only has the updates
    // sorted again.
    if (!new_parent._in_tree) leave();
    if (_parent) new_parent.attach(detach());  // its own leaving() may have freed it
}

void Node::move_to_end() {
    if (_parent && _parent->_children.back().get() != this) _parent->attach(detach());
}

void Node::put(std::unique_ptr<Node> child) {
    static u64 last = 0;
    child->_parent = this;
    child->_came = ++last;
    _children.push_back(std::move(child));
    _children.back()->parent_changed();
    children_changed();
}

void Node::attach(std::unique_ptr<Node> child) {
    Node& node = *child;
    put(std::move(child));
    if (!_in_tree) return;
    if (node._in_tree) tree()._updates_sorted = false;  // it only moved
    else node.enter();
}

std::unique_ptr<Node> Node::detach() {
    Node& parent = *std::exchange(_parent, nullptr);
    const auto place = std::ranges::find(parent._children, this, &std::unique_ptr<Node>::get);
    std::unique_ptr<Node> self = std::move(*place);
    parent._children.erase(place);
    parent_changed();
    parent.children_changed();
    return self;
}

void Node::enter() {
    _in_tree = true;
    tree().node_entered(*this);
    // The list is a copy, and a sibling's entered() may have freed or moved this child. A freed
    // one is still readable in the graveyard, with a null _parent.
    for (Node* child : children())
        if (child->_parent == this && !child->_in_tree) child->enter();
    if (_in_tree) guarded([this] { entered(); });
    if (_in_tree) tree().node_added.emit(*this);
}

void Node::leave() {
    if (!_in_tree) return;
    // Cleared before the hooks run: a free() from within leaving() then finds nothing left to
    // leave and goes straight on to detach().
    _in_tree = false;
    for (Node* child : children()) child->leave();
    guarded([this] { leaving(); });
}

void Node::mark_freed() {
    *_alive = false;
    for (const auto& child : _children) child->mark_freed();
}

void Node::stop_tasks() {
    // Stopping may destroy a coroutine with its locals, so the list is emptied first and can't
    // change under the loop.
    for (const auto& task : std::exchange(_tasks, {})) task->stop();
    for (const auto& child : _children) child->stop_tasks();
}
