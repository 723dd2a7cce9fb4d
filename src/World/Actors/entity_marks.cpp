// What hangs above an actor, and lies below it while it is the player's target.
#include <algorithm>
#include <glm/matrix.hpp>

#include "engine/data/rgb.h"
#include "engine/platform/platform.h"
#include "engine/scene/skeleton.h"
#include "engine/scene/space.h"
#include "src/Services/metre.h"
#include "src/Services/touch_ui.h"
#include "src/World/Actors/entity.h"
#include "src/World/Actors/etichetta_nome.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Effects/known_effects.h"

namespace {

struct Marks {
    Color name_color;
    float name_height, bar_height;  // no height: it has no bar
};
Marks marks_of(EntityType type) {
    switch (type) {
        case EntityType::PLAYER: return {rgb(255, 215, 76), 2.4f, 2};
        case EntityType::MONSTER: return {rgb(235, 22, 9), 2.2f, 1.85f};
        case EntityType::NPC: return {rgb(122, 231, 93), 2.4f, 0};
        case EntityType::ITEM: return {{}, 0.5f, 0};
    }
    return {{}, 2.4f, 0};
}

// Green, yellow in the middle, red.
Color color_of_health(float part) {
    constexpr Color RED = {0.9f, 0.1f, 0.1f, 0.85f}, YELLOW = {0.9f, 0.8f, 0.1f, 0.85f},
                    GREEN = {0.1f, 0.85f, 0.1f, 0.85f};
    return part > 0.5f ? mixed(YELLOW, GREEN, (part - 0.5f) * 2) : mixed(RED, YELLOW, part * 2);
}

// Bars are measured in hundredths of a metre. They lie below the names, each kind together, so that they are drawn at
// once.
constexpr float BAR_PIXEL = 0.01f;
constexpr VisibleRange BAR_SEEN = {.end = 16, .fade = 4};  // in a crowd they would hide everybody; the target's is seen
constexpr Vec2 BAR = {100, 8}, FILL = {96, 6}, TOUCH_BAR = {130, 16}, TOUCH_FILL = {124.8f, 12};

}  // namespace

void Entity::make_marks() {
    if (name_label) return;
    const Marks marks = marks_of(entity_type);
    name_label = add(label3d{
        .name = "NameLabel",
        .position = {0, marks.name_height, 0},
        .visible = false,
        .text = entity_name,
        .font = {.size = 28},
        .look = {.color = marks.name_color, .outline = 4, .outline_color = {0, 0, 0, 0.8f}},
        .sign = {.reads_depth = false},
    });
    if (is_touch_ui()) stile_nome_touch(*name_label);
    _to_label = platform.random() * LABEL_EVERY;
    if (marks.bar_height == 0) return;

    const auto bar = [&](const char* name, Color color, Vec2 size, int priority) {
        return sprite3d{
            .name = name,
            .position = {0, marks.bar_height, 0},
            .visible_range = BAR_SEEN,
            .color = color,
            .size = size,
            .sign = {.pixel_size = BAR_PIXEL, .reads_depth = false, .priority = priority},
        };
    };
    _hp_bar = add(bar("HPBarBG", {0.3f, 0.05f, 0.05f, 0.7f}, is_touch_ui() ? TOUCH_BAR : BAR, -2));
    _hp_fill = add(bar("HPBarFG", {}, is_touch_ui() ? TOUCH_FILL : FILL, -1));
    _aggiorna_barra_hp();
}

void Entity::free_marks() {
    set_targeted(false);
    if (name_label) name_label->free();
    if (_hp_bar) _hp_bar->free();
    if (_hp_fill) _hp_fill->free();
}

void Entity::_aggiorna_barra_hp() {
    if (!_hp_fill) return;
    const Vec2 full = is_touch_ui() ? TOUCH_FILL : FILL;
    _shown_health = get_hp_percent();
    const float part = std::clamp(_shown_health / 100, 0.0f, 1.0f);
    _hp_fill->size.x = full.x * part;
    _hp_fill->sign.offset.x = -(1 - part) * full.x / 2;  // its left end stays
    _hp_fill->color = color_of_health(part);
}

