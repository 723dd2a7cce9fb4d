/*
 * Plays the script of a page command by command and hands the player's answer on. show_script
 * parses it, _nuova_pagina puts it into _run, and in each frame update lets run carry out what is
 * due, until the script ends and _bloccato is set. The board's signals, Escape and the calls in
 * place of the player lead to answer or _premi_next, which end the page through _chiudi. _run
 * holds the progress of one page and is replaced as a whole, so nothing in it outlives that page.
 */
#include "src/UI/Quests/npc_dialog_ui.h"

#include <algorithm>
#include <glm/common.hpp>

#include "src/Chat/testi_gioco.h"
#include "src/Services/logger.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

picture_box hidden_picture() { return {.place = top_left({}), .visible = false}; }

void place_at(PictureBox& picture, Vec2 corner, float scale) {
    picture.place = top_left(corner);
    picture.scale = scale;
}

}  // namespace

NPCDialogUI::NPCDialogUI() : Control(space{.name = "NPCDialogUI"}) {
    _bars = add<CinemaBars>();
    add(_velo = panel{.pointer = Pointer::ignore, .visible = false});
    _board = add<DialogBoard>();
    add(_left = hidden_picture());
    add(_top = hidden_picture());
    add(_title = hidden_picture());
    _board->chosen.connect(this, &NPCDialogUI::answer);
    _board->pressed.connect(this, &NPCDialogUI::_premi_next);
}

// ---- A page begins and ends ----

void NPCDialogUI::show_script(const std::string& script_text, int skin) {
    std::optional<QuestScript> script = analizza(script_text);
    if (!script) {
        log_warning("NPCDialogUI: errore di sintassi nello script, dialogo non aperto");
        return log_line("[NPCDialog] PARSING ERROR - Syntax Error: %s", script_text.substr(0, 200));
    }
    if (skin == SKIN_NONE) return _senza_finestra(*script);
    _nuova_pagina(std::move(*script), skin);
}

void NPCDialogUI::_nuova_pagina(QuestScript script, int skin) {
    // Has to come first, for it empties _run; a page still open goes without an answer or
    // dialog_closed.
    _pulisci_pagina();
    _run.commands = std::move(script);
    _skin = skin;
    _attiva = true;
    _board->begin(
        skin == SKIN_LETTER   ? DialogBoard::LETTER
        : skin == SKIN_CINEMA ? DialogBoard::BARE
                              : DialogBoard::PLAIN
    );
    _board->visible = true;
    pointer = Pointer::stop;
    move_to_end();
    if (visible) take_up();
    _disponi();
}

void NPCDialogUI::_pulisci_pagina() {
    _run = {};
    _attiva = _bloccato = false;
    _board->clear();
    _left->visible = _top->visible = false;
}

void NPCDialogUI::_chiudi() {
    if (!_attiva) return;
    // Read before _pulisci_pagina wipes _run and frees the field. The signals below come last,
    // when the old page is gone, so a listener can open the next one.
    const CinemaBars::Way way = _run._prossima_tenda;
    std::optional<std::string> text;
    if (_run._serve_input) text = _board->field() ? *_board->field()->text : "";
    _pulisci_pagina();
    _board->visible = false;
    pointer = Pointer::ignore;
    _bars->page_open(false);
    _bars->_tenda(way);
    if (text) script_input.emit(*text);
    dialog_closed.emit();
}

void NPCDialogUI::answer(int answer) {
    if (!_attiva) return;
    // Only a byte goes out: 254 stays as it is, while -1 becomes 255.
    script_answer.emit(answer & 0xFF);
    _chiudi();
}

void NPCDialogUI::_premi_next() {
    if (_board->below() == DialogBoard::BTN_CANCEL) _run._prossima_tenda = CinemaBars::OUT;
    // Done closes without script_answer; whatever else leads here sends 254, even Enter in the
    // field with no button below.
    if (_board->below() == DialogBoard::BTN_DONE) _chiudi();
    else answer(RISPOSTA_AVANTI);
}

// On a page that is still being written he answers what it is about to ask, never what the last one did.
bool NPCDialogUI::esc_premuto() {
    if (!esc_aperta()) return false;
    // Runs the rest at once, waiting neither for _ritardo nor for the veil, so that its question
    // or button is there to be answered.
    if (_board->below() == DialogBoard::NOTHING)
        while (_attiva && !_bloccato) run_next();
    if (_board->below() != DialogBoard::NOTHING) {
        _premi_next();
    } else {
        _run._prossima_tenda = CinemaBars::OUT;
        answer(_scelte_totali - 1);
    }
    return true;
}

void NPCDialogUI::put_aside() {
    visible = false;
    _bars->vanish();
    _fade.stop();
    // The stopped fade can no longer clear _in_velo itself, and run would wait for it for ever.
    _velo->visible = _run._in_velo = false;
}

void NPCDialogUI::take_up() {
    visible = true;
    if (!_attiva) return;
    _bars->page_open(true);
    _bars->_tenda(CinemaBars::IN);
}

// ---- While it is open ----

void NPCDialogUI::update(double delta) {
    if (!esc_aperta()) return;
    tell_time();
    run(delta);
    // If a command closed the page, the board has no line left for _disponi to read.
    if (!_attiva) return;
    _disponi();
    if (!screen.focus && !is_touch_ui()) _board->take_keys();  // a click beside it has taken them away
    if (_bloccato && !std::exchange(_run.told, true)) pagina.emit(testo_pagina(), scelte(), in_attesa());
}

