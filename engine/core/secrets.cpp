/*
 * Remembers secret texts and replaces them with a mask in what passes through. Lasting secrets
 * stand in a sorted list; the text being typed is held apart and joins them only when something
 * unrelated follows it. Readers share the lock, writers hold it alone.
 */
#include "engine/core/secrets.h"

#include <algorithm>
#include <mutex>
#include <shared_mutex>
#include <vector>

#include "engine/core/find.h"

namespace {

constexpr size_t SHORTEST = 4;

std::shared_mutex lock;
std::vector<std::string> secrets;  // the longest first: another may be a part of it
std::string being_typed;

void hide(std::string& text, const std::string& secret) {
    constexpr std::string_view HIDDEN = "***";
    for (size_t at = 0; (at = text.find(secret, at)) != text.npos; at += HIDDEN.size())
        text.replace(at, secret.size(), HIDDEN);
}

// The caller must hold the lock for writing.
void remember(std::string_view text) {
    if (text.size() < SHORTEST || find_in(secrets, text)) return;
    const auto shorter = [text](const std::string& known) { return known.size() < text.size(); };
    // Goes before the first shorter one: between known lengths 8 and 5, a new 6 lands in the
    // middle.
    secrets.emplace(std::ranges::find_if(secrets, shorter), text);
}

}  // namespace

void keep_secret(std::string_view text) {
    const std::lock_guard held(lock);
    remember(text);
}

void keep_secret_while_typed(std::string_view text) {
    const std::lock_guard held(lock);
    if (text.size() < SHORTEST) return;
    // "pass" to "passw" or back goes on; "passw" to "other" doesn't, so "passw" is kept.
    const bool goes_on = text.starts_with(being_typed) || being_typed.starts_with(text);
    if (!goes_on) remember(being_typed);
    being_typed = text;
}

std::string without_secrets(std::string text) {
    const std::shared_lock held(lock);
    for (const std::string& secret : secrets) hide(text, secret);
    if (!being_typed.empty()) hide(text, being_typed);
    return text;
}

bool holds_secret(std::string_view text) {
    const std::shared_lock held(lock);
    const auto is_there = [text](const std::string& secret) { return text.find(secret) != text.npos; };
    return std::ranges::any_of(secrets, is_there) || (!being_typed.empty() && is_there(being_typed));
}
