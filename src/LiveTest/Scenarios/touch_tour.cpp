// Goes through the whole touch interface once, as a thumb would: walks with the stick, strikes, opens the windows one
// after the other, drags an item, and closes what is open. A new one starts with every touch display.
//
//     --mobile-ui-tour
//
// Its lines begin with [MOBTOUR].
#include <boost/algorithm/string/join.hpp>
#include <glm/geometric.hpp>

#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"
#include "src/Services/item_room.h"
#include "src/Services/items.h"
#include "src/UI/Character/character_status_ui.h"
#include "src/UI/Character/equipment_ui.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Character/skill_tree_ui.h"
#include "src/UI/Display/system_menu.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

// One task, play(), goes through the tour by the clock and awaits the longer parts, the walk, the
// drag and the closing. The stick and the buttons use different fingers, numbers 2 and 1.
class MobileUITour : public Scenario {
public:
    using Scenario::Scenario;

private:
    void entered() override { play(); }

    template <class... Values> void tell(std::string_view pattern, const Values&... values) const {
        // The text is filled in first and then passed on as a value, so a percent sign in it is
        // not taken for a pattern again.
        log_line("[MOBTOUR] %s", fill_text(pattern, values...));
    }

    Task play() {
        // Awaited, so that the stick is released, at 14.2, before the attack button is pressed at
        // 15.
        co_await walk();
        co_await at(15);
        press("attack");
        co_await at(16.5);
        tell("dopo attacco: bersaglio=%d", gc._target_entity_id);
        co_await at(18);
        press("skill_0");

        constexpr std::pair<double, const char*> WINDOWS[] = {
            {21, "inventory"},
            {28, "equipment"},
            {32, "character"},
            {36, "skills"},
            {40, "settings"},
            {44, "menu"},
        };
        // The tour itself does not close a window before pressing the next button, so the list
        // told half a second later also shows which earlier ones are still open.
        for (const auto& [time, button] : WINDOWS) {
            co_await at(time);
            press(button);
            co_await at(time + 0.5);
            tell_windows();
            // The button is a plain char pointer; without the string_view, == would compare
            // addresses and not the text.
            if (button != std::string_view("inventory")) continue;
            // The drag lasts 0.5 seconds and the pauses in drag_item() add 0.5, 0.8 and 1.2, about
            // 3 in all. It thus ends close to 28, when the next button is due; a longer one would
            // delay the equipment window.
            co_await at(25);
            co_await drag_item();  // an open menu would take the next tap
        }
        co_await at(48);
        co_await close_window();
        co_await at(51);
        tell("FINE tour");
    }

    // The second finger, which is never a mouse.
    void press(const std::string& id) {
        constexpr int FINGER = 1;
        const Vec2 point = touch_button(id);
        tell("tap %s a %s", id, text_of(point));
        // Not awaited: press() returns at once and the finger is lifted 0.08 seconds later by
        // itself.
        hold_finger(point, 0.08, FINGER);
    }

    // ---- The stick ----

    Task walk() {
        constexpr int FINGER = 2;
        constexpr Vec2 UPWARDS = {0, -80};
        co_await at(12);
        if (!gc.mobile_controls) co_return;
        const Vec2 stick = gc.mobile_controls->_joy_center;
        // Kept as a copy, since the distance told at the end is the straight line from here to
        // where he stands on release, after some two seconds of pushing. Detours are not counted,
        // and a character who is held up shows close to 0.
        const Vec3 start = gc.player()->position;
        put_finger(stick, FINGER);
        tell("joystick premuto a %s", text_of(stick));
        co_await at(12.2);
        drag_finger(stick + UPWARDS, FINGER);
        tell("joystick verso l'alto, analog=%s", text_of(gc.world_manager->analog_move));
        co_await at(14.2);
        lift_finger(stick, FINGER);
        const float way = glm::distance(gc.player()->position, start);
        tell("joystick rilasciato: PG spostato di %.2f m (analog=%s)", way, text_of(gc.world_manager->analog_move));
    }

    // ---- Windows ----

    void tell_windows() const {
        const std::pair<const char*, DraggableWindow*> windows[] = {
            {"inventory_ui", gc.inventory_ui},
            {"equipment_ui", gc.equipment_ui},
            {"character_status_ui", gc.character_status_ui},
            {"skill_tree_ui", gc.skill_tree_ui},
            {"settings_ui", gc.settings_ui},
            {"system_menu", gc.system_menu},
        };
        std::vector<std::string> open;
        for (const auto& [name, window] : windows) {
            // Windows that do not exist or are hidden are passed over, so the pointer may be used
            // from here on.
            if (!is_shown(window)) continue;
            const Control& board = window->shown_board();
            // One unit of the board's own width, measured on the screen. The board's position
            // cancels out in the difference, so a board drawn at one and a half times its size
            // gives 1.50.
            const float scale = glm::distance(board.on_screen({1, 0}), board.on_screen());
            open.push_back(fill_text("%s scala=%.2f rect=%s", name, scale, text_of(area_on_screen(board))));
        }
        tell("finestre aperte: %s", open.empty() ? "nessuna" : boost::join(open, ", "));
    }
    Task close_window() {
        const Control* window = gc.mobile_hud ? gc.mobile_hud->_finestra_attiva : nullptr;
        if (!window) co_return tell("close: nessuna finestra attiva");
        const auto* cross = window->descendant<Button>("MobileClose");
        if (!cross) co_return tell("close: pulsante chiudi mancante su %s", window->name);
        const Vec2 point = middle_of(*cross);
        const float side = area_on_screen(*cross).size.x;
        tell("tap chiudi di %s a %s (lato a schermo %.0f px)", window->name, text_of(point), side);
        co_await hold_finger(point, 0.08);
        // Gives the window time to go before the list is told again; a window still in it did not
        // close.
        co_await pause(0.3);
        tell_windows();
    }

