/*
 * Shows a window in which a problem is described and sent with a photo of the screen. apri returns
 * the window that is already open, or adds a hidden one whose open() waits a frame, takes the
 * photo, and only then builds and shows the controls. invia checks the category and the
 * description and hands them to the CrashReporter; its answer arrives in on_outcome, which either
 * lets the player try again or locks everything but closing. _sent tells invia in which of these
 * states it is.
 */
#include "src/UI/Reports/segnala_problema_ui.h"

#include "engine/application.h"
#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Reports/problem_photo.h"

using namespace Kalvo2Ui;

namespace {

constexpr const char* NOME_STRATO = "SegnalaProblema";
constexpr Color GREEN = {0.55f, 0.9f, 0.45f}, YELLOW = {1, 0.85f, 0.35f};

struct Category {
    const char* id;
    const char* text;
};
// The id goes into the report and into the name of the button, as in "Cat_grafica"; the text is a
// key for translated().
constexpr Category CATEGORIES[] = {
    {"grafica", "SEGNALA_CAT_GRAFICA"},
    {"personaggi", "SEGNALA_CAT_PERSONAGGI"},
    {"combattimento", "SEGNALA_CAT_COMBATTIMENTO"},
    {"oggetti", "SEGNALA_CAT_OGGETTI"},
    {"mappe", "SEGNALA_CAT_MAPPE"},
    {"chat", "SEGNALA_CAT_CHAT"},
    {"blocco", "SEGNALA_CAT_BLOCCO"},
    {"altro", "SEGNALA_CAT_ALTRO"},
};

ButtonStyle golden_while_down() {
    ButtonStyle style = theme.button;
    style.pressed.text = GOLD;
    return style;
}

}  // namespace

// ---- Opening ----

SegnalaProblemaUI::SegnalaProblemaUI() : Control(control{.name = "Finestra", .visible = false}) {}

SegnalaProblemaUI& SegnalaProblemaUI::apri(Control* nascondi, const std::string& prova_testo) {
    constexpr int ABOVE_ALL = 110;
    Node& root = tree().root();
    // The layer's name is how an open window is found. Both arguments are then ignored: nascondi
    // stays visible and no test begins.
    if (const auto* layer = root.child<Layer>(NOME_STRATO)) return *layer->child<SegnalaProblemaUI>();
    // This has to happen before open() waits its frame, or the photo would still show it.
    if (nascondi) nascondi->visible = false;
    auto& window = root.add<Layer>(ABOVE_ALL, NOME_STRATO).add<SegnalaProblemaUI>();
    window.open(prova_testo);
    return window;
}

// The text is taken by value because this goes on after apri has returned, when a reference might
// point to a string that is gone.
Task SegnalaProblemaUI::open(std::string prova_testo) {
    co_await next_frame();
    const ProblemPhoto photo = photo_of(picture_of_window());
    _foto = photo.jpeg;
    // The photo is taken before there are any controls, so the window can't be in it. togli_foto
    // below needs the controls, so it can't come earlier.
    build();
    if (_foto.empty()) togli_foto();
    else _preview->picture = Picture(photo.picture);
    visible = true;
    log_line("[Segnala] finestra aperta, foto %d KB", _foto.size() / 1024);
    if (!prova_testo.empty()) _esegui_prova(prova_testo);
}

void SegnalaProblemaUI::chiudi() {
    // The focus is given up while the description still exists; the last line frees it with all
    // the rest.
    if (screen.focus == _description) screen.focus = nullptr;
    platform.hide_keyboard();
    // The layer goes, not just the window in it: apri would find an empty layer by its name and
    // look in vain for a window inside.
    parent()->free();
}

// ---- What it is made of ----

