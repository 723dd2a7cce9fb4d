/*
 * Lists friends, guild members and team in three groups that fold, and lets the player whisper to,
 * add or remove somebody. refresh() compares the present contacts with those shown and rebuilds
 * the rows only if they differ. The choice is kept as group and name, not as a pointer or a row,
 * because the rows and records are replaced; find() looks it up anew each time. Buttons and taps
 * end in signals, and the lists change only when the friends or the guild report it. follow() must
 * run before anything that rebuilds or removes.
 */
#include "src/UI/Social/messenger_ui.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/text/utf8.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/guild_comandi.h"
#include "src/Player/player_guild.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr Vec2 WINDOW_SIZE = {170, 300}, FROM_CORNER = {30, 50};
constexpr float LARGER_FOR_FINGERS = 1.3f, ROW_HEIGHT = 20, INDENTED = 10;
constexpr Color CHOSEN = {0.3f, 0.5f, 0.9f, 0.35f};

// ---- Pictures: parts of one file ----

constexpr const char* ATLAS = "Assets/Textures/UI/windows.png";
constexpr const char* AWAY = "Assets/Textures/UI/game/windows/messenger_list_afk.png";

Picture icon(float x, float height = 16) { return {ATLAS, {{x, 135}, {15, height}}}; }

// Being away counts only for who is online and has a file of its own; the other states are cut
// from the atlas.
Picture icon_of(const ContactRecord& contact) {
    constexpr float ONLINE = 359, OFFLINE = 344, MOBILE = 329;
    if (contact.online) return contact.afk ? Picture(AWAY) : icon(ONLINE);
    return icon(contact.mobile ? MOBILE : OFFLINE);
}

// Its four looks lie beside each other.
ButtonStyle button_looks(Vec2 first) {
    constexpr Vec2 SIZE = {21, 18};
    // The looks follow each other to the right, 21 apart: for a button whose first is at {4, 340},
    // look(2) starts at x = 4 + 2 * 21 = 46.
    const auto look = [first, SIZE](float number) { return Picture(ATLAS, {first + Vec2(number * SIZE.x, 0), SIZE}); };
    return picture_looks(look(0), look(1), look(2), look(3));
}

ButtonStyle row_looks(bool is_chosen) {
    ButtonStyle style = theme.flat_button;
    for (ButtonStyle::Look* look : {&style.normal, &style.hover, &style.pressed}) look->box.padding = {2, 0};
    // Only the normal and hover looks are filled, so a press can still be seen on the chosen row.
    if (is_chosen) style.normal.box.fill = style.hover.box.fill = CHOSEN;
    return style;
}

// Leaves out nameless entries and the player himself. He is told by address, not by name, so me()
// must point into this same list.
Contacts contacts_in(const PlayerGuild& guild) {
    const GuildMemberRecord* himself = guild.me();
    Contacts all;
    for (const GuildMemberRecord& member : guild->members)
        if (!member.name.empty() && &member != himself)
            all.push_back({.nome = member.name, .online = guild->online.contains(member.pid)});
    return all;
}

}  // namespace

const ContactRecord* MessengerUI::Group::find(const std::string& name) const {
    return find_in(membri, name, &ContactRecord::nome);
}

// The order of the groups is that of the array in refresh(), and GRUPPO_AMICI and GRUPPO_GILDA are
// compared with indices into it.
MessengerUI::MessengerUI()
    : DraggableWindow({.name = "MessengerUI", .visible = false}),
      _gruppi{{
          {.nome = testo("MESSENGER_FRIEND")},
          {.nome = testo("MESSENGER_GUILD")},
          {.nome = "Team"},
      }} {
    const float larger = for_fingers(1, LARGER_FOR_FINGERS);
    // Pinned by its lower right corner, with the pivot there too, so that it grows inwards. The
    // margin grows along: at 1.3 it is {39, 65} instead of {30, 50}.
    place = pinned({1, 1}, -FROM_CORNER * larger);
    pivot = Vec2(1);
    scale = larger;
    const auto tool = [](const char* what, Vec2 looks, Signal<> pressed) {
        return button{
            .place = centred,
            .tooltip = interfaccia(what),
            .style = button_looks(looks),
            .pressed = std::move(pressed),
        };
    };
    add(board{
        .min_size = WINDOW_SIZE,
        .title = interfaccia("MESSENGER_TITLE"),
        .close = {this, &MessengerUI::hide_window},
        .sides = {10, 12},
    }(column{.gap = 6}(
        scroll{.share = 1}(_list = column{.gap = 0}),
        row{.place = centred, .gap = 12}(
            tool("MESSENGER_ADD_FRIEND", {420, 227}, {this, &MessengerUI::premi_aggiungi}),
            _whisper = tool("MESSENGER_WHISPER", {340, 340}, {this, &MessengerUI::premi_sussurra}),
            _delete = tool("MESSENGER_DELETE_FRIEND", {4, 340}, {this, &MessengerUI::premi_cancella}),
            tool("MESSENGER_OPEN_GUILD", {88, 340}, {this, [this] { guild_button_pressed.emit(); }})
        )
    )));
    // Reached through the row that holds the whisper button, as the first and last button aren't
    // kept in a field.
    for (Button* small : _whisper->around()->children<Button>()) widen_for_fingers(*small, 5);
}

