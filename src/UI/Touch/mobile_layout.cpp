/*
 * Keeps the offset of each group in the shared settings and limits it to an area on request. The
 * limit is never stored, so on a larger screen the player gets his full offset back.
 */
#include "src/UI/Touch/mobile_layout.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/ui/control.h"

namespace MobileLayout {

namespace {

constexpr std::string_view LAYOUT = "layout";

}  // namespace

// A height of 720 gives 80; the limits are reached at 504 and 1260.
float unit() { return std::clamp(screen.size.y / 9, 56.0f, 140.0f); }

Vec2 scostamento(std::string_view gruppo) { return valore(LAYOUT, gruppo, Vec2()); }

// What is too large for the area keeps its upper left corner there.
Vec2 scostamento_dentro(std::string_view gruppo, Rect rect, Rect area) {
    const Vec2 wanted = rect.position + scostamento(gruppo);
    return glm::max(area.position, glm::min(wanted, area.end() - rect.size)) - rect.position;
}

void imposta_scostamento(std::string_view gruppo, Vec2 scostamento) { kept().set(LAYOUT, gruppo, scostamento); }
void ripristina_layout() { kept().remove_section(LAYOUT); }
void salva() { kept().save_unsynced(); }

void imposta(std::string_view section, std::string_view key, const Json& value) {
    kept().set(section, key, value);
    salva();
}

}  // namespace MobileLayout
