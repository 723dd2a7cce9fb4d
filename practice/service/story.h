// What people tell a player, and what he makes of it. A conversation is a coroutine that waits for his answers:
//
//     Task FishWithTusks::was_a_lie() {
//         const int answer = co_await ask(FISHERMAN, "FISH_LIE", {"FISH_YES", "FISH_NO"});
//         if (answer != 0) co_return end(FISHERMAN, "FISH_LATER");
//         reach(LOOKING);
//         end(FISHERMAN, "FISH_GO");
//     }
//
// Texts are keys of practice/texts/quests.csv; behind one may stand what fills it: "FISH_SHORT 3".
#pragma once

#include "engine/core/wait.h"
#include "practice/service/actors.h"

namespace practice {

class Story : public Node {
public:
    Story(Player& its_player, int its_number, const std::string& its_name);

    const int number;  // of its letter, and in the player's list of quests

    virtual Task talk(u32 person) = 0;  // does nothing when that one has no part in it
    virtual bool may_begin() const { return true; }
    virtual void slain(u32 /*monster*/) {}
    void read_letter();
    void tell_state();  // whether its letter waits, and whether it is in the list

    Signal<void(int choice)> answered;
    Signal<void(const std::string& text)> typed;
    bool spoke = false;  // since somebody last asked

protected:
    // How far the player has come. In between, a story has numbers of its own.
    enum { NOT_YET = 0, OVER = 100 };
    void reach(int stage);
    QuestProgress& progress;
    Player& player;

    // ---- Pages. The last one needs no answer. ----
    Signal<void(int choice)>& ask(u32 speaker, const std::string& text, const std::vector<std::string>& choices);
    Signal<void(const std::string& text)>& ask_to_write(u32 speaker, const std::string& text);
    Signal<void(int choice)>& play(const std::string& scene);  // a script of its own, as in a cinema
    void count_down(u32 speaker, const std::string& text, int seconds);
    void stop_counting();
    void end(u32 speaker, const std::string& text, u32 item = 0);  // which he sees below

    void give(u32 item, u32 count, i64 gold, i64 exp);

private:
    enum Skin { SILENT = 0, BOARD = 1, LETTER = 3, CINEMA = 5 };  // how a page looks
    void send(const std::string& script, Skin skin = BOARD);

    const std::string _name;  // with which its texts begin
};

// All that there are, for one player while he is in the game.
class Stories : public Node {
public:
    explicit Stories(Player& player);

    bool talk(u32 person);  // false: that one has nothing to say
    void read_letter(u32 number);
    void slain(u32 monster);
    Story* teller() const { return _teller; }  // who talks with him; null: nobody
    bool wait_for_answer() const { return !_conversation.done(); }

private:
    void entered() override;

    Ref<Story> _teller;
    Task _conversation;
};

}  // namespace practice
