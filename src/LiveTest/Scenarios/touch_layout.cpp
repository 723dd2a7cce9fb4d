// Looks whether the touch controls have room on this screen, unfolds what works on the character, and has the player's
// layout edited as he would do it: by way of the settings, finger by finger, and back to the usual one. It tells and
// photographs what it sees; nothing passes or fails.
//
//     --live-test-interfaccia=14       from second 14 on
//     --live-test-usa-vnum=401,402     uses these first, one of each; one with a time, "401:8", is none of its business
#include <algorithm>
#include <boost/algorithm/string/join.hpp>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <span>

#include "engine/files/user_data.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/UI/Touch/mobile_layout.h"

namespace {

// Buttons and the stick are round, but zones are rectangles, so the box around the circle stands
// in for it: middle (100, 100) with radius 30 gives corner (70, 70) and size 60 x 60. The corners
// of the box reach beyond the circle.
Rect square(Vec2 middle, float radius) { return {middle - radius, Vec2(2 * radius)}; }
// The smallest rectangle that holds both. If b lies wholly within a, the result equals a;
// tell_overlaps() builds its test for the screen's edge on that.
Rect around(const Rect& a, const Rect& b) {
    const Vec2 corner = glm::min(a.position, b.position);
    return {corner, glm::max(a.end(), b.end()) - corner};
}

}  // namespace

// entered() starts up to two tasks that run side by side on the scenario's clock: use_items() and
// play(). The helpers further down are called from play() alone or from one another, and rely on
// its check that the touch controls and the touch HUD exist.
class LiveTestInterfaccia : public Scenario {
public:
    explicit LiveTestInterfaccia(GameClient& game_client) : Scenario(game_client, "UI") {}

private:
    void entered() override {
        constexpr double USUAL_START = 14, BEFORE = 8, LEAST = 3;
        const auto wanted = live_test_option("--live-test-interfaccia");
        const double start = Json(wanted.value_or("")).as(USUAL_START);
        const std::string items = live_test_option("--live-test-usa-vnum=").value_or("");
        // The items come 8 seconds ahead of the layout part, but not before second 3: a start of
        // 14 gives 6, a start of 9 gives 3 instead of 1. They are used even if the layout part was
        // not asked for.
        if (!items.empty() && items.find(':') == items.npos) use_items(std::max(start - BEFORE, LEAST), items);
        if (wanted) play(start);
    }

    void photograph(const std::string& what) {
        const auto file = "autoshot_interfaccia/%dx%d_%s.png";
        log("foto %s", take_picture(fill_text(file, int(screen.size.x), int(screen.size.y), what)));
    }

    // The list is taken by value because the task outlives entered(), whose own string is gone by
    // the time the wait ends.
    Task use_items(double time, std::string vnums) {
        co_await at(time);
        std::vector<std::string> wanted = pieces(vnums, ',');
        int used = 0;
        for (const ItemCell cell : gc.items.filled(ItemPlace::bag)) {
            const auto found = std::ranges::find(wanted, std::to_string(gc.items.vnum_at(cell)));
            if (found == wanted.end()) continue;
            // A number is struck off once used, so a second stack of the same item is left alone;
            // "401,401" would use two. What remains in the list at the end was not found in the
            // bag.
            wanted.erase(found);
            gc.items.use_wanted.emit(cell);
            ++used;
        }
        log("usati %d oggetti per gli affect (mancanti: [%s])", used, boost::join(wanted, ", "));
    }

