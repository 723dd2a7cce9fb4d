// The guild in the social scenario: its window, and the board on which guilds look for members.
//
//     gilda-pagina:BOARD  gilda-descrivi  gilda-commento:ciao  gilda-cancella-commento:0
//     gilda-offri-dialogo:500  gilda-offri:500  gilda-ricarica:10
//     gilda-nome-grado:3:Amici  gilda-permesso:3:1  gilda-generale:Odo  gilda-grado-tendina:Odo:4
//     bacheca-apri  bacheca-pulsante  bacheca-scheda:0  bacheca-pagina:2  bacheca-cerca:Lupi  bacheca-richiedi:Lupi
//     bacheca-accetta:Runa  bacheca-rifiuta:Runa
#include "src/Client/made_windows.h"
#include "src/LiveTest/Scenarios/social.h"
#include "src/Network/guild_comandi.h"
#include "src/Network/network_manager.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/guild_request_ui.h"
#include "src/UI/Social/guild_ui.h"

// Works the guild's window and the recruiting board by filling their fields, emitting the signals
// of their parts and answering the questions they raise. Two tables, GUILD and BOARD, tie words to
// functions; nearly all go through in_guild or on_board, which get the window, run the function
// and then log how the window describes itself. Steps that raise a question must answer it right
// after the signal, because write() looks for it as a child of the window. This function is shared
// by several steps and opens the window before it picks the page.
void show_guild_page(LiveTestSociale& test, const std::string& page) {
    GuildUI& guild = window(test.gc, test.gc.guild_ui);
    if (!guild.visible) guild.show_window();
    guild.seleziona_pagina(page);
}

