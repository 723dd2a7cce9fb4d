#include "src/UI/Social/guild_request_ui.h"

#include <numbers>

#include "engine/text/trim.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/guild_comandi.h"
#include "src/Player/player_guild.h"
#include "src/Rules/classes.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr int LONGEST_NAME = 12, PER_PAGINA = 8;
constexpr float LINE = 28;

struct Cell {
    const char* caption;
    float width;
};
constexpr std::array<Cell, 6> OF_GUILDS = {{
    {"GUILD_REQUEST_POSITION", 34},
    {"GUILD_REQUEST_GUILD_NAME", 130},
    {"GUILD_REQUEST_LEVEL", 46},
    {"GUILD_REQUEST_RANK", 70},
    {"GUILD_REQUEST_MEMBER", 70},
    {"GUILD_REQUEST_REQUEST", 80},
}};
constexpr std::array<Cell, 5> OF_PEOPLE = {{
    {"GUILD_REQUEST_POSITION", 34},
    {"GUILD_REQUEST_PLAYER_NAME", 150},
    {"GUILD_REQUEST_LEVEL", 46},
    {"GUILD_REQUEST_CLASS", 104},
    {"GUILD_REQUEST_SUB_CLASS", 100},
}};

label text_in(const Cell& cell, const std::string& text, Color color = theme.text) {
    return {
        .min_size = {cell.width, LINE},
        .text = text,
        .font_size = FONT_SIZE,
        .color = color,
        .align = Align::centre,
        .ellipsis = true,
    };
}

std::string branch_of(int race, int group) {
    constexpr const char* CLASSES[] = {"WARRIOR", "ASSASSIN", "SURA", "SHAMAN"};
    const int his = classe_di_race(race);
    if (his >= std::ssize(CLASSES) || group < 1 || group > 2) return testo("GUILD_REQUEST_NONE_SKILL");
    return testo(fill_text("SKILL_GROUP_%s_%d", CLASSES[his], group));
}

std::string class_name(int race) {
    constexpr const char* NAMES[] =
        {"TOOLTIP_WARRIOR", "TOOLTIP_ASSASSIN", "TOOLTIP_SURA", "TOOLTIP_SHAMAN", "TOOLTIP_WOLFMAN"};
    return testo(NAMES[classe_di_race(race)]);
}

void draw_waiting(const Canvas& canvas, Vec2 size) {
    constexpr float OPEN = 1.2f;
    canvas.arc(size / 2.0f, size.x / 2 - 3, 0, 2 * std::numbers::pi_v<float> - OPEN, GOLD, 3);
}

}  // namespace

GuildRequestUI::GuildRequestUI() : DraggableWindow({.name = "GuildRequestUI", .place = centred, .visible = false}) {
    const auto enter = [this](const std::string&) { cerca_nome(); };
    const std::vector<std::string> titles =
        {testo("CHAT_ALL"), testo("EMPIRE_A"), testo("EMPIRE_B"), testo("EMPIRE_C"), testo("GUILD_REQUEST_REQUEST")};
    add(board{.title = testo("GUILD_REQUEST_TITLE"), .close = {this, &GuildRequestUI::hide_window}}(column{.gap = 8}(
        _tabs = tabs{.titles = titles, .changed = {this, &GuildRequestUI::imposta_scheda}},
        space{.min_size = {450, (PER_PAGINA + 1) * LINE}}(
            scroll{}(_rows = column{.gap = 0}),
            _waiting = painting{.place = centred, .min_size = {32, 32}, .paint = {this, draw_waiting}}
        ),
        _pages = row{.name = "pages", .place = centred, .min_size = {0, 26}},
        row{.gap = 8}(
            _search = row{.share = 1, .gap = 8}(
                campo =
                    line_edit{
                        .share = 1,
                        .placeholder = testo("GUILD_REQUEST_GUILD_NAME"),
                        .most_characters = LONGEST_NAME,
                        .submitted = {this, enter},
                    },
                button{
                    .name = "searchNameBtn",
                    .text = testo("GUILD_SEARCH"),
                    .pressed = {this, &GuildRequestUI::cerca_nome}}
            ),
            button{
                .name = "refreshBtn",
                .text = testo("GUILD_REFRESH"),
                .pressed = {this, [this] { imposta_scheda(_tabs->chosen); }},
            }
        )
    )));
    _waiting->pivot = Vec2(0.5f);
}

