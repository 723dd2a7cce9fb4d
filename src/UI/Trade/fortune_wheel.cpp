/*
 * Turns presses into text commands for the server and the server's answers into what the wheel
 * shows. A spin begins in gira, which only asks; vince then sets the needle going, update moves it
 * on, and arrived reports its end with "done". Whatever cuts a spin short goes through end_spin,
 * so that the report is still sent. The chosen tier, the way of paying and the state of the tiers
 * are shared by nearly all methods, and the show_ methods write them to the labels again after a
 * change.
 */
#include "src/UI/Trade/fortune_wheel.h"

#include <algorithm>
#include <cmath>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/platform/chance.h"
#include "engine/text/trim.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Trade/item_shop_texts.h"

using namespace Kalvo2Ui;

namespace {

// Prices in tickets, by tier from 0. They are fixed here, while the prices in coins come through
// imposta_costi.
constexpr int COSTI_GETTONI[] = {1, 2, 6};

template <class... Values> std::string filled(std::string_view key, const Values&... values) {
    return fill_text(semplice(key), values...);
}

Color darker(Color color, float part) { return color * Color(part, part, part); }

// The radius of 42 is half the hub's size of 84, which makes the box a circle. A brightness above
// 1 lightens the colours, so the same function serves for hovering.
ButtonStyle round_button() {
    const auto look = [](float brightness) {
        const Color above = darker({0.62f, 0.45f, 0.2f}, brightness), below = darker({0.34f, 0.23f, 0.1f}, brightness);
        const BoxStyle box = {.fill = above, .fill_below = below, .border = GOLD, .border_width = 1.5f, .radius = 42};
        return ButtonStyle::Look{box, GOLD};
    };
    return {.normal = look(1), .hover = look(1.25f), .pressed = look(0.75f), .disabled = look(0.5f)};
}

label line() { return {.font_size = FONT_SIZE, .align = Align::centre, .wrap = true}; }

}  // namespace

// ---- What it is made of ----

FortuneWheel::FortuneWheel() : Control(control{.name = "Ruota", .visible = false}) {
    const auto skip = [this](bool down) { salta_animazione = down; };
    const auto leave = [this] { chiudi_ruota.emit(); };
    add(column{.gap = 8}(
        row{.share = 1, .gap = 12}(_prizes = std::make_unique<WheelPrizes>(), disc_and_hub(), payment()),
        row{.gap = 12}(
            button{
                .min_size = {170, 30},
                .text = semplice("ITEMSHOP_WHEEL_BACK_ISHOP"),
                .pressed = {this, leave},
            },
            button{
                .share = 1,
                .text = semplice("ITEMSHOP_WHEEL_SKIP_ANIMATION"),
                .align = Align::left,
                .style = theme.check_box,
                .toggled = {this, skip},
            },
            button{
                .min_size = {170, 30},
                .text = semplice("WHEEL_RESPONSIBLE"),
                .pressed = {this, &FortuneWheel::apri_limiti},
            }
        )
    ));
    add(_limits_board = std::make_unique<WheelLimits>());
    // It ignores the pointer, so the prize can be clicked away while the flash still shows.
    add(_flash = panel{.pointer = Pointer::ignore, .visible = false, .style = {}});
    _tiers[0]->down = true;
    // These write to controls which the tree above has just filled in, so they have to come after
    // it. The ticket count is still 0 here unless conta_in_inventario has been set, and apri
    // counts again.
    show_payment();
    _prizes->show_odds(livello);
    show_tier_state();
}

std::unique_ptr<Control> FortuneWheel::disc_and_hub() {
    return space{.share = 1}(
        _disc = std::make_unique<Disco>(),
        button{
            .name = "Gira",
            .place = centred,
            .min_size = {84, 84},
            .text = semplice("ITEMSHOP_WHEEL"),
            .font_size = 13,
            .bold = true,
            .style = round_button(),
            .focusable = false,
            .pressed = {this, &FortuneWheel::gira},
        }
    );
}

