#include "src/World/Actors/numero_danno.h"

#include "engine/core/wait.h"
#include "engine/files/settings.h"
#include "engine/scene/sprite3d.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/Services/content_table.h"
#include "src/World/Actors/actor.h"

namespace {

constexpr float CENTIMETRE = 0.01f;

// ---- The pictures ----

struct DigitPictures {
    Json by_kind;  // "target_crit_3"
};

std::shared_ptr<MaterialTexture> picture(const std::string& file) {
    return AssetIO::load_texture("Assets/EffettiKalvo/" + file);
}

std::shared_ptr<MaterialTexture> digit(const std::string& kind, int number) {
    const auto read = [] { return DigitPictures{AssetIO::read_json("Assets/Data/effetti_attore.json")["cifre"]}; };
    const std::string file = content_table<DigitPictures>(read).by_kind.get(kind + std::to_string(number), "");
    return file.empty() ? nullptr : picture(file);
}

// Empty: nobody sees what happens between others.
std::string kind_of(u8 flags, StruckActor who) {
    if (who.is_player) return "damage_";
    if (!who.is_target) return "";
    const bool critical = flags & DAMAGE_CRITICAL, pierces = flags & DAMAGE_PENETRATE;
    return std::string("target_") + (critical ? "crit" : "") + (pierces ? "pierce" : "") +
           (critical || pierces ? "_" : "");
}

// ---- A number on its way ----

class DamageNumber : public Node3D {
public:
    DamageNumber(Vec3 place, const std::vector<std::shared_ptr<MaterialTexture>>& pictures)  // the ones first
        : Node3D(node3d{.name = "NumeroDanno", .position = place}) {
        for (const auto& shown : pictures) {
            Sprite3D& sprite = add(sprite3d{.picture = shown, .sign = {.reads_depth = false, .priority = 1}});
            _sprites.push_back(sprite);
        }
    }

private:
    void entered() override { rise(); }
    Task rise();
    void show(double part);

    std::vector<Ref<Sprite3D>> _sprites;
};

Task DamageNumber::rise() {
    constexpr double DURATION = 1.1;
    const auto moment = [this](double part) { show(part); };
    show(0);
    co_await slide(0, 1, DURATION, moment);
    free();
}

// It jumps up to full size, and fades towards the end.
void DamageNumber::show(double part) {
    constexpr float HEIGHT = 52 * CENTIMETRE, LARGHEZZA_CIFRA = 30 * CENTIMETRE, RISES = 0.7f;
    constexpr float POPPED = 0.1f, SETTLED = 0.2f, FADES = 0.7f;
    const float t = float(part);
    const float size = t < POPPED    ? std::lerp(0.6f, 1.35f, t / POPPED)
                       : t < SETTLED ? std::lerp(1.35f, 1.0f, (t - POPPED) / (SETTLED - POPPED))
                                     : 1;
    for (size_t place = 0; place < _sprites.size(); ++place) {
        Sprite3D& sprite = *_sprites[place];
        const float pixel = HEIGHT / float((*sprite.picture).height);
        sprite.sign.pixel_size = size * pixel;
        sprite.sign.offset = Vec2(-LARGHEZZA_CIFRA * float(place), RISES * t / size) / pixel;
        sprite.transparency = std::max(t - FADES, 0.0f) / (1 - FADES);
    }
}

float height_of(const Actor& actor) {
    constexpr float USUAL = 1.8f;
    const Node3D* model = actor.modello_3d;
    const Box box = model ? box_of_meshes(*model) : Box();
    return box.empty() ? USUAL : std::clamp(box.moved(model->transform()).high.y, 0.5f, 20.0f);
}

}  // namespace

bool mostra_danni() {
    constexpr double READ_AGAIN = 2;
    struct Wish {
        bool shown = true;
        double read_at = -READ_AGAIN;
    };
    Wish& wish = tree().root().notes.get_or_add<Wish>();
    if (now() - wish.read_at >= READ_AGAIN)
        wish = {Settings("settings.cfg").get("gioco", "show_damage_numbers", true), now()};
    return wish.shown;
}

void numero_danno(Actor& actor, int damage, u8 flags, StruckActor who) {
    constexpr size_t MOST_DIGITS = 8;
    if (damage < 0 || !actor.parent()) return;
    std::vector<std::shared_ptr<MaterialTexture>> pictures;
    if (flags & (DAMAGE_DODGE | DAMAGE_BLOCK)) {
        pictures.push_back(picture("miss.png"));
    } else if (const std::string kind = kind_of(flags, who); !kind.empty()) {
        for (; damage > 0 && pictures.size() < MOST_DIGITS; damage /= 10) pictures.push_back(digit(kind, damage % 10));
    }
    std::erase(pictures, nullptr);
    if (!pictures.empty()) actor.parent()->add<DamageNumber>(actor.position + height_of(actor) * UP, pictures);
}
