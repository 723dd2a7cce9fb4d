/*
 * Turns each message into finished coloured runs, keeps them in _chat_cache and, if the chosen tab
 * lets them through, also puts them at the end of chat_log. When the tab changes, the log is built
 * anew from the cache. Writing goes its own way: begin_to_write gives the field the focus, and
 * submitting hands the text to message_sent without adding a line here. Meanwhile update fades the
 * panel in or out as wanted() says. A saved font size counts only after _load_chat_font_size,
 * which the constructor doesn't call.
 */
#include "src/UI/Display/hud_chat.h"

#include <algorithm>
#include <cmath>

#include "engine/core/tree.h"
#include "engine/files/settings.h"
#include "engine/files/user_data.h"
#include "engine/text/trim.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/chat_links.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/touch_ui.h"

using namespace ClassicStyle;

namespace {

constexpr const char* CONFIG_PATH = "chat.cfg";

struct Kind {
    Color color;
    bool said_by_players = false;
};
// The index is the message type, and TABS uses the same numbers: 3 is party in both. Putting a
// kind in between would shift the meaning of those after it.
constexpr Kind KINDS[] = {
    {{1, 1, 1}, true},           // talk
    {{0.392f, 0.584f, 0.929f}},  // information
    {{1, 0.412f, 0.706f}},       // notice
    {{0.4f, 1, 0.4f}, true},     // party
    {{1, 0.65f, 0.2f}, true},    // guild
    {{0.827f, 0.827f, 0.827f}},  // command
    {{1, 1, 0}, true},           // shout
    {{0.702f, 0.502f, 1}, true},
    {{1, 0.843f, 0}},  // notice
};
// A type outside the table, such as the -1 of the first tab, gets the default colour and counts as
// said by players.
Kind kind_of(int type) { return type >= 0 && type < int(std::size(KINDS)) ? KINDS[type] : Kind{Color(), true}; }

struct Tab {
    std::string caption;
    int type;
};
const Tab TABS[] = {{"CHAT_ALL", -1}, {"CHAT_NORMAL", 0}, {"CHAT_PARTY", 3}, {"CHAT_GUILD", 4}, {"CHAT_SHOUT", 6}};

// The kind's colour is dimmed for the text: party's (0.4, 1, 0.4) becomes (0.3, 0.75, 0.3) at rest
// and is full under the pointer.
ButtonStyle tab_style(int type) {
    const auto look = [type](float fill, float text) {
        return ButtonStyle::Look{
            {.fill = {0.36f, 0.27f, 0.13f, fill}, .radius = 2},
            kind_of(type).color * Color(text, text, text),
        };
    };
    return {.normal = look(0.25f, 0.75f), .hover = look(0.6f, 1), .pressed = look(0.9f, 1)};
}

FieldStyle field_style() {
    FieldStyle style = theme.field;
    style.normal = {
        .fill = {0.04f, 0.03f, 0.01f, 0.94f},
        .border = faint(BORDER, 0.7f),
        .border_width = 1,
        .padding = {6, 2},
    };
    // Copied only after normal is complete, so that the two differ in nothing but the border's
    // colour.
    style.focus = style.normal;
    style.focus.border = GOLD;
    return style;
}

// Where its parts lie, and how large their texts are.
struct Measures {
    Sides lines, field;  // from all edges, and from the lower one
    float font_size, outline, field_font_size;
};
// The field's -25 is its top, counted from the lower edge. The lines end 26 above that edge, which
// leaves 1 between them; whoever makes the field higher must raise both numbers.
const Measures FOR_MOUSE = {{6, 21, 4, 26}, {3, -25, 3, 3}, 13, 1, 12};
const Measures FOR_FINGERS = {{12, 8, 10, 42}, {8, -38, 8, 8}, 14, 2, 15};  // without tabs

}  // namespace

