// The main function of programs whose benchmarks draw.
//
//     GALLIUM_NOOP=1 build/play/many_bench  # what the engine itself costs: the driver draws nothing
#pragma once

#include <benchmark/benchmark.h>

#include <cstdlib>

#include "engine/files/resources.h"
#include "engine/platform/window.h"

int main(int count, char** arguments) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    resources.open();  // for the shaders
    const Window window("Measuring", {1280, 720});
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
