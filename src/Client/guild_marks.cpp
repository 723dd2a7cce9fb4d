/*
 * Keeps the names of guilds by their number and writes number and name on the actors in the world.
 * A name that arrives is only stored, so actors already in sight get it when aggiorna_tutti() runs
 * afterwards.
 */
#include "src/Client/guild_marks.h"

#include "src/Client/game_client.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

void GuildMarks::registra_nome(u32 guild_id, const std::string& nome) {
    if (guild_id != 0 && !nome.empty()) _nomi_gilda[guild_id] = nome;
}

std::string GuildMarks::nome(u32 guild_id) const {
    const auto known = _nomi_gilda.find(guild_id);
    return known == _nomi_gilda.end() ? "" : known->second;
}

// Monsters and merchants have the same packets, but no guild.
void GuildMarks::applica(Actor& actor) const {
    // The cast gives null for an actor that is no Entity, and such a one goes on to the guild
    // lines.
    const auto* other = dynamic_cast<const Entity*>(&actor);
    if (other && other->entity_type != EntityType::PLAYER) return;
    const int guild = actor.stato_pc.guild.value_or(0);
    const std::string known = nome(u32(guild));
    actor.set_guild(guild, known.empty() ? "Noname" : known);
}

void GuildMarks::aggiorna_tutti() const {
    if (!gc.world_manager) return;
    for (Entity* actor : gc.world_manager->entities()) applica(*actor);
    if (Player* own = gc.player()) applica(*own);
}
