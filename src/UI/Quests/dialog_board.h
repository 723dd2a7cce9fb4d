// The board on which somebody talks to the player: lines, and below them choices, a field, a button or a countdown.
//
//     board.begin(DialogBoard::PLAIN);
//     board._scrivi("Ciao!", DialogBoard::WHITE);
//     board._a_capo();
//     board._domanda({"Volentieri", "Oggi no"});
//
// It tells what the player does; what follows from that, npc_dialog_ui.h knows. Whatever order the commands of a script
// have, each puts its part below what is there already.
#pragma once

#include "engine/ui/controls.h"

class DialogBoard : public Panel, public RawInput {
public:
    DialogBoard();

    enum Look { PLAIN, LETTER, BARE };                       // bare: without the panel
    enum Below { NOTHING, BTN_NEXT, BTN_DONE, BTN_CANCEL };  // the kind of the button below

    Signal<void(int choice)> chosen;
    Signal<> pressed;  // the button below, or Enter in the field

    void begin(Look look);  // a new, empty page
    void clear();

    // ---- What is written ----
    static constexpr Color WHITE = {};
    void _scrivi(const std::string& text, Color color, bool recolours = true);  // a line has one colour, the last one's
    void _a_capo(bool centred = false, float x = 0);  // x: of the middle of the line that ends; 0: it stays at its side
    void _pulisci_righe();
    void centre_lines();  // the present one and all that follow
    Label& present_line() const { return *_righe.back().label; }
    std::string testo_pagina() const;

    // ---- What the player answers with: dialog_answers.cpp ----
    void _bottone_sotto(Below kind);
    void _domanda(std::vector<std::string> choices);
    void _su_input();
    Below below() const { return _tipo_next; }
    const std::vector<std::string>& scelte() const { return _scelte; }
    LineEdit* field() const { return _edit; }
    void take_keys();  // for what he answers with

    // ---- Pictures ----
    void _immagine(const Picture& picture, Vec2 corner);
    void _immagine_sfondo(const Picture& picture);
    struct PictureInRow {
        Picture picture = {};  // nothing: an empty place
        std::string caption = {};
        std::string hover_text = {};
        int index = 0;  // from the left
        int total = 1;
    };
    void _inserisci_immagine(const PictureInRow& inserted);

    // ---- Its size ----
    void ask_for(Vec2 size) { _dim_richiesta = size; }
    Vec2 _disponi();          // lays everything out, and tells how large that is
    void show(float height);  // so much of it at once; the rest scrolls

private:
    struct Line {
        Ref<Label> label;
        bool centred = false;
        float y = 0;       // from the first line on
        float middle = 0;  // 0: it begins at the side from which one reads
    };
    static constexpr float RIGA = 16, FONT = 12, EDGE = 20;  // a line, its letters, and what is free around all

    float on_board(float y) const;  // of a line
    float under_text() const;
    void begin_line(bool centred);
    void end_line(float middle = 0);
    void place_line(const Line& line);
    void go_below();  // what is there, before anything is written

    // ---- dialog_answers.cpp ----
    static constexpr int SCELTE_PAGINA = 8;
    template <Description Options> auto& put(Options options, float from_middle, float y);
    void show_choices();
    void _cambia_pagina_scelte(int by);
    bool raw_key(const KeyEvent& event) override;  // up and down go from choice to choice

    Look _look = PLAIN;
    Ref<Scroll> _scroll;
    Ref<Control> _page;
    Vec2 _dim_richiesta;
    float _sy = 0;     // how much lower a letter's text begins
    float _y = 0;      // of the present line
    float _taken = 0;  // down to here the board has buttons
    bool _centro = false;
    bool _full = false;        // it takes no more lines
    int _limite = 0;           // characters of a line,
    int _lettere = 0;          // and of the present one
    std::vector<Line> _righe;  // the present one is the last

    std::vector<std::string> _scelte;
    std::vector<Ref<Button>> _risposte;  // those that show at once
    Ref<Button> _btn_prec, _btn_succ;
    int _pagina_scelte = 0;
    Below _tipo_next = NOTHING;
    Ref<LineEdit> _edit;
    Ref<Control> _first;  // gets the keys
};
