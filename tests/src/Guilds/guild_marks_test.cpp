// From a picture that one player has painted to the head under which another one sees it.
#include "src/Guilds/guild_marks.h"

#include "engine/net/packet_writer.h"
#include "src/Guilds/guerra_gilda.h"
#include "src/Guilds/guild_mark_uploader.h"
#include "src/Guilds/guild_picture_upload.h"
#include "src/UI/Social/guild_war_board.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/player.h"
#include "tests/kit/client_test.h"

using namespace practice;

namespace {

// As paint programs save it: 24 bits, the lowest row first.
Bytes bitmap_of_one_color(u32 width, u32 height, std::array<u8, 3> blue_green_red) {
    Bytes pixels;
    for (u32 i = 0; i < width * height; ++i) append(pixels, blue_green_red);
    return packet_of(
        std::array<u8, 2>{'B', 'M'},
        u32(54 + pixels.size()),
        u32(0),
        u32(54),
        u32(40),
        width,
        height,
        u16(1),
        u16(24),
        zeros<24>,
        pixels
    );
}

class GuildMarksTest : public ClientTest {
protected:
    Guild* guild_of(const std::string& name) { return service->guilds.of(service->player(name).character); }
    static const Sprite3D* mark_over(const ::Actor* actor) {
        const auto* mark = actor ? actor->descendant<Sprite3D>("GuildMark") : nullptr;
        return mark && mark->visible && mark->picture ? mark : nullptr;
    }
};

TEST_F(GuildMarksTest, AMarkShowsOverTheHeadsOfAllMembers) {
    Client& selma = log_in("guest2", 0);
    selma.send_answer_make_guild("Wolves");
    until([&] { return guild_of("Selma"); });
    auto& uploader = root.add<GuildMarkUploader>(selma);
    uploader.avvia(GuildPicture::stemma, guild_of("Selma")->id, Bytes(768, 200));
    until([&] { return !guild_of("Selma")->mark.empty(); });

    enter_game();
    until([&] { return mark_over(gc.actor(service->player("Selma").vid)); });
    EXPECT_FALSE(mark_over(gc.player()));

    // He founds one himself, and gives it a mark from his paint program.
    gc.network_manager.send_answer_make_guild("Ravens");
    until([&] { return gc.guild->info.guild_id != 0; });
    gc.guild_wars.inizia(gc.guild->info.guild_id, guild_of("Selma")->id);
    user_data.write("raven.bmp", as_text(bitmap_of_one_color(16, 12, {0, 102, 255})));
    EXPECT_EQ(carica_immagine_file(gc, GuildPicture::stemma, user_data.absolute("raven.bmp"), false), "");
    until([&] { return mark_over(gc.player()); });
    const Image mark = gc.guild_marks.atlas().mark_of(gc.guild->info.guild_id);
    EXPECT_EQ(mark.part(0, 0, 1, 1).bytes, (Bytes{255, 102, 0, 255}));
    const Picture beside_the_score = *gc.ui_container.descendant<GuildWarBoard>()->descendant<PictureBox>()->picture;
    EXPECT_EQ(beside_the_score, gc.guild_marks.picture(gc.guild->info.guild_id)) << "the war began before";

    // Nobody else's guild takes a picture whose master is away.
    uploader.avvia(GuildPicture::stemma, service->guilds.named("Old Oars")->id, Bytes(768, 200));
    until([&] { return !mistakes().empty(); });
    EXPECT_TRUE(mistakes().back().ends_with("whose master isn't here"));

    const std::string folder = user_data.folder;  // it may be called "raven.jpg" as well
    EXPECT_EQ(carica_immagine_file(gc, GuildPicture::stemma, folder, false), "GUILDMARK_UPLOADER_ERROR_FILE_FORMAT");
}

}  // namespace
