// The practice service, played by the client's own session over the loopback.
#include <set>

#include "engine/net/packet.h"
#include "engine/net/packet_writer.h"
#include "practice/service/encircling.h"
#include "practice/service/fighting.h"
#include "tests/kit/practice_content.h"
#include "tests/kit/practice_test.h"
#include "tests/kit/scripted_server.h"

using namespace practice;

namespace {

const std::vector<std::string> NONE;

// Reads four bytes of a packet as a number. The default offset skips the opcode; other fields than
// a vid are read with it too, such as seconds or coordinates.
u32 vid_in(const Bytes& packet, size_t offset = 1) { return PacketField{packet, offset}; }

// ---- The way in, and from map to map ----

TEST_F(PracticeTest, FromTheLoginToAWalkThroughTheGate) {
    Client& arvid = log_in("guest", 0);
    // The list has a place for every slot, and an empty slot is a null pointer, as the third one
    // shows.
    ASSERT_EQ(arvid.characters.size(), 5u);
    EXPECT_EQ(arvid.characters[1]->name, "Mirela");
    EXPECT_EQ(arvid.characters[2], nullptr);
    EXPECT_EQ(arvid._character_name, "Arvid");

    const MapKind& village = service->map("map_a2").kind;
    const Vec2 gate = village.gates[0].at;
    // Only y grows, so the walk is a straight line from the start to the gate's height. A step of
    // 40 units in 0.05 seconds makes 800 units a second, at 100 units to the metre. The loop also
    // ends as soon as the warp begins, since he must not report places on the old map after that.
    for (Vec2 at = village.start; !arvid._is_warping && at.y < gate.y; at.y += 40) {  // 8 metres a second
        arvid.report_player_position(int(at.x), int(at.y), 0);
        frame(0.05);
    }
    // While he changes maps there may be no such player, so find_player is asked before anything
    // else uses him.
    until([&] { return service->find_player("Arvid") && arvid.in_game(); });
    EXPECT_EQ(service->player("Arvid").map.kind.name, "map_b2");
    EXPECT_EQ(service->player("Arvid").at, village.gates[0].arrive);
    EXPECT_EQ(mistakes(), NONE);

    // Next time the account begins on the village's core, and Arvid is selected on the moor's.
    arvid.free();
    Client& again = log_in("guest", 0);
    // Each map has a door with a port of its own, so the port tells which map the client ended up
    // on.
    EXPECT_EQ(again.get_game_server_port(), service->map("map_b2").door.port());
}

TEST_F(PracticeTest, HensKeepApart) {
    const auto& people = service->map("map_a2").merchants();
    pass(30);
    // Comparing the vids takes each pair once and never one with itself. Half a metre is asked for
    // where the one with the lower vid is an animal.
    for (const auto& [vid, one] : people)
        for (const auto& [other_vid, other] : people)
            if (one.type->animal && vid < other_vid) EXPECT_GT(glm::distance(one.at, other.at), 0.5f * METRE);
}

TEST_F(PracticeTest, LoginsAreRefusedForAReason) {
    // An empty "forced" leaves the refusal to the name and password. Otherwise the service is told
    // beforehand what to refuse with.
    struct Case {
        std::string name, password, forced, reason;
    };
    for (const Case& c : {
             Case{"guest", "wrong", "", "WRONGPWD"},
             Case{"nobody", "guest", "", "NOID"},
             Case{"guest", "guest", "FULL", "FULL"},
         }) {
        // The third case has the right name and password, so only this order can make its login
        // fail.
        if (!c.forced.empty()) service->refuse_next_login = c.forced;
        // The client is added by hand because log_in is for those who get in.
        auto& client = root.add<Client>(c.name, c.password, 0);
        client.connect_to_server();
        until([&] { return !client.refused.empty(); });
        EXPECT_EQ(client.refused, c.reason);
    }
    // The forced refusal was for one login only: the same name and password are let in now.
    log_in("guest", 0);
}

TEST_F(PracticeTest, CharactersComeAndGo) {
    Client& newcomer = log_in("newcomer", Client::NO_SLOT);
    // An empire of 0 means that the account hasn't chosen one yet.
    EXPECT_EQ(newcomer.last_empire, 0);
    newcomer.send_empire(3);
    until([&] { return newcomer.last_empire == 3; });

    // Names are compared by their look, not by their bytes: ArvId differs from Arvid only in case,
    // and 0do has a zero where Odo has a letter.
    for (const char* taken : {"Arvid", "ArvId", "0do", "Od\u00f3", "tu", "О\u0501о"}) {  // the last one is Cyrillic
        // What was heard is cleared in each round, or the refusal of the previous name would end
        // the wait for this one.
        newcomer.heard.clear();
        newcomer.send_character_create(2, taken, 5);
        until([&] { return !newcomer.last(GC_PLAYER_CREATE_FAILURE).empty(); });
        EXPECT_EQ(newcomer.last(GC_PLAYER_CREATE_FAILURE)[1], 1) << taken;
    }
    // The second has a space in it, and the third ends with a character that has no width. Only
    // the refusal is awaited here, not its reason.
    for (const char* no_name : {"Sunn\xC3", "Sun na", "Arvid\u200b"}) {  // the first ends with half a letter
        newcomer.heard.clear();
        newcomer.send_character_create(2, no_name, 5);
        until([&] { return !newcomer.last(GC_PLAYER_CREATE_FAILURE).empty(); });
    }
    newcomer.send_character_create(2, "Sunna", 5, 1);
    until([&] { return !newcomer.last(GC_PLAYER_CREATE_SUCCESS).empty(); });
    // Two bytes stand before the character's record, so they are cut off before it is read.
    EXPECT_EQ(analizza_simple_player(BytesView(newcomer.last(GC_PLAYER_CREATE_SUCCESS)).subspan(2), 2)->name, "Sunna");

    // The wrong code must leave the character as it is. Whether its name is still taken shows that
    // on the service's side, before the right code is tried.
    newcomer.send_character_delete(2, "7654321");
    until([&] { return !newcomer.last(GC_CHARACTER_DELETE_WRONG_SOCIAL_ID).empty(); });
    EXPECT_TRUE(service->name_taken("Sunna"));
    newcomer.send_character_delete(2, "1234567");
    until([&] { return !newcomer.last(GC_PLAYER_DELETE_SUCCESS).empty(); });
    EXPECT_FALSE(service->name_taken("Sunna"));
}

TEST_F(PracticeTest, NewcomersAreToldWhatToDo) {
    Client& sunna = log_in("newcomer", Client::NO_SLOT);
    // The account was logged in without a slot because it had no character yet, so the slot is set
    // by hand before one is made in it.
    sunna.slot = 0;
    sunna.send_character_create(0, "Sunna", 5);
    sunna.send_character_select(0);
    until([&] { return sunna.ever_heard(GC_CHAT, "FIRST_STEPS"); });
    sunna.send_chat("/level 2");
    until([&] { return sunna.ever_heard(GC_CHAT, "CHOOSE_BRANCH"); });
    EXPECT_TRUE(sunna.ever_heard(GC_CHAT, "LEVEL_UP 2 3 2"));
    // From here on only new lines count, so that the last check can tell whether a first hint is
    // given a second time.
    sunna.heard.clear();
    service->player("Sunna").warp("map_b2");
    until([&] { return sunna.ever_heard(GC_CHAT, "MiniGameCatchKing"); });
    sunna.send_chat("/level 3");
    // The level is awaited before the check that something was not said, so that the service has
    // dealt with the order by then.
    until([&] { return service->player("Sunna").level == 3; });
    EXPECT_FALSE(sunna.ever_heard(GC_CHAT, "FIRST_"));  // she knows that now
}

TEST_F(PracticeTest, GatesCanLeadNowhere) {
    using enum PracticeService::Login;
    struct Case {
        PracticeService::Login login;
        std::string status;
    };
    // The new map's service refuses with a status, says nothing, or breaks the connection. The
    // client must end outside the game in all three cases, but with different signs of it.
    for (const Case& c : {Case{is_answered, "SHUTDOWN"}, Case{is_ignored, ""}, Case{ends_the_line, ""}}) {
        Client& arvid = log_in("guest", 0);
        bool lost = false;
        arvid.warp_failed.connect(&arvid, [&](const std::string&) { lost = true; });
        // Both orders are given before the warp, because the warp is what makes the client log in
        // at the other map.
        service->next_login = c.login;
        if (!c.status.empty()) service->refuse_next_login = c.status;
        // The map he begins on depends on the round before, so the other one is picked: from
        // map_a2 he goes to map_b2, and from anywhere else to map_a2.
        service->player("Arvid").warp(service->player("Arvid").map.kind.name == "map_a2" ? "map_b2" : "map_a2");
        // Both orders are used up when the login has reached the service. In the first case
        // next_login has its usual value from the start, and only the refusal is waited for.
        until([&] { return service->next_login == is_answered && !service->refuse_next_login; });
        // One more second, 20 times 0.05, for the client to hear of it. A login that is ignored
        // gives no sign that could be waited for.
        for (int i = 0; i < 20; ++i) frame(0.05);
        EXPECT_FALSE(arvid.in_game());
        EXPECT_EQ(arvid.refused, c.status);
        // Only the broken connection counts as a failed warp. Silence alone must not set it within
        // this second.
        EXPECT_EQ(lost, c.login == ends_the_line);
        arvid.free();
    }
}

// ---- Fighting ----

TEST_F(PracticeTest, MonsterFightsBackDiesDropsAndComesBack) {
    Client& arvid = log_in("guest", 0);
    Player& player = service->player("Arvid");
    const MapKind::Pack& pack = player.map.kind.packs[0];
    player.warp(player.map.kind.name, pack.at);
    arvid.heard.clear();
    const i64 gold = player.character.gold;

    // One metre away, near enough for blows from both sides.
    const u32 dog = player.map.add_monster(101, pack.at + Vec2(100, 0)).vid;
    arvid.send_target(dog);
    until([&] { return vid_in(arvid.last(GC_TARGET)) == dog; });
    arvid.send_attack(dog);
    // The damage packet begins with the vid of the one who is hurt, so this waits for the dog's
    // answer and not for the player's own blow.
    until([&] {
        const Bytes damage = arvid.last(GC_DAMAGE_INFO);
        return vid_in(damage) == player.vid;  // it bites back
    });
    // The dog can still be looked up on the map when it has just died, which is what lets this
    // loop end. A second passes after each blow.
    while (!player.map.monster(dog)->dead()) {
        arvid.send_attack(dog);
        pass(1);
    }
    EXPECT_GT(player.character.exp, 0);

    until([&] { return !arvid.last(GC_ITEM_GROUND_ADD).empty(); });
    // The vid of the thing on the ground begins at byte 13 of this packet, not right behind the
    // opcode.
    arvid.send_item_pickup(vid_in(arvid.last(GC_ITEM_GROUND_ADD), 13));
    until([&] { return player.character.gold > gold; });
    EXPECT_EQ(mistakes(), NONE);

    // One of the village's own. Those that a test adds don't come back.
    const u32 own = player.map.monsters().begin()->first;
    // Hit directly and with far more than it can bear, so one blow is enough.
    player.map.hit(*player.map.monster(own), player, 10000);
    arvid.heard.clear();
    pass(25);
    until([&] { return !arvid.last(GC_CHARACTER_ADD).empty(); });
    // The monster that takes its place has a new vid, so the old one must not be found any more.
    EXPECT_EQ(player.map.monster(own), nullptr);
}

TEST_F(PracticeTest, BeastsHurtAndRecover) {
    log_in("guest", 0);
    Player& player = service->player("Arvid");
    const MapKind::Pack& pack = player.map.kind.packs[2];  // of his own level
    player.warp(player.map.kind.name, pack.at);
    platform.random = [] { return 0.99; };  // it bites as hard as it can
    Monster& boar = player.map.add_monster(103, pack.at + Vec2(100, 0));
    player.map.hit(boar, player, 100);
    // Eight seconds of biting have to cost him more than a tenth of his life. The boar must still
    // lack exactly the 100 points of the first hit, so it mends nothing meanwhile.
    pass(8);
    EXPECT_LT(player.hp, player.most_hp * 9 / 10);
    EXPECT_EQ(boar.hp, boar.most_hp - 100) << "not while it fights";
    // Taking him away ends the fight, and only then does the boar recover.
    player.warp(player.map.kind.name);
    pass(40);
    EXPECT_EQ(boar.hp, boar.most_hp);
}

TEST_F(PracticeTest, PotionsAndGoodBlowsAreSeen) {
    Client& arvid = log_in("guest", 0);
    Player& player = service->player("Arvid");
    Monster& king = player.map.add_monster(112, player.at);
    // The whole packet is compared, so both the effect and the actor who shows it must be right.
    const auto seen = [&](const Actor& actor, u8 what) {
        until([&] { return arvid.last(GC_SPECIAL_EFFECT) == packet_of(GC_SPECIAL_EFFECT, actor.vid, what); });
    };
    player.put_item(3, {&service->world.items.at(402), 1});
    // His sp is full, so the potion is refused. There is just one of it, and the second use works
    // only if the refusal didn't take it away.
    arvid.send_item_use(3);
    until([&] { return arvid.ever_heard(GC_CHAT, "NOT_THIRSTY"); });
    player.character.sp = 0;
    arvid.send_item_use(3);
    seen(player, 2);
    // The draws are fixed, so each attack has a known outcome: 0.1 shows effect 5 on the player,
    // and 0.17 shows effect 6 on the king.
    platform.random = [] { return 0.1; };
    arvid.send_attack(king.vid);
    seen(player, 5);
    platform.random = [] { return 0.17; };
    arvid.send_attack(king.vid);
    seen(king, 6);
}

TEST_F(PracticeTest, WhatFliesHitsWhenItArrives) {
    constexpr int BOLT = 91;
    Client& mirela = log_in("guest", 1);
    Player& player = service->player("Mirela");
    const int sp = player.character.sp;
    player.character.skills[BOLT] = 1;
    // Ten metres away, so that the bolt needs some time to arrive.
    const Monster& king = player.map.add_monster(112, player.at + Vec2(1000, 0));
    const int whole = king.hp;
    mirela.send_use_skill(BOLT, king.vid);
    // The price is paid when the skill is used, not when it hits, so the falling sp marks the
    // start of the flight.
    until([&] { return player.character.sp < sp; });
    // After 0.9 seconds the bolt is still on its way; 0.4 seconds later it must have hit. Both the
    // distance and its speed go into these numbers.
    pass(0.9);
    EXPECT_EQ(king.hp, whole);
    pass(0.4);
    EXPECT_LT(king.hp, whole);
    EXPECT_EQ(mistakes(), NONE);
}

TEST_F(PracticeTest, SkillsHitOtherPlayersAsTheyHitMonsters) {
    constexpr int BOLT = 91, HIGHEST_LEVEL = 40, ATTACKS_ANYONE = 2;
    Client& mirela = log_in("guest", 1);
    // This client isn't kept in a variable, because the test needs only her player on the
    // service's side.
    root.add<Client>("guest2", "guest", 0).connect_to_server();
    until([&] { return service->find_player("Selma"); });
    Player &player = service->player("Mirela"), &selma = service->player("Selma");
    const int sp = player.character.sp;
    player.character.skills[BOLT] = HIGHEST_LEVEL;
    mirela.send_use_skill(BOLT, selma.vid);
    until([&] { return logged("attacks Selma, with whom he lives in peace"); });
    // The refusal comes before the price: nothing may be paid for an attack that isn't allowed.
    EXPECT_EQ(player.character.sp, sp);

    player.character.pk_mode = ATTACKS_ANYONE;
    mirela.send_use_skill(BOLT, selma.vid);
    until([&] { return player.character.sp < sp; });
    // The sp is already paid here, but the bolt still flies, so she must be unhurt until it
    // arrives.
    EXPECT_EQ(selma.hp, selma.most_hp);
    pass(1);
    EXPECT_LT(selma.hp, selma.most_hp / 2);
}

TEST_F(PracticeTest, WhoDiesRisesHereOrInTown) {
    Client& arvid = log_in("guest", 0);
    Player& player = service->player("Arvid");
    for (const std::string where : {"here", "town"}) {
        // Ten metres from the start, so that his place afterwards tells the two ways of rising
        // apart.
        player.warp(player.map.kind.name, player.map.kind.start + Vec2(1000, 0));
        player.kill();
        until([&] { return arvid.get_current_phase() == PHASE_DEAD; });
        EXPECT_EQ(vid_in(arvid.last(GC_DEAD)), player.vid);
        // Enough for the next level, given to one who is dead. He must still be able to rise in
        // the usual way after it.
        player.gain_exp(player.character.next_exp());  // his party fights on
        arvid.send_chat("/restart_" + where);
        until([&] { return arvid.in_game(); });
        EXPECT_FALSE(player.dead());
        // One comparison serves both rounds: he must be at the start after "town", and must not be
        // there after "here".
        EXPECT_EQ(player.at == player.map.kind.start, where == "town");
    }
}

TEST_F(PracticeTest, WhoHuntsByItselfIsToldOfAnEmptyField) {
    Client& arvid = log_in("guest", 0);
    Player& player = service->player("Arvid");
    player.at = {};  // in a corner of the map
    arvid.send_chat("/auto_hunt start 0?0?0 empty 60 1 0");
    until([&] { return arvid.heard_text(GC_CHAT, "NO_BEASTS_NEAR"); });
    player.kill();
    EXPECT_TRUE(player.affects & Player::HUNTS_BY_ITSELF);  // as one goes on seeing when it has risen
}

TEST_F(PracticeTest, NobodyArrivesInAWell) {
    // The content has to be in place before the service starts, so the one that already runs is
    // ended and a new one is started. It stays in scope for the rest of the test.
    const PracticeContent content;
    service->free();
    service = start_service();
    log_in("guest", 0);
    Player& arvid = service->player("Arvid");
    // place() turns coordinates within the map into those of the world, which players and warps
    // use.
    const Vec2 well = arvid.map.kind.place({512.3f, 501});
    arvid.warp(arvid.map.kind.name, well);
    EXPECT_GT(glm::distance(arvid.at, well), 1.3f * METRE);

    const GameMap& meadow = service->map("map_c2");
    const Vec2 bridge = meadow.kind.place({261, 295});
    // A bridge is ground to stand on, so the place must come back unchanged, not moved aside as at
    // the well.
    EXPECT_EQ(meadow.place_beside_others(bridge), bridge);
}

// Who wants to fight a neighbour only has to leave the place where he has arrived.
TEST_F(PracticeTest, PeaceReignsWherePlayersArrive) {
    const PracticeContent content;
    service->free();
    service = start_service();
    Client& client = log_in("guest", 0);
    log_in("guest2", 0);
    Player &arvid = service->player("Arvid"), &selma = service->player("Selma");
    constexpr int ATTACKS_ANYONE = 2;
    arvid.character.pk_mode = ATTACKS_ANYONE;
    // Both stand on the same spot, so distance can't be the reason why she is no victim.
    arvid.at = selma.at = arvid.map.kind.start;
    EXPECT_FALSE(victim(arvid, selma.vid, METRE));
    for (const char* name : {"Odo", "Runa", "Hakon"})
        EXPECT_FALSE(arvid.map.is_peaceful(service->account_with(name)->character(name)->at)) << name;
    // Ten metres further they again share one spot. Only the ground has changed, and now she can
    // be attacked.
    arvid.at = selma.at = arvid.map.kind.start + Vec2(10 * METRE, 0);
    EXPECT_TRUE(victim(arvid, selma.vid, METRE));
    // The beast stands on the peaceful ground while he is outside it, so it is the place of the
    // one attacked that protects it.
    client.send_target(arvid.map.add_monster(101, arvid.map.kind.start).vid);
    until([&] { return client.ever_heard(GC_CHAT, "BEASTS_ARE_SAFE"); });
}

// From behind the houses around the square they all run to him, and never through a wall.
TEST_F(PracticeTest, MonstersWalkAroundWalls) {
    const PracticeContent content;
    service->free();
    service = start_service();
    log_in("guest", 0);
    Player& player = service->player("Arvid");
    // The test reads the walls from the file itself, so that the way of the monsters is judged
    // without asking the service.
    AttributeGrid walls;
    walls.read("Assets/Data/collisioni/attr_map_a2.atr");
    EXPECT_TRUE(player.map.is_peaceful(player.at));  // where he begins, none would hunt him
    player.at = player.map.kind.packs.front().at;
    const auto blocked = [&](Vec2 at) { return (walls.at(i64(at.x), i64(at.y)) & AttributeGrid::ATTR_BLOCK) != 0; };

    std::vector<u32> pack;
    // Steps of 0.26 radians, 24 of them, reach almost around the circle: the last is at 5.98 of
    // 6.28. Each monster begins 30 metres from the player, and those who would stand in a wall are
    // left out.
    for (int i = 0; i < 24; ++i) {
        const float angle = float(i) * 0.26f;
        const Vec2 at = player.at + 3000.0f * Vec2(std::cos(angle), std::sin(angle));
        if (blocked(at)) continue;
        Monster& dog = player.map.add_monster(101, at);
        // The prey is set by hand, since at this distance they might not notice him by themselves.
        dog.prey = player.vid;
        pack.push_back(dog.vid);
    }
    size_t arrived = 0;
    for (int i = 0; i < 400; ++i) {
        // His life is filled up in every frame, or the pack could kill him and the hunt would end
        // early.
        player.hp = player.most_hp;
        frame(0.05);
        // Counted anew in every frame, so after the loop it holds those near him in the last one,
        // after 20 seconds.
        arrived = 0;
        for (const u32 vid : pack) {
            const Vec2 at = player.map.monster(vid)->at;
            ASSERT_FALSE(blocked(at)) << at.x << ", " << at.y;
            // Within four metres counts as arrived, since not all of them find room right beside
            // him.
            arrived += glm::distance(at, player.at) < 400;
        }
    }
    // Makes sure that the walls didn't leave out so many that the next check would say little.
    EXPECT_GT(pack.size(), 12u);
    EXPECT_GT(arrived, pack.size() * 2 / 3);
}

TEST_F(PracticeTest, PackHuntsWithItsLeaderAroundThePreyAndOneAfterTheOther) {
    log_in("guest", 0);
    Player& player = service->player("Arvid");
    player.warp(player.map.kind.name, player.map.kind.packs[2].at);
    std::vector<const Monster*> pack;
    for (const u32 kind : {106, 102, 102, 102, 102, 102, 102}) {
        // They begin seven metres away on one side, only 10 units from each other, so they have to
        // spread out to pass the checks of room below.
        Monster& beast = player.map.add_monster(kind, player.at + Vec2(10 * float(pack.size()), 700));
        // The pointers are kept while more beasts are added and for the whole hunt, so the map
        // must not move its monsters in memory.
        pack.push_back(&beast);
    }
    // A set, because the same bite is seen in many rounds until the beast's next one. It also puts
    // the times of all of them in order.
    std::set<double> bites;
    for (int i = 0; i < 200; ++i) {
        pass(0.1);
        for (const Monster* one : pack) bites.insert(one->struck_at);
        player.hp = player.most_hp;
    }
    EXPECT_GT(bites.size(), 20u);
    // Bites that follow each other, whichever beasts they come from, must be more than half a
    // second apart.
    for (auto next = std::next(bites.begin()); next != bites.end(); ++next) EXPECT_GT(*next - *std::prev(next), 0.5);
    EXPECT_FALSE(is_leader_aside(*pack.front(), player)) << "he looks north, and they came from the south";
    for (const Monster* one : pack) {
        EXPECT_LT(glm::distance(one->at, player.at), 5 * METRE);  // some wait behind the others
        // A copy is turned to the player to learn the right direction, while the beast itself
        // stays as the service left it.
        Monster facing = *one;
        facing.turn_to(player.at);
        EXPECT_EQ(one->direction, facing.direction) << one->name;
        for (const Monster* other : pack) {
            // Longer beasts need more room: two with a length of 100 each must be more than 70
            // apart.
            const float room = 0.35f * (one->type->length + other->type->length);
            if (one != other) EXPECT_GT(glm::distance(one->at, other->at), room) << one->name << ", " << other->name;
        }
    }
}

TEST_F(PracticeTest, SkillsThatLastMakeStrongerForAWhile) {
    Client& arvid = log_in("guest", 0);
    Player& player = service->player("Arvid");
    arvid.send_chat("/skillup 4");
    until([&] { return player.character.skills[4] == 1; });
    arvid.send_use_skill(4);
    until([&] { return vid_in(arvid.last(GC_AFFECT_ADD)) == 4; });
    EXPECT_EQ(vid_in(arvid.last(GC_AFFECT_ADD), 14), 60u);  // seconds
    EXPECT_EQ(player.strength(), 2);
    // Longer than the 60 seconds it lasts, so it has to be over. The strength must then fall back
    // to what it was.
    pass(65);
    until([&] { return vid_in(arvid.last(GC_AFFECT_REMOVE)) == 4; });
    EXPECT_EQ(player.strength(), 0);

    constexpr int FIRM_STEP = 5;  // is passive
    player.character.skills[FIRM_STEP] = 3;
    // The strength counts without any use of the skill. Trying to use it is answered with a line
    // of chat, not logged as a mistake.
    EXPECT_EQ(player.strength(), 6);
    arvid.send_use_skill(FIRM_STEP);
    until([&] { return arvid.heard_text(GC_CHAT, "^SKILL_IS_PASSIVE*^"); });
}

TEST_F(PracticeTest, SkillsAreChosenRefusedAndSwitchedOff) {
    constexpr int OF_THE_OTHER_BRANCH = 16, WHIRL = 3, CUT = 1;
    Client& arvid = log_in("guest", 0);
    Player& player = service->player("Arvid");
    Character& character = player.character;
    // The smallest int, whose negative doesn't fit into an int. It must be logged as one mistake
    // and change nothing.
    arvid.send_chat("/skillup -2147483648");
    until([&] { return mistakes().size() == 1; });
    // Cleared so that the count of mistakes below begins at zero.
    log.clear();
    arvid.send_chat(fill_text("/skillup %d", WHIRL));
    arvid.send_chat(fill_text("/skillup %d", OF_THE_OTHER_BRANCH));
    until([&] { return arvid.heard_text(GC_CHAT, "^OTHER_BRANCH*^"); });
    // The whole map is compared, so the refused skills must not have left even an entry of 0.
    EXPECT_EQ(character.skills, (std::map<int, int>{{WHIRL, 1}}));
    EXPECT_EQ(character.skill_group, 1);

    const int before = character.sp;
    // Three uses and two mistakes: the first skill isn't known, the second use works, and the
    // third comes too soon after it.
    for (const int skill : {CUT, WHIRL, WHIRL}) arvid.send_use_skill(u32(skill));
    until([&] { return mistakes().size() == 2; });
    EXPECT_EQ(mistakes()[0], "[practice] Arvid: uses skill 1, but doesn't know it");
    EXPECT_TRUE(mistakes()[1].starts_with("[practice] Arvid: uses skill 3, but has to wait"));
    // Only the use that worked is paid for, and at the price of level 1.
    EXPECT_EQ(character.sp, before - service->world.skills.at(WHIRL).price(1));

    const auto& skills = service->world.skills;
    // The first skill that toggles is looked up in the world's list, so the test doesn't depend on
    // its number.
    const auto toggle = std::ranges::find_if(skills, [](const auto& skill) { return skill.second.toggles; })->first;
    character.skills[toggle] = 1;
    // The first use switches it on and the second off. The wait between them keeps the two apart.
    arvid.send_use_skill(u32(toggle));
    until([&] { return player.is_strengthened(toggle); });
    arvid.send_use_skill(u32(toggle));
    until([&] { return !player.is_strengthened(toggle); });
}

// ---- Other players ----

TEST_F(PracticeTest, PlayersSeeAndHearEachOther) {
    Client& arvid = log_in("guest", 0);
    Client& sunna = log_in("newcomer", Client::NO_SLOT);
    sunna.slot = 0;
    sunna.send_character_create(0, "Sunna", 5);
    sunna.send_character_select(0);
    until([&] { return sunna.in_game(); });
    const u32 vid = service->player("Sunna").vid;

    const Vec2 at = service->player("Sunna").at;
    // A small step of 30 units, which the service takes for a walk and passes on to the other
    // player.
    sunna.report_player_position(int(at.x) + 30, int(at.y), 18);
    until([&] { return vid_in(arvid.last(GC_MOVE), 4) == vid; });
    sunna.send_chat("hello");
    until([&] { return arvid.heard_text(GC_CHAT, "Sunna : hello"); });
    // She is found although the name is written in small letters here and in capitals below.
    arvid.send_whisper("sunna", "psst");
    until([&] { return sunna.heard_text(GC_WHISPER, "psst"); });
    arvid.send_messenger_add_by_name("SUNNA");
    // Adding her doesn't make her a friend at once: she is asked first.
    until([&] { return sunna.heard_text(GC_CHAT, "messenger_auth Arvid"); });

    service->player("Arvid").character.pk_mode = 2;  // he attacks anyone
    arvid.send_attack(vid);
    until([&] { return service->player("Sunna").hp < service->player("Sunna").most_hp; });

    // The connection is cut on the service's side, without a farewell from her client. The other
    // must still be told that she is gone.
    service->player("Sunna").line.hang_up();
    until([&] { return vid_in(arvid.last(GC_CHARACTER_DEL)) == vid; });
    EXPECT_EQ(mistakes(), NONE);
}

TEST_F(PracticeTest, OthersSeeWhatOneWearsAndRides) {
    const auto said = [&](Client& client, u8 opcode, size_t offset) { return vid_in(client.last(opcode), offset); };
    Client& arvid = log_in("guest", 0);
    // The same order mounts and dismounts. Each state is awaited before the next order, and the
    // number at byte 52 is 0 when he is on foot.
    arvid.send_chat("/ride");
    until([&] { return said(arvid, GC_CHARACTER_UPDATE, 52) > 0; });
    arvid.send_chat("/ride");
    until([&] { return said(arvid, GC_CHARACTER_UPDATE, 52) == 0; });
    arvid.send_chat("/ride");
    until([&] { return said(arvid, GC_CHARACTER_UPDATE, 52) > 0; });
    service->player("Arvid").put_item(0, {&service->world.items.at(304), 1});
    arvid.send_item_use(0);
    until([&] { return said(arvid, GC_CHARACTER_UPDATE, 17) == 1; });  // the straw hat

    arvid.send_chat("/market 30");
    std::set<u32> people, races;
    // The packets are gone through again on each try. The sets make that harmless, as somebody
    // seen twice counts once.
    until([&] {
        for (const Bytes& packet : arvid.heard) {
            if (packet[0] == GC_CHAR_ADDITIONAL_INFO) people.insert(vid_in(packet));
            if (packet[0] == GC_CHARACTER_ADD && packet[21] == u8(ActorKind::PLAYER)) races.insert(packet[22]);
        }
        // Thirty were asked for; one more and the world's shops complete the number.
        return people.size() == 31 + service->world.shops.size();
    });
    EXPECT_GT(races.size(), 3u);
    arvid.heard.clear();
    pass(5);
    // Some of them have to move by themselves within the time, and the packet names the one who
    // does so at byte 4.
    until([&] { return people.contains(vid_in(arvid.last(GC_MOVE), 4)); });
    arvid.send_chat("/market");
    until([&] { return people.contains(vid_in(arvid.last(GC_CHARACTER_DEL))); });
    EXPECT_EQ(mistakes(), NONE);
}

TEST(Say, WhoStandsBeyondTheEdgeIsShownAtIt) {
    Actor actor;
    actor.at = {-1600, 500};
    // Read as an unsigned number, -1600 would be more than four billion. It is sent as 0 instead,
    // and y, which is within the map, stays 500.
    const Bytes packet = say::appears(actor);
    EXPECT_EQ(vid_in(packet, 9), 0u);
    EXPECT_EQ(vid_in(packet, 13), 500u);
}

TEST_F(PracticeTest, GameMastersHaveTheirWay) {
    Client& arvid = log_in("guest", 0);
    arvid.send_chat("/level 20");
    arvid.send_chat("/item 401 7");
    arvid.send_chat("/mob 106");
    arvid.phase_changed.connect(&arvid, [&](int phase) {
        if (phase == PHASE_LOADING) arvid.send_item_use(0);  // too early: it isn't even sent
    });
    arvid.send_chat("/warp 2560.5 430");  // on the other map
    // The start of the warp is awaited first. Without that the next wait would be over at once, as
    // he is still in the game on the old map.
    until([&] { return arvid._is_warping; });
    until([&] { return service->find_player("Arvid") && arvid.in_game(); });
    const Player& told = service->player("Arvid");
    EXPECT_EQ(told.map.kind.name, "map_b2");
    // The order is given in metres, so 2560.5 and 430 become 256050 and 43000 units.
    EXPECT_EQ(told.at, Vec2(256050, 43000));
    EXPECT_EQ(told.level, 20);
    // Ten were there and seven are added. If the use during loading had been sent, one would be
    // missing.
    EXPECT_EQ(told.character.bag.at(0)->count, 17u);
    const auto& monsters = service->map("map_a2").monsters();
    EXPECT_EQ(std::ranges::count(monsters, 106u, [](const auto& one) { return one.second.race; }), 2);
    EXPECT_EQ(mistakes(), NONE);
}

// ---- Belongings ----

TEST_F(PracticeTest, BelongingsSurviveTheServicesEnd) {
    Client& arvid = log_in("guest", 0);
    // This refers into the running service, so it may be used only until the service is freed
    // below.
    Character& character = service->player("Arvid").character;
    const auto is_worn = [&](u32 vnum) { return character.weapon() && character.weapon()->kind->vnum == vnum; };

    service->player("Arvid").character.gold = 1000;
    const auto& merchants = service->map("map_a2").merchants();
    // The smith is found by name, because vids are given out while the service runs.
    const auto& [smith, told] = *std::ranges::find(merchants, "Smith", [](const auto& one) { return one.second.name; });
    EXPECT_EQ(told.wares.items().size(), told.type->sells.size()) << "there is a place for each, however tall";
    arvid.send_on_click(smith);
    until([&] { return arvid.heard_text(GC_CHAT, "^TOO_FAR_AWAY*^"); });
    service->player("Arvid").warp("map_a2", service->map("map_a2").kind.stands[1].at);
    arvid.send_on_click(smith);
    until([&] { return !arvid.last(GC_SHOP).empty(); });
    arvid.send_shop_buy(2);  // daggers for 220
    // 1000 less 220 for the daggers leaves 780, which is too little for the sword that is tried
    // next.
    until([&] { return character.gold == 780; });
    arvid.send_shop_buy(1);  // a sword for 1500
    until([&] { return arvid.last(GC_SHOP)[3] == say::SHOP_NO_MONEY; });
    arvid.send_shop_end();

    const auto is_daggers = [](const auto& entry) { return entry.second.kind->vnum == 60; };
    // Which cell the daggers went to isn't known, so it is looked up by their kind.
    arvid.send_item_use(std::ranges::find_if(character.bag.items(), is_daggers)->first);
    until([&] { return is_worn(60); });
    arvid.send_quickslot_add(4, 1, 7);
    arvid.send_chat("/stat st");
    arvid.send_chat("/skillup 4");
    until([&] { return character.skills[4] == 1; });
    EXPECT_EQ(character.st, 7);
    arvid.send_use_skill(4);
    until([&] { return character.sp < character.most_sp(); });
    EXPECT_EQ(mistakes(), NONE);

    // Copied before the service ends, since the player it belongs to goes with it.
    const Vec2 at = service->player("Arvid").at;
    service->free();
    arvid.free();
    // A new service starts with what the old one has stored, so what follows can't come from
    // memory that both share.
    service = start_service();
    log_in("guest", 0);
    const Player& back = service->player("Arvid");
    EXPECT_EQ(back.at, at);
    EXPECT_EQ(back.character.gold, 780);
    EXPECT_EQ(back.character.weapon()->kind->vnum, 60u);
    EXPECT_EQ(back.character.quickslots[4].value, 7);
    EXPECT_EQ(back.character.skills.at(4), 1);
}

TEST_F(PracticeTest, WhoStoodWhereTheWorldHasNoLandAnyMoreBeginsAtItsStart) {
    Client& arvid = log_in("guest", 0);
    // A negative x lies outside every map. He is put there directly, because no walk could bring
    // him there.
    service->player("Arvid").at = {-5, 7};
    service->free();
    arvid.free();
    service = start_service();
    log_in("guest", 0);
    const Player& back = service->player("Arvid");
    EXPECT_EQ(back.at, back.map.kind.start);
}

TEST(Bag, TallItemsNeedTheCellsBelow) {
    const ItemKind sword = {.vnum = 1, .name = "sword", .wear = WEAPON, .height = 3};
    const ItemKind potion = {.vnum = 2, .name = "potion", .most = 5};
    Bag bag;
    bag.put(0, {&sword, 1});
    // A row has five cells, so the sword of height 3 takes 0, 5 and 10. Cell 15 is the first free
    // one below it.
    EXPECT_FALSE(bag.fits(potion, 10));
    EXPECT_TRUE(bag.fits(potion, 15));
    EXPECT_FALSE(bag.fits(sword, 35));  // it would end on the next page
    // The last argument names a cell whose item is left out of account. Moving the sword from 0 to
    // 5 would otherwise fail on its own cells 5 and 10.
    EXPECT_TRUE(bag.fits(sword, 5, 0));
    EXPECT_FALSE(bag.fits(potion, Bag::worn(WEAPON)));
    bag.put(1, {&potion, 4});
    // One more fits on the four, as five is the most. Two would make six, so they need the next
    // free cell.
    EXPECT_EQ(bag.place_for({&potion, 1}), 1);
    EXPECT_EQ(bag.place_for({&potion, 2}), 2);
}

TEST_F(PracticeTest, OnlyTheBagIsHandedOverAndTheLockedStorageStaysAsItIs) {
    constexpr int BAG = int(Window::bag), STORAGE = int(Window::storage), MATERIALS = int(Window::materials);
    Client& arvid = log_in("guest", 0);
    Player& player = service->player("Arvid");
    // One of the ten in cell 0 is to go into the storage. The order is logged and refused, and the
    // storage stays empty.
    arvid.send_item_move(0, 0, 1, BAG, STORAGE);
    until([&] { return logged("Arvid: moves 1 of 10 to window 4"); });
    EXPECT_EQ(player.bag(Window::storage)->items().size(), 0u);
    // Cell 0 holds something in the bag, but the order names another window, so there is nothing
    // to hand over.
    arvid.send_item_give(player.map.merchants().begin()->first, 0, 1, MATERIALS);
    until([&] { return logged("Arvid: hands over nothing: cell 0 of window 6"); });
}

// ---- Mistakes ----

// Whatever the client can send, the service finds its end; a chat line behind each shows it.
TEST_F(PracticeTest, EveryPacketOfTheClientIsUnderstood) {
    Client& arvid = log_in("guest", 0);
    NetworkManager& s = arvid;
    const Bytes four(4), one(1);
    const std::vector<std::function<void()>> calls = {
        [&] { s.send_item_use_to_item(1, 2); },
        [&] { s.send_item_give(1, 2, 3); },
        [&] { s.send_character_position(1); },
        [&] { s.send_quickslot_del(1), s.send_quickslot_swap(1, 2); },
        [&] { s.send_script_answer(1), s.send_script_button(1), s.send_script_select_item(1); },
        [&] { s.send_quest_input_string("a"), s.send_quest_input_long_string("b"), s.send_quest_confirm(true, 1); },
        [&] { s.send_shop(0, 0), s.send_shop(1, 0), s.send_shop(2, 0), s.send_shop(3, 0); },
        [&] { s.send_messenger_add_by_vid(1), s.send_messenger_add_by_name("a"), s.send_messenger_remove("a"); },
        [&] { s.send_exchange(0, 1), s.send_party_invite(1), s.send_party_invite_answer(true, 1); },
        [&] { s.send_party_remove(1), s.send_party_set_state(1, 2), s.send_party_use_skill(1, 2); },
        [&] { s.send_party_parameter(1); },
        [&] { s.send_guild_command(GuildOrder::INVITE, four), s.send_guild_post_comment("hello"); },
        [&] { s.send_guild_delete_comment(1), s.send_guild_refresh_comment(), s.send_guild_use_skill(1, 2); },
        [&] { s.send_answer_make_guild("a"); },
        [&] { s.send_guild_request_page(1, 2), s.send_guild_request_name(1, "a"), s.send_guild_request(1, 2); },
        [&] { s.send_safebox_checkin(1, 2, 3), s.send_safebox_checkout(1, 2, 3), s.send_safebox_item_move(1, 2); },
        [&] { s.send_mall_checkout(1, 2, 3), s.send_refine(1, 2), s.send_offline_shop(MarketOrder::BUY); },
        [&] { s.send_shop_search(packet_of(CG_SHOP_SEARCH, zeros<44>)); },
        [&] { s.send_switchbot(0, 1, Bytes(30)), s.send_switchbot(1), s.send_dungeon(1); },
        [&] { s.send_buff_npc_create(1, "a", 0), s.send_buff_npc_action(1), s.send_dragon_soul_refine(1); },
        [&] { s.send_sash(1), s.send_cube(1), s.send_shoot(), s.send_add_fly_targeting(1, 2, 3), s.send_captcha(1); },
    };
    for (size_t i = 0; i < calls.size(); ++i) {
        const std::string line = "line " + std::to_string(i) + ".";
        calls[i]();
        // If the service took a wrong length for one of the packets before, it would read this
        // line from the wrong byte, and it would never come back.
        s.send_chat(line);
        until([&] { return arvid.heard_text(GC_CHAT, line); });
    }
    EXPECT_TRUE(logged("[practice] Arvid: packet 213 has no answer in phase GAME"));
}

TEST_F(PracticeTest, MistakesAreReadableAndEndALineThatCantBeRead) {
    Client& arvid = log_in("guest", 0);
    arvid.send_attack(77);
    // A place so far from where he stands can't be reached by walking, so the service logs it.
    arvid.send_move(1, 1, 0);
    until([&] { return logged("Arvid: is suddenly"); });
    EXPECT_TRUE(logged("[practice] Arvid: attacks 77, who isn't a monster here"));
    const Vec2 at = service->player("Arvid").at;
    // A little time passes between the two reports, so that the service can set the distance
    // against it: 1500 units are the 15.0 metres in the log.
    frame(0.05);
    arvid.send_move(int(at.x) + 1500, int(at.y), 0);
    until([&] { return logged("Arvid: goes 15.0 m in 0."); });

    // The chat packet itself is well formed: its six bytes are opcode, length, type, one letter
    // and a closing zero. Only the sequence byte behind it is wrong, 99 or 0x63, and that ends the
    // connection.
    arvid._send_encrypted(packet_of(CG_CHAT, u16(6), u8(0), as_bytes("a"), u8(0), u8(99)));
    until([&] { return logged("packet 231 ends with sequence byte 0x63"); });
    EXPECT_EQ(service->find_player("Arvid"), nullptr);

    arvid.free();
    Client& mirela = log_in("guest", 1);
    // 200 is 0xC8, which begins no packet. Its length can't be known, so nothing behind it could
    // be read either.
    mirela._send_encrypted(packet_of(u8(200), zeros<20>));
    until([&] { return logged("[practice] Mirela: no packet begins with 0xC8"); });
}

TEST_F(PracticeTest, WhoeverReadsNothingIsToldNothingMore) {
    // Claims that 5 MiB wait to be sent, however much is really written, as if the other end never
    // read.
    struct Deaf : ScriptedServer {
        size_t unsent() const override { return 5 << 20; }
    };
    auto deaf = std::make_unique<Deaf>();
    deaf->connect("", 0);
    // The reference turns empty when the service frees the line, which is what the wait looks for.
    const Ref<Line> line = service->add<Line>(*service, std::move(deaf), nullptr);
    until([&] { return !line; });
    // Nobody has logged in on this line, so the log calls him somebody.
    EXPECT_EQ(mistakes(), std::vector<std::string>{"[practice] somebody: reads nothing of what it is told"});
}

TEST_F(PracticeTest, WorldThatDoesntHoldTogetherIsRefused) {
    // Three names lead nowhere: a monster, a map and an item. All of them must be logged, not just
    // the first.
    user_data.write("world.json", R"({
        "maps": [{"name": "a", "monsters": [{"vnum": 7}], "gates": [{"to": "b"}]}],
        "merchants": {"9": {"name": "Smith", "sells": [5]}}
    })");
    EXPECT_FALSE(read_world_file(user_data.absolute("world.json")));
    EXPECT_TRUE(logged("a names monster 7, which isn't there"));
    EXPECT_TRUE(logged("a names map b, which isn't there"));
    EXPECT_TRUE(logged("Smith names item 5, which isn't there"));
    EXPECT_FALSE(read_world_file("no/such/file"));

    // This world holds together by itself, so each refusal that follows comes from the file
    // written just before.
    user_data.write("world.json", R"({"maps": [{"name": "a"}]})");
    user_data.write("skills.json", "{}");
    // The line break puts the fault on the second line, and the log has to name that one.
    user_data.write("workshops.json", "{\"grades\": [\n}");
    EXPECT_FALSE(read_world_file(user_data.absolute("world.json")));
    EXPECT_TRUE(logged("workshops.json, line 2: "));
    user_data.write("workshops.json", "{}");
    user_data.write("mall.json", R"({"wheel": {"spins": 1}})");
    EXPECT_FALSE(read_world_file(user_data.absolute("world.json")));
    user_data.write("mall.json", "{}");
    // With the same world and the other files empty it is read, which shows that nothing else was
    // at fault before.
    EXPECT_TRUE(read_world_file(user_data.absolute("world.json")));
}

}  // namespace
