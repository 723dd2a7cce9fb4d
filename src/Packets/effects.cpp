// Effects that play once on an actor: the server counts them.
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"
#include "src/Services/audio_manager.h"

namespace {

constexpr int LAST_POTION = 4;

struct SpecialEffect : Packet<6> {
    u32 vid = at(1);
    u8 number = at(5);
};
void _handle_special_effect(GameClient& gc, const SpecialEffect& p) {
    const EffectOnActor* effect = effects::special_effect(p.number);
    if (!effect || !gc.actor(p.vid)) return;
    gc.effect_on_actor.emit(p.vid, *effect);
    auto* audio = service<AudioManager>();
    if (audio && p.number <= LAST_POTION && gc.is_own(p.vid)) audio->suona_2d("sound/ui/eat_potion.wav", "pozione");
}

}  // namespace

const PacketTable<GameClient> EFFECTS = {{114, _handle_special_effect}};
