// What every use of libcurl here has in common; for .cpp files only.
#pragma once

#include <curl/curl.h>

#include <memory>
#include <string>

struct CurlDeleter {
    void operator()(CURL* call) const { curl_easy_cleanup(call); }
};
struct CurlGroupDeleter {
    void operator()(CURLM* calls) const { curl_multi_cleanup(calls); }
};
struct CurlListDeleter {
    void operator()(curl_slist* lines) const { curl_slist_free_all(lines); }
};
using CurlList = std::unique_ptr<curl_slist, CurlListDeleter>;
using CurlCall = std::unique_ptr<CURL, CurlDeleter>;
using CurlGroup = std::unique_ptr<CURLM, CurlGroupDeleter>;

inline CurlCall new_curl_call(const std::string& url, char (&problem)[CURL_ERROR_SIZE]) {
    CurlCall call(curl_easy_init());
    curl_easy_setopt(call.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(call.get(), CURLOPT_ERRORBUFFER, problem);
    curl_easy_setopt(call.get(), CURLOPT_NOSIGNAL, 1L);    // there are other threads
    curl_easy_setopt(call.get(), CURLOPT_QUICK_EXIT, 1L);  // don't wait for a name that nobody wants any more
    curl_easy_setopt(call.get(), CURLOPT_PROXY, "");       // whatever the environment says
    return call;
}

inline std::string curl_problem(CURLcode code, const char* details) {
    return *details ? details : curl_easy_strerror(code);
}
