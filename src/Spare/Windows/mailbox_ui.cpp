/*
 * Shows two lists of mails, one for each tab, beside a pane that either reads a mail or writes
 * one. The records live in _mails, and each change to them rebuilds the whole list from the chosen
 * tab. _selected holds the id of the open mail, or -1, and decides what the buttons for taking and
 * deleting act on. Sending, deleting and taking attachments go out as signals for the caller to
 * carry out.
 */
#include "src/Spare/Windows/mailbox_ui.h"

#include <algorithm>
#include <limits>

#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

// "1.500" is what the window itself writes for 1500. A negative amount is none.
i64 amount_in(std::string_view text) {
    // Stands in for a number too large for i64. With nothing but digits left to read, that is the
    // one way reading can fail.
    constexpr i64 MOST = std::numeric_limits<i64>::max();
    std::string digits;
    // Drops all but digits, so the dots between thousands do no harm: "1.500" becomes 1500. The
    // sign is lost here too, which is why the next line looks for it in the original text.
    std::ranges::copy_if(text, std::back_inserter(digits), [](char letter) { return letter >= '0' && letter <= '9'; });
    if (digits.empty() || trimmed(text).starts_with('-')) return 0;
    return read_number<i64>(digits).value_or(MOST);
}

// Makes a small framed cell and hands its label back through the reference, so that the reading
// pane and the sheet can each fill their own later.
std::unique_ptr<Panel> slot(Ref<Label>& text) {
    auto made = panel{
        .min_size = {56, 32},
        .style = slot_bar()}(text = label{.pointer = Pointer::pass, .font_size = 12, .align = Align::centre});
    return made;
}

}  // namespace

MailboxUI::MailboxUI() : DraggableWindow({.name = "MailboxUI", .pointer = Pointer::ignore, .visible = false}) {
    const auto change_tab = [this](int) { _change_tab(); };
    add(board{
        .place = centred,
        .min_size = {640, 430},
        .title = "Posta",
        .close = {this, &MailboxUI::hide_window},
    }(column{.gap = 8}(
        row{}(
            _tabs = tabs{.titles = {"Ricevute", "Inviate"}, .changed = {this, change_tab}},
            _badge = label{.share = 1, .color = RED},
            button{.text = "Scrivi", .pressed = {this, &MailboxUI::_show_compose}}
        ),
        row{.share = 1, .gap = 12}(
            scroll{.min_size = {230, 0}}(_list = column{}),
            separator{},
            _read = read_panel(),
            _compose = compose_panel()
        )
    )));
    // Must come after the tree is built, since it writes to the list, the badge and both panes.
    _change_tab();
}

std::unique_ptr<Column> MailboxUI::read_panel() {
    return column{.share = 1, .gap = 6}(
        _from = label{.color = GOLD, .ellipsis = true},
        _subject = label{.ellipsis = true},
        _date = label{.font_size = FONT_SIZE, .color = GREY},
        separator{},
        scroll{.share = 1}(_body = label{.upright = Upright::top, .wrap = true}),
        separator{},
        row{.gap = 8}(label{.text = "Allegati:"}, slot(_item), _gold = label{.share = 1, .color = GOLD}),
        row{.gap = 8}(
            _take = button{.text = "Prendi allegati", .pressed = {this, &MailboxUI::_on_take_attachments}},
            space{.share = 1},
            button{.tint = {1.2f, 0.7f, 0.65f}, .text = "Elimina", .pressed = {this, &MailboxUI::_on_delete}}
        )
    );
}

// Starts hidden, because it shares its place in the row with the reading pane. _show_compose() and
// _hide_compose() keep just one of the two visible.
std::unique_ptr<Column> MailboxUI::compose_panel() {
    return column{.share = 1, .visible = false}(
        small_text("Destinatario:"),
        _to_write = line_edit{.placeholder = "Nome giocatore", .most_characters = 24},
        small_text("Oggetto:"),
        _subject_write = line_edit{.placeholder = "Oggetto messaggio", .most_characters = 48},
        small_text("Messaggio:"),
        _body_write = line_edit{.share = 1, .lines = 6},
        row{.gap = 8}(
            small_text("Allega:"),
            slot(_item_write),
            small_text("Vazo:"),
            _gold_write = line_edit{.place = stretched({0, 0.5f}, {1, 0.5f}, {0, -14}), .share = 1, .placeholder = "0"}
        ),
        row{.gap = 8}(
            button{.share = 1, .text = "Invia", .pressed = {this, &MailboxUI::_on_send}},
            button{.share = 1, .text = "Indietro", .pressed = {this, &MailboxUI::_hide_compose}}
        )
    );
}

// ---- The lists ----

void MailboxUI::set_received_mails(const std::vector<MailRecord>& mails) {
    _mails[RECEIVED] = mails;
    _refresh_list();
}

void MailboxUI::set_sent_mails(const std::vector<MailRecord>& mails) {
    _mails[SENT] = mails;
    _refresh_list();
}

// The list is drawn in the order of the records, so inserting at the front puts the new mail on
// top.
void MailboxUI::add_received_mail(const MailRecord& mail) {
    _mails[RECEIVED].insert(_mails[RECEIVED].begin(), mail);
    _refresh_list();
}

