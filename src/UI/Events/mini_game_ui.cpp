/*
 * Runs a card game whose moves the server decides: clicks only emit catchking_invia, and the
 * answers come back through game_start, set_hand_card, result_field and set_reward. Three boards
 * for rules, bet and game lie in one window, and show_page shows one of them. hand_card_number, 0
 * for an empty hand, tells which move is due: a draw needs it at 0, a play above 0. is_locked
 * holds back clicks while a result is being shown.
 */
#include "src/UI/Events/mini_game_ui.h"

#include <algorithm>
#include <boost/algorithm/string/replace.hpp>

#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/questions.h"

using namespace CardGameRules;
using namespace Kalvo2Ui;

namespace {

constexpr double DURATA_EFFETTO = 0.8, DURATA_CINQUE = 0.7;
constexpr float WINDOW_WIDTH = 392, WINDOW_HEIGHT = 336;
constexpr Vec2 CARD = {44, 58};

Picture picture(const std::string& name) { return "Assets/Textures/UI/minigame/catchking/" + name + ".png"; }
Picture face(int number) { return picture(fill_text("card_number_%d", number)); }

ButtonStyle card_style(const Picture& shown) {
    constexpr Color LIGHTER = {1.2f, 1.2f, 1.2f};
    ButtonStyle style = picture_looks(shown);
    style.hover.box.tint = LIGHTER;
    return style;
}
const char* const FACE_DOWN = "card_number_k";

// Its tags are for other readers.
std::string rules(const std::string& file) {
    std::string text = TestiGioco::file_testo(file);
    // Comes before the tags are removed, or the line breaks would go with them.
    boost::replace_all(text, "[ENTER]", "\n");
    // Carriage returns between the line breaks would hide the runs of three that are shortened
    // below.
    std::erase(text, '\r');
    // Goes on from the same place, as the rest has moved up: "a[B]c" becomes "ac" and the search
    // resumes at the c.
    for (size_t tag = text.find('['); tag != text.npos; tag = text.find('[', tag)) {
        const size_t end = text.find(']', tag);
        // A bracket that never closes stays in the text, and so does what follows it.
        if (end == text.npos) break;
        text.erase(tag, end + 1 - tag);
    }
    boost::replace_all(text, "\n\n\n", "\n\n");
    return text;
}

std::unique_ptr<Control> page_of_text(const std::string& file) {
    return panel{.share = 1, .style = theme.field.normal}(
        scroll{}(label{.text = rules(file), .font_size = 13, .upright = Upright::top, .wrap = true})
    );
}

}  // namespace

// The game board closes through leave_game, the other two through close. Only the rules are
// visible among the boards at first.
MiniGameUI::MiniGameUI() : DraggableWindow({.name = "MiniGameUI", .pointer = Pointer::ignore, .visible = false}) {
    add(rules_page());
    add(bet_page());
    add(game_page());
    set_score(0);
}

// ---- Its pages ----

std::unique_ptr<Control> MiniGameUI::rules_page() {
    return _rules =
               board{
                   .place = centred,
                   .min_size = {WINDOW_WIDTH, WINDOW_HEIGHT},
                   .title = interfaccia("MINI_GAME_CATCHKING_TITLE"),
                   .close = {this, &MiniGameUI::close},
               }(column{.gap = 8}(
                   page_of_text("catchking_event_desc"),
                   button{
                       .place = centred,
                       .min_size = {110, 0},
                       .text = "Start",
                       .pressed = {this, &MiniGameUI::show_bet}}
               ));
}

std::unique_ptr<Control> MiniGameUI::bet_page() {
    const auto arrow = [this](const char* text, int by) {
        return button{.place = centred, .text = text, .pressed = {this, &MiniGameUI::change_bet, by}};
    };
    auto item = item_grid{.place = centred, .pressed = {this, [this](int) { explain_bet(); }}}();
    const ItemRecord card_set = {.vnum = CARD_SET_ITEM_VNUM};
    // The slot is filled before it is moved into the board below.
    item->show(0, &card_set);
    return _bet =
               board{
                   .place = centred,
                   .min_size = {WINDOW_WIDTH, WINDOW_HEIGHT},
                   .visible = false,
                   .title = interfaccia("MINI_GAME_CATCHKING_TITLE"),
                   .close = {this, &MiniGameUI::close},
               }(column{.gap = 8}(
                   page_of_text("catchking_event_simple_desc"),
                   row{.place = centred, .gap = 8}(
                       std::move(item),
                       label{.text = "Pariu"},
                       arrow("<", -1),
                       _bet_text = label{.min_size = {24, 0}, .text = "1", .color = GOLD, .align = Align::centre},
                       arrow(">", 1)
                   ),
                   row{.place = centred, .gap = 8}(
                       button{.min_size = {110, 0}, .text = "Start", .pressed = {this, &MiniGameUI::_click_start}},
                       button{.min_size = {110, 0}, .text = "Reguli", .pressed = {this, &MiniGameUI::show_rules}}
                   )
               ));
}

