// Plays with the hands of somebody who has no mouse, and tells and photographs what becomes of it. Nothing passes or
// fails.
//
//     --live-test-camera=0,90,180:8:10      looks from these sides, from 8 metres away, from second 10 on
//     --live-test-camera-gesti=12           turns and zooms with one finger and with two, and walks sideways
//     --live-test-camera-rientro            goes back to the selection of characters after that
//     --live-test-azioni=12                 laughs, and dances from a quickslot onto which it has dragged that
//     --live-test-lontano=0:14              uses the skill of that quickslot on somebody who is too far away
//     --live-test-lancio                    how long one waits for a skill, at several casting speeds
//     --live-test-pagine=14                 turns the pages of a smith's offer, once there is one
#include <boost/algorithm/string/join.hpp>

#include "src/Client/Entry/screen_flow.h"
#include "src/Client/Play/quickslots.h"
#include "src/Client/Play/skill_use.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/scenario.h"
#include "src/Services/metre.h"
#include "src/Services/skill_database.h"
#include "src/UI/Character/azioni_ui.h"
#include "src/UI/Workshops/refine_ui.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

// Moves the camera, opens windows, drags and taps as fingers would, and logs and photographs the
// result. entered() starts one task for each option given; the tasks share the scenario's clock,
// the screen, the quickslots and the camera, so options whose times overlap get into each other's
// way. Most steps are set at fixed seconds from a start, with gaps long enough for the gesture
// before them to end. This function reads one piece of an option's value; a missing piece is
// empty, so that the Json fallback of the caller applies.
std::string part(const std::vector<std::string>& parts, size_t which) {
    return which < parts.size() ? parts[which] : "";
}

std::string materials_of(const RefineRecipe& offer) {
    std::vector<std::string> materials;
    for (const Ingredient& material : offer.materials)
        materials.push_back(fill_text("%d x%d", material.vnum, material.count));
    return boost::join(materials, ", ");
}
std::string text_of(const RefineRecipe& offer) {
    return fill_text("{index %d, %d da %s}", offer.index, offer.result_vnum, materials_of(offer));
}

}  // namespace

// Has no fields of its own: what a task must remember across its waits lives in its local
// variables.
class LiveTestAzioni : public Scenario {
public:
    explicit LiveTestAzioni(GameClient& game_client) : Scenario(game_client, "AZIONI") {}

private:
    void entered() override {
        if (const auto views = live_test_option("--live-test-camera")) look_from(*views);
        // The number is the second at which it begins, with 12 if the option names none. The other
        // starts below work the same way, with their own defaults.
        if (const auto start = live_test_option("--live-test-camera-gesti")) turn_camera(Json(*start).as(12.0));
        if (const auto start = live_test_option("--live-test-azioni")) show_feelings(Json(*start).as(12.0));
        if (const auto skill = live_test_option("--live-test-lontano")) use_from_afar(*skill);
        if (live_test_option("--live-test-lancio")) tell_casting_speeds();
        if (const auto start = live_test_option("--live-test-pagine")) turn_pages(Json(*start).as(14.0));
    }

    void photograph(const std::string& what) {
        log("foto %s", take_picture(fill_text("autoshot_azioni/%s.png", what)));
    }

    // ---- The camera ----

    Camera3DController* eye() const {
        // Null while there is no world. Asked for afresh after each wait, since the camera may
        // have gone or been replaced meanwhile.
        return gc.world_manager ? gc.world_manager->child<Camera3DController>() : nullptr;
    }

    Task look_from(std::string wanted) {
        // Each side gets 2 seconds and is photographed 1.6 after the turn. With 0,90,180:8:10 the
        // turns are at 10, 12 and 14 and the photos at 11.6, 13.6 and 15.6.
        constexpr double A_SIDE = 2, UNTIL_PHOTO = 1.6;
        const std::vector<std::string> parts = pieces(wanted, ':');
        std::vector<std::string> sides = pieces(part(parts, 0), ',');
        // No number, so it reads as 0 degrees, while it still gives the photo a name of its own.
        if (sides.empty()) sides = {"_"};  // from the front
        const double away = Json(part(parts, 1)).as(double(Camera3DController::DISTANZA_INIZIALE));
        double time = Json(part(parts, 2)).as(10.0);
        for (const std::string& side : sides) {
            co_await at(time);
            // Sets the camera's fields directly, without a gesture. The log later tells the
            // distance it really has, which may differ from the one asked for.
            if (eye()) eye()->rotazione_y = Json(side).as(0.0f), eye()->distanza_zoom = float(away);
            co_await at(time + UNTIL_PHOTO);
            if (eye())
                log("camera %s gradi: occhio %s, PG %s, braccio %.2f",
                    side,
                    text_of(eye()->get_camera()->world_position()),
                    text_of(gc.player()->world_position()),
                    eye()->distanza_effettiva());
            photograph("camera_" + side);
            time += A_SIDE;
        }
    }