int MailboxUI::get_unread_count() const { return int(std::ranges::count(_mails[RECEIVED], false, &MailRecord::read)); }

void MailboxUI::_refresh_list() {
    // Counts received mails whichever tab is open, so the badge stays right while the sent ones
    // are shown.
    const int unread = get_unread_count();
    _badge->text = unread > 0 ? fill_text("(%d)", unread) : "";
    for (Node* entry : _list->children()) entry->free();
    if (shown_mails().empty()) _list->add(label{.text = "Nessun messaggio", .color = GREY, .align = Align::centre});
    for (const MailRecord& mail : shown_mails()) {
        const std::string& name = _tabs->chosen == RECEIVED ? mail.sender : mail.recipient;
        const std::string subject = mail.subject.empty() ? "(senza oggetto)" : mail.subject;
        const Color color = mail.read ? GREY : theme.text;
        _list->add(button{
            .style = mail.read ? theme.flat_button : theme.button,
            .down = mail.id >= 0 && mail.id == _selected,
            .pressed = {this, &MailboxUI::_on_mail_selected, mail.id},
        }(margin{.sides = {8, 4}}(column{.gap = 0}(
            label{.text = (mail.read ? "" : "[!] ") + name, .color = color, .ellipsis = true},
            label{.text = subject + "  " + mail.date, .font_size = 12, .color = color, .ellipsis = true}
        ))));
    }
}

void MailboxUI::_change_tab() {
    // Ids belong to the list they came from. The selection is dropped before the refresh, so that
    // no entry of the other tab appears pressed.
    _selected = -1;
    _hide_compose();
    _refresh_list();
    _show_mail(nullptr);
}

// ---- Reading ----

void MailboxUI::_on_mail_selected(int id) {
    _selected = id;
    _hide_compose();
    const auto mail = std::ranges::find(shown_mails(), id, &MailRecord::id);
    if (mail == shown_mails().end()) return;
    _show_mail(&*mail);
    // Only received mails count as unread, so sent ones keep their mark. The change is made to the
    // record in _mails itself.
    if (_tabs->chosen == RECEIVED) mail->read = true;
    _refresh_list();
}

// Fills the reading pane from a mail, or with dashes and an empty slot for null. The first line
// names the other person: the recipient under the sent mails, the sender otherwise.
void MailboxUI::_show_mail(const MailRecord* mail) {
    const MailRecord nothing = {.sender = "---", .subject = "---"};
    const MailRecord& shown = mail ? *mail : nothing;
    const bool to_somebody = mail && _tabs->chosen == SENT;
    _from->text = to_somebody ? "A: " + shown.recipient : "Da: " + shown.sender;
    _subject->text = "Oggetto: " + shown.subject;
    _date->text = shown.date;
    _body->text = shown.body;
    const bool item = shown.item_vnum > 0;
    _item->text = item ? "o" : "[Vuoto]";
    // The name that came with the mail goes first; the item's number is looked up only when that
    // name is empty.
    _item->tooltip = !item ? "" : shown.item_name.empty() ? item_name(shown.item_vnum) : shown.item_name;
    _gold->text = vazo(shown.gold);
    _take->visible = _tabs->chosen == RECEIVED && shown.has_attachments();
}

void MailboxUI::_on_take_attachments() {
    // Changes nothing here: the attachments stay on show until the caller sets the mails anew.
    if (_selected >= 0) mail_take_attachments.emit(_selected);
}

void MailboxUI::_on_delete() {
    if (_selected < 0) return;
    // Clears the selection but keeps the id for the search and the signal. The record goes at
    // once, without waiting for an answer, and listeners are told last, when the window is already
    // up to date.
    const int id = std::exchange(_selected, -1);
    const auto mail = std::ranges::find(shown_mails(), id, &MailRecord::id);
    if (mail != shown_mails().end()) shown_mails().erase(mail);
    _show_mail(nullptr);
    _refresh_list();
    mail_delete.emit(id);
}

// ---- Writing ----

void MailboxUI::_show_compose() {
    // Each opening starts with an empty sheet and no item. An item set before this call is
    // therefore lost.
    for (const auto& field : {_to_write, _subject_write, _body_write, _gold_write}) field->text = "";
    set_compose_item(-1, "");
    _read->visible = false;
    _compose->visible = true;
}

void MailboxUI::_hide_compose() {
    _read->visible = true;
    _compose->visible = false;
}

void MailboxUI::set_compose_item(int cell, const std::string& item_name) {
    _item_cell = cell;
    _item_write->text = cell >= 0 ? "o" : "[Item]";
    _item_write->tooltip = item_name;
}

void MailboxUI::_on_send() {
    const std::string recipient = trimmed(*_to_write->text);
    // Without a recipient the sheet stays open with all that was written.
    if (recipient.empty()) return;
    const std::string subject = trimmed(*_subject_write->text);
    _hide_compose();
    // Hiding the sheet does not empty its fields, so they can still be read here. The body goes
    // out as typed, while recipient and subject are trimmed.
    mail_send.emit(recipient, subject, _body_write->text, _item_cell, amount_in(*_gold_write->text));
}

bool MailboxUI::esc_premuto() {
    if (_compose->visible) _hide_compose();
    else hide_window();
    return true;
}
