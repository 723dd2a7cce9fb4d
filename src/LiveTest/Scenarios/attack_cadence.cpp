/*
 * Measures the rhythm of the player's blows: attack packets sent, strike motions begun and damage
 * reported are noted as they happen, and told every ten seconds. each_frame watches the motions
 * from the first frame on, but only after _t0 does it look for a target and call begin, once.
 * tell_blows empties the counts, so each later report covers what came since the one before. An
 * input that begin holds down is let go in leaving.
 */
#include "src/LiveTest/Scenarios/attack_cadence.h"

#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "engine/core/tree.h"
#include "engine/text/lower_case.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/heard_line.h"
#include "src/Network/network_manager.h"
#include "src/Packets/actor_fields.h"
#include "src/Services/audio_manager.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

constexpr double REPORT_EVERY = 10;

template <class Times> std::string intervals(const Times& events, auto time_of) {
    std::vector<double> between;
    for (size_t i = 1; i < events.size(); ++i) between.push_back(time_of(events[i]) - time_of(events[i - 1]));
    if (between.empty()) return "-";
    const auto [least, most] = std::ranges::minmax(between);
    return fill_text("%.3f (min %.3f max %.3f)", mean(between), least, most);
}

// The last event stays so that the gap across two reports isn't lost: after a blow at 9.8 seconds,
// the next at 10.4 still yields 0.6.
template <class Events> void keep_last(Events& events) {
    if (events.size() > 1) events.erase(events.begin(), events.end() - 1);
}

}  // namespace

LiveTestAttacco::LiveTestAttacco(GameClient& game_client) : Scenario(game_client, "COLPI") {}

void LiveTestAttacco::entered() {
    // Mode, vnum and start stand in this order with colons between: "bottone:101:15" strikes
    // monsters of vnum 101 with the touch button from 15 seconds on. A missing vnum or start
    // leaves its member as it was.
    const std::string option = live_test_option("--live-test-colpi=").value_or("");
    const std::vector<std::string_view> parts = split(option, ':');
    _modo = trimmed(parts[0]);
    if (parts.size() > 1) _vnum = Json(std::string(parts[1])).as(_vnum);
    if (parts.size() > 2) _t0 = Json(std::string(parts[2])).as(_t0);
    gc.network_manager.packet_sent.connect(this, &LiveTestAttacco::watch_sent);
    gc.network_manager.packet_received.connect(this, &LiveTestAttacco::watch_received);
    watch_updates();
    log("modo=%s vnum=%d da %.0fs", _modo, _vnum, _t0);
}

// What it holds would strike on in whatever is played next.
void LiveTestAttacco::leaving() {
    // Before begin nothing is held, so there is nothing to let go. The modes below have to match
    // those in begin.
    if (!_avviato) return;
    if (_modo == "spazio") tree().input.hold("attack", false);
    if (_modo == "bottone" && gc.mobile_controls) lift_finger(touch_button("attack"));
}

void LiveTestAttacco::each_frame(double delta) {
    sample_frame(delta);
    // Runs before _t0 too, so that the last clip and its position are already known when the blows
    // begin.
    watch_motions();
    if (clock() < _t0) return;
    keep_target();
    if (!_avviato) {
        // A negative vnum starts even without a target; otherwise begin waits until keep_target
        // has found one.
        if (_bersaglio < 0 && _vnum >= 0) return;  // until there is one
        begin();
    }
    if (clock() - _fin_t < REPORT_EVERY) return;
    tell_scene();
    describe_monster();
    tell_blows();
    tell_monsters();
    take_photo();
    tell_averages();
    // Only after the reports, as tell_blows still reads the frame rates from it.
    _samples = {};
    _fin_t = clock();
    next_trials();
}

// ---- What goes over the line ----

void LiveTestAttacco::watch_sent(int opcode, BytesView packet) {
    constexpr size_t SHORTEST = 6;
    if (opcode != CG_ATTACK || packet.size() < SHORTEST) return;
    _inviati.push_back(clock());
    ++_counts.sent;
}

void LiveTestAttacco::watch_received(int opcode, BytesView packet) {
    // DamageInfo is read from the packet's bytes below, so they have to be long enough for all its
    // fields.
    if (packet.size() < DamageInfo::LEAST_LENGTH) return;
    if (opcode == GC_DAMAGE_INFO) {
        const u32 vid = DamageInfo{{packet}}.vid;
        if (vid == _bersaglio) ++_counts.damage;
        else if (!gc.is_own(vid)) ++_counts.damage_to_others;
    }
    const std::string text = HeardLine(opcode, packet).text;
    if (lower_case(text).find("hack") == text.npos) return;
    ++_counts.hack;
    const size_t name = text.find("Orlak");  // which the server writes before what it has noticed
    log("server: %s", trimmed(std::string_view(text).substr(name == text.npos ? 0 : name)));
}

// ---- What one sees ----

