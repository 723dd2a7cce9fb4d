/*
 * Handles the dialogs by which guild wars are declared and answered, and the boards of those that
 * run. Answers leave as chat commands, and no board appears until inizia() is called. punti() and
 * membri() find the war by its two guilds in either order and write into its sides, which show()
 * hands to the board. An entry whose board is gone is dropped before each lookup, so a war counts
 * only as long as its board is there.
 */
#include "src/Guilds/guerra_gilda.h"

#include <algorithm>

#include "src/Client/game_client.h"
#include "src/Client/server_commands.h"
#include "src/Guilds/guild_marks.h"
#include "src/Network/network_manager.h"
#include "src/UI/Social/guild_war_dialog.h"

// ---- Declaring and answering ----

void GuerraGilda::apri_dichiara() { open(std::make_unique<GuildWarDialog>()); }

// The answer names the other guild in a chat command, so without a real name there is nothing to
// ask.
void GuerraGilda::apri_accetta(const std::string& nome_gilda, int tipo) {
    if (nome_gilda.empty() || nome_gilda == GuildMarks::NO_NAME) return;
    open(std::make_unique<GuildWarDialog>(GuildWarDialog::Declaration{nome_gilda, tipo}));
}

void GuerraGilda::open(std::unique_ptr<GuildWarDialog> dialog) {
    chiudi_dialogo();
    // The same signal serves both dialogs: an answer sends "/war Lupi", a declaration of type 1
    // "/war Lupi 1".
    dialog->agreed.connect(this, [this, answers = dialog->answers](const std::string& guild, int type) {
        gc.network_manager.send_chat(answers ? "/war " + guild : fill_text("/war %s %d", guild, type));
        chiudi_dialogo();
    });
    dialog->cancelled.connect(this, [this, answers = dialog->answers](const std::string& guild) {
        // Only somebody else's declaration needs a refusal. Giving up one's own sends nothing.
        if (answers) gc.network_manager.send_chat("/nowar " + guild);
        chiudi_dialogo();
    });
    _dialogo = gc.ui_container.add(std::move(dialog));
}

void GuerraGilda::chiudi_dialogo() {
    if (_dialogo) _dialogo->free();
}

// ---- The scores ----

// Boards go when the player leaves the game.
void GuerraGilda::forget_lost_boards() {
    std::erase_if(_wars, [](const War& war) { return !war.board; });
}

// The result points into _wars and holds only until an entry is added or erased, and this call may
// itself erase some. Don't keep it over a second call.
GuerraGilda::War* GuerraGilda::war_between(u32 a, u32 b) {
    forget_lost_boards();
    const auto found = std::ranges::find_if(_wars, [=](const War& war) {
        return war.guilds == std::array{a, b} || war.guilds == std::array{b, a};
    });
    return found == _wars.end() ? nullptr : &*found;
}

void GuerraGilda::inizia(u32 alleato, u32 nemico) {
    // Both have declared it at once: nobody waits for an answer any more.
    if (_dialogo && _dialogo->answers && _dialogo->guild == gc.guild_marks.nome(nemico)) chiudi_dialogo();
    // A war that is told twice, or with its guilds the other way round, keeps its one board and
    // its score.
    if (war_between(alleato, nemico)) return;
    War& war = _wars.emplace_back(War{.guilds = {alleato, nemico}, .sides = {}, .board = {}});
    war.board = gc.ui_container.add<GuildWarBoard>();
    // The two ids are captured and not the entry, because _wars moves its entries when it grows or
    // shrinks.
    gc.guild_marks.marks_changed.connect(&*war.board, [this, alleato, nemico] {
        if (War* shown = war_between(alleato, nemico)) show(*shown);
    });
    // Places count from 0, so the third war stands at 2.
    war.board->stand_above(int(_wars.size()) - 1);
    show(war);
}

void GuerraGilda::punti(u32 gilda, u32 avversaria, int valore) {
    War* war = war_between(gilda, avversaria);
    if (!war) return;
    // The sides keep the order that inizia() was given. In a war of 7 and 9, points of 9 against 7
    // go to side 1.
    war->sides[war->guilds[0] == gilda ? 0 : 1].points = valore;
    show(*war);
}

void GuerraGilda::membri(u32 gilda, int quanti, u32 avversaria, int suoi) {
    War* war = war_between(gilda, avversaria);
    if (!war) return;
    const bool in_order = war->guilds[0] == gilda;
    // For a war of 7 and 9, "WarUC 9 10 7 12" comes in the other order: side 0 gets the 12 and
    // side 1 the 10.
    war->sides[0].members = in_order ? quanti : suoi;
    war->sides[1].members = in_order ? suoi : quanti;
    show(*war);
}

void GuerraGilda::fine(u32 alleato, u32 nemico) {
    const War* war = war_between(alleato, nemico);
    if (!war) return;
    // The freed board reads as null, and by that forget_lost_boards() finds the entry. After it
    // `war` is no longer valid, and the boards behind move up by one place.
    war->board->free();
    forget_lost_boards();
    for (size_t i = 0; i < _wars.size(); ++i) _wars[i].board->stand_above(int(i));
}

// Names and marks may come later than the war.
void GuerraGilda::show(War& war) {
    for (size_t i = 0; i < war.sides.size(); ++i) {
        // A name is kept once it is known, but the mark is fetched every time because a download
        // may replace it.
        if (war.sides[i].name.empty()) war.sides[i].name = gc.guild.nome_gilda(war.guilds[i]);
        war.sides[i].mark = gc.guild_marks.picture(war.guilds[i]);
    }
    war.board->show(war.sides);
}

namespace {

// "WarUC 7 12 9 10": guild 7 has 12 in the war, guild 9 has 10.
const ServerCommand FIGHTERS = {"WarUC", 4, [](GameClient& gc, const ServerCommand::Words& words) {
                                    gc.guild_wars.membri(words.vid(1), words.number(2), words.vid(3), words.number(4));
                                }};

}  // namespace

// ---- For tests of the running game ----

std::string GuerraGilda::dialogo_aperto() const {
    return _dialogo ? fill_text("%s %s tipo %d", _dialogo->name, _dialogo->guild, _dialogo->type()) : "";
}

void GuerraGilda::premi(bool ok, const std::string& nome, int tipo) {
    if (!_dialogo) return;
    // An answer already has its guild and type, so only a declaration is filled in. A type without
    // a button of that name leaves the choice as it is.
    if (!nome.empty() && !_dialogo->answers) {
        _dialogo->field->text = nome;
        if (auto* type = _dialogo->descendant<Button>(fill_text("Tipo%d", tipo))) type->down = true;
    }
    (ok ? _dialogo->ok : _dialogo->cancel)->press();
}

std::vector<std::string> GuerraGilda::tabelloni() const {
    std::vector<std::string> all;
    for (const War& war : _wars)
        if (war.board) all.push_back(war.board->text());
    return all;
}
