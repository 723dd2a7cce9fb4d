/*
 * Builds the login screen and carries a login from the typed fields to the server's answer. A
 * press or Enter runs `_on_login_pressed`, which checks the fields and emits `login_requested`;
 * the owner then reports back through the `on_...` methods, and a failure opens the form again by
 * `set_connecting(false)`. `_pending_name` bridges that time, so that a name is saved only after a
 * success. During a reconnection a popup takes the place of the board.
 */
#include "src/UI/Intro/login_ui.h"

#include <algorithm>
#include <utility>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/text/trim.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/config.h"
#include "src/Network/network_manager.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Intro/language_flags.h"
#include "src/UI/Intro/popup_intro.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Reports/segnala_problema_ui.h"
#include "src/Updates/pacchetti.h"

using namespace IntroStyle;

namespace {

constexpr int MOST_NAME = 19, MOST_PASSWORD = 16;
constexpr float ROOM_FOR_ACCOUNTS = 760;  // on a narrower screen their column is left out

label caption(std::string_view key) {
    return etichetta({.text = translated(key), .font_size = 18, .color = C_GOLD_DIM});
}

control gap(float height) { return {.min_size = {0, height}, .pointer = Pointer::ignore}; }

// The name and code version of the packages replace the client's own version when the service is
// active and has a base.
std::string version_line() {
    std::string version = Config::CLIENT_VERSION;
    const auto* packages = service<Pacchetti>();
    if (packages && packages->attivo() && packages->base.size() > 0)
        version = fill_text("%s  (codice %s)", packages->base.get("nome", ""), packages->versione_codice());
    // A version that begins with "Beta" stands as it is, another gets a "v": "1.4" becomes
    // "QuenmarWorld  v1.4".
    return "QuenmarWorld  " + (version.starts_with("Beta") ? version : "v" + version);
}

}  // namespace

// ---- What it is made of ----

LoginUI::LoginUI(const NetworkManager& session) : Control(control{.name = "LoginUI"}) {
    add(_background = sfondo("login_bg.jpg"));
    add(velo(Edge::bottom, 0.45f, 0.55f));
    add(_board = panel{.name = "LoginBoard", .style = stile_pannello("ambra/panel_login.png")}(column{.gap = 8}(
            titolo({.text = translated("INTRO_LOGIN_TITLE"), .font_size = 24}),
            row{.gap = 22}(
                form(session.cluster() == "prod" ? "QUENMAR" : "QUENMAR TEST"),
                _accounts_rule = picture_box{.min_size = {3, 0}, .picture = tex("ambra/vrule_252.png")},
                accounts()
            ),
            std::make_unique<LanguageFlags>(*this, Signal<>(this, [this] { reload_requested.emit(); }))
        )));
    add(_version = etichetta({.name = "VersionLabel", .text = version_line(), .font_size = 14, .color = C_HINT}));
    add(_report = bottone(
            "cancella",
            {
                .name = "SegnalaButton",
                .min_size = {0, 52},
                .text = translated("SEGNALA_BUTTON"),
                .font_size = 18,
                .pressed = {this, [] { SegnalaProblemaUI::apri(); }},
            }
        ));
    // With this argument the report form opens by itself after three seconds, with the argument's
    // text already given to it.
    if (const auto text = platform.argument("--segnala-prova"))
        after(3, [text] { SegnalaProblemaUI::apri(nullptr, *text); });
    // Has to come after the board is built, because `accounts()` sets `_account_list` only then.
    _aggiorna_lista();
    if (!_saved.names().empty()) _username->text = _saved.names().front();
}

