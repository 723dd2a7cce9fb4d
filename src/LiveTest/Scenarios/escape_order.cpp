// Opens one thing after the other and presses Escape until all are closed: in the opposite order, then the chat, and
// at last the system menu, which the next press closes.
#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "engine/core/find.h"
#include "src/Client/game_client.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/scenario.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/system_menu.h"
#include "src/UI/Kit/questions.h"

namespace {

using Names = std::vector<std::string>;

std::string listed(const Names& names) { return "[" + boost::join(names, ", ") + "]"; }

// A name that is not in the table comes back unchanged. "SettingsUI" relies on this, as
// open_shop() returns it in that very form.
std::string short_name(const std::string& window) {
    constexpr std::pair<std::string_view, std::string_view> NAMES[] = {
        {"Question", "conferma"},
        {"ItemShopUI", "itemshop"},
        {"InventoryUI", "inventario"},
        {"SystemMenu", "menu"},
    };
    const auto* known = std::ranges::find(NAMES, window, &std::pair<std::string_view, std::string_view>::first);
    return known == std::end(NAMES) ? window : std::string(known->second);
}

// What one has that the other lacks; the first of it.
std::string missing_in(const Names& names, const Names& all) {
    // The order of the arguments decides the question: with [a, b] before and [b] after,
    // missing_in(after, before) gives "a", which was closed, and missing_in(before, after) gives
    // nothing, so none was opened.
    for (const std::string& name : all)
        if (!find_in(names, name)) return name;
    return "";
}

}  // namespace

class LiveTestEsc : public Scenario {
public:
    explicit LiveTestEsc(GameClient& game_client) : Scenario(game_client, "ESC") {}

private:
    void entered() override {
        // play() comes back here at its first wait, so it clears this itself on its last line.
        fight_rests = true;
        play();
    }

    Task play() {
        co_await at(2);
        gc.mobile_toggle_window("inventory");
        const std::string second = open_shop();
        co_await pause(4);
        // Escape must close the question without agreeing to it; if Yes is ever carried out, the
        // log shows an error.
        ask(gc, "ESC prova", [this] { log("ERRORE: premuto Si"); });
        write(*gc.game_hud->chat->chat_input, "prova esc");
        co_await pause(1);
        // The expected order is taken from what is really open. That alone could hide a wrong
        // order, so the two uppermost are also checked against the order of opening: the question
        // came last, the shop before it.
        Names expected = open_things();
        const bool in_order = expected.size() > 1 && expected[0] == "conferma" && expected[1] == second;
        // Once all is closed, one press opens the menu and the next closes it, hence twice. Four
        // open things thus make six presses.
        expected.insert(expected.end(), {"menu", "menu"});
        log("aperto -> %s (atteso per ESC: %s)", listed(open_things()), listed(expected));

        Names seen;
        // One press for each expected entry, so the loop ends even if Escape does nothing.
        while (seen.size() < expected.size()) {
            co_await pause(1.5);
            const Names before = open_things();
            press_key(Key::escape);
            // Two frames pass before looking again, so that the press can take effect.
            co_await next_frame();
            co_await next_frame();
            const Names after = open_things();
            const std::string closed = missing_in(after, before), opened = missing_in(before, after);
            // If one thing closes and another opens on the same press, the closed one is noted.
            // "niente" keeps the two lists in step when nothing changed.
            seen.push_back(!closed.empty() ? closed : !opened.empty() ? opened : "niente");
            log("%d premuto -> chiuso/aperto: %s | ora aperti: %s", seen.size(), seen.back(), listed(after));
        }
        const char* verdict = in_order && seen == expected ? "PASS" : "FAIL";
        log("FINE %s visti=%s attesi=%s", verdict, listed(seen), listed(expected));
        fight_rests = false;
    }

    // Where there is no item shop, the settings take its place.
    std::string open_shop() {
        const auto& shop = window(gc, gc.system_menu).itemshop_pressed;
        if (shop.is_heard()) return shop.emit(), "itemshop";
        gc.mobile_toggle_window("settings");
        return "SettingsUI";
    }

    // The order matters, as it becomes the expected order of closing: first the windows of the
    // chain, then the target panel, and the chat last. The chat counts as open only while its
    // input has the focus.
    Names open_things() const {
        Names open;
        for (const std::string& name : gc.child<CatenaEsc>()->finestre_aperte()) open.push_back(short_name(name));
        if (!gc.game_hud) return open;
        if (is_shown(gc.game_hud->target_panel)) open.emplace_back("bersaglio");
        if (screen.focus == gc.game_hud->chat->chat_input) open.emplace_back("chat");
        return open;
    }
};

// Instantiated here, so that the class itself can stay in this file while others call made() for
// it.
template MadeScenario made<LiveTestEsc>(GameClient& gc);
