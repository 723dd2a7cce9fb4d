/*
 * Serves files from memory over HTTPS, whole or in ranges, and misbehaves as the public switches
 * say. The test's thread puts files and collects the list of requests, while the server's threads
 * answer; one lock guards the files and that list, and the switches are atomic. offer() stores a
 * package and then publishes a manifest of all those offered so far. Each connection can carry
 * several requests, until an answer returns false or the client leaves.
 */
#include "tests/kit/package_server.h"

#include <algorithm>

#include "engine/data/cryptography.h"
#include "engine/net/http.h"
#include "engine/platform/platform.h"
#include "engine/text/fill.h"

std::string pack_of(const std::string& name, const std::string& content) {
    const auto number = [](size_t value) {
        std::string bytes;
        // Lowest byte first: 300 becomes 44, 1, 0, 0.
        for (int i = 0; i < 4; ++i) bytes += char(value >> (8 * i));
        return bytes;
    };
    std::string padded = name;
    // Fills a short name with zero bytes and cuts a longer one, since the field has exactly 12.
    padded.resize(12);
    return "KenSilverman" + number(1) + padded + number(content.size()) + content;
}

// Connections may come as soon as _server exists; the members they use are declared before it. The
// empty manifest means that a client finds one even before the first offer.
PackageServer::PackageServer() : _server([this](Peer& peer) { serve(peer); }, LocalServer::good) {
    own_http_authority = test_authority();
    publish(Json::object());
}

void PackageServer::put(const std::string& file, const std::string& content) {
    const std::lock_guard lock(_lock);
    // A new string replaces the old one, so an answer under way goes on with the content it began
    // with.
    _files[file] = std::make_shared<const std::string>(content);
}

Json PackageServer::offer(const std::string& name, const std::string& content) {
    // The file comes before the manifest that names it, so no client can read of a package that
    // isn't there yet.
    put(name + ".pck", content);
    const Json entry = {
        {"nome", name},
        {"sha256", sha256(as_bytes(content))},
        {"dimensione", content.size()},
        {"url", name + ".pck"},
    };
    _packs.set(name, entry);
    std::vector<Json> packs;
    for (const JsonEntry& each : _packs.entries()) packs.push_back(each.value);
    publish({{"pacchetti", packs}});
    return entry;
}

std::vector<std::string> PackageServer::asked() {
    const std::lock_guard lock(_lock);
    return std::exchange(_asked, {});
}

void PackageServer::serve(Peer& peer) {
    for (std::string head; !(head = peer.read_head()).empty();)
        if (!answer(peer, head)) return;
}

bool PackageServer::answer(Peer& peer, const std::string& head) {
    const std::string folder = "GET /packs/", range = "Range: bytes=";
    // "GET /packs/maps.pck HTTP/1.1" gives "maps.pck"; a line "Range: bytes=100-" gives "100-"
    // below.
    const std::string name = head.substr(folder.size(), head.find(" HTTP") - folder.size());
    const size_t at = head.find(range);
    std::string wanted = at == head.npos ? "" : head.substr(at + range.size());
    wanted = wanted.substr(0, wanted.find('\r'));
    std::shared_ptr<const std::string> file;  // large ones aren't copied for each part that somebody asks for
    {
        const std::lock_guard lock(_lock);
        // Noted before anything can go wrong, so refused and unknown requests are in the list too.
        _asked.push_back(name + (wanted.empty() ? "" : " " + wanted));
        if (!_files.contains(name)) return peer.write("HTTP/1.1 404 No\r\nContent-Length: 0\r\n\r\n");
        file = _files[name];
    }
    std::string_view content = *file;
    // The decrement decides, so two connections can't both take the last refusal.
    if (refusals > 0 && refusals-- > 0) return peer.write("HTTP/1.1 503 No\r\nContent-Length: 0\r\n\r\n");
    std::string answered = "HTTP/1.1 200 OK\r\n";
    if (!wanted.empty() && !whole_files_only) {
        const size_t from = other_ranges ? 0 : std::stoull(wanted), dash = wanted.find('-') + 1, size = content.size();
        // Of 1000 bytes, "100-199" gives 100 to 199, and "100-", with nothing after the dash,
        // gives 100 to 999. Both ends are included, hence the + 1 for the length.
        const size_t last = dash < wanted.size() ? std::stoull(wanted.substr(dash)) : size - 1;
        answered = fill_text("HTTP/1.1 206 Part\r\nContent-Range: bytes %d-%d/%d\r\n", from, last, size);
        content = content.substr(from, last + 1 - from);
    }
    if (never_ends) {
        // No Content-Length is sent, so the client can't know that there is no end; only its
        // leaving stops the loop.
        peer.write(answered + "\r\n");
        while (peer.write(std::string(1 << 16, 'x'))) continue;
        return false;
    }
    peer.write(answered + fill_text("Content-Length: %d\r\n\r\n", content.size()));
    constexpr size_t PART = 1 << 18;
    for (size_t done = 0; done < content.size(); done += PART) {
        // Checked between parts of 262,144 bytes only: with breaks_after at 300,000, a longer file
        // breaks off after 524,288. The head has promised the full length by then.
        if (breaks_after >= 0 && i64(done) >= breaks_after) return false;
        while (hold_at >= 0 && i64(done) >= hold_at) platform.sleep(0.01);
        const std::string_view part = content.substr(done, PART);
        if (!peer.write(part)) return false;
        // The manifest isn't a package and would spoil the count.
        if (name != "pacchetti.json") sent += i64(part.size());
    }
    return true;
}