std::unique_ptr<Control> FortuneWheel::payment() {
    const auto tiers = std::make_shared<ButtonGroup>();
    // The index runs from 0, but scegli_livello takes tiers from 1. The buttons get no text here,
    // since it depends on the way of paying and show_payment writes it.
    const auto tier = [&](int number) {
        return _tiers[size_t(number)] = button{
                   .min_size = {0, 36},
                   .icon_size = {26, 26},
                   .style = theme.tab,
                   .group = tiers,
                   .pressed = {this, &FortuneWheel::scegli_livello, number + 1},
               };
    };
    return column{.min_size = {250, 0}, .gap = 8}(
        label{.text = semplice("WHEEL_JACKPOT"), .color = GOLD, .align = Align::centre, .ellipsis = true},
        _jackpot_line =
            label{
                .text = semplice("WHEEL_COINS_ZERO"),
                .font_size = 20,
                .bold = true,
                .color = GOLD,
                .align = Align::centre},
        separator{},
        column{.gap = 6}(each(TIERS, tier)),
        _pay = button{.min_size = {0, 30}, .ellipsis = true, .pressed = {this, &FortuneWheel::cambia_pagamento}},
        separator{},
        _tickets = line(),
        _spins = line(),
        _state_line = line()
    );
}

// ---- Opening and closing ----

void FortuneWheel::apri() {
    visible = true;
    // The bag may have changed while the wheel was hidden, so the tickets are counted anew.
    show_payment();
    ask("getcosts");
    ask(fill_text("preview %d", livello));
    ask("history");
    ask("jackpot");
    ask("getlimits");
    _tiers[size_t(livello - 1)]->down = true;
    // Until a new preview arrives the disc is filled from the last one known for this tier.
    show_any_prizes();
    _prizes->show_odds(livello);
}

void FortuneWheel::chiudi() {
    // Leaves visibility to the caller. A needle still turning is brought to its end first, and the
    // server is told.
    end_spin();
    if (_prize) _prize->free();
}

void FortuneWheel::end_spin() {
    // Without a turning needle there is nothing to report, so a second call sends no second
    // "done".
    if (!_needle.turns()) return;
    _needle.finish();
    arrived();
}

// ---- Spinning ----

// One press is one spin: the next has to wait for the server's answer, for some seconds at least.
void FortuneWheel::gira() {
    constexpr double PATIENCE = 5;
    // The needle has to be asked too, because vince clears the wait at the moment the needle
    // starts. Pressed at second 100, the hub takes no other press before 105, unless vince or
    // rifiuta clears the wait earlier.
    if (_needle.turns() || now() < _asked_until) return;
    _asked_until = now() + PATIENCE;
    ask(fill_text(_with_tickets ? "start %d ticket" : "start %d", livello));
}

// Whoever has left the wheel meanwhile sees no needle turn, and the server would wait for its end.
void FortuneWheel::vince(int sector) {
    _asked_until = 0;
    const int target = WheelNeedle::angle_in(sector);
    // From here update carries the needle on and calls arrived at the end. The other way jumps
    // there and reports at once, so either way the server hears one "done".
    if (!salta_animazione && visible_in_tree()) return _needle.start(target);
    _needle.jump_to(target);
    arrived();
}

void FortuneWheel::rifiuta() {
    // The hub can be pressed again at once. No "done" is sent, since no spin took place.
    _asked_until = 0;
    _needle.stop();
}

void FortuneWheel::arrived() {
    // The common end of a spin, whether the needle ran out, was hurried or jumped. The disc has to
    // be given the last angle here, as update skips it in the frame of arrival.
    _disc->point_at(_needle.angle());
    ask("done");
}

void FortuneWheel::update(double delta) {
    // Nothing is lost while hidden: the countdown is measured against the clock, and is caught up
    // with in the first frame after showing.
    if (!visible_in_tree()) return;
    if (_needle.turns()) {
        if (_needle.advance(delta)) arrived();
        else _disc->point_at(_needle.angle());
    }
    if (_tier_state == READY) return;
    if (seconds_left() > 0) {
        // Called every frame, but the text is rewritten only when the whole second has changed.
        if (seconds_left() != _shown_seconds) show_tier_state();
        return;
    }
    // The time in which the higher tiers were open has run out, so a player on tier 2 or 3 is put
    // back to 1 and told why.
    if (_tier_state == OPEN && livello > 1) {
        scegli_livello(1);
        messaggio.emit(semplice("WHEEL_TIER_WINDOW_OVER"));
    }
    // READY ends the countdown, so this part runs once for each state the server sends.
    _tier_state = READY;
    show_tier_state();
    ask("getcosts");
}

// Until the next spin it shows what could be drawn.
void FortuneWheel::show_any_prizes() {
    // This would throw away a running spin without a "done". Therefore scegli_livello ends the
    // spin first, and imposta_anteprima leaves a turning needle alone.
    _needle.jump_to(0);
    _disc->point_at(0);
    const std::vector<WheelPrize> possible = value_in(anteprime, livello);
    std::vector<WheelPrize> some;
    // Each sector is drawn on its own, so a prize may appear several times. With no preview known
    // the disc gets an empty list.
    for (int sector = 0; sector < WheelNeedle::SECTORS && !possible.empty(); ++sector) some.push_back(one_of(possible));
    _disc->show(some);
}

