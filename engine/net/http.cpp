/*
 * Runs HTTP calls on libcurl's multi interface and turns their outcomes into answers. start() sets
 * up a Call and adds it to the client's group. A run() waits briefly, lets libcurl work, marks as
 * over what libcurl has finished, what the stop token ends or what exceeds a limit, and then hands
 * out those answers. fetch() repeats run() until its own answer is there. http_call() passes
 * requests under a lock to one worker thread, whose client makes the calls and answers through
 * futures.
 */
#include "engine/net/http.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>

#include "engine/core/log.h"
#include "engine/core/worker.h"
#include "engine/net/curl.h"

namespace {

// Must stay at one address while it runs: libcurl keeps pointers to it, to `curl_words`, to both
// lists and to the posted text. `curl` is declared last, so the handle is destroyed before the
// things it points to.
struct Call {
    HttpRequest request;
    std::function<void(HttpAnswer)> answered;
    HttpAnswer answer = {};
    bool over = false;
    bool part_came = false;  // since the limits were last looked at
    double last_part = 0;    // when it came, in seconds since the start of the call

    char curl_words[CURL_ERROR_SIZE] = "";  // what went wrong
    CurlList headers = {};
    CurlList detour = {};
    CurlCall curl = {};

    double time_of(CURLINFO what) const {  // in seconds since the start; 0: not yet
        curl_off_t microseconds = 0;
        curl_easy_getinfo(curl.get(), what, &microseconds);
        return double(microseconds) / 1e6;
    }
    bool sent() const { return time_of(CURLINFO_PRETRANSFER_TIME_T) > 0; }
    int status() const {
        long status = 0;
        curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }
    bool late();
    void read_head();
    void end(HttpResult result, std::string problem);
};

// The limits that libcurl doesn't know.
bool Call::late() {
    const double now = time_of(CURLINFO_TOTAL_TIME_T);
    // Parts are timed here and not in take_part(), so `last_part` is the time of the look that
    // noticed them, slightly later than their arrival.
    if (std::exchange(part_came, false)) last_part = now;
    // Once the answer has begun, only silence counts. With an idle limit of 20, a first byte at 3
    // and a part noted at 10, the call is late after 30.
    if (const double answered_at = time_of(CURLINFO_STARTTRANSFER_TIME_T); answered_at > 0)
        return now - std::max(answered_at, last_part) > request.limits.idle;
    // Until the connection is ready, the connect limit in prepare() applies instead. Sending a
    // long post counts towards this limit too.
    return sent() && now - time_of(CURLINFO_PRETRANSFER_TIME_T) > request.limits.answer;
}

void Call::read_head() {
    answer.status = status();
    answer.headers.clear();
    for (curl_header* header = nullptr; (header = curl_easy_nextheader(curl.get(), CURLH_HEADER, -1, header));)
        answer.headers.emplace_back(header->name, header->value);
}

void Call::end(HttpResult result, std::string problem) {
    // The first result stays. When take_part() ends a call, libcurl then reports a write error for
    // it, and run() comes here a second time.
    if (std::exchange(over, true)) return;
    read_head();
    answer.result = result;
    answer.problem = std::move(problem);
}

size_t take_part(const char* data, size_t, size_t size, void* its_call) {
    constexpr size_t END_THE_CALL = 0;
    Call& call = *static_cast<Call*>(its_call);
    // A status of 0 means that the head hasn't been read yet; the receiver is promised both status
    // and headers.
    if (!call.answer.status) call.read_head();
    call.part_came = true;
    if (call.request.receive) {
        // Stays false if the receiver throws before it returns, so that also ends the call.
        bool go_on = false;
        guarded([&] { go_on = call.request.receive(call.answer, as_bytes({data, size})); });
        if (go_on) return size;
        call.end(HttpResult::stopped, "the receiver wants no more");
        return END_THE_CALL;
    }
    // Subtracting can't wrap, because the body never grows past the limit, whereas a sum could
    // overflow. With a limit of 100 and 90 bytes there, 10 more fit and 11 end the call.
    if (size > call.request.longest_body - call.answer.body.size()) {
        call.end(HttpResult::too_long, "the answer is too long");
        return END_THE_CALL;
    }
    call.answer.body.append(data, size);
    return size;
}

// Codes that are clear in themselves come first; for the others, how far the call got decides. A
// connection lost after the status line is `cut`, one lost after sending but before a status is
// `no_answer`.
HttpResult result_of(CURLcode code, const Call& call) {
    switch (code) {
        case CURLE_OK: return HttpResult::complete;
        case CURLE_OPERATION_TIMEDOUT: return HttpResult::timeout;
        case CURLE_PEER_FAILED_VERIFICATION: return HttpResult::certificate;
        case CURLE_URL_MALFORMAT: return HttpResult::bad_address;
        case CURLE_SEND_ERROR: return HttpResult::not_sent;
        default: break;
    }
    if (call.status()) return HttpResult::cut;
    if (call.sent()) return HttpResult::no_answer;
    return code == CURLE_UNSUPPORTED_PROTOCOL ? HttpResult::bad_address : HttpResult::no_connection;
}

void prepare(Call& call) {
    const HttpRequest& request = call.request;
    call.curl = new_curl_call(request.url, call.curl_words);
    const auto set = [curl = call.curl.get()](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
    // 1.5 seconds become 1500. Zero has a meaning of its own in libcurl: no limit for the whole
    // call, but the built-in default for connecting.
    const auto milliseconds = [](double seconds) { return static_cast<long>(seconds * 1000); };

    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_DEFAULT_PROTOCOL, "none");  // rather than a guess
    set(CURLOPT_HTTP_VERSION, long{CURL_HTTP_VERSION_1_1});
    set(CURLOPT_CONNECTTIMEOUT_MS, milliseconds(request.limits.connect));
    set(CURLOPT_TIMEOUT_MS, milliseconds(request.limits.whole));
    set(CURLOPT_BUFFERSIZE, 256L << 10);  // what comes fast is taken in large parts
    set(CURLOPT_PRIVATE, &call);
    set(CURLOPT_WRITEFUNCTION, take_part);
    set(CURLOPT_WRITEDATA, &call);
    // libcurl copies the text, so the blob needn't outlive this block. The string is read without
    // a lock, on the thread that makes the call.
    if (!own_http_authority.empty()) {
        curl_blob authority = {own_http_authority.data(), own_http_authority.size(), CURL_BLOB_COPY};
        set(CURLOPT_CAINFO_BLOB, &authority);
    }
    // An empty text is still a post. The size is given because the text may contain zeros, and
    // libcurl keeps only the pointer, so `call.request` has to own the data.
    if (request.post) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.post->size()));
        set(CURLOPT_POSTFIELDS, request.post->data());
    }

    // Appending returns the list's head, usually the one passed in. Without release(), reset()
    // would free the very list it is given.
    const auto add = [](auto& list, const std::string& text) {
        list.reset(curl_slist_append(list.release(), text.c_str()));
    };
    for (const std::string& header : request.headers) add(call.headers, header);
    add(call.headers, "Expect:");  // a long post doesn't wait to be asked for
    set(CURLOPT_HTTPHEADER, call.headers.get());
    // The name in the url still is who the server has to be.
    if (!request.connect_to.empty()) add(call.detour, "::" + request.connect_to + ":");
    set(CURLOPT_CONNECT_TO, call.detour.get());
}

}  // namespace

