// What others want to remember about an object that isn't theirs: one value of each type.
//
//     struct Muted {};
//     button.notes.set(Muted{});
//     if (node.notes.get<Muted>()) return;
#pragma once

#include <any>
#include <vector>

class Notes {
public:
    template <class T> T& set(T value) {
        if (T* known = get<T>()) return *known = std::move(value);
        return *std::any_cast<T>(&_values.emplace_back(std::move(value)));
    }
    template <class T> T* get() {
        for (std::any& value : _values)
            if (T* found = std::any_cast<T>(&value)) return found;
        return nullptr;
    }
    template <class T> T& get_or_add() {
        T* known = get<T>();
        return known ? *known : set(T());
    }
    template <class T> const T* get() const { return const_cast<Notes*>(this)->get<T>(); }
    template <class T> void remove() {
        std::erase_if(_values, [](const std::any& value) { return std::any_cast<T>(&value) != nullptr; });
    }

private:
    std::vector<std::any> _values;
};
