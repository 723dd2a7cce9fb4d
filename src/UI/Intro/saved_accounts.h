// The names with which the player has logged in lately. Never a password.
#pragma once

#include <string>
#include <vector>

class SavedAccounts {
public:
    static constexpr size_t MAX_ACCOUNT = 4;

    SavedAccounts();                                                  // as they were left
    const std::vector<std::string>& names() const { return _names; }  // the latest first
    void remember(const std::string& name);
    void forget(const std::string& name);

private:
    void save() const;
    std::vector<std::string> _names;
};
