/*
 * Plays the client from a test by filling in its fields and clicking its buttons, then waits until
 * the client shows the state that was asked for. The steps build on each other: log_in() sends the
 * form through type(), and enter_game() logs in and presses the start button. Waiting for the
 * world goes through playing(), for entering as for warping.
 */
#include "tests/kit/client_test.h"

#include "src/Chat/testi_gioco.h"
#include "src/Services/asset_registry.h"
#include "src/Services/locale.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/login_ui.h"
#include "src/World/Actors/modelli_client.h"
#include "src/World/Ground/map_manager.h"
#include "tests/kit/find_button.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/test_window.h"

ClientTest::ClientTest() {
    open_test_window();  // the figures of the selection are drawn
    screen.size = {1280, 720};
    // The services have to be in the tree before the next line looks one of them up.
    the_tree.add_services<Locale, AssetRegistry>();
    ::service<AssetRegistry>()->client_model_of_mob = ModelliClient::percorso;
}

void ClientTest::type(const std::string& name, const std::string& password) {
    // A failed assertion leaves only this method, so log_in() still goes on to its wait.
    ASSERT_TRUE(gc.login_ui);
    gc.login_ui->descendant<LineEdit>("UsernameInput")->text = name;
    gc.login_ui->descendant<LineEdit>("PasswordInput")->text = password;
    press_button("LoginButton");
}

void ClientTest::log_in(const std::string& name, const std::string& password) {
    type(name, password);
    until([&] { return gc.char_select_ui && !gc.char_select_ui->character_slots.empty(); });
}

void ClientTest::enter_game() {
    log_in("guest", "guest");
    press_button(interfaccia("AMBRA_START"));
    until([&] { return playing(); });
}

void ClientTest::warp(const std::string& map) {
    arvid().warp(map);
    until([&] { return playing(map); });
}

bool ClientTest::playing(const std::string& map) const {
    // Being in the game is not enough: the loading overlay must be gone as well.
    return gc.is_in_game && !gc.loading_overlay->visible && (map.empty() || gc.map_manager.current_map == map);
}

void ClientTest::press_button(std::string_view name_or_text) {
    frame();
    const Button* button = find_button(gc.ui_container, name_or_text);
    ASSERT_TRUE(button) << "no button " << name_or_text;
    click(*button);
}

void ClientTest::write(const std::string& text) {
    gc.game_hud->chat->begin_to_write();
    the_tree.input.text(text);
    the_tree.input.key({.key = Key::enter});
}

void ClientTest::look(const std::string& name) {
    drawn_screen();  // asks for the pictures
    wait_for_pictures();
    frame();
    const Image image = drawn_screen();
    // Only notes the failure and goes on, so that an empty picture is kept too and can be looked
    // at.
    EXPECT_FALSE(image.all_transparent());
    keep_picture(name, image);
}

// Gives an empty text when there is no login screen, so it can be asked at any time.
std::string ClientTest::login_status() const {
    return gc.login_ui ? std::string(*gc.login_ui->descendant<Label>("StatusLabel")->text) : "";
}