void SegnalaProblemaUI::build() {
    constexpr int LONGEST = 2000;
    add(panel{.place = fill_parent, .style = BoxStyle{.fill = {0, 0, 0, 0.45f}}});
    // The assignments inside this expression fill the Refs while the tree is put together;
    // categories() and photo() do the same for theirs. Until this has run they are all empty.
    add(_board =
            board{
                .name = "SegnalaBoard",
                .title = translated("SEGNALA_TITLE"),
                .close = {this, &SegnalaProblemaUI::chiudi}}(column{.min_size = {432, 0}, .gap = 7}(
                heading(translated("SEGNALA_TYPE")),
                categories(),
                heading(translated("SEGNALA_WHAT")),
                _description =
                    line_edit{
                        .name = "Descrizione",
                        .placeholder = translated("SEGNALA_HINT"),
                        .lines = 5,
                        .most_characters = LONGEST,
                    },
                photo(),
                _status = label{.name = "Stato", .min_size = {0, 18}, .align = Align::centre, .wrap = true},
                row{.place = centred, .gap = 10}(
                    _send =
                        button{
                            .name = "Invia",
                            .min_size = {120, 0},
                            .text = translated("SEGNALA_SEND"),
                            .pressed = {this, &SegnalaProblemaUI::invia},
                        },
                    _cancel =
                        button{
                            .name = "Annulla",
                            .min_size = {120, 0},
                            .text = translated("SEGNALA_CANCEL"),
                            .pressed = {this, &SegnalaProblemaUI::chiudi},
                        }
                )
            )));
}

std::unique_ptr<Control> SegnalaProblemaUI::categories() {
    // Shared, because the buttons need the group after this method has returned.
    const auto group = std::make_shared<ButtonGroup>();
    const auto category = [&](size_t index) {
        const auto& [id, text] = CATEGORIES[index];
        // scegli finds its button by this name, so "Cat_" has to be the same in both places.
        return button{
            .name = std::string("Cat_") + id,
            .share = 1,
            .text = translated(text),
            .font_size = 11,
            .style = golden_while_down(),
            .group = group,
            .pressed = {this, &SegnalaProblemaUI::scegli, std::string(id)},
        };
    };
    return _categories = grid{.columns = 3, .gap = 4}(each(std::size(CATEGORIES), category));
}

std::unique_ptr<Control> SegnalaProblemaUI::photo() {
    return row{.gap = 10}(
        panel{.min_size = {170, 100}, .pointer = Pointer::ignore, .style = slot_bar()}(
            _preview = picture_box{.name = "Anteprima", .place = centred, .min_size = {164, 94}, .fit = Fit::keep},
            _no_photo =
                label{
                    .place = fill_parent,
                    .visible = false,
                    .text = translated("SEGNALA_PHOTO_NONE"),
                    .color = GREY,
                    .align = Align::centre,
                    .wrap = true,
                }
        ),
        column{.share = 1, .gap = 6}(
            heading(translated("SEGNALA_PHOTO")),
            _remove =
                button{
                    .name = "TogliFoto",
                    .text = translated("SEGNALA_PHOTO_REMOVE"),
                    .pressed = {this, &SegnalaProblemaUI::togli_foto},
                },
            label{.text = translated("SEGNALA_INFO"), .font_size = 11, .color = GREY, .wrap = true}
        )
    );
}

// ---- What the player does ----

void SegnalaProblemaUI::scegli(const std::string& categoria) {
    _categoria = categoria;
    // The buttons are set by hand because the test calls this without a click. An id that no
    // button has leaves them all up, yet counts as chosen in invia.
    for (Button* button : _categories->children<Button>()) button->down = button->name == "Cat_" + categoria;
    // Only the demand for a category is taken back, since it has just been met; another message
    // stays.
    if (_status->text == translated("SEGNALA_NEED_TYPE")) tell("", GREY);
}

void SegnalaProblemaUI::togli_foto() {
    // invia sends whatever _foto holds, so emptying it is what leaves the photo out. There is no
    // way back: the button is disabled, and the photo isn't kept elsewhere.
    _foto.clear();
    _preview->visible = false;
    _no_photo->visible = true;
    _remove->disabled = true;
}

