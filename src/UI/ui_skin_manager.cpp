/*
 * Puts pictures from the UI folder on controls that already exist. Every picture goes through
 * get_texture(), and where it gives none, the control keeps the look it had.
 */
#include "src/UI/ui_skin_manager.h"

#include "src/Services/asset_io.h"

namespace {

const std::string UI_TEX_PATH = "Assets/Textures/UI/";
const std::string BOARD = "public/board_back/boardback_centerimg.png";
constexpr float RIM = 16;

}  // namespace

Picture UISkinManager::get_texture(const std::string& relative_path) const {
    const std::string path = UI_TEX_PATH + relative_path;
    // An empty Picture counts as false, which is what the callers test for.
    return AssetIO::exists(path) ? Picture(path) : Picture();
}

std::vector<std::string> UISkinManager::get_available_categories() const { return AssetIO::list_subdirs(UI_TEX_PATH); }

BoxStyle UISkinManager::create_window_stylebox() const {
    const Picture board = get_texture(BOARD);
    return board ? BoxStyle{.padding = {10, 8}, .picture = board, .kept = RIM} : BoxStyle();
}

Panel* UISkinManager::create_window_border(Control& parent) const {
    BoxStyle style = create_window_stylebox();
    if (!style.picture) return nullptr;
    style.padding = {};
    // The parent owns the new panel; the caller gets a plain pointer, or null without a picture.
    // It is drawn behind the parent and takes no clicks.
    Panel& border = parent.add(panel{.pointer = Pointer::ignore, .style = style});
    border.behind_parent = true;
    return &border;
}

void UISkinManager::skin_button(Button& button, const std::string& size) const {
    if (size != "large" && size != "small") return;
    // Works on a copy of the present style, so a state without a picture of its own keeps its
    // look.
    ButtonStyle style = button.style;
    const auto put = [&](ButtonStyle::Look& look, int state) {
        const Picture picture = get_texture(fill_text("public/%s_button_%02d.png", size, state));
        if (picture) look.box = {.picture = picture};
    };
    put(style.normal, 1);
    put(style.hover, 2);
    put(style.pressed, 3);
    button.style = style;
}

void UISkinManager::skin_slot(Panel& panel) const {
    if (const Picture slot = get_texture("public/parameter_slot_05.png")) panel.style = BoxStyle{.picture = slot};
}

void UISkinManager::skin_window(Control& window) const {
    // A window that is itself a panel is skinned directly, otherwise a panel among its children.
    auto* skinned = dynamic_cast<Panel*>(&window);
    if (!skinned) skinned = window.child<Panel>();
    const BoxStyle style = create_window_stylebox();
    if (skinned && style.picture) skinned->style = style;
}