std::string HttpAnswer::header(std::string_view name) const {
    // If a header came several times, the first one counts.
    for (const auto& [known, value] : headers)
        if (curl_strequal(known.c_str(), std::string(name).c_str())) return value;
    return "";
}

// The order of the members matters. `wake` uses `group`, so it is made after it and destroyed
// before it, and if stop was already requested it fires during construction. run() unpacks the
// members by position, so a new one has to be added there too.
struct HttpClient::Calls {
    ~Calls() {
        for (const auto& call : all) curl_multi_remove_handle(group.get(), call->curl.get());
    }

    std::stop_token stop;
    CurlGroup group{curl_multi_init()};
    std::vector<std::unique_ptr<Call>> all = {};
    std::stop_callback<std::function<void()>> wake{stop, [this] { curl_multi_wakeup(group.get()); }};
};

HttpClient::HttpClient(std::stop_token stop) : _calls(new Calls{std::move(stop)}) {}
HttpClient::~HttpClient() = default;

size_t HttpClient::running() const { return _calls->all.size(); }

void HttpClient::start(HttpRequest request, std::function<void(HttpAnswer)> answered) {
    // The vector may move its pointers as it grows, but the Call itself stays where libcurl
    // expects it.
    auto& call = _calls->all.emplace_back(new Call{std::move(request), std::move(answered)});
    prepare(*call);
    curl_multi_add_handle(_calls->group.get(), call->curl.get());
}

