// The player's mailbox: received and sent mails, one of them to read, and a sheet to write on.
//
//     mailbox.set_received_mails(mails);
//     mailbox.mail_send.connect(this, &Post::send);
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

struct MailRecord {
    int id = -1;
    std::string sender = "???";
    std::string recipient = "???";
    std::string subject = {};
    std::string date = {};
    std::string body = {};
    bool read = false;
    i64 gold = 0;
    int item_vnum = 0;  // 0: none
    std::string item_name = {};

    bool has_attachments() const { return gold > 0 || item_vnum > 0; }
};

class MailboxUI : public DraggableWindow {
public:
    MailboxUI();

    void set_received_mails(const std::vector<MailRecord>& mails);
    void set_sent_mails(const std::vector<MailRecord>& mails);
    void add_received_mail(const MailRecord& mail);                 // on top
    void set_compose_item(int cell, const std::string& item_name);  // while the sheet is open
    int get_unread_count() const;

    // A cell of the inventory, or -1 for no item.
    Signal<void(std::string recipient, std::string subject, std::string body, int item_cell, i64 gold)> mail_send;
    Signal<void(int mail_id)> mail_delete;
    Signal<void(int mail_id)> mail_take_attachments;

    bool esc_premuto() override;  // first closes the sheet

private:
    enum Tab { RECEIVED, SENT };
    std::unique_ptr<Column> read_panel();
    std::unique_ptr<Column> compose_panel();
    std::vector<MailRecord>& shown_mails() { return _mails[size_t(*_tabs->chosen)]; }

    void _refresh_list();
    void _change_tab();
    void _on_mail_selected(int id);
    void _show_mail(const MailRecord* mail);  // null: none
    void _show_compose();
    void _hide_compose();
    void _on_send();
    void _on_delete();
    void _on_take_attachments();

    std::array<std::vector<MailRecord>, 2> _mails;
    int _selected = -1;
    int _item_cell = -1;

    Ref<Label> _badge;
    Ref<Tabs> _tabs;
    Ref<Column> _list;
    Ref<Control> _read, _compose;
    Ref<Label> _from, _subject, _date, _body, _item, _gold;
    Ref<Button> _take;
    Ref<LineEdit> _to_write, _subject_write, _body_write, _gold_write;
    Ref<Label> _item_write;
};