    void tell_camera(const std::string& when) {
        const Camera3DController* looks = eye();
        if (!looks) return;
        const Vec3 place = looks->get_camera()->world_position();
        // The pitch is logged with its sign turned. The height is taken above the ground right
        // under the eye, not under the player: an eye at 3.0 over ground at 1.2 gives 1.80, and a
        // negative figure means that it is below the ground.
        log("gesti %s: rot_y %.1f pitch %.1f distanza %.2f (max %.0f) occhio-terreno %.2f m, punto guardato %.2f m "
            "sopra il PG",
            when,
            looks->rotazione_y,
            -looks->rotazione_x,
            looks->distanza_effettiva(),
            looks->distanza_max,
            place.y - gc.world_manager->calcola_altezza_terreno(place.x, place.z),
            looks->position.y - gc.player()->position.y);
    }
    void show_camera(const std::string& when, const std::string& photo) {
        tell_camera(when);
        photograph(photo);
    }

    // Two fingers beside each other move apart, or towards each other.
    Task pinch(Vec2 middle, float half, float step) {
        constexpr int STEPS = 10;
        const double start = clock();
        // Half the gap between the fingers after i steps. With half 200 and step -20 the gap goes
        // from 400 px to 0, with 100 and 30 from 200 px to 800.
        const auto beside = [=](int i) { return Vec2(half + step * float(i), 0); };
        put_finger(middle - beside(0), 0);
        put_finger(middle + beside(0), 1);
        for (int i = 1; i <= STEPS; ++i) {
            // The moves fall between 0.1 and 0.55 seconds after the start, and the fingers are
            // lifted at 0.7, after the last of them.
            co_await at(start + 0.05 * (i + 1));
            drag_finger(middle + beside(i), 1);
            drag_finger(middle - beside(i), 0);
        }
        co_await at(start + 0.7);
        lift_finger(middle, 1);
        lift_finger(middle, 0);
    }

    Task turn_camera(double start) {
        // Starting points are shares of the screen and follow its size, whereas the ways of the
        // drags below are in pixels and don't.
        const Vec2 beside = screen.size * Vec2(0.62f, 0.3f), middle = screen.size * Vec2(0.55f, 0.35f);
        co_await at(start);
        show_camera("ingresso", "gesti_0_ingresso");
        co_await at(start + 1);
        // Not awaited: it runs on while this task waits. It lasts 1.3 seconds from second 1, so it
        // is over before the photo at 3. Whoever lengthens a gesture must move the times after it
        // as well.
        drag({.from = beside, .way = {240, 0}, .steps = 20, .lasts = 1.3});
        co_await at(start + 3);
        show_camera("dopo 240 px a destra", "gesti_1_destra");
        co_await at(start + 3.2);
        drag({.from = beside, .way = {0, 150}, .steps = 15, .lasts = 1.1});
        co_await at(start + 5);
        show_camera("dopo 150 px in basso", "gesti_2_basso");
        co_await at(start + 5.2);
        // Starts 300 px lower, to have room for 400 px upwards. It lasts 2.2 seconds, hence the
        // longer wait.
        drag({.from = beside + Vec2(0, 300), .way = {0, -400}, .steps = 40, .lasts = 2.2});
        co_await at(start + 8);
        show_camera("dopo 400 px in alto (terreno)", "gesti_3_terreno");

        co_await at(start + 8.2);
        pinch(middle, 200, -20);
        co_await at(start + 9.5);
        show_camera("dopo pizzico 400->0 px (allontana)", "gesti_4_lontano");
        co_await at(start + 9.7);
        pinch(middle, 100, 30);
        co_await at(start + 11);
        show_camera("dopo pizzico 200->800 px (avvicina)", "gesti_5_vicino");

        co_await at(start + 11.2);
        tell_camera("prima del joystick");
        // Stands for the joystick held to the right. The value stays until it is set again, so it
        // has to be cleared 2 seconds later, or the player would walk on.
        gc.world_manager->analog_move = {1, 0};
        co_await at(start + 13.2);
        gc.world_manager->analog_move = {};
        co_await at(start + 13.6);
        show_camera("dopo 2 s di joystick a destra", "gesti_6_joystick");

        co_await at(start + 14);
        // Only with the second option does it go on to leave the character, and this has to come
        // last, since the steps above need the world.
        if (!live_test_option("--live-test-camera-rientro")) co_return;
        log("gesti: cambio personaggio (/phase_select)");
        gc.screens._on_cambia_personaggio();
    }

