/*
 * Cuts the pointer pictures out of one sheet and gives the platform the one that fits the current
 * kind. _load_cursors fills the table of pictures; set_cursor may be called before it, as the kind
 * is remembered and shown once the sheet is read. Clicks are answered separately, with a ring on a
 * layer of its own that removes itself.
 */
#include "src/Services/cursor_manager.h"

#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "engine/ui/boxes.h"
#include "src/Services/asset_io.h"

namespace {

const std::string CURSOR_PATH = "Assets/Textures/UI/cursor.png";

// A piece of the sheet: x and y are its upper left corner in pixels, and `tip` is counted from
// that corner.
struct Cell {
    CursorType kind;
    int x, y;
    int size = 32;
    Vec2 tip = {};  // the pixel with which it points
};
constexpr Vec2 MIDDLE = {16, 16};
// show() finds the tip by using the kind as an index, so the rows must stand in the order of the
// CursorType values. A row in the wrong place would give a pointer the tip of another.
constexpr Cell CURSOR_RECTS[] = {
    {CursorType::ARROW, 0, 0},
    {CursorType::ATTACK, 32, 0},
    {CursorType::BUY, 64, 0},
    {CursorType::CAMERA, 96, 0},
    {CursorType::CHAIR, 128, 0},
    {CursorType::DOOR, 160, 0},
    {CursorType::HSIZE, 192, 0, 32, MIDDLE},
    {CursorType::HVSIZE, 224, 0, 32, MIDDLE},
    {CursorType::NO, 0, 32, 32, MIDDLE},
    {CursorType::PICK, 32, 32},
    {CursorType::SELL, 64, 32},
    {CursorType::TALK, 96, 32},
    {CursorType::VSIZE, 128, 32, 32, MIDDLE},
    {CursorType::TRANS, 160, 32},
    {CursorType::FISHING, 234, 42, 22},
};

// Grows and fades, and is gone.
class ClickRing : public Control {
public:
    // The ring is centred on the point: a click at (300, 200) covers (250, 150) to (350, 250).
    explicit ClickRing(Vec2 middle)
        : Control(space{
              .place = {.own_point = {0.5f, 0.5f}, .offset = middle},
              .min_size = {100, 100},
          }) {}

private:
    void entered() override { grow(); }
    // Each step of the slide stores the progress and asks for a redraw. The control frees itself
    // after the last one, so nobody should keep a pointer to it.
    Task grow() {
        constexpr double DURATION = 0.3;
        const auto show = [this](double progress) {
            _progress = float(progress);
            looks_changed(*this);
        };
        co_await slide(0, 1, DURATION, show);
        free();
    }
    void draw(const Canvas& canvas) const override {
        constexpr Color GOLD = {1, 0.9f, 0.4f};
        canvas.shader({{}, size()}, {"click_ring", {{"progress", _progress}, {"ring_color", GOLD}}});
    }
    float _progress = 0;
};

}  // namespace

void CursorManager::_load_cursors() {
    if (!AssetIO::exists(CURSOR_PATH)) return log_line("[CursorManager] cursor.png non trovato: %s", CURSOR_PATH);
    const Image sheet = AssetIO::load_image(CURSOR_PATH);
    if (sheet.empty()) return log_line("[CursorManager] Errore caricamento cursor.png");
    for (const Cell& cell : CURSOR_RECTS) {
        // One piece outside the sheet is skipped and the others still load. The rows reach to 256
        // across (234 + 22) and 64 down (42 + 22), so a smaller sheet loses some.
        if (cell.x + cell.size > sheet.width || cell.y + cell.size > sheet.height) {
            log_line(
                "[CursorManager] Rect cursore %d fuori dai bounds (sheet: %dx%d, rect: (%d, %d, %d, %d))",
                int(cell.kind),
                sheet.width,
                sheet.height,
                cell.x,
                cell.y,
                cell.size,
                cell.size
            );
            continue;
        }
        _cursor_textures[cell.kind] = sheet.part(cell.x, cell.y, cell.size, cell.size).as(Pixels::rgba8);
    }
    log_line(
        "[CursorManager] %d cursori caricati da sprite sheet %dx%d",
        _cursor_textures.size(),
        sheet.width,
        sheet.height
    );
    // set_cursor would do nothing here, as the kind hasn't changed; only its picture is new.
    show(_current_type);
}

void CursorManager::set_cursor(CursorType kind) {
    // The exchange stores the new kind and returns the old one, so the platform is bothered only
    // on a real change.
    if (std::exchange(_current_type, kind) != kind) show(kind);
}

void CursorManager::show(CursorType kind) const {
    const auto picture = _cursor_textures.find(kind);
    // A kind without a picture passes an empty image, also before the sheet has been loaded.
    if (picture == _cursor_textures.end()) platform.set_pointer({}, {});
    else platform.set_pointer(picture->second, CURSOR_RECTS[int(kind)].tip);
}

void CursorManager::set_cursor_for_entity_type(int entity_type) {
    constexpr CursorType KINDS[] = {CursorType::ARROW, CursorType::ATTACK, CursorType::TALK, CursorType::PICK};
    // The type is an index: 1 gives ATTACK and 3 PICK, while -1 or 4 falls back to ARROW.
    set_cursor(entity_type >= 0 && entity_type < int(std::size(KINDS)) ? KINDS[entity_type] : CursorType::ARROW);
}

void CursorManager::spawn_click_feedback(Vec2 screen_pos) {
    constexpr int ABOVE_WINDOWS = 110;
    // The layer is made at the first click and serves the later ones too; only the rings come and
    // go.
    if (!_click_feedback_layer) _click_feedback_layer = add<Layer>(ABOVE_WINDOWS, "ClickFeedbackLayer");
    _click_feedback_layer->add<ClickRing>(screen_pos);
}
