// Presets, single features and profiles of the picture, for developers who start the game with --dev-keys: F8 shows and
// hides it. What players set is in src/UI/Settings.
//
//     gc.add<GraphicsSettingsUI>(render);
#pragma once

#include "engine/core/input.h"
#include "engine/core/wait.h"
#include "engine/ui/controls.h"

class RenderConfig;

class GraphicsSettingsUI : public Layer, public RawInput {
public:
    explicit GraphicsSettingsUI(RenderConfig& render_config);

private:
    bool raw_key(const KeyEvent& event) override;
    void refresh();
    void export_json();
    void import_json();
    Task toast(std::string text);

    RenderConfig& _render;
    Ref<Panel> _panel;
    Ref<DropDown> _preset;
    Ref<Button> _corners, _dynamic;
    Ref<Column> _toasts;
};
