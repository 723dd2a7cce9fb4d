/*
 * Lists dungeons as cards in a scrolling grid and keeps their state current. follow takes a
 * tracker and builds one card per dungeon; refresh then rewrites what can change on them, when the
 * tracker reports a change while the window is visible and again when it opens. Cards and dungeons
 * are matched by index alone, so the tracker's list must keep its order and must not become
 * shorter until follow runs again. Wishes to travel or to shop leave as signals, while the notice
 * setting goes straight to a settings file.
 */
#include "src/UI/Events/track_ui.h"

#include <algorithm>

#include "engine/files/settings.h"
#include "engine/text/split.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/game_client.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr const char *FILE_NAME = "track.cfg", *SECTION = "track", *KEY = "dungeon";
const std::string PICTURES = "Assets/Textures/UI/game/track/";

Picture part(const std::string& name) { return PICTURES + "orvudesign/" + name + ".png"; }
ButtonStyle button_looks(const std::string& name) {
    return picture_looks(part(name + "_0"), part(name + "_1"), part(name + "_2"));
}

// Captions break at "#".
std::string in_lines(std::string text) {
    std::ranges::replace(text, '#', '\n');
    return text;
}

struct State {
    std::string text;
    Color color;
    const char* background;
    Color light = {};  // in which the place's picture and the way there lie
};
// A dungeon that is open needs no time. Otherwise the wait is the end of the cooldown minus the
// server's clock, not the player's, so a wrong clock on his machine does not matter. deactiveType
// 0 means closed and dims the card; other values offer a way back in and leave the light at its
// default.
State state_of(const TrackedDungeon& dungeon) {
    constexpr Color GREEN = {0.416f, 1, 0.518f}, CLOSED = {1, 0.431f, 0.475f}, YELLOW = {1, 0.863f, 0.4f};
    constexpr Color DUSK = {0.6f, 0.6f, 0.7f};
    if (dungeon.status) return {testo("TRACK_STATUS_AVAILABLE"), GREEN, "dungeon_available"};
    const std::string left = formato_tempo(dungeon.server_cooldown - service<GameClient>()->server_clock.ora_server());
    if (dungeon.deactiveType == 0) return {left, CLOSED, "dungeon_closed", DUSK};
    return {"Re-Enter " + left, YELLOW, "dungeon_re_enter"};
}

}  // namespace

TrackUI::TrackUI() : DraggableWindow({.name = "TrackUI", .place = centred, .visible = false}) {
    const auto choice = [](const std::string& picture, const std::string& text, button what) {
        what.place = centred;
        what.style = button_looks(picture);
        label caption = {.text = in_lines(text), .font_size = 12, .align = Align::centre};
        return row{.gap = 8}(std::move(what), std::move(caption));
    };
    // Pressing the tab builds the cards anew from the same tracker, so follow must have been given
    // one before.
    const auto reload = [this] { follow(*_dungeons); };
    button shown_tab = {.down = true, .group = std::make_shared<ButtonGroup>(), .pressed = {this, reload}};
    MarkStyle tick = theme.check_box.mark;
    tick.picture_off = part("checkbox");
    tick.picture_on = part("checked");
    ButtonStyle check_box = theme.check_box;
    check_box.mark = tick;
    add(board{
        .min_size = {636, 518},
        .title = testo("TRACK_WINDOW_TITLE"),
        .close = {this, &TrackUI::chiudi},
    }(column{.gap = 8}(
        scroll{.share = 1}(_cards_place = grid{.columns = 2, .gap = 8}),
        row{.gap = 24}(
            choice("dungeon", testo("TRACK_DUNGEON_INFORMATION"), std::move(shown_tab)),
            choice("open_shop", testo("TRACK_OPEN_SHOP"), {.pressed = {this, [this] { shop_wanted.emit(); }}}),
            space{.share = 1},
            row{.gap = 8}(
                _notice = button{.place = centred, .style = check_box, .toggled = {this, &TrackUI::_su_notifica}},
                label{.text = in_lines(testo("TRACK_DUNGEON_NOTICE_INFORMATION")), .font_size = 12}
            )
        )
    )));
}

bool TrackUI::notifies() { return Settings(FILE_NAME).get(SECTION, KEY, false); }

// Saved at once, since notifies reads the file afresh on each call and apri sets the button from
// it.
void TrackUI::_su_notifica(bool attiva) {
    _notice->down = attiva;
    Settings settings(FILE_NAME);
    settings.set(SECTION, KEY, attiva);
    settings.save();
}

void TrackUI::apri() {
    constexpr float FOR_FINGERS = 1.4f;
    centre_on_screen(*this, FOR_FINGERS);
    // The base class is named on purpose: this class's own show_window calls apri, and the two
    // would call each other without end.
    DraggableWindow::show_window();
    // exchange gives back the old value and leaves true behind, so the signal goes out on the
    // first opening and on no later one.
    if (!std::exchange(_was_open, true)) first_opened.emit();
    _notice->down = notifies();
    refresh();
}

