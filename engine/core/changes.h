// A signal for tables that many packets fill: however often something changes in a frame, whoever shows the table hears
// of it once, before the frame is drawn. So a list is built once.
//
//     Changes changed;         // in the table
//     changed.emit();          // after every change of it
//     friends.changed.connect(this, &MessengerUI::refresh);
#pragma once

#include "engine/core/signal.h"

class Changes : public Signal<> {
public:
    Changes() = default;
    Changes(Changes&&) = delete;  // it is called where it lies
    void emit() const;

private:
    std::shared_ptr<bool> _awaited = std::make_shared<bool>(false);
};
