// One line in a window that keeps settings: whether their file was damaged, or can't be written. Mostly there is
// nothing to say, and it takes no room.
//
//     _settings.save();
//     _trouble->show_that_of(_settings);
#pragma once

#include "engine/files/settings.h"
#include "engine/ui/texts.h"

class FileTrouble : public Label {
public:
    FileTrouble();
    void show_that_of(const Settings& settings);
};
