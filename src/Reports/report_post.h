// Posts a report to whoever takes it. For workers.
//
//     const PostedReport posted = post_report(stop, {.url = cfg.url, .timeout_s = cfg.timeout_s}, text);
//     if (posted.accepted()) ...
#pragma once

#include <stop_token>
#include <string>
#include <vector>

struct ReportEndpoints {
    std::vector<std::string> url;  // tried in this order; only https:// ones get anything
    double timeout_s = 15;         // for the connection, and for the answer
};

struct PostedReport {
    int status = 0;         // of HTTP; 0: no answer
    std::string url = {};   // who gave it
    std::string body = {};  // its beginning

    bool accepted() const { return status >= 200 && status < 300; }
    bool worth_another_try() const {  // later, or elsewhere
        return status < 200 || (status >= 300 && status < 400) || status == 403 || status == 408 || status == 429 ||
               status >= 500;
    }
};

PostedReport post_report(const std::stop_token& stop, const ReportEndpoints& endpoints, const std::string& report);
