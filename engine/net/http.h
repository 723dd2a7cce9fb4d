// HTTP calls. On the main thread, in a Task:
//
//     const HttpRequest request = {.url = "https://example.org/packs.json"};
//     const HttpAnswer answer = co_await http_call(request);
//     if (answer.complete() && answer.status == 200) read_packs(answer.body);
//
// In a worker, which waits itself and ends its calls when it is to stop:
//
//     HttpClient http(stop);
//     const HttpAnswer answer = http.fetch({.url = address, .headers = {"Accept: text/plain"}, .post = report});
//
// Certificates are always verified, and redirects are answers like any other.
#pragma once

#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/bytes.h"

enum class HttpResult {
    complete,
    bad_address,    // not an http:// or https:// one
    no_connection,  // no such name, or nobody there
    certificate,    // it isn't who it should be
    timeout,
    not_sent,   // hung up before it had the whole call
    no_answer,  // hung up without an answer, or spoke something else
    cut,        // the answer began and broke off
    too_long,
    stopped,  // by the worker's end, or by who received the body
};

struct HttpAnswer {
    HttpResult result = HttpResult::complete;
    int status = 0;  // 200; known as soon as the answer begins, so look at the result too
    std::vector<std::pair<std::string, std::string>> headers = {};
    std::string body = {};
    std::string problem = {};  // in words, for the log

    bool complete() const { return result == HttpResult::complete; }
    std::string header(std::string_view name) const;  // in any case; empty if there is none
};

struct HttpLimits {  // in seconds
    double connect = 20;
    double answer = 20;  // from the connection to the first byte
    double idle = 20;    // between two parts of the body
    double whole = 0;    // for everything together; 0: none
};

struct HttpRequest {
    std::string url;
    std::vector<std::string> headers = {};  // "Range: bytes=100-199"
    std::optional<std::string> post = {};   // what to post; without it, get
    std::string connect_to = {};            // an address to use in place of the one that the url's host has
    HttpLimits limits = {};
    size_t longest_body = 16 << 20;
    // Takes the body part by part, however long, in place of `answer.body`. The answer's status and headers are
    // there already; false ends the call. Runs on the thread that makes the call.
    std::function<bool(const HttpAnswer& answer, BytesView part)> receive = {};
};

// Calls of one thread. Connections are kept for later calls.
class HttpClient {
public:
    explicit HttpClient(std::stop_token stop = {});
    ~HttpClient();  // whoever still waits for an answer hears nothing

    HttpAnswer fetch(HttpRequest request);

    // Several at once: start them, and run() until all have told their answer.
    void start(HttpRequest request, std::function<void(HttpAnswer answer)> answered);
    void run();  // moves all of them on; waits for news, but not for long
    size_t running() const;

private:
    struct Calls;
    std::unique_ptr<Calls> _calls;
};

// For the main thread: made by a thread that all such calls share, and ended when the game ends.
std::future<HttpAnswer> http_call(const HttpRequest& request);
std::future<HttpAnswer> http_call(HttpRequest&&) = delete;  // g++ 12 destroys what is made inside a co_await twice

// With codes for what may not stand in an address: "…/my packs/a.pck" becomes "…/my%20packs/a.pck". The rest stays.
std::string encoded_url(std::string_view url);

// One more authority to trust, as PEM text; set it before the first call.
inline std::string own_http_authority;
