// The signs of shops in a performance run: whether both ways to draw them look the same, and what a tap on one does.
#include "engine/application.h"
#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/performance_run.h"
#include "src/UI/Trade/cartello_mercatino.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Objects/gruppi_statici.h"
#include "src/World/world_manager.h"

namespace {

// Judges the two ways of drawing signs and static groups by their pixels, and taps a sign to see
// what follows. The comparison holds the scene still, photographs it with the new way, the old way
// and the new way again, then counts how the first two pictures differ. Pixels that differ between
// the first and third picture changed without the switch and are left out of the count. Pictures,
// sign rectangles and the marked difference go into "prest", the figures into the log.
constexpr int NOTICED = 8;  // of 255

struct Difference {
    int noise = 0, different = 0, noticed = 0, largest = 0;
    Image marked;  // red where one notices it
};

// What differs between the first and the last changes by itself.
Difference compare(const Image& first, const Image& other, const Image& again) {
    Difference found;
    found.marked = Image(first.width, first.height);
    // Four bytes make one pixel. The shortest picture sets the end, so pictures of unequal size
    // are not read past their bytes.
    for (size_t at = 0; at + 3 < std::min({first.bytes.size(), other.bytes.size(), again.bytes.size()}); at += 4) {
        // All four bytes count here, alpha too. A pixel that moved by itself says nothing about
        // the two ways, so it is counted as noise and not marked.
        if (!std::equal(&first.bytes[at], &first.bytes[at] + 4, &again.bytes[at])) {
            ++found.noise;
            continue;
        }
        // The largest of the three colour differences stands for the pixel. With (10, 20, 30)
        // against (10, 32, 27) they are 0, 12 and 3, so it is 12 and counts as noticed.
        int difference = 0;
        for (size_t part = at; part < at + 3; ++part)
            difference = std::max(difference, std::abs(int(first.bytes[part]) - int(other.bytes[part])));
        if (difference == 0) continue;
        ++found.different;
        found.noticed += difference > NOTICED;
        found.largest = std::max(found.largest, difference);
        // Above the threshold the mark is full red (255, 0, 0), below it a pale one (255, 204,
        // 204).
        const u8 paler = difference > NOTICED ? 0 : 204;
        const u8 color[] = {255, paler, paler, 255};
        std::copy(std::begin(color), std::end(color), &found.marked.bytes[at]);
    }
    return found;
}

void save(const std::string& name, const Image& picture) {
    user_data.write_unsynced("prest/" + name + ".png", as_text(encode_png(picture)));
}

}  // namespace

Task LiveTestPrestazioni::compare_signs() {
    const Ref<CartelloMercatino> signs = gc.shop_signs;
    if (!signs) {
        log("CONFRONTO nessun cartello");
        co_return;
    }
    const std::string given = live_test_option("--live-test-prest-confronto").value_or("");
    // "cartelli" leaves the static groups as they are, "gruppi" leaves the signs as they are; with
    // "tutto" both are switched.
    const std::string what = given.empty() ? "tutto" : given;
    look_as_at_start();
    co_await pause(0.5);
    tree().paused = true;
    const Ref<GruppiStatici> groups = gc.world_manager ? gc.world_manager->child<GruppiStatici>() : nullptr;
    log("CONFRONTO %s: gruppi statici %s", what, text_of(groups, "assenti"));
    std::vector<Image> pictures;
    // The order matters: compare needs the same way first and last, and ending with true leaves
    // the new way switched on.
    for (const bool at_once : {true, false, true}) {
        if (what != "cartelli" && groups) groups->sospendi(!at_once);
        // Frames pass between the rounds, so the signs are asked for again before they are used.
        if (what != "gruppi" && signs) rebuild_signs(*signs, at_once);
        for (int frame = 0; frame < 6; ++frame) co_await next_frame();
        // An empty picture is kept as well, so that the indices 0, 1 and 2 still stand for the
        // three rounds.
        pictures.push_back(picture_of_window().as(Pixels::rgba8));
        const char* way = at_once ? "nuovo" : "vecchio";
        if (!pictures.back().empty())
            save(fill_text("confronto_%s_%s_%d", what, way, pictures.size()), pictures.back());
    }
    tree().paused = false;

    std::vector<Json> boxes;
    for (const Cartello* sign : signs ? signs->children<Cartello>() : std::vector<Cartello*>())
        if (sign->visible_in_tree()) {
            // Position and size on the screen, so that a marked pixel can be matched to the sign
            // it belongs to.
            const Vec2 corner = sign->on_screen(), size = sign->size();
            boxes.push_back(Json(std::vector<float>{corner.x, corner.y, size.x, size.y}));
        }
    user_data.write_unsynced("prest/confronto_riquadri.json", Json(boxes).to_text());

    if (pictures[0].empty()) {
        log("CONFRONTO nessuna immagine");
        co_return;
    }
    const Difference found = compare(pictures[0], pictures[1], pictures[2]);
    save("confronto_diff", found.marked);
    log("CONFRONTO %s: pixel diversi fra modo nuovo e vecchio = %d su %d, oltre 8/255 = %d, differenza massima %d/255 "
        "(esclusi %d pixel che cambiano da soli fra A e C)",
        what,
        found.different,
        pictures[0].width * pictures[0].height,
        found.noticed,
        found.largest,
        found.noise);
}

// They find their places although the game stands still.
void LiveTestPrestazioni::rebuild_signs(CartelloMercatino& signs, bool drawn_at_once) const {
    // The switch is set before the signs are made anew. Without a world it is the one thing that
    // changes.
    CartelloMercatino::disegno_unico = drawn_at_once;
    if (!gc.world_manager) return;
    for (Entity* actor : gc.world_manager->entities())
        if (const auto* sign = actor->notes.get<ShopSign>()) {
            // Taken away and shown again with the style and text from the actor's notes, so that
            // the sign is built under the new setting.
            signs.togli(actor->entity_id);
            signs.mostra(*actor, sign->style, sign->text);
        }
    static_cast<EveryFrame&>(signs).update(0);
}

void LiveTestPrestazioni::touch_sign() {
    constexpr float LOWEST = 600;
    if (!gc.shop_signs) return log("TOCCO nessun cartello");
    const auto middle = [](const Cartello* sign) { return sign->on_screen() + sign->size() / 2.0f; };
    std::vector<Cartello*> signs = gc.shop_signs->children<Cartello>();
    // The height on the screen grows downwards, so signs whose middle is at 600 or further down
    // are dropped as well as hidden ones.
    std::erase_if(signs, [&](const Cartello* sign) { return !sign->visible_in_tree() || middle(sign).y >= LOWEST; });
    if (signs.empty()) return log("TOCCO nessun cartello visibile");
    // The largest y is the lowest sign. The list must not be empty here, since the result is
    // dereferenced at once.
    const Cartello* lowest = *std::ranges::max_element(signs, {}, [&](const Cartello* sign) { return middle(sign).y; });
    const Vec2 place = middle(lowest);
    log("TOCCO cartello vid=%d testo='%s' in (%.0f, %.0f)", lowest->vid, *lowest->text, place.x, place.y);
    tap(place);
}
