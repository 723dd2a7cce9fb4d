// Questions to the player, in the middle of the screen and above all windows. Nothing else gets a click or a key until
// he answers.
//
//     ask(*this, testo("GUILD_LEAVE"), [this] { guild_left.emit(); });             // yes or no
//     tell(gc, testo("SHOP_SOLDOUT"));                                             // OK
//     choose(*this, interfaccia("BONUS"), {{"Forza"}, {"Agilita"}}, [this](int which) { ... });
//     ask_amount(*this, testo("GUILD_OFFER_EXP"), {.first = 100, .most = exp}, [this](i64 amount) { ... });
//     ask_text(*this, testo("MESSENGER_ADD_FRIEND"), {.most_characters = 24}, [this](const std::string& name) { ... });
//
//     ask(gc, question, yes, no).no_after(30);                                     // seconds, which he sees pass
//
// A question belongs to the node that asks. The next one of the same node takes its place, and it goes when the node
// does, or is hidden; then nobody gets an answer. Enter is a yes, Escape a no.
//
// What the game answers is told by `gc`, and goes when the character does. So does what other players want to know. He
// may fight on meanwhile, and such a question takes no other's place, where a yes to that one would answer it:
//
//     ask_meanwhile(gc, "Party 12", without_codes(name) + testo("PARTY_DO_YOU_JOIN"), [](bool yes) { ... });
//
// Colours in the texts are those of src/Chat/chat_codes.h.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/boxes.h"
#include "engine/ui/line_edit.h"
#include "engine/ui/picture.h"
#include "src/Services/item_cell.h"
#include "src/Services/item_record.h"
#include "src/UI/Kit/escape_chain_window.h"

class Label;
class PlayerItems;
class RichText;

class Question : public Layer, public EscapeChainWindow, public EveryFrame {
public:
    struct Answer {
        std::string caption;
        ::Picture icon = {};
        std::function<void(const std::string& written)> then = {};
        std::function<bool(const std::string& written)> possible = {};  // until then it does nothing
        ItemRecord item = {};                                           // that it stands for, and the pointer tells of
        Color tint = {};
    };
    enum class Answers { beside_each_other, in_a_list };

    // A field in `more` is what he writes into. Enter gives the first answer, unless they are a list; Escape the last.
    Question(
        const std::string& text, std::vector<Answer> answers, Answers lie, std::unique_ptr<Control> more = nullptr
    );

    Question& no_after(int seconds);  // 0: he has all the time in the world
    bool ends_by_itself() const { return _ends != 0; }
    void answer(size_t number);  // as if the player did
    std::string text() const;
    bool esc_premuto() override;
    bool esc_aperta() const override { return holds_up_game() && is_shown(this); }

    void let_game_go_on();  // it gets its clicks and all keys
    bool holds_up_game() const { return _veil->pointer == Pointer::stop; }

private:
    void update(double delta) override;
    bool key_input(const KeyEvent& event) override;
    bool keeps_keys() const override { return esc_aperta(); }
    void show_time();

    std::vector<Answer> _answers;
    const Answers _lie;
    double _ends = 0;  // 0: never
    Ref<Panel> _veil;
    Ref<Control> _board;
    Ref<RichText> _text;
    Ref<Label> _time;
    Ref<LineEdit> _field;
};

Question& tell(Node& asker, const std::string& text, std::function<void()> read = {});
Question& ask(Node& asker, const std::string& text, std::function<void()> yes, std::function<void()> no = {});

// Whoever asks again, by the same name, only changes his own question; one that ends by itself stays, for somebody
// counts on its answer. When too many wait, the first gets a no.
Question& ask_meanwhile(
    Node& asker, const std::string& who, const std::string& text, std::function<void(bool yes)> answered
);

struct Choice {
    std::string text;
    Picture icon = {};
};
Question& choose(
    Node& asker, const std::string& text, const std::vector<Choice>& choices, std::function<void(int)> chosen
);

// One of his things that lie there. If it has changed meanwhile he is asked again; without any that fits he is told so.
Question& choose_item(
    Node& asker, const std::string& text, const PlayerItems& items, ItemPlace place,
    std::function<void(int cell)> chosen, const std::function<bool(const ItemRecord& item)>& fits = {},
    const std::function<Color(const ItemRecord& item)>& tint = {}
);

// Without the blanks around it. Whoever writes nothing means the placeholder; without one he gives no answer.
Question& ask_text(
    Node& asker, const std::string& text, line_edit field, std::function<void(const std::string&)> written
);

struct Amount {
    i64 first = 0;  // what stands there already; 0: nothing
    i64 most = std::numeric_limits<i64>::max();
};
Question& ask_amount(Node& asker, const std::string& text, Amount amount, std::function<void(i64)> given);

// Any other: with controls of its own below the text.
Question& ask_with(
    Node& asker, const std::string& text, std::unique_ptr<Control> controls, std::vector<Question::Answer> answers
);
