// The display and the character's windows on screens for fingers.
#include "src/UI/Touch/mobile_hud.h"

#include "src/LiveTest/hands.h"
#include "src/Player/player_affects.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/buff_strip.h"
#include "src/UI/Display/captcha_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Events/mappa_area_ui.h"
#include "src/UI/Events/timer_dungeon.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Social/guild_ui.h"
#include "src/UI/Social/party_ui.h"
#include "src/UI/Storage/safebox_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/UI/Touch/mobile_layout.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/told_client_test.h"

namespace {

// Toggled in this order without closing one in between, so every window must push out the one
// before it. The bag comes first, which lets each later step check that it is gone again.
constexpr std::string_view WINDOWS[] = {
    "inventory",
    "equipment",
    "character",
    "skills",
    "settings",
    "menu",
    "messenger",
};

// Starts each test with a display, a bag window and one frame already run. The world and the
// controls for fingers are missing: a test that needs them adds them itself, before the frame that
// is to lay them out.
class MobileHudTest : public ToldClientTest {
protected:
    MobileHudTest() {
        // Stands before the display and the bag are made, so that they are built with the argument
        // in place.
        platform.arguments = {"--touch-ui"};
        const BoxStyle meadow = {.fill = {0.55f, 0.68f, 0.8f}, .fill_below = Color(0.28f, 0.4f, 0.16f)};
        gc.ui_container.add(panel{.pointer = Pointer::ignore, .style = meadow});
        gc.game_manager.player_name = "Aldermar";
        gc._player_race = 0;
        // The 6000 and 10000 are the experience gained and the experience needed, which
        // AtTheHighestLevelNoExperienceIsCounted reads on the display as 60.00%.
        gc.points.set_all({0, 47, 0, 6000, 10000, 2460, 3000, 448, 800, 0, 0, 1284500});
        gc.map_manager._maps = {{.name = "map_a2", .size_x = 4, .size_y = 4}};
        gc.map_manager.current_map = "map_a2";
        gc.map_manager.current_map_data = std::make_shared<TerrainData>(TerrainData{
            .terrain_folder = "Assets/Terrain/map_a2"});
        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
        gc.inventory_ui = gc.ui_container.add<InventoryUI>(gc.items);
        frame();
    }

    // Puts the player and the node for entities into the world before it joins the tree, so that
    // it is complete when it enters. The tree then owns it and gc keeps a plain pointer, which is
    // set before the player is placed.
    WorldManager& enter_world(Vec2 place) {
        auto made = std::make_unique<WorldManager>(gc.map_manager, gc.game_manager.player_id);
        made->add(node3d{.name = "Entities"});
        made->add<Player>();
        gc.world_manager = root.add(std::move(made));
        gc.world_manager->set_player_position(place.x, place.y);
        return *gc.world_manager;
    }
    // Adds the first count entries of KNOWN, so count may be 8 at most; nothing checks it. A
    // second call begins at the front again, and affects already there do not count twice: 5 and
    // then 7 make 7.
    void give_affects(size_t count) {
        constexpr int KNOWN[] = {4, 16, 36, 63, 66, 76, 80, 107};
        for (size_t i = 0; i < count; ++i) gc.affects.add(KNOWN[i], 600);
        frame();
    }
    // Counts the visible icons, not the affects in force, so the number stays behind gc.affects
    // while the strip is folded.
    size_t shown_affects() const {
        return size_t(std::ranges::count_if(gc.game_hud->buffs->children<Panel>(), is_shown));
    }
    // Takes the gaps on the four sides and looks at the smallest, which is negative where inner
    // sticks out. Half a pixel is forgiven for rounding: an edge at 1280.4 passes against 1280,
    // one at 1281 does not.
    static bool lies_in(Rect inner, Rect outer) {
        constexpr float ROUNDED = 0.5f;
        const Vec2 before = inner.position - outer.position, after = outer.end() - inner.end();
        return std::min({before.x, before.y, after.x, after.y}) >= -ROUNDED;
    }
    // Needs an active window, since the pointer is followed unchecked. The button is looked up
    // afresh on each call because the active window changes during a test.
    const Control& cross() const { return *gc.mobile_hud->_finestra_attiva->descendant<Button>("MobileClose"); }

