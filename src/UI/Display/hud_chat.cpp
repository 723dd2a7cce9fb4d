#include "src/UI/Display/hud_chat.h"

#include "engine/text/trim.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/classic_style.h"

using namespace ClassicStyle;

namespace {

constexpr Color KINDS[] = {
    {1, 1, 1},                 // talk
    {0.392f, 0.584f, 0.929f},  // information
    {1, 0.412f, 0.706f},       // notice
    {0.4f, 1, 0.4f},           // party
    {1, 0.65f, 0.2f},          // guild
    {0.827f, 0.827f, 0.827f},  // command
    {1, 1, 0},                 // shout
    {0.702f, 0.502f, 1},
    {1, 0.843f, 0},  // notice
};
Color color_of(int type) { return type >= 0 && type < int(std::size(KINDS)) ? KINDS[type] : Color(); }

struct Tab {
    std::string caption;
    int type;
};
const Tab TABS[] = {{"CHAT_ALL", -1}, {"CHAT_NORMAL", 0}, {"CHAT_PARTY", 3}, {"CHAT_GUILD", 4}, {"CHAT_SHOUT", 6}};

ButtonStyle tab_style(int type) {
    const auto look = [type](float fill, float text) {
        return ButtonStyle::Look{
            {.fill = {0.36f, 0.27f, 0.13f, fill}, .radius = 2},
            color_of(type) * Color(text, text, text),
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
    style.focus = style.normal;
    style.focus.border = GOLD;
    return style;
}

}  // namespace

BoxStyle HudChat::dark_panel() {
    return {.fill = {0.05f, 0.04f, 0.03f, 0.75f}, .border = faint(BORDER, 0.8f), .border_width = 1, .radius = 3};
}

HudChat::HudChat(const Place& chat_place) : Panel({.name = "ChatPanel", .place = chat_place, .style = dark_panel()}) {
    const auto group = std::make_shared<ButtonGroup>();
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
    add(row{
        .name = "ChatTabBar",
        .place = stretched({0, 0}, {1, 0}, {1, 1, 1, -19}),
        .gap = 1,
    }(each(int(std::size(TABS)), tab)));
    add(scroll{
        .name = "ChatScroll",
        .place = stretched({0, 0}, {1, 1}, {6, 21, 4, 26}),
        .follows_end = true,
    }(chat_log = rich_text{.name = "ChatLog", .font_size = 13, .color = TEXT, .outline = 1}));
    add(chat_input = line_edit{
            .name = "ChatInput",
            .place = stretched({0, 1}, {1, 1}, {3, -25, 3, 3}),
            .placeholder = testo("MOB_CHAT_HINT"),
            .font_size = 12,
            .style = field_style(),
            .submitted = {this, &HudChat::_on_chat_submitted},
        });
}

void HudChat::add_chat_message(const std::string& sender, const std::string& message, int msg_type) {
    TextRuns runs = from_chat_codes(message);
    if (!sender.empty() && sender != "Sistema") runs.insert(runs.begin(), {.text = sender + ": "});
    runs.push_back({.text = "\n"});
    for (TextRun& run : runs)
        if (!run.color) run.color = color_of(msg_type);
    _chat_cache.push_back({msg_type, std::move(runs)});
    if (_chat_cache.size() > CHAT_MAX_CACHE) _chat_cache.pop_front();
    if (shows(_chat_cache.back())) chat_log->append(_chat_cache.back().runs);
}

void HudChat::_set_chat_filter(int type) {
    _chat_filter = type;
    TextRuns shown;
    for (const Line& line : _chat_cache)
        if (shows(line)) shown.insert(shown.end(), line.runs.begin(), line.runs.end());
    chat_log->runs = std::move(shown);
}

void HudChat::begin_to_write() { screen.focus = chat_input; }

// At once: fast hands write on before the next frame.
bool HudChat::world_key(const KeyEvent& event) {
    const bool begins = event.key == Key::enter && event.pressed && !event.repeated;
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
    if (trimmed(text).empty()) return;
    message_sent.emit(text);
    chat_input->text = "";
}
