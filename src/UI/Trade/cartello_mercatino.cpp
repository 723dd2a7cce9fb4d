/*
 * Keeps one plate for each shop, found by the entity's id, and holds it above the shop as the
 * camera moves. mostra makes or refreshes a plate, nascondi keeps it out of sight, and togli
 * removes it. In each update plates whose actor has left are freed, the others are placed, and
 * then they are sorted so that nearer ones cover farther ones. A touch goes from the plate's
 * signal to tocca, which sends the order to the server. wire has to come first, because placing
 * and touching need the game client.
 */
#include "src/UI/Trade/cartello_mercatino.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/scene/camera.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/touch_ui.h"
#include "src/World/Player/player.h"

namespace {

constexpr int BELOW_WINDOWS = 0;

bool of_controls() {
    using Signs = CartelloMercatino;
    // The argument is asked for only while the value is unset, so one set by hand before the first
    // sign wins. Signs that exist already keep their kind.
    if (!Signs::disegno_unico) Signs::disegno_unico = !platform.has_argument("--cartelli-nodi");
    return !*Signs::disegno_unico;
}

}  // namespace

// ---- One sign ----

Cartello::Cartello(Entity& actor, int its_style)
    : ShopPlate({
          .name = fill_text("Cartello_%d", actor.entity_id),
          .visible = false,
          .style = its_style,
          .of_controls = ::of_controls(),
      }),
      vid(actor.entity_id),
      entita(actor) {
    constexpr float FOR_FINGERS = 1.35f;
    // Scaling grows the sign around its middle, and CartelloMercatino::place counts on that.
    pivot = Vec2(0.5f);
    scale = is_touch_ui() ? FOR_FINGERS : 1;
}

// Other buttons and the wheel are for the world behind it.
bool Cartello::pointer_input(const PointerEvent& event) {
    constexpr double BETWEEN_TOUCHES = 0.25;
    if (event.button != 1 || event.kind == PointerEvent::wheel) return false;
    if (event.kind != PointerEvent::release) return event.kind == PointerEvent::press;
    // A release outside the sign, or less than a quarter of a second after the last touch that
    // counted, is swallowed without effect. After one at 10.0 another at 10.2 does nothing, and
    // one at 10.3 counts.
    if (!contains(event.position) || now() - _touched_at < BETWEEN_TOUCHES) return true;
    _touched_at = now();
    toccato.emit();
    return true;
}

// ---- All of them ----

CartelloMercatino::CartelloMercatino() : Layer(BELOW_WINDOWS, "CartelliMercatini") {}

void CartelloMercatino::wire(GameClient& gc) { _gc = &gc; }

Cartello* CartelloMercatino::cartello(u32 vid) const {
    const std::vector<Cartello*> all = children<Cartello>();
    const auto found = std::ranges::find(all, vid, &Cartello::vid);
    return found == all.end() ? nullptr : *found;
}

void CartelloMercatino::mostra(Entity& actor, int style, const std::string& text) {
    // An unknown style falls back to the first one, which also keeps the index into
    // SHOP_PLATE_STYLES in range.
    const int shown = style >= 0 && style < int(SHOP_PLATE_STYLES.size()) ? style : 0;
    const u32 vid = actor.entity_id;
    Cartello* sign = cartello(vid);
    // A sign keeps its style and actor for life, so a change of either needs a new sign. The actor
    // is compared too, because the same id may come back with another entity.
    if (sign && (sign->style != shown || sign->entita != &actor)) togli(vid), sign = nullptr;
    if (!sign) {
        sign = &add<Cartello>(actor, shown);
        // Holds the id and not the sign, so tocca looks up what is there at that moment.
        sign->toccato.connect(this, [this, vid] { tocca(vid); });
    }
    sign->text = text;
    sign->nascosto = false;
    const std::string frame = shop_plate_files(shown)[0];
    const std::string file = frame.substr(frame.rfind('/') + 1), name = SHOP_PLATE_STYLES[size_t(shown)];
    log_line("[Cartello] vid=%d stile=%d (%s) testo='%s' cornice=%s", vid, shown, name, text, file);
}

