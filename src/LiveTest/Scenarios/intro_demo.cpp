// Shows the screens between the login and the world by itself, at a pace at which one can follow: the kingdoms, the
// creation of a character where the account has none, and the way into the game. Once in a run.
//
//     quenmar-world --intro-demo                  // a male sura, named VelmoDemo
//     quenmar-world --intro-demo=Mirela:3:d       // a class from 0 to 3; "d" for a woman
//     quenmar-world --intro-demo=view             // only looks around in the creation
#include <algorithm>

#include "engine/platform/platform.h"
#include "engine/text/split.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/empire_select_ui.h"

namespace {

constexpr std::string_view OPTION = "--intro-demo";
constexpr double PAUSA = 4.5;  // seconds on each step
constexpr double A_SCREEN_OPENS = 1;

template <class... Values> void tell(std::string_view pattern, const Values&... values) {
    log_line("[INTRODEMO] %s", fill_text(pattern, values...));
}

// It lies at the root of the tree, which outlasts this node, so a second IntroDemo in the same run
// finds it and does nothing.
struct DemoShown {};  // a note of the tree

}  // namespace

// entered() starts play(), which awaits the other tasks one after another, so the steps never
// overlap. They call the handlers of the screens directly and check after a wait whether the next
// window is there.
class IntroDemo : public Node {
public:
    explicit IntroDemo(GameClient& game_client) : Node("IntroDemo"), gc(game_client) {}

private:
    void entered() override {
        if (tree().root().notes.get<DemoShown>()) return;
        tree().root().notes.set(DemoShown());
        read_options();
        play();
    }
    void read_options();
    Task play();
    Task look_around();
    Task create();
    Task choose_kingdom(int kingdom);
    bool has_characters() const;

    GameClient& gc;
    std::string _name = "VelmoDemo";
    int _class = 2;
    bool _woman = false;
};

void IntroDemo::read_options() {
    const auto wanted = [](const std::string& argument) { return argument.starts_with(OPTION); };
    const std::string& given = *std::ranges::find_if(platform.arguments, wanted);
    // Skips the option and its "=": "--intro-demo" has 12 characters, so "--intro-demo=Mirela:3:d"
    // is cut at 13 and leaves "Mirela:3:d". The bare option is only 12 long; min() then cuts at 12
    // and gives an empty text instead of letting substr() throw.
    const std::string options = given.substr(std::min(given.size(), OPTION.size() + 1));
    const std::vector<std::string_view> fields = split(options, ':');
    if (!fields[0].empty()) _name = fields[0];
    if (fields.size() > 1) _class = std::clamp(Json(fields[1]).as(0), 0, 4);
    if (fields.size() > 2) _woman = fields[2] == "d";
}

bool IntroDemo::has_characters() const {
    return std::ranges::any_of(gc.char_select_ui->character_slots, [](const auto& slot) { return slot != nullptr; });
}

// An account that already has a character skips the creation and goes in after one pause. The last
// two lines follow every branch, unless create() has freed this node.
Task IntroDemo::play() {
    co_await seconds(PAUSA);
    if (_name == "view") co_await look_around();
    else if (!has_characters()) co_await create();
    tell("entro nel mondo");
    gc.char_select_ui->_on_select_pressed();
}

// Ends with a wait for the creation window to open, so callers can test char_create_ui straight
// afterwards.
Task IntroDemo::choose_kingdom(int kingdom) {
    gc.empire_ui->_seleziona(kingdom);
    co_await seconds(PAUSA);
    gc.empire_ui->_su_scegli();
    co_await seconds(A_SCREEN_OPENS);
}

Task IntroDemo::create() {
    constexpr double AT_MOST = 15, LOOKS_EVERY = 0.5;
    tell("nessun PG: apro la creazione");
    gc.char_select_ui->_on_create_pressed();
    co_await seconds(A_SCREEN_OPENS);
    // The kingdom is chosen only if its screen has come up; otherwise the creation window is
    // expected at once.
    if (gc.empire_ui) {
        tell("fase regno");
        co_await seconds(PAUSA);
        co_await choose_kingdom(2);
    }
    if (!gc.char_create_ui) {
        tell("ERRORE: finestra di creazione non aperta");
        free();  // so the way into the world ends here, too
        co_return;
    }
    gc.char_create_ui->_select_job(_class);
    gc.char_create_ui->_select_sex(_woman);
    co_await seconds(PAUSA);
    gc.char_create_ui->write_name(_name);
    co_await seconds(1.5);
    tell("creo %s classe %d donna=%s", _name, _class, _woman);
    gc.char_create_ui->_on_confirm();
    // Looks up to 30 times, half a second apart, and stops early once a slot is filled. play()
    // comes here only when all slots were empty, so a filled one is the new character. Running out
    // of time is no error here: the slots are told as they are.
    for (double waited = 0; waited < AT_MOST && !has_characters(); waited += LOOKS_EVERY) co_await seconds(LOOKS_EVERY);

    std::vector<std::string> names;
    for (const auto& slot : gc.char_select_ui->character_slots) names.push_back(slot ? slot->name : "-");
    tell("dopo creazione: %s", Json(names).to_text());
    co_await seconds(PAUSA + 2);
}

Task IntroDemo::look_around() {
    constexpr std::pair<int, bool> LOOKS[] = {{0, false}, {1, true}, {3, true}, {2, false}};
    tell("view: apro la creazione");
    gc.char_select_ui->_on_create_pressed();
    co_await seconds(A_SCREEN_OPENS);
    if (gc.empire_ui) co_await choose_kingdom(3);
    if (!gc.char_create_ui) co_return;
    for (const auto& [job, woman] : LOOKS) {
        gc.char_create_ui->_select_job(job);
        gc.char_create_ui->_select_sex(woman);
        tell("view: classe %d donna=%s", job, woman);
        co_await seconds(PAUSA);
    }
    gc.char_create_ui->_on_cancel();
    co_await seconds(PAUSA);
    // The question about deleting needs a character in the first slot. It is only shown and closed
    // again, never confirmed.
    if (gc.char_select_ui->character_slots.empty() || !gc.char_select_ui->character_slots[0]) co_return;
    gc.char_select_ui->_show_delete_confirm(0);
    co_await seconds(PAUSA);
    gc.char_select_ui->_chiudi_conferma();
}

template MadeScenario made<IntroDemo>(GameClient& gc);
