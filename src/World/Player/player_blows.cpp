// Chains of blows: which follows which, and when.
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/player.h"

namespace {

const std::string COMBO_DATI = "Assets/Data/combo_pg.json";

struct BlowTable {
    Json by_race;  // then by stance and by blow
};

// Without the file the table is empty, and times_of then works out each blow from the length of
// its clip.
BlowTable read_blows() {
    BlowTable table = {AssetIO::exists(COMBO_DATI) ? AssetIO::read_json(COMBO_DATI) : Json()};
    if (table.by_race.entries().empty()) log_warning("[Player] %s mancante: tempi delle combo di ripiego", COMBO_DATI);
    return table;
}

}  // namespace

// Numbers of blows in the order they are struck. It has at least one entry, which next_blow relies
// on when it takes an entry by its place.
std::vector<int> Player::chain() const {
    const MotionMode mode = _motion_mode;
    if (mode == GENERAL || mode == BOW || mode == HORSE || mode == HORSE_BOW) return {1};
    if (worn.mount > 0) return {1, 2, 3};
    if (tipo_combo == 1) return {1, 2, 3, 5, 7};
    if (tipo_combo == 2) return {1, 2, 3, 5, 6, mode == DUALHAND_SWORD ? 8 : 4};
    return {1, 2, 3, 4};
}

Player::BlowTimes Player::times_of(const std::string& blow, double clip_length) const {
    const Json known = content_table<BlowTable>(read_blows).by_race[std::to_string(_race)];
    const auto t = known[MotionConstants::get_mode_dir(_motion_mode)][blow].as(std::vector<double>());
    // The order in the table is length, booking, chaining, closing, hit, windows flag and, if
    // there is a seventh, the end of the motion. Shorter rows are not used.
    if (t.size() >= 6 && t[0] > 0)
        return {
            .length = t[0],
            .end = t.size() > 6 ? t[6] : t[0],
            .hit = t[4],
            .has_windows = int(t[5]) == 1,
            .booking = t[1],
            .chaining = t[2],
            .closing = t[3],
        };
    // A clip of 1.2 s gives a hit at 0.36 s. One of 0.1 s counts as 0.3 s, and no clip at all as a
    // whole second.
    const double length = clip_length > 0 ? std::max(clip_length, 0.3) : 1;
    return {.length = length, .end = length, .hit = 0.3 * length, .chaining = length};
}

// Scaled to the usual speed, so that it compares with BlowTimes: half a second at double speed
// counts as one.
double Player::blow_time() const { return (now() - _combo_t0) * _combo_vel; }

bool Player::in_motion_colpo() const { return _combo_idx > 0 && blow_time() < _combo_tempi.end; }

bool Player::input_colpo() {
    constexpr double MOST = 0.9;
    if (usando_skill || morto) return false;
    // The motion has run out, so the chain starts again at its first blow.
    if (!in_motion_colpo()) _combo_idx = 0, _combo_pre = false;
    if (_combo_pre) return false;
    if (_combo_idx == 0) return next_blow();

    const double time = blow_time();
    if (!_combo_tempi.has_windows) return time > MOST * _combo_tempi.length && next_blow();
    if (time > _combo_tempi.closing) return false;
    if (time > _combo_tempi.chaining) return next_blow();
    // With booking at 0.3, chaining at 0.6 and closing at 0.9, a request at 0.4 is kept and
    // go_on_with_combo strikes just after 0.6. One at 0.7 strikes at once, and one at 1.0 is
    // refused until the motion ends.
    _combo_pre = time > _combo_tempi.booking;
    return false;
}

void Player::go_on_with_combo() {
    if (_combo_idx > 0) {
        if (usando_skill || morto) _combo_idx = 0;
        else if (_combo_pre && blow_time() > _combo_tempi.chaining) next_blow();
        else if (!in_motion_colpo()) _combo_idx = 0;
    }
    if (_combo_idx > 0) return;
    _combo_pre = false;
    // A skill sets is_attacking too, so it must stay true while one is under way.
    is_attacking = usando_skill;
}

bool Player::next_blow() {
    const std::vector<int> blows = chain();
    const int last = int(blows.size());
    if (_combo_idx >= last && in_motion_colpo()) {  // the last one is struck to its end
        _combo_idx = last;
        _combo_pre = false;
        return false;
    }
    // From the last place it goes back to the first.
    _combo_idx = _combo_idx >= last ? 1 : _combo_idx + 1;
    const int place = _combo_idx, number = blows[size_t(place - 1)];
    const std::string blow = last == 1 ? "attack" : fill_text("combo_%02d", number);
    motion_colpo = MotionConstants::NORMAL_ATTACK + number;
    _combo_vel = velocita_attacco > 0.05 ? velocita_attacco : 1;
    _combo_t0 = now();
    _combo_pre = false;
    ++combo_seq;
    is_attacking = true;
    _staggers_until = 0;
    be_on_guard();
    combo_changed.emit(place);
    // The clip starts first, because its length is needed when the table knows nothing of this
    // blow.
    _combo_tempi = times_of(blow, start_clip(blow, _combo_vel));
    // After blow 3 the place is set to 1, so the chain runs 1, 2, 3, 2, 3. Listeners have already
    // been told of place 3.
    if (worn.mount > 0 && last > 1 && place == last) _combo_idx = 1;  // a rider goes on with the second one
    // Back to real seconds: a hit at 0.36 comes after 0.24 at speed 1.5.
    colpo_avviato.emit(blow, _combo_tempi.hit / _combo_vel);
    return true;
}

void Player::attack(const Entity* target) {
    // The request goes out even if no blow can begin now. Without a target he strikes the air and
    // nothing is asked for.
    if (target) attack_requested.emit(target_id = target->entity_id);
    input_colpo();
}
