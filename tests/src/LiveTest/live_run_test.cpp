// Whole runs of the live test against the practice service, in seconds instead of minutes.
#include "tests/kit/live_run_test.h"

#include "engine/data/image_files.h"
#include "engine/files/user_data.h"
#include "practice/service/neighbours/neighbour.h"
#include "src/Client/Entry/login_flow.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/game_client.h"
#include "src/Client/standing_windows.h"
#include "src/Client/window_ids.h"
#include "src/LiveTest/hands.h"
#include "src/LiveTest/text_faults.h"
#include "src/Network/guild_comandi.h"
#include "src/Rules/own_shop_prices.h"
#include "src/Services/locale.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Social/whisper_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

using Texts = std::vector<std::string>;

// The plain run: enter, warp to a meadow, find a beast, strike it and stay connected for the 60
// seconds asked for. The lines are awaited in the order in which the run comes to them; what may
// fall anywhere in between is looked up afterwards with logged().
TEST_F(LiveRunTest, PlaysToItsEndAndPasses) {
    start("guest", {"--live-test-seconds=60", "--live-test-pg", "--live-test-gm=warp 560 470"});
    play_until("in mappa: player vid=");
    play_until("comando GM");
    const Vec2 meadow = {560, 470};
    // One dog goes to each side, ten units away, at (570, 470), (560, 480), (550, 470) and (560,
    // 460), so one hidden target doesn't spoil the search.
    for (const Vec2& way : {Vec2(10, 0), Vec2(0, 10), Vec2(-10, 0), Vec2(0, -10)}) {  // trees may hide some
        practice::GameMap& map = service->map("map_a2");
        map.add_monster(STRAY_DOG, map.kind.place(meadow + way));
    }
    play_until("attacco vid=");
    play_until("HP bersaglio");
    play_until("disconnessioni=", 90);
    EXPECT_TRUE(logged("PASS tempo: connesso da 60s in mappa, disconnessioni=0, captcha visti=0"));
    EXPECT_TRUE(logged("PG FINE: 1 personaggi, bind orfani 0, errori PCModels 0"));
    EXPECT_TRUE(logged("chat inviata"));
    EXPECT_EQ(mistakes(), Texts());
}

// Each class strikes a beast, first on foot and then from the saddle.
TEST_F(LiveRunTest, MeasuresTheBlowsOfEveryClass) {
    // Four runs cover four races and, along with them, four ways to compare or measure, so a
    // failure may lie in either. The trace names the race.
    constexpr u32 DAGGER = 60, FAN = 140;
    struct Run {
        int race;
        u32 weapon;
        std::string compared, told;
    };
    // The last name is told_then because the loop also calls told(), which a variable of that name
    // would hide.
    for (const auto& [race, weapon, compared, told_then] : {
             Run{0, SWORD, "--live-test-costo-mob", "PROVA COSTO -> animazioni a ogni fotogramma"},
             Run{1, DAGGER, "--live-test-ab-mob", "PROVA AB -> VECCHIO"},
             Run{2, SWORD, "--live-test-ombre-alterna", "ombre del sole"},
             Run{3, FAN, "--live-test-foto-mob", "foto "},
         }) {
        SCOPED_TRACE(race);
        // Race and weapon are set on the service's side before the client starts, so that it meets
        // them on entering the map.
        arvid().race = race;
        arvid().bag.put(practice::Bag::worn(practice::WEAPON), {&service->world.items.at(weapon)});
        // The commands are sent one after the other. attendi is no command for the service but a
        // pause, and the row of them holds back ride until enough blows have been struck on foot.
        start(
            "guest",
            {"--live-test-seconds=30",
             "--live-test-fermo",
             "--live-test-colpi=spazio:101:5",
             "--live-test-vel-anim=5",
             compared,
             "--live-test-gm=warp 560 470|attendi|attendi|attendi|attendi|attendi|attendi|attendi|attendi|ride"}
        );
        play_until("comando GM: /warp");
        // Both waits are needed: just after the command the warp hasn't begun yet, and waiting
        // only for its end would succeed at once, on the old map.
        until([&] { return gc->network_manager._is_warping; });
        until([&] { return !gc->network_manager._is_warping; });
        practice::GameMap& map = service->map("map_a2");
        // Two units from the place where he lands.
        practice::Monster& dog = map.add_monster(STRAY_DOG, map.kind.place({560, 472}));
        practice::Player& player = service->player("Arvid");
        // Neither side may die during the measuring, so both get far more health than the blows
        // can take, and the maximum is raised along with it.
        for (int* health : {&dog.hp, &dog.most_hp, &player.hp, &player.most_hp}) *health = 100000;
        play_until("COLPI t=20s", 90);
        for (const std::string& line : log) {
            // The number stands right after the ten characters of "CG_ATTACK ". Lines without that
            // text are left alone.
            const size_t sent = line.find("CG_ATTACK ");
            if (sent != line.npos) EXPECT_GE(std::atoi(line.c_str() + sent + 10), 8) << line;
        }
        EXPECT_TRUE(logged("VELANIM cavalcatura"));
        EXPECT_TRUE(logged("COLPI " + told_then)) << told();
        play_until("disconnessioni=");
        EXPECT_TRUE(logged("PASS tempo")) << told();
        EXPECT_EQ(mistakes(), Texts());
        // Input belongs to the tree and not to the client. A run that ends in the middle of a blow
        // has to let go of the key, or the next one would begin with it held.
        gc->free();
        EXPECT_FALSE(the_tree.input.held("attack"));
        // The next turn waits for the same lines, which the old log would already contain.
        log.clear();
    }
}

// A lost connection must fail the run at once. It may not wait out its time and pass because
// nothing more went wrong.
TEST_F(LiveRunTest, FailsWhenTheServiceHangsUp) {
    start("guest", {});
    play_until("in mappa");
    pass(1);
    service->player("Arvid").line.hang_up();
    play_until("DISCONNESSO (1): Connection closed");
    play_until("FAIL: uscito dal gioco dopo");
}

