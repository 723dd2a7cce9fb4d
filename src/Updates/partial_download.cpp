/*
 * Cuts a package into stretches that lie end to end and keeps in a JSON map beside it how much of
 * each has come, so that a later attempt can go on. A map counts only if it fits the entry and
 * covers the package from 0 to its end; then plan() hands out its stretches, otherwise it cuts new
 * ones around the bytes already in the file. The caller counts in them and gives them back to
 * save(). Without a map, the length of the file alone tells what is here.
 */
#include "src/Updates/partial_download.h"

#include <algorithm>

#include "engine/files/placed_file.h"
#include "engine/files/user_data.h"

namespace {

constexpr i64 TRATTO_MIN = 16 << 20, TRATTO_IDEALE = 32 << 20, TRATTO_MAX = 64 << 20, ROUND = 1 << 16;

i64 rounded_up(i64 value, i64 step) { return (value + step - 1) / step * step; }

// Equal shares for all connections, unless they would become too small.
i64 stretch_size(i64 size, int connections) {
    // 100 MiB over 3 connections: 4 ideal stretches become 6, two for each connection, and a share
    // of 16.67 MiB is rounded up to 16.6875 MiB. Needs at least one connection, as it divides by
    // their number.
    const i64 count = rounded_up(rounded_up(size, TRATTO_IDEALE) / TRATTO_IDEALE, connections);
    const i64 share = rounded_up(size, count) / count;
    return rounded_up(std::clamp(share, TRATTO_MIN, TRATTO_MAX), ROUND);
}

}  // namespace

PartialDownload::PartialDownload(const std::string& folder, const PackageEntry& entry)
    : file(folder + entry.file_name(".part")), map(file + ".json"), _sha256(entry.sha256), _size(entry.dimensione) {}

std::vector<Stretch> PartialDownload::saved() const {
    const Json json = user_data.read_json(map);
    if (json.get("sha256", "") != _sha256 || json.get("dimensione", i64(0)) != _size) return {};
    std::vector<Stretch> stretches;
    i64 reached = 0;
    for (const Json& part : json["tratti"].items()) {
        const std::vector<i64> numbers = part.as(std::vector<i64>());
        if (numbers.size() != 3) return {};
        const Stretch stretch = {numbers[0], numbers[1], numbers[2]};
        // A gap, an overlap or a wrong order spoils the whole map, not just this stretch.
        if (stretch.begin != reached || stretch.end <= stretch.begin || stretch.end > _size) return {};
        if (stretch.received < 0 || stretch.received > stretch.end - stretch.begin) return {};
        stretches.push_back(stretch);
        reached = stretch.end;
    }
    if (reached != _size) return {};
    // What the map claims beyond the end of the file never reached the disk.
    const i64 length = std::max(user_data.size(file), i64(0));
    for (Stretch& stretch : stretches) stretch.received = std::clamp(length - stretch.begin, i64(0), stretch.received);
    return stretches;
}

i64 PartialDownload::present() const {
    const std::vector<Stretch> stretches = saved();
    if (stretches.empty()) return std::max(user_data.size(file), i64(0));
    i64 sum = 0;
    for (const Stretch& stretch : stretches) sum += stretch.received;
    return sum;
}

std::vector<Stretch> PartialDownload::plan(int connections) const {
    std::vector<Stretch> stretches = saved();
    if (!stretches.empty()) return stretches;
    if (user_data.size(file) > _size) user_data.remove(file);
    const i64 length = std::max(user_data.size(file), i64(0)), step = stretch_size(_size, connections);
    for (i64 begin = 0; begin < _size; begin += step) {
        const i64 end = std::min(begin + step, _size);
        // With 20 MiB in the file and steps of 16 MiB, the first stretch is full, the second has 4
        // MiB and the others none.
        stretches.push_back({begin, end, std::clamp(length - begin, i64(0), end - begin)});
    }
    return stretches;
}

bool PartialDownload::save(const std::vector<Stretch>& stretches) const {
    std::vector<Json> parts;
    for (const Stretch& stretch : stretches)
        parts.emplace_back(std::vector<i64>{stretch.begin, stretch.end, stretch.received});
    const Json json = {{"sha256", _sha256}, {"dimensione", _size}, {"tratti", parts}};
    return user_data.write_unsynced(map, json.to_text({.indent = 1, .sorted = true}));
}

// The map goes last: a file with gaps and without a map would pass for a whole beginning.
void PartialDownload::keep_beginning() const {
    if (!user_data.exists(map)) return;
    i64 whole = 0;
    for (const Stretch& stretch : saved()) {
        whole = stretch.next();
        if (stretch.missing() > 0) break;
    }
    // If nothing is whole or the cut fails, the file has to go, since its length would then count
    // as received bytes.
    if (whole == 0 || !PlacedFile(file).cut(whole)) user_data.remove(file);
    user_data.remove(map);
}

// Here too.
void PartialDownload::remove() const {
    user_data.remove(file);
    user_data.remove(map);
}
