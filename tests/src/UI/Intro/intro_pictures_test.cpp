// The screens before the game in all languages, with the practice world's pictures and texts. Nothing may be cut off.
// Some pictures are left in build/pictures, for people.
#include "engine/files/resources.h"
#include "practice/maker/texts.h"
#include "src/Chat/locale_client.h"
#include "src/Chat/testi_gioco.h"
#include "src/Network/network_manager.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/empire_select_ui.h"
#include "src/UI/Intro/login_ui.h"
#include "src/UI/Intro/pacchetti_ui.h"
#include "tests/kit/intro_kit.h"
#include "tests/kit/package_server.h"
#include "tests/kit/picture_test.h"

using namespace practice;

namespace {

class IntroPictures : public PictureTest {
protected:
    IntroPictures() {
        // The texts are written to their own folder first and then mounted beside the practice
        // content, so that the screens find both.
        put_texts(ContentFolder(_texts), "practice/texts");
        resources.mount("practice/content");
        resources.mount(_texts);
        the_tree.add_services<Locale>();
        // Names with letters beyond ASCII, which the font must have and which must fit into their
        // places.
        user_data.write("intro_account.cfg", "[login]\naccount=[\"Mirabelle\", \"Şahin_Łucja\", \"Ștefan88\"]\n");
        session.last_empire = 2;
    }
    ~IntroPictures() override {
        // The resources are shared by the tests, so both folders have to be taken out again.
        resources.unmount("practice/content");
        resources.unmount(_texts);
    }

    LoginUI& login() { return layer.add<LoginUI>(session); }
    CharacterSelectUI& selection() {
        auto& made = layer.add<CharacterSelectUI>(session, "Mirabelle");
        made.set_characters({character("Aldermar", 0, 47), character("Wojsława", 4, 8), character("Şirin", 1, 99)});
        return made;
    }

    // Compares the size each control wants for its content with the size the layout gave it. One
    // that got less would have its text cut off.
    static void expect_whole(const Control& shown) {
        // Sizes are rounded in the layout, so up to half a unit missing is no fault.
        constexpr float ROUNDING = 0.5f;
        for (const Control* control : shown.descendants<Control>()) {
            // Hidden controls needn't have been laid out, and a picture is scaled to its place, so
            // it loses nothing when it gets less than it wants.
            if (!control->visible_in_tree() || dynamic_cast<const PictureBox*>(control)) continue;
            const Vec2 wanted = control->wanted_size(), got = control->size();
            const auto* text = dynamic_cast<const Label*>(control);
            const auto* button = dynamic_cast<const Button*>(control);
            // Names the control in the failure by its text if it has one, otherwise by its kind
            // and name.
            const std::string what = text ? *text->text : button ? *button->text : control->kind() + control->name;
            EXPECT_TRUE(wanted.x <= got.x + ROUNDING && wanted.y <= got.y + ROUNDING)
                << LocaleClient::lingua() << " " << screen.size.x << ": '" << what << "' wants " << wanted.x << " x "
                << wanted.y << ", has " << got.x << " x " << got.y;
        }
    }
    void keep(const std::string& name, float scale = 1) {
        // The second lets opening movements come to rest. The first drawing then asks for the
        // pictures, which load in the meantime; only after waiting for them and one more frame is
        // the drawing made that is kept.
        pass(1);
        draw(scale);
        wait_for_pictures();
        frame();
        keep_picture("intro_" + name, draw(scale));
    }

    NetworkManager& session = root.add<NetworkManager>();
    Pacchetti& packages = root.add<Pacchetti>();