std::unique_ptr<Control> MiniGameUI::game_page() {
    return _game =
               board{
                   .place = centred,
                   .min_size = {WINDOW_WIDTH, WINDOW_HEIGHT},
                   .visible = false,
                   .title = interfaccia("MINI_GAME_WINDOW_TITLE"),
                   .close = {this, &MiniGameUI::leave_game},
               }(column{.gap = 6}(
                   row{.gap = 8}(field(), beside_the_field()),
                   hand(),
                   row{.gap = 8}(
                       small_text(interfaccia("MINI_GAME_BIG_POINTS")),
                       _record = label{.share = 1, .color = GOLD},
                       _reward = button{.min_size = {110, 0}, .pressed = {this, &MiniGameUI::claim}}
                   )
               ));
}

std::unique_ptr<Control> MiniGameUI::field() {
    const auto card = [this](int cell) {
        Card& made = _cards[size_t(cell)];
        return space{.min_size = CARD}(
            made.face =
                button{
                    .style = card_style(picture(FACE_DOWN)),
                    .focusable = false,
                    .pressed = {this, &MiniGameUI::click_card, cell},
                },
            made.cover = picture_box{.visible = false, .picture = picture("card_cover_bingo")}
        );
    };
    // Cells count from 0 along the rows, which cover_lines relies on to find a cell's row and
    // column.
    return space{}(
        picture_box{.picture = picture("bg")},
        grid{.place = centred, .columns = SIDE, .gap = 4}(each(FIELD, card))
    );
}

std::unique_ptr<Control> MiniGameUI::beside_the_field() {
    // The frame is there from the start; the card in it stays hidden until there is one to show.
    const auto framed = [](Ref<PictureBox>& card) {
        return space{.place = centred}(
            picture_box{.picture = picture("card_bg_gold")},
            card = picture_box{.place = centred, .min_size = CARD, .visible = false}
        );
    };
    const auto caption = [](const char* key) {
        return label{.text = interfaccia(key), .font_size = FONT_SIZE, .align = Align::centre, .wrap = true};
    };
    return column{.share = 1, .gap = 6}(
        caption("MINI_GAME_MY_CARD"),
        framed(_my_card),
        caption("MINI_GAME_MY_CARDS"),
        framed(_revealed_card),
        space{.share = 1},
        button{
            .text = interfaccia("MINI_GAME_POINTS"),
            .ellipsis = true,
            .style = theme.flat_button,
            .pressed = {this, &MiniGameUI::explain_points},
        },
        _score = label{.font_size = 22, .bold = true, .align = Align::centre}
    );
}

std::unique_ptr<Control> MiniGameUI::hand() {
    // Kinds count from 0 but cards from 1, so kind 0 has face 1. set_hand_card and
    // use_up_hand_card convert in the same way.
    const auto kind = [this](int number) {
        Kind& made = _hand[size_t(number)];
        return column{.gap = 0}(
            made.arrow = label{.min_size = {0, 14}, .font_size = 13, .color = GOLD, .align = Align::centre},
            space{}(
                picture_box{.picture = picture("card_bg_silver")},
                made.card =
                    button{
                        .place = centred,
                        .min_size = CARD,
                        .style = card_style(face(number + 1)),
                        .focusable = false,
                        .pressed = {this, &MiniGameUI::click_hand_card, number},
                    },
                made.count =
                    label{
                        .place = pinned({1, 1}, {-9, -7}),
                        .font_size = 13,
                        .bold = true,
                        .outline = 3,
                    }
            )
        );
    };
    return row{.place = centred, .gap = 1}(each(KINDS, kind));
}

void MiniGameUI::show_page(Control* page) {
    for (Control* one : {&*_rules, &*_bet, &*_game}) one->visible = one == page;
    DraggableWindow::show_window();
}

