/*
 * Asks for a companion's name, and for a new one also its sex. apri_creazione() chooses the mode
 * and clears what was entered before; OK, the Enter key and prova_crea() all end in confirm(),
 * which either reports an empty name or hides the window and emits the result.
 */
#include "src/UI/Character/companion_name_ui.h"

#include "engine/text/trim.h"
#include "src/Chat/locale_client.h"
#include "src/Services/asset_io.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;
using LocaleClient::interfaccia;

CompanionNameUI::CompanionNameUI() : DraggableWindow({.name = "CompanionNameUI", .place = centred, .visible = false}) {
    // Both buttons share this group, and the code below just presses one of them without releasing
    // the other.
    const auto group = std::make_shared<ButtonGroup>();
    const auto sex = [&](int number) {
        constexpr const char* FACES[] = {"shaman_m", "shaman_w"};
        return _sex[size_t(number)] = button{
                   .name = FACES[number],
                   .min_size = {64, 64},
                   .icon = AssetIO::picture(fill_text("Assets/Textures/UI/icon/face/%s.png", FACES[number])),
                   .icon_size = {54, 54},
                   .style = theme.slot,
                   .group = group,
               };
    };
    // The server tells of him in a line whose words are cut at blanks.
    const auto leave_out_blanks = [this](const std::string& written) {
        // Works on a copy, as the text comes as a constant reference. Blanks in the middle go too:
        // "Moon Fox" becomes "MoonFox".
        std::string name = written;
        std::erase(name, ' ');
        _name->text = name;
    };
    _board = &add(board{
        .title = interfaccia("TEKRO_BUFF_TITLE_CREATE_BOARD"),
        .close = {this, &CompanionNameUI::hide_window},
    });
    _board->add(column{.min_size = {350, 0}, .gap = 10}(
        label{.text = interfaccia("TEKRO_BUFF_INPUT_NAME_TITLE"), .color = GOLD, .align = Align::centre},
        _name =
            line_edit{
                .most_characters = 16,
                .align = Align::centre,
                .changed = {this, leave_out_blanks},
                .submitted = {this, [this](const std::string&) { confirm(); }},
            },
        _sexes = row{.place = centred, .gap = 16}(each(2, sex)),
        row{.place = centred, .gap = 10}(
            button{.min_size = {100, 30}, .text = interfaccia("OK"), .pressed = {this, &CompanionNameUI::confirm}},
            button{
                .min_size = {100, 30},
                .text = interfaccia("CANCEL"),
                .pressed = {this, &CompanionNameUI::hide_window}}
        )
    ));
}

void CompanionNameUI::apri_creazione(Azione azione) {
    _azione = azione;
    _board->title = interfaccia(azione == CREATE ? "TEKRO_BUFF_TITLE_CREATE_BOARD" : "TEKRO_BUFF_TITLE_CHANGE_NAME");
    _name->text = "";
    // A companion that is renamed keeps its sex, so the choice isn't shown.
    _sexes->visible = azione == CREATE;
    // Each opening begins with the first face, whatever was chosen the last time.
    _sex[0]->down = true;
    place = centred;
    show_window();
    screen.focus = _name;
}

// Uses the mode of the last apri_creazione(), or CREATE if there was none. A sesso other than 0
// counts as 1.
void CompanionNameUI::prova_crea(const std::string& nome, int sesso) {
    _name->text = nome;
    _sex[sesso == 0 ? 0 : 1]->down = true;
    confirm();
}

void CompanionNameUI::confirm() {
    const std::string name = trimmed(*_name->text);
    // The window stays open, so the player can still enter a name.
    if (name.empty()) return name_is_empty.emit();
    // Hidden before the signal, so that a listener may open the window again without having it
    // closed afterwards.
    hide_window();
    // The hidden field must not go on taking the keys, but a focus that lies elsewhere is left
    // alone.
    if (screen.focus == _name) screen.focus = nullptr;
    // The second button counts just for a new companion; a renaming reports 0 even if that button
    // is still down.
    confirmed.emit(_azione, name, _azione == CREATE && _sex[1]->down ? 1 : 0);
}
