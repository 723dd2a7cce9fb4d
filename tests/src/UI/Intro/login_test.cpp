// Without the game's content, every text is its key.
#include "engine/files/settings.h"
#include "src/Network/network_manager.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/login_ui.h"
#include "tests/kit/user_data_test.h"

namespace {

// Works the login screen by its own fields and buttons and checks which requests leave it, what
// its status says and which accounts it remembers. The handler writes each request down as
// "name:password"; the test then plays the server and calls the success or failure method itself.
// A new screen in the same tree stands for a logout, while emptying the root's notes first stands
// for a new start of the program. The settings file outlives both, so remembered names carry over
// within a test.
class LoginTest : public UserDataTest {
protected:
    LoginTest() {
        the_tree.add_services<Locale>();
        show_login();
    }
    void show_login() {
        // The reference is empty on the first call, which comes from the constructor. Later the
        // old screen has to go first, or two of them would share the layer.
        if (login) login->free();
        login = layer.add<LoginUI>(session);
        // Each screen has its own signal, so the handler is connected anew; the requests
        // themselves are kept, and tests count them across logouts and restarts.
        login->login_requested.connect(login, [this](const std::string& name, const std::string& password) {
            requests.push_back(name + ":" + password);
        });
        frame();
    }
    void start_again() {  // the whole program
        root.notes = {};
        show_login();
    }
    void try_login(const std::string& name, const std::string& password) {
        field("UsernameInput").text = name;
        field("PasswordInput").text = password;
        login->descendant<Button>("LoginButton")->press();
    }
    LineEdit& field(std::string_view name) { return *login->descendant<LineEdit>(name); }
    std::string status() { return login->descendant<Label>("StatusLabel")->text; }
    // Opens the file anew at each call, so it shows what was really written and not what the
    // screen holds in memory. A missing entry gives an empty list.
    std::vector<std::string> saved() {
        return Settings("intro_account.cfg").value("login", "account").as(std::vector<std::string>());
    }

