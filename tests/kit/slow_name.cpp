// Stands before the system's look-up of names: "slow.test" takes two seconds and then doesn't exist. Whoever waits
// for it is caught by the clock. "game.test" is this machine, with the certificate of a LocalServer.
#include <dlfcn.h>
#include <netdb.h>

#include <chrono>
#include <string_view>
#include <thread>

extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* wanted, addrinfo** found) {
    static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (name && std::string_view(name) == "game.test") name = "127.0.0.1";
    if (!name || std::string_view(name) != "slow.test") return real(name, service, wanted, found);
    std::this_thread::sleep_for(std::chrono::seconds(2));
    return EAI_NONAME;
}
