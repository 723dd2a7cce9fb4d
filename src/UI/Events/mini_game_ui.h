// A game of cards against the server. The player bets, draws one card after the other, and plays each on a field of
// face-down ones; what becomes of them, how many points they give and what he wins, the server says.
//
//     window(gc, gc.catchking_ui).open();  // the rules, or the game that goes on
//     gc.catchking_ui->click_card(12);     // as if the player did: the middle of the field
#pragma once

#include <array>
#include <string>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"
#include "src/Rules/card_game_rules.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/stays_on_other_maps.h"

class GameClient;

class MiniGameUI : public DraggableWindow, public StaysOnOtherMaps {
public:
    MiniGameUI();
    void wire(GameClient& gc);

    void open();
    void close() { hide_window(); }
    void show_window() override { open(); }
    bool esc_premuto() override { return close(), true; }

    // ---- What the player does ----
    void show_rules() { show_page(_rules); }
    void show_bet() { show_page(_bet); }
    void _click_start();               // he is asked whether he is sure
    void click_hand_card(int number);  // from 0 on, like the cells
    void click_card(int cell);
    void start_again();
    int bet_number = 1;

    // ---- What the server tells ----
    void game_start(u32 record);
    void set_hand_card(int numero);
    struct Result {
        u32 punti = 0;
        int riga = CardGameRules::NO_LINE;
        int pos = 0, valore = 0;
        bool tieni = false;           // the card on the field stays open
        bool distruggi_mano = false;  // the one that was played is used up
        bool cinque = false;          // there is a five nearby
    };
    Task result_field(Result result);
    void set_end_card(int pos, int numero);
    void set_reward(int codice);
    void set_score(u32 punti);

    // ---- How the game stands ----
    bool is_playing = false;
    int hand_card_number = 0;  // 0: none
    bool is_locked = false;    // while he sees what becomes of the card that he has played
    std::string punti() const { return _score->text; }

    enum Command { START, DRAW, PLAY, CLAIM };
    Signal<void(int sub, int argomento)> catchking_invia;  // -1: none
    Signal<void(const std::string& text)> chat_info;

private:
    struct Card {
        Ref<Button> face;
        Ref<PictureBox> cover;  // while it lies in a complete line
    };
    struct Kind {
        Ref<Button> card;
        Ref<Label> count, arrow;
        int left = 0;
    };
    std::unique_ptr<Control> rules_page();
    std::unique_ptr<Control> bet_page();
    std::unique_ptr<Control> game_page();
    std::unique_ptr<Control> field();
    std::unique_ptr<Control> beside_the_field();
    std::unique_ptr<Control> hand();

    void show_page(Control* page);  // in place of the others
    void leave_game();
    void change_bet(int by);
    void explain_bet();
    void explain_points();
    void claim();

    void set_left(Kind& kind, int left);
    void turn_down(Card& card);
    void cover_lines(int cell, int lines);
    void use_up_hand_card();

    bool _claimed = false;  // the same button begins anew
    std::array<Card, CardGameRules::FIELD> _cards;
    std::array<Kind, CardGameRules::KINDS> _hand;
    Ref<Control> _rules, _bet, _game;
    Ref<Label> _bet_text, _score, _record;
    Ref<PictureBox> _my_card, _revealed_card;
    Ref<Button> _reward;
};
