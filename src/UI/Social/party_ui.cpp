/*
 * Keeps the panel in step with the party: follow() connects show() to the party's `changed`, and
 * show() drops, adds and refills the cards and sets the menu's buttons. What the player presses
 * goes out as signals, and the looks of roles and modes follow only when show() reads the party
 * again. The row of roles is a child of its own beside the cards, so update() places it anew in
 * each frame. follow() must come before any tap or press, since the handlers use `_party` without
 * a check.
 */
#include "src/UI/Social/party_ui.h"

#include <algorithm>

#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

struct Role {
    int state;
    int from_level;  // of leadership
    const char* tooltip;
};
// The levels are inclusive, and the buttons appear in this order: level 20 offers attacker,
// berserker and tanker, level 25 the buffer as well.
constexpr Role ROLES[] = {
    {STATE_ATTACKER, 10, "PARTY_SET_ATTACKER"},
    {STATE_BERSERKER, 20, "PARTY_SET_BERSERKER"},
    {STATE_TANKER, 20, "PARTY_SET_TANKER"},
    {STATE_BUFFER, 25, "PARTY_SET_BUFFER"},
    {STATE_SKILL_MASTER, 35, "PARTY_SET_SKILL_MASTER"},
    {STATE_DEFENDER, 40, "PARTY_SET_DEFENDER"},
};
constexpr int TAKE_AWAY = -1;  // the role that he has

// The index is the number of the mode, both in the signal that goes out and in the comparison with
// the party's modo().
constexpr const char* MODES[] = {"PARTY_EXP_DISTRIBUTION_MODE_LEVEL", "PARTY_EXP_DISTRIBUTION_MODE_PARITY"};

button sprite_button(std::string_view sprite, const std::string& tooltip, Signal<> pressed) {
    return {
        .place = top_left({}),
        .tooltip = tooltip,
        .style = party_sprite(sprite),
        .focusable = false,
        .pressed = std::move(pressed),
    };
}

}  // namespace

PartyUI::PartyUI() : Control(space{.name = "PartyUI", .place = top_left({}), .visible = false}) {
    auto cards = column{.place = top_left({}), .gap = 2}(
        _cards = grid{.gap = 2},
        _menu_button = sprite_button("party_menu_open", "", {this, [this] { open_menu(!_menu->visible); }})
    );
    // `_menu` is set while the panel is still owned here; after that the panel moves into the row
    // or the column. The menu button's handler reads `_menu` only when pressed, so it may be made
    // earlier.
    std::unique_ptr<Panel> menu = menu_panel();
    _menu = *menu;
    if (is_touch_ui()) {  // below them lies the stick
        constexpr float FOR_FINGERS = 1.4f;
        scale = FOR_FINGERS;
        add(row{}(std::move(cards), std::move(menu)));
    } else {
        cards->add(std::move(menu));
        add(std::move(cards));
    }
}

// A party may form in the midst of a trade: whatever is open stays above it.
void PartyUI::entered() {
    // Moving the windows one after another to the end keeps their order among themselves. Hidden
    // ones stay where they are.
    at_frame_end([this] {
        for (DraggableWindow* window : parent()->children<DraggableWindow>())
            if (window->visible) window->move_to_end();
    });
}

std::unique_ptr<Panel> PartyUI::menu_panel() {
    // Disbanding and leaving send the same signal. The two buttons differ in look and tooltip, and
    // show() lets at most one of them be seen.
    const auto leave = [this] { party_leave_requested.emit(); };
    ButtonStyle modes = Kalvo2Ui::pulsante_sub("large_button_0");
    modes.pressed.text = Kalvo2Ui::GOLD;  // or the chosen one looks like one that is switched off
    const auto mode = [this, &modes](int number) {
        const std::string key = MODES[number];
        return _modes[size_t(number)] = button{
                   .place = centred,
                   .min_size = {88, 21},
                   .tooltip = testo(key + "_TOOLTIP"),
                   .text = testo(key),
                   .font_size = 11,
                   .style = modes,
                   .focusable = false,
                   .pressed = {this, [this, number] { press_mode(number); }},
               };
    };
    const BoxStyle board = {
        .padding = {12, 10},
        .picture = "Assets/Textures/UI/mobile/thinboard_9slice.png",
        .kept = 16};
    return panel{.place = top_left({}), .visible = false, .style = board}(column{.gap = 5}(
        row{.place = centred, .gap = 5}(
            _disband = sprite_button("party_disband", testo("PARTY_BREAK_UP"), {this, leave}),
            _exit = sprite_button("party_exit", testo("PARTY_LEAVE"), {this, leave}),
            _heal = sprite_button("party_skill_heal", testo("PARTY_HEAL_ALL_MEMBER"), {this, &PartyUI::heal})
        ),
        label{.text = testo("PARTY_EXP_DISTRIBUTION_MODE"), .font_size = 11, .align = Align::centre},
        mode(0),
        mode(1)
    ));
}