void CartelloMercatino::nascondi(u32 vid) {
    // The sign stays in the tree and vanishes at the next update; mostra can bring it back.
    if (Cartello* sign = cartello(vid)) sign->nascosto = true;
}

void CartelloMercatino::togli(u32 vid) {
    if (Cartello* sign = cartello(vid)) sign->free();
}

void CartelloMercatino::tocca(u32 vid) {
    const Cartello* sign = cartello(vid);
    const Entity* shop = sign ? &*sign->entita : nullptr;
    const Player* player = _gc->player();
    // One's own shop is known by its name alone. The check for an empty name keeps a player
    // without one from matching a nameless entity.
    if (shop && player && !player->player_name.empty() && player->player_name == shop->entity_name) {
        log_line("[Cartello] tocco il proprio cartello: CG_OFFLINE_SHOP BUTTON");
        return _gc->network_manager.send_offline_shop(MarketOrder::PRESS_BUTTON);
    }
    log_line("[Cartello] tocco il cartello vid=%d: CG_ON_CLICK", vid);
    _gc->network_manager.send_on_click(vid);
}

std::vector<CartelloMercatino::Description> CartelloMercatino::descrizione() const {
    std::vector<Description> all;
    for (const Cartello* sign : children<Cartello>())
        all.push_back({
            .vid = sign->vid,
            .stile = sign->style,
            .nome_stile = SHOP_PLATE_STYLES[size_t(*sign->style)],
            .testo = sign->text,
            .cornice = shop_plate_files(sign->style),
            .visibile = sign->visible,
            .dimensione = sign->size(),
            .posizione = sign->position(),
        });
    return all;
}

// ---- Where they show ----

void CartelloMercatino::update(double) {
    for (Cartello* sign : children<Cartello>())
        if (!sign->entita || !sign->entita->parent()) sign->free();
        else sign->visible = place(*sign);
    // Comes after the placing, which has just measured the distances it sorts by.
    show_nearest_above();
}

void CartelloMercatino::show_nearest_above() {
    const std::vector<Cartello*> earlier = children<Cartello>();
    std::vector<Cartello*> sorted = earlier;
    // Farthest first, as later children are drawn over earlier ones: distances 30, 10, 20 become
    // 30, 20, 10. Being stable, it doesn't swap signs that are equally far.
    std::ranges::stable_sort(sorted, std::greater(), &Cartello::away);
    if (sorted == earlier) return;
    for (Cartello* sign : sorted) sign->move_to_end();
}

// False: it doesn't show.
bool CartelloMercatino::place(Cartello& sign) const {
    constexpr float ABOVE = 2.2f, SEEN_FROM = 100;  // metres; the latter along each axis
    const Camera* eye = active_camera();
    const Entity& shop = *sign.entita;
    if (sign.nascosto || !eye || !shop.visible_in_tree()) return false;
    if (const Player* player = _gc->player()) {
        // Height doesn't count, and the limit is a square: a shop 80 metres off along x and 90
        // along z still shows, though it is 120 away.
        const Vec3 way = glm::abs(shop.position - player->position);
        if (std::max(way.x, way.z) > SEEN_FROM) return false;
    }
    const std::optional<Vec2> middle = eye->on_picture(shop.position + Vec3(0, ABOVE, 0));
    if (!middle) return false;
    sign.away = glm::distance(shop.position, eye->world_position());
    // Its corner lies on a whole pixel of the screen, or it would be blurred.
    const Vec2 size = sign.wanted_size(), half = size * *sign.scale / 2.0f;
    const float pixels = screen.pixels_per_unit;
    // At 1.5 pixels per unit a corner at 10.2 is pixel 15.3, which becomes 15 and so 10 units.
    const Vec2 corner = glm::round((*middle - half) * pixels) / pixels;
    // The place is that of the unscaled sign. At a width of 100 and a scale of 1.35 it starts 17.5
    // to the right of the visible corner.
    sign.place = top_left(corner + half - size / 2.0f);
    return true;
}