    // ---- An item ----

    static Rect cell_on_screen(const ItemGrid& cells, int cell) {
        // Cells are numbered row by row. With 5 columns, a side of 32 and a gap of 2, cell 7 is in
        // column 2 of row 1 and its corner is at (68, 34). Both corners are converted to the
        // screen, so the size includes the window's scale.
        const float side = cells.side;
        const Vec2 corner = Vec2(cell % cells.columns, cell / cells.columns) * (side + cells.gap);
        const Vec2 on_screen = cells.on_screen(corner);
        return {on_screen, cells.on_screen(corner + side) - on_screen};
    }

    Task drag_item() {
        if (!is_shown(gc.inventory_ui)) co_return tell("drag: inventario chiuso");
        // Cells are counted from 0 within the page shown, as cell_on_screen() needs them; first is
        // added wherever the bag itself is asked.
        const int first = gc.inventory_ui->current_page * ItemCell::PAGE;
        ItemRoom room(ItemCell::COLUMNS, ItemCell::ROWS);
        int from = -1, height = 1;
        // Runs backwards so that the lowest occupied cell is the last to set from and height: with
        // items in 3 and 12, from ends up as 3. On the way all items of the page are entered in
        // room.
        for (int cell = ItemCell::PAGE - 1; cell >= 0; --cell)
            if (const int vnum = gc.items.vnum_at({ItemPlace::bag, first + cell})) {
                from = cell, height = item_height(vnum);
                room.put(cell, height);
            }
        int to = ItemCell::COLUMNS;  // from the second row on
        while (to < ItemCell::PAGE && !room.fits(to, height)) ++to;
        if (to == ItemCell::PAGE) to = -1;
        const ItemCell placeholder = {ItemPlace::bag, first};
        // Only the page shown was searched. A placeholder is put in its first cell; height is
        // still 1 and room is empty, so the target is the first cell of the second row. The frame
        // waited lets the window take notice of the item.
        const bool bag_was_empty = from < 0 && to >= 0;
        if (bag_was_empty) {
            constexpr int POTION = 27001;
            from = 0;
            gc.items.put(placeholder, {.vnum = POTION, .count = 1});
            tell("drag: inventario vuoto, pozione finta locale nello slot 0");
            co_await next_frame();
        }
        // A placeholder is never left behind here: once it has been put in, both from and to are
        // valid.
        if (from < 0 || to < 0) co_return tell("drag: nessun oggetto/slot libero (da=%d a=%d)", from, to);

        const Rect source = cell_on_screen(*gc.inventory_ui->cells, from);
        const Rect target = cell_on_screen(*gc.inventory_ui->cells, to);
        const Vec2 start = source.position + source.size / 2.0f;
        const Vec2 end = target.position + target.size / 2.0f;
        tell("drag: slot %d -> %d, cella a schermo %.0fx%.0f px", from, to, source.size.x, source.size.y);
        // The signal is connected for the length of this drag and the pause after it, so that
        // other moves are not taken for its result.
        _moved = false;
        gc.items.move_wanted.connect(this, &MobileUITour::item_moved);
        co_await drag({.from = start, .way = end - start, .steps = 12, .lasts = 0.5, .between = 0.02});
        co_await pause(0.5);
        gc.items.move_wanted.disconnect(this);
        tell("drag: esito %s", _moved ? "OK (segnale item_moved)" : "nessun item_moved");

        // The long press has to hit the item: at the target if the bag now has something there,
        // otherwise where the drag began.
        const bool lies_there = gc.items.vnum_at({ItemPlace::bag, first + to});  // the server has agreed
        const Vec2 item = lies_there ? end : start;
        put_finger(item);
        co_await pause(0.8);
        // Looked up while the finger is still down. After the next pause both the window and the
        // menu are looked up anew, since either may be gone by then.
        const PopupMenu* menu = gc.inventory_ui ? gc.inventory_ui->descendant<PopupMenu>() : nullptr;
        tell("pressione lunga: menu contestuale %s", is_shown(menu) ? "APERTO" : "non aperto");
        lift_finger(item);
        co_await pause(1.2);
        if (gc.inventory_ui)
            if (auto* open = gc.inventory_ui->descendant<PopupMenu>()) open->close();
        if (bag_was_empty) gc.items.remove(placeholder);
    }
    void item_moved(const CarriedItem& item, ItemCell to) {
        // These numbers count through the whole bag, while the line "slot a -> b" counts within
        // the page; on later pages they differ by first.
        tell("drag: item_moved %d -> %d", item.from.number, to.number);
        _moved = true;
    }

    bool _moved = false;
};

template MadeScenario made<MobileUITour>(GameClient& gc);
