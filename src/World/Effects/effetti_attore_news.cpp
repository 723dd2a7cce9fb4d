// What lasts on an actor, by what everybody is told about him.
#include "src/World/Effects/effetti_attore.h"
#include "src/World/Effects/lasting_effects.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

using lasting_effects::Effects;

void EffettiAttore::follow_news() {
    const auto* other = dynamic_cast<const Entity*>(&attore);
    imposta_razza(attore.race(), attore.is_player());
    imposta_equipaggiamento(attore.worn.weapon, attore.worn.body, attore.worn.sash);
    imposta_affetti(attore.affects, other ? other->char_type_server : -1);
    imposta_slot_luce(attore.shining);
    imposta_impero(attore.stato_pc.empire.value_or(0));
}

// ---- Who he is ----

Player* EffettiAttore::own_character() const {
    const auto* world = attore.ancestor<WorldManager>();
    return world ? static_cast<Player*>(world->player_node) : nullptr;
}

void EffettiAttore::imposta_razza(int numero, bool pc) { show("razza", lasting_effects::of_race(numero, pc)); }

void EffettiAttore::imposta_impero(int impero) {
    show("impero", shows_empire(impero) ? lasting_effects::of_empire(impero) : Effects());
}

// A player sees who belongs to another empire. Game masters see it of everybody, and nobody sees theirs.
bool EffettiAttore::shows_empire(int impero) const {
    const Player* player = own_character();
    if (!player || player == &attore || !attore.is_player() || _ha(AFFECT_ORVU)) return false;
    if (player->affects >> AFFECT_ORVU & 1) return true;
    const int own = player->stato_pc.empire.value_or(0);
    return own != 0 && own != impero && !_ha(AFFECT_EUNHYEONG);
}

// ---- What works on him ----

void EffettiAttore::imposta_affetti(u64 nuovi, int tipo) {
    constexpr int STONE = 2, BUILDING = 5, LOOKS_LIKE_A_STONE = 6230;
    if (tipo == BUILDING) return;
    const u64 changed = std::exchange(affetti, nuovi) ^ nuovi;
    if (tipo == STONE && attore.race() != LOOKS_LIKE_A_STONE) {
        _pietra = true;
        return show_smoke();
    }
    for (int affetto = 0; affetto < 64; ++affetto)
        if (changed >> affetto & 1) affect_changed(affetto);
}

void EffettiAttore::affect_changed(int affetto) {
    const bool on = _ha(affetto);
    switch (affetto) {
        case AFFECT_INVISIBILITY: return place_all();
        case AFFECT_EUNHYEONG:
        case AFFECT_REVIVE_INVISIBILITY: return hide_all();
        case AFFECT_GEOMGYEONG: return show("geom", on ? lasting_effects::of_sword_aura(_arma) : Effects());
        case AFFECT_GYEONGGONG:
        case AFFECT_KWAESOK: return show_affect(affetto, on && _walks);
        default: return show_affect(affetto, on);
    }
}

void EffettiAttore::show_affect(int affetto, bool on) {
    show("aff" + std::to_string(affetto), on ? lasting_effects::of_affect(affetto) : Effects());
}

// Of the two that show only on who walks, one is enough.
void EffettiAttore::walking_changed() {
    for (const int affetto : {AFFECT_GYEONGGONG, AFFECT_KWAESOK}) {
        if (!_ha(affetto)) continue;
        show_affect(affetto, _walks);
        if (_walks) return;
    }
}

// A stone smokes the more, the less is left of it; until nothing is.
void EffettiAttore::show_smoke() {
    const auto* stone = dynamic_cast<const Entity*>(&attore);
    if (stone && !stone->is_alive) return show("fumo", {});
    constexpr u64 HARDLY = 0b1110, HALF = 0b1110000, NEARLY_GONE = 0b10000000;
    const int level = affetti & NEARLY_GONE ? 3 : affetti & HALF ? 2 : affetti & HARDLY ? 1 : 0;
    show("fumo", lasting_effects::of_damaged_stone(attore.race(), level));
}

// The player sees what his own character shows, whatever hides it from others.
bool EffettiAttore::is_hidden() const {
    const bool hides = _ha(AFFECT_EUNHYEONG) || _ha(AFFECT_REVIVE_INVISIBILITY);
    return hides && !dynamic_cast<const Player*>(&attore);
}

void EffettiAttore::hide_all() {
    for (auto& [_, shown] : _persistenti)
        for (Lasting& lasting : shown)
            if (lasting.node) lasting.node->visible = !is_hidden();
}

// ---- What he wears ----

void EffettiAttore::imposta_equipaggiamento(int arma, int corpo, int stola) {
    if (!attore.is_player()) return;
    // Riding counts as it was when he took the weapon into his hand.
    if (std::exchange(_arma, arma) != arma) {
        show("arma", lasting_effects::of_weapon(arma, attore.worn.mount > 0));
        affect_changed(AFFECT_GEOMGYEONG);
    }
    show("corpo", lasting_effects::of_armour(corpo));
    show("stola", lasting_effects::of_sash(stola));
}

void EffettiAttore::imposta_slot_luce(const std::array<u32, 3>& oggetti) {
    show("luce", lasting_effects::of_shining(oggetti, _arma));
}

void EffettiAttore::imposta_mio_negozio(bool aperto) {
    show("negozio", aperto ? lasting_effects::of_own_shop() : Effects());
}
