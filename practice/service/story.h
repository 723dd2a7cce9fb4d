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

// The village's people, by their numbers in practice/world.json.
inline constexpr u32 HERBALIST = 9001, HEN_KEEPER = 9010, FISHERMAN = 9011, WOODCUTTER = 9012, MINSTREL = 9013,
                     PORTER = 9014;

class Story : public Node {
public:
    Story(Player& its_player, int its_number, const std::string& its_name);

    const int number;  // of its letter, and in the player's list of quests

    virtual Task talk(u32 person) = 0;  // does nothing when that one has no part in it
    virtual bool may_begin() const { return true; }
    virtual void done(std::string_view /*deed*/) {}  // "slain 101", or whatever else one of them waits for
    void read_letter();
    void tell_state();  // whether it has a letter for him, and what the list says of it

    Signal<void(int choice)> answered;
    Signal<void(const std::string& text)> typed;
    bool spoke = false;  // since somebody last asked

protected:
    // How far the player has come. In between, a story has numbers of its own.
    enum { NOT_YET = 0, OVER = 100 };
    void reach(int stage);
    bool is_over(const std::string& story) const { return player.character.quests[story].stage == OVER; }
    // First its letter invites him: "HEN_LETTER". Then it says what he has to do at this stage: "HEN_DO_1". Empty:
    // there is none.
    virtual std::string letter() const;
    QuestProgress& progress;
    Player& player;

    // ---- Pages. The last one needs no answer. ----
    Signal<void(int choice)>& ask(u32 speaker, const std::string& text, const std::vector<std::string>& choices);
    Signal<void(const std::string& text)>& ask_to_write(u32 speaker, const std::string& text);
    Signal<void(int choice)>& play(const std::string& scene);  // on black, as in a cinema; then it gets light
    void count_down(u32 speaker, const std::string& text, int seconds);
    void stop_counting();
    void end(u32 speaker, const std::string& text, u32 item = 0);  // which he sees below

    void give(u32 item, u32 count, i64 gold, i64 exp);

private:
    enum Skin { SILENT = 0, BOARD = 1, LETTER = 3, CINEMA = 5 };  // how a page looks
    void send(const std::string& script, Skin skin = BOARD);

    const std::string _name;  // with which its texts begin
    bool _has_letter = false;
    bool _is_dark = false;
};

// All that there are, for one player while he is in the game.
class Stories : public Node {
public:
    explicit Stories(Player& player);

    bool talk(u32 person);  // false: that one has nothing to say
    void read_letter(u32 number);
    void done(const std::string& deed);
    Story* teller() const { return _teller; }  // who talks with him; null: nobody
    bool wait_for_answer() const { return !_conversation.done(); }

private:
    void entered() override;

    Ref<Story> _teller;
    Task _conversation;
};

}  // namespace practice