    const std::string _texts = user_data.absolute("texts");
};

TEST_F(IntroPictures, NothingIsCutOffInAnyLanguage) {
    for (const Language& language : LANGUAGES) {
        service<Locale>()->set_locale(std::string(language.code));
        for (const float width : {1280, 1600}) {
            screen.size = {width, 720};
            const auto try_out = [&](Control& shown) {
                frame();
                expect_whole(shown);
                // Frees the screen at once, so that each is laid out alone and none covers or
                // pushes the next.
                shown.free();
            };
            try_out(login());
            try_out(selection());
            try_out(layer.add<CharacterCreateUI>(session));
            try_out(layer.add<EmpireSelectUI>());
            try_out(layer.add<PacchettiUI>(packages, false));
        }
    }
}

// What the player sees of an update: what there is to load, how it goes on, and a server that gives up.
// At the first start there is no other content than what the client ships.
TEST_F(IntroPictures, Updates) {
    resources.unmount("practice/content");
    resources.unmount(_texts);
    PackageServer server;
    // Large enough to be stopped in the middle: the server will hold after 12 of these 30 MiB.
    server.offer("mappe", pack_of("A.TXT", std::string(30 << 20, 'a')));
    server.offer("modelli", pack_of("B.TXT", std::string(3 << 20, 'b')));
    server.offer("suoni", pack_of("C.TXT", std::string(700'000, 'c')));
    // The address has to be known before the window is added, as that is where the questions to
    // the server begin.
    platform.arguments = {"--pacchetti-url=" + server.url()};
    user_data.make_folder("pacchetti");
    service<Locale>()->set_locale("en");
    PacchettiUI& updates = layer.add<PacchettiUI>(packages, false);
    bool completed = false;
    updates.completato.connect(&updates, [&] { completed = true; });
    Button& button = *updates.descendant<Button>("MainButton");
    // The loading runs in real time beside the frames, so each round also sleeps. After 20,000
    // rounds, at least 40 seconds, it gives up and the test fails instead of hanging.
    const auto until = [&](const std::function<bool()>& reached) {
        for (int i = 0; i < 20'000 && !reached(); ++i) frame(0.01), platform.sleep(0.002);
        EXPECT_TRUE(reached());
    };
    const auto press = [&] {
        // The button shows only when it is the player's turn, so waiting for it also means waiting
        // for the step before to end.
        until([&] { return is_shown(&button); });
        button.press();
    };
    until([&] { return is_shown(&button); });
    keep("updates_wanted");
    // Set before the press, since the loading starts with it. The wait below asks for 11 MiB, just
    // short of where the server holds.
    server.hold_at = 12 << 20;
    press();
    until([&] { return packages.stato().fatti >= (11 << 20); });
    platform.sleep(0.6);
    keep("updates_coming");
    server.hold_at = -1;
    // Pauses between attempts end at once and only report whether a stop was requested, so the
    // failure comes without the real waiting time.
    platform.stopped_within = [](const std::stop_token& stop, double) { return stop.stop_requested(); };
    server.put("modelli.pck", "damaged");
    until([&] { return is_shown(&button); });
    keep("updates_failed");
    server.offer("modelli", pack_of("B.TXT", std::string(3 << 20, 'b')));
    // Forgets the requests so far; the list below then holds only those of the second attempt.
    server.asked();
    press();
    until([&] { return completed; });
    // "damaged" has 7 bytes, so the loading first goes on from byte 7. That doesn't make a valid
    // package, and it is fetched again as a whole. The first package was complete and isn't asked
    // for again.
    EXPECT_EQ(server.asked(), (std::vector<std::string>{"modelli.pck 7-", "modelli.pck", "suoni.pck"}));
    EXPECT_TRUE(updates.contenuto_nuovo);
    EXPECT_FALSE(logged("there is no picture"));
}

TEST_F(IntroPictures, Desktop) {
    service<Locale>()->set_locale("en");
    login();
    keep("login");
    layer.children().back()->free();
    auto& chosen = selection();
    keep("selection");
    // The second button is the one that opens the deletion, so this depends on the order in which
    // the screen adds its buttons.
    chosen.descendants<Button>()[1]->press();
    keep("deletion");
    chosen.free();
    layer.add<CharacterCreateUI>(session);
    keep("creation");
    layer.children().back()->free();
    layer.add<EmpireSelectUI>();
    keep("kingdoms");
}

TEST_F(IntroPictures, Phone) {
    screen.size = {1600, 720};
    service<Locale>()->set_locale("ae");
    // The message of a failed login takes room as well, so it is part of the picture.
    login().on_login_failed("WRONGPWD");
    keep("login_phone", 0.75f);
    layer.children().back()->free();
    selection().mostra_messaggio(testo("SELECT_DELETED"));
    keep("selection_phone", 0.75f);
    layer.children().back()->free();
    layer.add<CharacterCreateUI>(session);
    keep("creation_phone", 0.75f);
    layer.children().back()->free();
    layer.add<EmpireSelectUI>();
    keep("kingdoms_phone", 0.75f);
}

}  // namespace
