// What the server knows this device by: 16 hexadecimal digits, the same in every run.
#pragma once

#include <string>
#include <string_view>

std::string device_id();
std::string device_id_of(std::string_view source);
