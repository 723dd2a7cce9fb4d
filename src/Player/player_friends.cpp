/*
 * Keeps friends and team as two lists searched by name, and emits changed after an update, even if
 * nothing differs.
 */
#include "src/Player/player_friends.h"

#include "engine/core/find.h"

bool PlayerFriends::e_amico(const std::string& name) const { return find_in(_friends, name, &ContactRecord::nome); }

void PlayerFriends::remove(const std::string& name) {
    std::erase_if(_friends, [&](const ContactRecord& contact) { return contact.nome == name; });
    changed.emit();
}

void PlayerFriends::set_presence(Contacts& known, const Presence& told) {
    constexpr size_t MOST = 1000;
    for (const auto& [name, online] : told) {
        ContactRecord* contact = find_in(known, name, &ContactRecord::nome);
        // A full list takes nobody new, but those already in it are still updated.
        if (!contact && known.size() == MOST) continue;
        if (!contact) contact = &known.emplace_back(ContactRecord{.nome = name});
        // A contact with gh stays online even when told otherwise.
        contact->online = online || contact->gh;
        if (!online) contact->afk = false;
    }
    changed.emit();
}

void PlayerFriends::set_flag(const std::string& name, bool ContactRecord::*which, bool flag) {
    // The news doesn't say which list the name is in, so both are searched; an unknown name is
    // skipped.
    for (Contacts* known : {&_friends, &_team})
        if (ContactRecord* contact = find_in(*known, name, &ContactRecord::nome)) contact->*which = flag;
    changed.emit();
}

void PlayerFriends::forget() {
    _friends.clear();
    // The team never starts empty: the support contact is put back.
    _team = {SUPPORTO};
    changed.emit();
}
