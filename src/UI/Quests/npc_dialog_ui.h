// A conversation: runs one script of the server after the other, letter by letter, and tells what the player answers.
//
//     window(gc, gc.npc_dialog_ui).show_script("Hi[ENTER][QUESTION 1;Yes|2;No]", skin);
//
// While a page is open it gets every click and every Escape, and the game's display makes room. What the commands of a
// script do stands in script_commands.cpp, how a page looks in dialog_board.h.
#pragma once

#include "engine/core/wait.h"
#include "src/UI/Kit/escape_chain_window.h"
#include "src/UI/Quests/cinema_bars.h"
#include "src/UI/Quests/dialog_board.h"
#include "src/UI/Quests/quest_script.h"

class GameClient;

class NPCDialogUI : public Control, public EveryFrame, public EscapeChainWindow {
public:
    NPCDialogUI();
    void wire(GameClient& gc);

    enum Skin { SKIN_NONE = 0, SKIN_LETTER = 3, SKIN_CINEMA = 5 };  // others are the usual board
    void show_script(const std::string& script_text, int skin);

    // ---- What goes back to the server, in this order when a page closes ----
    static constexpr int RISPOSTA_AVANTI = 254;
    Signal<void(int answer)> script_answer;  // a byte
    Signal<void(const std::string& text)> script_input;
    Signal<> dialog_closed;

    Signal<void(int selection)> item_selected;
    Signal<void(const ScriptCommand& letter)> letter_changed;  // see quest_letters.h

    // The dead don't talk: a page waits until its reader has risen, with nothing in his way.
    void put_aside();
    void take_up();

    // ---- For whoever plays in place of the player ----
    Signal<void(const std::string& testo, const std::vector<std::string>& scelte, const std::string& attesa)> pagina;
    bool pagina_pronta() const { return _attiva && _bloccato; }  // all is written, so he may answer
    std::string testo_pagina() const { return _board->testo_pagina(); }
    std::vector<std::string> scelte() const { return _board->scelte(); }
    std::string in_attesa() const;  // of what
    void scegli(int choice);
    void premi_pulsante();
    void scrivi_input(const std::string& text);

    bool esc_aperta() const override { return _attiva && visible; }
    bool esc_bloccante() const override { return esc_aperta(); }
    bool esc_premuto() override;

private:
    static constexpr float ATTESA_NORMALE = 10;  // milliseconds a letter

    // ---- script_commands.cpp ----
    void carry_out(const ScriptCommand& command);
    void _senza_finestra(const QuestScript& script);
    void insert_picture(const ScriptCommand& command);
    void count_down(int seconds);

    // ---- A page ----
    void _nuova_pagina(QuestScript script, int skin);
    void _pulisci_pagina();
    void _chiudi();
    void answer(int answer);
    void _premi_next();

    void update(double delta) override;
    void run(double delta);
    void run_next();
    void tell_time();
    void _disponi();

    // ---- Around it ----
    void show_veil(bool darkens, Color shade, float speed);
    Task _aggiorna_velo(bool darkens, double duration);
    void _immagine_titolo(const Picture& picture);
    Task show_title();

    static inline int _scelte_totali = 0;  // of the last question that anybody was asked

    // Of the present page.
    struct Run {
        QuestScript commands = {};
        size_t next = 0;
        double _ritardo = 0;  // milliseconds until then
        float _attesa = ATTESA_NORMALE;
        bool _in_velo = false;  // the veil has to come or go first
        Color _colore = {};
        bool _serve_input = false;
        double _conferma_fine = 0;       // when the player's time ends; 0: he has enough
        Ref<Label> _conferma_riga = {};  // counts it down, until the page is cleared
        CinemaBars::Way _prossima_tenda = CinemaBars::STAY;
        bool told = false;  // that it is ready
    };
    Run _run;
    int _skin = SKIN_NONE;
    bool _attiva = false;    // a page is open,
    bool _bloccato = false;  // and nothing more runs on it

    Ref<CinemaBars> _bars;
    Ref<Panel> _velo;
    Ref<DialogBoard> _board;
    Ref<PictureBox> _left, _top, _title;
    Task _fade, _title_shows;
};
