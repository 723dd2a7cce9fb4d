/*
 * Gathers the rows of all Commands tables in one map, which is made at its first use, so that
 * tables of other files can fill it during static initialisation.
 */
#include "practice/service/answers.h"

namespace practice {

namespace answers {

Commands::Commands(std::initializer_list<Row> rows) {
    // A word that is there already gets the later function.
    for (const Row& row : rows) known()[row.word] = row.run;
}
Commands::Run Commands::named(std::string_view word) {
    const auto row = known().find(word);
    return row == known().end() ? nullptr : row->second;
}
std::map<std::string_view, Commands::Run>& Commands::known() {
    static std::map<std::string_view, Run> commands;
    return commands;
}

}  // namespace answers

}  // namespace practice