void NPCDialogUI::run(double delta) {
    constexpr int MOST_COMMANDS = 5000;     // in a frame, however quickly a page is written
    constexpr double MOST_CAUGHT_UP = -50;  // after a long one
    if (_run._in_velo) return;
    // With 25 ms to wait, a frame of 20 ms leaves 5 and nothing runs; the next leaves -15, and
    // commands follow until one of them raises it above zero or the page stops.
    _run._ritardo -= 1000 * delta;
    for (int i = 0; i < MOST_COMMANDS && _run._ritardo <= 0 && _attiva && !_bloccato && !_run._in_velo; ++i) run_next();
    _run._ritardo = std::max(_run._ritardo, MOST_CAUGHT_UP);
}

void NPCDialogUI::run_next() {
    // The command is moved out first, since carrying it out may end the page and empty
    // _run.commands under it.
    if (_run.next == _run.commands.size()) _bloccato = true;
    else carry_out(ScriptCommand(std::move(_run.commands[_run.next++])));
}

void NPCDialogUI::tell_time() {
    if (!_run._conferma_riga) return;
    // Both are cut to whole seconds first, so 130.6 against 125.9 shows 5.
    const int left = std::max(0, int(_run._conferma_fine) - int(now()));
    _run._conferma_riga->text = formatta("UI_LEFT_TIME", left);
}

// Never so small that nobody could read it: what is longer than the screen scrolls.
void NPCDialogUI::_disponi() {
    constexpr float SMALLEST = 0.75f, LARGEST = 2.2f;
    const Vec2 room = screen.size, wanted = _board->_disponi();
    const bool touch = is_touch_ui();
    const float height = room.y * (touch ? 0.92f : 0.95f);
    const float fitting = std::min(height / wanted.y, room.x * (touch ? 0.62f : 0.95f) / wanted.x);
    // On a screen of 1280 by 720 without touch, a page of 350 by 1200 would fit at 0.57; it gets
    // 0.75, and show receives 684 / 0.75 = 912, as the board measures before scaling.
    const float scale = touch ? std::clamp(fitting, 1.0f, LARGEST) : std::clamp(fitting, SMALLEST, 1.0f);
    _board->show(height / scale);

    const Vec2 size = *_board->min_size * scale;
    Vec2 corner = (room - size) / 2.0f;
    if (_left->visible) {
        const Vec2 picture = *_left->min_size * scale;
        corner.x = std::max(corner.x, picture.x / 2);
        place_at(*_left, {corner.x - picture.x, (room.y - picture.y) / 2}, scale);
    }
    if (_top->visible) {
        const float above = _top->min_size->y * scale;
        corner.y = std::max(corner.y, above + 10);
        place_at(*_top, {corner.x, corner.y - above}, scale);
    }
    if (_skin == SKIN_CINEMA) corner = {50, room.y - 44 - size.y};
    _board->scale = scale;
    _board->place = top_left(glm::round(corner));
}

// ---- Around it ----

void NPCDialogUI::show_veil(bool darkens, Color shade, float speed) {
    constexpr float VELO_VELOCITA = 0.035f, SLOWEST = 0.001f;  // in a sixtieth of a second
    // A share of the way in each sixtieth of a second: 0.035 takes about 0.48 seconds. Zero asks
    // for that default, and anything else below 0.001 counts as 0.001, near 17 seconds.
    const float step = speed == 0 ? VELO_VELOCITA : std::max(speed, SLOWEST);
    // Left running, the old fade would clear _in_velo at its end, before the new one is through.
    _fade.stop();
    _velo->style = BoxStyle{.fill = shade};
    _velo->visible = _run._in_velo = true;
    _fade = _aggiorna_velo(darkens, 1 / (60 * step));
}

Task NPCDialogUI::_aggiorna_velo(bool darkens, double duration) {
    const auto show = [this](double alpha) { _velo->tint = Color(1, 1, 1, float(alpha)); };
    show(!darkens);
    co_await slide(!darkens, darkens, duration, show);
    _velo->visible = darkens;
    _run._in_velo = false;
}

void NPCDialogUI::_immagine_titolo(const Picture& picture) {
    constexpr float ABOVE_EDGE = 53.5f;
    _title->picture = picture;
    _title->place = Place{.parent_point = {0.5f, 1}, .own_point = {0.5f, 0}, .offset = {0, -ABOVE_EDGE}};
    _title_shows.stop();
    _title_shows = show_title();
}

Task NPCDialogUI::show_title() {
    const auto show = [this](double alpha) { _title->tint = Color(1, 1, 1, float(alpha)); };
    show(0);
    _title->visible = true;
    co_await slide(0, 1, 0.5, show);
    co_await seconds(1);
    co_await slide(1, 0, 0.5, show);
    _title->visible = false;
}

// ---- For whoever plays in place of the player ----

std::string NPCDialogUI::in_attesa() const {
    if (!_attiva) return "niente";
    if (!_board->scelte().empty()) return "scelta";
    if (_run._serve_input) return "input";
    // Indexed by Below, so both have to keep the same order.
    constexpr const char* WAITS[] = {"niente", "avanti", "fine", "annulla"};
    return WAITS[_board->below()];
}

void NPCDialogUI::scegli(int choice) {
    if (choice >= 0 && choice < std::ssize(_board->scelte())) answer(choice);
}
void NPCDialogUI::premi_pulsante() {
    if (_board->below() != DialogBoard::NOTHING) _premi_next();
}
// Only fills the field; _chiudi sends what stands in it.
void NPCDialogUI::scrivi_input(const std::string& text) {
    if (_board->field()) _board->field()->text = text;
}