    MobileHUD& hud() { return *gc.mobile_hud; }
};

TEST_F(MobileHudTest, ShowsThePlayerAndWhoIsNear) {
    platform.safe_area = {{70, 0}, {1210, 720}};  // a notch on the left
    WorldManager& world = enter_world({500, 500});
    world.spawn_entity(5, 520, 500, {.type = EntityType::MONSTER, .vnum = 101});
    world.spawn_entity(6, 500, 480, {.type = EntityType::NPC, .vnum = 101});
    world.spawn_entity(7, 900, 500, {.type = EntityType::NPC, .vnum = 101});  // too far away
    frame();
    world.set_player_position(500.5f, 500.5f);  // the arrow points there
    give_affects(8);
    gc.game_hud->show_target("Lupo grigio", 64, 12);
    gc.game_hud->add_chat_message("", "Lucia : la strada del lago è di nuovo aperta");
    gc.game_hud->add_chat_message("Şirin", "arrivo", 3);
    frame();
    // A first draw and a wait come before the comparison, so that pictures which load late are
    // already in it.
    draw();
    wait_for_pictures();
    frame();
    expect_picture("touch_display");
}

// A need of zero stands for the highest level. The share must then read 0.00% and not come from a
// division by zero.
TEST_F(MobileHudTest, AtTheHighestLevelNoExperienceIsCounted) {
    EXPECT_TRUE(shows_text(hud(), "60.00%"));
    gc.points.set(POINT_NEXT_EXP, 0);
    EXPECT_TRUE(shows_text(hud(), "0.00%"));
}

// Up to five icons are shown without an arrow. With seven, five stay visible and the arrow counts
// the rest, 7 - 5 = 2, until a click on it unfolds them.
TEST_F(MobileHudTest, FoldsWhatWorksOnThePlayer) {
    give_affects(5);
    EXPECT_FALSE(hud()._freccia_affect->visible);
    give_affects(7);
    EXPECT_EQ(shown_affects(), 5u);
    EXPECT_TRUE(shows_text(hud(), "+2"));
    click(*hud()._freccia_affect);
    frame();
    EXPECT_EQ(shown_affects(), 7u);
    EXPECT_TRUE(MobileLayout::valore("affect", "aperto", false)) << "the next display remembers it";
    // Unfolded icons have to end where the arrow begins, give or take a pixel, or they would cover
    // the one control that folds them again.
    for (const Panel* icon : gc.game_hud->buffs->children<Panel>())
        EXPECT_LE(area_on_screen(*icon).end().x, hud()._freccia_affect->on_screen().x + 1);
}

// Each click moves on to the next of three views of the land and the third click returns to the
// first. So pictures 0, 1 and 2 must differ from each other, and picture 3 must equal picture 0.
TEST_F(MobileHudTest, ATouchOnTheMapShowsMoreOrLessOfTheLand) {
    enter_world({500, 500});
    frame();
    draw();
    // The terrain has to be loaded before the first picture is kept, or pictures 0 and 3 could
    // differ for that reason alone.
    wait_for_pictures();
    const Rect map = MobileHUD::rect_minimappa();
    std::vector<Image> seen;
    for (int i = 0; i < 4; ++i) {
        frame();
        seen.push_back(draw().part(int(map.position.x), 0, 170, 170));
        click(*gc.game_hud->minimap);
    }
    EXPECT_TRUE(seen[0] != seen[1] && seen[1] != seen[2] && seen[2] != seen[0]);
    EXPECT_EQ(seen[3], seen[0]);

    press(map.position + 20.0f);  // on the small sheet at its edge
    EXPECT_TRUE(is_shown(gc.mappa_ui));
}

// Runs through the windows on a wide, a middle and a nearly square screen. The controls are added
// first because their menu group marks the right limit for a window.
TEST_F(MobileHudTest, ShowsOneLargeWindowAtATime) {
    gc.mobile_controls = gc.add<MobileControls>(gc);
    for (const Vec2& size : {Vec2(1600, 720), Vec2(1280, 720), Vec2(1280, 960)}) {
        screen.size = size;
        platform.window_size = size;
        // The second pair is a size, so 90 pixels are cut off on the right alone: a screen 1280
        // wide keeps 0 to 1190.
        platform.safe_area = {{0, 0}, size - Vec2(90, 0)};  // a notch on the right
        frame();
        for (const std::string_view id : WINDOWS) {
            SCOPED_TRACE(std::string(id) + " on " + std::to_string(int(size.x)) + "x" + std::to_string(int(size.y)));
            gc.mobile_toggle_window(id);
            // The window is measured after two frames, which gives the layout time to settle once
            // it has opened.
            frame();
            frame();
            if (size == Vec2(1280, 720)) look("touch_" + std::string(id));
            ASSERT_TRUE(hud().finestra_aperta());
            // The board is found as what surrounds the cross, so the same check serves windows of
            // different types.
            const Rect board = area_on_screen(*cross().around());
            EXPECT_TRUE(lies_in(board, safe_area(MobileHUD::MARGINS)));
            EXPECT_LE(board.end().x, gc.mobile_controls->group("menu")->position.x) << "buttons would cover it";
            EXPECT_TRUE(lies_in(area_on_screen(cross()), board));
            // Measured on the screen, after scaling: however much a window is shrunk or enlarged
            // to fit, its cross stays 48 pixels wide for a finger.
            EXPECT_NEAR(area_on_screen(cross()).size.x, 48, 0.1);
            EXPECT_FALSE(gc.inventory_ui->visible && id != "inventory");
        }
        // A single cross must leave no window open, not bring back one that was replaced. It also
        // gives the next size a clean start.
        click(cross());
        frame();
        EXPECT_FALSE(hud().finestra_aperta());
    }
}

// The party's window is asked for after the guild's is open, and still has to come earlier in the
// tree, where it is drawn underneath.
TEST_F(MobileHudTest, APartyThatFormsLiesBelowWhatIsOpen) {
    window(gc, gc.guild_ui).show_window();
    gc.party.add_member(1, "Runa");
    window(gc, gc.party_ui);
    frame();
    EXPECT_TRUE(gc.party_ui->before(*gc.guild_ui));
}

TEST_F(MobileHudTest, LeavesOtherWindowsAlone) {
    gc.mobile_toggle_window("inventory");
    // Opened directly and not through mobile_toggle_window, so the touch display must neither
    // rescale it nor take it for its active window.
    window(gc, gc.guild_ui).show_window();
    const float scale = gc.guild_ui->scale;
    frame();
    EXPECT_TRUE(gc.inventory_ui->visible && gc.guild_ui->visible);
    EXPECT_EQ(gc.guild_ui->scale, scale);
    EXPECT_EQ(hud()._finestra_attiva, gc.inventory_ui);
    // The window is hidden behind the back of the touch display, which has to notice it by the
    // next frame and no longer report an open window.
    gc.inventory_ui->hide_window();
    frame();
    EXPECT_FALSE(hud().finestra_aperta());
}

// These windows are not checked through the cross of the active window but through their own
// board, which must end before the menu buttons and not be pushed past the left edge of the
// screen.
TEST_F(MobileHudTest, ButtonsCoverNoOtherWindowEither) {
    gc.mobile_controls = gc.add<MobileControls>(gc);
    for (const Vec2& size : {Vec2(1280, 720), Vec2(1280, 960)}) {
        screen.size = size;
        frame();
        for (const std::string_view id : {"guild", "track", "shopsearch", "shamano"}) {
            SCOPED_TRACE(std::string(id) + " on a screen that is " + std::to_string(int(size.y)) + " high");
            gc.mobile_toggle_window(id);
            frame();
            frame();
            if (size.y == 720) look("touch_" + std::string(id));
            const auto windows = gc.ui_container.children<DraggableWindow>();
            // Takes the first visible window, which is the right one only because the toggle at
            // the end of each round closes it again.
            const auto open = std::ranges::find_if(windows, [](const auto* window) { return window->visible; });
            ASSERT_NE(open, windows.end());
            const Rect board = area_on_screen(*(*open)->descendant<Kalvo2Ui::Board>());
            EXPECT_LE(board.end().x, gc.mobile_controls->group("menu")->position.x);
            EXPECT_GE(board.position.x, 0);
            gc.mobile_toggle_window(id);
        }
    }
    gc.mobile_toggle_window("guild");
    frame();
    frame();
    // The point 90 to the right and 12 down from the corner lies on the title, by which a window
    // is dragged. After the release one more frame runs, in which a layout that insisted on its
    // own place would pull the window back.
    const Vec2 corner = gc.guild_ui->on_screen(), title = corner + Vec2(90, 12), way = {100, 0};
    press(title);
    move(title + way);
    release(title + way);
    frame();
    EXPECT_NEAR(gc.guild_ui->on_screen().x, corner.x + way.x, 0.1) << "the player wants it there";
}

TEST_F(MobileHudTest, AWindowHidesTheTarget) {
    gc.game_hud->show_target("Lupo grigio", 64, 12);
    gc.game_hud->mostra_menu_bersaglio({{"TARGET_MENU_WHISPER", [] {}}, {"TARGET_MENU_TRADE", [] {}}});
    frame();
    look("touch_target_menu");
    const auto& close = *gc.game_hud->target_panel->child<Button>("MobileTargetClose");
    // Measured while the panel is visible. The same point is then tested with the window open and
    // closed again: the cross of the target may not be hit through the window, and has to work
    // once it is gone.
    const Vec2 there = middle_of(close);
    gc.mobile_toggle_window("equipment");
    frame();
    EXPECT_NE(screen.hit(there), &close);
    gc.mobile_toggle_window("equipment");
    frame();
    EXPECT_EQ(screen.hit(there), &close);
    click(close);
    EXPECT_FALSE(gc.game_hud->target_panel->visible);
}

TEST_F(MobileHudTest, TheBagLiesBesideTheStorage) {
    gc.mobile_controls = gc.add<MobileControls>(gc);
    frame();
    // The server's message about the size is all that happens here, and it has to bring up the bag
    // together with the storage.
    tell(GC_SAFEBOX_SIZE, u8(36));
    frame();
    look("touch_storage");
    const Rect bag = area_on_screen(*gc.inventory_ui->child<Panel>()), storage = area_on_screen(*gc.safebox_ui);
    EXPECT_TRUE(gc.safebox_ui->visible && gc.inventory_ui->visible);
    EXPECT_GE(bag.position.x, storage.end().x);
    EXPECT_LE(bag.end().x, gc.mobile_controls->group("menu")->position.x);
    EXPECT_TRUE(lies_in(bag, {{}, screen.size}) && lies_in(storage, {{}, screen.size}));

    // After closing and opening, the bag must return to its place beside the storage and not to
    // the one it has when it stands alone.
    for (int i = 0; i < 2; ++i) {  // closed and opened again
        gc.mobile_toggle_window("inventory");
        frame();
    }
    EXPECT_EQ(area_on_screen(*gc.inventory_ui->child<Panel>()).position, bag.position);
}

// Takes a full case, eight affects above and eight members below them, and checks that the party
// fits between the icons and the stick.
TEST_F(MobileHudTest, APartyStandsAboveTheStick) {
    gc.mobile_controls = gc.add<MobileControls>(gc);
    give_affects(8);
    // Makes the first member the player himself, who is also the leader of the party.
    gc.game_manager.player_id = 1;
    for (u32 pid = 1; pid <= 8; ++pid) {
        gc.party.add_member(pid, "Runa" + std::to_string(pid));
        gc.party.link_member(pid, pid);
        gc.party.update_member(pid, pid == 1 ? STATE_LEADER : STATE_ATTACKER, 60, {});
    }
    PartyUI& party = window(gc, gc.party_ui);
    party.premi_menu("");
    frame();
    party._tocco_scheda(3);
    frame();
    frame();
    look("touch_party");
    EXPECT_TRUE(std::ranges::none_of(party.descendants<Panel>(), is_shown)) << "the menu lies below the roles";
    // The upper limit of the room kept for the stick, 1.6 radii above its resting point: with a
    // radius of 100 the party must end 160 pixels above it.
    const float stick = gc.mobile_controls->_joy_rest.y - 1.6f * gc.mobile_controls->_joy_radius;
    EXPECT_GE(party.on_screen().y, area_on_screen(*gc.game_hud->buffs).end().y);
    EXPECT_LE(area_on_screen(party).end().y, stick);
}

// The timer replaces the small map, so the map has to be hidden and the timer has to stay within
// the rectangle the map had.
TEST_F(MobileHudTest, OthersTakeTheirPlacesBesideIt) {
    window(gc, gc.timer_dungeon).aggiorna_timer(2, 600);
    frame();
    EXPECT_FALSE(gc.game_hud->minimap->visible);
    EXPECT_TRUE(lies_in(area_on_screen(*gc.timer_dungeon), MobileHUD::rect_minimappa()));
    window(gc, gc.captcha_ui).visible = true;
    frame();
    frame();
    look("touch_captcha");
    EXPECT_GE(gc.captcha_ui->descendant<LineEdit>()->on_screen().y, 150) << "below the player's state";
}

// The field has to rise above the keyboard while the player writes: on a screen 720 high, a
// keyboard of 400 leaves it the upper 320.
TEST_F(MobileHudTest, APhonesKeyboardDoesntCoverTheChat) {
    gc.game_hud->chat->begin_to_write();
    frame();
    platform.keyboard_height = 400;
    frame();
    const Control& field = *gc.game_hud->chat->chat_input;
    EXPECT_LE(area_on_screen(field).end().y, screen.size.y - 400);
    EXPECT_EQ(screen.hit(middle_of(field)), &field) << "a finger still finds it";
    // The keyboard's height stays at 400 here, so it is the end of writing that brings the field
    // back down to the lowest 100 pixels.
    gc.game_hud->chat->stop_writing();
    frame();
    EXPECT_GT(area_on_screen(field).end().y, screen.size.y - 100);
}

}  // namespace
