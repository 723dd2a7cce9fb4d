// The windows about guilds: what the player does in them on its way to the server, and what opens and fills them.
#include "src/Chat/testi_gioco.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Guilds/guerra_gilda.h"
#include "src/Guilds/guild_marks.h"
#include "src/Guilds/guild_picture_upload.h"
#include "src/Network/guild_comandi.h"
#include "src/Network/network_manager.h"
#include "src/Packets/guild_fields.h"
#include "src/Packets/subjects.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/guild_name_dialog.h"
#include "src/UI/Social/guild_request_ui.h"
#include "src/UI/Social/guild_ui.h"

// ---- The player's own guild ----

namespace {

using namespace GuildComandi;

// Turns what the player does in the guild windows into requests to the server, and opens and fills
// the windows for founding a guild and for finding one. The wire() methods connect signals to the
// session, directly or through functions that first ask for an amount, a name or a confirmation.
// Nothing the player wishes is written into gc.guild here; GuildUI follows that state and shows
// what has become of it. Pages of guilds and applicants come in through LISTS, become rows and go
// to the request window.
void offer_experience(GameClient& gc) {
    // The upper bound also keeps the amount within the u32 that it is cast to when it is sent.
    constexpr i64 LEAST = 100, MOST_AT_ONCE = 999'999'999;
    const i64 exp = gc.points[POINT_EXP];
    // Exactly 100 is still too little; with 101 the player may choose 100 or 101.
    if (exp <= LEAST) return void(tell(*gc.guild_ui, testo("GUILD_SHORT_EXP")));
    ask_amount(
        *gc.guild_ui,
        testo("GUILD_OFFER_EXP"),
        {.first = LEAST, .most = std::min(exp, MOST_AT_ONCE)},
        [&gc](i64 amount) { offri_exp(gc.network_manager, u32(amount)); }
    );
}

void refill_power(GameClient& gc) {
    constexpr i64 GUILD_MONEY_PER_GSP = 100;
    // A function and not a number, because it is asked again when the player confirms, and the
    // power may have changed by then.
    const auto missing = [&gc]() -> i64 { return gc.guild->skills.max_power - gc.guild->skills.power; };
    const auto tell_full = [&gc] { tell(*gc.guild_ui, testo("GUILD_CANNOT_HEAL_GSP_ANYMORE")); };
    if (missing() <= 0) return tell_full();
    // The inner functions run after refill_power has returned, so they hold copies of missing and
    // tell_full. Only gc is held by reference, and it has to outlive the questions.
    ask_amount(*gc.guild_ui, testo("GUILD_HEAL_GSP"), {.first = 1, .most = missing()}, [=, &gc](i64 points) {
        // The price is only worked out for the question: 30 points are shown as 3000. What goes to
        // the server is the number of points.
        const std::string question = formatta("GUILD_DO_YOU_HEAL_GSP", points * GUILD_MONEY_PER_GSP, points);
        ask(*gc.guild_ui, question, [=, &gc] {
            // If 50 points were chosen and only 20 are still missing, 20 are asked for. At 0 or
            // below nothing is sent and the player is told that it is full.
            const i64 still = std::min(points, missing());  // others may have refilled it meanwhile
            if (still > 0) ricarica_energia(gc.network_manager, u32(still));
            else tell_full();
        });
    });
}

void rename_grade(GameClient& gc, int grade) {
    // Grades are numbered from 1 and the list from 0, so grade 1 is found at 0. A grade of 0 would
    // turn into a huge index; callers must pass one that the list has.
    line_edit field = {
        .text = gc.guild->grades[size_t(grade - 1)].name,
        .placeholder = testo("GUILD_DEFAULT_GRADE"),
        .most_characters = GUILD_GRADE_NAME_MAX_LEN,
    };
    const std::string question = interfaccia("GUILD_GRADE_CHANGE_GRADE_NAME");
    ask_text(*gc.guild_ui, question, std::move(field), [&gc, grade](const std::string& written) {
        cambia_nome_grado(gc.network_manager, grade, written);
    });
}

}  // namespace

