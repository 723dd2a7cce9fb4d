/*
 * Compares the live camera and its controller with reference values and gives back a line of text
 * for each that differs, writing the same lines to the log. It only reads and sets nothing back.
 * The controller is searched for from the root of the tree on each call, so the result holds for
 * that moment.
 */
#include "src/Spare/graphics_reference.h"

#include <cmath>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "src/World/Player/camera3d_controller.h"

std::vector<std::string> GraphicsReference::validate() {
    constexpr float TOLERANCE = 0.01f;
    std::vector<std::string> differences;
    if (const auto* controller = tree().root().descendant<Camera3DController>()) {
        // May be null. The three camera values then read -1, which is far from 30, 1 and 150, so
        // all three are reported.
        const Camera* camera = controller->get_camera();
        const struct {
            const char* name;
            float present, wanted;
        } checks[] = {
            {"Camera FOV", camera ? camera->field_of_view : -1, 30},
            {"Camera near", camera ? camera->near : -1, 1},
            {"Camera far", camera ? camera->far : -1, 150},
            {"Camera distanza_min", controller->distanza_min, Camera3DController::DISTANZA_MIN},
            {"Camera distanza_max", controller->distanza_max, Camera3DController::DISTANZA_MAX_VICINA},
            {"Camera distanza_zoom", controller->distanza_zoom, Camera3DController::DISTANZA_INIZIALE},
            {"Camera pitch limite", Camera3DController::PITCH_LIMITE, 80},
        };
        // A field of view of 30.005 passes, 30.02 is reported. Two decimals in the text are enough
        // to show such a gap.
        for (const auto& [name, present, wanted] : checks)
            if (std::abs(present - wanted) > TOLERANCE)
                differences.push_back(fill_text("%s: attuale=%.2f, riferimento=%.2f", name, present, wanted));
    } else {
        // Counts as a difference, so an empty result can't come from a missing controller.
        differences.emplace_back("Camera3DController non trovato nel tree");
    }

    log_line("=== GRAPHICS VALIDATION ===");
    if (differences.empty()) log_line("[OK] nessuna discrepanza");
    else log_line("[WARN] %d discrepanze trovate:", differences.size());
    for (const std::string& difference : differences) log_line("  - %s", difference);
    log_line("===========================");
    return differences;
}
