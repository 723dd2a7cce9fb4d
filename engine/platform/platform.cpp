/*
 * Fills a Platform with values that stay fixed, read once, and with functions that ask Linux again
 * at each call. real_platform() runs while the globals are set up, before any window exists; what
 * needs a window therefore gets a function that does nothing, and Window puts the real one in its
 * place later. Helpers that return text give an empty string when they fail.
 */
#include "engine/platform/platform.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <condition_variable>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <random>
#include <sstream>
#include <thread>

extern char** environ;

namespace {

std::string first_line(const std::string& path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return line;
}

std::string processor_name() {
    std::ifstream file("/proc/cpuinfo");
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("model name")) return line.substr(std::min(line.find(": ") + 2, line.size()));
    return "";
}

std::string environment_variable(const std::string& name) {
    const char* value = std::getenv(name.c_str());
    return value ? value : "";
}

LocalTime local_time(double unix_time) {
    // Rounded down, not towards zero: -0.5 belongs to second -1, not to second 0.
    const auto whole = static_cast<std::time_t>(std::floor(unix_time));
    std::tm parts = {};
    localtime_r(&whole, &parts);
    return {
        parts.tm_year + 1900,
        parts.tm_mon + 1,
        parts.tm_mday,
        parts.tm_hour,
        parts.tm_min,
        parts.tm_sec,
        parts.tm_wday};
}

i64 available_memory() {
    // A line such as "MemAvailable:  2000 kB" gives 2000 * 1024 = 2048000 bytes, as atoll() skips
    // the spaces and stops at the unit.
    std::ifstream file("/proc/meminfo");
    const std::string key = "MemAvailable:";
    for (std::string line; std::getline(file, line);)
        if (line.starts_with(key)) return std::atoll(line.c_str() + key.size()) * 1024;
    return 0;
}

Memory memory() {
    const i64 page = sysconf(_SC_PAGESIZE);
    // The first three numbers of statm, in pages. With pages of 4096 bytes, 5000 resident ones of
    // which 2000 belong to files leave 3000 * 4096 = 12288000 bytes in use.
    long long all = 0, resident = 0, of_files = 0;
    std::ifstream("/proc/self/statm") >> all >> resident >> of_files;
    rusage usage = {};
    getrusage(RUSAGE_SELF, &usage);
    return {
        .in_use = (resident - of_files) * page,  // the heap's own count walks through all of it, which takes too long
        .peak = usage.ru_maxrss * 1024,
        .process = resident * page,
        .machine = sysconf(_SC_PHYS_PAGES) * page,
        .available = available_memory()};
}

// Starts a program whose output goes to the file `output`. 0 if there is no such program.
pid_t start(const std::vector<std::string>& command, int output) {
    // The pointers lead into `command`, and the null marks the end of the list. words[0] is also
    // the program to look up in PATH, so there must be at least one word.
    std::vector<char*> words;
    for (const std::string& word : command) words.push_back(const_cast<char*>(word.c_str()));
    words.push_back(nullptr);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, 0, "/dev/null", O_RDONLY, 0);
    // The copy at 1 is not close-on-exec, so the child keeps it while the pipe's own ends from
    // run() close there.
    posix_spawn_file_actions_adddup2(&files, output, 1);
    posix_spawn_file_actions_addopen(&files, 2, "/dev/null", O_WRONLY, 0);
    pid_t child = 0;
    const int error = posix_spawnp(&child, words[0], &files, nullptr, words.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    return error ? 0 : child;
}

std::string run(const std::vector<std::string>& command) {
    int ends[2];
    if (command.empty() || pipe2(ends, O_CLOEXEC) != 0) return "";
    const pid_t child = start(command, ends[1]);
    // The child has its own copy of this end. While ours stayed open, read() would wait on instead
    // of reporting the end of the output.
    close(ends[1]);
    std::string printed;
    char part[4096];
    for (ssize_t size; child && (size = read(ends[0], part, sizeof part)) > 0;) printed.append(part, size);
    close(ends[0]);
    // Only after reading: a child that prints more than the pipe holds would block, and this wait
    // with it. It also clears the ended child from the process table.
    if (child) waitpid(child, nullptr, 0);
    return printed;
}