// Two ways back from death: by default the run sends the command itself, with the option it
// presses the button in the window. Both must end with a living player on both sides.
TEST_F(LiveRunTest, RisesAgainByItselfAndByTheWindow) {
    for (const bool by_window : {false, true}) {
        start("guest", by_window ? Texts{"--live-test-riavvio-ui"} : Texts());
        play_until("in mappa");
        pass(6);
        service->player("Arvid").kill();
        play_until("PG morto (1), restart fra 12s; HP secondo il client");
        play_until(by_window ? "premo 'Ricomincia qui' (3." : "invio /restart_here");
        // The service revives him first and the client hears of it later, so each side is waited
        // for separately. Freeing the client in between would leave the second half untested.
        until([&] { return !service->player("Arvid").dead(); });
        until([&] { return !gc->network_manager.player_dead; });
        gc->free();
        log.clear();
    }
}

// A fresh account has neither kingdom nor character, so the run must go through both screens by
// itself.
TEST_F(LiveRunTest, MakesItsCharacterOnAFreshAccount) {
    // Some of the values are out of range on purpose. Of the slots 9 and 2, the second is used;
    // kingdom 7 ends as 3; race 5 stays. The name is built from the slot, hence VelmoProva2.
    start("newcomer", {"--live-test-slot=9", "--live-test-slot=2", "--live-test-impero=7", "--live-test-razza=5"});
    play_until("in mappa");
    const practice::Account& account = *service->account("newcomer");
    EXPECT_EQ(account.kingdom, 3);
    // Stops here if the slot is empty, since the next lines reach through it.
    ASSERT_TRUE(account.characters[2]);
    EXPECT_EQ(account.characters[2]->name, "VelmoProva2");
    EXPECT_EQ(account.characters[2]->race, 5);
    EXPECT_EQ(mistakes(), Texts());
}

// Many options in one run, where some depend on others: the sword 80 can only be put on after the
// item command has brought it, so the commands go first and the walk and the link come last.
TEST_F(LiveRunTest, DoesWhatItsOptionsAskFor) {
    start(
        "guest",
        {"--live-test-gm=warp 560 470|attendi|item 80|level 20",
         "--live-test-indossa=80",
         "--live-test-butta=0",
         "--live-test-cavalca",
         "--live-test-scendi=13",
         "--live-test-pk=2",
         "--live-test-mappa",
         "--live-test-etichette=noNpc",
         "--live-test-anim-pg",
         "--live-test-vai=570,470",
         "--live-test-link=401"}
    );
    play_until("arrivato a 570,470");
    play_until("LINK tocco -> tooltip visibile=true righe=[\"Pozione");
    practice::Player& arvid = service->player("Arvid");
    EXPECT_EQ(arvid.character.weapon()->kind->vnum, 80u);
    EXPECT_EQ(arvid.level, 20);
    EXPECT_EQ(arvid.character.pk_mode, 2);
    EXPECT_TRUE(logged("comando GM: /level 20"));
    // The pause in the list of commands must stay within the run and not go out as chat.
    EXPECT_FALSE(logged("/attendi"));
    EXPECT_TRUE(logged("modalita' PvP dopo la risposta del server: 2"));
    // Getting down uses the same /ride as getting up, so the line also notes that he was on
    // horseback when he pressed.
    EXPECT_TRUE(logged("premuto Cavalca per scendere (/ride); a cavallo=true"));
    EXPECT_TRUE(logged("npc=false proprio="));
    EXPECT_TRUE(logged("velmo='map_a2'"));
    // The link carries the item's number in hexadecimal: 401 = 1 * 256 + 9 * 16 + 1 = 0x191.
    EXPECT_TRUE(logged("LINK chat bbcode: [url=item:191:0:1:0:0:0:0:0:0:0:1:200][Pozione"));
}

// A captcha is left to a person, by way of two files: the run saves the picture, waits for an
// answer file, types in what it finds and deletes it. The test plays that person.
TEST_F(LiveRunTest, LeavesCaptchasToWhoeverWatches) {
    start("guest", {"--live-test-seconds=30", "--live-test-fermo", "--live-test-gm=captcha"});
    play_until("captcha mostrato: immagine in " + user_data.absolute("captcha_last.png"));
    EXPECT_TRUE(user_data.exists("captcha_last.png"));
    // Three digits with zeros in front, so 7 is written 007. The line end added below is what an
    // editor would leave, and it must not become part of the answer.
    const std::string answer = fill_text("%03d", *service->player("Arvid").asked_for);
    user_data.write("captcha_answer.txt", answer + "\n");
    play_until("risposta captcha dalla finestra: " + answer);
    // If the file stayed, the old answer would be given to the next captcha too.
    EXPECT_FALSE(user_data.exists("captcha_answer.txt"));
    play_until("captcha chiuso (risolto) alle ");
    play_until("captcha visti=2 risposto=true (alle ");
    EXPECT_FALSE(logged("bersaglio:"));  // he only stands
    EXPECT_EQ(mistakes(), Texts());
}

// Two kinds of measuring: on the spot in a crowd, with parts of the game switched off by turns,
// and then at a given place with a comparison. Both have to put back whatever they stopped.
TEST_F(LiveRunTest, MeasuresHowSmoothlyTheGameRuns) {
    start(
        "guest",
        {"--live-test-gm=market 20",
         "--live-test-prest=qui",
         "--live-test-prest-secondi=5",
         "--live-test-prest-ab",
         "--live-test-prest-tag=market"}
    );
    play_until("PREST ARRIVO dopo");
    play_until("PREST RIASSUNTO 0-5s fotogrammi=");
    play_until("PREST AB base2 draw=");
    play_until("PREST FINE");
    EXPECT_TRUE(logged("PREST CENSIMENTO char_type={")) << told();
    EXPECT_TRUE(logged("us_per_giro={\"process_intero\":")) << told();
    // The market command has filled the place, so the numbers above come from a crowd of at least
    // twenty and not from an empty field.
    EXPECT_GE(gc->world_manager->entities().size(), 20u);
    EXPECT_TRUE(gc->world_manager->entities()[0]->updating);  // all goes on as before
    gc->free();
    log.clear();

    start("guest", {"--live-test-prest=560 470", "--live-test-prest-secondi=5", "--live-test-prest-confronto"});
    play_until("PREST ARRIVO dopo");
    play_until("PREST CONFRONTO tutto: ");
    play_until("PREST FINE");
    // A comparison that left the tree paused would freeze everything after it.
    EXPECT_FALSE(the_tree.paused);
    EXPECT_EQ(mistakes(), Texts()) << told();
}

