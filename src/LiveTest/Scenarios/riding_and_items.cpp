// Watches the player's character while it rides, walks, strikes and uses things, and photographs it. It tells what it
// sees; nothing passes or fails.
//
//     --live-test-ombra                 the sun and the shadows, every 3 seconds
//     --live-test-inv                   what is in the bag
//     --live-test-monta=71114:6         uses that item after 6 seconds, and rides
//     --live-test-giro=10:8             walks from second 10 on, for 8 seconds
//     --live-test-spazio=10:3           holds Space
//     --live-test-bottone=10            presses the attack button for fingers
//     --live-test-usa-vnum=401:8        uses that item
//     --live-test-shamano=6             names his companion if he is asked to, and calls him
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/data/text_forms.h"
#include "src/Client/Play/shortcuts.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/Services/asset_registry.h"
#include "src/UI/Character/companion_name_ui.h"
#include "src/UI/Character/shamano_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/sella_pc.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/world_manager.h"

namespace {

// Runs whichever checks the command line names, each as a task of its own with its own timetable,
// and keeps log lines and pictures of what the character does. The checks do not wait for each
// other, so several options can overlap in one run. They act through item use, movement, keys,
// buttons and windows, then describe the character by its clips, its speed and the heights of its
// bones. Those that try something switch on the telling of packets, which stays on for the rest of
// the run.
std::string clip_of(const AnimationPlayer* player) {
    if (!player) return "- t=-1.00/-1.00";
    const bool plays = player->playing();
    const double length = plays ? player->clips->find(player->current())->length : -1;
    return fill_text("%s t=%.2f/%.2f", player->current(), plays ? player->position() : -1.0, length);
}

// Of the first bone that fits, above somebody's feet; -1: there is none.
template <class Fits> float height_of_bone(const Actor& actor, Node3D* model, Fits fits) {
    // A missing model, a missing skeleton and a missing bone all end in the same -1.
    const Skeleton* skeleton = model ? model->descendant<Skeleton>() : nullptr;
    const int bone = skeleton ? skeleton->bones->find_if(fits) : -1;
    if (bone < 0) return -1;
    // The fourth column of the matrix is the bone's place in the world. A pelvis at 3.2 with the
    // actor at 2.0 gives 1.2.
    return (skeleton->world_transform() * skeleton->bone_transform(bone))[3].y - actor.position.y;
}

}  // namespace

class LiveTestCavallo : public Scenario {
public:
    explicit LiveTestCavallo(GameClient& game_client) : Scenario(game_client, "CAVALLO") {}

private:
    // The meaning of the first part depends on the check: an item for riding and using, the
    // starting second for walking, striking and the companion.
    struct Wanted {  // "71114:6"
        std::string what;
        std::optional<double> number;
    };

    void entered() override {
        struct Check {
            const char* option;
            Task (LiveTestCavallo::*run)(Wanted);
        };
        // Ties each option to the task that serves it. A new check needs a line here and a method
        // that takes Wanted.
        constexpr Check CHECKS[] = {
            {"--live-test-ombra", &LiveTestCavallo::watch_shadows},
            {"--live-test-inv", &LiveTestCavallo::tell_bag},
            {"--live-test-monta", &LiveTestCavallo::mount},
            {"--live-test-giro", &LiveTestCavallo::walk},
            {"--live-test-spazio", &LiveTestCavallo::hold_space},
            {"--live-test-bottone", &LiveTestCavallo::press_attack},
            {"--live-test-usa-vnum", &LiveTestCavallo::use},
            {"--live-test-shamano", &LiveTestCavallo::call_companion},
        };
        // Connected before the tasks start, so that their first packets are heard.
        gc.network_manager.packet_sent.connect(this, &LiveTestCavallo::sent);
        for (const auto& [option, run] : CHECKS) {
            const auto value = live_test_option(option);
            if (!value) continue;
            const std::vector<std::string> parts = pieces(*value, ':');
            Wanted wanted;
            if (!parts.empty()) wanted.what = parts[0];
            // A missing second part leaves the number empty and the task takes its own default;
            // one that cannot be read becomes 0 instead.
            if (parts.size() > 1) wanted.number = Json(parts[1]).as(0.0);
            (this->*run)(wanted);
        }
    }

