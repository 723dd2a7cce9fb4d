#include "engine/core/backtrace.h"

#include <backtrace.h>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <span>
#include <typeinfo>

namespace {

constexpr int MOST_CALLS = 40;

struct Calls {
    std::array<void*, MOST_CALLS> addresses;
    int count = 0;
};
thread_local Calls at_last_throw;

std::string readable(const char* symbol) {
    char* text = abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr);
    std::string name = text ? text : symbol;
    std::free(text);
    return name;
}

std::vector<CodePlace> places(std::span<void* const> addresses) {
    static backtrace_state* const state = backtrace_create_state(nullptr, true, nullptr, nullptr);
    std::vector<CodePlace> found;
    for (void* address : addresses) {
        const size_t known = found.size();
        const auto add = [](void* list, uintptr_t, const char* file, int row, const char* function) {
            if (!function) return 0;
            const std::string path = file ? file : "";
            static_cast<std::vector<CodePlace>*>(list)->push_back(
                {readable(function), path.substr(path.rfind('/') + 1), row}
            );
            return 0;
        };
        // The address is that of the next instruction, which may belong to the next line.
        const uintptr_t call = reinterpret_cast<uintptr_t>(address) - 1;
        backtrace_pcinfo(
            state,
            call,
            add,
            [](void*, const char*, int) {},
            &found
        );
        if (found.size() > known) continue;
        Dl_info info;
        const bool named = dladdr(address, &info) && info.dli_sname;
        found.push_back({.function = named ? readable(info.dli_sname) : "?", .file = {}});
    }
    return found;
}

}  // namespace

std::vector<CodePlace> present_calls() {
    Calls calls;
    calls.count = backtrace(calls.addresses.data(), MOST_CALLS);
    return places(std::span(calls.addresses).first(calls.count).subspan(1));
}

std::vector<CodePlace> calls_of_last_throw() {
    return places(std::span(at_last_throw.addresses).first(at_last_throw.count));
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

// Every throw passes through here, so that the log can tell where an exception came from.
extern "C" [[noreturn]] void __cxa_throw(void* exception, std::type_info* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, std::type_info*, void (*)(void*));
    static const auto go_on = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    Calls& calls = at_last_throw;
    calls.count = backtrace(calls.addresses.data(), MOST_CALLS);
    if (calls.count > 0) {  // not this function itself
        std::copy(calls.addresses.begin() + 1, calls.addresses.begin() + calls.count, calls.addresses.begin());
        --calls.count;
    }
    go_on(exception, type, destroy);
    std::abort();
}