TEST_F(LiveRunTest, ToursTheMaps) {
    // The list allows comments, empty lines and several spaces. After the two numbers a note may
    // follow, of which the log shows the first word. "nowhere 1" has only one number and is
    // dropped, which leaves two maps.
    user_data.write("maps.txt", "# where to\n\nmoor 2560  598 misty by day\nnowhere 1\nvillage 512 533\n");
    start("guest", {"--live-test-mappe=" + user_data.absolute("maps.txt"), "--live-test-mappe-giro-camera"});
    play_until("MAPPE GIRO FINITO");
    pass(2);
    EXPECT_TRUE(logged("MAPPE giro di 2 mappe")) << told();
    EXPECT_TRUE(logged("MAPPE INIZIO moor misty /warp 2560 598")) << told();
    EXPECT_TRUE(logged("MAPPE FINE moor esito=ARRIVATO rimandi=0 mappa=map_b2 ")) << told();
    EXPECT_TRUE(logged("MAPPE FINE village esito=ARRIVATO rimandi=0 mappa=map_a2 ")) << told();
    EXPECT_TRUE(logged("pg_capsula=false")) << told();
    // A tour ends the program by itself, and its exit code tells a script how it went.
    EXPECT_EQ(platform.exit_code, 0);
    EXPECT_EQ(mistakes(), Texts());
}

// When a warp doesn't succeed the tour stops there, and doesn't go on to the village from an
// unknown place.
TEST_F(LiveRunTest, EndsTheTourWhereItCannotGoOn) {
    struct Failure {
        bool hangs_up;
        std::string told;
    };
    for (const auto& [hangs_up, told_then] : {
             Failure{false, "MAPPE FINE sea esito=TIMEOUT warp mai completato in 60 s mondo=map_a2"},
             Failure{true, "MAPPE FINE sea esito=DISCONNESSO Connection closed"},
         }) {
        // The code of the turn before would otherwise still be there and could satisfy the check
        // at the end.
        platform.exit_code.reset();
        // The same list given directly: a bar between the maps, and a colon before the place.
        // "a:b:c" has no numbers and "moor" has no place, so two of the four remain.
        start("guest", {"--live-test-mappe=a:b:c|sea:90000 1|village:512 533|moor"});
        // Two spaces, because the note between the name and the command is empty.
        play_until("MAPPE INIZIO sea  /warp 90000 1");
        if (hangs_up) service->player("Arvid").line.hang_up();
        // The run itself gives a warp 60 seconds, so the test has to wait longer than that.
        play_until(told_then, 70);
        play_until("MAPPE GIRO INTERROTTO");
        pass(2);
        EXPECT_TRUE(logged("MAPPE giro di 2 mappe"));
        EXPECT_EQ(platform.exit_code, 1);
        gc->free();
        log.clear();
    }
}

// A programme plays several runs within one client. An error in one chapter doesn't stop that
// chapter from reaching its end, but it makes the whole programme fail.
TEST_F(LiveRunTest, PlaysOneChapterAfterTheOther) {
    // The outer list holds one chain and the chain two chapters, counted as 1.1 and 1.2. Options
    // stand here without their --live-test- in front.
    user_data.write("play.json", R"([["seconds=30", "fermo", "gm=level 9"], ["seconds=30", "fermo", "itemshop=0"]])");
    start("guest", {"--live-test-programma=" + user_data.absolute("play.json"), "--live-test-minuti=1"});
    play_until("PROGRAMMA FINE 1.1 errori=0");
    // What the first chapter did to the character is still true afterwards; the chapters share one
    // account.
    EXPECT_EQ(service->player("Arvid").level, 9);
    play_until("COMMERCIO FAIL");  // there is no such article
    play_until("PROGRAMMA FINE 1.2 errori=1");
    play_until("PROGRAMMA FAIL dopo");
    EXPECT_EQ(platform.exit_code, 1);
    // The shop window opened by the second chapter has to be closed again, or it would cover the
    // next one.
    EXPECT_EQ(gc->child<CatenaEsc>()->finestre_aperte(), Texts());
    EXPECT_EQ(mistakes(), Texts());
}

// ---- The demonstration before the game ----

TEST_F(LiveRunTest, DemonstratesTheWayIntoTheGame) {
    // This demonstration isn't a live test, so the client is built here by hand and not by
    // start(), with the arguments set before it exists.
    platform.arguments = {"--no-whitelist", "--intro-demo=Mirelina:1:d"};
    GameClient& client = root.add<GameClient>();
    client.login._on_login_requested("newcomer", "newcomer");
    play_until("[INTRODEMO] entro nel mondo");
    until([&] { return client.is_in_game; });
    const practice::Account& account = *service->account("newcomer");
    EXPECT_EQ(account.kingdom, 2);
    EXPECT_EQ(account.characters[0]->name, "Mirelina");
    // Races that differ by 4 share a class: 1 and 5 both give 1. The check holds the demonstration
    // to the class that was asked for and leaves the rest open.
    EXPECT_EQ(account.characters[0]->race % 4, 1);
    EXPECT_EQ(mistakes(), Texts());
}

// Answers can be given by number or by a part of their text: 1 picks the second answer on the
// first page, and trovo then finds 'La trovo io', which is number 0.
TEST_F(LiveRunTest, TalksToSomebody) {
    start("guest", {"--live-test-dialogo=9010/9999:1,trovo", "--live-test-dialogo-dopo=8"});
    play_until("DIALOGO PASS");
    // Taken once, so that every missing line is reported together with the whole course of the
    // talk.
    const std::string lines = told();
    for (const char* line :
         {"NPC 9010 'Allevatrice' trovato", "scelgo 1 'Che genere di piano?'", "scelgo 0 'La trovo io'"})
        EXPECT_NE(lines.find(line), std::string::npos) << line << " in\n" << lines;
    EXPECT_TRUE(logged("PASS dialogo concluso dopo 3 pagine"));
}