// ---- The list ----

void MessengerUI::follow(PlayerFriends& friends, PlayerGuild& guild) {
    _friends = &friends;
    _guild = &guild;
    friends.changed.connect(this, &MessengerUI::refresh);
    guild.changed.connect(this, &MessengerUI::refresh);
    refresh();
}

// What leaves them as they are, leaves the rows under the player's pointer.
void MessengerUI::refresh() {
    const std::array<Contacts, GRUPPI> present = {_friends->friends(), contacts_in(*_guild), _friends->team()};
    const auto members = [](const Group& group) -> const Contacts& { return group.membri; };
    // Even with the same contacts the buttons are set again, since a change in the guild may have
    // altered the permission to expel.
    if (std::ranges::equal(_gruppi, present, {}, members)) return update_buttons();
    for (size_t group = 0; group < GRUPPI; ++group) _gruppi[group].membri = present[group];
    _ricostruisci();
}

void MessengerUI::_ricostruisci() {
    for (Node* row : _list->children()) row->free();
    for (int group = 0; group < GRUPPI; ++group) {
        const auto& [name, open, members] = _gruppi[size_t(group)];
        _list->add(header(group));
        if (!open) continue;
        if (members.empty())
            _list->add(margin{.sides = {INDENTED, 0, 0, 0}}(label{
                .min_size = {0, ROW_HEIGHT},
                .text = testo("MESSENGER_EMPTY_LIST"),
                .font_size = FONT_SIZE,
                .color = DIM,
                .ellipsis = true,
            }));
        // Two passes put those online first and keep the given order within each half.
        for (const bool online : {true, false})
            for (const ContactRecord& contact : members)
                if (contact.online == online) _list->add(row_of(group, contact));
    }
    update_buttons();
}

std::unique_ptr<Control> MessengerUI::header(int group) {
    constexpr float EXPANDED = 389, FOLDED = 374;
    const Group& its = _gruppi[size_t(group)];
    return button{
        .min_size = {0, ROW_HEIGHT},
        .text = its.nome,
        .font_size = FONT_SIZE,
        .bold = true,
        .align = Align::left,
        .ellipsis = true,
        .icon = icon(its.aperto ? EXPANDED : FOLDED, 15),
        .style = row_looks(false),
        .focusable = false,
        .pressed = {this, &MessengerUI::flip, group},
    }();
}

std::unique_ptr<Control> MessengerUI::row_of(int group, const ContactRecord& contact) {
    // A copy for the lambda: the record that `contact` refers to may be replaced before the row is
    // pressed.
    const Choice its = {group, contact.nome};
    return margin{.sides = {INDENTED, 0, 0, 0}}(button{
        .min_size = {0, ROW_HEIGHT},
        .text = contact.nome,
        .font_size = FONT_SIZE,
        .align = Align::left,
        .ellipsis = true,
        .icon = icon_of(contact),
        .style = row_looks(its == _chosen),
        .focusable = false,
        .pressed = {this, [this, its] { tap(its); }},
        .pointed =
            {this,
             [this](const PointerEvent& event) {
                 // Setting the time anew makes the press that follows count as the second tap in
                 // tap(), even if the two clicks were more than 0.4 seconds apart.
                 if (event.double_click) _tapped_at = now();  // the player's system may know slower ones
             }},
    });
}

void MessengerUI::update_buttons() {
    // Null if nobody is chosen or the chosen one has left his group; then both buttons are
    // disabled.
    const ContactRecord* contact = find(_chosen);
    _whisper->disabled = !contact || !(contact->gh || (contact->online && !contact->afk));
    _delete->disabled = !contact || !may_remove(_chosen);
}

void MessengerUI::flip(int group) {
    bool& open = _gruppi[size_t(group)].aperto;
    open = !open;
    // The choice might lie in the group that is being folded, and the buttons would act on
    // somebody who can't be seen.
    _chosen = {};
    _ricostruisci();
}

