#include "src/Network/device_id.h"

#include "engine/data/cryptography.h"
#include "engine/data/text_forms.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/fill.h"
#include "engine/text/trim.h"

namespace {

// Devices have been registered under what this makes of a labelled disk, so it stays as it is.
std::string volume_serial() {
    if (platform.system != "Windows") return "";
    const std::string answer = platform.run({"cmd.exe", "/c", "vol", "C:"});
    const size_t at = answer.find(" is ");
    if (at == answer.npos) return "";
    std::string serial = trimmed(answer.substr(at + 4));
    std::erase(serial, '-');
    return serial;
}

// For devices without an id of their own.
std::string _persistent_device_id() {
    constexpr const char* FILE = "device_id.txt";
    std::string id = trimmed(user_data.read_text(FILE));
    if (!id.empty()) return id;
    id = to_hex(random_bytes(16));
    user_data.write(FILE, id);
    return id;
}

}  // namespace

std::string device_id_of(std::string_view source) {
    u32 hash = 0;
    for (const char letter : source) hash = hash * 31 + static_cast<u8>(letter);
    return fill_text("%08X%08X", hash, static_cast<u32>(source.size() * 7919));
}

std::string device_id() {
    std::string source = volume_serial();
    if (source.empty())
        source = (platform.device_id.empty() ? _persistent_device_id() : platform.device_id).substr(0, 16);
    return device_id_of(platform.environment("COMPUTERNAME") + source);
}
