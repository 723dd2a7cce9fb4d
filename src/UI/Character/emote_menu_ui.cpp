/*
 * Builds a window of emote buttons, four to a row, from one table of keys and captions. Pressing a
 * button emits emote_selected with the key from its row; playing the emote is left to whoever
 * hears that signal. The window starts hidden.
 */
#include "src/UI/Character/emote_menu_ui.h"

#include "engine/ui/controls.h"
#include "src/UI/Kit/kalvo2_ui.h"

namespace {

struct Emote {
    const char* key;
    const char* caption;
};
constexpr Emote EMOTE_LIST[] = {
    {"clap", "Applauso"},    {"cheer1", "Esulta 1"},  {"cheer2", "Esulta 2"},  {"dance1", "Ballo 1"},
    {"dance2", "Ballo 2"},   {"dance3", "Ballo 3"},   {"dance4", "Ballo 4"},   {"dance5", "Ballo 5"},
    {"dance6", "Ballo 6"},   {"dance7", "Ballo 7"},   {"dance8", "Ballo 8"},   {"dance9", "Ballo 9"},
    {"dance10", "Ballo 10"}, {"dance11", "Ballo 11"}, {"dance12", "Ballo 12"}, {"dance13", "Ballo 13"},
    {"dance14", "Ballo 14"}, {"dance15", "Ballo 15"}, {"dance16", "Ballo 16"}, {"kiss", "Bacio"},
    {"angry", "Rabbia"},     {"sad", "Tristezza"},    {"shy", "Timidezza"},    {"joy", "Gioia"},
};

}  // namespace

EmoteMenuUI::EmoteMenuUI() : DraggableWindow({.name = "EmoteMenuUI", .place = centred, .visible = false}) {
    const auto emote = [this](int number) {
        // The handler below copies just the pointer to the key, which stays valid because the
        // table points at string literals.
        const auto& [key, caption] = EMOTE_LIST[number];
        return button{
            .name = std::string("Btn_") + key,
            .min_size = {76, 32},
            .text = caption,
            .font_size = 12,
            .pressed = {this, [this, key] { emote_selected.emit(key); }},
        };
    };
    // The table's length sets the number of buttons: 24 entries make six rows.
    add(Kalvo2Ui::board{
        .title = "Emote",
        .close = {this, &EmoteMenuUI::hide_window}}(grid{.columns = 4, .gap = 4}(each(std::size(EMOTE_LIST), emote))));
}