// First the run offers 300 to Odo, then it accepts what Odo offers. The second half counts on the
// gold that the first one left behind.
TEST_F(LiveRunTest, TradesFromEitherSide) {
    practice::Neighbour& odo = bring_in("Odo");
    // Set in the account, since he isn't in the world before start(): 500 - 300 = 200, and later
    // 200 + 1000 = 1200.
    service->account_with("Arvid")->character("Arvid")->gold = 500;
    start("guest", {"--live-test-scambio=Odo:300:x", "--live-test-seconds=40", "--live-test-fermo"});
    play_until("SCAMBIO vazo dopo lo scambio: 200 (inizio 500, differenza -300)");
    play_until("PASS tempo");
    EXPECT_TRUE(logged("SCAMBIO tocco usato dallo scambio: true")) << told();
    gc->free();
    log.clear();

    start("guest", {"--live-test-scambio-accetta", "--live-test-seconds=40"});
    play_until("SCAMBIO vazo all'inizio: 200");
    // Odo asks for the trade himself. His gold may follow only once the client has seen the trade
    // under way, hence the wait before the next packet.
    odo.send_exchange(0, service->player("Arvid").vid);
    play_until("SCAMBIO server GC_EXCHANGE ITEM_ADD is_me=0");
    odo.send_exchange(3, 1000);
    play_until("SCAMBIO vazo dopo lo scambio: 1200 (inizio 200, differenza +1000)");
    play_until("PASS tempo");
    EXPECT_EQ(mistakes(), Texts());
}

// The whole life of a shop of one's own: put up, an item laid out, the takings seen, the item
// taken back and the shop closed.
TEST_F(LiveRunTest, OpensAShopOfItsOwnAndClosesItAgain) {
    constexpr i64 GOLD = 3'000'000, TAKEN_IN = 700;
    start(
        "guest",
        {"--live-test-mio-mercatino=0:1500",
         "--live-test-gm=gold " + std::to_string(GOLD),
         "--live-test-seconds=60",
         "--live-test-fermo"}
    );
    play_until("MIO MERCATINO server GC_OFFLINE_SHOP sub=14 (5 byte) negozio=1");
    // Stands in for a sale. It has to come after the shop exists and before the panel is read,
    // which then must show the 700.
    service->markets.of(arvid()).money = TAKEN_IN;
    play_until("MIO MERCATINO pannello aperto: cartello '0Velmo prova' soldi 700 oggetto in vetrina alla posizione 0");
    play_until("MIO MERCATINO PASS negozio chiuso (CHECK_RESULT 0): creato -> in vetrina -> ritirato -> chiuso");
    // Setting up costs a fee and closing pays out the takings. Nothing was sold, so those 700 can
    // only have come from the line above.
    EXPECT_EQ(arvid().gold, GOLD - OwnShopPrices::SETTING_UP + TAKEN_IN);
    EXPECT_FALSE(service->markets.standing(arvid().id));
    play_until("PASS tempo", 100);
    EXPECT_EQ(mistakes(), Texts()) << told();
}

// Friendship needs two sides, so Selma is a second whole client, and the test answers for her what
// the run asks.
TEST_F(LiveRunTest, FindsFriendsAndTalksToThem) {
    Client& selma = log_in("guest2", 0);
    // A step is a name with its arguments after colons and its second after @. A colon within the
    // text must survive: "ore 8:30?" and "8:30 va bene" have to arrive whole. The step "no" has no
    // time, and must not cause a mistake.
    start(
        "guest",
        {"--live-test-fermo",
         "--live-test-seconds=60",
         "--live-test-amico=Selma",
         "--live-test-domanda=si",
         "--live-test-exp",
         "--live-test-passi=sussurro:Selma:ore 8:30?@18;chat:8:30 va bene@18;amici-apri@19;amici-sussurra:Selma@20;"
         "amici-togli:Selma@28;amici-aggiungi:Selma@29;no;finestra:inventory@30;debug-menu:Selma@31"}
    );
    play_until("SOCIALE premo TARGET_MENU_FRIEND su Selma");
    until([&] { return selma.heard_text(GC_CHAT, "messenger_auth Arvid"); });
    // A request is answered by a chat command. Until she says y, he has no friend to list, whisper
    // to or remove.
    selma.send_chat("/messenger_auth y Arvid");
    play_until("PASSO chat:8:30 va bene");
    until([&] { return selma.heard_text(GC_WHISPER, "ore 8:30?"); });
    until([&] { return selma.heard_text(GC_CHAT, "Arvid : 8:30 va bene"); });
    play_until("AMICI stato: Amici: Selma (on) ;");
    EXPECT_TRUE(gc->whisper_ui && gc->whisper_ui->talks_with("Selma"));
    EXPECT_TRUE(logged("EXP stato: livello 5 exp 0"));
    // The option --live-test-domanda=si presses Yes in the question that comes up when he removes
    // her.
    play_until("DOMANDA 'Togliere questo contatto?': premo Si");
    play_until("PASSO Aggiungi amico 'Selma': OK premuto");
    until([&] { return selma.heard_text(GC_CHAT, "messenger_auth Arvid"); });
    selma.send_messenger_add_by_name("Arvid");  // she has him still
    play_until("PASSO debug menu Selma: tipo ");
    EXPECT_TRUE(is_shown(gc->inventory_ui));
    play_until("PASS tempo");
    EXPECT_EQ(mistakes(), Texts()) << told();
}

// Runa and Odo are played by the service's own neighbours, who answer invitations without help.
// The seconds of the steps keep the order: invite, give a role, expel, and finally leave.
TEST_F(LiveRunTest, LeadsAPartyOfNeighbours) {
    for (const char* name : {"Odo", "Runa"}) root.add<practice::Neighbour>(service->world, name).connect_to_server();
    start(
        "guest",
        {"--live-test-fermo",
         "--live-test-seconds=60",
         "--live-test-gruppo=Runa",
         "--live-test-esci-gruppo",
         "--live-test-passi=menu:TARGET_MENU_INVITE_PARTY:Odo@14;gruppo-modo:1@18;gruppo-tocca:Runa@19;"
         "gruppo-ruolo:Runa:2@20;gruppo-espelli:Odo@31;gruppo-espelli:Nessuno@32"}
    );
    play_until("SOCIALE premo TARGET_MENU_INVITE_PARTY su Odo");
    play_until("PASSO ruolo 2 premuto=true");
    // The press alone proves little. The role counts once it has come back from the service as
    // state 2.
    play_until(" stato 2 hp 100 in vista");
    EXPECT_TRUE(logged("GRUPPO server GC_PARTY_PARAMETER [1]")) << told();
    play_until("PASSO espelli Odo");
    // A name that isn't in the party gives pid 0 and false, and the run goes on without a mistake.
    play_until("PASSO espelli Nessuno (pid 0): false");
    play_until("GRUPPO esco dal gruppo");
    play_until("GRUPPO stato: nessun gruppo (finestra visibile=false)");
    play_until("PASS tempo");
    EXPECT_EQ(mistakes(), Texts()) << told();
}

