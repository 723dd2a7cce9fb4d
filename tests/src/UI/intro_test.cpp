// The screens before the game.
#include "engine/files/resources.h"
#include "src/Network/network_manager.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/empire_select_ui.h"
#include "src/UI/Intro/login_ui.h"
#include "tests/kit/picture_test.h"

namespace {

// Draws the screens before the game in several languages and window sizes and compares each with a
// stored picture. A test sets the locale and whatever the session should remember, adds one screen
// to the layer, and calls show() for each size. The locale and the session are set before the
// screen is added, so that it is built with them.
class IntroPictures : public PictureTest {
protected:
    IntroPictures() {
        resources.mount("practice/content");
        resources.mount("/tmp/intro/content");
        the_tree.add_services<Locale>();
    }
    // The first draw makes the screen ask for its pictures. Only after they have arrived and
    // another frame has passed is it compared, or the result would depend on how fast they load.
    void show(const std::string& name, Vec2 size, float scale = 1) {
        screen.size = size;
        frame();
        draw(scale);
        wait_for_pictures();
        frame();
        expect_picture(name, scale);
    }
    NetworkManager& session = root.add<NetworkManager>();
};

TEST_F(IntroPictures, Login) {
    // Written before the window is added, so the accounts are there when it is built. The names
    // hold letters outside ASCII, which the font has to draw.
    user_data.write("intro_account.cfg", "[login]\naccount=[\"Mirabelle\", \"Şahin_Łucja\", \"Ștefan88\"]\n");
    service<Locale>()->set_locale("en");
    layer.add<LoginUI>(session);
    show("login", {1280, 720});
    show("login_phone", {1600, 720}, 1.5f);
    show("login_small", {1024, 600});
}
TEST_F(IntroPictures, LoginAe) {
    service<Locale>()->set_locale("ae");
    auto& login = layer.add<LoginUI>(session);
    login.on_login_failed("WRONGPWD");
    show("login_ae", {1280, 720});
}
TEST_F(IntroPictures, LoginDe) {
    service<Locale>()->set_locale("de");
    auto& login = layer.add<LoginUI>(session);
    login.on_login_failed("AUTH_RESULT_3");
    show("login_de", {760, 720});
}

// Only name, job and level differ between the characters; the four other values are fixed, so that
// the pictures stay the same.
std::shared_ptr<CharacterSlotRecord> character(const std::string& name, int job, int level) {
    auto made = std::make_shared<CharacterSlotRecord>();
    made->name = name, made->job = job, made->level = level;
    made->st = 78, made->ht = 62, made->dx = 35, made->iq = 18;
    return made;
}
TEST_F(IntroPictures, Select) {
    service<Locale>()->set_locale("en");
    session.last_empire = 1;
    auto& select = layer.add<CharacterSelectUI>(session, "Mirabelle");
    // A null record stands for an empty slot, here both between characters and at the end.
    select.set_characters({character("Aldermar", 0, 47), character("Şirin", 1, 32), nullptr, character("Wojsława", 4, 18), nullptr});
    show("select", {1280, 720});
    show("select_phone", {1600, 720}, 1.5f);
    show("select_small", {1024, 600});
}
TEST_F(IntroPictures, SelectAe) {
    service<Locale>()->set_locale("ae");
    auto& select = layer.add<CharacterSelectUI>(session, "Mirabelle");
    // Taken before any characters are set, so the screen has to stand without a list. The list
    // after it has one entry instead of five.
    show("select_empty", {1280, 720});
    select.set_characters({character("Aldermar", 0, 47)});
    show("select_ae", {1280, 720});
}
TEST_F(IntroPictures, Create) {
    service<Locale>()->set_locale("de");
    session.last_empire = 2;
    layer.add<CharacterCreateUI>(session);
    show("create", {1280, 720});
    show("create_small", {1024, 600});
}
TEST_F(IntroPictures, Empire) {
    service<Locale>()->set_locale("pt");
    layer.add<EmpireSelectUI>();
    show("empire", {1280, 720});
    show("empire_phone", {1600, 720}, 1.5f);
    show("empire_small", {1024, 600});
}

}  // namespace