void GuildRequestUI::show_window() {
    constexpr float LARGER_FOR_FINGERS = 1.9f;
    if (!visible) centre_on_screen(*this, LARGER_FOR_FINGERS);
    DraggableWindow::show_window();
    follow_guild();
    if (!std::exchange(_opened, true)) imposta_scheda(0);
}

// Only who may take somebody in is told who has asked.
void GuildRequestUI::follow_guild() {
    Button& requests = _tabs->title(RICHIESTE);
    requests.disabled = !_guild->ho_permesso(GuildComandi::AUTH_ADD_MEMBER);
    requests.tooltip = requests.disabled ? testo("GUILD_NO_INVITE_PERMISSION") : "";
    show_rows();
}

// ---- Asking for a list ----

void GuildRequestUI::wait_for(int scheda) {
    _tabs->chosen = scheda;
    _search->visible = scheda != RICHIESTE;
    _list = {.scheda = scheda, .pagina = _list.pagina, .pagine = _list.pagine};
    _waiting->visible = true;
    show_rows();
}

void GuildRequestUI::imposta_scheda(int scheda) {
    campo->text = "";
    chiedi(std::clamp<int>(scheda, 0, RICHIESTE), 1);
}

void GuildRequestUI::chiedi(int scheda, int pagina) {
    wait_for(scheda);
    page_wanted.emit(scheda, pagina);
}

void GuildRequestUI::cerca_nome() {
    if (trimmed(*campo->text).empty()) return;
    wait_for(_tabs->chosen);
    name_wanted.emit(_tabs->chosen, campo->text);
}

void GuildRequestUI::update(double delta) {
    constexpr float SPEED = 600 / 180.0f * std::numbers::pi_v<float>;
    if (!is_shown(_waiting)) return;
    _waiting->angle = std::fmod(_waiting->angle + SPEED * float(delta), 2 * std::numbers::pi_v<float>);
}

// ---- What came ----

void GuildRequestUI::ricevi(const GuildRequestList& list) {
    _list = list;
    _tabs->chosen = std::clamp<int>(list.scheda, 0, RICHIESTE);
    _search->visible = _tabs->chosen != RICHIESTE;
    campo->text = "";
    _waiting->visible = false;
    show_rows();
    show_pages();
}

void GuildRequestUI::show_rows() {
    for (Node* old : _rows->children()) old->free();
    auto head = row{.gap = 4}();
    const auto add_captions = [&head](const auto& cells) {
        for (const Cell& cell : cells) head->add(text_in(cell, testo(cell.caption), GOLD));
    };
    if (_tabs->chosen == RICHIESTE) add_captions(OF_PEOPLE);
    else add_captions(OF_GUILDS);
    _rows->add(std::move(head));
    for (const GuildRequestRow& one : _list.righe) _rows->add(_list.people ? row_of_person(one) : row_of(one));
    if (_list.righe.empty() && !_waiting->visible)
        _rows->add(
            label{.min_size = {0, LINE}, .text = testo("GUILD_REQUEST_EMPTY"), .color = GREY, .align = Align::centre}
        );
}

