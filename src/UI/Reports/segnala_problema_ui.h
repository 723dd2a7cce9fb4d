// The window in which a player reports a problem, with a picture of the screen as it was when he asked for it. He sees
// that picture, and may leave it out.
//
//     SegnalaProblemaUI::apri();                // above everything else, and only one at a time
//     SegnalaProblemaUI::apri(&system_menu);    // which vanishes first, so that it isn't in the picture
//
// With --segnala-prova=CATEGORY|TEXT the login screen opens one that fills itself in and leaves pictures of itself.
#pragma once

#include "engine/core/wait.h"
#include "engine/ui/controls.h"
#include "src/Reports/crash_reporter.h"
#include "src/UI/Kit/escape_chain_window.h"
#include "src/UI/Kit/kalvo2_ui.h"

class SegnalaProblemaUI : public Control, public EscapeChainWindow {
public:
    SegnalaProblemaUI();
    static SegnalaProblemaUI& apri(Control* nascondi = nullptr, const std::string& prova_testo = "");

    void scegli(const std::string& categoria);
    void invia();
    void chiudi();
    bool esc_premuto() override { return true; }  // what he has written stays, and no menu opens below

private:
    Task open(std::string prova_testo);
    Task _esegui_prova(std::string prova_testo);
    static void _salva_schermo(const std::string& name);
    void build();
    std::unique_ptr<Control> categories();
    std::unique_ptr<Control> photo();
    void togli_foto();
    void on_outcome(const ReportOutcome& outcome);
    void tell(const std::string& text, Color color);
    void arrange() override;

    Bytes _foto;
    std::string _categoria;
    bool _sent = false;
    bool _in_prova = false;
    Ref<Kalvo2Ui::Board> _board;
    Ref<Control> _categories;
    Ref<LineEdit> _description;
    Ref<PictureBox> _preview;
    Ref<Label> _no_photo, _status;
    Ref<Button> _remove, _send, _cancel;
};
