#include "src/Updates/package_records.h"

#include "engine/files/user_data.h"

Json PackageRecords::read(const std::string& file) {
    const Json json = user_data.read_json(file);
    return json.is_object() ? json : Json::object();
}

bool PackageRecords::write(const std::string& file, const Json& json) {
    return user_data.write(file, json.to_text({.indent = 1, .sorted = true}));
}

std::string PackageRecords::file_of(const Json& record) {
    const std::string name = record.get("file", "");
    return name.empty() || name.find('/') != name.npos ? "" : FOLDER + name;
}

i64 PackageRecords::stamp(const std::string& file) { return i64(user_data.changed_at(file) * 1000); }
