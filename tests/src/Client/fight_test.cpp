// Fights of the whole client against the practice service: what the player does becomes blows, packets and what he
// sees.
#include "tests/kit/fight_test.h"

#include <glm/geometric.hpp>

#include "practice/service/ailments.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/targeting.h"
#include "src/Network/network_manager.h"
#include "src/Services/asset_io.h"
#include "src/UI/Display/captcha_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/notification_ui.h"
#include "src/World/Ground/ground_item.h"
#include "tests/kit/picture_test.h"

namespace {

// Clicks, keys and signals set the client's player on beasts and people, and the outcome is looked
// up on both sides: an Entity is what the client shows, and told() gives what the service holds
// for it. A fight goes from the chosen target to a blow, from the blow to a hit when the weapon
// arrives, and from there to the service, whose answer changes health and state on the client. The
// tests either play this through or disturb it midway by moving, killing or healing somebody.
// Blows take time and answers have to travel, so checks mostly follow a wait.
TEST_F(FightTest, FromTheClickToWhatTheDeadLeaves) {
    Entity& dog = appears(STRAY_DOG, {8, 0});
    // The Ref turns empty when the entity is gone, which the last wait looks for. The plain
    // reference must not be used after that.
    const Ref<Entity> seen = dog;
    gc.world_manager->entity_clicked.emit(dog.entity_id);
    EXPECT_TRUE(gc.world_manager->click_moving);
    EXPECT_TRUE(gc.game_hud->target_panel->visible);

    until([&] { return hurt(dog); });
    const Vec3 way = dog.position - own().position;
    // The half metre allows for what has moved between the blow and this check. A dot product
    // above 0.95 below means that he faces the dog within about 18 degrees.
    EXPECT_LT(glm::length(way), gc.attacks.portata_attacco() + 0.5f);
    EXPECT_GT(glm::dot(own().get_facing_vector(), glm::normalize(way)), 0.95f);
    until([&] { return dog.hp == told(dog).hp; });
    until([&] { return dog.get_state() == EntityState::DEAD; });
    EXPECT_TRUE(told(dog).dead());
    EXPECT_EQ(gc._target_entity_id, -1);
    EXPECT_FALSE(gc.game_hud->target_panel->visible);

    until([&] { return !gc.world_manager->ground_items().empty(); });
    // The sum is read before the key is pressed, so a rise can be put down to the pick-up.
    const i64 gold = gc.points[POINT_GOLD];
    the_tree.input.key({.key = Key::z});
    until([&] { return gc.points[POINT_GOLD] > gold; });
    until([&] { return !seen; });  // it has faded away
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

// For people, in build/pictures: fight_menu, fight_blow, fight_hit, fight_fall, fight_hurt and fight_death.
TEST_F(FightTest, AFightInPictures) {
    drawn_screen();  // asks for the pictures
    wait_for_pictures();
    const auto show = [](const std::string& moment) { keep_picture("fight_" + moment, drawn_screen()); };
    constexpr u32 SOMEBODY = 90000;
    // She is made on the client alone and the service knows nothing of her, which is enough for a
    // menu but not for a fight.
    gc.world_manager->spawn_entity(SOMEBODY, own().position.x - 3, own().position.z, {.name = "Mirela", .vnum = 3});
    gc.world_manager->entity_clicked.emit(SOMEBODY);
    play(0.5);
    show("menu");

    Entity& dog = appears(STRAY_DOG, {4, -2});
    gc.world_manager->entity_clicked.emit(dog.entity_id);
    until([&] { return own().is_attacking; });
    show("blow");
    until([&] { return hurt(dog); });
    // A moment later the mark of the hit is there to be seen; the picture at the very instant of
    // the damage could miss it.
    play(0.15);
    EXPECT_TRUE(gc.world_manager->child("Effetto_target"));
    show("hit");
    until([&] { return !dog.is_alive; });
    play(0.6);
    show("fall");
    play(1);
    told().hurt(35);
    play(0.3);
    show("hurt");
    told().kill();
    play(1.5);
    show("death");
}

// Each blow's hit reaches the server when the weapon arrives, and the next blow follows as the table of blows says.
TEST_F(FightTest, BlowsAndHitsKeepTheirTime) {
    struct Swing {
        double at, until_hit;
        int motion;
    };
    std::vector<Swing> swings;
    std::vector<double> hits;
    own().colpo_avviato.connect(&root, [&](const std::string&, double until_hit) {
        swings.push_back({now(), until_hit, own().motion_colpo});
    });
    // Swings and hits are matched by their position in the two lists, so the comparison below
    // needs one such packet for each swing.
    gc.network_manager.packet_received.connect(&root, [&](int opcode, BytesView) {
        if (opcode == GC_DAMAGE_INFO) hits.push_back(now());
    });
    gc.world_manager->entity_clicked.emit(appears(OLD_GREYBACK, {2, 0}).entity_id);
    play(2.5);
    const Json times = AssetIO::read_json("Assets/Data/combo_pg.json")["0"]["onehand_sword"];
    // Four blows are measured, but the gap after the fourth needs the start of a fifth.
    ASSERT_GE(swings.size(), 5u);
    ASSERT_GE(hits.size(), 4u);
    for (size_t i = 0; i < 4; ++i) {
        // For i = 0 this reads combo_01 and expects motion 14, for i = 3 combo_04 and motion 17.
        // Column 4 holds the time until the hit.
        const Json blow = times[fill_text("combo_%02d", int(i) + 1)];
        EXPECT_EQ(swings[i].motion, 14 + int(i));
        EXPECT_NEAR(swings[i].until_hit, blow[4].as(0.0), 0.001);
        EXPECT_GE(hits[i] - swings[i].at, swings[i].until_hit - 0.001) << i;
        EXPECT_LT(hits[i] - swings[i].at, swings[i].until_hit + 0.1) << i;  // there and back
        // The first three blows give way to the next after the time in column 2, the fourth after
        // that in column 0.
        const double next = blow[i < 3 ? 2 : 0].as(0.0);                    // the last one is struck to its end
        // A blow can begin only with a frame, so the gap may be off by a frame at either end.
        EXPECT_NEAR(swings[i + 1].at - swings[i].at, next, 2 * FRAME) << i;
    }
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

// Whatever has changed since the blow began counts.
TEST_F(FightTest, AHitFindsItsTargetOrNobody) {
    Entity& beast = appears(OLD_GREYBACK, {2.9f, 0});
    // One blow is begun at 2.9, within reach, and the beast is moved while the weapon is still on
    // its way. Health is filled up first, so a wound can only come from this blow, and the two
    // seconds let the one before run out.
    const auto blow_at = [&](float away, const std::function<void()>& meanwhile) {
        play(2);
        told(beast).hp = told(beast).most_hp;
        beast.put_at(own().position + Vec3(2.9f, 0, 0));
        const int before = own().combo_seq;
        gc.world_manager->entity_clicked.emit(beast.entity_id);
        EXPECT_EQ(own().combo_seq, before + 1);
        gc.targets._on_target_deselected();  // only this one
        // Only the client's entity is moved; the service is not told.
        beast.put_at(own().position + Vec3(away, 0, 0));
        meanwhile();
        play(1);
        return hurt(beast);
    };
    const auto nothing = [] {};
    // The hit still counts at 3.4 and no longer at 3.6. That is further than a blow needs to
    // begin, since at 3.1 further down none is started.
    EXPECT_TRUE(blow_at(3.4f, nothing));
    EXPECT_FALSE(blow_at(3.6f, nothing));
    EXPECT_FALSE(blow_at(2, [&] { own().usando_skill = true; }));
    own().usando_skill = false;
    // A blow belongs to the number it began with, so raising the number makes it out of date
    // before it lands.
    EXPECT_FALSE(blow_at(2, [&] { ++own().combo_seq; }));  // the next one has begun

    beast.put_at(own().position + Vec3(3.1f, 0, 0));
    const int blows = own().combo_seq;
    // A click would send him walking towards the beast. Setting the target directly leaves him
    // where he stands.
    gc._target_entity_id = beast.entity_id;  // out of reach
    play(1);
    EXPECT_EQ(own().combo_seq, blows);
}

TEST_F(FightTest, TheKeyStrikesAllWhoStandBeforeHim) {
    own().turn_to({1, 0, 0});
    const Entity &before = appears(OLD_GREYBACK, {2, 1}), &behind = appears(OLD_GREYBACK, {-2, 0});
    // One stands slightly behind him but so near that it is struck all the same, the other
    // straight ahead but beyond the weapon's reach.
    const Entity &close = appears(OLD_GREYBACK, {-0.4f, 0}), &far = appears(OLD_GREYBACK, {3.2f, 0});
    hold_attack_key(0.1);
    until([&] { return hurt(before) && hurt(close); });
    EXPECT_FALSE(hurt(behind));
    EXPECT_FALSE(hurt(far));

    constexpr u32 HUNTING_BOW = 80, MERCHANT = 90000;
    wear(HUNTING_BOW);
    // The merchant stands on the player's own spot, nearer than the beasts, so a choice by
    // distance alone would take him.
    gc.world_manager->spawn_entity(MERCHANT, own().position.x, own().position.z, {.type = EntityType::NPC});
    own().combo_seq = 0;
    hold_attack_key(0.1);  // aims at somebody by itself
    ASSERT_TRUE(gc.targets.target());
    const Entity& target = *gc.targets.target();
    ASSERT_EQ(target.entity_type, EntityType::MONSTER);
    // The sword may have wounded this one already; with full health a new wound must come from the
    // bow.
    told(target).hp = told(target).most_hp;
    until([&] { return hurt(target); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(FightTest, ItEndsWhenOneOfTheTwoDies) {
    // Calm means that no new blow begins within three seconds.
    const auto stays_calm = [&] {
        const int blows = own().combo_seq;
        play(3);
        return own().combo_seq == blows;
    };
    const Entity& beast = appears(OLD_GREYBACK, {2, 0});
    gc.world_manager->entity_clicked.emit(beast.entity_id);
    until([&] { return hurt(beast); });
    told().kill();
    until([&] { return own().morto; });
    // A click made while he is dead must not be kept and turn into a fight once he has risen.
    gc.world_manager->entity_clicked.emit(beast.entity_id);
    told().rise(false);
    until([&] { return !own().morto; });
    EXPECT_TRUE(stays_calm());
    // The beast has to go, or it could disturb the second half, where a person is the opponent.
    told().map.remove_monster(beast.entity_id);

    told().character.pk_mode = 2;  // he fights anyone
    told().refresh_look();
    log_in("guest2", 0);
    practice::Player& selma = service->player("Selma");
    selma.warp("map_a2", told().at + Vec2(2 * METRE, 0));
    until([&] { return gc.other(selma.vid); });
    gc.world_manager->entity_clicked.emit(selma.vid);
    until([&] { return selma.hp < selma.most_hp; });
    selma.kill();
    until([&] { return !gc.other(selma.vid)->is_alive; });
    play(1);  // until his last blow is over
    selma.rise(false);
    // Her entity may be replaced when she rises, so it is looked up anew each time and may be
    // missing for a while.
    until([&] { return gc.other(selma.vid) && gc.other(selma.vid)->is_alive; });
    selma.hurt(1);  // of which he hears if he still has her as his target
    EXPECT_TRUE(stays_calm());
}

TEST_F(FightTest, ABeastThatStrollsOnIsReached) {
    constexpr float AS_FAR_AS_BEASTS_STROLL = 4 * METRE;
    Entity& dog = appears(STRAY_DOG, {10, 0});
    gc.world_manager->entity_clicked.emit(dog.entity_id);
    for (int i = 0; i < 5 && !hurt(dog); ++i) {
        // The dog is moved on the server first and the move then told, up to five times, so he has
        // to follow a target that is no longer where he clicked it.
        told(dog).at.y += AS_FAR_AS_BEASTS_STROLL;
        told().map.tell_all(practice::say::moves(told(dog), practice::say::GO, 0, 1000));
        play(1);
    }
    EXPECT_TRUE(hurt(dog));
}

TEST_F(FightTest, ASpidersBiteWorksForAWhile) {
    constexpr u32 MARSH_SPIDER = 108;
    constexpr int POISONED = 203;
    practice::Monster& spider = told(appears(MARSH_SPIDER, {1, 0}));
    spider.acts_at = 0;
    until([&] { return gc.affects.has(POISONED); });
    // The spider bites once and then no more. Otherwise the poison could be renewed, and the wait
    // for its end might not finish.
    spider.acts_at = std::numeric_limits<double>::infinity();
    frame(FRAME);
    EXPECT_EQ(gc.game_hud->at("BuffContainer")->children().size(), 1u);
    bool hurts = false;
    gc.points.hp_changed.connect(&root, [&, before = told().hp](int hp, int) mutable {
        // The new health is stored while the old one is compared: after 100, a 95 counts as hurt.
        // Once set, the flag stays, even if health rises again.
        hurts |= hp < std::exchange(before, hp);
    });
    until([&] { return hurts; });
    until([&] { return !gc.affects.has(POISONED); });
    EXPECT_EQ(own().affects, 0u);

    // This poison lasts far longer than the seconds played here, so its end can only come from his
    // death.
    practice::poison(told(), 60);
    play(1);
    EXPECT_TRUE(gc.affects.has(POISONED));
    told().hurt(told().hp);
    play(1);
    EXPECT_FALSE(gc.affects.has(POISONED)) << "the dead feel nothing";
}

TEST_F(FightTest, ACaptchaIsAnsweredAndTheFightGoesOn) {
    const Entity& beast = appears(OLD_GREYBACK, {2, 0});
    const auto strikes_on = [&] {
        // The server's figure is read, as a swing shown on the client alone would not prove that
        // the fight goes on.
        const int before = told(beast).hp;
        play(3);
        return told(beast).hp < before;
    };
    gc.world_manager->entity_clicked.emit(beast.entity_id);
    EXPECT_TRUE(strikes_on());
    gc.network_manager.send_chat("/captcha");
    until([&] { return is_shown(gc.captcha_ui); });
    EXPECT_FALSE(strikes_on());
    the_tree.input.key({.key = Key::escape});
    EXPECT_FALSE(is_shown(gc.captcha_ui));
    until([&] { return is_shown(gc.captcha_ui); });  // he can't get around it
    EXPECT_TRUE(gc.notification_ui->descendant<Label>());

    auto& field = *gc.captcha_ui->descendant<LineEdit>();
    const auto answer = [&](int number) {
        frame(FRAME);
        click(field);
        // The number is typed with three digits, so 7 becomes 007.
        the_tree.input.text(fill_text("%03d", number));
        the_tree.input.key({.key = Key::enter});
    };
    const int number = *told().asked_for;
    answer(number + 1);
    until([&] { return field.text == ""; });  // another picture
    // A wrong answer brings a new number, so it has to be read again; the copy made above is out
    // of date.
    answer(*told().asked_for);
    until([&] { return !is_shown(gc.captcha_ui); });
    EXPECT_TRUE(strikes_on());
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(FightTest, WhoeverIsChosenHasANameAndNoInventedHealth) {
    const auto shown = [&](const char* label) { return *gc.game_hud->target_panel->descendant<Label>(label)->text; };
    gc.world_manager->entity_clicked.emit(appears(OLD_GREYBACK, {9, 0}).entity_id);
    // At first the client can show just a share. The figures appear when the service has told
    // them.
    EXPECT_EQ(shown("TargetHPLabel"), "100%");
    until([&] { return shown("TargetHPLabel") == "1500 / 1500"; });

    constexpr int HEN = 9020;
    // The list is kept in a variable because the iterator found in it is used further down. The
    // hen was not placed by the test but lives in the village.
    const auto all = gc.world_manager->entities();
    const auto hen = std::ranges::find(all, HEN, &Entity::entity_vnum);
    ASSERT_NE(hen, all.end());
    gc.world_manager->entity_clicked.emit((*hen)->entity_id);
    EXPECT_EQ(shown("TargetName"), "Lv.1 Gallina");
}

TEST_F(FightTest, NobodyFightsWherePeopleArrive) {
    stand_at({512, 532});
    Entity& beast = appears(OLD_GREYBACK, {2, 0});
    gc.world_manager->entity_clicked.emit(beast.entity_id);
    play(1);
    EXPECT_EQ(own().combo_seq, 0);
    hold_attack_key(0.5);  // he may swing, but hits nobody
    EXPECT_GT(own().combo_seq, 0);
    EXPECT_FALSE(hurt(beast));
}

TEST_F(FightTest, MountsAndClothesForbidIt) {
    struct Case {
        int mount, riding_level, riding_grade;
        bool allowed;
    };
    // The mount alone doesn't decide: 20119 is refused at level 10 and allowed at 11, 20110 is
    // content with grade 1 at level 0, and 20101 is refused even at level 40.
    for (const auto& [mount, level, grade, allowed] : {
             Case{0, 0, 0, true},
             Case{20101, 40, 1, false},  // a beginner's horse
             Case{20107, 0, 0, true},    // an old one that never asks for the skill
             Case{20119, 10, 0, false},
             Case{20119, 11, 0, true},
             Case{20110, 0, 1, true},
             Case{20213, 40, 1, false},
             Case{5, 40, 1, false},  // on no list
         }) {
        own().worn.mount = mount;
        std::array<PlayerSkillEntry, PlayerSkills::COUNT> skills;
        skills[130] = {.master_type = grade, .level = level};
        gc.skills.set_all(skills);
        EXPECT_EQ(gc.attacks.puo_attaccare(), allowed) << mount;
    }
    // The reasons are tried one at a time, so the mount and later the emotion are cleared before
    // the next is set.
    own().worn.mount = 0;
    own()._emozione = "clap";
    EXPECT_EQ(gc.attacks.motivo_niente_attacco(), "emozione");
    own()._emozione.clear();
    own().set_wedding(true);
    EXPECT_EQ(gc.attacks.motivo_niente_attacco(), "vestito");

    // Points are hundredths, so 150 gives 1.5. Zero counts as normal speed, 1100 is still taken as
    // 11, and 1101 falls back to 1.0 instead of being held at the limit.
    for (const auto& [points, speed] : {std::pair{150, 1.5}, {0, 1.0}, {1100, 11.0}, {1101, 1.0}}) {
        gc.points.set(POINT_ATT_SPEED, points);
        EXPECT_EQ(gc.attacks.velocita_attacco_pg(), speed);
    }
}

}  // namespace