double random_part() {
    // Each thread has a generator with its own seed, so none needs a lock.
    static thread_local std::mt19937_64 source(std::random_device{}());
    return std::uniform_real_distribution<double>()(source);
}

bool stopped_within(std::stop_token stop, double seconds) {
    // The lock is there just because wait_for() demands one. A stop request wakes the wait and
    // gives true, also if it came before the call; when the time runs out the answer is false.
    std::mutex lock;
    std::unique_lock held(lock);
    std::condition_variable_any stopped;
    return stopped.wait_for(held, stop, std::chrono::duration<double>(seconds), [&] { return stop.stop_requested(); });
}

}  // namespace

bool Platform::has_argument(std::string_view name) const {
    for (const std::string& given : arguments)
        if (given == name) return true;
    return false;
}

std::optional<std::string> Platform::argument(std::string_view name) const {
    std::optional<std::string> value;
    // For "--fov" the "=" must come right after the name: "--fov=" gives an empty text, "--fov"
    // alone and "--fovea=1" give nothing.
    for (const std::string& given : arguments)
        if (given.size() > name.size() && given.starts_with(name) && given[name.size()] == '=')
            value = given.substr(name.size() + 1);
    return value;
}

Platform real_platform() {
    using std::chrono::duration, std::chrono::steady_clock, std::chrono::system_clock;
    Platform real;
    real.environment = environment_variable;
    // The start is kept inside the function, so copies of the Platform count from the same moment.
    // The steady clock ignores changes of the system's time.
    real.microseconds = [start = steady_clock::now()] {
        return std::chrono::duration_cast<std::chrono::microseconds>(steady_clock::now() - start).count();
    };
    real.unix_time = [] { return duration<double>(system_clock::now().time_since_epoch()).count(); };
    real.local_time = local_time;
    real.stopped_within = stopped_within;
    real.sleep = [](double time) { std::this_thread::sleep_for(duration<double>(time)); };
    real.random = random_part;

    std::error_code missing;
    real.program_folder = std::filesystem::read_symlink("/proc/self/exe", missing).parent_path();
    // A build uses the resources of its sources, some floors up; players get theirs beside the program.
    real.exported = std::filesystem::is_directory(real.program_folder + "/resources", missing);
    utsname system = {};
    uname(&system);
    real.system = system.sysname;
    real.system_version = system.release;
    real.model = first_line("/sys/devices/virtual/dmi/id/product_name");
    real.processor = processor_name();
    // The first variable that isn't empty wins, in this order. "de_DE.UTF-8" is then cut to
    // "de_DE"; without a dot it stays whole.
    real.language = environment_variable("LC_ALL");
    for (const char* name : {"LC_MESSAGES", "LANG"})
        if (real.language.empty()) real.language = environment_variable(name);
    real.language = real.language.substr(0, real.language.find('.'));
    real.device_id = first_line("/etc/machine-id");
    // hardware_concurrency() may answer 0 when it can't tell.
    real.processors = std::max(1u, std::thread::hardware_concurrency());
    real.process_id = getpid();
    // Signal 0 only asks whether the process could be signalled. Numbers from 0 down would mean
    // whole groups of processes.
    real.process_runs = [](int process_id) { return process_id > 0 && kill(process_id, 0) == 0; };
    real.memory = memory;
    real.earlier_exits = [](int, int) { return EarlierExits(); };
    real.kill_itself = [] { kill(getpid(), SIGKILL); };
#ifndef NDEBUG
    real.debug_build = true;
#endif

    // Calling an empty std::function throws, so these do nothing instead while there is no window.
    real.clipboard = [] { return std::string(); };  // the window brings a real one
    real.set_clipboard = [](const std::string&) {};
    real.set_pointer = [](const Image&, Vec2) {};
    real.open_address = [](const std::string&) { return false; };
    real.resize_window = real.move_window = [](Vec2) {};
    real.run = run;
    return real;
}