std::unique_ptr<Control> GuildRequestUI::row_of(const GuildRequestRow& guild) {
    const bool mine = guild.id == (*_guild)->info.guild_id;
    const Color color = mine ? GOLD : theme.text;
    auto made = row{.gap = 4}(
        text_in(OF_GUILDS[0], std::to_string(guild.indice), color),
        text_in(OF_GUILDS[1], guild.nome, color),
        text_in(OF_GUILDS[2], std::to_string(guild.livello), color),
        text_in(OF_GUILDS[3], std::to_string(guild.punti), color),
        text_in(OF_GUILDS[4], fill_text("%d/%d", guild.membri, guild.max), color)
    );
    if (mine) return made;
    Ref<Button> box;
    made->add(space{.min_size = {OF_GUILDS[5].width, LINE}}(
        box =
            button{
                .name = "request",
                .place = centred,
                .style = theme.check_box,
                .disabled = _guild->ha_gilda(),
                .down = guild.richiesta}
    ));
    box->toggled.connect(this, [this, guild, box](bool) {
        box->down = guild.richiesta;  // until the server has agreed
        ask_for(guild);
    });
    return made;
}

std::unique_ptr<Control> GuildRequestUI::row_of_person(const GuildRequestRow& person) {
    return button{.style = theme.button, .pressed = {this, [this, person] { decide(person); }}}(row{.gap = 4}(
        text_in(OF_PEOPLE[0], std::to_string(person.indice)),
        text_in(OF_PEOPLE[1], person.nome),
        text_in(OF_PEOPLE[2], std::to_string(person.livello)),
        text_in(OF_PEOPLE[3], class_name(person.race)),
        text_in(OF_PEOPLE[4], branch_of(person.race, person.skill_group))
    ));
}

// The list changes with the server's next one.
void GuildRequestUI::ask_for(const GuildRequestRow& guild) {
    const bool asked = guild.richiesta;
    const std::string question = testo(asked ? "GUILD_REQUEST_REMOVE_REQUEST" : "GUILD_REQUEST_SEND_REQUEST");
    ask(*this, question, [this, id = guild.id, asked] { wished.emit(id, asked ? WITHDRAW : ASK); });
}

void GuildRequestUI::decide(const GuildRequestRow& person) {
    const std::string question = formatta("GUILD_REQUEST_MASTER_REQUEST", without_codes(person.nome));
    const std::vector<Choice> answers = {{interfaccia("YES")}, {interfaccia("GUILD_REQUEST_REMOVE")}};
    choose(*this, question, answers, [this, id = person.id](int answer) {
        wished.emit(id, answer == 0 ? ACCEPT : REJECT);
    });
}

// ---- Pages, five at a time ----

void GuildRequestUI::show_pages() {
    constexpr int GROUP = 5;
    for (Node* old : _pages->children()) old->free();
    const int page = std::max(1, _list.pagina), most = _list.pagine;
    const int first = (page - 1) / GROUP * GROUP + 1;
    const auto way_to = [&](const std::string& text, int target, bool there = true) {
        _pages->add(button{
            .text = text,
            .font_size = FONT_SIZE,
            .disabled = !there,
            .down = target == page,
            .pressed = {this, [this, target] { chiedi(_tabs->chosen, target); }},
        });
    };
    if (most <= 1) return;
    way_to("<<", 1, page > GROUP);
    way_to("<", first - GROUP, first > GROUP);
    for (int number = first; number <= std::min(first + GROUP - 1, most); ++number)
        way_to(std::to_string(number), number);
    way_to(">", first + GROUP, most - first >= GROUP);
    way_to(">>", most, most - first > GROUP);
}

std::string GuildRequestUI::descrivi() const {
    constexpr auto STATE = "aperta=%s scheda=%d pagina=%d/%d attesa=%s scala=%.2f | ";
    std::string
        text = fill_text(STATE, *visible, *_tabs->chosen, _list.pagina, _list.pagine, *_waiting->visible, *scale);
    for (const GuildRequestRow& one : _list.righe) {
        if (&one != &_list.righe.front()) text += "; ";
        text += fill_text("%d %s lv%d", one.indice, one.nome, one.livello);
        if (_list.people) text += fill_text(" (pid %d)", one.id);
        else text += fill_text(" punti %d %d/%d%s", one.punti, one.membri, one.max, one.richiesta ? " [x]" : " [ ]");
    }
    return text;
}
