/*
 * Plays one deal in a run, chosen by the program's arguments. entered() finds the option, splits
 * its value into _parts and starts the matching task, which finds its NPC or opens the storage,
 * works the windows and then compares bag or purse with what it noted before. The waits end by
 * success or by timeout without saying which, so each step checks again that its NPC or window is
 * there. Server lines heard meanwhile land in _last_event and explain a failure in the log.
 */
#include "src/LiveTest/Scenarios/commerce.h"

#include <boost/algorithm/string/join.hpp>
#include <boost/algorithm/string/replace.hpp>

#include "engine/platform/platform.h"
#include "engine/scene/camera.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/heard_line.h"
#include "src/Network/build_settings.h"
#include "src/Network/network_manager.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Storage/safebox_ui.h"
#include "src/UI/Trade/shop_ui.h"
#include "src/UI/Workshops/refine_ui.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

void LiveTestCommercio::entered() {
    struct Deal {
        std::string_view option;
        Task (LiveTestCommercio::*make)();
    };
    constexpr Deal DEALS[] = {
        {"--live-test-vendi=", &LiveTestCommercio::sell},
        {"--live-test-raffina=", &LiveTestCommercio::refine},
        {"--live-test-compra=", &LiveTestCommercio::buy},
        {"--live-test-magazzino-deposita=", &LiveTestCommercio::keep},
        {"--live-test-magazzino-ritira=", &LiveTestCommercio::fetch},
        {"--live-test-itemshop-registro", &LiveTestCommercio::look_at_purchases},
        {"--live-test-itemshop-anteprima=", &LiveTestCommercio::try_on},
        {"--live-test-itemshop-ruota", &LiveTestCommercio::look_at_wheel},
        {"--live-test-itemshop", &LiveTestCommercio::buy_in_mall},  // the others of the mall begin so, too
        {"--live-test-scrigno=", &LiveTestCommercio::look_into_chest},
    };
    constexpr size_t BEFORE_NAME = std::string_view("--live-test-").size();
    gc.network_manager.packet_received.connect(this, &LiveTestCommercio::hear);
    for (const std::string& argument : platform.arguments)
        for (const auto& [option, make] : DEALS) {
            // The first argument that fits any deal decides; later ones are not looked at.
            if (!argument.starts_with(option)) continue;
            // Cuts off the common beginning and a closing '=': from "--live-test-vendi=", 18
            // characters long, 18 - 12 - 1 = 5 remain, "vendi".
            _mode = option.substr(BEFORE_NAME, option.size() - BEFORE_NAME - option.ends_with('='));
            _value = argument.substr(option.size());
            // An option listed without '=' leaves it at the head of the value:
            // "--live-test-itemshop=5" yields "=5" and then "5".
            if (_value.starts_with('=')) _value.erase(0, 1);
            _parts = pieces(_value, ':');
            log("avvio prova %s (%s)", _mode, _value);
            return void((this->*make)());
        }
}

void LiveTestCommercio::hear(int opcode, BytesView data) {
    const HeardLine line(opcode, data);
    // Other kinds of line leave the last text standing, so it may be older than the step that
    // reports it.
    if (line.kind == HeardLine::information || line.kind == HeardLine::command) _last_event = line.text;
}

void LiveTestCommercio::verdict(bool passed, const std::string& message) {
    log("%s %s", passed ? "PASS" : "FAIL", message);
    // Ends the rest that sell, buy and refine ask for when they begin.
    fight_rests = false;
}

// ---- What he has ----

std::string LiveTestCommercio::part(size_t which, const char* otherwise) const {
    // With "--live-test-compra=27001", part(1, "9003") gives "9003", because there is only one
    // piece; further pieces follow after colons, as in 27001:9003:5.
    return which < _parts.size() ? _parts[which] : otherwise;
}