// With touch a fifth card makes it two columns, and with four or fewer it goes back to one. The
// roles come last, and are placed each frame because their card may have moved.
void PartyUI::update(double) {
    if (visible && cards().empty()) visible = false;  // a story has hidden it, and brings it back after the party's end
    if (visible && angolo) place = top_left(angolo());
    constexpr int IN_A_COLUMN = 4;  // as many as there is room for above the stick
    _cards->columns = is_touch_ui() && std::ssize(cards()) > IN_A_COLUMN ? 2 : 1;
    if (_roles) place_roles();
}

// ---- The cards ----

std::vector<PartyMemberCard*> PartyUI::cards() const { return _cards->children<PartyMemberCard>(); }

PartyMemberCard* PartyUI::card(u32 pid) const {
    const auto all = cards();
    const auto found = std::ranges::find(all, pid, &PartyMemberCard::pid);
    return found == all.end() ? nullptr : *found;
}

void PartyUI::follow(PlayerParty& party) {
    _party = &party;
    party.changed.connect(this, &PartyUI::show);
    // `changed` tells only of what comes later, so the present members are shown at once.
    show();
}

// Cards are matched by pid. If A and B were shown and the party is now A and C, then B's card is
// freed, C's is added at the end and A's is refilled. Any card that goes also closes the open
// roles, whoever they belong to.
void PartyUI::show() {
    for (PartyMemberCard* card : cards()) {
        if (_party->member(card->pid)) continue;
        close_roles();
        card->free();
    }
    for (const PartyMemberRecord& member : _party->membri()) {
        PartyMemberCard* its = card(member.pid);
        if (!its) {
            its = &_cards->add<PartyMemberCard>(member.pid);
            its->touched.connect(this, [this, pid = member.pid] { _tocco_scheda(pid); });
            // Only a new card makes the panel visible. A mere refresh doesn't, so a panel that was
            // hidden from outside stays hidden.
            visible = true;
        }
        its->show(member);
    }
    // This comes after the loop so that it has the last word over the line that shows the panel.
    if (!_party->in_gruppo()) {
        open_menu(false);
        visible = false;
    }
    // Until the player's own record is there with a role of 0 or more, neither button shows; from
    // then on it is exactly one of them.
    const bool known = _party->me() && _party->me()->role >= 0;
    _disband->visible = known && _party->capo();
    _exit->visible = known && !_party->capo();
    _heal->visible = _party->can_heal();
    for (int i = 0; i < std::ssize(_modes); ++i) _modes[size_t(i)]->down = i == _party->modo();
}

// ---- Roles ----

void PartyUI::_tocco_scheda(u32 pid) {
    // The touch is reported for whoever is in sight, but roles open only for the leader, and not
    // on a leader's card. `again` has to be worked out before close_roles(): a second tap on the
    // same card just closes the row, while a tap on another card opens it there.
    const PartyMemberRecord* member = _party->member(pid);
    if (!member) return;
    if (member->vid) party_member_touched.emit(member->vid);
    if (!_party->capo() || member->leads()) return;
    const bool again = _roles && _roles_of == pid;
    close_roles();
    if (!again) open_roles(*member);
}

