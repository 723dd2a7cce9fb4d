// The guild's mark, its symbol and its wars in the social scenario.
//
//     gilda-stemma:/home/ada/lupo.png  gilda-bandiera:...
//     gilda-stemma-adatta:...  gilda-bandiera-adatta:...        any picture will do
//     gilda-stemma-pulsante  gilda-bandiera-pulsante  gilda-dichiara:Lupi:0
#include "src/Client/game_client.h"
#include "src/Guilds/guerra_gilda.h"
#include "src/Guilds/guild_mark_uploader.h"
#include "src/Guilds/guild_marks.h"
#include "src/Guilds/guild_picture_upload.h"
#include "src/LiveTest/Scenarios/social.h"
#include "src/UI/Social/guild_ui.h"
#include "src/UI/Social/mark_list_window.h"

namespace {

using Test = LiveTestSociale;
using Step = SocialStep;

// ---- Marks ----

void upload(Test& test, const Step& step) {
    // The word itself carries both choices: gilda-bandiera-adatta gives bandiera by its beginning
    // and true for the last argument by its ending. New words in the table must keep to this
    // pattern.
    const GuildPicture kind = step.word.starts_with("gilda-stemma") ? GuildPicture::stemma : GuildPicture::bandiera;
    const std::string problem = carica_immagine_file(test.gc, kind, step.rest, step.word.ends_with("-adatta"));
    // An empty text means that the upload has started; otherwise it says what stood in the way.
    test.log("STEMMA %s %s -> %s", step.word, step.rest, problem.empty() ? "partito" : problem);
    auto& finished = test.gc.guild_marks.uploader.finito;
    // The connection outlasts the step, so a second upload must not connect again, or each outcome
    // would be logged twice. Anything added below this line would run for the first upload only.
    if (finished.is_heard_by(&test)) return;
    finished.connect(&test, [&test](const std::string& outcome) {
        test.log("STEMMA caricamento finito: %s", outcome);
    });
}

// The signal is a template argument, a pointer to a member of the page, so that both buttons share
// this code.
template <Signal<> GuildInfoPage::*button> void press(Test& test, const Step&) {
    // Opens the window first, since the next line reaches through it to the page.
    show_guild_page(test, "GUILD_INFO");
    (*test.gc.guild_ui->info.*button).emit();
    const MarkListWindow* files = test.gc.mark_list_ui;
    test.log("GILDA dialogo '%s'", is_shown(files) ? files->kind() : "");
}

// ---- Wars ----

void declare_war(Test& test, const Step& step) {
    GuerraGilda& wars = test.gc.guild_wars;
    test.log("PASSO capo della gilda: %s", test.gc.guild.sono_capo());
    wars.apri_dichiara();
    // Logged before the answer, while the dialog still stands as it was opened.
    test.log("PASSO dialogo: %s", wars.dialogo_aperto());
    wars.premi(true, step.first, Json(step.second).as(0));
}

const SocialSteps STEPS = {
    {"gilda-stemma", upload},
    {"gilda-stemma-adatta", upload},
    {"gilda-bandiera", upload},
    {"gilda-bandiera-adatta", upload},
    {"gilda-stemma-pulsante", press<&GuildInfoPage::mark_pressed>},
    {"gilda-bandiera-pulsante", press<&GuildInfoPage::symbol_pressed>},
    {"gilda-dichiara", declare_war},
};

std::string pixel(const Image& mark, int x, int y) {
    std::string text;
    // Four bytes to a pixel, row after row: in a picture 16 wide, (8,6) begins at 4 * (6 * 16 + 8)
    // = 416. Nothing checks the bounds, so the picture must contain the point.
    const size_t first = size_t(4) * size_t(y * mark.width + x);
    for (size_t i = first; i < first + 4; ++i) text += fill_text("%02x", mark.bytes[i]);
    return text;
}

}  // namespace

void answer_war(LiveTestSociale& test, bool yes) {
    GuerraGilda& wars = test.gc.guild_wars;
    const std::string asked = wars.dialogo_aperto();
    // An empty text means that no dialog is open, and then nothing is pressed or logged.
    if (asked.empty()) return;
    test.log("GUERRA dialogo '%s': premo %s", asked, yes ? "OK" : "Annulla");
    wars.premi(yes);
}

void tell_of_mark(LiveTestSociale& test) {
    const GuildInfoRecord& guild = test.gc.guild->info;
    const GuildUI* shown = test.gc.guild_ui;
    // Guild id 0 stands for no guild, so there is no mark to look up.
    if (!shown || guild.guild_id == 0) return;
    const Image mark = test.gc.guild_marks.atlas().mark_of(guild.guild_id);
    const std::string looks = mark.empty() ? "assente"
                                           : fill_text(
                                                 "presente pixel(0,0)=%s pixel(8,6)=%s",
                                                 pixel(mark, 0, 0),
                                                 pixel(mark, 8, 6)
                                             );
    // Looked up apart from the atlas, so the line can show a mark that has arrived but isn't in
    // the window yet.
    const auto* picture = shown->info->descendant<PictureBox>();
    test.log(
        "STEMMA stato: gilda %d livello %d stemma %s; finestra %s",
        guild.guild_id,
        guild.level,
        looks,
        picture && *picture->picture ? "con stemma" : "senza stemma"
    );
}

void tell_of_wars(LiveTestSociale& test) {
    // Copied into a vector, from which Json makes a list.
    const std::vector<std::string> fights(test.gc._gvg_chiavi.begin(), test.gc._gvg_chiavi.end());
    const std::string boards = Json(test.gc.guild_wars.tabelloni()).to_text();
    test.log("GUERRA stato: tabelloni %s, chiavi GVG %s", boards, Json(fights).to_text());
}
