/*
 * Turns model files into nodes and keeps the models that were read lately in a list on the tree's
 * root. load_scene() gets its model from model_at(), which answers from the list or else reads the
 * file, prunes its clips and appends it. Each request stamps the time of use, and pulisci_cache()
 * goes by that stamp.
 */
#include "src/Services/scene_cache.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/scene/model.h"
#include "src/Services/asset_io.h"

namespace {

struct CachedScene {
    std::shared_ptr<const Model> model;
    i64 used_at;
};
using SceneCache = std::vector<CachedScene>;  // the oldest first, however often they were used

SceneCache& cache() { return tree().root().notes.get_or_add<SceneCache>(); }

const std::string& path_of(const CachedScene& scene) { return scene.model->path; }

// Exporters leave clips that hold a single pose, or nothing.
void remove_placeholders(ClipLibrary& clips) {
    constexpr double MOMENT = 0.01;
    std::erase_if(clips.entries, [](const ClipLibrary::Entry& entry) {
        return entry.clip->length <= MOMENT && entry.clip->last_key() <= MOMENT;
    });
}

std::shared_ptr<const Model> model_at(const std::string& path) {
    SceneCache& scenes = cache();
    const auto known = std::ranges::find(scenes, path, path_of);
    if (known != scenes.end()) {
        known->used_at = platform.milliseconds();
        return known->model;
    }
    const Bytes file = AssetIO::read_bytes(path);
    const auto model = file.empty() ? nullptr : read_model(file, path);
    // Failures aren't kept, so a path that can't be read is tried again at each request.
    if (!model) return nullptr;
    if (model->clips) remove_placeholders(*model->clips);
    scenes.push_back({model, platform.milliseconds()});
    // The front is what was read first, even if it was used a moment ago. The new model stands at
    // the end and so stays.
    if (scenes.size() > AssetIO::MAX_SCENE_IN_CACHE) scenes.erase(scenes.begin());
    return model;
}

}  // namespace

std::unique_ptr<Node3D> AssetIO::load_scene(const std::string& path) {
    const auto model = model_at(path);
    return model ? model->instance() : nullptr;
}

void AssetIO::pulisci_cache() {
    constexpr i64 SCENA_ATTESA_MS = 30'000;
    constexpr int SCENE_PER_GIRO = 30;
    const i64 latest = platform.milliseconds() - SCENA_ATTESA_MS;
    int left = SCENE_PER_GIRO;
    // The budget is touched only for scenes that are old enough, since && stops before it
    // otherwise. Of 40 old ones, 30 go now and 10 at the next call.
    std::erase_if(cache(), [&](const CachedScene& scene) { return scene.used_at <= latest && left-- > 0; });
}

void AssetIO::dimentica_scena(const std::string& path) {
    std::erase_if(cache(), [&](const CachedScene& scene) { return path_of(scene) == path; });
}

void AssetIO::clear_cache() { cache().clear(); }
size_t AssetIO::scene_in_cache() { return cache().size(); }
