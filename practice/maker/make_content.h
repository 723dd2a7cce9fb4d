// The content of the practice world, as the client reads it: the same bytes from the same sources.
#pragma once

#include <filesystem>

namespace practice {

// From `practice/` of a checkout. Throws when the sources hold a mistake.
void make_content(const std::filesystem::path& sources, const std::filesystem::path& folder);

}  // namespace practice