    // Members are initialised before the constructor's body runs, so show_login() finds the
    // session and the layer in place.
    NetworkManager& session = root.add<NetworkManager>();
    Layer& layer = root.add<Layer>(1);
    Ref<LoginUI> login;
    std::vector<std::string> requests;
};

TEST_F(LoginTest, TellsOnlyWhatCanBeALogin) {
    try_login("  ", "secret");
    EXPECT_EQ(status(), "LOGIN_INSERT_USERNAME");
    try_login("ada", "");
    EXPECT_EQ(status(), "LOGIN_INSERT_PASSWORD");
    EXPECT_TRUE(requests.empty());

    // Blanks around the name are cut off, but a password keeps its own: " ada " and " se cret "
    // leave as "ada: se cret ".
    try_login(" ada ", " se cret ");
    EXPECT_EQ(requests, std::vector<std::string>({"ada: se cret "}));
    EXPECT_EQ(status(), "LOGIN_CONNECTING");
    try_login("ada", "again");  // while the first one is on its way
    EXPECT_EQ(requests.size(), 1);
}

TEST_F(LoginTest, AfterAFailureThereIsAnotherTry) {
    screen.focus = &field("PasswordInput");
    try_login("ada", "1");
    login->on_login_failed("WRONGPWD");
    EXPECT_TRUE(platform.keyboard) << "he types on";
    // The rejected password is still "1" here; typing has to replace it, or the field would hold
    // "1right".
    the_tree.input.text("right");
    EXPECT_EQ(*field("PasswordInput").text, "right") << "and not behind the wrong one";
    EXPECT_EQ(status(), "LOGIN_FAIL_GENERIC (WRONGPWD)");  // it has no text of its own here
    // The server's code is looked up behind "LOGIN_FAIL_". FULL now has a text there, while
    // WRONGPWD had none and was shown in brackets after the general one.
    service<Locale>()->translations["it"]["LOGIN_FAIL_FULL"] = "Il server è pieno";
    try_login("ada", "2");
    login->on_login_failed("FULL");
    EXPECT_EQ(status(), "Il server è pieno");
    try_login("ada", "3");
    // The reason is put straight behind the text, so it brings its own colon.
    login->on_connection_failed(": no route");
    EXPECT_EQ(status(), "LOGIN_CONNECTION_FAILED: no route");
    EXPECT_FALSE(login->is_connecting);
    EXPECT_EQ(requests.size(), 3);
    EXPECT_EQ(screen.focus, &field("PasswordInput")) << "he types the next one at once";
}

TEST_F(LoginTest, RemembersTheLastFourWhoGotIn) {
    try_login("refused", "x");
    login->on_login_failed("NOID");
    // After di the list is di, cy, bo, ada. The second ada only moves to the front, and ed then
    // pushes out bo, the oldest, which leaves ed, ada, di, cy. The refused name never got in.
    for (const char* name : {"ada", "bo", "cy", "di", "ada", "ed"}) {
        // A press sends nothing while a login is under way, so each round has to end the one
        // before.
        login->set_connecting(false);
        try_login(name, "x");
        login->on_login_success();
    }
    EXPECT_EQ(saved(), std::vector<std::string>({"ed", "ada", "di", "cy"}));

    login->descendant<Control>("ColonnaAccount")->child<Button>()->press();  // don't remember
    login->set_connecting(false);
    try_login("secret", "x");
    login->on_login_success();
    EXPECT_EQ(saved().front(), "ed");

    show_login();
    EXPECT_EQ(*field("UsernameInput").text, "ed");
    EXPECT_EQ(screen.focus, &field("PasswordInput"));
    field("PasswordInput").text = "of ed";
    login->descendant<Control>("ColonnaAccount")->descendant<Button>()->press();
    EXPECT_EQ(*field("PasswordInput").text, "");
    for (Button* button : login->descendants<Button>())
        if (*button->text == "X") button->press();
    EXPECT_TRUE(saved().empty());
}

TEST_F(LoginTest, AnotherClientsAccountsStay) {
    // Written while the screen is already open: a success must add to what the file holds now, not
    // to what was read at the start.
    Settings file("intro_account.cfg");
    file.set("login", "account", std::vector<std::string>{"bo", "cy"});
    file.save();
    try_login("ada", "x");
    login->on_login_success();
    EXPECT_EQ(saved(), std::vector<std::string>({"ada", "bo", "cy"}));
}

TEST_F(LoginTest, TheCommandLineLogsIn) {
    // Only the first colon divides, so the name is "ada" and the password "a:b".
    platform.arguments = {"--intro-login=ada:a:b"};
    start_again();
    // Nothing is sent after 3.5 s, but it is by 4 s, which leaves the player time to step in.
    pass(3.5);
    EXPECT_TRUE(requests.empty());
    pass(0.5);
    EXPECT_EQ(requests, std::vector<std::string>({"ada:a:b"}));

    show_login();  // he has logged out
    pass(5);
    EXPECT_EQ(*field("PasswordInput").text, "a:b");
    EXPECT_EQ(requests.size(), 1);
    // Without a colon there is no password, and so no request.
    platform.arguments = {"--intro-login=ada"};
    start_again();
    pass(5);
    EXPECT_EQ(requests.size(), 1);
}

TEST_F(LoginTest, AGuestIsLoggedInAtEveryStartAfterTheFirst) {
    platform.arguments = {"--guest-login=guest:guest"};
    start_again();
    pass(60);
    EXPECT_TRUE(requests.empty());
    EXPECT_EQ(*field("PasswordInput").text, "guest");

    login->descendant<Button>("Lenguaje_en")->press();
    // Enter says yes to the question that the language button has opened.
    the_tree.input.key({.key = Key::enter, .pressed = true});
    EXPECT_EQ(service<Locale>()->get_locale(), "en");
    show_login();
    pass(60);
    EXPECT_TRUE(requests.empty()) << "a newcomer may have an account of his own";

    login->descendant<Button>("LoginButton")->press();
    login->on_login_success();
    show_login();  // he has logged out
    pass(60);
    EXPECT_EQ(requests.size(), 1);

    // The guest before has got in once, so this start counts as a later one and logs in the new
    // name within 5 s.
    platform.arguments = {"--guest-login=guest2:guest"};  // the other one still plays
    start_again();
    pass(5);
    EXPECT_EQ(requests, std::vector<std::string>({"guest:guest", "guest2:guest"}));
}

TEST_F(LoginTest, NoGuestTakesThePlaceOfSomebodyElse) {
    platform.arguments = {"--guest-login=guest:guest"};
    try_login("guest", "guest");
    login->on_login_success();
    start_again();
    // This start would log the guest in by itself; the open question holds it back.
    login->descendant<Button>("Lenguaje_de")->press();
    pass(60);
    EXPECT_EQ(requests.size(), 1) << "while he is asked for his language";
    start_again();
    try_login("guest", "guest");
    login->on_login_failed("FULL");
    pass(60);
    EXPECT_EQ(requests.size(), 2) << "after a try of his own";

    // The last one to get in is now ada, so the next start leaves the guest out and offers her
    // name.
    try_login("ada", "x");
    login->on_login_success();
    start_again();
    pass(60);
    EXPECT_EQ(requests.size(), 3);
    EXPECT_EQ(*field("UsernameInput").text, "ada");
}

TEST_F(LoginTest, TheReentryHidesTheBoardAndCanBeCancelled) {
    int cancelled = 0;
    const Callback<> cancel(login, [&] { ++cancelled; });
    const Control& board = *login->descendant<Control>("LoginBoard");
    login->mostra_rientro("in 3 s", cancel);
    login->mostra_rientro("in 2 s", cancel);
    EXPECT_EQ(login->testo_rientro(), "in 2 s");
    EXPECT_FALSE(board.visible);
    the_tree.input.key({.key = Key::space});  // meant for a beast
    EXPECT_EQ(login->testo_rientro(), "in 2 s");
    // Closing it from the program isn't a cancel: the count stays 0 until the button is pressed.
    login->chiudi_rientro();
    EXPECT_TRUE(screen.keeps_keys());
    EXPECT_EQ(login->testo_rientro(), "");
    EXPECT_TRUE(board.visible);
    EXPECT_EQ(cancelled, 0);

    login->mostra_rientro("in 1 s", cancel);
    login->descendant<Button>("Ok")->press();
    EXPECT_EQ(cancelled, 1);
    EXPECT_TRUE(board.visible);
}

TEST_F(LoginTest, AnotherLanguageStartsTheGameAgain) {
    int reloads = 0;
    login->reload_requested.connect(login, [&] { ++reloads; });
    login->descendant<Button>("Lenguaje_it")->press();  // the present one
    EXPECT_FALSE(login->descendant("ConfermaLingua"));
    // The numbers are places in the question's row of buttons. No comes first and must change
    // nothing, so that two rounds give one reload.
    for (const size_t answer : {1, 0}) {  // no, yes
        login->descendant<Button>("Lenguaje_de")->press();
        login->descendant("ConfermaLingua")->descendants<Button>()[answer]->press();
        EXPECT_FALSE(login->descendant("ConfermaLingua"));
    }
    EXPECT_EQ(service<Locale>()->get_locale(), "de");
    EXPECT_EQ(reloads, 1);
}

TEST_F(LoginTest, APhonesKeyboardLiftsTheBoard) {
    platform.mobile = true;
    const Control& password = field("PasswordInput");
    screen.focus = &field("PasswordInput");
    frame();
    const float before = password.on_screen().y;
    platform.keyboard_height = 400;
    frame();
    frame();
    // The field's lower edge ends 12 above the keyboard: 720 - 400 - 12 = 308.
    EXPECT_NEAR(password.on_screen(password.size()).y, 720 - 400 - 12, 1);
    platform.keyboard_height = 0;
    frame();
    frame();
    EXPECT_EQ(password.on_screen().y, before);
}

}  // namespace
