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

    // Others may look after some of them meanwhile, see engine/scene/scenery.h.
    void join_list() {
        _place = _all.size();
        _all.push_back(this);
    }
    void leave_list() {
        _all[_place] = _all.back();
        _all[_place]->_place = _place;
        _all.pop_back();
        _place = NOWHERE;
    }

protected:
    Listed() { join_list(); }
    ~Listed() {
        if (_place != NOWHERE) leave_list();
    }

private:
    static constexpr size_t NOWHERE = ~size_t(0);
    size_t _place;
    static inline std::vector<Listed*> _all;
};
