#include "src/Player/player_friends.h"

#include <algorithm>

namespace {

template <class List> auto* find(List& contacts, const std::string& name) {
    const auto found = std::ranges::find(contacts, name, &ContactRecord::nome);
    return found == contacts.end() ? nullptr : &*found;
}

}  // namespace

bool PlayerFriends::e_amico(const std::string& name) const { return find(_friends, name); }

void PlayerFriends::remove(const std::string& name) {
    std::erase_if(_friends, [&](const ContactRecord& contact) { return contact.nome == name; });
    changed.emit();
}

void PlayerFriends::set_presence(Contacts& known, const Presence& told) {
    constexpr size_t MOST = 1000;
    for (const auto& [name, online] : told) {
        ContactRecord* contact = find(known, name);
        if (!contact && known.size() == MOST) continue;
        if (!contact) contact = &known.emplace_back(ContactRecord{.nome = name});
        contact->online = online || contact->gh;
        if (!online) contact->afk = false;
    }
    changed.emit();
}

void PlayerFriends::set_flag(const std::string& name, bool ContactRecord::*which, bool flag) {
    for (Contacts* known : {&_friends, &_team})
        if (ContactRecord* contact = find(*known, name)) contact->*which = flag;
    changed.emit();
}

void PlayerFriends::forget() {
    _friends.clear();
    _team = {SUPPORTO};
    changed.emit();
}