namespace {

using Test = LiveTestSociale;
using Step = SocialStep;

// Text that can't be read as a number counts as 0, so the callers' range checks also catch missing
// parts.
int number(const std::string& text) { return Json(text).as(0); }

// ---- The guild's window ----

// Into the question that the window has just asked.
void write(Test& test, const GuildUI& guild, const std::string& text) {
    const Ref<Question> question = guild.child<Question>();
    auto* field = question ? question->descendant<LineEdit>() : nullptr;
    test.log("GILDA dialogo '%s'", question ? question->text() : "");
    // The text has to be in the field before the question is answered, because the answer itself
    // carries only the number of the button.
    if (field) field->text = text;
    if (question) question->answer(0);
    // Tells only that there was a field to write into, not what the answer led to.
    test.log("GILDA OK: %s", field != nullptr);
}

// Null if the guild has nobody of that name; callers test for it before they emit anything.
const GuildMemberRecord* member(const Test& test, const Step& step) { return test.gc.guild->member(step.first); }

void change_general(Test& test, GuildUI& guild, const Step& step) {
    // Sends the opposite of the flag in the record, so one step both appoints and dismisses.
    // Repeating it reverses the first only once the record has been updated.
    if (const auto* one = member(test, step)) guild.members->general_chosen.emit(one->pid, !one->general);
}
void change_grade(Test& test, GuildUI& guild, const Step& step) {
    const int grade = number(step.second);
    // Grades up to 1 are dropped, and with them a part that was no number, since that reads as 0.
    if (const auto* one = member(test, step); one && grade > 1) guild.members->grade_chosen.emit(one->pid, grade);
}

void post(Test&, GuildUI& guild, const Step& step) {
    // The field is filled first, since invia_commento() is given no text of its own.
    guild.board->commento->text = step.rest;
    guild.board->invia_commento();
}
void delete_post(Test& test, GuildUI& guild, const Step& step) {
    const auto& posts = test.gc.guild->comments;
    const size_t line = size_t(number(step.first));
    // The step names a place in the list, counted from 0, but the signal carries the post's own
    // id. A negative place turns into a huge size_t, fails the comparison like one past the end,
    // and both emit 0.
    guild.board->deleted.emit(line < posts.size() ? posts[line].id : 0);
}

void offer(Test& test, GuildUI& guild, const Step& step) {
    guild.info->offer_pressed.emit();
    write(test, guild, step.first);
}
void refill(Test& test, GuildUI& guild, const Step& step) {
    guild.skills->refill_pressed.emit();
    // Two questions come one after the other: this answers the amount, and only then can the one
    // about the price be answered.
    write(test, guild, step.first);
    test.answer(guild, true);  // what it costs
}

void rename_grade(Test& test, GuildUI& guild, const Step& step) {
    const int grade = number(step.first);
    // Grades count from 1 up to and including the size of the list: with 15 of them, 15 passes and
    // 16 doesn't. std::ssize keeps the comparison signed.
    if (grade < 1 || grade > std::ssize(test.gc.guild->grades)) return;
    guild.grades->name_pressed.emit(grade);
    write(test, guild, step.second);
}

// Each tells how the window looks afterwards.
template <void (*act)(Test& test, GuildUI& guild, const Step& step)> void in_guild(Test& test, const Step& step) {
    GuildUI& guild = window(test.gc, test.gc.guild_ui);
    // The function is a template argument, so each use in the table becomes a plain function with
    // the signature that the table takes. The line below is written as soon as it returns.
    act(test, guild, step);
    test.log("GILDA finestra: aperta=%s %s", *guild.visible, guild.descrivi());
}

// gilda-offri is the one entry that bypasses in_guild: it hands the amount straight to the network
// manager, without question or closing line. gilda-offri-dialogo takes the way through the window
// instead.
const SocialSteps GUILD = {
    {"gilda-descrivi", in_guild<+[](Test&, GuildUI&, const Step&) {}>},
    {"gilda-pagina", in_guild<+[](Test& test, GuildUI&, const Step& step) { show_guild_page(test, step.first); }>},
    {"gilda-commento", in_guild<post>},
    {"gilda-cancella-commento", in_guild<delete_post>},
    {"gilda-offri-dialogo", in_guild<offer>},
    {"gilda-ricarica", in_guild<refill>},
    {"gilda-nome-grado", in_guild<rename_grade>},
    {"gilda-permesso", in_guild<+[](Test&, GuildUI& guild, const Step& step) {
         guild.grades->cambia_permesso_grado(number(step.first), number(step.second));
     }>},
    {"gilda-generale", in_guild<change_general>},
    {"gilda-grado-tendina", in_guild<change_grade>},
    {"gilda-offri",
     +[](Test& test, const Step& step) { GuildComandi::offri_exp(test.gc.network_manager, u32(number(step.first))); }},
};

// ---- The board ----

// A guild or a person; null: it isn't in the list.
Row* row_of(const GuildRequestUI& board, const std::string& name) {
    // The name is the second label of a row. Rows with fewer labels are passed over by the size
    // check before the cell is read.
    constexpr size_t NAME = 1;
    for (Row* row : board.descendants<Row>()) {
        const std::vector<Label*> cells = row->children<Label>();
        if (cells.size() > NAME && cells[NAME]->text == name) return row;
    }
    return nullptr;
}

void open(Test&, GuildRequestUI& board, const Step&) {
    if (!board.visible) board.show_window();
}

void press_button(Test& test, GuildRequestUI&, const Step&) {
    // The button is looked for in the guild's window, so that window and its page have to be there
    // first.
    show_guild_page(test, "GUILD_INFO");
    auto* button = test.gc.guild_ui->descendant<Button>("requestButton");
    // Whether it is shown is only logged; the press depends on the button existing.
    test.log("BACHECA requestButton: %s", is_shown(button));
    if (button) button->press();
}

void search(Test&, GuildRequestUI& board, const Step& step) {
    board.campo->text = step.first;
    board.cerca_nome();
}

void apply(Test& test, GuildRequestUI& board, const Step& step) {
    const Row* row = row_of(board, step.first);
    auto* box = row ? row->descendant<Button>("request") : nullptr;
    // Three outcomes: "?" without a row, true if the box is already down, false if it is up or
    // missing. Read before the press, which may change it.
    const std::string asked = !row ? "?" : fill_text("%s", box && box->down);
    test.log("BACHECA casella di %s: %s (richiesta=%s)", step.first, box != nullptr, asked);
    if (!box) return;
    box->press();
    test.answer(board, true);
}

template <size_t choice> void decide(Test& test, GuildRequestUI& board, const Step& step) {
    const Row* row = row_of(board, step.first);
    // Here the row lies inside the button, so the search goes upwards; in apply() the button lies
    // inside the row.
    auto* person = row ? row->ancestor<Button>() : nullptr;
    if (!person) return test.log("BACHECA %s non c'e' nella lista", step.first);
    person->press();
    auto* question = board.child<Question>();
    test.log("BACHECA domanda: %s", question ? "aperta" : "assente");
    // 0 is the first button and 1 the second: bacheca-accetta is decide<0>, bacheca-rifiuta is
    // decide<1>.
    if (question) question->answer(choice);
    test.log("BACHECA premo %s: %s", step.word, question != nullptr);
}

template <void (*act)(Test& test, GuildRequestUI& board, const Step& step)>
void on_board(Test& test, const Step& step) {
    GuildRequestUI& board = window(test.gc, test.gc.guild_request_ui);
    act(test, board, step);
    test.log("BACHECA %s", board.descrivi());
}

const SocialSteps BOARD = {
    {"bacheca-apri", on_board<open>},
    {"bacheca-pulsante", on_board<press_button>},
    {"bacheca-scheda",
     on_board<+[](Test&, GuildRequestUI& board, const Step& step) { board.imposta_scheda(number(step.first)); }>},
    {"bacheca-pagina", on_board<+[](Test&, GuildRequestUI& board, const Step& step) {
         // Keeps the tab that is chosen and asks for another page of it.
         board.chiedi(board.descendant<Tabs>()->chosen, number(step.first));
     }>},
    {"bacheca-cerca", on_board<search>},
    {"bacheca-richiedi", on_board<apply>},
    {"bacheca-accetta", on_board<decide<0>>},
    {"bacheca-rifiuta", on_board<decide<1>>},
};

}  // namespace

void tell_of_board(LiveTestSociale& test) {
    const GuildRequestUI* board = test.gc.guild_request_ui;
    if (is_shown(board)) test.log("BACHECA stato: %s", board->descrivi());
}
