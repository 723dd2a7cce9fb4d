// Leaves a captcha to whoever watches the run. The log says where its picture is; what is written into the file
// "captcha_answer.txt" beside it goes into the captcha's window, as if it were typed there.
#pragma once

#include <string>

#include "engine/core/node.h"

class GameClient;

class CaptchaHandOff : public Node {
public:
    explicit CaptchaHandOff(GameClient& game_client);

    void look();  // every now and then, while the game runs

    enum State { none, shown, solved } state = none;
    bool answered = false;  // the present one
    std::string solved_at;  // the time of day; empty: none so far

private:
    GameClient& gc;
};
