// The materials that everything in the world shares. What stands there takes the colour of the map's air, characters
// the light of the sun; see src/World/Sky/ambiente_kalvo.h for where both come from.
//
//     AmbienteKalvo::materiale_sfondo(*standard);               // changes it, and follows the air from now on
//     const auto own = AmbienteKalvo::shader_oggetto(standard); // makes another one of it, the same for everybody
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/scene/material.h"
#include "engine/scene/node3d.h"

// Remembers what was made for a key, for as long as somebody uses it.
template <class Key, class Value> class WeakCache {
public:
    std::shared_ptr<Value> find(const Key& key) {
        const auto known = _entries.find(key);
        if (known == _entries.end()) return nullptr;
        auto value = known->second.lock();
        if (!value) _entries.erase(known);
        return value;
    }
    void put(const Key& key, const std::shared_ptr<Value>& value) {
        _entries[key] = value;
        if (_entries.size() <= std::max<size_t>(256, 2 * _used)) return;
        std::erase_if(_entries, [](const auto& entry) { return entry.second.expired(); });
        _used = _entries.size();
    }
    size_t size() const { return _entries.size(); }
    size_t in_use() const {  // without those that only wait to be cleaned up
        return size_t(std::ranges::count_if(_entries, [](const auto& entry) { return !entry.second.expired(); }));
    }
    void clear() { _entries.clear(), _used = 0; }

private:
    std::unordered_map<Key, std::weak_ptr<Value>> _entries;
    size_t _used = 0;  // when it was last cleaned up
};

namespace AmbienteKalvo {

inline const std::string SHADER_PERSONAGGIO = "personaggio_kalvo";

// ---- Changing a material; null is left alone ----

void materiale_kalvo(const std::shared_ptr<StandardMaterial>& material);     // dull
void materiale_sfondo(const std::shared_ptr<StandardMaterial>& material);    // the one colour of all scenery
void registra_luce_sfondo(const std::shared_ptr<ShaderMaterial>& material);  // the same, as its `luce`

void imposta_colore_sfondo(Vec3 light);  // of all scenery, now and later
Vec3 colore_sfondo();

// ---- Making another one of it. What they don't know how to draw they give back as it is. ----

std::shared_ptr<Material> shader_oggetto(const std::shared_ptr<Material>& material, bool two_sided = true);
std::shared_ptr<Material> shader_personaggio(const std::shared_ptr<Material>& material);

// Of a character's material: the one that stands in the shadow (1) or in the sun (0).
std::shared_ptr<Material> variante_ombra(const std::shared_ptr<Material>& material, float in_shadow);
void aggiorna_ombra_sole(Node3D* actor, Node3D* model);

inline WeakCache<const Material*, ShaderMaterial> object_materials[2];  // one-sided, two-sided
inline WeakCache<const Material*, ShaderMaterial> character_materials;

}  // namespace AmbienteKalvo
