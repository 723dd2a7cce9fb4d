/*
 * Plays a clip by reading its tracks at one moment and writing the values to bones and nodes.
 * play() picks the clip and looks up what its tracks move, advance() and seek() change the
 * position, and show() turns that into a Moment for each list of times before the tracks are
 * applied. Tracks and _targets are matched by index, as are lists of times and _moments. A fade
 * blends from the poses kept in _before, and concerns bones only.
 */
#include "engine/scene/animation.h"

#include <algorithm>
#include <cmath>

#include "engine/core/find.h"
#include "engine/scene/affine.h"

namespace {

// Between two keys a straight way is close enough to the round one, and far cheaper.
Lanes mix_turns(Lanes from, Lanes to, float part) {
    const Lanes products = from * to;
    // A rotation and its negative turn the same way, but a negative product means the long way
    // round. From (0, 0, 0, 1) to (0, 0, 0, -1) the middle would even be zero, with no length to
    // divide by.
    if (products[0] + products[1] + products[2] + products[3] < 0) to = -to;
    const Lanes between = from + (to - from) * part;
    const Lanes squares = between * between;
    return between / std::sqrt(squares[0] + squares[1] + squares[2] + squares[3]);
}

// Lanes hold w last, as the tracks do, while this list for a Quat begins with it.
Quat as_quat(Lanes turn) { return {turn[3], turn[0], turn[1], turn[2]}; }
Vec3 as_vec3(Lanes values) { return {values[0], values[1], values[2]}; }
Lanes as_lanes(Quat turn) { return Lanes{turn.x, turn.y, turn.z, turn.w}; }

BonePose mix_poses(const BonePose& from, const BonePose& to, float part) {
    return {
        .position = from.position + (to.position - from.position) * part,
        .rotation = as_quat(mix_turns(as_lanes(from.rotation), as_lanes(to.rotation), part)),
        .scale = from.scale + (to.scale - from.scale) * part,
    };
}

}  // namespace

AnimationPlayer::Moment AnimationPlayer::moment_at(const std::vector<float>& times) const {
    const float now = static_cast<float>(_position);
    // The first key later than now, so the two keys around it differ and the division below is
    // never by zero. With keys at 0, 1 and 3 and now = 2, next is 2 and the result is {1, 2, 0.5}.
    // Before the first key the first value holds, after the last key the last one.
    const int next = static_cast<int>(std::ranges::upper_bound(times, now) - times.begin());
    const int last = static_cast<int>(times.size()) - 1;
    if (next == 0) return {};
    if (next > last) return {last, last, 0};
    return {next - 1, next, (now - times[next - 1]) / (times[next] - times[next - 1])};
}

double AnimationClip::last_key() const {
    float last = 0;
    for (const Track& track : tracks)
        if (!times[track.times].empty()) last = std::max(last, times[track.times].back());
    return last;
}

AnimationClip* ClipLibrary::find(std::string_view name) const {
    const Entry* found = find_in(entries, name, &Entry::name);
    return found ? found->clip.get() : nullptr;
}

void ClipLibrary::remove(std::string_view name) {
    std::erase_if(entries, [name](const Entry& entry) { return entry.name == name; });
}

AnimationPlayer::AnimationPlayer(std::shared_ptr<ClipLibrary> clip_library)
    : Node("AnimationPlayer"), clips(std::move(clip_library)) {}

bool AnimationPlayer::play(std::string_view clip, ClipOptions options) {
    const auto found = std::ranges::find(clips->entries, clip, &ClipLibrary::Entry::name);
    if (found == clips->entries.end()) return false;
    _clip_speed = options.speed;
    // Both must match: another clip put into the library under the same name starts from the
    // beginning. A clip that goes on takes the new speed, but no new fade.
    if (found->clip == _clip && found->name == _name) return true;
    _clip = found->clip;
    _name = found->name;
    _position = 0;
    _fade = options.fade;
    _faded = 0;
    // Needs _clip to be set already, and must run before anything poses the bones, since it
    // records where they are now.
    find_targets();
    return true;
}

void AnimationPlayer::stop() {
    _clip = nullptr;
    _name.clear();
}

