// Stands in for the fuzzer in ordinary builds: gives the target every file of a folder, once.
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size);

int main(int, char** arguments) {
    int count = 0;
    for (const auto& seed : std::filesystem::directory_iterator(arguments[1])) {
        std::ifstream file(seed.path(), std::ios::binary);
        const std::vector<char> bytes(std::istreambuf_iterator<char>(file), {});
        std::printf("%s\n", seed.path().filename().c_str());
        std::fflush(stdout);  // the last name is the one that broke it
        LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
        ++count;
    }
    return count > 0 ? 0 : 1;  // a target without seeds tests nothing
}
