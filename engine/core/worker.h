// A thread for what would keep the main thread waiting.
//
//     _sender.start([report](std::stop_token stop) {
//         HttpClient http(stop);  // its calls end as soon as the worker is to stop
//         while (!send(http, report))
//             if (platform.stopped_within(stop, 60)) return;
//         tree().post([] { log_line("sent"); });
//     });
//
// The job works on copies. It waits only for what has a limit or hears the stop; so a worker that goes, with its
// node or with the game, never keeps anybody waiting.
#pragma once

#include <atomic>
#include <functional>
#include <thread>

#include "engine/core/log.h"

class Worker {
public:
    void start(std::function<void(std::stop_token stop)> job) {
        stop();
        _running = true;
        _thread = std::jthread([this, job = std::move(job)](std::stop_token stop) {
            guarded([&] { job(stop); });
            _running = false;
        });
    }
    bool running() const { return _running; }
    void stop() { _thread = {}; }  // asks the job to stop and waits until it has, as the destructor does

private:
    std::atomic<bool> _running = false;
    std::jthread _thread;
};
