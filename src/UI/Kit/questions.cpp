/*
 * Asks the player something in a box above the windows and hands his answer to a callback. The
 * helpers at the end turn callbacks into a list of answers, and a Question lays these out as
 * buttons on a board over a veil. Clicks, Enter, Escape and a time that runs out meet in
 * Question::answer, which frees the question before it calls back. Each frame the question centres
 * itself, takes the focus if it holds up the game, and counts down. The order of the answers
 * matters: Enter stands for the first, Escape and the end of time for the last.
 */
#include "src/UI/Kit/questions.h"

#include <cmath>

#include "engine/core/tree.h"
#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Player/player_items.h"
#include "src/Services/items.h"
#include "src/Services/tooltip_manager.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr int ABOVE_WINDOWS = 61;  // and above the touch controls
constexpr Color VEIL = {0, 0, 0, 0.35f};
constexpr float WIDTH = 320;

class AnswerButton : public Button, public ShowsItems {
public:
    AnswerButton(button options, ItemRecord item) : Button(std::move(options)), _item(std::move(item)) {}

private:
    // An item whose vnum is 0 counts as none, so answers that stand for no item show nothing under
    // the pointer.
    const ItemRecord* item_under(Vec2) const override { return _item.vnum ? &_item : nullptr; }
    const ItemRecord _item;
};

}  // namespace

Question::Question(const std::string& text, std::vector<Answer> answers, Answers lie, std::unique_ptr<Control> more)
    : Layer(ABOVE_WINDOWS, "Question"), _answers(std::move(answers)), _lie(lie) {
    // Reads from _answers, since the parameter has been moved from by now. A button knows its
    // answer by number alone, so the order in _answers must not change afterwards.
    const auto button_for = [&](int number) {
        const Answer& answer = _answers[size_t(number)];
        button options = {
            .min_size = {90, 34},
            .tint = answer.tint,
            .text = answer.caption,
            .align = answer.icon ? Align::left : Align::centre,
            .icon = answer.icon,
            .icon_size = answer.icon ? Vec2(32) : Vec2(),
            .pressed = {this, &Question::answer, size_t(number)},
        };
        return std::make_unique<AnswerButton>(std::move(options), answer.item);
    };
    _veil = add(panel{.style = BoxStyle{.fill = VEIL}});
    auto& board = _veil->add(Kalvo2Ui::board{.place = centred});
    _board = board;
    auto& content = board.add(column{.min_size = {WIDTH, 0}, .gap = 12});
    content.add(_text = rich_text{.runs = from_chat_codes(text), .align = Align::centre});
    if (more) {
        // Looked up while `more` still holds the controls; the move on the next line leaves it
        // empty.
        _field = more->descendant<LineEdit>();
        content.add(std::move(more));
    }
    if (_field) {
        // Enter in the field gives the first answer whatever the layout, while key_input does so
        // only for answers beside each other.
        _field->submitted.connect(this, [this](const std::string&) { answer(0); });
        _field->select_all();
        screen.focus = _field;
    }
    content.add(_time = label{.visible = false, .color = Kalvo2Ui::GREY, .align = Align::centre});

    const int count = int(_answers.size());
    if (lie == Answers::beside_each_other) {
        content.add(row{.place = centred, .gap = 10}(each(count, button_for)));
        return;
    }
    // All but the last scroll when they are many.
    constexpr int FITTING = 7;
    constexpr float LIST_HEIGHT = 320;
    // Nine answers make a list of eight, more than seven, so they scroll in a height of 320; with
    // eight answers the seven stand there in full. The last one stays in sight below either way.
    auto list = column{.gap = 6}(each(count - 1, button_for));
    if (count - 1 > FITTING) content.add(scroll{.min_size = {0, LIST_HEIGHT}}(std::move(list)));
    else content.add(std::move(list));
    content.add(button_for(count - 1));
}

std::string Question::text() const { return _text->plain(); }

// Gone before anything happens, so the answer may lead to the next question.
void Question::answer(size_t number) {
    // A second click or key after the question has been freed must not answer it again.
    if (freed()) return;
    // Copied before free(), so that calling back needs nothing from the question any more.
    const Answer given = _answers[number];
    const std::string written = _field ? trimmed(*_field->text) : "";
    // A refused answer leaves the question open, with what he wrote still in the field.
    if (given.possible && !given.possible(written)) return;
    free();
    if (given.then) given.then(written);
}

bool Question::esc_premuto() {
    // In a question with a single answer the last is also the first, so Escape then counts as OK.
    answer(_answers.size() - 1);
    return true;
}

