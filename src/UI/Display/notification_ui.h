// Short notices in the middle of the screen, above all windows: each comes, stays a moment and goes.
//
//     window(gc, gc.notification_ui).show_notice(text);
#pragma once

#include <string>

#include "engine/ui/containers.h"

class NotificationUI : public Layer {
public:
    enum NotifType { LEVEL_UP, CRITICAL, NOTICE, DROP, SYSTEM };

    NotificationUI();

    void show_notification(const std::string& text, int type = SYSTEM);
    void show_notice(const std::string& message) { show_notification(message, NOTICE); }

private:
    Ref<Column> _active;  // the oldest on top
};
