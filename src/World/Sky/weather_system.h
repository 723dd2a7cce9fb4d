// The weather around the player: what falls, how far one sees, and lightning.
//
//     weather.set_player(*world.player_node);
//     weather.set_weather(WeatherType::STORM);
#pragma once

#include <string>

#include "engine/core/wait.h"
#include "engine/scene/node3d.h"

class Environment;
class Lamp;
class ParticleEmitter;

enum class WeatherType { CLEAR, RAIN, SNOW, STORM, FOGGY, ASH };

class WeatherSystem : public Node3D, public EveryFrame {
public:
    WeatherSystem();

    void set_weather(WeatherType kind);
    WeatherType get_weather() const { return _kind; }
    void cover_sky(float clouds) { _clouds = clouds; }  // see GradientSky; until the weather changes
    void set_player(Node3D& player) { _player = player; }
    std::string handle_weather_command(const std::string& args);  // what the player typed; gives the answer

private:
    void update(double delta) override;
    Environment* air() const;  // null while the map has its own
    Task begin();
    void move_clouds(float seconds) const;
    Task flash();
    Task shine(float brightest, double rises, double falls);  // in seconds
    void lay_puddles();

    WeatherType _kind = WeatherType::CLEAR;
    Ref<Node3D> _player;
    Ref<ParticleEmitter> _rain, _snow, _ash;
    Ref<Lamp> _lightning;
    float _clouds = 1;  // as they will be
    double _to_flash = 0, _to_puddles = 10;
    Task _beginning, _flashing;
};