// Sets `_username`, `_password`, `_connect` and `_status` as it builds, so nothing may use them
// before the constructor has called it. Enter in the name's field leads to the password, and Enter
// there logs in. `realm` is only shown.
std::unique_ptr<Control> LoginUI::form(const std::string& realm) {
    return column{.min_size = {380, 0}, .share = 1, .gap = 4}(
        caption("INTRO_ACCOUNT"),
        _username = campo(
            {
                .name = "UsernameInput",
                .most_characters = MOST_NAME,
                .submitted = {this, [this](const std::string&) { screen.focus = _password; }},
            },
            "ambra/icon_user_14.png"
        ),
        gap(4),
        caption("INTRO_PASSWORD"),
        _password = campo(
            {
                .name = "PasswordInput",
                .most_characters = MOST_PASSWORD,
                .masked = true,
                .submitted = {this, [this](const std::string&) { _on_login_pressed(); }},
            },
            "ambra/icon_lock_14.png"
        ),
        gap(6),
        panel{
            .min_size = {0, 42},
            .pointer = Pointer::ignore,
            .style = stile_9("ambra/inset_294x30.png", 6, {12, 6}),
        }(row{.gap = 10}(
            picture_box{.place = centred, .min_size = {20, 20}, .picture = tex("ambra/icon_globe_13.png")},
            caption("INTRO_REALM"),
            etichetta({
                .name = "ServerLabel",
                .share = 1,
                .text = realm,
                .font_size = 19,
                .color = C_GOLD,
                .align = Align::right,
            })
        )),
        gap(8),
        row{.gap = 12}(
            _connect = bottone(
                "connetti",
                {
                    .name = "LoginButton",
                    .min_size = {0, 62},
                    .share = 1.8f,
                    .text = translated("INTRO_CONNECT"),
                    .font_size = 24,
                    .pressed = {this, &LoginUI::_on_login_pressed},
                }
            ),
            bottone(
                "esci",
                {
                    .name = "LoginExitButton",
                    .min_size = {0, 62},
                    .share = 1,
                    .text = translated("INTRO_EXIT"),
                    .font_size = 20,
                    .pressed = {this, [] { platform.quit(); }},
                }
            )
        ),
        _status = etichetta({
            .name = "StatusLabel",
            .min_size = {0, 28},
            .font_size = 18,
            .color = C_TEXT,
            .align = Align::centre,
            .wrap = true,
        })
    );
}

// The list is created empty; `_aggiorna_lista` fills it. The tick for remembering the name is set
// from the start.
std::unique_ptr<Control> LoginUI::accounts() {
    return _accounts_column = column{.name = "ColonnaAccount", .min_size = {250, 0}, .gap = 6}(
               caption("INTRO_SAVED_ACCOUNTS"),
               panel{.share = 1, .pointer = Pointer::ignore, .style = stile_inset()}(
                   _account_list = column{.place = stretched({0, 0}, {1, 0}), .gap = 4}
               ),
               _remember = spunta({
                   .min_size = {0, TOCCO},
                   .text = translated("INTRO_REMEMBER"),
                   .font_size = 18,
                   .down = true,
               })
           );
}

// ---- Saved accounts ----

void LoginUI::_aggiorna_lista() {
    // The list is built anew from `_saved` each time, so the old lines, or the hint that there are
    // none, have to go first.
    for (Node* row_of_name : _account_list->children()) row_of_name->free();
    if (_saved.names().empty()) {
        _account_list->add(
            etichetta({.text = translated("INTRO_NO_SAVED"), .font_size = 16, .color = C_HINT, .wrap = true})
        );
    }
    for (const std::string& name : _saved.names()) {
        _account_list->add(row{.gap = 6}(
            bottone(
                "esci",
                {
                    .min_size = {0, 48},
                    .share = 1,
                    .text = name,
                    .font_size = 19,
                    .align = Align::left,
                    .ellipsis = true,
                    .pressed = {this, &LoginUI::_usa_account, name},
                }
            ),
            bottone(
                "cancella",
                {
                    .min_size = {48, 48},
                    .text = "X",
                    .font_size = 18,
                    .pressed = {this, &LoginUI::_dimentica_account, name},
                }
            )
        ));
    }
}

// Only names are saved, so the player still has to type the password, and the focus goes there.
void LoginUI::_usa_account(const std::string& name) {
    _username->text = name;
    _password->text = "";  // it was another one's
    screen.focus = _password;
}

// Only the saved name goes; what stands in the fields stays.
void LoginUI::_dimentica_account(const std::string& name) {
    _saved.forget(name);
    _aggiorna_lista();
}

// ---- Logging in ----