// The first piece names a cell by number, "12", or by what lies in it: "v27001" is the first
// filled bag cell with that vnum. If none has it the result is -1, which touch_bag ignores.
int LiveTestCommercio::cell() const {
    const std::string named = part(0);
    if (!named.starts_with('v')) return number(named);
    for (const ItemCell cell : gc.items.filled(ItemPlace::bag))
        if (gc.items.vnum_at(cell) == number(named.substr(1))) return cell.number;
    return -1;
}

LiveTestCommercio::Stack LiveTestCommercio::at(ItemPlace place, int cell) const {
    const ItemRecord* item = gc.items.at({place, cell});
    // An empty cell becomes a default Stack, so that before and after can be compared even when
    // the item is gone.
    return item ? Stack{item->vnum, item->count} : Stack();
}

int LiveTestCommercio::count_of(int vnum) const {
    int count = 0;
    // A record whose count is 0 still stands for one item.
    for (const ItemCell cell : gc.items.filled(ItemPlace::bag))
        if (gc.items.vnum_at(cell) == vnum) count += std::max(1, gc.items.at(cell)->count);
    return count;
}

i64 LiveTestCommercio::money() const { return gc.points[POINT_GOLD]; }

std::string LiveTestCommercio::stored() const {
    std::vector<std::string> cells;
    for (const ItemCell cell : gc.items.filled(ItemPlace::storage)) cells.push_back(std::to_string(cell.number));
    return fill_text("%d oggetti [%s]", cells.size(), boost::join(cells, ", "));
}

// ---- What he does ----

void LiveTestCommercio::touch_bag(int cell) {
    if (cell < 0 || !gc.inventory_ui) return;
    // The call toggles, so it is made only while the bag is hidden; otherwise it would close it.
    if (!is_shown(gc.inventory_ui)) gc.mobile_toggle_window("inventory");
    // The page has to be turned first, but the click takes the number within the whole bag, not
    // within the page.
    gc.inventory_ui->set_page(cell / ItemCell::PAGE);
    gc.inventory_ui->cells->click(cell);
}

// Presses the first button whose name or text fits and does nothing if there is none. Callers
// learn of that only from what follows.
void LiveTestCommercio::press(const Node& window, const std::string& name_or_text) {
    for (Button* button : window.descendants<Button>())
        if (button->name == name_or_text || button->text == name_or_text) return button->press();
}

Question* LiveTestCommercio::question() const {
    for (Question* asked : gc.descendants<Question>())
        if (asked->esc_aperta()) return asked;
    return nullptr;
}

void LiveTestCommercio::say_yes() {
    Question* asked = question();
    if (!asked) return;
    log("finestra di conferma: '%s' -> premo Si", boost::replace_all_copy(asked->text(), "\n", " | "));
    // Answer 0 is the yes of the question.
    asked->answer(0);
}

// ---- Whom he goes to ----

// Somebody of that kind, before whom he stands in the end; or nobody, and then the verdict is told.
Task LiveTestCommercio::go_to(int vnum, double longest) {
    constexpr double PATIENCE = 15;
    const auto find = [this, vnum] {
        return nearest([vnum](const Entity& actor) { return actor.entity_vnum == vnum; });
    };
    co_await within(PATIENCE, [find] { return find() != nullptr; });
    // Looked for afresh, since the wait also ends when PATIENCE runs out.
    _npc = find();
    if (!_npc) co_return fail(fill_text("nessun NPC %d in vista (NPC visti: %s)", vnum, seen()));
    const char* who = _mode == "vendi" ? "negozio" : "NPC";
    log("%s %d trovato: vid %d a %.1f m", who, vnum, _npc->entity_id, distance(*_npc));
    co_await walk_to(_npc, longest);
    // He can vanish during the walk, so callers test _npc before they use it.
    if (!_npc) fail("NPC sparito");
}

std::string LiveTestCommercio::seen() const {
    std::vector<std::string> vnums;
    for (const Entity* actor : gc.world_manager->entities())
        if (actor->entity_type == EntityType::NPC) vnums.push_back(std::to_string(actor->entity_vnum));
    return "[" + boost::join(vnums, ", ") + "]";
}