void PartyUI::open_roles(const PartyMemberRecord& member) {
    if (is_touch_ui()) open_menu(false);  // both lie beside the cards there
    // Without a source for the level it counts as 0, and the row holds nothing but the button to
    // expel.
    const int level = livello_comando ? livello_comando() : 0;
    const u32 pid = member.pid;
    _roles_of = pid;
    _roles = add(row{.gap = 1});
    place_roles();
    const auto offer = [this](ButtonStyle style, const char* tooltip, auto choose) {
        _roles->add(button{
            .tooltip = testo(tooltip),
            .style = std::move(style),
            .focusable = false,
            .pressed = {this, choose},
        });
    };
    for (const Role& role : ROLES) {
        if (level < role.from_level) continue;
        // The role he already has is offered as the normal one, and pressing it takes the role
        // away.
        const bool has_it = role.state == member.role;
        const int choice = has_it ? TAKE_AWAY : role.state;
        const auto choose = [this, pid, choice] { choose_role(pid, choice); };
        offer(role_sprite(has_it ? STATE_NORMAL : role.state), has_it ? "PARTY_SET_NORMAL" : role.tooltip, choose);
    }
    // This button must stay the last in the row: espelli() presses the last one.
    offer(party_sprite("party_expel"), "TARGET_BUTTON_EXCLUDE", [this, pid] {
        close_roles();
        party_kick_requested.emit(pid);
    });
}

// The point lies 4 to the right of the card, at 106 + 4 = 110 in the card's own measure. It goes
// to the screen and back into the panel's measure, so the larger scale for fingers isn't counted
// twice. If the card is gone, the row stays where it was.
void PartyUI::place_roles() {
    const PartyMemberCard* its = card(_roles_of);
    if (its) _roles->place = top_left(to_screen().undone(its->on_screen({PartyMemberCard::SIZE.x + 4, 0})));
}

void PartyUI::close_roles() {
    if (_roles) _roles->free();
}

// Whoever has a role loses it before he gets another one.
void PartyUI::choose_role(u32 pid, int choice) {
    close_roles();
    // He is looked up again because he may have left while the row was open. A tanker who becomes
    // an attacker causes two requests, tanker false and then attacker true; TAKE_AWAY causes only
    // the first, and a member with the normal role only the second.
    const PartyMemberRecord* member = _party->member(pid);
    if (!member) return;
    if (member->role > STATE_NORMAL) party_set_state_requested.emit(pid, member->role, false);
    if (choice != TAKE_AWAY) party_set_state_requested.emit(pid, choice, true);
}

// ---- The menu ----

void PartyUI::open_menu(bool open) {
    // Only opening closes the roles. open_roles() closes the menu in turn, and the two don't call
    // each other in a circle.
    if (open && is_touch_ui()) close_roles();
    _menu->visible = open;
    _menu_button->style = party_sprite(open ? "party_menu_close" : "party_menu_open");
}

// A press by anyone but the leader does nothing, and the button that looks chosen changes only in
// show().
void PartyUI::press_mode(int mode) {
    if (_party->capo()) party_loot_mode_changed.emit(mode);
}

void PartyUI::heal() {
    constexpr int PARTY_SKILL_HEAL = 1;
    _party->party_heal_ready(false);
    party_use_skill_requested.emit(PARTY_SKILL_HEAL, 0);
}

// ---- For the live test ----

std::vector<std::string> PartyUI::menu_visibili() const {
    std::vector<std::string> shown;
    if (_disband->visible) shown.push_back("disband");
    if (_exit->visible) shown.push_back("exit");
    if (_heal->visible) shown.push_back("heal");
    return shown;
}

// True means that the button was pressed, not that he has left. The row is closed and opened
// directly, since a tap on a card whose roles are open would only close them.
bool PartyUI::espelli(u32 pid) {
    const PartyMemberRecord* member = _party->member(pid);
    if (!member || !_party->capo()) return false;
    close_roles();
    open_roles(*member);
    _roles->children<Button>().back()->press();
    return true;
}

// An unknown key or a hidden button gives false, but the menu stays open even then.
bool PartyUI::premi_menu(const std::string& chiave) {
    open_menu(true);
    const std::pair<std::string_view, Button*> buttons[] = {{"disband", _disband}, {"exit", _exit}, {"heal", _heal}};
    for (const auto& [key, button] : buttons) {
        if (key != chiave || !button->visible) continue;
        button->press();
        return true;
    }
    return false;
}

void PartyUI::premi_modo(int modo) {
    open_menu(true);
    if (modo >= 0 && modo < std::ssize(_modes)) _modes[size_t(modo)]->press();
}