void LoginUI::entered() {
    log_in_by_itself();
    begin_to_write();
}

void LoginUI::begin_to_write() {
    // With a name already filled in, the password is the field that is still needed.
    if (!platform.mobile) screen.focus = _username->text->empty() ? _username : _password;
    _password->select_all();  // a wrong one, or another one's, makes way for what he types
}

// With --intro-login=ACCOUNT:PASSWORD: both are filled in, and sent if the player leaves them so. That happens once:
// who has logged out again wants to stay out. --guest-login gives each window a guest of its own. It leaves the first
// login of all to the player, and those of who last played somebody else.
Task LoginUI::log_in_by_itself() {
    constexpr double PAUSE_S = 4;
    struct Done {};
    // The mark lies at the root of the tree and not in this screen, so a login screen that is
    // built later still finds it.
    Notes& notes = tree().root().notes;
    const bool is_first = !notes.get<Done>();
    // Set before any of the returns below: the first screen uses up the automatic login even if no
    // argument was given.
    notes.set(Done());
    const auto at_once = platform.argument("--intro-login");
    // `--intro-login` wins if both arguments are there.
    const std::string given = at_once.value_or(platform.argument("--guest-login").value_or(""));
    const size_t colon = given.find(':');
    // The first colon divides, so a password may hold more of them: "anna:x:y" gives "anna" and
    // "x:y". "anna", ":x" and "anna:" lack a part and are ignored.
    if (colon == given.npos || colon == 0 || colon + 1 == given.size()) co_return;
    const bool is_new = _saved.names().empty();
    // Holds for guests only: a first saved name that doesn't start with "guest" belongs to
    // somebody who plays with an account of his own.
    if (!at_once && !is_new && !_saved.names().front().starts_with("guest")) co_return;
    _username->text = given.substr(0, colon);
    _password->text = given.substr(colon + 1);
    // From here on the fields are filled. They aren't sent on a later visit, nor for a guest when
    // no name has been saved yet.
    if (!is_first || (!at_once && is_new)) co_return;
    co_await seconds(PAUSE_S);
    // `ConfermaLingua` is the name that `LanguageFlags` gives its question, which it adds to this
    // screen.
    const bool waits = _status->text->empty() && !child("ConfermaLingua");  // he neither logs in nor is asked something
    // Any change to either field during the pause makes the texts differ, and nothing is sent.
    if (waits && *_username->text + ":" + *_password->text == given) _on_login_pressed();
}

void LoginUI::_on_login_pressed() {
    // Enter in the password's field comes here without the button, so disabling `_connect` alone
    // wouldn't stop a second request.
    if (is_connecting) return;
    // Blanks around the name are dropped, but those in the password count: " anna " logs in as
    // "anna".
    const std::string account = trimmed(*_username->text), password = _password->text;
    if (account.empty()) return set_status(translated("LOGIN_INSERT_USERNAME"), C_RED);
    if (password.empty()) return set_status(translated("LOGIN_INSERT_PASSWORD"), C_RED);
    // Empty means that nothing is to be saved. The tick counts as it is at this moment, not when
    // the answer comes.
    _pending_name = _remember->down ? account : "";
    if (platform.mobile) platform.hide_keyboard();  // who has real keys goes on typing if it fails
    set_status(translated("LOGIN_CONNECTING"), C_GOLD);
    set_connecting(true);
    // Comes last: a receiver that fails at once calls `set_connecting(false)`, which the lines
    // above would otherwise undo.
    login_requested.emit(account, password);
}

// The end of an attempt also brings the focus back and selects the old password, so that it can be
// typed over.
void LoginUI::set_connecting(bool connecting) {
    is_connecting = connecting;
    _connect->disabled = connecting;
    if (!connecting) begin_to_write();
}

void LoginUI::set_status(const std::string& message, Color color) {
    _status->text = message;
    _status->color = color;
}

// The login itself is still to be answered, so `is_connecting` stays true and the button disabled.
void LoginUI::on_connected() { set_status(translated("LOGIN_AUTHENTICATED"), C_GREEN); }

