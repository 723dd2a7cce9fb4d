/*
 * Shows the request board: lists of guilds to apply to, and a list of people who have applied.
 * Each request for a list goes through wait_for(), which empties the rows and shows the turning
 * picture, and then out as page_wanted or name_wanted. The answer comes in through ricevi(), which
 * replaces _list and rebuilds rows and page buttons. Ticks and decisions leave as wished and
 * change nothing here; the display follows the next list. _guild has to be set before the window
 * is shown or rows are built.
 */
#include "src/UI/Social/guild_request_ui.h"

#include <numbers>

#include "engine/core/turn.h"
#include "engine/text/trim.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/guild_comandi.h"
#include "src/Player/player_guild.h"
#include "src/Rules/classes.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Social/guild_request_immagini.h"

using namespace Kalvo2Ui;
using GuildRequestImmagini::looks_of, GuildRequestImmagini::tex;

namespace {

constexpr int LONGEST_NAME = 12;
constexpr float LINE = 21, GAP = 4;

// Where things lie on the pictures.
constexpr Vec2 TAB = {77, 32};
constexpr Place TABS = {.parent_point = {0.5f, 0}, .own_point = {0.5f, 0}, .offset = {0, 7}};
constexpr Sides HEADINGS = {4, 1, 4, -23}, LINES = {4, 26, 2, 24};
constexpr Place PAGES = {.parent_point = {0.5f, 1}, .own_point = {0.5f, 1}, .offset = {0, -4}};

struct Cell {
    const char* caption;
    float width;
};
// Captions and rows take their widths from the same table, which keeps the columns in line. With
// the gaps this one is 410 + 5 * 4 = 430 wide, the one for people 416 + 4 * 4 = 432. The rows
// address the cells by index, so the order matters.
constexpr std::array<Cell, 6> OF_GUILDS = {{
    {"GUILD_REQUEST_POSITION", 30},
    {"GUILD_REQUEST_GUILD_NAME", 124},
    {"GUILD_REQUEST_LEVEL", 44},
    {"GUILD_REQUEST_RANK", 70},
    {"GUILD_REQUEST_MEMBER", 66},
    {"GUILD_REQUEST_REQUEST", 76},
}};
constexpr std::array<Cell, 5> OF_PEOPLE = {{
    {"GUILD_REQUEST_POSITION", 30},
    {"GUILD_REQUEST_PLAYER_NAME", 146},
    {"GUILD_REQUEST_LEVEL", 44},
    {"GUILD_REQUEST_CLASS", 100},
    {"GUILD_REQUEST_SUB_CLASS", 96},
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

// Only four classes have branches here, numbered 1 and 2. A class index of 4 or more, or another
// group such as 0, gives the text for no branch. Class 1 with group 2 looks up
// SKILL_GROUP_ASSASSIN_2.
std::string branch_of(int race, int group) {
    constexpr const char* CLASSES[] = {"WARRIOR", "ASSASSIN", "SURA", "SHAMAN"};
    const int his = classe_di_race(race);
    if (his >= std::ssize(CLASSES) || group < 1 || group > 2) return testo("GUILD_REQUEST_NONE_SKILL");
    return testo(fill_text("SKILL_GROUP_%s_%d", CLASSES[his], group));
}

// Indexes the names directly, so classe_di_race() has to stay within 0 to 4 for whatever race the
// list brings.
std::string class_name(int race) {
    constexpr const char* NAMES[] =
        {"TOOLTIP_WARRIOR", "TOOLTIP_ASSASSIN", "TOOLTIP_SURA", "TOOLTIP_SHAMAN", "TOOLTIP_WOLFMAN"};
    return testo(NAMES[classe_di_race(race)]);
}

// The tabs have no pictures of their own: the strip behind them is one picture for each chosen
// tab, and only the text colour differs here.
ButtonStyle plain_tab() {
    const auto look = [](Color text) { return ButtonStyle::Look{{.padding = {4, 0}}, text}; };
    return {.normal = look(GRIGIO_TESTO), .hover = look({}), .pressed = look(GOLD), .disabled = look(DIM)};
}

FieldStyle name_field() {
    const BoxStyle box = {.padding = {6, 0}, .picture = tex("editline"), .kept = 4};
    FieldStyle style = theme.field;
    style.normal = style.focus = box;
    return style;
}

// Wraps a row of cells in a button as wide as the list, so the whole line lights up. An empty
// signal makes a line that lights up but does nothing when pressed.
std::unique_ptr<Button> line(
    const std::string& normal, const std::string& lit, Signal<> pressed, std::unique_ptr<Row> cells
) {
    return button{
        .min_size = {0, LINE},
        .style = picture_looks(tex(normal), tex(lit), tex(lit)),
        .pressed = std::move(pressed),
    }(std::move(cells));
}

}  // namespace

// The position of a title is the tab's number, used for the strip's picture and given out with
// each request, so titles can't be reordered alone. The refresh button chooses the current tab
// anew, which also clears the search and goes back to page 1.
GuildRequestUI::GuildRequestUI() : DraggableWindow({.name = "GuildRequestUI", .place = centred, .visible = false}) {
    const auto enter = [this](const std::string&) { cerca_nome(); };
    const std::vector<std::string> titles =
        {testo("CHAT_ALL"), testo("EMPIRE_A"), testo("EMPIRE_B"), testo("EMPIRE_C"), testo("GUILD_REQUEST_REQUEST")};
    add(board{
        .title = testo("GUILD_REQUEST_TITLE"),
        .close = {this, &GuildRequestUI::hide_window},
        .sides = {12, 5, 12, 14},
    }(column{.gap = 6}(
        _strip = picture_box{.place = top_centre(0)}(
            _tabs =
                tabs{
                    .place = TABS,
                    .titles = titles,
                    .style = plain_tab(),
                    .changed = {this, &GuildRequestUI::imposta_scheda},
                }
        ),
        picture_box{.name = "listBox", .place = top_centre(0), .picture = tex("board")}(
            _captions = row{.place = stretched({0, 0}, {1, 0}, HEADINGS), .gap = GAP},
            scroll{.place = stretched({0, 0}, {1, 1}, LINES)}(_rows = column{.gap = GAP}),
            _waiting = picture_box{.place = centred, .picture = tex("load_")},
            _pages = row{.name = "pages", .place = PAGES, .gap = 8}
        ),
        space{.min_size = {0, 20}}(
            _search = row{.gap = 8}(
                campo =
                    line_edit{
                        .share = 1,
                        .placeholder = testo("GUILD_REQUEST_GUILD_NAME"),
                        .most_characters = LONGEST_NAME,
                        .font_size = FONT_SIZE,
                        .style = name_field(),
                        .submitted = {this, enter},
                    },
                button{
                    .name = "searchNameBtn",
                    .text = testo("GUILD_SEARCH"),
                    .font_size = FONT_SIZE,
                    .style = looks_of("search_name"),
                    .pressed = {this, &GuildRequestUI::cerca_nome},
                },
                button{
                    .name = "refreshBtn",
                    .text = testo("GUILD_REFRESH"),
                    .font_size = FONT_SIZE,
                    .style = looks_of("refresh"),
                    .pressed = {this, [this] { imposta_scheda(_tabs->chosen); }},
                }
            )
        )
    )));
    // RICHIESTE is the last tab, so this reaches all the titles.
    for (int tab = 0; tab <= RICHIESTE; ++tab) {
        Button& title = _tabs->title(tab);
        title.min_size = TAB;
        title.font_size = FONT_SIZE;
        title.ellipsis = true;
    }
    // Only sets the view. The first list is asked for when the window is first shown.
    show_tab(0);
    // Half of its size, so that the picture turns about its middle.
    _waiting->pivot = Vec2(0.5f);
}

void GuildRequestUI::show_window() {
    constexpr float LARGER_FOR_FINGERS = 1.9f;
    // Centred only when it was hidden; showing it again while open leaves it where the player
    // dragged it.
    if (!visible) centre_on_screen(*this, LARGER_FOR_FINGERS);
    DraggableWindow::show_window();
    follow_guild();
    // Only the first opening asks for a list by itself. Later ones show the last list again until
    // the player asks for another.
    if (!std::exchange(_opened, true)) imposta_scheda(0);
}

// Only who may take somebody in is told who has asked.
void GuildRequestUI::follow_guild() {
    Button& requests = _tabs->title(RICHIESTE);
    requests.disabled = !_guild->ho_permesso(GuildComandi::AUTH_ADD_MEMBER);
    requests.tooltip = requests.disabled ? testo("GUILD_NO_INVITE_PERMISSION") : "";
    // The rows depend on the guild as well: the player's own is golden, and the boxes are disabled
    // for whoever is in one.
    show_rows();
}

// ---- Asking for a list ----

void GuildRequestUI::show_tab(int scheda) {
    _tabs->chosen = scheda;
    _strip->picture = tex(fill_text("tab_%d", scheda));
    // Applicants can't be searched by name, so the field goes away on their tab.
    _search->visible = scheda != RICHIESTE;
}

void GuildRequestUI::wait_for(int scheda) {
    show_tab(scheda);
    // Drops the rows but keeps page and page count. The page buttons aren't rebuilt here either,
    // so they stay in place until the answer comes.
    _list = {.scheda = scheda, .pagina = _list.pagina, .pagine = _list.pagine};
    // Must come before show_rows(), which would otherwise announce an empty list while the answer
    // is still awaited.
    _waiting->visible = true;
    show_rows();
}

void GuildRequestUI::imposta_scheda(int scheda) {
    campo->text = "";
    // A number out of range goes to the nearest tab, so -1 asks for tab 0.
    chiedi(std::clamp<int>(scheda, 0, RICHIESTE), 1);
}

void GuildRequestUI::chiedi(int scheda, int pagina) {
    // Waiting starts before the signal goes out. The other way round, an answer arriving during
    // the emit would be wiped again.
    wait_for(scheda);
    page_wanted.emit(scheda, pagina);
}

void GuildRequestUI::cerca_nome() {
    // A blank field does nothing and leaves the present list standing. Otherwise the search
    // applies to the chosen tab.
    if (trimmed(*campo->text).empty()) return;
    wait_for(_tabs->chosen);
    name_wanted.emit(_tabs->chosen, campo->text);
}

void GuildRequestUI::update(double delta) {
    // 600 degrees a second in radians, about 10.47, so a tenth of a second turns it by 60 degrees.
    // The remainder by a whole turn keeps the angle from growing without end.
    constexpr float SPEED = 600 / 180.0f * std::numbers::pi_v<float>;
    if (!is_shown(_waiting)) return;
    _waiting->angle = std::fmod(_waiting->angle + SPEED * float(delta), WHOLE_TURN);
}

// ---- What came ----

void GuildRequestUI::ricevi(const GuildRequestList& list) {
    _list = list;
    // The answer decides which tab is shown, even if the player has changed it meanwhile. It has
    // to be set before show_rows(), which picks the captions by it.
    show_tab(std::clamp<int>(list.scheda, 0, RICHIESTE));
    campo->text = "";
    // Cleared before the rows are built, so that an empty answer gets its notice.
    _waiting->visible = false;
    show_rows();
    show_pages();
}

// Builds captions and rows anew each time. The captions go by the chosen tab but the rows by
// _list.people, so a list has to come with the tab that fits it.
void GuildRequestUI::show_rows() {
    for (Node* old : _captions->children()) old->free();
    for (Node* old : _rows->children()) old->free();
    const auto add_captions = [this](const auto& cells) {
        for (const Cell& cell : cells) _captions->add(text_in(cell, testo(cell.caption), GOLD));
    };
    if (_tabs->chosen == RICHIESTE) add_captions(OF_PEOPLE);
    else add_captions(OF_GUILDS);
    for (const GuildRequestRow& one : _list.righe) _rows->add(_list.people ? row_of_person(one) : row_of(one));
    if (_list.righe.empty() && !_waiting->visible)
        _rows->add(
            label{.min_size = {0, LINE}, .text = testo("GUILD_REQUEST_EMPTY"), .color = GREY, .align = Align::centre}
        );
}

std::unique_ptr<Control> GuildRequestUI::row_of(const GuildRequestRow& guild) {
    // The player's own guild is golden, looks the same under the pointer, and has no box, since he
    // can't apply to it.
    const bool mine = guild.id == (*_guild)->info.guild_id;
    const Color color = mine ? GOLD : theme.text;
    const std::string look = mine ? "item_0_1" : "item_0_0";
    auto made = row{.gap = GAP}(
        text_in(OF_GUILDS[0], std::to_string(guild.indice), color),
        text_in(OF_GUILDS[1], guild.nome, color),
        text_in(OF_GUILDS[2], std::to_string(guild.livello), color),
        text_in(OF_GUILDS[3], std::to_string(guild.punti), color),
        text_in(OF_GUILDS[4], fill_text("%d/%d", guild.membri, guild.max), color)
    );
    if (mine) return line(look, look, {}, std::move(made));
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
    // The row is captured by copy: _list may be replaced while the box or its question is still
    // there.
    box->toggled.connect(this, [this, guild, box](bool) {
        box->down = guild.richiesta;  // until the server has agreed
        ask_for(guild);
    });
    return line(look, "item_0_1", {}, std::move(made));
}

std::unique_ptr<Control> GuildRequestUI::row_of_person(const GuildRequestRow& person) {
    auto cells = row{.gap = GAP}(
        text_in(OF_PEOPLE[0], std::to_string(person.indice)),
        text_in(OF_PEOPLE[1], person.nome),
        text_in(OF_PEOPLE[2], std::to_string(person.livello)),
        text_in(OF_PEOPLE[3], class_name(person.race)),
        text_in(OF_PEOPLE[4], branch_of(person.race, person.skill_group))
    );
    // Here the whole line is the button, and a press opens the decision about this person.
    return line("item_1_0", "item_1_1", {this, [this, person] { decide(person); }}, std::move(cells));
}

// The list changes with the server's next one.
void GuildRequestUI::ask_for(const GuildRequestRow& guild) {
    const bool asked = guild.richiesta;
    const std::string question = testo(asked ? "GUILD_REQUEST_REMOVE_REQUEST" : "GUILD_REQUEST_SEND_REQUEST");
    // Id and state are fixed when the question is put, so a list arriving meanwhile can't change
    // what a yes means. A guild already asked leads to WITHDRAW, another to ASK.
    ask(*this, question, [this, id = guild.id, asked] { wished.emit(id, asked ? WITHDRAW : ASK); });
}

void GuildRequestUI::decide(const GuildRequestRow& person) {
    const std::string question = formatta("GUILD_REQUEST_MASTER_REQUEST", without_codes(person.nome));
    const std::vector<Choice> answers = {{interfaccia("YES")}, {interfaccia("GUILD_REQUEST_REMOVE")}};
    choose(*this, question, answers, [this, id = person.id](int answer) {
        // The answer is the index into the choices above, so their order counts: 0 accepts,
        // anything else rejects.
        wished.emit(id, answer == 0 ? ACCEPT : REJECT);
    });
}

// ---- Pages, five at a time ----

void GuildRequestUI::show_pages() {
    constexpr int GROUP = 5;
    for (Node* old : _pages->children()) old->free();
    // Page 0 or less counts as page 1, so that a button is still marked as the current one.
    const int page = std::max(1, _list.pagina), most = _list.pagine;
    // First page of the group of five: page 7 gives 6 / 5 * 5 + 1 = 6, so 6 to 10 are offered,
    // while page 5 still belongs to the group from 1.
    const int first = (page - 1) / GROUP * GROUP + 1;
    const auto leads_to = [this](int target) {
        return Signal<>{this, [this, target] { chiedi(_tabs->chosen, target); }};
    };
    // An arrow that leads nowhere stays in its place, disabled and dark. Its target may then lie
    // outside the pages, such as 1 - 5 = -4.
    const auto arrow = [&](const char* name, const std::string& look, int target, bool there) {
        const Picture dark = tex(look + "_0"), lit = tex(look + "_1");
        Button& made = _pages->add(button{
            .name = name,
            .place = centred,
            .style = picture_looks(dark, lit, lit, dark),
            .disabled = !there,
            .pressed = leads_to(target),
        });
        widen_for_fingers(made, 6);
    };
    // A single page needs no buttons. The old ones are already gone by then.
    if (most <= 1) return;
    arrow("backLastBtn", "back_last", 1, page > GROUP);
    arrow("backBtn", "back_btn", first - GROUP, first > GROUP);
    for (int number = first; number <= std::min(first + GROUP - 1, most); ++number) {
        const Picture lit = tex("page_btn_0"), normal = number == page ? lit : tex("page_btn_1");
        const std::string text = std::to_string(number);
        _pages->add(button{
            .text = text,
            .font_size = FONT_SIZE,
            .style = picture_looks(normal, lit, lit),
            .down = number == page,
            .pressed = leads_to(number),
        });
    }
    // With the group from 6 and 11 pages, the next group exists, as 11 - 6 = 5. The arrow to the
    // very end needs more than 5, because here the next group's first page is already the last.
    arrow("nextBtn", "next_btn", first + GROUP, most - first >= GROUP);
    arrow("nextLastBtn", "next_last", most, most - first > GROUP);
}

std::string GuildRequestUI::descrivi() const {
    constexpr auto STATE = "aperta=%s scheda=%d pagina=%d/%d attesa=%s scala=%.2f | ";
    std::string
        text = fill_text(STATE, *visible, *_tabs->chosen, _list.pagina, _list.pagine, *_waiting->visible, *scale);
    // Applicants are listed with their pid, guilds with points, members and a mark for a request
    // made. While waiting the rows are empty, though page and page count still read as before.
    for (const GuildRequestRow& one : _list.righe) {
        if (&one != &_list.righe.front()) text += "; ";
        text += fill_text("%d %s lv%d", one.indice, one.nome, one.livello);
        if (_list.people) text += fill_text(" (pid %d)", one.id);
        else text += fill_text(" punti %d %d/%d%s", one.punti, one.membri, one.max, one.richiesta ? " [x]" : " [ ]");
    }
    return text;
}
