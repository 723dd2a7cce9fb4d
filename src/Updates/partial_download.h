// A package that is on its way here: its first bytes, or several stretches of it that arrive side by side. What has
// come survives the program's end, and the next download goes on from there.
//
//     const PartialDownload partial("pacchetti/", entry);
//     std::vector<Stretch> stretches = partial.plan(4);
//     ...                                                  // write into partial.file, count in `received`
//     partial.save(stretches);                             // now and then
#pragma once

#include <string>
#include <vector>

#include "src/Updates/package_entry.h"

struct Stretch {
    i64 begin = 0, end = 0;
    i64 received = 0;  // from its begin on

    i64 next() const { return begin + received; }
    i64 missing() const { return end - next(); }
};

class PartialDownload {
public:
    PartialDownload(const std::string& folder, const PackageEntry& entry);

    const std::string file;
    const std::string map;  // of its stretches; only while they are several

    i64 present() const;  // bytes that have come so far
    std::vector<Stretch> plan(int connections) const;
    bool save(const std::vector<Stretch>& stretches) const;
    void keep_beginning() const;  // up to the first gap: for a server that sends only all or the end
    void remove() const;

private:
    std::vector<Stretch> saved() const;  // none without a map that fits the entry

    const std::string _sha256;
    const i64 _size;
};