Task LiveTestCommercio::enter_shop(int vnum, double longest) {
    // A failure in there is already told; callers of enter_shop in turn need only test whether the
    // shop is shown.
    co_await go_to(vnum, longest);
    if (!_npc) co_return;
    if (_mode == "vendi") log("tocco il negozio (distanza %.1f m)", distance(*_npc));
    else log("tocco il negozio %d (vazo %d)", vnum, money());
    gc.targets._on_entity_clicked(_npc->entity_id);
    co_await within(10, [this] { return is_shown(gc.shop_ui); });
    if (!is_shown(gc.shop_ui)) fail("il negozio non si e' aperto");
}

// ---- Merchants ----

Task LiveTestCommercio::sell() {
    fight_rests = true;
    co_await enter_shop(number(part(1, "9003")), 25);
    if (!is_shown(gc.shop_ui)) co_return;
    // Resolved once and kept: with "v27001" a second search after the sale could find another
    // stack or none.
    const int sold = cell();
    const Stack before = in_bag(sold);
    const i64 had = money();
    log("negozio aperto; cella %d prima: vnum %d x%d, vazo %d", sold, before.vnum, before.count, had);
    // Outside the touch interface the shop's sell button comes first, and then the click on the
    // bag.
    if (!is_touch_ui()) press(*gc.shop_ui, interfaccia("SHOP_SELL"));
    co_await pause(1);
    touch_bag(sold);
    co_await pause(0.5);
    if (!question()) co_return fail(fill_text("nessuna finestra di conferma (%s)", _last_event));
    say_yes();
    co_await pause(4);
    const Stack after = in_bag(sold);
    log("cella %d dopo: vnum %d x%d, vazo %d (%+d); ultimo evento: %s",
        sold,
        after.vnum,
        after.count,
        money(),
        money() - had,
        _last_event);
    if (gc.shop_ui) gc.shop_ui->close_shop();
    // Either a different vnum or a different count passes: a stack of 5 that is now empty does, as
    // does one of 4. The money is only logged.
    verdict(after != before, fill_text("vendita cella %d", sold));
}

Task LiveTestCommercio::buy() {
    fight_rests = true;
    const int vnum = number(part(0)), times = number(part(2, "1"));
    co_await enter_shop(number(part(1, "9003")), 40);
    if (!is_shown(gc.shop_ui)) co_return;
    const i64 had = money();
    co_await pause(1);
    ItemGrid& goods = *gc.shop_ui->descendant<ItemGrid>();
    int offered = 0, chosen = -1;
    for (int cell = 0; cell < ShopUI::SHOP_SLOTS; ++cell) {
        const ItemRecord* item = goods.at(cell);
        if (!item) continue;
        ++offered;
        // No break here: all cells are counted as offered, and of several with the wanted vnum the
        // last is chosen.
        if (item->vnum == vnum) chosen = cell;
    }
    log("negozio aperto: %d oggetti, vnum %d nella casella %d", offered, vnum, chosen);
    if (chosen < 0) co_return fail(fill_text("il negozio non vende %d", vnum));
    goods.click(chosen);
    for (int bought = 1; bought <= times; ++bought) {
        co_await pause(0.8);
        // The shop can close during the pause; the loop then ends and the purse is judged as it
        // stands.
        if (!gc.shop_ui) break;
        press(*gc.shop_ui, interfaccia("SHOP_BUY"));
        log("premuto Compra (%d/%d)", bought, times);
    }
    co_await pause(3.8);
    const i64 spent = money() - had;
    log("dopo: %d x vnum %d nell'inventario, vazo %d (%+d)", count_of(vnum), vnum, money(), spent);
    if (gc.shop_ui) gc.shop_ui->close_shop();
    // Judged by the purse: from 1000 to 400, spent is -600 and the purchase passes.
    verdict(spent < 0, fill_text("acquisto vnum %d", vnum));
}

// ---- The smith ----