void MiniGameUI::open() {
    // Does nothing if the game is already on view. A game that was left comes back as it was,
    // since is_playing outlasts the closing.
    if (!is_shown(_game)) show_page(is_playing ? _game : _rules);
}

void MiniGameUI::leave_game() {
    // Unlocks the cards but leaves is_playing on, so that open returns to this game.
    is_locked = false;
    close();
}

// ---- The bet ----

void MiniGameUI::change_bet(int by) {
    // Stays between 1 and the maximum, so an arrow at either end changes nothing.
    bet_number = std::clamp(bet_number + by, 1, CARD_SET_BET_MAX_NUM);
    _bet_text->text = std::to_string(bet_number);
}

void MiniGameUI::explain_bet() {
    tell(
        *this,
        formatta("MINI_GAME_CATCHKING_CHALLENGE_TOOLTIP1", item_name(CARD_SET_ITEM_VNUM)) + "\n" +
            formatta("MINI_GAME_CATCHKING_CHALLENGE_TOOLTIP2", CARD_SET_BET_MAX_NUM)
    );
}

void MiniGameUI::_click_start() {
    const std::string name = item_name(CARD_SET_ITEM_VNUM);
    // Names the whole price: a bet of 3 costs three times PRICE. The message to the server carries
    // only the bet.
    const auto cost = formatta("MINI_GAME_CATCHKING_START_QUESTION_01", PRICE * bet_number, name, bet_number);
    ask(*this, cost + "\n" + testo("MINI_GAME_CATCHKING_START_QUESTION_02"), [this] {
        catchking_invia.emit(START, bet_number);
    });
}

// ---- The game ----

void MiniGameUI::game_start(u32 record) {
    // Puts back all that an earlier game left: open cards, covers, counts, score, hand and the
    // claimed reward. The page is shown last, when everything is in place.
    for (Card& card : _cards) turn_down(card);
    for (size_t i = 0; i < _hand.size(); ++i) {
        set_left(_hand[i], HAND[i]);
        // Only the first kind gets the arrow, as the hand is played in order of number.
        _hand[i].arrow->text = i == 0 ? "v" : "";
    }
    set_score(0);
    hand_card_number = 0;
    _my_card->visible = _revealed_card->visible = false;
    _claimed = false;
    _reward->text = interfaccia("MINI_GAME_CATCHKING_REWARD");
    _record->text = std::to_string(record);
    is_playing = true;
    show_page(_game);
}

void MiniGameUI::set_left(Kind& kind, int left) {
    kind.left = left;
    // A kind that is used up loses both its card and its count, so "X0" is never seen.
    kind.card->visible = kind.count->visible = left > 0;
    kind.count->text = fill_text("X%d", left);
}

void MiniGameUI::set_score(u32 punti) {
    constexpr Color YELLOW = {1, 0.85f, 0.2f};
    _score->text = std::to_string(punti);
    // The limits belong to the higher step: exactly MID_SCORE is already yellow, exactly
    // HIGH_SCORE red.
    _score->color = punti < MID_SCORE ? GREY : punti < HIGH_SCORE ? YELLOW : RED;
}

// Which card comes, the server decides.
void MiniGameUI::click_hand_card(int) {
    // Draws only into an empty hand; the -1 stands where a play would give its cell.
    if (hand_card_number == 0 && !is_locked) catchking_invia.emit(DRAW, -1);
}

void MiniGameUI::set_hand_card(int numero) {
    // The number picks an entry of _hand, so anything outside 1 to KINDS must stop here.
    if (numero < 1 || numero > KINDS) return;
    Kind& kind = _hand[size_t(numero - 1)];
    kind.arrow->text = "";
    // The drawn card leaves the pile: X3 becomes X2, and the last one hides its kind.
    set_left(kind, kind.left - 1);
    hand_card_number = numero;
    _my_card->picture = face(numero);
    _my_card->visible = true;
}

void MiniGameUI::click_card(int cell) {
    // Needs a card in hand. Nothing turns here yet; the cell opens when result_field brings the
    // answer.
    if (hand_card_number > 0 && !is_locked) catchking_invia.emit(PLAY, cell);
}