bool Question::key_input(const KeyEvent& event) {
    // A held Enter repeats, and only a fresh press counts; otherwise the key press that led to
    // this question could answer it too. Other keys are taken as well, without any effect.
    const bool enter = event.key == Key::enter || event.key == Key::keypad_enter;
    if (enter && event.pressed && !event.repeated && _lie == Answers::beside_each_other) answer(0);
    return true;
}

// Keeps the moment of the end rather than a countdown, so the length of the frames doesn't matter.
// From then on ends_by_itself() is true, and ask_meanwhile won't replace the question.
Question& Question::no_after(int seconds) {
    if (seconds <= 0) return *this;
    _ends = now() + seconds;
    show_time();
    return *this;
}

// holds_up_game() reads the veil's pointer mode, so this one change also stops the question from
// keeping keys, from closing by Escape and from being replaced in open(). The empty style takes
// the darkness away.
void Question::let_game_go_on() {
    _veil->pointer = Pointer::ignore;
    _veil->style = BoxStyle();
}

void Question::show_time() {
    _time->visible = true;
    // Whole seconds, rounded down: 2.7 left shows 2. Just past the end, -0.1 would round down to
    // -1, so it is held at 0.
    _time->text = formatta("UI_LEFT_TIME", std::max(0, int(std::floor(_ends - now()))));
}

void Question::update(double) {
    constexpr float LARGER_FOR_FINGERS = 1.4f;
    // Freed without going through answer(), so no callback runs.
    if (!visible_in_tree()) return free();  // who asked is hidden
    centre_on_screen(*_board, LARGER_FOR_FINGERS);
    // Done each frame, so the focus comes back if something else has taken it. A question that
    // lets the game go on never gets here.
    if (esc_aperta() && !screen.keeps_keys()) {  // whoever is writing may finish first
        if (_field && !is_touch_ui()) screen.focus = _field;
        else screen.focus = this;
    }
    if (_ends == 0) return;
    show_time();
    // If the last answer has a condition that refuses, the question stays and this is tried again
    // in the next frame.
    if (now() >= _ends) answer(_answers.size() - 1);
}

// ---- Kinds of questions ----

namespace {

using Answer = Question::Answer;

// Earlier questions of this node that hold up the game go without an answer; those from
// ask_meanwhile stay.
template <class... Rest> Question& open(Node& asker, Rest&&... rest) {
    for (Question* earlier : asker.children<Question>())
        if (earlier->holds_up_game()) earlier->free();
    return asker.add<Question>(std::forward<Rest>(rest)...);
}

Answer answer(const char* caption, std::function<void()> then = {}) {
    // An empty function must not be wrapped: calling it would throw. Without a callback the button
    // merely closes the question.
    if (!then) return {.caption = interfaccia(caption)};
    return {.caption = interfaccia(caption), .then = [then](const std::string&) { then(); }};
}

}  // namespace

Question& tell(Node& asker, const std::string& text, std::function<void()> read) {
    return open(asker, text, std::vector{answer("OK", read)}, Question::Answers::beside_each_other);
}

Question& ask(Node& asker, const std::string& text, std::function<void()> yes, std::function<void()> no) {
    return open(asker, text, std::vector{answer("YES", yes), answer("NO", no)}, Question::Answers::beside_each_other);
}

Question& ask_meanwhile(
    Node& asker, const std::string& who, const std::string& text, std::function<void(bool yes)> answered
) {
    constexpr size_t MOST = 5;
    // The same name replaces the earlier question, whose callback is not called.
    for (Question* earlier : asker.children<Question>())
        if (earlier->name == who && !earlier->ends_by_itself()) earlier->free();
    std::vector<Question*> waiting = asker.children<Question>();
    // Questions that hold up the game neither count towards the limit nor are turned down by it.
    // With five others waiting, a sixth makes the first of them answer no.
    std::erase_if(waiting, [](const Question* question) { return question->holds_up_game(); });
    if (waiting.size() >= MOST) waiting.front()->esc_premuto();
    // The inner function takes its own copy of `answered`, because the reference is gone when this
    // call returns.
    const auto tells = [&answered](bool yes) { return [answered, yes] { answered(yes); }; };
    const std::vector answers = {answer("YES", tells(true)), answer("NO", tells(false))};
    Question& question = asker.add<Question>(text, answers, Question::Answers::beside_each_other);
    question.name = who;
    question.let_game_go_on();
    return question;
}

