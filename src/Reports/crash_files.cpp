/*
 * Turns text in the player's data into JSON objects and back, and replaces any other root, such as
 * a list, by an empty object.
 */
#include "src/Reports/crash_files.h"

#include "engine/files/user_data.h"

Json CrashFiles::read(const std::string& file) {
    const Json json = parse_json(user_data.read_text(file)).value;
    return json.is_object() ? json : Json::object();
}

bool CrashFiles::write(const std::string& file, const Json& json, Safety safety) {
    const std::string text = json.to_text({.sorted = true});
    return safety == safe ? user_data.write(file, text) : user_data.write_unsynced(file, text);
}
