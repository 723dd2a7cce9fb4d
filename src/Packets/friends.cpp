// Whispers, and who of the player's friends and of the game's own people is there.
#include "src/Chat/quest_text.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/chat_manager.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/guild_comandi.h"
#include "src/Network/network_manager.h"
#include "src/Packets/chat_fields.h"
#include "src/Packets/subjects.h"
#include "src/Packets/together_fields.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Social/messenger_ui.h"
#include "src/UI/Social/whisper_ui.h"

// ---- Whispers ----

namespace {

// Takes in whispers and news of contacts from the server, and connects the whisper and messenger
// windows to what the player does in them. A whisper is turned into readable text here and goes to
// its conversation, or to the chat if the window has no room. Contact packets pass through the
// CONTACTS table, where the byte at 3 picks a handler that changes gc.friends. The two wire()
// methods run the other way, from the windows' signals to the session.
std::string translated_text(const Whisper& p) {
    switch (p.type) {
        case Whisper::ORDINARY:
        case Whisper::GM: {
            // The text is translated together with its speaker, as "Anna : ciao", and the speaker
            // is cut off again afterwards, leaving "ciao". If the translation has altered the
            // beginning, nothing can be cut off reliably and the whole line is kept.
            const std::string speaker = p.name + " : ", line = QuestText::traduci_messaggio(speaker + p.said);
            return line.starts_with(speaker) ? line.substr(speaker.size()) : line;
        }
        case Whisper::GAME:
        case Whisper::ERROR: return QuestText::traduci_messaggio(p.said);
        case Whisper::NOBODY_THERE: return formatta("CANNOT_WHISPER_NOT_LOGON", p.name);
        case Whisper::REFUSED: return formatta("CANNOT_WHISPER_DEST_REFUSE", p.name);
        case Whisper::REFUSED_BY_HIMSELF: return formatta("CANNOT_WHISPER_SELF_REFUSE", p.name);
        default: return fill_text("Whisper Unknown Error(mode=%d, name=%s)", p.type, p.name);
    }
}

// What is said stays out of the log: that may be sent with a report.
void _handle_whisper(GameClient& gc, const Whisper& p) {
    Logger::net("Whisper from %s (type=%d): %d bytes", p.name, p.type, p.said.size());
    const bool said_by_him = p.type == Whisper::ORDINARY || p.type == Whisper::GM;  // else it is news of him
    // Worked out before the message is handed on and written back after it, so whatever the
    // windows do to the field meanwhile, it ends right: the sender after a real whisper, the
    // former name after a refusal or an error. Otherwise an answer could go to somebody who only
    // was reported as not there.
    const std::string answered = said_by_him ? p.name : gc.chat.last_whisper_from;
    WhisperUI& whispers = window(gc, gc.whisper_ui);
    // Behind the last place, strangers are read in the chat.
    if (whispers.has_room_for(p.name)) whispers.receive_message(p.name, translated_text(p));
    else gc.chat.receive_chat(p.name, translated_text(p), ChatManager::WHISPER);
    gc.chat.last_whisper_from = answered;
    // A page gets every click and Escape, so nothing lies above it.
    if (gc.npc_dialog_ui && gc.npc_dialog_ui->esc_aperta()) gc.npc_dialog_ui->move_to_end();
}

}  // namespace

void WhisperUI::wire(GameClient& gc) {
    NetworkManager& session = gc.network_manager;
    whisper_sent.connect(this, [this, &session](const std::string& target, const std::string& message) {
        // When the session can't send game packets the whisper is dropped, not kept for later. The
        // last line of that conversation is struck instead, so that it doesn't pass for sent.
        if (session._can_send_game_packet()) session.send_whisper(target, message);
        else strike_last_line(target);
    });
}

// ---- Friends ----

namespace {

// A name behind its length, and before both a byte that says something of him. A name that is cut off doesn't count.
struct Contact : Packet<2> {
    // A list may set both bits: 3 is a contact who is online and mobile. In ContactState the same
    // byte is a plain yes or no, and in ContactName it is the packet's kind, so these bits mean
    // nothing there.
    enum State : u8 { ONLINE = 1, MOBILE = 2 };  // bits, in lists
    u8 state = at(0);
    std::string name = line(2, length());
    // The second byte counts the name's characters. A name of 5 makes an entry of 2 + 5 = 7 bytes,
    // and the next contact begins at 7. Even an empty name takes two bytes, so reading moves on.
    static size_t next_length(BytesView rest) { return size_t(2) + rest[1]; }
};
struct ContactList : Packet<4> {
    std::vector<Contact> contacts = pieces<Contact>(4);