void LiveTestAttacco::watch_motions() {
    constexpr double ROUNDING = 0.05;
    const AnimationPlayer* clips = gc.player()->clip_player();
    if (!clips || !clips->playing()) return;
    const std::string& clip = clips->current();
    const std::string name = lower_case(clip);
    const bool strikes = name.find("combo") != name.npos || name.ends_with("attack");
    // A blow begins when the clip changes or when the same clip starts over. From position 0.62
    // back to 0.03 is a new blow; a step back of less than 0.05 is not.
    if (strikes && (clip != _ultima_anim || clips->position() < _ultima_pos - ROUNDING)) {
        constexpr std::string_view COMBO = "_combo";
        const size_t combo = clip.find(COMBO);
        // "sword_combo_03" leaves "_03", told as "03"; a clip without "_combo" keeps its whole
        // name.
        const std::string blow = combo == clip.npos ? clip : clip.substr(combo + COMBO.size());
        _motion.push_back({clock(), blow.starts_with('_') ? blow.substr(1) : blow, clips->playing_speed()});
        ++_counts.motions;
    }
    // Noted for other clips as well: after a walk, the same strike differs from _ultima_anim and
    // counts again.
    _ultima_anim = clip;
    _ultima_pos = clips->position();
}

// ---- Whom he strikes ----

namespace {

// With a max_hp of 0 the hp prove nothing, and is_alive alone decides.
bool is_dead(const Entity& actor) { return !actor.is_alive || (actor.max_hp > 0 && actor.hp <= 0); }

// A positive vnum takes just that monster, a negative one takes any living monster, and 0 takes
// any but those from 8000 to 8199.
bool is_wanted(const Entity& actor, int vnum) {
    constexpr int FIRST_STONE = 8000, AFTER_STONES = 8200;
    if (actor.entity_type != EntityType::MONSTER || is_dead(actor)) return false;
    if (vnum > 0) return actor.entity_vnum == vnum;
    return vnum < 0 || actor.entity_vnum < FIRST_STONE || actor.entity_vnum >= AFTER_STONES;
}

}  // namespace

Entity* LiveTestAttacco::target() const {
    // The sign is tested before the cast, which would turn -1 into a huge id.
    Entity* known = _bersaglio < 0 ? nullptr : gc.world_manager->get_entity(u32(_bersaglio));
    return known && !is_dead(*known) ? known : nullptr;
}

// Stays with one target until it dies or disappears, so that the damage counted for it belongs to
// the same monster.
void LiveTestAttacco::keep_target() {
    if (target()) return;
    // If nobody suitable is near, it stays at -1, by which each_frame knows that there is no
    // target.
    _bersaglio = -1;
    const Entity* found = nearest([this](const Entity& actor) { return is_wanted(actor, _vnum); });
    if (!found) return;
    _bersaglio = found->entity_id;
    log("bersaglio vid=%d vnum=%d nome=%s a %.1f m (hp %d/%d)",
        found->entity_id,
        found->entity_vnum,
        found->entity_name,
        distance(*found),
        found->hp,
        found->max_hp);
    // In these modes the target is chosen as by a click; in others it is only noted here.
    if (_modo == "tocco" || _modo == "bottone" || _modo == "spazio") gc.targets._on_entity_clicked(found->entity_id);
}

void LiveTestAttacco::begin() {
    _avviato = true;
    // The first report thus comes ten seconds after the start, whenever that was.
    _fin_t = clock();
    const int weapon = gc.player()->_weapon_subtype;
    log("avvio: velocita' d'attacco (POINT_ATT_SPEED)=%d, arma sottotipo=%d", gc.points[POINT_ATT_SPEED], weapon);
    if (_modo == "bottone") {
        if (gc.mobile_controls) put_finger(touch_button("attack"));
        else log("FAIL: niente MobileControls (serve --touch-ui)");
    }
    if (_modo == "spazio") tree().input.hold("attack", true);
}

// _motion may still hold the last blow of the report before, so the lists of blows and speeds can
// be one longer than the count of motions.
void LiveTestAttacco::tell_blows() {
    std::vector<std::string> blows, speeds;
    for (const Motion& motion : _motion) {
        blows.push_back(motion.blow);
        speeds.push_back(fill_text("%.2f", motion.speed));
    }
    // Points to the end when no frame was sampled; the report then says 0.
    const auto slowest = std::ranges::min_element(_samples.fps);
    const Entity* struck = target();
    const auto* audio = service<AudioManager>();
    log("t=%.0fs CG_ATTACK %d intervallo %s | motion %d intervallo %s [%s] velocita' clip [%s] | danni sul bersaglio "
        "%d "
        "(altri %d) | hack %d | fps %.0f (min %.0f) | nodi %d, suoni 3D attivi %d | hp bersaglio %s",
        clock() - _t0,
        _counts.sent,
        intervals(_inviati, [](double time) { return time; }),
        _counts.motions,
        intervals(_motion, [](const Motion& motion) { return motion.time; }),
        boost::join(blows, ","),
        boost::join(speeds, ","),
        _counts.damage,
        _counts.damage_to_others,
        _counts.hack,
        mean(_samples.fps),
        slowest == _samples.fps.end() ? 0 : *slowest,
        tree().root().descendants().size(),
        audio ? audio->suoni_3d_attivi() : 0,
        struck ? fill_text("%d/%d", struck->hp, struck->max_hp) : "-");
    // Has to follow the log line, whose intervals need the whole lists.
    keep_last(_inviati);
    keep_last(_motion);
    _counts = {};
}

template MadeScenario made<LiveTestAttacco>(GameClient& gc);
