// A link to an item, said in chat, read there and touched:
//
//     --live-test-link=VNUM
#pragma once

#include "src/LiveTest/scenario.h"

class ChatLink : public Scenario {
public:
    using Scenario::Scenario;
    bool say();  // false: the option names no item

private:
    Task read(std::string link);
};
