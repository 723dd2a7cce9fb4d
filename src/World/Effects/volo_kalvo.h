// Something that flies to a target, with the effects that it carries and the trail behind it: an arrow, a thrown spell.
//
//     if (auto arrow = VoloKalvo::crea(16, archer, wolf)) world.add(std::move(arrow));
//
// It starts when it enters the tree, and frees itself once its trail is gone.
#pragma once

#include <deque>
#include <optional>
#include <variant>

#include "engine/scene/visual3d.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Effects/flight_description.h"

using FlightTarget = std::variant<std::monostate, Ref<Node3D>, Vec3>;  // a place is one in the world

struct volo_kalvo {
    VISUAL3D_OPTIONS(VoloKalvo)
};

class VoloKalvo : public Visual3D, public EveryFrame {
public:
    // Null: the content has no such flight, or there is no target.
    static std::unique_ptr<VoloKalvo> crea(int tipo, const Node3D* from, Node3D* to);  // as the server numbers them
    static std::unique_ptr<VoloKalvo> crea_da_msf(const std::string& path, Vec3 start, const FlightTarget& target);

    static Vec3 centro(Node3D& actor);  // where one aims at him

private:
    struct TrailPoint {
        double time;
        Vec3 place;
    };
    struct Carried {
        Ref<EffettoKalvo> effect;
        const FlightDescription::Attachment* how;
        std::deque<TrailPoint> trail;  // the newest first
    };

    VoloKalvo(std::shared_ptr<const FlightDescription> description, Vec3 start, FlightTarget target);
    static std::unique_ptr<VoloKalvo> _nuovo(const std::string& name, Vec3 start, const FlightTarget& target);

    void entered() override;
    void update(double delta) override;
    void add_to(DrawList& list) const override;
    void carry();
    std::optional<Vec3> target_point() const;  // nothing: whom it flew to is gone
    void follow(Vec3 target);
    Vec3 move(float seconds);  // gives the place before
    void place_carried(float seconds);
    Vec3 place_of(const Carried& carried) const;
    void arrive(bool at_actor);
    void show_arrival();
    void end();
    void shorten_trails();

    const std::shared_ptr<const FlightDescription> _description;
    const FlightTarget _target;
    // In the frame of the content.
    Vec3 _position;
    Vec3 _velocity = {}, _acceleration = {};
    Quat _frame = {};  // its way is the frame's -y
    Quat _spun = {};   // what it carries, besides
    float _age = 0;
    float _range_left = 0;
    int _pierces_left = 0;
    bool _hit = false;
    bool _ended = false;
    std::vector<Carried> _carried;
};
