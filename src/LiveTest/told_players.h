// Other players in the lines of the live test: what the server has told of one, and what one can do with him.
#pragma once

#include <string>
#include <vector>

struct PcStateRecord;
struct TargetMenuEntry;

std::string text_of(const PcStateRecord& state);  // "{pk=2 empire=1}"
std::string keys_of(const std::vector<TargetMenuEntry>& menu);
