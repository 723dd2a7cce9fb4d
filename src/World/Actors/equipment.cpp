/*
 * Puts what the server reports onto an actor. The parts are logged and kept in actor.worn first;
 * then the body goes on, and after it weapon, hair, sash and mount. Player and Entity share these
 * last steps through a template, and any other actor only keeps the parts.
 */
#include "src/World/Actors/equipment.h"

#include "src/Services/asset_registry.h"
#include "src/World/Actors/entity.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Player/player.h"

namespace {

template <class Wearer> void put_on(Wearer& wearer, const EquipmentParts& parts) {
    wearer.equip_weapon(parts.weapon);  // also 0: it was laid down
    // Unlike the others, a 0 here leaves the hair as it was.
    if (parts.hair > 0) wearer.equip_hair(parts.hair);
    wearer.equip_sash(parts.sash);
    wearer.equip_mount(parts.mount);
}

void dress(Player& own, int body) {
    // Without an assembled body for the race, a costume found by name is worn; a body without one
    // changes nothing.
    if (PCModels::disponibile(own._race)) return own.equip_body_vnum(body);
    const auto* table = service<AssetRegistry>();
    const std::string costume = table ? table->costume_vnum_to_name.get(std::to_string(body), "") : "";
    if (body > 0 && !costume.empty()) own.equip_costume(costume);
}

}  // namespace

void _applica_equipaggiamento(Actor& actor, u32 vid, const EquipmentParts& parts) {
    auto* own = dynamic_cast<Player*>(&actor);
    log_line(
        "[Equip] VID=%d%s | armatura=%d arma=%d capelli=%d sash=%d cavalcatura=%d",
        vid,
        own ? " (PLAYER)" : "",
        parts.body,
        parts.weapon,
        parts.hair,
        parts.sash,
        parts.mount
    );
    actor.worn = parts;
    if (own) {
        dress(*own, parts.body);
        put_on(*own, parts);
    } else if (auto* other = dynamic_cast<Entity*>(&actor)) {
        other->equip_body_vnum(parts.body);
        put_on(*other, parts);
    }
}
