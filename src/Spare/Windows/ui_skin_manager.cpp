/*
 * Loads pictures from one folder and makes styles of them for controls that already exist, or
 * whole descriptions of a panel and a close button. create_window_stylebox() serves both borders
 * and windows, and its empty picture is the sign by which both leave off. The two functions at the
 * end stand apart from the class and fall back to plain colours or a letter.
 */
#include "src/Spare/Windows/ui_skin_manager.h"

#include "src/Services/asset_io.h"

namespace {

// Paths are appended without a separator, so the slash at the end must stay.
const std::string UI_TEX_PATH = "Assets/Textures/UI/";
const std::string BOARD = "public/board_back/boardback_centerimg.png";
constexpr float RIM = 16;

}  // namespace

Picture UISkinManager::get_texture(const std::string& relative_path) const {
    return AssetIO::picture(UI_TEX_PATH + relative_path);
}

std::vector<std::string> UISkinManager::get_available_categories() const { return AssetIO::list_subdirs(UI_TEX_PATH); }

BoxStyle UISkinManager::create_window_stylebox() const {
    const Picture board = get_texture(BOARD);
    return board ? BoxStyle{.padding = {10, 8}, .picture = board, .kept = RIM} : BoxStyle();
}

Panel* UISkinManager::create_window_border(Control& parent) const {
    BoxStyle style = create_window_stylebox();
    if (!style.picture) return nullptr;
    // The border gets no contents of its own, so it needs none of the window style's padding.
    style.padding = {};
    Panel& border = parent.add(panel{.pointer = Pointer::ignore, .style = style});
    border.behind_parent = true;
    return &border;
}

void UISkinManager::skin_button(Button& button, const std::string& size) const {
    if (size != "large" && size != "small") return;
    ButtonStyle style = button.style;
    // Each look is changed on its own: where public/large_button_02.png is lacking, hover keeps
    // its old box. The text colour stays, and the disabled look isn't touched.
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
    auto* skinned = dynamic_cast<Panel*>(&window);
    // Still null when the window holds no panel; the test below covers that.
    if (!skinned) skinned = window.child<Panel>();
    const BoxStyle style = create_window_stylebox();
    if (skinned && style.picture) skinned->style = style;
}

panel make_kalvo2_panel(Vec2 size, Vec2 offset) {
    const std::string folder = UI_TEX_PATH + "public/board_back/";
    BoxStyle style = {
        .fill = {0.08f, 0.06f, 0.04f, 0.95f},
        .border = {0.55f, 0.42f, 0.15f, 0.9f},
        .border_width = 2,
        .radius = 3,
        .padding = {8, 6},
    };
    if (AssetIO::exists(UI_TEX_PATH + BOARD)) {
        style.picture = UI_TEX_PATH + BOARD;
        // Measured from the corner pictures themselves, so that kept follows them when they are
        // redrawn in another size.
        const Vec2 near = Picture(folder + "boardback_mainboxlefttop.png").size();
        const Vec2 far = Picture(folder + "boardback_mainboxrightbottom.png").size();
        style.kept = {near.x, near.y, far.x, far.y};
    }
    return {.name = "WindowPanel", .place = top_left(offset), .min_size = size, .style = style};
}

// Neither version says what a press does; whoever adds the button connects that.
button make_close_button() {
    const std::string folder = UI_TEX_PATH + "ishop/";
    if (AssetIO::exists(folder + "close_0.png"))
        return {
            .name = "CloseButton",
            .place = pinned({1, 0}, {-4, 2}),
            .style = picture_looks(folder + "close_0.png", folder + "close_1.png", folder + "close_2.png"),
        };
    return {.name = "CloseButton", .place = pinned({1, 0}, {-4, 1}), .text = "X", .style = theme.flat_button};
}