    static double number(const std::string& text) { return Json(text).as(0.0); }
    void photograph(const std::string& what) {
        log("foto %s", take_picture(fill_text("autoshot_cavallo/%s.png", what)));
    }

    std::string state() const {
        const Actor& own = *gc.player();
        // Needs a player in the world: the reference is taken without asking.
        const Mount* mount = own._mount_node;
        std::string text = fill_text(
            "PG %s vel %.2f | cavalcatura %s",
            clip_of(own.clip_player()),
            glm::length(own.velocity),
            clip_of(mount ? mount->clip_player() : nullptr)
        );
        // Pelvis and saddle are measured from the same feet, so their two numbers show directly
        // whether he sits in the saddle or floats above it.
        if (own.modello_3d)
            text += fill_text(
                " | modello y %.2f bacino %.2f sella %.2f",
                own.modello_3d->position.y,
                height_of_bone(own, own.modello_3d, [](const Bone& bone) { return bone.name == "Bip01 Pelvis"; }),
                height_of_bone(own, own._mount_node, is_saddle)
            );
        // Present only when there is such a child, so a line without this part says that nothing
        // ties him to a saddle.
        if (auto* saddle = own.child<SellaPC>()) {
            const Vec2 heights = saddle->quote();
            text += fill_text(" | aggancio: Bip01 %.2f sella %.2f", heights.x, heights.y);
        }
        return text;
    }

    // What he asks of the server about his way and his companion, once something was tried.
    void sent(int opcode, BytesView packet) {
        constexpr int TOLD[] = {CG_MOVE, CG_SYNC_POSITION, CG_BUFF_NPC_CREATE, CG_BUFF_NPC_ACTION};
        constexpr size_t MOST = 16;
        // Quiet until a check has tried something, so that ordinary movement before it does not
        // fill the log.
        if (!_tells_packets || std::ranges::count(TOLD, opcode) == 0) return;
        // At most 16 bytes are shown, and fewer when the packet is shorter, since first must not
        // ask for more than there is. The full length stands before them.
        log("inviato CG %d (%d byte) %s", opcode, packet.size(), to_hex(packet.first(std::min(MOST, packet.size()))));
    }

    // ---- What lies in the bag ----

    int cell_with(const std::string& vnum) const {
        // The first cell that holds the item, or -1. Text that is not a number is compared as 0.
        for (const ItemCell cell : gc.items.filled(ItemPlace::bag))
            if (gc.items.vnum_at(cell) == int(number(vnum))) return cell.number;
        return -1;
    }

    Task tell_bag(Wanted) {
        co_await at(4);
        for (const ItemCell cell : gc.items.filled(ItemPlace::bag)) {
            const ItemRecord& item = *gc.items.at(cell);
            // An item may have no sockets, so the first one is read only when it exists.
            const u32 socket = item.sockets.empty() ? 0 : item.sockets[0];
            log("inv cella %d vnum %d x%d socket0 %d", cell.number, item.vnum, item.count, socket);
        }
    }

    Task use(Wanted wanted) {
        co_await at(wanted.number.value_or(8));
        // Set before the item is used, otherwise the packets that follow from it would go untold.
        _tells_packets = true;
        const int cell = cell_with(wanted.what);
        log("uso l'oggetto %s dalla cella %d", wanted.what, cell);
        // The request goes out as a signal, for a cell that was found. A missing item is told
        // above as cell -1 and nothing is sent.
        if (cell >= 0) gc.items.use_wanted.emit({ItemPlace::bag, cell});
    }

    // ---- Shadows ----

    // They are drawn, so only the picture shows who stands in one.
    Task watch_shadows(Wanted) {
        // Looks at seconds 3, 6, 9 and so on. It has no end of its own and lasts as long as the
        // scenario does.
        for (double next = 3;; next += 3) {
            co_await at(next);
            log("OMBRA sole %s", text_of(AmbienteKalvo::direzione_sole));
            // The whole second is in the name, so the pictures line up with the log.
            photograph(fill_text("ombra_%d", int(clock())));
        }
    }

    // ---- Riding and walking ----