// ---- Tiers and payment ----

void FortuneWheel::scegli_livello(int tier) {
    // The clock is asked as well as the state, because update doesn't move the state on while the
    // wheel is hidden. With 125 seconds left the message gets 2 and 5.
    if (tier > 1 && _tier_state == CLOSED && now() < _tier_state_ends) {
        messaggio.emit(filled("WHEEL_TIER_LOCKED", seconds_left() / 60, seconds_left() % 60));
        // Goes on as a choice of tier 1, so that button, preview and odds all return to it.
        tier = 1;
    }
    end_spin();  // it is paid for, and the server waits for its end
    livello = std::clamp(tier, 1, TIERS);
    // Set here too, since update and imposta_stato_livelli change the tier without a press.
    _tiers[size_t(livello - 1)]->down = true;
    ask(fill_text("preview %d", livello));
    show_any_prizes();
    _prizes->show_odds(livello);
}

void FortuneWheel::cambia_pagamento() {
    _with_tickets = !_with_tickets;
    show_payment();
}

void FortuneWheel::show_payment() {
    _tickets->text = filled("WHEEL_TICKET_BALANCE", conta_in_inventario(GETTONE));
    _pay->text = semplice(_with_tickets ? "WHEEL_PAY_TICKET" : "WHEEL_PAY_COIN");
    for (int tier = 0; tier < TIERS; ++tier) {
        // Until the server has told its prices, the coins shown are the defaults from the header.
        const i64 cost = _with_tickets ? COSTI_GETTONI[tier] : _costs[size_t(tier)];
        _tiers[size_t(tier)]->text = fill_text("%d  %s", cost, semplice(fill_text("WHEEL_TIER_%d", tier + 1)));
        // An empty picture takes the ticket away again when paying with coins.
        _tiers[size_t(tier)]->icon = _with_tickets ? item_icon(GETTONE) : Picture();
    }
}

void FortuneWheel::imposta_costi(const std::array<i64, TIERS>& costs) {
    _costs = costs;
    show_payment();
}

void FortuneWheel::imposta_stato_livelli(int state, int seconds) {
    // The state later picks a text from a table, so it has to stay in range: 7 becomes READY, -1
    // becomes CLOSED.
    _tier_state = std::clamp<int>(state, CLOSED, READY);
    // Kept as a moment rather than a number to count down, so skipped frames don't matter.
    _tier_state_ends = now() + seconds;
    if (_tier_state == CLOSED && livello > 1) scegli_livello(1);
    show_tier_state();
}

// Rounded down and not below 0: 61.9 gives 61, and the last part of a second already counts as
// over.
int FortuneWheel::seconds_left() const { return std::max(0, int(std::floor(_tier_state_ends - now()))); }

void FortuneWheel::show_tier_state() {
    constexpr const char* KEYS[] = {"WHEEL_TIER_COOLDOWN", "WHEEL_TIER_OPEN"};
    _shown_seconds = seconds_left();
    const int minutes = _shown_seconds / 60, seconds = _shown_seconds % 60;
    // The table has no entry for READY, which must be sorted out before the look-up.
    _state_line->text = _tier_state == READY ? semplice("WHEEL_TIER_READY")
                                             : filled(KEYS[_tier_state], minutes, seconds);
}

void FortuneWheel::imposta_giri(int with_tickets, int with_coins, int most) {
    _ticket_spins = with_tickets, _coin_spins = with_coins, _most_spins = most;
    // Both ways of paying are shown against the same limit. A limit of 0 leaves the line empty.
    _spins->text = most > 0 ? filled("WHEEL_SPINS_TODAY2", with_tickets, most, with_coins, most) : "";
}

// ---- Prizes ----

void FortuneWheel::imposta_anteprima(int tier, const std::vector<WheelPrize>& prizes) {
    anteprime[tier] = prizes;
    _prizes->show_prizes(prizes);
    // Other tiers are only stored. Under a turning needle the prizes must stay, or it would stop
    // at something else than was drawn.
    if (tier == livello && !_needle.turns()) show_any_prizes();
}

