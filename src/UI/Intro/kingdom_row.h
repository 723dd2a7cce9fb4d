// The flag and the name of the account's kingdom, on a line of a board.
#pragma once

#include "engine/ui/controls.h"

class KingdomRow : public Panel {
public:
    explicit KingdomRow(const std::string& account = "");  // stands at the other end
    void show(int kingdom);                                // 1 to 3; others have neither flag nor name

private:
    Ref<PictureBox> _flag;
    Ref<Label> _name;
};