Question& choose(
    Node& asker, const std::string& text, const std::vector<Choice>& choices, std::function<void(int)> chosen
) {
    std::vector<Answer> answers;
    for (const auto& [caption, icon] : choices) {
        const int number = int(answers.size());
        // The fields are given by position, so they must keep the order of Answer. The number is
        // the place in `choices`: the third one calls chosen(2). CANCEL has no callback, so
        // `chosen` then hears nothing.
        answers.push_back({caption, icon, [chosen, number](const std::string&) { chosen(number); }});
    }
    answers.push_back(answer("CANCEL"));
    return open(asker, text, std::move(answers), Question::Answers::in_a_list);
}

Question& choose_item(
    Node& asker, const std::string& text, const PlayerItems& items, ItemPlace place,
    std::function<void(int cell)> chosen, const std::function<bool(const ItemRecord& item)>& fits,
    const std::function<Color(const ItemRecord& item)>& tint
) {
    std::vector<Answer> answers;
    for (const ItemCell cell : items.filled(place)) {
        const ItemRecord& item = *items.at(cell);
        if (fits && !fits(item)) continue;
        const std::string count = item.count > 1 ? fill_text(" x%d", item.count) : "";
        // `asker` and `items` are held by reference and must outlive the question; the rest is
        // copied. `seen` is the item as it was offered. If the cell is empty or holds something
        // else at the click, a new question is built from what lies there now.
        const auto choose_it = [=, &asker, &items, seen = item](const std::string&) {
            const ItemRecord* still = items.at(cell);
            if (still && *still == seen) chosen(cell.number);
            else choose_item(asker, text, items, place, chosen, fits, tint);  // he meant something that has gone
        };
        answers.push_back({
            .caption = item_name(item) + count,
            .icon = item_icon(item.vnum),
            .then = choose_it,
            .item = item,
            .tint = tint ? tint(item) : Color(),
        });
    }
    // With nothing to offer, the player gets a plain OK box and `chosen` is never called.
    if (answers.empty()) return tell(asker, text + "\n-");
    answers.push_back(answer("CANCEL"));
    return open(asker, text, std::move(answers), Question::Answers::in_a_list);
}

Question& ask_with(
    Node& asker, const std::string& text, std::unique_ptr<Control> controls, std::vector<Answer> answers
) {
    return open(asker, text, std::move(answers), Question::Answers::beside_each_other, std::move(controls));
}

namespace {

Question& ask_to_write(
    Node& asker, const std::string& text, std::unique_ptr<Control> field, std::function<void(const std::string&)> given
) {
    // OK comes first so that Enter in the field gives it, and CANCEL last so that Escape does.
    std::vector<Answer> answers = {{.caption = interfaccia("OK"), .then = std::move(given)}, answer("CANCEL")};
    return ask_with(asker, text, std::move(field), std::move(answers));
}

}  // namespace

Question& ask_text(
    Node& asker, const std::string& text, line_edit field, std::function<void(const std::string&)> written
) {
    field.share = 1;
    // Copied before the field is moved into the row.
    const std::string usual = field.placeholder;
    return ask_to_write(asker, text, row{}(std::move(field)), [written, usual](const std::string& answer) {
        // The text arrives trimmed, so blanks alone count as nothing. With neither text nor
        // placeholder the question closes and `written` isn't called.
        const std::string& meant = answer.empty() ? usual : answer;
        if (!meant.empty()) written(meant);
    });
}

Question& ask_amount(Node& asker, const std::string& text, Amount amount, std::function<void(i64)> given) {
    // 18 + 1 = 19 digits, as many as the largest i64 has. Nineteen nines are more than that but
    // still fit a u64, which is why the number is read as one and then capped.
    constexpr int DIGITS = std::numeric_limits<i64>::digits10 + 1;  // they may be more than it holds
    auto field = row{.gap = 8}(
        line_edit{
            .share = 1,
            .text = amount.first > 0 ? std::to_string(amount.first) : "",
            .most_characters = DIGITS,
            .only_digits = true,
        },
        label{.visible = amount.most < Amount().most, .text = "/ " + std::to_string(amount.most)}
    );
    return ask_to_write(asker, text, std::move(field), [given, most = amount.most](const std::string& written) {
        // With `most` at 500, "700" gives 500. An empty or unreadable text becomes 0, and then
        // `given` isn't called.
        const i64 wanted = i64(std::min(read_number<u64>(written).value_or(0), u64(most)));
        if (wanted > 0) given(wanted);
    });
}
