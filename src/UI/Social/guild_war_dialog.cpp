/*
 * Asks for a guild's name and a type of war, or shows both as another guild has set them. The two
 * public constructors lead to one private one, where `answers` decides between a field to write in
 * and a fixed label. OK and Enter go through agree(), Cancel and the board's close button through
 * close(). Either only emits a signal; whoever listens has to remove the dialog.
 */
#include "src/UI/Social/guild_war_dialog.h"

#include "engine/text/trim.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr const char* TIPI[] = {"GUILD_WAR_NORMAL", "GUILD_WAR_WARP", "GUILD_WAR_CTF"};  // as the server counts them
constexpr int LONGEST_NAME = 12;

}  // namespace

// The empty declaration has type 0, so the first type starts pressed.
GuildWarDialog::GuildWarDialog() : GuildWarDialog({}, false) {}
GuildWarDialog::GuildWarDialog(const Declaration& asked) : GuildWarDialog(asked, true) {}

GuildWarDialog::GuildWarDialog(const Declaration& asked, bool answers_one)
    : Control({.name = answers_one ? "AcceptGuildWarDialog" : "DeclareGuildWarDialog", .min_size = {230, 130}}),
      answers(answers_one),
      guild(asked.guild) {
    // Who answers can't choose how it is fought.
    const auto type_button = [&](int type) {
        // type() finds the pressed button again by this name, so "Tipo" and the number must stay
        // the same in both places. The shared group lets only one of them be down.
        return button{
            .name = "Tipo" + std::to_string(type),
            .share = 1,
            .text = interfaccia(TIPI[type]),
            .disabled = answers && type != asked.type,
            .down = type == asked.type,
            .group = _types,
        };
    };
    // In an answer `field` stays null, which entered() tests before it gives it the focus.
    std::unique_ptr<Control> enemy;
    if (answers) enemy = label{.name = "InputValue", .share = 1, .text = guild, .color = GOLD}();
    else
        enemy = field = line_edit{
            .name = "InputValue",
            .share = 1,
            .most_characters = LONGEST_NAME,
            .submitted = {this, [this](const std::string&) { agree(); }},
        };
    const std::string title = interfaccia(answers ? "GUILD_WAR_ACCEPT" : "GUILD_WAR_DECLARE");
    add(board{.title = title, .close = {this, &GuildWarDialog::close}}(column{.gap = 8}(
        row{.gap = 8}(small_text(interfaccia("GUILD_WAR_ENEMY")), std::move(enemy)),
        small_text(interfaccia("GUILD_WAR_BATTLE_TYPE")),
        row{}(each(std::size(TIPI), type_button)),
        row{.gap = 8}(
            ok =
                button{
                    .name = "AcceptButton",
                    .share = 1,
                    .text = interfaccia("OK"),
                    .pressed = {this, &GuildWarDialog::agree},
                },
            cancel =
                button{
                    .name = "CancelButton",
                    .share = 1,
                    .text = interfaccia("CANCEL"),
                    .pressed = {this, &GuildWarDialog::close},
                }
        )
    )));
}

void GuildWarDialog::entered() {
    constexpr float FOR_FINGERS = 1.5f;
    centre_on_screen(*this, FOR_FINGERS);
    if (field) screen.focus = field;
}

// Compares the name of the group's pressed button with "Tipo0", "Tipo1" and so on; 0 if none is
// down.
int GuildWarDialog::type() const {
    for (int type = 0; type < int(std::size(TIPI)); ++type)
        if (_types->down && _types->down->name == "Tipo" + std::to_string(type)) return type;
    return 0;
}

void GuildWarDialog::agree() {
    // "  Lupi " is sent as "Lupi". If only blanks were written nothing is emitted, and the dialog
    // stays open for another try.
    const std::string other = answers ? guild : trimmed(*field->text);
    if (!other.empty()) agreed.emit(other, type());
}

void GuildWarDialog::close() { cancelled.emit(guild); }