    // ---- Feelings ----

    Vec2 action_cell(int action) const {
        // The cell can be found only while the window exists; otherwise the result is NOWHERE. So
        // it is asked for at the moment of the tap and not in advance.
        const auto* cell = gc.azioni_ui ? gc.azioni_ui->descendant<Button>(fill_text("Azione_%d", action)) : nullptr;
        return cell ? middle_of(*cell) : NOWHERE;
    }

    Task show_feelings(double start) {
        // Slots count from 0: slot 1 has the button skill_1 and is the "skill 2" of the log line
        // below.
        constexpr int JOY = 10, DANCE = 13, SLOT = 1;
        const std::string slot_button = fill_text("skill_%d", SLOT);
        co_await at(start);
        gc.quickslots._on_quickslot_emptied(SLOT);  // an earlier run has left there what this one drops
        log("pulsante Azioni a %s", text_of(touch_button("actions")));
        tap(touch_button("actions"));

        co_await at(start + 1.5);
        log("finestra Azioni aperta=%s", is_shown(gc.azioni_ui));
        photograph("azioni_finestra");
        log("tocco Felicita' a %s", text_of(action_cell(JOY)));
        tap(action_cell(JOY));
        co_await at(start + 3);
        photograph("azioni_joy");

        co_await at(start + 7);
        const Vec2 from = action_cell(DANCE), to = touch_button(slot_button);
        log("trascino Ballare 1 da %s a %s", text_of(from), text_of(to));
        // Lasts 0.8 seconds, so the photo 0.4 after its start catches it halfway, with the finger
        // still down.
        drag({.from = from, .way = to - from, .steps = 10, .lasts = 0.8, .first = 0.08, .between = 0.08});
        co_await at(start + 7.4);
        photograph("azioni_trascina");

        co_await at(start + 9.5);
        // Read 2.5 seconds after the drag began, well after the drop, and shows what the slot now
        // holds.
        const QuickslotEntry& entry = gc._quickslot_data[SLOT];
        log("casella rapida %d = {tipo %d, valore %d}, skill %d",
            SLOT,
            entry.type,
            entry.value,
            gc.quickslots.skill_in(SLOT));
        if (gc.azioni_ui) gc.azioni_ui->hide_window();
        co_await at(start + 10);
        photograph("azioni_casella");

        co_await at(start + 16);
        log("premo il pulsante skill 2 (%s)", text_of(touch_button(slot_button)));
        tap(touch_button(slot_button));
        co_await at(start + 17.5);
        log("emozione in corso: %s", gc.player()->_emozione);
        photograph("azioni_dance");
    }

    // ---- Skills ----

