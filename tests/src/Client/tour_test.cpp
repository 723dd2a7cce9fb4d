// Walks through all screens before the game and leaves their pictures in build/pictures, as tour_...
#include "src/Chat/testi_gioco.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/empire_select_ui.h"
#include "src/UI/Intro/login_ui.h"
#include "tests/kit/client_test.h"

namespace {

// Goes the same way once per language. The order matters: a refused login, then an account that
// still has to pick a kingdom, then one that can enter the world and lose its connection.
class TourTest : public ClientTest {
protected:
    void show(const std::string& name) {
        pass(0.5);
        // The counter runs on across languages. With seven pictures a round, the first is
        // tour_en_1_login and the second language begins at tour_ae_8_login.
        look(fill_text("tour_%s_%d_%s", ::service<Locale>()->get_locale(), ++_count, name));
    }

private:
    int _count = 0;
};

TEST_F(TourTest, BeforeTheGame) {
    for (const char* language : {"en", "ae"}) {
        ::service<Locale>()->set_locale(language);
        gc.screens._on_logout();
        show("login");
        type("newcomer", "wrong");
        until([&] { return !gc.login_ui->is_connecting; });
        show("refused");

        type("newcomer", "newcomer");
        until([&] { return gc.empire_ui; });
        show("kingdoms");
        gc.empire_ui->scelto.emit(2);
        press_button(interfaccia("SELECT_CREATE"));
        // The press may lead back to the kingdoms, so the choice is repeated if that screen is
        // there.
        if (gc.empire_ui) gc.empire_ui->scelto.emit(2);
        show("creation");
        gc.screens._on_logout();

        log_in("guest", "guest");
        show("selection");
        press_button(interfaccia("AMBRA_START"));
        until([&] { return gc.is_in_game; });
        show("loading");
        arvid().line.hang_up();
        until([&] { return gc.login_ui; });
        show("connection_lost");
        // Without this the newcomer would keep his kingdom, and the next language would wait in
        // vain for the kingdoms.
        service->account("newcomer")->kingdom = 0;
    }
}

}  // namespace
