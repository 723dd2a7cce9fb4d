/*
 * Shows the damage an actor takes as digits that stand in the world above him. numero_danno puts
 * each hit into a queue that hangs on the actor's effects; every frame one hit leaves it, and show
 * makes an effect for each digit, or a single one for a miss. mostra_danni is separate:
 * numero_danno doesn't ask it, so the caller has to.
 */
#include "src/World/Actors/numero_danno.h"

#include <cmath>
#include <deque>
#include <glm/trigonometric.hpp>

#include "engine/core/tree.h"
#include "engine/files/settings.h"
#include "engine/scene/camera.h"
#include "src/World/Actors/actor.h"
#include "src/World/Effects/effetti_attore.h"
#include "src/World/Effects/lasting_effects.h"

namespace {

const std::string VALUES = "d:/orvu work/effect/affect/damagevalue/";

// Empty: nobody sees what happens between others.
std::string kind_of(u8 flags, StruckActor who) {
    // The beginning of the picture's key in the table, to which show adds the digit. The player's
    // own character comes first, whatever the flags. A target's critical hit gives "target_crit_",
    // one that also pierces "target_critpierce_", a plain one "target_".
    if (who.is_player) return "damage_";
    if (!who.is_target) return "";
    const bool critical = flags & DAMAGE_CRITICAL, pierces = flags & DAMAGE_PENETRATE;
    return std::string("target_") + (critical ? "crit" : "") + (pierces ? "pierce" : "") +
           (critical || pierces ? "_" : "");
}

struct Hit {
    int damage;
    u8 flags;
    StruckActor who;
};

// Those of one actor. One a frame comes up, so that many blows at once don't hold up the picture.
class NumeriDanno : public Node, public EveryFrame {
public:
    explicit NumeriDanno(EffettiAttore& effetti) : Node("NumeriDanno"), _effetti(effetti) {}

    void add(const Hit& hit) {
        constexpr size_t MOST_WAITING = 30;  // for his model
        // When 30 are waiting the oldest is dropped, so an actor whose model doesn't come can't
        // pile them up.
        if (_coda_danni.size() == MOST_WAITING) _coda_danni.pop_front();
        _coda_danni.push_back(hit);
    }

private:
    void update(double) override {
        // Hits wait as long as there is no model, whose height show needs. Without a camera,
        // however, a hit is taken out and lost.
        if (_coda_danni.empty() || !_effetti.attore.modello_3d) return;
        const Hit hit = _coda_danni.front();
        _coda_danni.pop_front();
        if (const Camera* eye = active_camera()) show(hit, *eye);
    }
    void show(const Hit& hit, const Camera& eye);

    EffettiAttore& _effetti;
    std::deque<Hit> _coda_danni;
    bool _second_look = false;  // two take turns on the player's character
};

// The ones stand above him, and the others to their left.
void NumeriDanno::show(const Hit& hit, const Camera& eye) {
    constexpr float LARGHEZZA_CIFRA = 0.3f;  // metres
    constexpr int MOST_DIGITS = 10;
    const auto& [damage, flags, who] = hit;
    Node& world = _effetti.mondo();
    const Vec3 above = _effetti.attore.position + UP * _effetti.altezza_modello();
    const Vec3 way = eye.world_position() - above;
    // The angle around the vertical from +z towards +x: a camera straight along +z gives 0, one
    // along +x gives 90.
    const float yaw = glm::degrees(std::atan2(way.x, way.z));  // they face the player
    // Stands before the question of who was hit, so a dodge or block shows on anybody, also
    // between others.
    if (flags & (DAMAGE_DODGE | DAMAGE_BLOCK)) {
        EffettiAttore::nel_mondo(world, VALUES + (who.is_player ? "miss.mse" : "target_miss.mse"), above, yaw);
        return;
    }
    const std::string kind = kind_of(flags, who);
    if (kind.empty()) return;
    std::string file = "target.mse";
    // exchange returns the old value, so the first number uses "damage.mse", the next
    // "damage_1.mse", and so on in turn.
    if (who.is_player) file = std::exchange(_second_look, !_second_look) ? "damage_1.mse" : "damage.mse";
    const Vec3 to_the_left = -unit(eye.world_transform()[0]) * LARGHEZZA_CIFRA;
    // Takes the digits from the right: 305 puts 5 above him, 0 at 0.3 m and 3 at 0.6 m to the
    // camera's left. A damage of 0 shows nothing.
    for (int place = 0, left = damage; left > 0 && place < MOST_DIGITS; ++place, left /= 10) {
        auto digit = EffettoKalvo::crea(VALUES + file);
        if (!digit) return;
        const std::string picture = lasting_effects::table()["cifre"].get(kind + std::to_string(left % 10), "");
        // A digit without a picture in the table keeps the effect's own texture.
        if (!picture.empty()) digit->texture_sostitutive = {picture};
        EffettiAttore::nel_mondo(world, std::move(digit), above + to_the_left * float(place), yaw);
    }
}

}  // namespace

bool mostra_danni() {
    constexpr double READ_AGAIN = 2;
    struct Wish {
        bool shown = true;
        // Lies one interval before zero, so that the very first call reads the file even at time
        // 0. After that the answer may be up to two seconds old.
        double read_at = -READ_AGAIN;
    };
    Wish& wish = tree().root().notes.get_or_add<Wish>();
    if (now() - wish.read_at >= READ_AGAIN)
        wish = {Settings("settings.cfg").get("gioco", "show_damage_numbers", true), now()};
    return wish.shown;
}

void numero_danno(Actor& actor, int damage, u8 flags, StruckActor who) {
    // Zero passes, because a dodge or block may come with no damage and still has to be shown.
    if (damage < 0) return;
    auto& effetti = EffettiAttore::di(actor);
    auto* numbers = effetti.child<NumeriDanno>();
    (numbers ? *numbers : effetti.add<NumeriDanno>(effetti)).add({damage, flags, who});
}