// Bones that the clip before moved and this one doesn't go back to rest, so all of them take part in the fade.
void AnimationPlayer::find_targets() {
    _skeleton = parent() ? parent()->descendant<Skeleton>() : nullptr;
    _before.clear();
    if (const Skeleton* skeleton = _skeleton)
        for (int bone = 0; bone < skeleton->bone_count(); ++bone) _before.push_back(skeleton->pose(bone));
    _targets.clear();
    for (const Track& track : _clip->tracks) {
        Target& target = _targets.emplace_back();
        if (_skeleton) target.bone = _skeleton->bone(track.target);
        // A bone comes before a node of the same name. A track that finds neither is passed over.
        if (target.bone < 0 && parent()) target.node = parent()->descendant<Node3D>(track.target);
    }
}

void AnimationPlayer::advance(double delta) {
    if (!_clip || speed == 0) return;
    // The fade runs in plain seconds, whatever the speed of the clip.
    _faded += delta;
    _position += delta * speed * _clip_speed;
    const double length = _clip->length;
    const bool over = _position >= length || _position < 0;
    // Rounding down also serves clips that play backwards: with a length of 2, -0.5 becomes 1.5
    // and 4.5 becomes 0.5.
    if (over && _clip->loops && length > 0) _position -= std::floor(_position / length) * length;
    else _position = std::clamp(_position, 0.0, std::max(0.0, length));
    show();
    if (!over || _clip->loops) return;
    // stop() clears _name, so the signal needs a copy. It is sent last, so that a listener can
    // call play() without the new clip being stopped again.
    const std::string ended = _name;
    stop();
    finished.emit(ended);
}

// Doesn't advance the fade: in the middle of one, the bones show that moment still mixed with the
// poses before.
void AnimationPlayer::seek(double position) {
    if (!_clip) return;
    _position = std::clamp(position, 0.0, std::max(0.0, _clip->length));
    show();
}

void AnimationPlayer::show() {
    if (_targets.size() != _clip->tracks.size()) find_targets();  // somebody has changed the clip
    _moments.clear();
    for (const std::vector<float>& times : _clip->times) _moments.push_back(moment_at(times));
    if (Skeleton* skeleton = _skeleton)
        skeleton->change_poses([this](std::span<BonePose> poses) { pose_bones(poses); });
    move_nodes();
}

template <class Placed> void AnimationPlayer::move(Placed& placed, const Track& track) const {
    const Moment& moment = _moments[track.times];
    // from is never greater than to, so this one check covers both.
    if (moment.to >= static_cast<int>(track.values.size())) return;  // made by hand, with a value too few
    const Lanes from = load_lanes(track.values[moment.from]);
    const Lanes to = load_lanes(track.values[moment.to]);
    // With part 0 the value of the earlier key holds until the next key is reached.
    const float part = track.jumps ? 0 : moment.part;
    switch (track.moves) {
        case Track::Moves::position: placed.position = as_vec3(from + (to - from) * part); break;
        case Track::Moves::rotation: placed.rotation = as_quat(mix_turns(from, to, part)); break;
        case Track::Moves::scale: placed.scale = as_vec3(from + (to - from) * part); break;
    }
}

void AnimationPlayer::pose_bones(std::span<BonePose> poses) {
    // An empty _before means that no fade is under way. Then bones without a track keep the pose
    // they have.
    const bool fading = _before.size() == poses.size();
    if (fading)
        for (size_t bone = 0; bone < poses.size(); ++bone) poses[bone] = _skeleton->bones->list[bone].rest;
    for (size_t i = 0; i < _targets.size(); ++i)
        if (_targets[i].bone >= 0) move(poses[_targets[i].bone], _clip->tracks[i]);
    if (!fading) return;
    // After 0.05 of 0.2 seconds this is 0.25. Without a fade it is 1 at once, and the old poses
    // count for nothing.
    const float part = _faded < _fade ? static_cast<float>(_faded / _fade) : 1;
    for (size_t bone = 0; bone < poses.size(); ++bone) poses[bone] = mix_poses(_before[bone], poses[bone], part);
    if (part == 1) _before.clear();
}

void AnimationPlayer::move_nodes() {
    for (size_t i = 0; i < _targets.size(); ++i)
        if (Node3D* node = _targets[i].node) move(*node, _clip->tracks[i]);
}
