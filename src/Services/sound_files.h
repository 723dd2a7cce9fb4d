// The game's sounds and tracks. Everybody knows them by the paths that they had when they were made,
// "D:\Sound\UI\Click.WAV"; an index says which file of the resources each of them is now.
#pragma once

#include <map>
#include <string>

#include "engine/files/json.h"
#include "engine/sound/sound.h"

class SoundFiles {
public:
    void read_index();
    size_t size() const { return _index.size(); }
    bool lists(const std::string& path) const { return !_index[normalizza(path)].is_null(); }

    // Read once, when it is first wanted. Null for one that can't be had, which the log tells once, and for no path.
    SoundRef find(const std::string& path);

    static std::string normalizza(const std::string& path);  // "sound/ui/click.wav"

private:
    Json _index;
    std::map<std::string, SoundRef> _known;  // by their files; missing ones by their paths
};