    // Only the online bit goes into the presence list. The mobile bit has to be passed on
    // separately, as list_friends does.
    PlayerFriends::Presence presence() const {
        PlayerFriends::Presence all;
        for (const Contact& one : contacts) all.emplace_back(one.name, one.state & Contact::ONLINE);
        return all;
    }
};
struct ContactState : Packet<4> {
    // At most one contact, held as a list so that a name that is cut off leaves it empty and the
    // handlers' loops do nothing.
    std::vector<Contact> contact = pieces<Contact>(4, 1);
};
struct ContactName : Packet<4> {
    // Reading begins one byte early, at 3: the kind falls into the contact's state, the length is
    // at 4 and the name begins at 5. Only the name may be used from it.
    std::vector<Contact> contact = pieces<Contact>(3, 1);  // the byte before is the packet's kind
};

void any_news(GameClient&, const ContactNews& p) {
    Logger::net("Messenger sub=%d payload=%d bytes", p.kind, p.length() - 4);
}

// The list goes in first and the mobile flags after it, since they are set by name on friends who
// should be known by then. A state of 3 gives a friend who is online and then marked as mobile.
void list_friends(GameClient& gc, const ContactList& p) {
    gc.friends.set_friend_list(p.presence());
    for (const Contact& one : p.contacts)
        if (one.state & Contact::MOBILE) gc.friends.set_mobile(one.name, true);
    Logger::net("Messenger friend list: %d entries", p.contacts.size());
}
// Only presence is taken for the team; a mobile bit in its entries is passed over.
void list_team(GameClient& gc, const ContactList& p) {
    gc.friends.set_team_list(p.presence());
    Logger::net("Messenger team list: %d entries", p.contacts.size());
}

// The method to call is a template argument, so that one body serves the coming and going of both
// friends and team members. Which of them it was shows in the log only by the kind at byte 3.
template <void (PlayerFriends::*tell)(const std::string& name)>
void comes_or_goes(GameClient& gc, const ContactName& p) {
    for (const Contact& one : p.contact) {
        Logger::net("Messenger sub=%d: %s", p.packet[3], one.name);
        (gc.friends.*tell)(one.name);
    }
}
// Here the state byte is the new value of one flag, and anything but 0 switches it on: 1 and 2
// both count as true.
template <void (PlayerFriends::*tell)(const std::string& name, bool flag)>
void changes(GameClient& gc, const ContactState& p) {
    for (const Contact& one : p.contact) (gc.friends.*tell)(one.name, one.state != 0);
}

void invitation(GameClient&, const ContactNews&) { Logger::net("Messenger invite received"); }
void unknown(GameClient&, const ContactNews& p) { Logger::net("Messenger unknown sub=%d", p.kind); }

// The parameter type of each handler decides how the bytes are read. A kind must therefore be
// paired with the right one: the comings and goings have no state byte, while the lists and the
// flags do.
const PacketTable<GameClient> CONTACTS = {
    {.kind_at = 3, .first = any_news, .otherwise = unknown},
    {
        {ContactNews::TEAM, list_team},
        {ContactNews::TEAM_COMES, comes_or_goes<&PlayerFriends::team_login>},
        {ContactNews::TEAM_GOES, comes_or_goes<&PlayerFriends::team_logout>},
        {ContactNews::FRIENDS, list_friends},
        {ContactNews::COMES, comes_or_goes<&PlayerFriends::friend_login>},
        {ContactNews::GOES, comes_or_goes<&PlayerFriends::friend_logout>},
        {ContactNews::INVITATION, invitation},
        {ContactNews::MOBILE, changes<&PlayerFriends::set_mobile>},
        {ContactNews::AWAY, changes<&PlayerFriends::set_afk>},
    },
};

// The list that follows is all there is: by itself, it would only add to the last one.
const ServerCommand CLEAR = {
    "MessengerClear", 0, [](GameClient& gc, const ServerCommand::Words&) { gc.friends.forget(); }};

const PacketSubject FRIENDS = {{GC_WHISPER, _handle_whisper}, {GC_MESSENGER, CONTACTS}};
const WindowId MESSENGER = {"messenger", Key::m, &Windows::messenger_ui, Key::alt};

}  // namespace

void MessengerUI::wire(GameClient& gc) {
    NetworkManager& session = gc.network_manager;
    follow(gc.friends, gc.guild);
    friend_add_requested.connect(&session, &ClientPackets::send_messenger_add_by_name);
    friend_remove_requested.connect(&session, &ClientPackets::send_messenger_remove);
    // The name is also taken out here at once, beside the request to the server, because none of
    // the kinds in CONTACTS takes a friend away.
    friend_remove_requested.connect(this, [&gc](const std::string& name) { gc.friends.remove(name); });
    whisper_requested.connect(&gc, [&gc](const std::string& name) {
        window(gc, gc.whisper_ui).open_conversation(name);
    });
    away_contact_called.connect(&gc.chat, [&gc](const std::string& name) {
        gc.chat.system_message.emit(formatta("AFK_CONTATTO_IN_PAUSA", name));
    });
    // Team members are named to the server by their pid, while friends go by name.
    member_expelled.connect(&session, [&session](u32 pid) { GuildComandi::espelli(session, pid); });
    guild_button_pressed.connect(&gc, &GameClient::mobile_toggle_window, "guild");
}