    Task mount(Wanted wanted) {
        // The later steps count from this second. With "71114:6" the item is used at 6, the
        // surroundings are told at 7.5, /ride may follow at 8 and the result at 11.
        const double start = wanted.number.value_or(6);
        co_await at(start);
        const int cell = cell_with(wanted.what);
        log("monta: oggetto %s nella cella %d", wanted.what, cell);
        if (cell >= 0) gc.items.use_wanted.emit({ItemPlace::bag, cell});

        co_await at(start + 1.5);
        constexpr float NEAR = 8;
        for (const Entity* other : gc.world_manager->entities()) {
            // Within 8 metres, and leaving out those whose number is 0, so that a mount standing
            // beside him shows up in the log.
            if (other->entity_vnum == 0 || distance(*other) > NEAR) continue;
            const auto* registry = service<AssetRegistry>();
            const std::string model = registry ? registry->get_modello_mob(other->entity_vnum) : "?";
            log("monta: accanto vnum %d nome '%s' modello %s", other->entity_vnum, other->entity_name, model);
        }
        photograph("skin_a_piedi");

        co_await at(start + 2);
        // Using the item may bring the mount without seating him, so the command is given only if
        // he is still on foot. Sent to a rider it would be a different test.
        if (!gc.player()->_mount_node) {
            log("monta: non in sella, /ride");
            gc.child<Shortcuts>()->comando_cavallo("ride");
        }
        co_await at(start + 5);
        log("monta: in sella=%s %s", gc.player()->_mount_node != nullptr, state());
    }

    Task walk(Wanted wanted) {
        constexpr double BETWEEN = 0.4;
        // Here the first part is the start: "10:8" walks from second 10 to 18.
        const double start = number(wanted.what), length = wanted.number.value_or(8);
        co_await at(start);
        if (auto* camera = gc.world_manager->child<Camera3DController>()) camera->distanza_zoom = 5;
        double next = clock();
        // The loop turns once a frame because the movement is set anew each time, while pictures
        // wait for their own time in next.
        for (int picture = 0; clock() < start + length; co_await next_frame()) {
            // Between two maps there may be no world to move in. The time runs on meanwhile, so
            // the walk still ends when planned.
            if (!in_world()) continue;
            gc.world_manager->analog_move = {1, 0};
            if (clock() < next) continue;
            // Counted from now and not from the planned time, so a slow picture is not followed by
            // several at once. Eight seconds give at most about 20 pictures.
            next = clock() + BETWEEN;
            log("giro %d: %s", ++picture, state());
            photograph(fill_text("giro_%02d", picture));
        }
        // The stick must be let go, or he would walk on after the check. The world is asked for
        // again, as it may have gone during the last wait.
        if (gc.world_manager) gc.world_manager->analog_move = {};
        log("giro: fermo");
        // Two looks show whether he comes to rest: for "10:8" at seconds 19.5 and 21.
        for (const int look : {1, 2}) {
            co_await at(start + length + 1.5 * look);
            log("fermo %d: %s", look, state());
            photograph(fill_text("fermo_%d", look));
        }
    }

    // ---- Striking ----

    Task hold_space(Wanted wanted) {
        const double start = number(wanted.what), length = wanted.number.value_or(3);
        const auto space = [](bool pressed) {
            // Goes in through the tree's input as a key event, so what is tested includes the way
            // from the key to the attack.
            tree().input.key({.key = Key::space, .physical = Key::space, .pressed = pressed});
        };
        co_await at(start);
        _tells_packets = true;
        space(true);
        log("Spazio premuto: bersaglio %d %s", gc._target_entity_id, state());
        // Looks every half second while the key is down and stops short of the end: 3 seconds give
        // five lines, from 0.5 to 2.5.
        for (double next = 0.5; next < length; next += 0.5) {
            co_await at(start + next);
            log("Spazio: bersaglio %d %s attacca=%s", gc._target_entity_id, state(), gc.player()->is_attacking);
        }
        co_await at(start + length);
        // The key was pressed by an event and stays down until this one. Leaving it out would keep
        // him striking into the other checks.
        space(false);
        log("Spazio rilasciato");
        photograph("dopo_spazio");
    }

