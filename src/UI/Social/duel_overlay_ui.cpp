/*
 * Shows large signs one after the other over the middle of the screen. avvia_conto, via and
 * risultato each turn an event into a list of DuelSteps; start drops the list still running, and
 * the coroutine play takes the new one through begin, which sets up a sign, and show_at, which
 * moves it. _gone links countdown and via, so that one duel doesn't get its "go" twice.
 */
#include "src/UI/Social/duel_overlay_ui.h"

#include <algorithm>

#include "src/Services/audio_manager.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr int ABOVE_WINDOWS = 55;
constexpr double STEP_TIME = 1, GO_TIME = 1.2, RESULT_TIME = 3;
constexpr Color COLOR_WIN = {0.31f, 0.9f, 0.39f}, COLOR_LOSE = {0.94f, 0.24f, 0.24f}, COLOR_SUB = {1, 0.85f, 0.3f};
constexpr const char* GO = "go";

float larger() { return for_fingers(1, 1.5f); }

void play_sound(const char* file) {
    if (auto* audio = service<AudioManager>()) audio->suona_2d(file);
}

// In the middle, so far above it. A line is as wide as the screen.
Place above_middle(float units) {
    // The y axis points down, hence the minus: 40 lies above the middle, and -70 puts the line of
    // text below it.
    return {.parent_point = {0.5f, 0.5f}, .own_point = {0.5f, 0.5f}, .offset = {0, -units}};
}

}  // namespace

DuelOverlayUI::DuelOverlayUI() : Layer(ABOVE_WINDOWS, "DuelFX") {
    add(_picture = picture_box{.place = above_middle(40 * larger())});
    add(_title = label{.font_size = 20 * larger(), .align = Align::centre, .outline = 4});
    add(_line = label{
            .place = above_middle(-70 * larger()),
            .font_size = 14 * larger(),
            .color = COLOR_SUB,
            .align = Align::centre,
            .outline = 3,
        });
    _picture->pivot = Vec2(0.5f);
    visible = false;
}

// ---- What the server tells ----

void DuelOverlayUI::avvia_conto(int secondi, const std::string& sfidante, const std::string& accettante) {
    constexpr int MOST = 3;
    tell(fill_text("DuelCountdown %d %s %s", secondi, sfidante, accettante));
    std::vector<DuelStep> steps;
    // Ten seconds still count only 3, 2, 1, and zero or less gives a single 1. With three seconds
    // the whole list takes 3 × 1 + 1.2 = 4.2 seconds.
    for (int i = std::clamp(secondi, 1, MOST); i > 0; --i) steps.push_back({STEP_TIME, std::to_string(i)});
    steps.push_back({GO_TIME, GO});
    _gone = false;
    _line->text = fill_text("%s  vs  %s", sfidante, accettante);
    start(std::move(steps));
}

void DuelOverlayUI::via() {
    tell("DuelGo");
    // If the signal comes before the countdown has got there, this replaces the digits that are
    // left; if it comes later, nothing is shown again.
    if (!_gone) start({{GO_TIME, GO}});
}

void DuelOverlayUI::risultato(const std::string& vincitore, const std::string& perdente, const std::string& io) {
    tell(fill_text("DuelResult %s %s (io %s)", vincitore, perdente, io));
    // A bystander is neither of the two and gets no sign, only the log line.
    if (io == vincitore) {
        start({{RESULT_TIME, "", "VITTORIA", "Hai battuto " + perdente, COLOR_WIN}});
        play_sound("sound/ui/quest_success.wav");
    } else if (io == perdente) {
        start({{RESULT_TIME, "", "SCONFITTA", "Ha vinto " + vincitore, COLOR_LOSE}});
        play_sound("sound/ui/quest_fail.wav");
    }
}

// ---- One sign after the other ----

void DuelOverlayUI::start(std::vector<DuelStep> steps) {
    // Two lists running at once would write to the same picture and labels. A stopped one never
    // reaches its own clean-up, but the next sets `visible` itself.
    _playing.stop();
    _playing = play(std::move(steps));
}

// Takes the steps by value, so that they live in the coroutine as long as it waits; the references
// to each step depend on that.
Task DuelOverlayUI::play(std::vector<DuelStep> steps) {
    visible = true;
    for (const DuelStep& step : steps) {
        begin(step);
        co_await slide(0, 1, step.duration, [this, &step](double part) { show_at(step, float(part)); });
    }
    visible = false;
    // Picture steps leave this text alone, so without clearing it a later "go" would show the last
    // duel's names.
    _line->text = "";
}

void DuelOverlayUI::begin(const DuelStep& step) {
    const bool has_picture = !step.picture.empty();
    _picture->visible = has_picture;
    _title->visible = !has_picture;
    if (has_picture) {
        _picture->picture = "Assets/Textures/UI/game/pvp_advanced/" + step.picture + ".png";
        _gone |= step.picture == GO;
        play_sound(step.picture == GO ? "sound/ui/pvp.wav" : "sound/ui/click.wav");
    } else {
        _title->text = step.title;
        _title->color = step.color;
        _line->text = step.line;
    }
    // Otherwise the faded tint of the previous picture would stay until the first report from
    // slide.
    show_at(step, 0);
    tell("mostro " + (has_picture ? step.picture + ".tga" : step.title));
}

// A picture comes from near and fades away at last; a title rises.
void DuelOverlayUI::show_at(const DuelStep& step, float part) {
    // The scale falls from 1.8 through 1.4 at part 0.125 to 1 at 0.25. The tint is full up to 0.7,
    // half at 0.85 and gone at 1.
    constexpr float ARRIVED = 0.25f, FADES = 0.7f;
    if (step.picture.empty()) {
        _title->place = above_middle((40 + 30 * part) * larger());
        return;
    }
    _picture->scale = larger() * (part < ARRIVED ? 1.8f - 0.8f * part / ARRIVED : 1);
    _picture->tint = Color(1, 1, 1, part <= FADES ? 1 : (1 - part) / (1 - FADES));
}

void DuelOverlayUI::tell(const std::string& event) {
    log_line("[DuelFX] %s", event);
    ultimo_evento = event;
}
