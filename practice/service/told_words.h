// What a receiver does when he is told a word, and what follows it; a table in any file:
//
//     using Commands = ToldWords<Player>;
//     const Commands DANCES = {{"/dance", dance}, ...};  // void dance(Player& player, const std::string& what)
//
//     if (const Commands::Run run = Commands::named("/dance")) run(player, "a polka");
//
// Where one receiver is told words for several reasons, each has a `Why` of its own.
#pragma once

#include <functional>
#include <map>
#include <string>

namespace practice {

template <class Receiver, class Why = void> class ToldWords {
public:
    using Run = std::function<void(Receiver& receiver, const std::string& argument)>;
    struct Row {
        std::string_view word;
        Run run;
    };
    ToldWords(std::initializer_list<Row> rows) {
        for (const Row& row : rows) known()[row.word] = row.run;
    }
    static Run named(std::string_view word) {  // or null
        const auto row = known().find(word);
        return row == known().end() ? nullptr : row->second;
    }
    static std::string all_words() {
        std::string words;
        for (const auto& [word, run] : known()) words += (words.empty() ? "" : ", ") + std::string(word);
        return words;
    }

private:
    // In a function, because the files' tables come in any order.
    static std::map<std::string_view, Run>& known() {
        static std::map<std::string_view, Run> words;
        return words;
    }
};

}  // namespace practice
