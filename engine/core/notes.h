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
        _notes.push_back({&KIND<T>, std::move(value)});
        return *std::any_cast<T>(&_notes.back().value);
    }
    template <class T> T* get() {
        for (Note& note : _notes)
            if (note.kind == &KIND<T>) return std::any_cast<T>(&note.value);
        return nullptr;
    }
    template <class T> T& get_or_add() {
        T* known = get<T>();
        return known ? *known : set(T());
    }
    template <class T> const T* get() const { return const_cast<Notes*>(this)->get<T>(); }
    template <class T> void remove() {
        std::erase_if(_notes, [](const Note& note) { return note.kind == &KIND<T>; });
    }

private:
    template <class T> static inline const char KIND = 0;  // its address stands for the type, and is quickly compared
    struct Note {
        const char* kind;
        std::any value;
    };
    std::vector<Note> _notes;
};
