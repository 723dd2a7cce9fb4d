/*
 * Asks for the name of a new guild: apri() shows an empty field with the focus in it, and OK or
 * the enter key leads to conferma(), which closes the window and emits chosen. Cancelling only
 * hides it.
 */
#include "src/UI/Social/guild_name_dialog.h"

#include "engine/text/trim.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

NomeGildaDialog::NomeGildaDialog() : DraggableWindow({.name = "NomeGildaDialog", .place = centred, .visible = false}) {
    constexpr int LIMITE_NOME = 12;
    const auto enter = [this](const std::string&) { conferma(); };
    add(Kalvo2Ui::board{.title = testo("GUILD_NAME")}(column{.min_size = {200, 0}, .gap = 8}(
        campo = line_edit{.most_characters = LIMITE_NOME, .align = Align::centre, .submitted = {this, enter}},
        row{.place = centred, .gap = 8}(
            button{.text = interfaccia("OK"), .pressed = {this, &NomeGildaDialog::conferma}},
            button{.text = interfaccia("CANCEL"), .pressed = {this, &NomeGildaDialog::hide_window}}
        )
    )));
}

void NomeGildaDialog::apri() {
    constexpr float LARGER_FOR_FINGERS = 1.6f;
    campo->text = "";
    show_window();
    centre_on_screen(*this, LARGER_FOR_FINGERS);
    screen.focus = campo;
    log_line("[NomeGilda] il server chiede il nome della gilda (GC_REQUEST_MAKE_GUILD)");
}

void NomeGildaDialog::conferma() {
    const std::string name = campo->text;
    // A hidden window confirms nothing, so one opening yields at most one name. Trimming serves
    // only this test; the name goes out as typed.
    if (!visible || trimmed(name).empty()) return;
    hide_window();
    log_line("[NomeGilda] CG_ANSWER_MAKE_GUILD '%s'", name);
    chosen.emit(name);
}

void NomeGildaDialog::hide_window() {
    // Gives up the focus first, so that typing doesn't go on into a hidden field, but leaves it
    // alone if something else has it.
    if (screen.focus == campo) screen.focus = nullptr;
    DraggableWindow::hide_window();
}