Task LiveTestCommercio::refine() {
    fight_rests = true;
    co_await go_to(number(part(1, "20016")), 40);
    if (!_npc) co_return;
    const int improved = cell();
    const Stack before = in_bag(improved);
    const i64 had = money();
    const Camera* eye = active_camera();
    // Aims one unit above the smith's position. Without a camera, or when he is outside the
    // picture, the point is (0, 0).
    const Vec2 point = eye ? eye->on_picture(_npc->world_position() + Vec3(0, 1, 0)).value_or(Vec2()) : Vec2();
    log("trascino la cella %d (vnum %d) sul fabbro vid %d al punto (%d, %d); sotto il dito: %d",
        improved,
        before.vnum,
        _npc->entity_id,
        int(point.x),
        int(point.y),
        i64(gc.world_manager->entita_sotto(point).value_or(0)));
    // Stands in for a drag from the bag onto the world. From an empty cell nothing is sent, and
    // the wait below ends in a failure.
    if (before.vnum) gc.items.given_to_world.emit({{ItemPlace::bag, improved}, before.count}, point);
    co_await within(8, [this] { return is_shown(gc.refine_ui); });
    if (!is_shown(gc.refine_ui)) co_return fail(fill_text("nessuna finestra di raffinamento (%s)", _last_event));
    log("finestra raffinamento aperta");
    co_await pause(1);
    if (gc.refine_ui) gc.refine_ui->_on_confirm();
    log("premuto Migliora");
    co_await pause(4);
    log("cella %d dopo: vnum %d, vazo %d (%+d)", improved, in_bag(improved).vnum, money(), money() - had);
    verdict(in_bag(improved).vnum != before.vnum, fill_text("raffinamento cella %d", improved));
}

// ---- The storage ----

Task LiveTestCommercio::open_storage() {
    gc.network_manager.send_chat("/safebox_password " + build_settings.storage_password);
    // The password itself stays out of the log.
    log("inviato /safebox_password ******");
    co_await within(10, [this] { return is_shown(gc.safebox_ui); });
    if (!is_shown(gc.safebox_ui))
        co_return fail("il magazzino non si e' aperto (la sua password puo' essere un'altra)");
    co_await pause(2);
    log("magazzino aperto: %d righe, %s", gc.items.storage_cells / ItemCell::COLUMNS, stored());
}

Task LiveTestCommercio::carry(ItemCell from, ItemPlace to) {
    co_await open_storage();
    if (!is_shown(gc.safebox_ui)) co_return;
    const char* where = from.place == ItemPlace::bag ? "inventario" : "magazzino";
    // Reads the cell anew at each call, so the same words serve before and after.
    const auto tell = [&](const char* when) {
        const auto [vnum, count] = at(from.place, from.number);
        log("%s cella %d %s: vnum %d x%d; %s", where, from.number, when, vnum, count, stored());
    };
    tell("prima");
    // Noted before the move, so that a cell empty from the start cannot pass as emptied.
    const bool had = gc.items.at(from);
    // Without touch the wish is emitted directly with its target. With touch a click on the source
    // grid must do, and the place of the cell tells which grid that is.
    if (!is_touch_ui()) {
        log("(PC senza --touch-ui: uso lo stesso percorso del Ctrl+clic)");
        gc.items.send_wanted.emit(from, to);
    } else if (from.place == ItemPlace::bag) {
        touch_bag(from.number);
    } else {
        gc.safebox_ui->descendant<ItemGrid>()->click(from.number);
    }
    co_await pause(4);
    tell("dopo");
    if (is_shown(gc.safebox_ui)) {
        gc.safebox_ui->esc_premuto();
        log("chiuso il magazzino (/safebox_close)");
    }
    // Passes when the source cell has become empty; where the item went can be read from the
    // storage contents in the log.
    verdict(had && !gc.items.at(from), fill_text("%s %d (%s)", _mode, from.number, _last_event));
}

template MadeScenario made<LiveTestCommercio>(GameClient& gc);
