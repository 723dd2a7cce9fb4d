// --live-test-stemmi fetches the guilds' marks, saves the pictures on which they are, and tells who wears one.
#include "src/Guilds/guild_marks.h"

#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/guilds_and_shops.h"
#include "src/World/world_manager.h"

namespace {

// Only starts the download and is done at once; tell() waits for the result.
bool fetch(LiveTestGilda& test, const std::string&) {
    test.log("STEMMI avvio il download dal mark server");
    test.gc.guild_marks.avvia_download(true);
    return true;
}

std::string members_in_sight(const GameClient& gc) {
    std::string all;
    for (const Entity* actor : gc.world_manager->entities()) {
        // An unknown guild and guild 0 are treated alike: the actor is left out.
        const int guild = actor->stato_pc.guild.value_or(0);
        if (guild == 0) continue;
        // Either node may be missing. A missing label is told as "-", and a missing mark as false,
        // so the line shows which of the two did not appear.
        const auto* name = actor->descendant<Label3D>("GuildLabel");
        const bool has_mark = actor->descendant("GuildMark");
        constexpr auto MEMBER = "%s gilda=%d etichetta='%s' stemma=%s";
        all += (all.empty() ? "" : ", ") +
               fill_text(MEMBER, actor->entity_name, guild, name ? name->text : "-", has_mark);
    }
    return all;
}

bool tell(LiveTestGilda& test, const std::string&) {
    constexpr double LONGEST = 30;
    const GuildMarks& marks = test.gc.guild_marks;
    if (!marks.scaricato) {
        // Gives up only when no download is running and more than 30 seconds have passed. At 31
        // seconds with one still running it returns false, as it does while waiting earlier.
        const bool failed = !marks.downloading() && test.clock() > LONGEST;
        if (failed) test.log("STEMMI FAIL: download non completato");
        return failed;
    }
    for (const auto& [number, image] : marks.atlas().images()) {
        const std::string file = fill_text("stemmi_%d.png", number);
        // Only a picture that was really written is told, image 0 as stemmi_0.png. One that cannot
        // be written does not stop the others.
        if (user_data.write_unsynced(file, as_text(encode_png(image))))
            test.log("STEMMI immagine %d salvata in %s", number, user_data.absolute(file));
    }
    const size_t count = marks.atlas().marks.size();
    test.log("STEMMI %d stemmi nell'indice; PG in gilda in vista: %s", count, members_in_sight(test.gc));
    return true;
}

// Both steps hang on the same option. fetch comes first, because tell reads what it downloads.
const GuildTestSteps MARKS = {{"--live-test-stemmi", 4, 60, fetch}, {"--live-test-stemmi", 6, 2, tell}};

}  // namespace