BoxStyle HudChat::dark_panel() {
    constexpr Color GLASS = {1, 1, 1, 0.8f};
    const Picture board = is_touch_ui() ? _carica_texture_ui("Assets/Textures/UI/mobile/thinboard_9slice.png")
                                        : Picture();
    // Without a picture, be it for the mouse or because none was loaded, the drawn box below takes
    // over.
    if (board) return {.picture = board, .kept = 16, .tint = GLASS};
    return {.fill = {0.05f, 0.04f, 0.03f, 0.75f}, .border = faint(BORDER, 0.8f), .border_width = 1, .radius = 3};
}

HudChat::HudChat(const Place& chat_place) : Panel({.name = "ChatPanel", .place = chat_place, .style = dark_panel()}) {
    tree().input.actions.try_emplace("toggle_chat", std::vector{Key::enter});  // what the player has set stays
    const auto group = std::make_shared<ButtonGroup>();
    // The first tab starts pressed because _chat_filter starts at -1. The shared group ties the
    // tabs together, and the type goes along to _set_chat_filter.
    const auto tab = [&](int i) {
        return button{
            .share = 1,
            .text = testo(TABS[i].caption),
            .font_size = 10,
            .ellipsis = true,
            .style = tab_style(TABS[i].type),
            .focusable = false,
            .down = i == 0,
            .group = group,
            .pressed = {this, &HudChat::_set_chat_filter, TABS[i].type},
        };
    };
    const Measures& measures = is_touch_ui() ? FOR_FINGERS : FOR_MOUSE;
    add(row{
        .name = "ChatTabBar",
        .place = stretched({0, 0}, {1, 0}, {1, 1, 1, -19}),
        .visible = !is_touch_ui(),
        .gap = 1,
    }(each(int(std::size(TABS)), tab)));
    add(_chat_scroll =
            scroll{
                .name = "ChatScroll",
                .place = stretched({0, 0}, {1, 1}, measures.lines),
                .follows_end = true,
            }(chat_log = rich_text{
                  .name = "ChatLog",
                  .font_size = measures.font_size,
                  .color = TEXT,
                  .hanging = CHAT_HANGING,
                  .outline = measures.outline,
                  .link_pressed = {this, [this](const std::string& link) { link_pressed.emit(link); }},
              }));
    add(chat_input = line_edit{
            .name = "ChatInput",
            .place = stretched({0, 1}, {1, 1}, measures.field),
            .placeholder = testo("MOB_CHAT_HINT"),
            .font_size = measures.field_font_size,
            .style = field_style(),
            .submitted = {this, &HudChat::_on_chat_submitted},
        });
}

// Its height is one of whole lines, or the one at the top would be cut through.
void HudChat::arrange() {
    // This comes first, as it gives the scroll its full height again; the rest is then taken from
    // that and not from a height already cut.
    Panel::arrange();
    const Text line({{.text = "A"}}, {.family = theme.font, .size = chat_log->font_size});
    // If 158 are free and a line takes 18, the rest is 14: the scroll starts 14 lower and keeps
    // 144, which is 8 lines.
    const Vec2 rest = {0, std::fmod(_chat_scroll->size().y, line.natural_size().y)};
    _chat_scroll->lay_out(_chat_scroll->position() + rest, _chat_scroll->size() - rest);
}

// Without any lines it would be a dark box that hides the world.
bool HudChat::wanted() const {
    return !_chat_cache.empty() || screen.focus == chat_input ||
           contains(to_screen().undone(tree().input.pointer_position()));
}

// Fingers always see the field: they have no other way to it.
void HudChat::update(double delta) {
    constexpr float COMES = 0.15f, GOES = 1.5f;  // seconds
    // A frame of 0.03 s adds 0.2 while the panel is wanted and takes away 0.02 otherwise, so it
    // comes quickly and goes slowly.
    _shown = std::clamp(_shown + float(delta) / (wanted() ? COMES : -GOES), 0.0f, 1.0f);
    (is_touch_ui() ? own_tint : tint) = Color(1, 1, 1, _shown);
}

// ---- Lines ----