// ---- Choosing somebody ----

const ContactRecord* MessengerUI::find(const Choice& contact) const {
    // A negative group means that nobody is chosen, and must not reach the array.
    return contact.group < 0 ? nullptr : _gruppi[size_t(contact.group)].find(contact.name);
}

// The first group that has the name wins, so a friend who is also in the guild is chosen as a
// friend. It goes through tap(): called twice in quick succession it calls him, like the player's
// own taps.
bool MessengerUI::seleziona(const std::string& name) {
    for (int group = 0; group < GRUPPI; ++group)
        if (_gruppi[size_t(group)].find(name)) return tap({group, name}), true;
    return false;
}

// The second tap calls him.
void MessengerUI::tap(const Choice& contact) {
    constexpr double DOUBLE_TAP = 0.4;
    // Group and name must both match: taps at 10.0 and 10.3 seconds on the same row call, at 10.0
    // and 10.5 they only choose.
    const bool again = contact == _tapped && now() - _tapped_at < DOUBLE_TAP;
    _chosen = _tapped = contact;
    _tapped_at = now();
    // Before the call, as it sets the whisper button for the new choice, and premi_sussurra() does
    // nothing while that is disabled.
    _ricostruisci();
    const ContactRecord* called = again ? find(_chosen) : nullptr;
    if (!called || !called->online) return;
    if (called->afk) away_contact_called.emit(called->nome);
    else premi_sussurra();
}

// ---- The buttons ----

void MessengerUI::premi_sussurra() {
    // Passes on a copy of the name, so that a listener who changes the choice doesn't change it
    // under the others.
    if (!_whisper->disabled) whisper_requested.emit(std::string(_chosen.name));
}

void MessengerUI::premi_aggiungi() {
    constexpr int LONGEST_NAME = 24;
    ask_text(*this, testo("MESSENGER_ADD_FRIEND"), {.most_characters = LONGEST_NAME}, [this](const std::string& name) {
        // The field limits characters, this limits bytes: 24 letters of two bytes each are 48
        // bytes, of which 12 letters remain.
        friend_add_requested.emit(cut_to_bytes(name, LONGEST_NAME));
    });
}

// The same man may stand among his friends and in his guild.
void MessengerUI::premi_cancella() {
    if (_delete->disabled) return;
    const std::string question = _chosen.group == GRUPPO_GILDA
                                     ? translated("GUILD_EXPEL", without_codes(_chosen.name))
                                     : testo("MESSENGER_DO_YOU_DELETE");
    // `who` is a copy, so the answer concerns the one asked about even if another is chosen while
    // the question is open.
    ask(*this, question, [this, who = _chosen] { remove(who); });
}

// Nobody leaves a guild that is at war.
bool MessengerUI::may_remove(const Choice& contact) const {
    const bool may_expel = _guild->ho_permesso(GuildComandi::AUTH_REMOVE_MEMBER) && !_guild->ha_gilde_nemiche();
    // Friends can be removed at any time, guild members under the conditions above, the team's
    // members not at all from here.
    return contact.group == GRUPPO_AMICI || (contact.group == GRUPPO_GILDA && may_expel);
}

// What he may do in his guild may have changed meanwhile.
void MessengerUI::remove(const Choice& contact) {
    // He may also have left the group since the question was asked.
    if (!find(contact) || !may_remove(contact)) return;
    // Must not run with `contact` referring to `_chosen` itself, or the name would be gone before
    // it is emitted; premi_cancella() hands over its own copy.
    _chosen = {};
    _ricostruisci();
    // Friends are removed by name, guild members by their pid, which is looked up only now.
    if (contact.group == GRUPPO_AMICI) friend_remove_requested.emit(contact.name);
    else if (const auto* member = (*_guild)->member(contact.name)) member_expelled.emit(member->pid);
}

// ---- For the live test ----

std::string MessengerUI::descrivi() const {
    std::string all;
    for (const auto& [name, open, members] : _gruppi) {
        std::string contacts;
        for (const ContactRecord& one : members) {
            // Offline goes before away. A group reads like "Team: Ada (on), Bob (off)", or "Team:
            // -" if it is empty; folded groups are listed too.
            const char* state = !one.online ? " (off)" : one.afk ? " (in pausa)" : " (on)";
            contacts += (contacts.empty() ? "" : ", ") + one.nome + state;
        }
        all += (all.empty() ? "" : " ; ") + name + ": " + (contacts.empty() ? "-" : contacts);
    }
    return all + fill_text(" | visibile=%s", *visible);
}
