// Clips, and the players that move bones and nodes after them.
//
//     AnimationPlayer& player = *horse.descendant<AnimationPlayer>();
//     player.play("run", {.fade = 0.2});
//     player.finished.connect(this, &Actor::_on_clip_finished);  // not of looping ones
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/signal.h"
#include "engine/core/tree.h"
#include "engine/scene/skeleton.h"

// How one bone or node moves.
struct Track {
    enum class Moves { position, rotation, scale } moves = Moves::position;
    std::string target;        // name of a bone, or else of a node
    int times = 0;             // which of the clip's lists of times
    std::vector<Vec4> values;  // one for each time; of rotations x, y, z and w
    bool jumps = false;        // from value to value, rather than gliding
};

struct AnimationClip {
    double length = 0;  // seconds
    bool loops = false;
    std::vector<std::vector<float>> times = {};  // many tracks have their keys at the same moments
    std::vector<Track> tracks = {};

    double last_key() const;  // its time; 0 without any
};

// Clips by name, in the order of their file. Players share a library: what one changes, all see.
class ClipLibrary {
public:
    struct Entry {
        std::string name;
        std::shared_ptr<AnimationClip> clip;
    };
    std::vector<Entry> entries;

    AnimationClip* find(std::string_view name) const;  // or null
    void add(std::string name, std::shared_ptr<AnimationClip> clip) {
        entries.push_back({std::move(name), std::move(clip)});
    }
    void remove(std::string_view name);
};

struct ClipOptions {
    double fade = 0;  // seconds on the way from the present pose into the clip
    double speed = 1;
};

// Moves the skeleton and the nodes below its parent. Once `updating` is false, it does so only by advance().
class AnimationPlayer : public Node, public EveryFrame {
public:
    explicit AnimationPlayer(std::shared_ptr<ClipLibrary> clip_library = std::make_shared<ClipLibrary>());

    std::shared_ptr<ClipLibrary> clips;
    double speed = 1;  // of everything it plays
    Signal<void(const std::string& clip)> finished;

    // A clip that is playing already goes on where it is. False: there is none of that name.
    bool play(std::string_view clip, ClipOptions options = {});
    void stop();  // where it is
    void advance(double delta);
    void seek(double position);  // shows that moment at once

    bool playing() const { return _clip != nullptr; }     // not any more once a clip has ended
    const std::string& current() const { return _name; }  // the clip that is playing, or empty
    double position() const { return _position; }
    double playing_speed() const { return speed * _clip_speed; }

private:
    struct Target {
        int bone = -1;
        Ref<Node3D> node = {};
    };
    struct Moment {  // the two keys around it, and how far it is from the first to the second
        int from = 0;
        int to = 0;
        float part = 0;
    };
    void update(double delta) override { advance(delta); }
    void find_targets();
    Moment moment_at(const std::vector<float>& times) const;
    void show();
    void pose_bones(std::span<BonePose> poses);
    void move_nodes();
    template <class Placed> void move(Placed& placed, const Track& track) const;

    std::shared_ptr<const AnimationClip> _clip;
    std::string _name;
    double _position = 0;
    double _clip_speed = 1;
    Ref<Skeleton> _skeleton;
    std::vector<Target> _targets;   // of each track
    std::vector<Moment> _moments;   // of each list of times
    std::vector<BonePose> _before;  // where the bones were when the fade began
    double _fade = 0;
    double _faded = 0;
};