void FortuneWheel::mostra_premio(const WheelPrize& prize) {
    // Picked by the value of the rarity, so the order here has to follow that enum.
    constexpr const char* TITLES[] = {"WHEEL_REWARD_TITLE", "WHEEL_RARE_PRIZE", "WHEEL_SUPER_PRIZE"};
    constexpr Color SILVER = {0.75f, 0.75f, 0.75f, 0.2f}, GOLDEN = {1, 0.84f, 0, 0.27f};
    const WheelPrize::Rarity rarity = prize.rarity();
    const std::string count = prize.count > 1 ? fill_text(" x%d", prize.count) : "";
    BoxStyle frame = theme.panel;
    frame.border = color_of(rarity);
    frame.border_width = 2;
    frame.padding = {24, 16};
    // Only one prize is shown at a time: the new one replaces the one not yet clicked away.
    if (_prize) _prize->free();
    const auto read = [this] { _prize->free(); };
    add(_prize = panel{.name = "Premio", .place = centred, .style = frame}(column{.min_size = {260, 0}, .gap = 8}(
            label{
                .text = semplice(TITLES[rarity]),
                .font_size = 18,
                .bold = true,
                .color = color_of(rarity),
                .align = Align::centre,
            },
            picture_box{.place = centred, .min_size = {56, 56}, .picture = item_icon(prize.vnum), .fit = Fit::keep},
            label{.text = semplice("WHEEL_REWARD_TEXT"), .align = Align::centre},
            label{.text = item_name(prize.vnum) + count, .color = color_of(rarity), .align = Align::centre},
            label{.text = semplice("WHEEL_REWARD_TEXT_1"), .align = Align::centre},
            button{.place = centred, .min_size = {110, 30}, .text = semplice("UI_OK"), .pressed = {this, read}}
        )));

    if (rarity == WheelPrize::COMMON) {
        if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/click.wav", "ruota_premio");
    } else {
        flash(rarity == WheelPrize::RARE ? SILVER : GOLDEN);
    }
    // Paying or winning may have changed the number of tickets in the bag.
    show_payment();
    ask("jackpot");
    ask("history");
    ask("getlimits");
    // When the new preview arrives, imposta_anteprima replaces the prizes of this spin with
    // possible ones.
    ask(fill_text("preview %d", livello));
}

void FortuneWheel::flash(Color color) {
    constexpr double SECONDS = 0.5;
    _flash->style = BoxStyle{.fill = color};
    _flash->visible = true;
    after(SECONDS, [this] { _flash->visible = false; });
}

// ---- The jackpot ----

void FortuneWheel::imposta_jackpot(i64 amount) {
    constexpr Color YELLOW = {1, 0.9f, 0.3f}, ORANGE = {1, 0.62f, 0.2f};
    _jackpot = amount;
    _jackpot_line->text = cifra(amount) + " " + trimmed(semplice("WHEEL_COINS"));
    // The highest limit is tested first: 50000 is red, 20000 orange, 19999 yellow.
    _jackpot_line->color = amount >= 50000 ? RED : amount >= 20000 ? ORANGE : YELLOW;
}

void FortuneWheel::jackpot_vinto(i64 amount) {
    // Announces the win only. The new amount has to come through imposta_jackpot.
    messaggio.emit(filled("WHEEL_JACKPOT_WIN", amount));
    ask("jackpot");
}

// ---- What the player has spent ----

void FortuneWheel::apri_limiti() {
    _limits_board->visible = !_limits_board->visible;
    // The last known figures are handed over on each press, also when the press closes the board.
    _limits_board->show(_limits);
}

void FortuneWheel::imposta_limiti(const WheelSpendings& limits) {
    _limits = limits;
    _limits_board->show(limits);
}

// ---- For whoever looks for a fault ----

std::string FortuneWheel::descrizione() const {
    // The values must stand in the order of the pattern. The limit of spins comes twice, once for
    // each way of paying.
    return fill_text(
        "costi %d/%d/%d, livello %d, stato livelli %d, giri gettoni %d/%d monete %d/%d, jackpot %d, "
        "anteprima livello %d: %d premi, storico '%s', limiti giorno %d/%d, gettoni in inventario %d",
        _costs[0],
        _costs[1],
        _costs[2],
        livello,
        _tier_state,
        _ticket_spins,
        _most_spins,
        _coin_spins,
        _most_spins,
        _jackpot,
        livello,
        value_in(anteprime, livello).size(),
        _prizes->first_win(),
        _limits[0].spent,
        _limits[0].limit,
        conta_in_inventario(GETTONE)
    );
}
