// What may never be written down: passwords, codes, keys.
//
//     keep_secret(password);
//     log_line("logged in with %s", password);  // "logged in with ***"
//
// The log leaves them out by itself. Any thread may ask.
#pragma once

#include <string>
#include <string_view>

void keep_secret(std::string_view text);  // to the end of the run. What has fewer than 4 letters stands everywhere
void keep_secret_while_typed(std::string_view text);  // its beginnings are none once it is longer
std::string without_secrets(std::string text);
bool holds_secret(std::string_view text);