// What the client shows of another player, from her model to the pictures of a duel. The duel
// needs both to ask for it, so Selma answers with the same command.
TEST_F(LiveRunTest, SeesOtherPlayersAndFightsThem) {
    Client& selma = log_in("guest2", 0);
    start(
        "guest",
        {"--live-test-fermo",
         "--live-test-seconds=200",  // the other one answers in real time
         "--live-test-visti=20",
         "--live-test-visti-passi=guarda:Selma@3;no;chat:a:b@c@3;foto:uno@4",
         "--live-test-duello=Selma",
         "--live-test-duello-foto"}
    );
    // The last @ separates the time and the first colon the name, so of chat:a:b@c@3 the text
    // a:b@c is left for second 3.
    play_until("PASSO chat:a:b@c (t=3)");
    until([&] { return selma.heard_text(GC_CHAT, "Arvid : a:b@c"); });
    play_until("] FOTO ");
    play_until("premo TARGET_MENU_DUEL");
    // Her answer may go out only after the challenge has reached her; before that it would be a
    // challenge of her own.
    until([&] { return !selma.last(GC_PVP).empty(); });
    selma.send_chat(fill_text("/pvp %d", service->player("Arvid").vid));
    play_until("DuelFX: mostro go.tga");
    play_until("(chiavi pvp [\"");
    // The death on the service's side decides the duel, without waiting for blows.
    service->player("Selma").kill();
    play_until("DuelFX: mostro VITTORIA");
    // The run lasts 200 seconds by its option, and the wait must allow for as many.
    play_until("PASS tempo", 200);
    const std::string lines = told();
    EXPECT_NE(lines.find("PG=1: Selma vid="), std::string::npos) << lines;
    EXPECT_NE(lines.find(" modello=pc("), std::string::npos) << lines;
    EXPECT_EQ(mistakes(), Texts()) << lines;
}

// Founds a guild through its window, then invites, promotes and expels Runa. The mark seen in the
// end belongs to the neighbours' guild, since Wolves has none: stemma=no at first, and one mark in
// the whole index.
TEST_F(LiveRunTest, LeadsAGuildUnderItsMark) {
    start(
        "guest",
        {"--live-test-seconds=60",
         "--live-test-fermo",
         "--live-test-mia-gilda",
         "--live-test-fonda-gilda=Wolves",
         "--live-test-gilda-invita=Runa",
         "--live-test-gilda-grado=Runa:5",
         "--live-test-gilda-espelli=Runa",
         "--live-test-stemmi"}
    );
    play_until("in mappa");
    // They come only when he is on the map, so the run has to find people who arrive later.
    for (const char* name : {"Runa", "Odo"}) root.add<practice::Neighbour>(service->world, name).connect_to_server();
    play_until("MIA GILDA Arvid: nessuna gilda");
    // The command makes the service open the founding window; the name is then typed in by the
    // run.
    gc->network_manager.send_chat("/found_guild");
    play_until("FONDA GILDA finestra aperta");
    play_until("nome='Wolves' (GUILD_NAME: 'Wolves') mostrata=true stemma=no mark_id=-1 stemmi scaricati=true");
    play_until("GILDA premo TARGET_MENU_INVITE_GUILD su Runa");
    play_until("GILDA cambio grado di Runa");
    play_until("GILDA espello Runa");
    play_until("STEMMI 1 stemmi nell'indice");
    EXPECT_TRUE(logged("Odo gilda=1 etichetta='Old Oars' stemma=true")) << told();
    EXPECT_TRUE(logged("STEMMI immagine 0 salvata"));
    play_until("PASS tempo");
    EXPECT_EQ(mistakes(), Texts());
}

TEST_F(LiveRunTest, AnswersAnInvitationToAGuild) {
    // Refusing comes first, because accepting puts him into a guild, and after that he couldn't be
    // invited again.
    for (const std::string how : {"=rifiuta", ""}) {
        start("guest", {"--live-test-fermo", "--live-test-gilda-accetta" + how});
        play_until("in mappa");
        Client& selma = log_in("guest2", 0);
        selma.send_answer_make_guild("Ravens");
        until([&] { return service->guilds.named("Ravens"); });
        GuildComandi::invita(selma, service->player("Arvid").vid);
        play_until(how.empty() ? "premo Accetta" : "premo Rifiuta");
        // Each answer is checked where it has its effect: a yes at the service, as his guild, and
        // a no at Selma, who is told of it.
        until([&] {
            return how.empty() ? service->player("Arvid").guild() != 0 : selma.heard_text(GC_CHAT, "^NO_THANKS*^");
        });
        // Both clients go, as both accounts log in again in the next turn.
        gc->free();
        selma.free();
        log.clear();
        pass(5);  // nobody may ask again right after a no
    }
}

// The stages are awaited one by one: created, called, and seen on the map. Creating alone puts no
// companion beside him.
TEST_F(LiveRunTest, CallsACompanion) {
    start("guest", {"--live-test-fermo", "--live-test-shamano=6"});
    play_until("in mappa");
    gc->network_manager.send_chat("/companion");
    play_until("shamano: creazione inviata");
    play_until("shamano: premuto Evoca");
    play_until("shamano in mappa");
    EXPECT_EQ(service->player("Arvid").character.companion.name, "OrlBuff07");
    EXPECT_EQ(mistakes(), Texts());
}

