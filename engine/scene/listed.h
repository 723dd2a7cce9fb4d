// Keeps count of all objects of a kind, so that nobody has to search the tree for them in every frame.
//
//     class Camera : public Node3D, public Listed<Camera>
//     for (Camera* camera : Listed<Camera>::all()) ...  // in no order
#pragma once

#include <cstddef>
#include <vector>

template <class T> class Listed {
public:
    Listed(const Listed&) = delete;
    Listed& operator=(const Listed&) = delete;

    static std::vector<T*> all() {
        std::vector<T*> objects;
        objects.reserve(_all.size());
        for (Listed* one : _all) objects.push_back(static_cast<T*>(one));
        return objects;
    }

protected:
    Listed() : _place(_all.size()) { _all.push_back(this); }
    ~Listed() {
        _all[_place] = _all.back();
        _all[_place]->_place = _place;
        _all.pop_back();
    }

private:
    size_t _place;
    static inline std::vector<Listed*> _all;
};
