/*
 * Cuts lines into keys and texts that are views of the content, and turns written line breaks into
 * real ones.
 */
#include "engine/text/keyed_texts.h"

#include "engine/text/split.h"

std::vector<KeyedText> keyed_texts(std::string_view content) {
    std::vector<KeyedText> lines;
    for (const std::string_view line : split(content, '\n')) {
        // Only the first TAB divides; later ones belong to the text.
        const size_t tab = line.find('\t');
        if (tab == 0 || tab == line.npos) continue;
        lines.push_back({line.substr(0, tab), line.substr(tab + 1)});
    }
    return lines;
}

std::string with_line_breaks(std::string_view text) {
    std::string result(text);
    for (size_t at = 0; (at = result.find("\\n", at)) != result.npos; ++at) result.replace(at, 2, "\n");
    return result;
}
