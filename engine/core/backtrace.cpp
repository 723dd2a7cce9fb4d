#include "engine/core/backtrace.h"

#include <backtrace.h>
#include <cxxabi.h>
#include <dlfcn.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <span>

namespace {

constexpr int MOST_CALLS = 40;

// Collecting places is cheap, so it is done at every throw; naming them is not, so it waits until somebody asks.
struct Calls {
    std::array<uintptr_t, MOST_CALLS> addresses;
    size_t count = 0;
};
thread_local Calls at_last_throw;

backtrace_state* debug_lines() {
    static backtrace_state* const state = backtrace_create_state(nullptr, true, nullptr, nullptr);
    return state;
}

std::string readable(const char* symbol) {
    char* text = abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr);
    std::string name = text ? text : symbol;
    std::free(text);
    return name;
}

std::vector<CodePlace> places(const Calls& calls) {
    const auto ignore = [](void*, const char*, int) {};
    std::vector<CodePlace> found;
    for (const uintptr_t address : std::span(calls.addresses).first(calls.count)) {
        // Functions that were woven into others come first, each with its short name.
        const auto add = [](void* list, uintptr_t, const char* file, int row, const char* function) {
            const std::string path = file ? file : "";
            auto& places = *static_cast<std::vector<CodePlace>*>(list);
            const bool in_library = path.empty() || path.starts_with("/usr/");
            places.push_back({function ? readable(function) : "?", path.substr(path.rfind('/') + 1), row, in_library});
            return 0;
        };
        const size_t known = found.size();
        backtrace_pcinfo(debug_lines(), address, add, ignore, &found);
        if (found.size() == known) found.push_back({"?", "", 0, true});
        // The one that holds them all has a symbol, which also tells its class.
        const auto name = [](void* place, uintptr_t, const char* symbol, uintptr_t, uintptr_t) {
            if (symbol) static_cast<CodePlace*>(place)->function = readable(symbol);
        };
        backtrace_syminfo(debug_lines(), address, name, ignore, &found.back());
    }
    return found;
}

// `vector::at`, a Ref's arrow: what went wrong is that somebody called them, and only he tells two such faults apart.
bool throws_for_others(const CodePlace& call) {
    const bool of_refs = call.file == "node.h" && call.function.find("operator") != std::string::npos;
    return call.in_library || of_refs || call.function.starts_with("throw_gone");
}

}  // namespace

std::vector<CodePlace> calls_of_last_throw() {
    std::vector<CodePlace> calls = places(at_last_throw);
    const auto cause = std::ranges::find_if_not(calls, throws_for_others);
    if (cause != calls.end()) calls.erase(calls.begin(), cause);
    return calls;
}

std::string as_text(const std::vector<CodePlace>& calls) {
    std::string text;
    for (size_t i = 0; i < calls.size(); ++i) {
        text += "[" + std::to_string(i) + "] " + calls[i].function;
        if (calls[i].row) text += " (" + calls[i].file + ":" + std::to_string(calls[i].row) + ")";
        text += "\n";
    }
    return text;
}

// Every throw passes through here, so that the log can tell where an exception came from. Compilers know that function
// already, and not all in the same way, so only the linker gets its name.
[[noreturn]] void pass_throw_on(void* exception, void* type, void (*destroy)(void*)) asm("__cxa_throw");

void pass_throw_on(void* exception, void* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, void*, void (*)(void*));
    static const auto go_on = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    const auto add = [](void* list, uintptr_t address) {
        auto& calls = *static_cast<Calls*>(list);
        calls.addresses[calls.count++] = address;
        return int(calls.count == MOST_CALLS);
    };
    constexpr int THIS_FUNCTION = 1;
    at_last_throw.count = 0;
    backtrace_simple(debug_lines(), THIS_FUNCTION, add, [](void*, const char*, int) {}, &at_last_throw);
    go_on(exception, type, destroy);
    std::abort();
}