void Entity::show_marks(double delta) {
    constexpr double FOLLOWS = 8;  // in a second: it glides behind leaps
    if (_selection) keep_selection_below_body(float(std::min(delta * FOLLOWS, 1.0)));
    if (_shown_health != get_hp_percent()) _aggiorna_barra_hp();
    _to_label -= delta;
    if (!name_label || (_to_label > 0 && _was_targeted == _targeted)) return;
    _to_label = LABEL_EVERY;
    _was_targeted = _targeted;
    if (_hp_bar) {
        _hp_bar->position.y = _hp_fill->position.y = marks_of(entity_type).bar_height + raised();
        _hp_bar->visible_range = _hp_fill->visible_range = _targeted ? SEEN : BAR_SEEN;
        _hp_bar->visible = _hp_fill->visible = _targeted || RegoleNomi::opzioni().barre_hp;
    }
    name_label->visible = RegoleNomi::etichetta_visibile(*this, _targeted);
    if (is_touch_ui()) show_touch_marks();
}

// There a monster's health shows only while it is the target.
void Entity::show_touch_marks() {
    const bool has_level = level > 0 && (entity_type == EntityType::PLAYER || entity_type == EntityType::MONSTER);
    nome_con_livello(*name_label, entity_name, has_level ? fill_text("Lv %d", level) : "");
    if (entity_type != EntityType::MONSTER || !_hp_bar) return;
    _hp_bar->visible = _hp_fill->visible = _targeted;
}

// ---- What the player has chosen ----

void Entity::set_targeted(bool attivo) {
    _targeted = attivo;
    if (!attivo) {
        if (_selection) _selection->free();
    } else if (!_selection) {
        if (auto glow = EffettoKalvo::crea(effects::CHOSEN)) {
            glow->scale = Vec3(CENTIMETRE);
            _selection = add(std::move(glow));
            keep_selection_below_body(1);
        }
    }
}

// A beast before its foe holds its head where it stands, and has its body far behind that.
void Entity::keep_selection_below_body(float part_of_way) {
    const Skeleton* skeleton = modello_3d ? PCModels::skeleton_of(*modello_3d) : nullptr;
    const int middle = skeleton ? skeleton->bone("Bip01 Spine") : -1;
    if (middle < 0) return;
    const Mat4 from_skeleton = glm::inverse(world_transform()) * skeleton->world_transform();
    const Vec3 below = levelled(from_skeleton * skeleton->bone_transform(middle)[3]);
    _selection->position += (below - _selection->position) * part_of_way;
}

// ---- What it says ----

namespace {

// One long line would put words over the heads of others.
void keep_above_speaker(Label3D& bubble) {
    constexpr float WIDTH = 18;  // times the letters' height
    const float one_line = bubble.size().y;
    bubble.room.width = WIDTH * bubble.font.size;
    bubble.room.wrap = bubble.room.ellipsis = true;
    bubble.room.most_lines = 4;
    if (bubble.stands == label3d::Stands::around) bubble.sign.offset.y += (bubble.size().y - one_line) / 2;
}

}  // namespace

Task Entity::mostra_bolla_chat(std::string testo, double durata) {
    constexpr float HEIGHT = 2.8f;
    if (auto* earlier = child<Label3D>("BollaChat")) earlier->free();
    const Ref<Label3D> bubble = add(label3d{
        .name = "BollaChat",
        .position = {0, HEIGHT + raised(), 0},
        .text = std::move(testo),
        .font = {.size = 22},
        .look = {.outline = 5, .outline_color = {0.15f, 0.1f, 0.05f, 0.85f}},
        .sign = {.pixel_size = 0.004f, .reads_depth = false},
    });
    if (is_touch_ui() && name_label) stile_detto_touch(*bubble, *name_label);
    keep_above_speaker(*bubble);
    co_await seconds(durata);
    if (bubble) bubble->free();
}
