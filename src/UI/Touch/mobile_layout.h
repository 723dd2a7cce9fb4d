// Where the player has put the controls for fingers. There are four groups of them; each stands in its usual place,
// moved by what he wants. The file mobile_ui.cfg keeps that, with whatever else he chooses there.
//
//     place += MobileLayout::scostamento_dentro("chat", {place, size}, safe_area(12));
//     MobileLayout::imposta("affect", "aperto", true);
#pragma once

#include <array>

#include "engine/core/tree.h"
#include "engine/files/settings.h"

namespace MobileLayout {

inline const std::string PERCORSO = "mobile_ui.cfg";
inline constexpr std::array<std::string_view, 4> GRUPPI = {"joystick", "azioni", "menu", "chat"};

struct Kept {  // read once, and shared by all
    Settings settings = Settings(PERCORSO);
};
inline Settings& kept() { return tree().root().notes.get_or_add<Kept>().settings; }

float unit();  // all sizes are multiples of this, so that thumbs reach as far on a larger screen
Vec2 scostamento(std::string_view gruppo);                               // how far he has moved it
Vec2 scostamento_dentro(std::string_view gruppo, Rect rect, Rect area);  // so that `rect`, its usual place, stays there

// ---- These last when salva() has been called ----
void imposta_scostamento(std::string_view gruppo, Vec2 scostamento);
void ripristina_layout();
void salva();

// ---- Anything else; it is written at once ----
template <class T> auto valore(std::string_view section, std::string_view key, const T& otherwise) {
    return kept().get(section, key, otherwise);
}
void imposta(std::string_view section, std::string_view key, const Json& value);

}  // namespace MobileLayout
