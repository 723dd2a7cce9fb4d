// Signals: a node tells that something happened, others react.
//
//     Signal<void(int slot, int count)> item_bought;             // in the class that tells
//     shop.item_bought.connect(this, &Commerce::buy);            // a method of this node, or
//     shop.item_bought.connect(this, [this](int, int) { ... });  // a lambda of this node
//     item_bought.emit(_selected_slot, 1);
//
// Every handler belongs to a node and is never called once that node is freed.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/node.h"

// A function that belongs to a node: `{this, &ShopUI::_on_buy}`. Further values are handed over first:
// `{this, &ShopUI::_on_slot_clicked, cell}`. Calling it once the node is freed does nothing.
template <class Signature = void()> class Callback;

template <class... Values> class Callback<void(Values...)> {
public:
    Callback() = default;
    template <std::derived_from<Node> Owner, class Function, class... Bound>
    Callback(Owner* owner, Function function, Bound... bound) : _owner(owner) {
        const auto bind = [&] {
            if constexpr (std::is_member_pointer_v<Function>) return std::bind_front(function, owner, bound...);
            else return std::bind_front(function, bound...);
        };
        constexpr bool fits = std::is_invocable_v<decltype(bind()), Values...>;
        static_assert(fits, "this handler doesn't take what the signal tells");
        _function = bind();
    }

    template <std::derived_from<Node> Owner, class... Binding> Callback(const Ref<Owner>& owner, Binding... binding)
        : Callback(static_cast<Owner*>(owner), std::move(binding)...) {}

    explicit operator bool() const { return _function && _owner; }
    Node* owner() const { return _owner; }
    void operator()(Values... values) const {
        if (*this) _function(values...);
    }

private:
    Ref<Node> _owner;
    std::function<void(Values...)> _function;
};

template <class Signature = void()> class Signal;

template <class... Values> class Signal<void(Values...)> {
public:
    Signal() = default;
    template <class Owner, class Function, class... Bound>
    Signal(Owner* owner, Function function, Bound... bound) {  // button{.pressed = {this, &ShopUI::_on_buy}}
        connect(owner, function, bound...);
    }
    Signal(Signal&&) = default;

    template <class... Binding>  // what a Callback is made of, or a Callback
    void connect(Binding... binding) {
        add({Handler(std::move(binding)...), false});
    }
    void connect_once(Callback<void(Values...)> handler) { add({std::move(handler), true}); }

    void disconnect(const Node* owner) {  // all that belongs to this node
        if (!_entries) return;
        for (const auto& entry : *_entries)
            if (entry->handler.owner() == owner) entry->done = true;
    }

    bool is_heard() const {
        return _entries && std::ranges::any_of(*_entries, [](const auto& entry) { return entry->wanted(); });
    }
    bool is_heard_by(const Node* owner) const {
        return _entries && std::ranges::any_of(*_entries, [owner](const auto& entry) {
                   return entry->wanted() && entry->handler.owner() == owner;
               });
    }

    // Calls everybody who is connected now and still lives when the turn comes. Handlers may connect,
    // free their own node, or free the node that this signal belongs to.
    void emit(Values... values) const {
        const auto entries = _entries;  // stays as it is, even if `this` doesn't
        if (!entries) return;
        for (const auto& entry : *entries) {
            if (!entry->wanted()) continue;
            entry->done = entry->once;
            guarded([&] { entry->handler(values...); });
        }
    }

private:
    using Handler = Callback<void(Values...)>;
    struct Entry {
        Handler handler;
        bool once;
        bool done = false;
        bool wanted() const { return handler && !done; }
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;

    void add(Entry entry) {
        if (!_entries) _entries = std::make_shared<Entries>();
        if (_entries.use_count() > 1) _entries = std::make_shared<Entries>(*_entries);  // an emit is using this one
        std::erase_if(*_entries, [](const auto& known) { return !known->wanted(); });
        _entries->push_back(std::make_shared<Entry>(std::move(entry)));
    }

    std::shared_ptr<Entries> _entries;
};