void HttpClient::run() {
    constexpr int LONGEST_WAIT = 50;  // milliseconds, until the limits are looked at again
    auto& [stop, group, all, wake] = *_calls;
    int count = 0;
    curl_multi_poll(group.get(), nullptr, 0, LONGEST_WAIT, nullptr);
    curl_multi_perform(group.get(), &count);
    while (const CURLMsg* news = curl_multi_info_read(group.get(), &count)) {
        Call* call = nullptr;
        curl_easy_getinfo(news->easy_handle, CURLINFO_PRIVATE, &call);
        const CURLcode code = news->data.result;
        call->end(result_of(code, *call), code == CURLE_OK ? "" : curl_problem(code, call->curl_words));
    }
    // Calls that got their result above keep it, even when stop is requested, since end() ignores
    // them.
    for (const auto& call : all) {
        if (stop.stop_requested()) call->end(HttpResult::stopped, "stopped");
        else if (call->late()) call->end(HttpResult::timeout, "the server has fallen silent");
    }

    // Whoever hears an answer may start the next call.
    const auto rest = std::ranges::stable_partition(all, [](const auto& call) { return !call->over; });
    // Moved out of `all` before anyone is told, because a handler that calls start() adds to `all`
    // and would upset a loop over it.
    const std::vector over(std::move_iterator(rest.begin()), std::move_iterator(rest.end()));
    all.erase(rest.begin(), rest.end());
    for (const auto& call : over) {
        curl_multi_remove_handle(group.get(), call->curl.get());
        guarded([&] { call->answered(std::move(call->answer)); });
    }
}

HttpAnswer HttpClient::fetch(HttpRequest request) {
    std::optional<HttpAnswer> answer;
    // Other calls started on this client move on meanwhile, and their handlers may run inside
    // fetch().
    start(std::move(request), [&](HttpAnswer given) { answer = std::move(given); });
    while (!answer) run();
    return *std::move(answer);
}

// ---- The main thread's calls ----

namespace {

class SharedClient {
public:
    SharedClient() {
        curl_global_init(CURL_GLOBAL_ALL);  // now, so that at exit it is cleaned up after this thread has ended
        _worker.start([this](std::stop_token stop) { serve(stop); });
    }

    std::future<HttpAnswer> call(const HttpRequest& request) {
        const std::lock_guard lock(_lock);
        _asked.push_back({request, std::make_shared<std::promise<HttpAnswer>>()});
        _came.notify_one();
        // Still under the lock: once it is released, the worker may take the whole list, and
        // back() would no longer be this request.
        return _asked.back().answer->get_future();
    }

private:
    struct Asked {
        HttpRequest request;
        // Shared because std::function needs a handler that can be copied, and a promise can't be.
        std::shared_ptr<std::promise<HttpAnswer>> answer;
    };

    void serve(std::stop_token stop) {
        HttpClient client(stop);
        while (!stop.stop_requested()) {
            // Sleeps without a time limit only when no call is running. Otherwise it takes what is
            // there and goes on, so a new request may wait out one poll in run().
            for (Asked& asked : take_asked(stop, client.running() == 0))
                client.start(std::move(asked.request), [answer = asked.answer](HttpAnswer given) {
                    answer->set_value(std::move(given));
                });
            client.run();
        }
    }
    std::vector<Asked> take_asked(const std::stop_token& stop, bool wait) {
        std::unique_lock lock(_lock);
        // Also returns when stop is requested, and then the list may be empty.
        if (wait) _came.wait(lock, stop, [this] { return !_asked.empty(); });
        return std::exchange(_asked, {});
    }

    std::mutex _lock;
    std::condition_variable_any _came;
    std::vector<Asked> _asked;
    Worker _worker;  // the last, so that it ends first
};

}  // namespace

std::future<HttpAnswer> http_call(const HttpRequest& request) {
    static SharedClient client;
    return client.call(request);
}

std::string encoded_url(std::string_view url) {
    constexpr std::string_view NEVER = "\"<>\\^`{|}";
    std::string encoded;
    for (const char letter : url) {
        // Bytes above 127 fail one of the two comparisons, whether char is signed or not. A
        // percent sign counts as plain, so "%20" isn't encoded twice.
        const bool plain = letter > ' ' && letter < '\x7f' && NEVER.find(letter) == NEVER.npos;
        // Without u8, a negative char would be widened with its sign: the byte C3 has to give
        // "%C3", not "%FFFFFFC3".
        encoded += plain ? std::string(1, letter) : fill_text("%%%02X", int(u8(letter)));
    }
    return encoded;
}
