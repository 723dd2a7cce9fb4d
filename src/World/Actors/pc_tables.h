// The tables from which players' characters are put together; see pc_models.h.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/tree.h"
#include "engine/files/json.h"
#include "engine/scene/animation.h"
#include "engine/text/fill.h"

namespace PCModels {

struct Tables {
    Tables();

    Json races;       // by number: {"body", "base", "forme", "capelli", "armi"}
    Json armour;      // shapes by the armour's number
    Json weapons;     // paths by the weapon's number
    Json loose_hair;  // by model and mesh, the bone to which hair without bones of its own is fastened
    Json sashes;      // {"modelli", "scale", "osso"}
    std::map<int, std::shared_ptr<ClipLibrary>> clips = {};  // by race; null: it has none
    std::vector<std::string> errors = {};

    Json race(int number) const { return races[std::to_string(number)]; }
};
inline Tables& tables() { return tree().root().notes.get_or_add<Tables>(); }  // read when first asked for

template <class... Values> void report(std::string_view pattern, const Values&... values) {
    tables().errors.push_back(fill_text(pattern, values...));
    log_warning("[PCModels] %s", tables().errors.back());
}

}  // namespace PCModels
