/*
 * Reads picture files when they are first needed and tells where their pixels lie. `size` and
 * `place` both start the loading: a small file is decoded at once, a large one on another thread.
 * Only the decoding happens there; `pictures_came`, or an impatient `size`, puts the result on a
 * sheet. Pictures of the same file share one source through `known_files`.
 */
#include "engine/ui/picture.h"

#include <chrono>
#include <future>
#include <unordered_map>
#include <utility>

#include "engine/core/log.h"
#include "engine/data/image_files.h"
#include "engine/files/resources.h"
#include "engine/render/sheets.h"

// `coming` is valid only from the start of a decoding thread until `take`. Until then `place` has
// no texture.
struct PictureSource {
    std::string file = {};
    bool asked_for = false;
    bool large = false;
    std::future<Image> coming = {};
    Picture::Place place = {};  // all of it
};

namespace {

constexpr size_t LARGE_FILE = 48 * 1024;  // takes longer to decode than a frame can spare

// Made at the first call, so a Picture that is itself a static can be built in whatever order
// files are initialised.
std::unordered_map<std::string, std::shared_ptr<PictureSource>>& known_files() {
    static std::unordered_map<std::string, std::shared_ptr<PictureSource>> known;
    return known;
}

std::vector<std::shared_ptr<PictureSource>> on_their_way;
bool some_came = false;

Image decoded(const std::string& file, const Bytes& bytes) {
    Image image = decode_image(bytes).as(Pixels::rgba8);
    if (image.empty()) log_error("%s is not a picture", file);
    return image;
}

// They fill the screen, one after the other, and would soon fill the memory. One that is drawn still has its texture in
// use, even if nobody else names it.
void forget_large_ones_not_in_use() {
    // A count of 1 means that only this map holds the source; one still loading is also held by
    // `on_their_way` and stays. The texture may be held once, by the source's own `place`.
    std::erase_if(known_files(), [](const auto& entry) {
        const auto& source = entry.second;
        return source->large && source.use_count() == 1 && source->place.texture.use_count() <= 1;
    });
}

void begin_to_load(const std::shared_ptr<PictureSource>& source) {
    // Marked before the reading, so a missing file is neither tried nor logged again.
    if (std::exchange(source->asked_for, true)) return;
    std::optional<Bytes> bytes = resources.read(source->file);
    if (!bytes) return log_error("there is no picture %s", source->file);
    if (bytes->size() < LARGE_FILE) {
        source->place = put_on_sheet(decoded(source->file, *bytes));
        return;
    }
    forget_large_ones_not_in_use();
    source->large = true;
    // The thread has its own name and bytes and doesn't touch the source, so no lock is needed.
    const auto decode = [file = source->file, bytes = std::move(*bytes)] { return decoded(file, bytes); };
    source->coming = std::async(std::launch::async, decode);
    on_their_way.push_back(source);
}

// `get` empties the future, so each result is taken once. `some_came` also reports those that
// `size` took between two calls of `pictures_came`.
void take(PictureSource& source) {
    source.place = put_on_sheet(source.coming.get());
    some_came = true;
}

}  // namespace

std::shared_ptr<PictureSource> Picture::find_source(const std::string& file) {
    if (file.empty()) return nullptr;
    auto& source = known_files()[file];
    if (!source) source = std::make_shared<PictureSource>(PictureSource{.file = file});
    return source;
}

Picture::Picture(const Image& image)
    : _source(std::make_shared<PictureSource>(PictureSource{.asked_for = true, .place = put_on_sheet(image)})) {}

Picture::Picture(std::shared_ptr<const Texture> drawn_by_a_view) {
    // Has to be read before the texture is moved away in the next line.
    const Rect all = {{}, drawn_by_a_view->size()};
    const Place place = {std::move(drawn_by_a_view), all, true};
    _source = std::make_shared<PictureSource>(PictureSource{.asked_for = true, .place = place});
}

// Counts from the present part: {10, 5} within a part at {155, 0} begins at {165, 5}.
Picture Picture::part(Rect rect) const { return {_source, {_part.position + rect.position, rect.size}}; }

Vec2 Picture::size() const {
    if (_part.size != Vec2()) return _part.size;
    if (!_source) return {};
    begin_to_load(_source);
    if (_source->coming.valid()) take(*_source);
    return _source->place.rect.size;
}

Picture::Place Picture::place() const {
    if (!_source) return {};
    begin_to_load(_source);
    Place place = _source->place;
    if (place.texture && _part.size != Vec2()) {
        // Keeps the part inside its picture, or its neighbours on the sheet would show: 40 wide
        // from 80 in a picture of 100 leaves 20.
        const Vec2 from = glm::clamp(_part.position, Vec2(), place.rect.size);
        const Vec2 to = glm::clamp(_part.end(), from, place.rect.size);
        place.rect = {place.rect.position + from, to - from};
    }
    return place;
}

bool pictures_came() {
    std::erase_if(on_their_way, [](const auto& source) {
        // No longer valid means that `size` has taken it already. Waiting for 0 seconds only asks.
        const bool ready = !source->coming.valid() ||
                           source->coming.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        if (ready && source->coming.valid()) take(*source);
        return ready;
    });
    return std::exchange(some_came, false);
}

// Takes nothing itself; the next `pictures_came` does.
void wait_for_pictures() {
    for (const auto& source : on_their_way)
        if (source->coming.valid()) source->coming.wait();
}
