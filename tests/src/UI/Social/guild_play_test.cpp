// A player founds a guild, and a neighbour whom he invites joins it: through the whole client and the service.
#include "practice/service/neighbours/neighbour.h"
#include "src/Client/Play/targeting.h"
#include "src/Network/network_manager.h"
#include "src/UI/Social/guild_name_dialog.h"
#include "src/UI/Social/guild_ui.h"
#include "src/World/Actors/etichetta_nome.h"
#include "src/World/Player/player.h"
#include "tests/kit/client_test.h"

namespace {

// The name on the sign above the actor's head, or an empty text when there is no such sign.
std::string guild_over(const Actor& actor) {
    const auto* sign = actor.name_label->child<EtichettaGilda>();
    return sign ? sign->nome_gilda : "";
}

TEST_F(ClientTest, APlayerFoundsAGuildAndANeighbourJoinsIt) {
    // Runa lives in the service's own world and connects by herself, so her arrival has to be
    // waited for later on.
    auto& runa = root.add<practice::Neighbour>(service->world, "Runa");
    runa.connect_to_server();
    enter_game();
    gc.network_manager.send_chat("/found_guild");
    // The dialog may not exist yet, so the pointer is tested before it is used.
    until([&] { return gc.guild_name_ui && gc.guild_name_ui->visible; });
    gc.guild_name_ui->campo->text = "Wolves";
    press_button("OK");
    // The guild's data and the sign over the head are two separate results, and both must have
    // arrived.
    until([&] { return gc.guild.sono_capo() && guild_over(*gc.player()) == "Wolves"; });
    the_tree.input.key({.key = Key::g});
    frame();
    EXPECT_TRUE(gc.guild_ui->visible);

    // Being in the game is not enough: this client must also know her by her vid before she can be
    // selected.
    until([&] { return runa.in_game() && gc.other(service->player("Runa").vid); });
    const u32 vid = service->player("Runa").vid;
    gc.targets.select(vid);
    // Builds the menu anew at each call, because its entries depend on who is in the guild at that
    // moment. Without the entry it returns an empty function, which counts as false.
    const auto invite = [&]() -> std::function<void()> {
        for (const TargetMenuEntry& entry : gc.targets.aggiorna_menu_bersaglio())
            if (entry.key == "TARGET_MENU_INVITE_GUILD") return entry.action;
        return {};
    };
    ASSERT_TRUE(invite());
    // The first pair of brackets fetches the entry's action, the second runs it.
    invite()();
    until([&] { return gc.guild->members.size() == 2 && guild_over(*gc.other(vid)) == "Wolves"; });
    EXPECT_FALSE(invite()) << "she is one already";
    EXPECT_TRUE(gc.guild->online.contains(gc.guild->member("Runa")->pid));
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