    // All times count from start, so a step does not shift when an earlier one takes longer. With
    // the usual 14, editing is asked for at 21.5, the first Done is pressed at 26.5 and the last
    // line comes at 31.5. The second between most steps gives the interface time to react.
    Task play(double start) {
        co_await at(start);
        // This must stay ahead of everything else: controls() and arrow() use these pointers
        // without asking again.
        if (!gc.mobile_controls || !gc.mobile_hud) co_return;
        tell_overlaps("automatico");
        photograph("ui_base");
        // Told three times, here, after the first press of the arrow and after the second, so that
        // the counts can be compared.
        tell_affects();
        photograph("affect_chiusi");
        co_await at(start + 1);
        log("freccia affect: visibile=%s a %s", is_shown(arrow()), text_of(area_on_screen(*arrow())));
        co_await press_arrow();
        co_await at(start + 2);
        tell_affects();
        photograph("affect_aperti");
        co_await at(start + 3);
        co_await press_arrow();
        co_await at(start + 4);
        tell_affects();
        log("cfg [affect] aperto = %s", MobileLayout::valore("affect", "aperto", false));

        co_await at(start + 5);
        tap(touch_button("settings"));
        co_await at(start + 6);
        constexpr int GAME_TAB = 2;
        if (is_shown(gc.settings_ui)) tap(gc.settings_ui->descendant<Tabs>()->title(GAME_TAB));
        co_await at(start + 7.5);
        // Null if the settings or the button are missing. is_shown() is asked before each use, so
        // the log then says NON VISIBILE and nothing is tapped.
        const auto* edit = gc.settings_ui ? gc.settings_ui->descendant<Button>("ModificaInterfaccia") : nullptr;
        log("pulsante Modifica interfaccia: %s", is_shown(edit) ? text_of(area_on_screen(*edit)) : "NON VISIBILE");
        photograph("opzioni_gioco");
        if (is_shown(edit)) tap(*edit);

        co_await at(start + 8.5);
        log("modifica attiva: %s", controls().modifica_interfaccia_attiva());
        photograph("modifica");
        co_await at(start + 9);
        // Negative y is up. The drags are not awaited; each is given 0.7 seconds and the next
        // begins a full second later, so that two do not overlap.
        move("joy", controls()._joy_rest, {0, -230});
        co_await at(start + 10);
        move("chat", middle_of(gc.mobile_hud->pannello_chat()), {150, -150});
        co_await at(start + 11);
        // The group is taken hold of by one of its buttons, the inventory's; kept_layout() then
        // reads the offset of the whole group "menu".
        move("menu", touch_button("inventory"), {-300, 0});
        co_await at(start + 12);
        photograph("modifica_spostati");
        tell_overlaps("spostati");
        co_await at(start + 12.5);
        press_edit_button(DONE);

        co_await at(start + 13.5);
        // No drag was aimed at "azioni", so its offset serves as a comparison for the three groups
        // that were moved.
        log("modifica attiva: %s; cfg layout: %s azioni %s",
            controls().modifica_interfaccia_attiva(),
            kept_layout(),
            text_of(MobileLayout::scostamento("azioni")));
        tell_file();
        photograph("spostati");
        co_await at(start + 14.5);
        // The second time editing is opened directly, without the way through the settings, which
        // has been tried above.
        controls().avvia_modifica_interfaccia();
        co_await at(start + 15.5);
        press_edit_button(RESET);
        co_await at(start + 16.2);
        photograph("modifica_ripristinata");
        co_await at(start + 16.5);
        press_edit_button(DONE);
        co_await at(start + 17.5);
        log("dopo Ripristina: %s", kept_layout());
        tell_overlaps("ripristinati");
        photograph("ripristinati");
        log("FINE prova interfaccia");
    }

    MobileControls& controls() const { return *gc.mobile_controls; }

    // ---- What works on the character ----

    Control* arrow() const { return gc.mobile_hud->_freccia_affect; }
    Task press_arrow() {
        if (is_shown(arrow())) co_await hold_finger(middle_of(*arrow()), 0.1);
    }

    void tell_affects() {
        const auto* strip = gc.game_hud->descendant<Control>("BuffContainer");
        if (!strip) return log("affect: nessun contenitore");
        const std::vector<Panel*> all = strip->children<Panel>();
        int shown = 0;
        // The first icon shown sets the area and later ones widen it. Starting around() from the
        // still empty area would draw that one's corner into the result. With no icon shown the
        // area stays empty.
        Rect area;
        for (const Panel* icon : all)
            if (is_shown(icon)) area = shown++ ? around(area, area_on_screen(*icon)) : area_on_screen(*icon);
        const auto line = "affect: %d, visibili %d, area %s, contenitore %s";
        log(line, all.size(), shown, text_of(area), strip->kind());
    }

