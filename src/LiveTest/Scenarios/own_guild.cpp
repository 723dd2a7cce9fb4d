// Tells what changes over the heads, and founds a guild.
//
//     --live-test-mia-gilda            the player's own guild, with its mark
//     --live-test-cartelli             the signs above players' shops
//     --live-test-fonda-gilda=NAME     what he answers when the server asks how his guild is to be called
//
// What else is to be seen, and told whenever it has changed, is a row of SIGHTS.
#include <boost/algorithm/string/join.hpp>
#include <filesystem>

#include "src/Client/made_windows.h"
#include "src/Guilds/guild_marks.h"
#include "src/LiveTest/heard_line.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Social/guild_name_dialog.h"
#include "src/UI/Trade/cartello_mercatino.h"
#include "src/World/Actors/etichetta_nome.h"
#include "src/World/Player/player.h"

namespace {

// An empty string means that there is no player to speak of, and watch() then says nothing. Having
// no guild is news of its own and gives a line.
std::string own_guild(GameClient& gc) {
    const Player* player = gc.player();
    if (!player) return "";
    const int guild = player->stato_pc.guild.value_or(0);
    if (guild == 0)
        return fill_text("MIA GILDA %s: nessuna gilda (guild id 0), niente sopra il nome", player->player_name);

    const EtichettaGilda* tag = player->name_label ? player->name_label->child<EtichettaGilda>() : nullptr;
    // A label whose guild id is 0 is treated like no label at all, so name, "mostrata" and
    // "stemma" below all tell that nothing is shown.
    if (tag && tag->guild_id == 0) tag = nullptr;
    // The label may exist and still be hidden by a node above it, so the whole way up the tree is
    // asked. The mark must have a picture besides, or it would count as shown while there is
    // nothing to see.
    const bool shown = tag && tag->etichetta && tag->etichetta->visible_in_tree();
    const bool marked = tag && tag->stemma && tag->stemma->visible_in_tree() && tag->stemma->picture;
    // What has been loaded is told next to what is drawn: a mark_id other than -1 together with
    // "stemma=no" means that the atlas knows the guild's mark but the label over the head doesn't
    // show it.
    const std::map<u32, u16>& marks = gc.guild_marks.atlas().marks;
    const auto mark = marks.find(u32(guild));
    constexpr auto LINE =
        "MIA GILDA %s: gilda id=%d nome='%s' (GUILD_NAME: '%s') mostrata=%s stemma=%s mark_id=%d "
        "stemmi scaricati=%s";
    return fill_text(
        LINE,
        player->player_name,
        guild,
        tag ? tag->nome_gilda : "",
        gc.guild_marks.nome(u32(guild)),
        shown,
        marked ? "si" : "no",
        mark == marks.end() ? -1 : int(mark->second),
        gc.guild_marks.scaricato
    );
}

std::string shop_signs(GameClient& gc) {
    using Sign = CartelloMercatino::Description;
    std::vector<Sign> all = window(gc, gc.shop_signs).descrizione();
    std::ranges::sort(all, {}, &Sign::vid);  // they lie by distance, so each step would be news
    std::vector<std::string> signs;
    for (const Sign& sign : all) {
        // Only the last folder and the file are told: "a/b/c.png" becomes "b/c.png".
        const std::filesystem::path frame = sign.cornice[0];
        constexpr auto SIGN = "vid=%d stile=%d (%s) cornice=%s testo='%s' visibile=%s %dx%d";
        signs.push_back(fill_text(
            SIGN,
            sign.vid,
            sign.stile,
            sign.nome_stile,
            (frame.parent_path().filename() / frame.filename()).string(),
            sign.testo,
            sign.visibile,
            int(sign.dimensione.x),
            int(sign.dimensione.y)
        ));
    }
    return fill_text("CARTELLI %d in vista: %s", signs.size(), boost::join(signs, "; "));
}

// One thing to look at again and again. The function makes the whole line anew each time; watch()
// compares it with the last one, so whatever changes without being news must be kept out of it or
// put in a fixed order.
struct Sight {
    std::string_view option;
    double between;                       // seconds
    std::string (*told)(GameClient& gc);  // empty: there is nothing to tell now
};
constexpr Sight SIGHTS[] = {{"--live-test-mia-gilda", 2, own_guild}, {"--live-test-cartelli", 3, shop_signs}};

}  // namespace

// Each option that is given starts a task of its own, and these run side by side: one watch() for
// each sight, and found() for the guild. hear() only logs what the server says and steers none of
// them.
class LiveTestGildaCartelli : public Scenario {
public:
    using Scenario::Scenario;

private:
    void entered() override {
        for (const Sight& sight : SIGHTS)
            if (live_test_option(sight.option)) watch(sight);
        const auto name = live_test_option("--live-test-fonda-gilda=");
        if (name) found(*name);
        // Listening serves both the founding and the watch over the own guild; with
        // --live-test-cartelli alone the packets aren't needed.
        if (name || live_test_option("--live-test-mia-gilda"))
            gc.network_manager.packet_received.connect(this, &LiveTestGildaCartelli::hear);
    }
    // Counts only in the game, so the first look of watch() comes after six seconds of play and
    // not of login.
    bool clock_runs() const override { return gc.is_in_game; }

    Task watch(Sight sight) {
        constexpr double FIRST = 6;
        std::string last;
        co_await at(FIRST);
        while (true) {
            const std::string now = sight.told(gc);
            // Empty lines are passed over without touching last. A sight that vanishes and comes
            // back just as it was is therefore not told a second time.
            if (!now.empty() && now != last) log("%s", last = now);
            co_await pause(sight.between);
        }
    }

    // Once. If the server doesn't like the name, the player may choose another one.
    Task found(std::string name) {
        // The name is taken by value because the task outlives entered(), whose own copy is gone
        // when the server at last asks for a name.
        co_await until([this] { return is_shown(gc.guild_name_ui); });
        NomeGildaDialog& dialog = *gc.guild_name_ui;
        const std::string title = dialog.descendant<Kalvo2Ui::Board>()->title;
        log("FONDA GILDA finestra aperta ('%s'), scrivo '%s' e premo OK", title, name);
        // The field has to be filled before conferma() is called, which stands for the OK button.
        dialog.campo->text = name;
        dialog.conferma();
    }

    void hear(int opcode, BytesView packet) {
        if (opcode == GC_REQUEST_MAKE_GUILD) log("FONDA GILDA ricevuto GC_REQUEST_MAKE_GUILD");
        // The fourth byte is the sub number, so a packet of fewer than four bytes is left out
        // before it is read.
        if (opcode == GC_GUILD && packet.size() >= 4) log("GILDA GC_GUILD sub=%d (%d byte)", packet[3], packet.size());
        const std::string said = HeardLine(opcode, packet).text;
        const auto begins = [&said](std::string_view number) { return said.starts_with(number); };
        constexpr std::string_view ANSWERS[] = {"571", "778", "779", "776", "777"};
        // An answer is known either by the number its text starts with or by "AnswerMakeGuild"
        // anywhere in it.
        if (std::ranges::any_of(ANSWERS, begins) || said.find("AnswerMakeGuild") != said.npos)
            log("FONDA GILDA risposta del server in chat: '%s'", said);
    }
};

template MadeScenario made<LiveTestGildaCartelli>(GameClient& gc);
