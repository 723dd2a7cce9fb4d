#include "engine/core/secrets.h"

#include <algorithm>
#include <mutex>
#include <shared_mutex>
#include <vector>

namespace {

std::shared_mutex lock;
std::vector<std::string> secrets;  // the longest first: another may be a part of it

}  // namespace

void keep_secret(std::string_view text) {
    constexpr size_t SHORTEST = 4;
    const std::lock_guard held(lock);
    if (text.size() < SHORTEST || std::ranges::find(secrets, text) != secrets.end()) return;
    const auto shorter = [text](const std::string& known) { return known.size() < text.size(); };
    secrets.emplace(std::ranges::find_if(secrets, shorter), text);
}

std::string without_secrets(std::string text) {
    constexpr std::string_view HIDDEN = "***";
    const std::shared_lock held(lock);
    for (const std::string& secret : secrets)
        for (size_t at = 0; (at = text.find(secret, at)) != text.npos; at += HIDDEN.size())
            text.replace(at, secret.size(), HIDDEN);
    return text;
}

bool holds_secret(std::string_view text) {
    const std::shared_lock held(lock);
    return std::ranges::any_of(secrets, [text](const std::string& secret) { return text.find(secret) != text.npos; });
}
