#include "engine/scene/environment.h"

Environment* environment_of(const View3D* view) {
    for (Environment* environment : Listed<Environment>::all())
        if (environment->in_tree() && environment->visible && environment->shown_in() == view) return environment;
    return nullptr;
}
