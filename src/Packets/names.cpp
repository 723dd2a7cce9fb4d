// Somebody gets a new name. The server says it by the number that his character always has, which the client knows of
// the account's own characters, and of the player's party and guild.
#include "engine/core/wait.h"
#include "engine/data/rgb.h"
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"
#include "src/Services/logger.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/player.h"

namespace {

// A name that has changed lights up three times.
class NewName : public Node {
public:
    explicit NewName(Label3D& label) : Node("NewName"), _label(label), _usual(label.look.color) {}

private:
    void entered() override { flash(); }

    Task flash() {
        const Color GOLD = {1, 0.85f, 0.3f};
        constexpr double HALF = 0.25;
        const auto mix = [this, GOLD](double gold) { _label.look.color = mixed(_usual, GOLD, float(gold)); };
        for (int times = 0; times < 3; ++times) {
            co_await slide(0, 1, HALF, mix);
            co_await slide(1, 0, HALF, mix);
        }
        _label.look.color = _usual;
        free();
    }

    Label3D& _label;
    const Color _usual;
};

void show_name(Actor& actor, const std::string& name) {
    if (auto* other = dynamic_cast<Entity*>(&actor)) other->entity_name = name;
    if (auto* own = dynamic_cast<Player*>(&actor)) own->player_name = name;
    if (!actor.name_label) return;
    actor.name_label->text = name;
    if (!actor.name_label->child<NewName>()) actor.name_label->add<NewName>(*actor.name_label);
}

struct ChangeName : Packet<30> {
    u32 pid = at(1);
    std::string name = line(5, 25);
};
void _handle_change_name(GameClient& gc, const ChangeName& p) {
    Logger::net("GC_CHANGE_NAME pid=%d name=%s", p.pid, p.name);
    u32 vid = 0;
    for (const auto& character : gc.game_manager.character_slots) {
        if (!character || character->id != p.pid) continue;
        character->name = p.name;
        if (character->slot == gc._last_char_slot) vid = gc.game_manager.player_id;
    }
    if (const PartyMemberRecord* member = gc.party.member(p.pid))
        vid = member == gc.party.me() ? gc.game_manager.player_id : member->vid;
    gc.party.rename_member(p.pid, p.name);
    gc.guild.rename_member(p.pid, p.name);
    if (gc.is_own(vid)) {
        gc.game_manager.player_name = p.name;
        gc.points.show_again();  // with the new name
    }
    if (Actor* actor = gc.actor(vid)) show_name(*actor, p.name);
}

const PacketSubject NAMES = {{GC_CHANGE_NAME, _handle_change_name}};

}  // namespace
