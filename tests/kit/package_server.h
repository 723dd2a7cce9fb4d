// A small package server on this machine, which may lie, and packages to put there.
//
//     PackageServer server;
//     server.offer("mappe", pack_of("A.TXT", "new"));
//     platform.arguments = {"--pacchetti-url=" + server.url()};
#pragma once

#include <map>
#include <memory>
#include <mutex>

#include "engine/files/json.h"
#include "tests/kit/local_server.h"

// One file in a pack, as small as a pack can be; its name has up to 12 letters, in upper case.
std::string pack_of(const std::string& name, const std::string& content);

class PackageServer {
public:
    PackageServer();

    std::string url() const { return "https://game.test:" + std::to_string(_server.port) + "/packs"; }
    Json offer(const std::string& name, const std::string& content);  // into the manifest, in place of an earlier one
    void publish(const Json& manifest) { put("pacchetti.json", manifest.to_text()); }

    void put(const std::string& file, const std::string& content);
    std::vector<std::string> asked();  // "maps.pck 100-", since the last call
    std::atomic<i64> sent = 0;         // bytes of packages

    // ---- Lies and troubles ----
    std::atomic<bool> whole_files_only = false;
    std::atomic<bool> other_ranges = false;  // sends the beginning, whatever was asked for
    std::atomic<i64> breaks_after = -1;      // hangs up once it has sent so many bytes in one answer
    std::atomic<i64> hold_at = -1;           // waits there
    std::atomic<int> refusals = 0;           // so many calls are answered with 503
    std::atomic<bool> never_ends = false;

private:
    void serve(Peer& peer);
    bool answer(Peer& peer, const std::string& head);

    std::mutex _lock;
    std::map<std::string, std::shared_ptr<const std::string>> _files;
    std::vector<std::string> _asked;
    Json _packs = Json::object();
    LocalServer _server;  // the last, so that it ends first
};