    Task press_attack(Wanted wanted) {
        const double start = number(wanted.what);
        co_await at(start);
        _tells_packets = true;
        const bool has_controls = gc.mobile_controls != nullptr;
        log("pulsante attacco: controlli=%s bersaglio prima %d %s", has_controls, gc._target_entity_id, state());
        // Skipped when there are no controls for fingers; the lines before and after are still
        // logged, so the two can be compared.
        if (has_controls) gc.mobile_controls->_trigger("attack");
        photograph("bottone");
        // The state is read again after 1.5 seconds, which gives the strike time to begin and a
        // target time to be chosen.
        co_await at(start + 1.5);
        const bool strikes = gc.player()->is_attacking;
        log("pulsante attacco: bersaglio dopo %d %s attacca=%s", gc._target_entity_id, state(), strikes);
        photograph("bottone_dopo");
    }

    // ---- His companion ----

    std::string companion_state() const {
        // Without the window the answer ends here, before the companion's state is touched.
        if (!gc.buff_npc_ui) return "nessuna finestra";
        const CompanionState& his = *gc.companion;
        std::vector<int> levels, uses, cells;
        // Both lists are filled in step, so the same index means the same skill in "skill" and
        // "accese".
        for (const CompanionSkill& skill : his.skills) levels.push_back(skill.level), uses.push_back(skill.use);
        for (const ItemCell cell : gc.items.filled(ItemPlace::companion)) cells.push_back(cell.number);
        const Json state = {
            {"attivo", his.exists},
            {"evocato", his.summoned},
            {"nome", his.name},
            {"livello", his.level},
            {"sesso", his.sex},
            {"int", his.intelligence},
            {"punti", his.skill_points},
            {"skill", levels},
            {"accese", uses},
            {"equip", cells},
            {"finestra", is_shown(gc.buff_npc_ui)},
            {"creazione", is_shown(gc.companion_name_ui)},
        };
        return state.to_text();
    }

    Task call_companion(Wanted wanted) {
        const double start = number(wanted.what);
        co_await at(start);
        _tells_packets = true;
        log("shamano: %s", companion_state());
        photograph("shamano_1");
        // The window for the name is taken as the sign that he has no companion yet; otherwise
        // nothing is created.
        if (is_shown(gc.companion_name_ui)) {
            gc.companion_name_ui->prova_crea("OrlBuff07", 0);
            log("shamano: creazione inviata (OrlBuff07, maschio)");
        }

        co_await at(start + 4);
        // The call toggles, so it is made only for a window that is not shown; an open one would
        // be closed by it.
        if (!is_shown(gc.buff_npc_ui)) gc.mobile_toggle_window("shamano");
        log("shamano dopo: %s", companion_state());
        photograph("shamano_2");

        co_await at(start + 6);
        // The same button summons and sends away, so it is pressed only while the companion is not
        // summoned.
        if (gc.buff_npc_ui && !gc.companion->summoned) {
            gc.buff_npc_ui->prova_evoca();
            log("shamano: premuto Evoca/Rimuovi");
        }

        co_await at(start + 10);
        // Closed before the last picture, so that the window does not cover the place where the
        // companion should stand.
        if (gc.buff_npc_ui) gc.buff_npc_ui->hide_window();
        log("shamano dopo Evoca: %s", companion_state());
        photograph("shamano_3");
        // The companion is known by a note on the actor, so each actor in the world that carries
        // one is told.
        for (const Entity* other : gc.world_manager->entities())
            if (other->notes.get<BuffCompanion>()) tell_companion(*other);
    }

    void tell_companion(const Entity& companion) {
        const Node3D* model = companion.modello_3d;
        log("shamano in mappa: vid %d razza %d tipo %d nome %s modello %s distanza %.1f",
            companion.entity_id,
            companion.entity_vnum,
            int(companion.entity_type),
            companion.entity_name,
            model ? model->name : "-",
            distance(companion));
        std::vector<std::string> children;
        for (const Node* child : companion.children()) children.push_back(child->name);
        // The names of the children, the model and the errors of PCModels stand together, so a
        // companion without a body can be traced to the step that stopped.
        log("shamano figli %s caricato=%s errori PCModels %s",
            Json(children).to_text(),
            model != nullptr,
            Json(PCModels::ultimi_errori()).to_text());
    }

    // Shared by the checks and read in sent. It is set to true and not taken back, so with several
    // options the packets of later checks are told too.
    bool _tells_packets = false;
};

template MadeScenario made<LiveTestCavallo>(GameClient& gc);
