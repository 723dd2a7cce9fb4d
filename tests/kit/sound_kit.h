// Makes sounds, and listens to what comes out of the mixer.
#pragma once

#include <string>
#include <vector>

#include "engine/core/bytes.h"

struct Tone {
    double frequency = 440;
    double seconds = 1;
    double left = 0.25;  // how far it swings; the whole range is from -1 to 1
    double right = 0.25;
    int rate = 44100;
    int channels = 2;  // one channel has only the left part
};

// As a file: "wav", "wav8" (8 bits), "ogg" or "mp3".
Bytes tone_file(const std::string& kind, const Tone& tone);

// What the next seconds sound like.
struct Heard {
    std::vector<float> left;
    std::vector<float> right;
};
Heard hear(double seconds);

double swing(const std::vector<float>& signal, double frequency);  // how strong this one tone is in it
double peak(const std::vector<float>& signal);
double roughness(const std::vector<float>& signal);  // a click shows here: the sharpest bend between samples