void GuildUI::wire(GameClient& gc) {
    NetworkManager& session = gc.network_manager;
    follow(gc.guild);
    info->offer_pressed.connect(this, [&gc] { offer_experience(gc); });
    info->war_pressed.connect(&gc.guild_wars, &GuerraGilda::apri_dichiara);
    info->mark_pressed.connect(this, [&gc] { choose_guild_picture(gc, GuildPicture::stemma); });
    info->symbol_pressed.connect(this, [&gc] { choose_guild_picture(gc, GuildPicture::bandiera); });
    // The mark depends on two things that change independently, the guild's id and the pictures
    // that are known. It is therefore drawn anew on either signal.
    const auto show_mark = [this, &gc] { info->aggiorna_marchio(gc.guild_marks.picture(gc.guild->info.guild_id)); };
    gc.guild_marks.marks_changed.connect(this, show_mark);
    gc.guild.changed.connect(this, show_mark);
    // Called once directly, since the guild and its mark may be known before this window is
    // connected, and then no signal need follow.
    show_mark();
    info->requests_pressed.connect(this, [&gc] { window(gc, gc.guild_request_ui).toggle_window(); });
    board->posted.connect(&session, &ClientPackets::send_guild_post_comment);
    board->deleted.connect(&session, &ClientPackets::send_guild_delete_comment);
    board->refresh_pressed.connect(&session, &ClientPackets::send_guild_refresh_comment);
    // This function outlives wire(), and [&] works only because session is itself a reference to
    // gc's member. An ordinary local variable used in here would be gone by the time of the call.
    // The same holds for the others below that capture with [&].
    members->grade_chosen.connect(&session, [&](u32 pid, int grade) { cambia_grado_membro(session, pid, grade); });
    members->general_chosen.connect(&session, [&](u32 pid, bool general) { cambia_generale(session, pid, general); });
    skills->used.connect(&session, [&](int skill) { session.send_guild_use_skill(u32(skill), 0); });
    skills->raised.connect(&session, [&](int skill) { alza_skill(session, skill); });
    skills->refill_pressed.connect(this, [&gc] { refill_power(gc); });
    grades->name_pressed.connect(this, [&gc](int grade) { rename_grade(gc, grade); });
    grades->rights_chosen.connect(&session, [&](int grade, int rights) {
        cambia_permessi_grado(session, grade, rights);
    });
}

namespace {

const WindowId GUILD = {"guild", Key::g, &Windows::guild_ui};

}  // namespace

// ---- Founding one ----

void NomeGildaDialog::wire(GameClient& gc) {
    chosen.connect(&gc.network_manager, &ClientPackets::send_answer_make_guild);
}

namespace {

// Nothing is read from the packet: its arrival alone opens the dialog, and the chosen name goes
// back through the dialog's own wire().
void ask_for_name(GameClient& gc, const Packet<1>&) { window(gc, gc.guild_name_ui).apri(); }

}  // namespace

// ---- Who looks for whom ----

void GuildRequestUI::wire(GameClient& gc) {
    NetworkManager& session = gc.network_manager;
    // The window keeps a pointer to the one guild state, not a copy, so gc.guild has to live as
    // long as the window uses it.
    _guild = &gc.guild;
    gc.guild.changed.connect(this, &GuildRequestUI::follow_guild);
    page_wanted.connect(&session, &ClientPackets::send_guild_request_page);
    name_wanted.connect(&session, &ClientPackets::send_guild_request_name);
    wished.connect(&session, &ClientPackets::send_guild_request);
}

namespace {

template <class Entry> std::vector<GuildRequestRow> rows(const std::vector<Entry>& entries) {
    std::vector<GuildRequestRow> all;
    for (const Entry& entry : entries) all.push_back(entry.row());
    return all;
}

// The results of a search come without pages, so only the tab and the rows are filled in.
void found(GameClient& gc, const GuildsFound& p) {
    window(gc, gc.guild_request_ui).ricevi({.scheda = p.tab, .righe = rows(p.guilds)});
}

// One body for guilds and applicants; the entry type alone decides what the people flag says. Page
// 0 becomes 1, and a page number such as 4,000,000,000 is cut to 100000 before the cast to int,
// which couldn't hold it.
template <class Entry> void list_page(GameClient& gc, const GuildListPage<Entry>& p) {
    constexpr int MOST_PAGES = 100000;  // that one can count on
    window(gc, gc.guild_request_ui)
        .ricevi({
            .scheda = p.tab,
            .pagina = int(std::clamp<u32>(p.page, 1, MOST_PAGES)),
            .pagine = std::clamp(p.pages, 0, MOST_PAGES),
            .people = std::same_as<Entry, ApplicantEntry>,
            .righe = rows(p.entries),
        });
}

// The kind lies at 5 here, not at 3 as in the guild news.
const PacketTable<GameClient> LISTS = {
    {.kind_at = 5},
    {{GUILD_PAGE, list_page<GuildEntry>}, {GUILDS_FOUND, found}, {APPLICANT_PAGE, list_page<ApplicantEntry>}},
};

const PacketSubject GUILD_WINDOWS = {{GC_REQUEST_MAKE_GUILD, ask_for_name}, {GC_GUILD_REQUEST, LISTS}};

// The server's command toggles like the button does: if the window is already open, it closes.
const ServerCommand OPEN = {"OpenGuildRequest", 0, [](GameClient& gc, const ServerCommand::Words&) {
                                window(gc, gc.guild_request_ui).toggle_window();
                            }};

}  // namespace
