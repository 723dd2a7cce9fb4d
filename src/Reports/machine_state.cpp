/*
 * Gathers figures about memory, drawing, program versions and the device into Json objects for
 * reports. system() is the widest and takes in memoria() and render(), while versioni() stands by
 * itself and asks two services, either of which may be absent. Nothing is kept between calls, so
 * each one gives the state of its moment.
 */
#include "src/Reports/machine_state.h"

#include "engine/core/tree.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/render/card.h"
#include "engine/scene/view3d.h"
#include "engine/text/fill.h"
#include "engine/version.h"
#include "src/Reports/sessione_guardia.h"
#include "src/Updates/pacchetti.h"
#include "src/World/render_config.h"

namespace {

constexpr i64 MIB = 1 << 20;

// Zero or less counts as unknown and becomes -1; less than one MiB becomes 0, so the two can be
// told apart.
i64 or_unknown(i64 bytes) { return bytes > 0 ? bytes / MIB : -1; }

}  // namespace

Json MachineState::memoria() {
    const Memory memory = platform.memory();
    // Each figure is rounded down by itself: textures and buffers of 1.5 MiB each give 3 together,
    // but 1 and 1 apart.
    Json figures = {
        {"statica_mb", memory.in_use / MIB},
        {"statica_picco_mb", memory.peak / MIB},
        {"video_mb", (card_memory.textures + card_memory.buffers) / MIB},
        {"texture_mb", card_memory.textures / MIB},
        {"buffer_mb", card_memory.buffers / MIB},
        {"oggetti", Node::count() + card_memory.things},
        {"risorse", card_memory.things},
        {"nodi", Node::count()},
    };
    // Left out when it isn't known, so that nobody reads it as 0.
    if (memory.process > 0) figures.set("processo_mb", memory.process / MIB);
    return figures;
}

Json MachineState::render() { return RenderConfig::stato_render(&main_view); }

Json MachineState::versioni() {
    const auto* updater = service<Pacchetti>();
    const auto* guard = service<SessioneGuardia>();
    const bool updaters = updater && updater->base.size() > 0;
    // The updater's record goes first and the guard's second; with neither, the fields fall back
    // on their substitutes.
    const Json build = updaters ? updater->base : guard ? guard->versione_base : Json();
    // Gives a whole number as a number and anything else as the text passed in, so that "?" can't
    // be mistaken for a version 0.
    const auto number = [&build](const char* name, const char* unknown) {
        const std::optional<i64> known = build[name].whole();
        return known ? Json(*known) : Json(unknown);
    };
    Json versions = {
        {"motore", ENGINE_VERSION},
        {"apk", number("apk", platform.exported ? "?" : "sorgenti")},
        {"nome", build.get("nome", "")},
        {"progetto", build.get("progetto", "")},
        {"codice", updaters ? Json(updater->versione_codice()) : number("codice", "?")},
    };
    if (!updater) return versions;
    versions.set("codice_scaricato", updater->codice_montato.size() > 0);
    if (!updater->codice_motivo.empty()) versions.set("codice_non_usato", updater->codice_motivo);
    constexpr size_t ENOUGH = 12;
    Json packs = Json::object();
    // Twelve characters of a digest are enough to tell packs apart; a record without one gives an
    // empty text.
    for (const auto& [name, record] : updater->installati.entries())
        packs.set(name, record.get("sha256", "").substr(0, ENOUGH));
    versions.set("pacchetti", packs);
    return versions;
}

Json MachineState::system() {
    const Memory memory = platform.memory();
    // Taken once, so that the two figures repeated at the top level agree with those inside
    // "memoria".
    const Json figures = memoria();
    return {
        {"os", platform.system + " " + platform.system_version},
        {"model", platform.model},
        {"cpu", fill_text("%s (%d core)", platform.processor, platform.processors)},
        {"memory_mb", or_unknown(memory.machine)},
        {"memoria_libera_mb", or_unknown(memory.available)},
        {"memoria_gioco_mb", figures["statica_mb"]},
        {"memoria_video_mb", figures["video_mb"]},
        {"memoria", figures},
        {"memoria_android", Json::object()},
        {"gpu", platform.graphics_maker + " / " + platform.graphics_adapter},
        {"gpu_api", platform.graphics_driver},
        {"renderer", fill_text("%s (%s)", main_view.plain ? "plain" : "full", platform.graphics_driver)},
        {"render", render()},
        {"screen", fill_text("%dx%d", int(platform.screen_size.x), int(platform.screen_size.y))},
        {"spazio_libero_mb", or_unknown(user_data.free_space(""))},
        {"fps", platform.frames_per_second},
        {"lingua_sistema", platform.language},
    };
}
