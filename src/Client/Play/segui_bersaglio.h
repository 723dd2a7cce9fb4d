// Walks after another player for five minutes, or until he is gone.
//
//     gc.targets.segui_giocatore(vid, "Mirela");  // makes one; the second time it stops
#pragma once

#include <string>

#include "engine/core/node.h"
#include "src/World/Player/walk.h"

class GameClient;

class SeguiBersaglio : public Node, public EveryFrame {
public:
    explicit SeguiBersaglio(GameClient& game_client) : Node("SeguiBersaglio"), gc(game_client) {}

    void premi(u32 vid, const std::string& nome);
    void stop();
    u32 vid_seguito = 0;  // 0: nobody

private:
    void update(double delta) override;

    GameClient& gc;
    double _ends_at = 0;
    double _next_check = 0;
    Walk _walk;
};
