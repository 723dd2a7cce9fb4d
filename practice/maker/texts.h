// The practice world's texts in all languages, from tables that any spreadsheet opens:
//
//     key,it,en,de,...
//     UI_OK,OK,OK,OK,...
//
// A text with a comma stands in quotes. Each text has to have the same placeholders (%d, %s) in every language.
#pragma once

#include "practice/maker/content_folder.h"
#include "practice/service/world_file.h"

namespace practice {

// Better grades of the world's items are called like the first, with their number: "Short Sword+7".
void put_texts(const ContentFolder& content, const std::filesystem::path& folder, const WorldFile& world = {});

// Of one of the tables, {"key": {"it": text, "en": ...}}, by the client's codes for languages.
Json texts_by_language(const std::filesystem::path& table);

}  // namespace practice