    Task use_from_afar(std::string wanted) {
        constexpr double WATCHED = 12, BETWEEN = 0.5;
        const std::vector<std::string> parts = pieces(wanted, ':');
        // Kept within the existing slots: a missing number is 0, one that is too high becomes the
        // last slot.
        const int slot = std::clamp(Json(part(parts, 0)).as(0), 0, int(gc._quickslot_data.size()) - 1);
        const double start = Json(part(parts, 1)).as(14.0);
        co_await at(start);
        // Started before the search, as a task of its own, so the photo is taken even if no
        // monster is found and this task ends early.
        photograph_later(start + 4, "lontano");
        const int skill = gc.quickslots.skill_in(slot);
        const float reach = gc.skill_use._portata_skill_cm(skill);
        // Picks the nearest among those beyond the reach, not the nearest of all. METRE turns the
        // distance into the centimetres in which the reach is given.
        const Ref<Entity> monster = nearest([&](const Entity& actor) {
            return actor.entity_type == EntityType::MONSTER && actor.is_alive && distance(actor) * METRE > reach;
        });
        log("skill %d nella casella %d, portata %.0f cm; mostro oltre la portata: %s a %s cm",
            skill,
            slot,
            reach,
            monster ? monster->entity_name : "-",
            monster ? fill_text("%.0f", distance(*monster) * METRE) : "inf");
        if (!monster) co_return;
        // The target has to be chosen first, because the call that uses the slot is told only the
        // slot.
        gc.targets.select(monster->entity_id);
        gc.quickslots._on_quickslot_used(slot);
        log("prenotata: %s", gc.skill_use.is_queued());
        // Tells the state every half second for up to 12 seconds, about 24 lines, and stops early
        // if the monster is gone. It is tested again after each pause, as it may vanish during
        // one.
        while (clock() < start + WATCHED && monster) {
            log("distanza %.0f cm, prenotata=%s, usando_skill=%s",
                distance(*monster) * METRE,
                gc.skill_use.is_queued(),
                gc.player()->usando_skill);
            co_await pause(BETWEEN);
        }
    }
    Task photograph_later(double time, std::string what) {
        co_await at(time);
        photograph(what);
    }

    Task tell_casting_speeds() {
        constexpr i64 USUAL = 100;
        co_await at(12);
        // 0 is taken to mean that the server has sent none: the log then shows -1, and at the end
        // 100 is set in its place.
        const i64 own = gc.points[POINT_CASTING_SPEED];
        const bool told = own != 0;
        const double factor = gc.skill_use._fattore_velocita_lancio();
        log("POINT_CASTING_SPEED dal server = %d, fattore %.2f", told ? own : -1, factor);
        const int skill = gc.quickslots.skill_in(0);
        const double usual_wait = SkillDatabase::get_cooldown(skill);
        for (const i64 speed : {80, 100, 110, 120, 150}) {
            // Overwrites the client's own value for the calculation only. Nothing is awaited
            // between here and the restoring line after the loop, so no other task gets to run
            // with a borrowed speed.
            gc.points.set(POINT_CASTING_SPEED, speed);
            // The factor multiplies the skill's wait: 0.8 on a wait of 10 seconds gives 8.00.
            const double then = gc.skill_use._fattore_velocita_lancio();
            log("CS %d -> fattore %.2f, ricarica skill %d = %.2f s (base %.1f)",
                speed,
                then,
                skill,
                usual_wait * then,
                usual_wait);
        }
        gc.points.set(POINT_CASTING_SPEED, told ? own : USUAL);
    }

    // ---- The smith's pages ----

    Task turn_pages(double start) {
        co_await at(start);
        // The start is only the earliest moment; after it this waits as long as it takes for an
        // offer to arrive.
        co_await until([this] { return gc.refine_ui && !gc.refine_ui->arriving.empty(); });
        // Copied, since showing a new list may replace the one it comes from.
        const RefineRecipe first = gc.refine_ui->arriving[0];
        RefineRecipe second = first;
        // The second page is made up here from the first, with a result and an index one higher,
        // so that the log can tell the two apart.
        ++second.result_vnum, ++second.index;
        gc.refine_ui->show_refine({first, second});
        log("raffinamento con 2 voci: pagina %s, materiali [%s]", page(), materials_of(first));

        co_await pause(1);
        photograph("raffina_p1");
        turn("Nav_next", "avanti");
        co_await pause(1);
        photograph("raffina_p2");
        turn("Nav_first_prev", "prima");
    }
    std::string page() const {
        // Reads the window without asking whether it is there; callers have to make sure of that.
        const auto [shown, all] = gc.refine_ui->pagina();
        return fill_text("(%d, %d)", shown, all);
    }
    void turn(const std::string& arrow, const std::string& where) {
        // The pause before each turn gives the window time to close, so it is looked at again.
        if (!gc.refine_ui) return;
        auto* button = gc.refine_ui->descendant<Button>(arrow);
        log("freccia %s visibile=%s", where, is_shown(button));
        // A hidden arrow isn't tapped, but the line after it is still written and then shows the
        // page unchanged.
        if (is_shown(button)) tap(*button);
        log("dopo %s: pagina %s, attivo %s", where, page(), text_of(gc.refine_ui->shown_offer()));
    }
};

// Instantiated here because the class is defined nowhere else; without it the maker would be
// missing when linking.
template MadeScenario made<LiveTestAzioni>(GameClient& gc);