void HudChat::add_chat_message(
    const std::string& sender, const std::string& message, int msg_type, std::optional<Color> color
) {
    const Kind kind = kind_of(msg_type);
    TextRuns runs = with_honest_links(from_chat_codes(message), kind.said_by_players);
    // An empty sender and "Sistema" both mean that no name is put in front. Kinds said by players
    // still pass through spoken(), the others stay as they are.
    if (!sender.empty() && sender != "Sistema") runs = spoken({{.text = sender + ":"}}, std::move(runs));
    else if (kind.said_by_players) runs = spoken(std::move(runs));
    // The line break is kept in the cache too, so joining cached lines gives the same log as
    // appending them one by one.
    runs.push_back({.text = "\n"});
    // A colour that a run already has wins, then the caller's, then that of the kind.
    for (TextRun& run : runs)
        if (!run.color) run.color = color.value_or(kind.color);
    // Lines that the tab hides are kept as well, and appear once a fitting tab is chosen. From
    // here on runs has been moved away, so the cached copy is used.
    _chat_cache.push_back({msg_type, std::move(runs)});
    if (_chat_cache.size() > CHAT_MAX_CACHE) _chat_cache.pop_front();
    if (shows(_chat_cache.back())) append(_chat_cache.back().runs);
}

// Whoever has scrolled up goes on reading, while the oldest lines leave.
void HudChat::append(const TextRuns& line) {
    constexpr size_t UNDER_THE_LAST = 1;  // where the next one will stand
    chat_log->append(line);
    const float gone = chat_log->keep_last(CHAT_MAX_CACHE + UNDER_THE_LAST);
    // If 18 vanish at the top while the player is scrolled to 500, going to 482 keeps the same
    // text in view. At the end nothing needs correcting.
    if (gone > 0 && !_chat_scroll->at_end()) _chat_scroll->scroll_to(_chat_scroll->scrolled() - gone);
}

// The chosen tab and a half-written message stay.
void HudChat::clear() {
    _chat_cache.clear();
    chat_log->runs = TextRuns();
    _chat_scroll->scroll_to(Scroll::END);
}

void HudChat::_set_chat_filter(int type) {
    _chat_filter = type;
    // Copies are collected, since the cache must keep its lines for the next change of tab.
    TextRuns shown;
    for (const Line& line : _chat_cache)
        if (shows(line)) shown.insert(shown.end(), line.runs.begin(), line.runs.end());
    chat_log->runs = std::move(shown);
    _chat_scroll->scroll_to(Scroll::END);
}

// ---- Their size ----

void HudChat::set_chat_font_size(int size) {
    // Limited before it is used anywhere: 30 is shown, saved and logged as 24.
    size = std::clamp(size, 10, 24);
    chat_log->font_size = float(size);
    Settings settings(CONFIG_PATH);
    settings.set("chat", "font_size", size);
    settings.save();
    log_line("[GameHUD] Chat font size: %d", size);
}

int HudChat::get_chat_font_size() const { return int(*chat_log->font_size); }

void HudChat::_load_chat_font_size() {
    // Without the file the size from Measures stays; a file without this entry gives 14.
    if (!user_data.exists(CONFIG_PATH)) return;
    chat_log->font_size = float(Settings(CONFIG_PATH).get("chat", "font_size", 14));
}

// ---- Writing ----

void HudChat::begin_to_write(const std::string& beginning) {
    // An empty beginning leaves alone what already stands in the field.
    if (!beginning.empty()) chat_input->text = beginning;
    screen.focus = chat_input;
}

// At once: fast hands write on before the next frame.
bool HudChat::world_key(const KeyEvent& event) {
    // A key held down counts once, and only the press that starts the writing returns true.
    const bool begins = event.is("toggle_chat") && event.pressed && !event.repeated;
    if (begins) begin_to_write();
    return begins;
}

bool HudChat::stop_writing() {
    if (screen.focus != chat_input) return false;
    chat_input->text = "";
    screen.focus = nullptr;
    return true;
}

// Afterwards the keys are the character's again.
void HudChat::_on_chat_submitted(const std::string& text) {
    screen.focus = nullptr;
    // The focus is gone even if only blanks were entered; these aren't sent and stay in the field.
    if (trimmed(text).empty()) return;
    // Sent as typed, blanks at the ends included, and before the field is emptied, as text might
    // refer to the field's own string.
    message_sent.emit(text);
    chat_input->text = "";
}
