// What the server's story tellers send: pages of their scripts, letters, questions in a hurry, and which quests are
// under way.
#include "src/Chat/quest_text.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/Packets/together_fields.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Quests/quest_letters.h"
#include "src/UI/Quests/quest_log_ui.h"

// ---- What the player answers ----

namespace {

// The size decides the packet: 64 bytes still go as the ordinary string, 65 as the long one. Bytes
// are counted, not letters.
void send_input(GameClient& gc, const std::string& text) {
    constexpr size_t SHORT = 64;
    Logger::quest("Script input: %d bytes", text.size());
    if (text.size() > SHORT) gc.network_manager.send_quest_input_long_string(text);
    else gc.network_manager.send_quest_input_string(text);
}

}  // namespace

// Ties the dialog's signals to the session. The lambdas hold references to gc and its network
// manager, so both must outlive these connections.
void NPCDialogUI::wire(GameClient& gc) {
    NetworkManager& session = gc.network_manager;
    script_answer.connect(this, [&session](int answer) {
        Logger::quest("Script answer: %d", answer);
        session.send_script_answer(answer);
    });
    script_input.connect(this, [&gc](const std::string& text) { send_input(gc, text); });
    dialog_closed.connect(this, [] { Logger::quest("Dialog closed"); });
    item_selected.connect(this, [&session](int selection) { session.send_script_select_item(u32(selection)); });
    letter_changed.connect(this, [&gc](const ScriptCommand& letter) { change_letters(gc, letter); });

    gc.character_died.connect(this, [this](const std::vector<int>&) { put_aside(); });
    gc.screens.revived.connect(this, &NPCDialogUI::take_up);
    // A dialog that is made while the player lies dead has missed character_died, so it is put
    // aside at once.
    if (session.player_dead) put_aside();
}

void QuestLetters::wire(GameClient& gc) {
    lettera_toccata.connect(this, [&gc](int idx) { gc.network_manager.send_script_button(u32(idx)); });
}

// Serves both the letters found in a script and those that the dialog reports through
// letter_changed. A name that ends in _CLOSE takes the letter away, and any other name adds it.
void change_letters(GameClient& gc, const ScriptCommand& command) {
    const std::string number = command._arg("idx");
    const int idx = command.whole("idx");
    // Without an idx, or with a negative one, there is no letter to change.
    if (number.empty() || idx < 0) return;
    if (command.name.ends_with("_CLOSE")) {
        // Closing a letter is no reason to make the window, so it is only told if it exists.
        if (gc._lettere_quest) gc._lettere_quest->togli(idx);
        return;
    }
    window(gc, gc._lettere_quest).aggiungi(idx, QuestText::traduci(command._arg("name")));
}

namespace {

// ---- Pages ----

struct Script : Packet<6> {
    u8 skin = at(3);
    u16 src_size = at(4);
    std::string script = text(6, src_size);
};
void _handle_script(GameClient& gc, const Script& p) {
    std::string text = QuestText::traduci(p.script);
    Logger::quest("GC_SCRIPT skin=%d src_size=%d text_len=%d", p.skin, p.src_size, text.size());
    // Letters come before the check below, so they change even while pages are hidden or when no
    // text is left to show.
    for (const ScriptCommand& letter : _estrai_lettere_quest(text)) change_letters(gc, letter);
    if (gc.input_ignore || text.empty()) return;
    NPCDialogUI& dialog = window(gc, gc.npc_dialog_ui);
    // A hidden dialog is taken up again before it gets its page, but not while the player is dead.
    if (!dialog.visible && !gc.network_manager.player_dead) dialog.take_up();  // whatever has brought him back to life
    dialog.show_script(text, p.skin);
}

// The state is a template argument, so each row of the table below can name a plain function that
// needs no words from the command.
template <bool hidden> void hide_pages(GameClient& gc, const ServerCommand::Words&) { gc.input_ignore = hidden; }
// Two pairs of commands do the same: the first two rows hide pages and the last two let them
// through again.
const ServerCommand HIDING_PAGES[] = {
    {"getinputbegin", 0, hide_pages<true>},
    {"input1", 0, hide_pages<true>},
    {"getinputend", 0, hide_pages<false>},
    {"input0", 0, hide_pages<false>},
};

// ---- Another player wants to know something at once ----

void _handle_quest_confirm(GameClient& gc, const QuestConfirm& p) {
    // One day in seconds. The cap is applied while the number is still unsigned, so a huge timeout
    // cannot turn negative as an int: 100000 becomes 86400.
    constexpr u32 LONGEST = 24 * 60 * 60;
    Logger::quest("Quest confirm: '%s' timeout=%d pid=%d", p.message, p.timeout, p.pid);
    // The pid is copied, because the answer comes after this handler has returned and p may be
    // gone by then.
    const auto answer = [&gc, pid = p.pid](bool yes) {
        Logger::quest("Quest confirm %s: pid=%d", yes ? "accepted" : "rejected", pid);
        gc.network_manager.send_quest_confirm(yes, pid);
    };
    // The pid is part of the question's name, so questions from two players have different names.
    ask_meanwhile(gc.ui_container, fill_text("QuestConfirm %d", p.pid), QuestText::traduci(p.message), answer)
        .no_after(int(std::min(p.timeout, LONGEST)));
}

// ---- The list of quests ----

struct QuestInfo : Packet<6> {
    enum Holds : u8 { COUNTER = 1, TITLE = 2 };
    u16 index = at(3);
    u8 flag = at(5);  // 0: it is over; the bits say what follows
    // A counter takes one byte ahead of the title: flag 2 puts the title at 6, flag 3 at 7. This
    // member must stay above title, since members are initialized in the order of their
    // declaration.
    size_t title_at = flag & COUNTER ? 7 : 6;
    // Without the TITLE bit the name stays empty, and the quest is still passed on with its flag.
    std::string title = flag & TITLE ? text(title_at, 31) : "";
};
void _handle_quest_info(GameClient& gc, const QuestInfo& p) {
    const std::string name = QuestText::without_breaks(QuestText::traduci(p.title));
    Logger::quest("Quest info: idx=%d c_idx=%d flag=%d name='%s'", p.index, 0, p.flag, name);
    // The log is fetched through window() whatever the flag says, so news that a quest is over
    // takes this path too.
    window(gc, gc.quest_log_ui).update_quest(p.index, 0, p.flag, name);
}

const PacketSubject QUESTS = {
    {GC_SCRIPT, _handle_script},
    {GC_QUEST_CONFIRM, _handle_quest_confirm},
    {GC_QUEST_INFO, _handle_quest_info},
};

// The display hears its key. Before the first quest there is nothing to read.
const WindowId LOG = {"quests", Key::none, [](GameClient& gc) {
                          // The key only toggles a log that exists. It is _handle_quest_info()
                          // that asks for one.
                          if (gc.quest_log_ui) gc.quest_log_ui->toggle();
                      }};

}  // namespace
