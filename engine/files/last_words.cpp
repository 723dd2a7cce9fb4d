#include "engine/files/last_words.h"

#include <backtrace.h>
#include <execinfo.h>
#include <fcntl.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <exception>
#include <memory>
#include <new>
#include <string_view>

#include "engine/core/log.h"

#define HAVE_DECL_BASENAME 1  // or the next one declares it again
#include <libiberty/demangle.h>

namespace {

constexpr int SIGNALS[] = {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL};

std::array<std::atomic<const char*>, 8> paths;
backtrace_state* symbols = nullptr;

// ---- In the signal handler: no memory from the heap, no locks, nothing but plain system calls ----

// One line, cut where it gets too long.
class Line {
public:
    Line& operator<<(std::string_view text) {
        const size_t size = std::min(text.size(), _text.size() - 1 - _size);
        std::memcpy(_text.data() + _size, text.data(), size);
        _size += size;
        return *this;
    }
    Line& operator<<(int number) {
        char digits[16];
        return *this << std::string_view(digits, std::to_chars(digits, std::end(digits), number).ptr);
    }
    std::string_view whole() {
        _text[_size] = '\n';
        return {_text.data(), _size + 1};
    }

private:
    std::array<char, 1000> _text;
    size_t _size = 0;
};

class Outputs {
public:
    Outputs() {
        _files[0] = STDERR_FILENO;
        for (size_t i = 0; i < paths.size(); ++i)
            _files[i + 1] = paths[i] ? open(paths[i], O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0666) : -1;
    }
    ~Outputs() {
        for (const int file : _files)
            if (file > STDERR_FILENO) close(file);
    }
    void write(std::string_view text) const {
        for (const int file : _files) {
            if (file < 0) continue;
            [[maybe_unused]] const ssize_t written = ::write(file, text.data(), text.size());
        }
    }

private:
    std::array<int, 1 + paths.size()> _files;
};

struct Trace {
    const Outputs& outputs;
    int calls = 0;
};

void ignore(void*, const char*, int) {}

int write_call(void* data, uintptr_t address, const char* file, int row, const char* function) {
    Trace& trace = *static_cast<Trace*>(data);
    if (!function) {  // built without line numbers, but it may have a name
        const auto keep = [](void* kept, uintptr_t, const char* name, uintptr_t, uintptr_t) {
            *static_cast<const char**>(kept) = name;
        };
        backtrace_syminfo(symbols, address, keep, ignore, &function);
    }
    Line line;
    line << "[" << trace.calls++ << "] ";
    const auto add = [](const char* text, size_t size, void* line) {
        *static_cast<Line*>(line) << std::string_view(text, size);
    };
    const bool readable = function && cplus_demangle_v3_callback(function, DMGL_PARAMS | DMGL_TYPES, add, &line);
    if (!readable) line << (function ? function : "?");
    if (file) {
        const std::string_view path = file;
        line << " (" << path.substr(path.rfind('/') + 1) << ":" << row << ")";
    }
    trace.outputs.write(line.whole());
    return 0;
}

void handle(int signal, siginfo_t*, void*) {
    static std::atomic_flag dying;
    while (dying.test_and_set()) pause();  // another thread is telling already, and ends the process

    // Should the crash have left something locked that is needed here, the process still ends.
    ::signal(SIGALRM, SIG_DFL);
    alarm(10);
    const Outputs outputs;
    outputs.write((Line() << "crashed with signal " << signal).whole());

    std::array<void*, 60> addresses;
    const auto end = addresses.begin() + backtrace(addresses.data(), addresses.size());
    // The system's own code called this function; what it interrupted comes next.
    const auto system = std::find(addresses.begin(), end, __builtin_return_address(0));
    const auto crash = system == end ? addresses.begin() : system + 1;
    Trace trace = {outputs};
    for (auto call = crash; call != end; ++call) {
        // Callers are known by the instruction after the call, which may belong to the next line.
        const uintptr_t address = reinterpret_cast<uintptr_t>(*call) - (call != crash);
        backtrace_pcinfo(symbols, address, write_call, ignore, &trace);
    }
    ::signal(signal, SIG_DFL);
    raise(signal);  // it comes when this function returns
}

// Called whenever a `new` finds no memory. The log itself needs some, so this may be the last that one hears.
[[noreturn]] void tell_no_memory() {
    Outputs().write("ERROR: out of memory\n");
    throw std::bad_alloc();
}

// ---- Before anything happens ----

// An overflowed stack has no room for the handler.
class SignalStack {
public:
    SignalStack() {
        stack_t present = {};
        sigaltstack(nullptr, &present);
        if (!(present.ss_flags & SS_DISABLE)) return;
        _memory = std::make_unique<char[]>(SIZE);
        const stack_t own = {.ss_sp = _memory.get(), .ss_flags = 0, .ss_size = SIZE};
        sigaltstack(&own, nullptr);
    }
    ~SignalStack() {
        const stack_t none = {.ss_sp = nullptr, .ss_flags = SS_DISABLE, .ss_size = 0};
        if (_memory) sigaltstack(&none, nullptr);
    }

private:
    static constexpr size_t SIZE = 256 * 1024;
    std::unique_ptr<char[]> _memory;
};

[[noreturn]] void end_with_exception() {
    log_line("FATAL: %s", std::current_exception() ? text_of_exception() : "ended without an exception");
    std::fflush(stdout);
    std::abort();
}

}  // namespace

void write_last_words_to(const std::string& path) {
    const char* const kept = strdup(path.c_str());  // for as long as the process lives
    for (auto& place : paths) {
        const char* none = nullptr;
        if (place.compare_exchange_strong(none, kept)) return;
    }
    log_error("too many files for the last words, %s gets none", path);
}

void catch_fatal_signals() {
    static thread_local const SignalStack stack;
    void* address;
    backtrace(&address, 1);  // loads what it needs now, because the handler can't
    if (!symbols) symbols = backtrace_create_state(nullptr, true, nullptr, nullptr);
    std::set_terminate(end_with_exception);
    std::set_new_handler(tell_no_memory);
    try {
        throw 0;  // the first one loads what all need, and there may be no memory for it later
    } catch (int) {
    }

    struct sigaction action = {};
    action.sa_sigaction = handle;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    sigfillset(&action.sa_mask);
    sigdelset(&action.sa_mask, SIGALRM);
    for (const int signal : SIGNALS) {
        struct sigaction present = {};
        sigaction(signal, nullptr, &present);
        if (present.sa_handler == SIG_DFL) sigaction(signal, &action, nullptr);
    }
}
