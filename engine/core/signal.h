// Signals: a node tells that something happened, others react.
//
//     Signal<void(int slot, int count)> item_bought;             // in the class that tells
//     shop.item_bought.connect(this, &Commerce::buy);            // a method of this node, or
//     shop.item_bought.connect(this, [this](int, int) { ... });  // a lambda of this node
//     item_bought.emit(_selected_slot, 1);
//
// Every handler belongs to a node and is never called once that node is freed.
#pragma once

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

// Who hears a signal, whatever it tells: there are hundreds of signals, and this part of them is compiled once.
class Hearers {
public:
    void disconnect(const Node* owner);  // all that belongs to this node
    bool is_heard() const;
    bool is_heard_by(const Node* owner) const;

protected:
    struct Hearer {
        Hearer(Node* handler_owner, bool only_once) : owner(handler_owner), once(only_once) {}
        virtual ~Hearer() = default;
        bool wanted() const { return owner && !done; }

        Ref<Node> owner;
        bool once;
        bool done = false;
    };

    Hearers() = default;
    Hearers(Hearers&&) = default;
    void add(std::shared_ptr<Hearer> hearer);

    std::shared_ptr<std::vector<std::shared_ptr<Hearer>>> _hearers;
};

template <class Signature = void()> class Signal;

template <class... Values> class Signal<void(Values...)> : public Hearers {
public:
    Signal() = default;
    template <class Owner, class Function, class... Bound>
    Signal(Owner* owner, Function function, Bound... bound) {  // button{.pressed = {this, &ShopUI::_on_buy}}
        connect(owner, function, bound...);
    }
    Signal(Signal&&) = default;

    template <class... Binding>  // what a Callback is made of, or a Callback
    void connect(Binding... binding) {
        add(std::make_shared<Handler>(Callback<void(Values...)>(std::move(binding)...), false));
    }
    void connect_once(Callback<void(Values...)> callback) { add(std::make_shared<Handler>(std::move(callback), true)); }

    // Calls everybody who is connected now and still lives when the turn comes. Handlers may connect,
    // free their own node, or free the node that this signal belongs to.
    void emit(Values... values) const {
        const auto hearers = _hearers;  // stays as it is, even if `this` doesn't
        if (!hearers) return;
        for (const auto& hearer : *hearers) {
            if (!hearer->wanted()) continue;
            hearer->done = hearer->once;
            guarded([&] { static_cast<const Handler&>(*hearer).callback(values...); });
        }
    }

private:
    struct Handler : Hearer {
        Handler(Callback<void(Values...)> to_call, bool only_once)
            : Hearer(to_call ? to_call.owner() : nullptr, only_once), callback(std::move(to_call)) {}
        Callback<void(Values...)> callback;
    };
};
