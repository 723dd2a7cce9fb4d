/*
 * Keeps the latest account names in a settings file. Each change reads the file anew, edits the
 * list and writes it back whole.
 */
#include "src/UI/Intro/saved_accounts.h"

#include "engine/files/settings.h"

namespace {

constexpr const char* FILE_ACCOUNT = "intro_account.cfg";

}  // namespace

SavedAccounts::SavedAccounts() {
    // Empty names are skipped and don't count towards MAX_ACCOUNT.
    for (const Json& name : Settings(FILE_ACCOUNT).value("login", "account").items())
        if (_names.size() < MAX_ACCOUNT && !name.as("").empty()) _names.push_back(name.as(""));
}

// Another client may have remembered somebody meanwhile, so both begin with what the file says now.
void SavedAccounts::remember(const std::string& name) {
    *this = SavedAccounts();
    // Erased first, so that no name stands twice: a, b, c becomes c, a, b when c is remembered.
    std::erase(_names, name);
    _names.insert(_names.begin(), name);
    if (_names.size() > MAX_ACCOUNT) _names.resize(MAX_ACCOUNT);
    save();
}

void SavedAccounts::forget(const std::string& name) {
    *this = SavedAccounts();
    std::erase(_names, name);
    save();
}

void SavedAccounts::save() const {
    Settings settings(FILE_ACCOUNT);
    settings.set("login", "account", Json(_names));
    settings.save();
}
