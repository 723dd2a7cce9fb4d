// Text of others for logs and terminals: in one line, and without orders to whoever shows it.
//
//     file << harmless(name_from_server) << '\n';
#pragma once

#include <string>

std::string harmless(std::string text);
