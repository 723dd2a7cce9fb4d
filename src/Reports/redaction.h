// Takes out of a text what is nobody's business: passwords, keys, long digests, e-mail addresses, and every secret that
// the game knows.
//
//     redacted("password: hunter22, then it froze")  // "password: ***, then it froze"
//
// Redact first and cut afterwards, or half a secret stays.
#pragma once

#include <string>

std::string redacted(const std::string& text);
