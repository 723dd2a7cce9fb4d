#include "engine/scene/material.h"

const Material& plain_material() {
    static const StandardMaterial plain;
    return plain;
}