// One run per kind of deal. The client is new each time, but the service keeps the character, so
// later deals build on earlier ones: withdrawing needs the deposit before it, and selling comes
// last.
TEST_F(LiveRunTest, MakesEveryKindOfDeal) {
    constexpr u32 FUR = 501, SACK = 630;
    // Puts a single piece into a given cell. The options below name these cells: 40 is refined and
    // 43 goes into the storage. The fur in 42 is what the smith wants for it.
    const auto give = [&](int cell, u32 vnum) { arvid().bag.put(cell, {&service->world.items.at(vnum), 1}); };
    give(40, SWORD), give(42, FUR), give(43, SACK);
    arvid().gold = 5000;
    const practice::MapKind& village = service->world.maps.front();
    const Vec2 smithy = village.place({526, 516}), herbs = village.place({510, 503});
    const std::pair<std::string, std::string> deals[] = {
        {"itemshop", "PASS catalogo ricevuto"},
        {"itemshop=1", "PASS acquisto: saldo 6000 -> 5997"},
        {"itemshop-registro", "PASS registro acquisti"},
        {"itemshop-anteprima=9", "PASS anteprima dell'articolo 9"},
        {"itemshop-ruota", "PASS ruota aperta senza girare"},
        {"itemshop=999", "FAIL articolo 999 non nel catalogo"},
        {"scrigno=630", "PASS anteprima scrigno 630: 8 oggetti"},
        {"magazzino-deposita=43", "PASS magazzino-deposita 43"},
        {"magazzino-ritira=0", "PASS magazzino-ritira 0"},
        {"raffina=40:9002", "PASS raffinamento cella 40"},
        {"compra=401:9001:2", "PASS acquisto vnum 401"},
        {"vendi=v402:9001", "PASS vendita cella"},
    };
    for (const auto& [option, verdict] : deals) {
        // He is put next to the dealer while no client is connected, so the new one simply enters
        // there.
        arvid().at = option.starts_with("raffina") ? smithy : herbs;  // what lies between has corners
        start("guest", {"--live-test-fermo", "--live-test-" + option});
        // The one FAIL among the verdicts is wanted as well: a missing article must be reported as
        // such and not as a timeout.
        play_until(" COMMERCIO " + verdict);
        gc->free();
        log.clear();
    }
    EXPECT_EQ(mistakes(), Texts());
}

// Buys twice, once by going to the shop with that sign and once through the search.
TEST_F(LiveRunTest, BuysInTheShopsOfOthers) {
    service->account_with("Arvid")->character("Arvid")->gold = 5000;
    start(
        "guest",
        {"--live-test-fermo",
         "--live-test-mercatino=OLD IRON:compra",
         "--live-test-cerca=401:compra",
         "--live-test-cartelli"}
    );
    play_until("CARTELLI 3 in vista: vid=");
    EXPECT_TRUE(logged("stile=3 (carta) cornice=paper/p_paper_left_top.png testo='Old iron, still sharp'")) << told();
    play_until("MERCATINO tocco il negozio 'Odo'");
    play_until("CERCA server GC_SHOPSEARCH_SET pagina=0 totale=2 in pagina=2: ");
    play_until("MERCATINO compro la cella 0: premo Accetta");
    play_until("CERCA compro il primo risultato: premo Accetta");
    // The log speaks of pressing the button, and the purchase is settled only afterwards, so the
    // gold is waited for: 5000 - 450 - 95 = 4455.
    until([&] { return service->player("Arvid").character.gold == 5000 - 450 - 95; });
    EXPECT_EQ(mistakes(), Texts()) << told();
}

// Goes through nearly the whole work of a guild's master in one run. The times of the steps carry
// the dependencies: Runa has to apply before she can be accepted, and be a member before she can
// be made general.
TEST_F(LiveRunTest, LeadsAGuild) {
    for (const char* name : {"Runa", "Odo"}) root.add<practice::Neighbour>(service->world, name).connect_to_server();
    // 40 x 40 isn't the size of a mark, so the step has to fit the picture before it is sent.
    user_data.write("lupo.png", as_text(encode_png(Image(40, 40))));
    start(
        "guest",
        {"--live-test-fermo",
         "--live-test-seconds=90",
         "--live-test-passi=sussurro:Runa:apply Wolves@10;gilda-commento:ciao a tutti@11;gilda-nome-grado:4:Amici@12;"
         "gilda-permesso:4:1@13;bacheca-pulsante@15;bacheca-scheda:4@20;bacheca-rifiuta:Nessuno@24;"
         "bacheca-accetta:Runa@25;gilda-generale:Runa@35;gilda-grado-tendina:Runa:4@36;gilda-ricarica:3@37;"
         "gilda-pagina:MEMBER@45;gilda-pagina:BOARD@46;gilda-cancella-commento:0@50;"
         "gilda-stemma-adatta:" +
             user_data.absolute("lupo.png") + "@52;gilda-dichiara:Old Oars:1@60;track-avvisa:1@61"}
    );
    play_until("SOCIALE prove attive");
    // Founded here directly, without the window. It must exist before second 10, when Runa is
    // asked to apply to it.
    gc->network_manager.send_answer_make_guild("Wolves");
    until([&] { return service->guilds.named("Wolves"); });
    // A reference into the service, so the checks below see the guild as it is at that moment and
    // not as it was here.
    const practice::Guild& guild = *service->guilds.named("Wolves");
    play_until("BACHECA requestButton: true");
    play_until("BACHECA Nessuno non c'e' nella lista");
    play_until("BACHECA premo bacheca-accetta: true");
    play_until("GILDA finestra: aperta=true pagina=MEMBER");
    EXPECT_EQ(guild.members.size(), 2u) << told();
    // Grades are counted from 1 and stored from 0, so grade 4 is found at index 3.
    EXPECT_EQ(guild.grades[3].name, "Amici");
    EXPECT_TRUE(logged("Runa[Amici]")) << told();
    EXPECT_TRUE(guild.members.back().general);
    EXPECT_GT(guild.power, 50);
    play_until("Arvid: ciao a tutti");
    // The comment was written early and seen in the log; the step at second 50 removes it again.
    until([&] { return guild.posts.empty(); });
    play_until("STEMMA caricamento finito: INVIATO");
    play_until("GUERRA stato: tabelloni [\"Wolves 0 / Old Oars 0\"], chiavi GVG [\"");
    play_until("TRACK stato: aperta=false");
    play_until("PASS tempo", 100);
    EXPECT_EQ(mistakes(), Texts()) << told();
}

// Three things that don't get in each other's way share one run, so it is played to its end first
// and the log is searched afterwards, whatever the order of the lines.
TEST_F(LiveRunTest, CollectsForScienceAndPlaysCards) {
    arvid().level = 30;
    arvid().gold = 100'000;
    for (const u32 vnum : {30006u, 79604u}) {
        const practice::Item item = {&service->world.items.at(vnum), 5};
        // The cell is asked for anew each time, as the first item takes up room. The result is
        // used unchecked, so the bag must have space.
        arvid().bag.put(*arvid().bag.place_for(item), item);
    }
    start(
        "guest",
        {"--live-test-fermo",
         "--live-test-seconds=40",
         "--live-test-biologo",
         "--live-test-npc-mappa",
         "--live-test-catchking=0"}
    );
    play_until("PASS tempo");
    for (const char* line : {
             "biologo: finestra aperta=true livello=1 consegnati=0 prossima=0 stato='Puoi consegnare il prossimo'",
             "server -> chat comando: biodata 1 1 ",
             "biologo dopo la consegna: livello=1 consegnati=1 / 10",
             "mappa dell'area: aperta=true immagine=true segni=",
             "zezur uded: evento attivo secondo il server=true",
             "zezur uded: puntata 1, premo Start e poi 'Sì'",
             "server -> GC_MINI_GAME_CATCH_KING sub=1 (8 byte): 00000000",
             "zezur uded: carta in mano 1, tocco la casella 0",
             "server -> GC_MINI_GAME_CATCH_KING sub=3 (15 byte)",
             "carta in mano 1, bloccato=false",
         })
        EXPECT_TRUE(logged(line)) << line << " in\n" << told();
    EXPECT_EQ(mistakes(), Texts()) << told();
}