void LoginUI::on_connection_failed(const std::string& reason) {
    set_status(translated("LOGIN_CONNECTION_FAILED") + reason, C_RED);
    set_connecting(false);
}

void LoginUI::on_login_failed(const std::string& reason) {
    // `translated` gives back the key itself when it has no text. "WRONGPWD" looks for
    // LOGIN_FAIL_WRONGPWD; a reason without a text of its own is shown as the general message with
    // the reason in brackets.
    const std::string key = "LOGIN_FAIL_" + reason, own_text = translated(key);
    set_status(own_text != key ? own_text : translated("LOGIN_FAIL_GENERIC") + " (" + reason + ")", C_RED);
    // A refused name mustn't be saved by a later success.
    _pending_name.clear();
    set_connecting(false);
}

// With the name filled in and the password empty, `begin_to_write` goes to the password, except on
// a phone.
void LoginUI::ask_password_of(const std::string& account) {
    _username->text = account;
    _password->text = "";
    begin_to_write();
}

void LoginUI::on_login_success() {
    // Empty if the tick was off or the login didn't start from this screen.
    if (_pending_name.empty()) return;
    // The exchange empties the name as it is saved, so a further success without a new press does
    // nothing.
    _saved.remember(std::exchange(_pending_name, ""));
    _aggiorna_lista();
}

// ---- While the game connects again by itself ----

void LoginUI::mostra_rientro(const std::string& text, Callback<> cancel) {
    // The first call builds the popup; those of the following frames end below after changing its
    // text, so their `cancel` isn't used.
    _board->visible = false;
    if (_reentry) {
        _reentry->messaggio->text = text;
        return;
    }
    // `text` and `cancel` are captured by value, because the button is pressed long after this
    // call has returned.
    const auto cancelled = [=, this] {
        show_board();
        cancel();
    };
    _reentry = PopupIntro::popup(*this, text, {this, cancelled});
    // The popup's one button for agreeing serves here to give up.
    _reentry->ok->text = testo("UI_CANCEL");
    screen.focus = nullptr;  // whoever was fighting or writing a moment ago mustn't cancel it by the next key
}

void LoginUI::chiudi_rientro() {
    // Without a popup nothing may happen: `show_board` in every frame would keep taking the focus
    // and selecting the password.
    if (!_reentry) return;
    _reentry->free();
    show_board();
}

void LoginUI::show_board() {
    _board->visible = true;
    begin_to_write();
}

std::string LoginUI::testo_rientro() const { return _reentry ? *_reentry->messaggio->text : ""; }

// ---- Layout ----

void LoginUI::arrange() {
    const Sides margins = margini_sicuri();
    const Vec2 room = size() - margins.both();
    // On a wide screen the picture is cut off below, so that the game's name stays whole.
    constexpr float ASPECT = 16.0f / 9;
    // The height is at least what 16:9 needs for the width. At 2400 x 1080 the picture is 1350
    // high and 270 of it hang out below; at 1024 x 768 it is simply as high as the screen.
    _background->place = exactly({{}, {size().x, std::max(size().y, size().x / ASPECT)}});
    // Has to come before `wanted_size()`, since the board is narrower without the column.
    _accounts_column->visible = _accounts_rule->visible = room.x >= ROOM_FOR_ACCOUNTS;

    const Vec2 wanted = _board->wanted_size(), board = {std::min(wanted.x, room.x), wanted.y};
    const float lowest = size().y - board.y - margins.bottom;
    // The board has 74% of the free height above it, but starts no higher than 21% of the screen,
    // and the lower edge has the last word. With a height of 1000 and no margin, a board of 600
    // starts at 296. One of 800 would start at 148, is moved to 210 and ends up at 200, so that
    // its buttons stay on the screen.
    const float top = std::min(std::max((size().y - board.y) * 0.74f, size().y * 0.21f), lowest);
    _board->place = exactly({glm::round(Vec2((size().x - board.x) / 2, top)), board});

    constexpr float ABOVE_MARGIN = 18;
    _version->place = top_left({margins.left, size().y - margins.bottom - ABOVE_MARGIN});
    _report->place = pinned({1, 0}, {-margins.right, margins.top});
    Control::arrange();
}