    // ---- The layout ----

    enum { RESET, DONE };
    // RESET is 0 and DONE is 1: they are indices into the rectangles the controls return, so the
    // enum must keep their order.
    void press_edit_button(int which) {
        const Rect button = controls()._rect_pulsanti_modifica()[size_t(which)];
        tap(button.position + button.size / 2.0f);
    }

    // The name is only a label for the log and need not match a layout group: "joy" here is
    // "joystick" in kept_layout(). The line is written once the drag is over.
    Task move(std::string what, Vec2 from, Vec2 way) {
        co_await drag({.from = from, .way = way, .steps = 6, .lasts = 0.7, .first = 0.08, .between = 0.08});
        log("trascinato %s da %s di %s", what, text_of(from), text_of(way));
    }

    std::string kept_layout() const {
        const auto moved = [](const char* group) { return text_of(MobileLayout::scostamento(group)); };
        return fill_text("joystick %s chat %s menu %s", moved("joystick"), moved("chat"), moved("menu"));
    }

    void tell_file() {
        const bool there = user_data.read(MobileLayout::PERCORSO).has_value();
        // Read through a Settings object of its own instead of MobileLayout, to compare what lies
        // in the file with the offsets kept_layout() tells.
        const std::string joystick = Settings(MobileLayout::PERCORSO).value("layout", "joystick").to_text();
        const std::string file = user_data.absolute(MobileLayout::PERCORSO);
        log("%s su disco: %s", file, there ? "letto, layout/joystick=" + joystick : "ASSENTE");
    }

    // ---- Room for everything ----

    void tell_overlaps(const std::string& when) {
        struct Zone {
            std::string name;
            Rect area;
        };
        const Rect joystick = square(controls()._joy_rest, controls()._joy_radius);
        const HudChat& chat = gc.mobile_hud->pannello_chat();
        std::vector<Zone> zones = {{"minimappa", MobileHUD::rect_minimappa()}, {"joystick", joystick}};
        // A hidden chat takes no room and is left out, here as well as in the comparison with the
        // stick below.
        if (is_shown(&chat)) zones.insert(zones.begin(), {"chat", area_on_screen(chat)});

        std::vector<std::string> faults;
        const std::vector<TouchButton*>& buttons = controls()._buttons;
        // The inner loop starts behind button i, so each pair is looked at once and no button is
        // compared with itself. Two circles overlap if their centres are closer than the sum of
        // their radii: with 40 and 30, a distance of 65 is a fault, and 70, where they just touch,
        // is not.
        for (size_t i = 0; i < buttons.size(); ++i)
            for (const TouchButton* other : std::span(buttons).subspan(i + 1))
                if (glm::distance(buttons[i]->center, other->center) < buttons[i]->radius + other->radius)
                    faults.push_back(buttons[i]->name + "/" + other->name);
        // The button's box is made 2 smaller on each side, so that edges which merely touch do not
        // count: a radius of 40 gives a box of 76, not 80. Zones are compared with buttons here;
        // among themselves only chat and stick are, below.
        for (const Zone& zone : zones)
            for (const TouchButton* button : buttons)
                if (square(button->center, button->radius - 2).meets(zone.area))
                    faults.push_back(button->name + "/" + zone.name);
        if (is_shown(&chat) && area_on_screen(chat).meets(joystick)) faults.emplace_back("chat/joystick");
        // A box that lies on the screen leaves the union with the screen unchanged. A button at x
        // = 20 with radius 30 begins at -10, so the union begins there too and differs.
        for (const TouchButton* button : buttons)
            if (around(square(button->center, button->radius), {{}, screen.size}) != Rect{{}, screen.size})
                faults.push_back(button->name + "/fuori schermo");

        const int width = int(screen.size.x), height = int(screen.size.y);
        log("SOVRAPPOSIZIONI %s (%dx%d): %d %s", when, width, height, faults.size(), boost::join(faults, ", "));
    }
};

// The class is known in this source file only, so made<> has to be instantiated here for code
// elsewhere to link to it.
template MadeScenario made<LiveTestInterfaccia>(GameClient& gc);
