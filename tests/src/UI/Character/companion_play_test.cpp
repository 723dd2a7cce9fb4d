// A companion in the village, from his name to his first blessing. Leaves pictures in build/pictures, as companion_...
#include "src/Chat/locale_client.h"
#include "src/UI/Character/companion_name_ui.h"
#include "src/World/Actors/entity.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"

namespace {

// Plays against a running server: a companion is named, called and followed to another map. Steps
// that need the server's answer wait with until(), as the answer comes some frames later. At the
// end the list of mistakes must be empty.
class CompanionPlayTest : public ClientTest {
protected:
    CompanionPlayTest() { enter_game(); }
    // Finds him by the name given at creation; null while he is not among the entities.
    const Entity* companion() const {
        for (const auto* other : gc.world_manager->entities())
            if (other->entity_name == "Sella") return other;
        return nullptr;
    }
};

TEST_F(CompanionPlayTest, HeIsNamedCalledAndBlesses) {
    gc.network_manager.send_chat("/companion");
    until([&] { return is_shown(gc.companion_name_ui); });
    gc.companion_name_ui->prova_crea("Sella", 1);
    until([&] { return gc.companion->exists; });
    the_tree.input.key({.key = Key::y});
    frame();
    press_button("+");
    press_button(LocaleClient::interfaccia("TEKRO_BUFF_BUTTON_SUMMON"));
    // Null is checked first. A skill that is ready only later has just been used, which is the
    // first blessing.
    until([&] { return companion() && gc.companion->skills[0].ready_at > now(); });
    look("companion_in_the_village");

    warp("map_b2");
    until([&] { return companion(); });
    EXPECT_TRUE(gc.companion->summoned) << "he comes along";
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