// Shows the outcome of a play in steps: the card opens, the lines are covered, and after a pause
// the card turns back unless it stays. The lock spans both pauses, 0.8 seconds or 1.5 with the
// notice of a five.
Task MiniGameUI::result_field(Result result) {
    // Leaves before the lock is set, as nothing further down would run to lift it.
    if (result.pos < 0 || result.pos >= FIELD) co_return;
    Card& card = _cards[size_t(result.pos)];
    is_locked = true;
    set_score(result.punti);
    card.face->style = card_style(face(result.valore));
    _revealed_card->picture = face(result.valore);
    _revealed_card->visible = true;
    if (result.cinque) {
        chat_info.emit(testo("MINI_GAME_CATCHKING_SEARCH_NUMBER5"));
        co_await seconds(DURATA_CINQUE);
    }
    // Whatever the king is played on stays open.
    const bool stays = result.tieni || hand_card_number == KING;
    // Replaces the plain face set above, so it has to come after it. It also needs the hand's
    // number, which use_up_hand_card clears.
    if (hand_card_number == KING) set_end_card(result.pos, result.valore);
    cover_lines(result.pos, result.riga);
    co_await seconds(DURATA_EFFETTO);
    if (!stays) turn_down(card);
    // May emit the next draw while the lock still holds, because it doesn't go through
    // click_hand_card.
    if (result.distruggi_mano) use_up_hand_card();
    _revealed_card->visible = false;
    is_locked = false;
}

void MiniGameUI::turn_down(Card& card) {
    card.face->style = card_style(picture(FACE_DOWN));
    card.cover->visible = false;
}

void MiniGameUI::set_end_card(int pos, int numero) {
    if (pos < 0 || pos >= FIELD || numero < 1 || numero > KINDS) return;
    _cards[size_t(pos)].face->style = card_style(picture(fill_text("end_card_number_%d", numero)));
}

void MiniGameUI::cover_lines(int cell, int lines) {
    // Any other value of lines covers nothing. Were SIDE 5, cell 7 would lie in row 1 and column
    // 2, so ROW would cover cells 5 to 9 and COLUMN 2, 7, 12 and so on.
    const bool row = lines == ROW || lines == BOTH, column = lines == COLUMN || lines == BOTH;
    for (int other = 0; other < FIELD; ++other)
        if ((row && other / SIDE == cell / SIDE) || (column && other % SIDE == cell % SIDE))
            _cards[size_t(other)].cover->visible = true;
}

// Of the same number the next one comes by itself.
void MiniGameUI::use_up_hand_card() {
    // Empties the hand but remembers the number for the comparison below.
    const int used = std::exchange(hand_card_number, 0);
    _my_card->visible = false;
    const auto next = std::ranges::find_if(_hand, [](const Kind& kind) { return kind.left > 0; });
    // With no cards left there is no arrow to move; the empty hand still lets the player claim.
    if (next == _hand.end()) return;
    // If a 1 was used and more are left, the next is drawn at once. After the last 1 the arrow
    // moves to the lowest number remaining, and the player draws by a click.
    if (next - _hand.begin() + 1 == used) catchking_invia.emit(DRAW, -1);
    else next->arrow->text = "v";
}

// ---- What it brings ----

void MiniGameUI::explain_points() {
    std::string text;
    for (const auto& [key, vnum] : {
             std::pair("MINI_GAME_CATCHKING_TOOLTIP_SCORE3", LOW_SCORE_VNUM),
             {"MINI_GAME_CATCHKING_TOOLTIP_SCORE2", MID_SCORE_VNUM},
             {"MINI_GAME_CATCHKING_TOOLTIP_SCORE1", HIGH_SCORE_VNUM},
         })
        text += formatta(key, item_name(vnum)) + "\n";
    tell(*this, text + testo("MINI_GAME_CATCHKING_TOOLTIP_SCORE4"));
}

void MiniGameUI::claim() {
    // The same button serves twice: it claims first, and after set_reward it begins anew.
    if (_claimed) return start_again();
    // Waits until the card in hand is played and its result shown.
    if (hand_card_number == 0 && !is_locked) catchking_invia.emit(CLAIM, -1);
}

void MiniGameUI::set_reward(int codice) {
    enum { GIVEN, FAILED };
    // Other codes leave the button as it is, so the player can still claim.
    if (codice != GIVEN && codice != FAILED) return;
    if (codice == FAILED) tell(*this, testo("MINI_GAME_CATCHKING_POPUP_REWARD_FAIL"));
    // A failed reward counts as claimed too: the player gets the message, and the button then
    // offers another game.
    _claimed = true;
    _reward->text = interfaccia("MINI_GAME_CATCHKING_RETRY");
}

void MiniGameUI::start_again() {
    // Without this, open would return to the finished game instead of the rules.
    is_playing = false;
    show_bet();
}