void SegnalaProblemaUI::invia() {
    constexpr size_t SHORTEST = 3;
    // After a report has been accepted the same button closes the window, so this comes before all
    // checks.
    if (_sent) return chiudi();
    if (_categoria.empty()) return tell(translated("SEGNALA_NEED_TYPE"), RED);
    // Blanks at the ends don't count: "  ab " has a length of 2 and is refused. What is sent is
    // the text as it was written.
    if (length(trimmed(*_description->text)) < SHORTEST) {
        screen.focus = _description;
        return tell(translated("SEGNALA_NEED_TEXT"), RED);
    }
    auto* reporter = service<CrashReporter>();
    if (!reporter) return tell(translated("SEGNALA_ERROR"), RED);
    // One report at a time: the button stays disabled until on_outcome. It is set before segnala
    // is called, so that on_outcome would have the last word even if it ran within that call.
    _send->disabled = true;
    if (screen.focus == _description) screen.focus = nullptr;
    tell(translated("SEGNALA_SENDING"), GRIGIO_TESTO);
    reporter->segnala(
        {.categoria = _categoria, .descrizione = *_description->text, .foto = _foto},
        {this, &SegnalaProblemaUI::on_outcome}
    );
}

void SegnalaProblemaUI::on_outcome(const ReportOutcome& outcome) {
    _send->disabled = false;
    // Neither a missing number nor 0 is shown, but "?". The number is read only where it isn't 0,
    // and so is there.
    const std::string number = outcome.numero.value_or(0) ? std::to_string(*outcome.numero) : "?";
    if (outcome.stato == "ok") tell(translated("SEGNALA_OK", number), GREEN);
    else if (outcome.stato == "in_coda") tell(translated("SEGNALA_QUEUED"), YELLOW);
    else tell(translated(outcome.stato == "limite" ? "SEGNALA_LIMIT" : "SEGNALA_ERROR"), RED);
    // A queued report counts as sent, or another press would send it a second time. After any
    // other outcome the entries stay, and the player can press again.
    _sent = outcome.stato == "ok" || outcome.stato == "in_coda";
    if (_sent) {
        _send->text = translated("SEGNALA_CLOSE");
        _cancel->visible = false;
        // From here on the window is only there to be read and closed; what it shows is what was
        // sent.
        for (Button* button : _categories->children<Button>()) button->disabled = true;
        _remove->disabled = true;
        _description->read_only = true;
    }
    log_line("[Segnala] esito: %s", outcome.as_json().to_text({.sorted = true}));
    // The delay gives the message time to appear on the screen. The function captures nothing,
    // since _salva_schermo is static, so the window may be closed by then.
    if (_in_prova) after(0.5, [] { _salva_schermo("segnala_prova_esito.png"); });
}

void SegnalaProblemaUI::tell(const std::string& text, Color color) {
    _status->text = text;
    _status->color = color;
}

// ---- Where it stands ----

void SegnalaProblemaUI::arrange() {
    constexpr float LARGER_FOR_FINGERS = 1.9f;
    // The window is in the tree a frame before open() builds the board, so this can be called when
    // there is none.
    if (_board) centre_on_screen(*_board, LARGER_FOR_FINGERS);
    Control::arrange();
}

// ---- Filling itself in, for a test ----

Task SegnalaProblemaUI::_esegui_prova(std::string prova_testo) {
    // Tells on_outcome to take the last of the three pictures. open() doesn't wait for this task,
    // which is why it has a copy of the text too.
    _in_prova = true;
    // "chat|No sound" chooses chat and writes "No sound". Without a bar the whole text is the
    // category, and the description is "prova".
    const size_t bar = prova_testo.find('|');
    co_await seconds(0.5);
    _salva_schermo("segnala_prova_finestra.png");
    scegli(prova_testo.substr(0, bar));
    _description->text = bar == prova_testo.npos ? "prova" : prova_testo.substr(bar + 1);
    co_await seconds(0.3);
    _salva_schermo("segnala_prova_compilata.png");
    // The same way as for a player, with the same checks: a text like "|abc" has no category, so
    // it stops at the message and no report goes out.
    invia();
}

void SegnalaProblemaUI::_salva_schermo(const std::string& name) {
    const Image picture = picture_of_window();
    if (picture.empty()) return;
    user_data.write_unsynced(name, as_text(encode_png(picture)));
    log_line("[Segnala] schermo salvato: %s", user_data.absolute(name));
}
