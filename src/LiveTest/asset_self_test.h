// With --asset-selftest the client checks its content and what it makes of it, and ends: with 0 if all is well. Each
// check is a line in the log:
//
//     [ASSET-SELFTEST] OK   ui: minimap
//     [ASSET-SELFTEST] FAIL ui: cursor.png come Image null
#pragma once

#include "engine/core/wait.h"
#include "engine/scene/node3d.h"

class AssetSelfTest : public Node {
public:
    AssetSelfTest() : Node("AssetSelfTest") {}

private:
    void entered() override;
    Task run();
    void check_models();
    void check_materials();
    Task check_actors();
    Task check_terrain();
    Task check_map_objects();
    void check_interface_and_data();

    void check(bool passed, const std::string& text);

    int _ok = 0;
    int _ko = 0;
};