// The item in cell 0 suits neither window. The run has to recognize this, put the item back, close
// up and still pass, instead of waiting for a bonus that can't come.
TEST_F(LiveRunTest, WantsOtherBonuses) {
    start("guest", {"--live-test-fermo", "--live-test-seconds=30", "--live-test-switchbot=0", "--live-test-bonus67=0"});
    play_until("PASS tempo");
    for (const char* line : {
             "switchbot: finestra aperta=true",
             "metto la cella 0 (vnum 401) nella casella 0",
             "switchbot: nessun bonus possibile, non avvio",
             "rimetto l'oggetto nell'inventario",
             "bonus 6-7: cella 0 vnum 401 adatta=false",
             "; premo Aggiungi bonus",
             "bonus 6-7: chiudo la finestra",
         })
        EXPECT_TRUE(logged(line)) << line << " in\n" << told();
}

// The run opens things and closes them with Escape by itself. The list of what was closed must
// begin with the question, which lies on top.
TEST_F(LiveRunTest, EscapeClosesOneThingAfterTheOther) {
    start("guest", {"--live-test-esc", "--live-test-fermo"});
    play_until("ESC FINE");
    EXPECT_TRUE(logged("ESC FINE PASS visti=[conferma, ")) << told();
}

// The option names a language and then somebody to talk to, so texts that come from the service
// are looked at along with those of the client.
TEST_F(LiveRunTest, SpeaksTheLanguageThatItIsAskedFor) {
    start("guest", {"--live-test-lingua=de:9010"});
    play_until("LINGUA PASS");
    EXPECT_TRUE(logged("LINGUA PASS fatto (lingua de)")) << told();
    EXPECT_TRUE(logged("LINGUA testi sbagliati: 0")) << told();
}

// Two checks in one tour, as both need every window open once: no faulty text in any language, and
// Escape closes one window per press.
TEST_F(LiveRunTest, EveryWindowHasItsTextsInEveryLanguageAndClosesWithEscape) {
    start("guest", {"--live-test-fermo"});
    play_until("in mappa");
    for (const Language& language : LANGUAGES) {
        ::service<Locale>()->set_locale(std::string(language.code));
        // The windows take their texts when they are built. They are thrown away and opened again
        // after the change, or the old language would be checked a second time.
        gc->screens._clear_ui();
        gc->standing_windows.open();
        for (const WindowId* window : WindowId::all()) {
            // Without a toggle there is no way to open the window from here.
            if (!window->toggle) continue;
            gc->mobile_toggle_window(window->id);
            pass(0.5);
            EXPECT_EQ(text_faults(), Texts()) << window->id << " in " << language.code;
            auto& escape = *gc->child<CatenaEsc>();
            // Counts down from what is really open. With two windows the first press must leave 1
            // and the second 0; closing both at once fails just as closing none does. It stops at
            // the first miss, since the following windows would open on top of what was left.
            for (size_t open = escape.finestre_aperte().size(); open > 0; --open) {  // some open the bag too
                press_key(Key::escape);
                ASSERT_EQ(escape.finestre_aperte().size(), open - 1) << window->id;
            }
        }
    }
}

// ---- With fingers ----

TEST_F(LiveRunTest, TurnsTheCameraAndDancesWithFingers) {
    // The camera goes first and the actions after it at second 22, so that the dance doesn't
    // disturb what the gestures measure.
    start(
        "guest",
        {"--touch-ui",
         "--live-test-fermo",
         "--live-test-camera=90,180:8:2",
         "--live-test-camera-gesti=7",
         "--live-test-azioni=22",
         "--live-test-lancio"}
    );
    play_until("emozione in corso");
    for (const std::string line : {
             "camera 90 gradi: ",
             "gesti dopo 400 px in alto (terreno): ",
             "finestra Azioni aperta=true",
             "casella rapida 1 = {tipo 3, valore 13}, skill 0",
             "emozione in corso: action_dance_1",
             "CS 150 -> fattore 0.66",
         })
        EXPECT_TRUE(logged("AZIONI " + line)) << line << " in\n" << told();
    // Finds the first line about that gesture and reads the number that stands right after the
    // given word. Without such a line it gives 0, so a comparison with > fails if the larger side
    // is missing.
    const auto camera = [this](const std::string& when, const std::string& what) {
        for (const std::string& line : log)
            if (const size_t at = line.find("gesti " + when); at != line.npos)
                return std::atof(line.c_str() + line.find(what, at) + what.size());
        return 0.0;
    };
    // Dragging sideways must turn the camera and dragging up must lower its angle, yet even after
    // 400 px the eye stays 0.9 or more above the ground. The pinches must change the distance.
    EXPECT_NE(camera("ingresso", "rot_y "), camera("dopo 240 px", "rot_y "));
    EXPECT_GT(camera("dopo 150 px", "pitch "), camera("dopo 240 px", "pitch "));
    EXPECT_GE(camera("dopo 400 px", "occhio-terreno "), 0.9);
    EXPECT_GT(camera("dopo pizzico 400", "distanza "), camera("dopo pizzico 200", "distanza "));
}