// ---- The cards ----

void TrackUI::follow(DungeonTracker& dungeons) {
    // _dungeons is still null on the first call, so the signal is connected once, however often
    // the tab reloads. It has to be tested before it is set below.
    if (!_dungeons)
        dungeons.changed.connect(this, [this] {
            if (visible) refresh();
        });
    _dungeons = &dungeons;
    // The old controls go first, then the references to them, so that _cards never mixes old cards
    // with new ones when refresh runs.
    for (Node* old : _cards_place->children()) old->free();
    _cards.clear();
    for (const TrackedDungeon& dungeon : dungeons.all()) _cards_place->add(card(dungeon));
    refresh();
}

std::unique_ptr<Control> TrackUI::card(const TrackedDungeon& dungeon) {
    constexpr Color ORANGE = {1, 0.686f, 0};
    constexpr Vec2 SIZE = {293, 134};  // six of them show at once
    constexpr Vec2 PORTRAIT = {118, 106};
    constexpr float BELOW_NAME = 26, BESIDE_PORTRAIT = PORTRAIT.x + 9;  // leaves room for the longest wait
    const auto line = [](const std::string& text) { return label{.text = text, .font_size = 12}; };
    const std::string party = testo(dungeon.group ? "TRACK_DUNGEON_PARTY_NEED" : "TRACK_DUNGEON_PARTY_NOT_NEED");
    // The number is copied, because the button outlives the reference to the dungeon.
    const auto travel = [this, vnum = dungeon.bossVnum] { teletrasporto(vnum); };
    // This reference holds until the next emplace_back, which may move the vector's contents. It
    // is used within this call and not kept.
    Card& made = _cards.emplace_back();
    return space{.min_size = SIZE}(
        made.background = picture_box{.min_size = SIZE},
        label{
            .place = stretched({0, 0}, {1, 0}, {6, 2, 6, -25}),
            .text = testo(dungeon.name),
            .font_size = 13,
            .font = TITLE_FONT,
            .bold = true,
            .color = ORANGE,
            .align = Align::centre,
            .ellipsis = true,
        },
        made.portrait = picture_box{
            .place = top_left({2, BELOW_NAME}),
            .min_size = PORTRAIT,
            .picture = PICTURES + "avatar/" + dungeon.img + ".png",
            .fit = Fit::cover,
        },
        column{.place = stretched({0, 0}, {1, 1}, {BESIDE_PORTRAIT, BELOW_NAME, 2, 26}), .gap = 0}(
            line(formatta("TRACK_DUNGEON_LEVEL_FIELD", dungeon.from_level, dungeon.to_level)),
            line(formatta("TRACK_DUNGEON_PARTY_FIELD", party)),
            line(formatta("TRACK_DUNGEON_COOLDOWN_FIELD", formato_tempo(0))),
            made.status = rich_text{.font_size = 12}
        ),
        made.way_there = button{
            .place = pinned({1, 1}, {-4, 0}),
            .text = testo("TRACK_TELEPORT"),
            .font_size = 12,
            .icon = part("button_0"),
            .style = theme.flat_button,
            .pressed = {this, travel},
        }
    );
}

void TrackUI::refresh() {
    for (size_t i = 0; i < _cards.size(); ++i) {
        const State state = state_of(_dungeons->all()[i]);
        const std::string line = testo("TRACK_STATUS_FIELD");
        // The text is cut around "%s" so that the state can have a colour of its own: "Now: %s!"
        // gives "Now: ", the state and "!". Without a "%s" the state follows the whole text. The
        // pieces are views into line, which must therefore live as long as they do.
        const std::vector<std::string_view> around = split(line, "%s");
        _cards[i].background->picture = part(state.background);
        // The tint is all that changes on the button; it is not disabled, and a press emits
        // teleport_wanted in any state.
        _cards[i].portrait->tint = _cards[i].way_there->tint = state.light;
        _cards[i].status->runs = TextRuns{
            {.text = std::string(around.front())},
            {.text = state.text, .color = state.color},
            {.text = around.size() > 1 ? std::string(around.back()) : ""},
        };
    }
}

std::string TrackUI::descrivi() const {
    std::string cards;
    // Gives "name=status" pairs, with the status as it was last written by refresh rather than
    // worked out anew.
    for (size_t i = 0; i < _cards.size(); ++i)
        cards += (i > 0 ? ", " : "") + testo(_dungeons->all()[i].name) + "=" + _cards[i].status->plain();
    return fill_text("aperta=%s scala=%.2f notifica=%s | %s", *visible, *scale, notifies(), cards);
}
