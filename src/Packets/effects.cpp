// Effects that play once on an actor, which the server counts, and what flies from one actor to another.
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"
#include "src/Services/audio_manager.h"
#include "src/Services/logger.h"
#include "src/World/Effects/volo_kalvo.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

constexpr int LAST_POTION = 4;

struct SpecialEffect : Packet<6> {
    u32 vid = at(1);
    u8 number = at(5);
};
void _handle_special_effect(GameClient& gc, const SpecialEffect& p) {
    const EffectOnActor* effect = effects::special_effect(p.number);
    // Without a known effect or a present actor nothing happens at all, so the potion's sound is
    // not heard either.
    if (!effect || !gc.actor(p.vid)) return;
    gc.effect_on_actor.emit(p.vid, *effect);
    auto* audio = service<AudioManager>();
    // Numbers 0 to 4 sound like drinking, and only for the player himself, so that others nearby
    // who drink are not heard.
    if (audio && p.number <= LAST_POTION && gc.is_own(p.vid)) audio->suona_2d("sound/ui/eat_potion.wav", "pozione");
}

// ---- What flies ----

struct FlyTargeting : Packet<17> {
    u32 shooter = at(1);
    u32 target = at(5);  // 0: the place
    u32 x = at(9);
    u32 y = at(13);
};
// Serves two opcodes, and both overwrite the shooter's earlier aim, so the latest packet counts.
void _handle_fly_targeting(GameClient& gc, const FlyTargeting& p) {
    constexpr float ABOVE_GROUND = 0.6f;
    Logger::net("FlyTargeting: shooter=%d target=%d pos=(%d,%d)", p.shooter, p.target, p.x, p.y);
    Actor* shooter = gc.actor(p.shooter);
    if (!shooter) return;
    const Vec2 place = place_as_told(p.x, p.y);
    const float height = gc.world_manager->calcola_altezza_terreno(place.x, place.y) + ABOVE_GROUND;
    // A target that is named but not found is treated like 0, and the shot goes to the told place.
    // An actor is kept as a reference to its node, a place as a fixed point. The map's y becomes z
    // there, since y is the height.
    if (Actor* target = p.target == 0 ? nullptr : gc.actor(p.target)) shooter->bersaglio_volo = Ref<Node3D>(target);
    else shooter->bersaglio_volo = Vec3(place.x, height, place.y);
}

struct CreateFly : Packet<10> {
    u8 type = at(1);
    u32 from = at(2);
    u32 to = at(6);
};
void _handle_create_fly(GameClient& gc, const CreateFly& p) {
    Logger::net("CreateFly: type=%d start=%d end=%d", p.type, p.from, p.to);
    // crea may yield no flight, and then nothing is added. Otherwise the world takes over
    // ownership by the move.
    if (auto flight = VoloKalvo::crea(p.type, gc.actor(p.from), gc.actor(p.to)))
        gc.world_manager->add(std::move(flight));
}

}  // namespace

const PacketSubject EFFECTS = {
    {GC_ADD_FLY_TARGETING, _handle_fly_targeting},
    {GC_CREATE_FLY, _handle_create_fly},
    {GC_FLY_TARGETING, _handle_fly_targeting},
    {GC_SPECIAL_EFFECT, _handle_special_effect},
};