// The target stands too far away for the skill. It must first be booked, while he walks, and the
// booking must be gone once the skill is really used.
TEST_F(LiveRunTest, WalksToWhomASkillDoesntReach) {
    constexpr int THREE_WAY_CUT = 1;
    arvid().bag.put(practice::Bag::worn(practice::WEAPON), {&service->world.items.at(SWORD), 1});
    // All of this is needed for the skill to be ready: the group, a level in it, and a quickslot
    // that points to it. The option's 0 means that slot.
    arvid().skill_group = 1;
    arvid().skills[THREE_WAY_CUT] = 1;
    arvid().quickslots[0] = {QuickslotEntry::skill, 1};
    arvid().at = service->world.maps.front().place({560, 470});
    start("guest", {"--live-test-fermo", "--live-test-lontano=0:3"});
    play_until("prenotata=false, usando_skill=true");
    // This line comes earlier than the one awaited above, so both together show the change from
    // booked to used.
    EXPECT_TRUE(logged("AZIONI prenotata: true")) << told();
}

// The smith has two offers for the sword and shows one at a time. Pages count from 1 and the index
// from 0, so the second page is index 1.
TEST_F(LiveRunTest, TurnsTheSmithsPages) {
    arvid().bag.put(40, {&service->world.items.at(SWORD), 1});
    // He has to stand by the smith already, as the run doesn't walk there.
    arvid().at = service->world.maps.front().place({526, 516});  // the smithy
    start("guest", {"--live-test-fermo", "--live-test-pagine=4", "--live-test-raffina=40:9002"});
    play_until("dopo prima: pagina", 90);
    EXPECT_TRUE(logged("AZIONI raffinamento con 2 voci: pagina (1, 2), materiali [501 x1]")) << told();
    EXPECT_TRUE(logged("AZIONI dopo avanti: pagina (2, 2), attivo {index 1, ")) << told();
}

// Moves the controls, looks whether they overlap, and puts them back. Of the two items to use he
// has 401 but not 9, which must be named as missing and not stop the run.
TEST_F(LiveRunTest, MovesTheTouchControlsAndBringsThemBack) {
    start("guest", {"--touch-ui", "--live-test-fermo", "--live-test-interfaccia=4", "--live-test-usa-vnum=401,9"});
    play_until("in mappa");
    // Given to the client directly, without the service. Seven are more than the folded list
    // shows: five are visible until the arrow opens it, then all seven.
    for (const int affect : {4, 16, 36, 63, 66, 76, 80}) gc->affects.add(affect, 600);
    play_until("FINE prova interfaccia");
    for (const std::string line : {
             "usati 1 oggetti per gli affect (mancanti: [9])",
             "SOVRAPPOSIZIONI automatico (1280x720): 0 ",
             "affect: 7, visibili 5, ",
             "freccia affect: visibile=true",
             "affect: 7, visibili 7, ",
             "cfg [affect] aperto = false",
             "modifica attiva: true",
             "modifica attiva: false; cfg layout: joystick (0.0, -230.0) chat (150.0, -150.0) menu (-300.0, 0.0)",
             "dopo Ripristina: joystick (0.0, 0.0) chat (0.0, 0.0) menu (0.0, 0.0)",
             "SOVRAPPOSIZIONI ripristinati (1280x720): 0 ",
         })
        EXPECT_TRUE(logged("UI " + line)) << line << " in\n" << told();
    // The layout must also have reached the disk, or it would be lost with the next start.
    EXPECT_TRUE(logged("mobile_ui.cfg su disco: letto, layout/joystick=")) << told();
}

TEST_F(LiveRunTest, GoesThroughTheTouchInterface) {
    // The tour drags an item to another cell and presses on it for long. An empty bag with one
    // sword in it makes sure that the target is free and the item is where the tour looks for it.
    arvid().bag = practice::Bag();
    arvid().quickslots = {};
    arvid().bag.put(0, {&service->world.items.at(SWORD), 1});  // it covers the cell below its own
    start("guest", {"--touch-ui", "--mobile-ui-tour", "--live-test-fermo"});
    play_until("FINE tour", 80);
    // Only the tour's own lines go into the failure message; the whole log would bury them.
    std::string tour;
    for (const std::string& line : log)
        if (line.starts_with("[MOBTOUR]")) tour += line + "\n";
    for (const std::string line : {
             "finestre aperte: inventory_ui scala=",
             "drag: esito OK (segnale item_moved)",
             "pressione lunga: menu contestuale APERTO",
             "finestre aperte: equipment_ui scala=",
             "finestre aperte: skill_tree_ui scala=",
             "tap chiudi di SystemMenu",
             "finestre aperte: nessuna",
         })
        EXPECT_TRUE(logged("[MOBTOUR] " + line)) << line << " in\n" << tour;
    // A move of 0.00 m would mean that the joystick was touched but he never walked.
    EXPECT_FALSE(logged("PG spostato di 0.00 m")) << tour;
}

// Opens every window for players on three shapes of screen, 16:9, 4:3 and 20:9, and checks that it
// lies wholly on the screen and covers no touch button.
TEST_F(LiveRunTest, EveryWindowIsWholeAndFreeOfTheTouchControls) {
    start("guest", {"--touch-ui", "--live-test-fermo"});
    play_until("in mappa");
    for (const Vec2& size : {Vec2(1280, 720), Vec2(1280, 960), Vec2(1600, 720)}) {
        // Changed while the client runs, so the windows have to follow a new size and not just the
        // one they were built for.
        screen.size = size;
        for (const WindowId* id : WindowId::all()) {
            if (!id->toggle || id->id == "tools") continue;  // those are for developers
            gc->mobile_toggle_window(id->id);
            pass(0.5);
            const std::string where = fill_text("%s at %.0f x %.0f", id->id, size.x, size.y);
            // One toggle can bring up several windows, so whatever is shown gets checked, and not
            // only the one that was asked for.
            for (auto* window : gc->ui_container.children<DraggableWindow>()) {
                if (!is_shown(window)) continue;
                const Rect board = area_on_screen(window->shown_board());
                // The smallest distance to the four edges, negative once the board sticks out. On
                // a width of 1280, a board from 10 to 1282 gives min(10, -2) = -2 and fails; one
                // unit is allowed for rounding.
                const Vec2 least = glm::min(board.position, screen.size - board.end());
                EXPECT_GE(std::min(least.x, least.y), -1) << window->name << " for " << where;
                // The centre decides: a board may overlap the rim of a button, as long as a finger
                // can still hit its middle.
                for (const TouchButton* button : gc->mobile_controls->_buttons)
                    if (is_shown(button)) EXPECT_FALSE(board.contains(button->center)) << button->name << ", " << where;
                // Hidden here, or it would be measured again with the next window and blamed on
                // that one.
                window->hide_window();
            }
            pass(0.1);
        }
    }
}

}  // namespace
