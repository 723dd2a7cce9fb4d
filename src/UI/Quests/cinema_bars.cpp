/*
 * Slides two black bars over the top and bottom of the screen and hides certain windows meanwhile.
 * _tenda only sets the direction; update then moves the bars each frame until they stand or are
 * gone. The windows are hidden as soon as the bars start to come in, but return only when they
 * have gone completely, through vanish, or when the node leaves.
 */
#include "src/UI/Quests/cinema_bars.h"

#include <algorithm>

#include "engine/ui/canvas.h"

namespace {

// Those that aren't there have nothing to hide.
constexpr std::string_view FINESTRE_DA_NASCONDERE[] = {
    "GameHUD",
    "InventoryUI",
    "EquipmentUI",
    "CharacterStatusUI",
    "SkillTreeUI",
    "GuildUI",
    "MessengerUI",
    "PartyUI",
    "DragonSoulUI",
    "SwitchbotUI",
    "MobileControls",  // a layer of its own, beside that of the windows
};

}  // namespace

CinemaBars::CinemaBars() : Control(space{.name = "CinemaBars"}) {}

// So that what lies between them has the shape of a cinema's screen.
float CinemaBars::_altezza_tenda() {
    constexpr float NARROWEST = 50;
    // 1600 by 1200 leaves (1200 - 900) / 2 = 150 for each bar. A wider screen such as 1920 by 1000
    // gives -40, and the fixed height is used.
    const float band = (screen.size.y - screen.size.x * 9 / 16) / 2;
    return band < 0 ? NARROWEST : band;
}

void CinemaBars::_tenda(Way way) {
    if (way == STAY) return;
    _tenda_modo = way;
    if (way == IN) _nascondi_finestre();
}

void CinemaBars::page_open(bool open) {
    _page_open = open;
    // Opening or closing a page starts the wait for the next one afresh.
    _orfana = 0;
}

void CinemaBars::vanish() {
    _tenda_pos = 0;
    _tenda_modo = STAY;
    _tenda_alzata = false;
    _ripristina_finestre();
    looks_changed(*this);
}

void CinemaBars::update(double delta) {
    constexpr float TENDA_VELOCITA = 200;  // a second
    constexpr double TENDA_ORFANA = 5;
    const float height = _altezza_tenda(), step = TENDA_VELOCITA * float(delta), before = _tenda_pos;
    if (_tenda_modo == IN) {
        _tenda_pos = std::min(_tenda_pos + step, height);
        // min() returns exactly `height` at the end, so comparing floats for equality works here.
        if (_tenda_pos == height) _tenda_modo = STAY, _tenda_alzata = true;
    } else if (_tenda_modo == OUT) {
        _tenda_pos = std::max(_tenda_pos - step, 0.0f);
        if (_tenda_pos == 0) vanish();
    } else if (_tenda_alzata) {
        _tenda_pos = height;  // the window may have another shape now
        // Time counts only while the bars stand and no page is open; after more than 5 seconds
        // they start to leave.
        if (!_page_open && (_orfana += delta) > TENDA_ORFANA) _tenda(OUT);
    }
    if (_tenda_pos != before) looks_changed(*this);
}

void CinemaBars::draw(const Canvas& canvas) const {
    if (_tenda_pos <= 0) return;
    constexpr Color BLACK = {0, 0, 0};
    const Vec2 bar = {size().x, _altezza_tenda()};
    // The bar keeps its full height and is shifted: at 20 of 150 the upper one starts at -130, so
    // 20 of it show.
    canvas.rectangle({{0, _tenda_pos - bar.y}, bar}, BLACK);
    canvas.rectangle({{0, size().y - _tenda_pos}, bar}, BLACK);
}

// ---- The windows beside them ----

void CinemaBars::_nascondi_finestre() {
    // Climbs from the bars to the dialog and on to what holds the windows. Without either there is
    // nothing to hide.
    const Control* dialog = around();
    const Control* windows = dialog ? dialog->around() : nullptr;
    if (!windows) return;
    std::vector<Control*> all = windows->children<Control>();
    if (windows->parent()) std::ranges::copy(windows->parent()->children<Layer>(), std::back_inserter(all));
    for (Control* window : all) {
        // Windows that are already hidden are not noted, so they don't appear when the bars go,
        // and a second IN notes none twice.
        if (!window->visible ||
            std::ranges::find(FINESTRE_DA_NASCONDERE, window->name) == std::end(FINESTRE_DA_NASCONDERE))
            continue;
        window->visible = false;
        _nascoste.emplace_back(window);
    }
}

void CinemaBars::_ripristina_finestre() {
    // The list is emptied first, so restoring twice does no harm; windows that are gone by now are
    // skipped.
    for (const Ref<Control>& window : std::exchange(_nascoste, {}))
        if (window) window->visible = true;
}
