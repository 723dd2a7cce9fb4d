/*
 * Builds, reads, changes and writes JSON on top of Boost.JSON. A Json is a shared pointer to a
 * node, and null is an empty pointer, so the readers test it before they look inside. Copies share
 * the node, and parts point into their document and keep it alive. Changes therefore go through
 * own_object, which first copies a node that others hold. Parsed documents lie in a pool of their
 * own until they are changed, and Writer turns nodes back into text.
 */
#include "engine/files/json.h"

#include <algorithm>
#include <atomic>
#include <boost/json.hpp>
#include <charconv>
#include <cmath>

#include "engine/text/numbers.h"

namespace {

using boost::json::value;

std::optional<i64> cut(double number) {
    constexpr double LIMIT = 9223372036854775808.0;  // 2 to the 63rd
    // The upper limit itself is excluded because the largest i64 is one less. NaN fails both
    // comparisons and gives nothing too.
    if (!(number >= -LIMIT && number < LIMIT)) return {};
    return static_cast<i64>(number);
}

std::string digits(double number) {
    if (!std::isfinite(number)) return "null";  // JSON has no such number, and the file must stay readable
    char text[32];
    std::string written(text, std::to_chars(text, std::end(text), number).ptr);
    // The shortest form of 5.0 is "5", which becomes "5.0"; "1e+20" shows already that it is a
    // real.
    if (written.find_first_of(".e") == written.npos) written += ".0";  // or it would come back as a whole number
    return written;
}

// Walks down a value and appends to text as it goes. Lists and objects share write_all, which
// calls back into write for their parts, so _level always equals the number of brackets open at
// that moment.
class Writer {
public:
    explicit Writer(JsonStyle style) : _style(style) {}

    std::string text;

    void write(const value& value) {
        if (const auto* object = value.if_object()) write_object(*object);
        else if (const auto* list = value.if_array()) write_all(*list, "[]", [this](const auto& item) { write(item); });
        else if (const double* number = value.if_double()) text += digits(*number);
        else text += serialize(value);
    }

private:
    void write_object(const boost::json::object& object) {
        std::vector<const boost::json::key_value_pair*> entries;
        for (const auto& entry : object) entries.push_back(&entry);
        // Only the pointers are sorted, the object itself keeps its order.
        if (_style.sorted) std::ranges::sort(entries, {}, [](const auto* entry) { return entry->key(); });
        write_all(entries, "{}", [this](const auto* entry) {
            text += boost::json::serialize(entry->key());
            text += _style.indent ? ": " : ":";
            write(entry->value());
        });
    }

    template <class Parts, class Write> void write_all(const Parts& parts, const char* brackets, Write write_part) {
        text += brackets[0];
        ++_level;
        bool first = true;
        for (const auto& part : parts) {
            if (!std::exchange(first, false)) text += ',';
            break_line();
            write_part(part);
        }
        // The level drops before the last break, so that the closing bracket lines up with the
        // line that opened it. An empty list or object gets no break and stays "[]" or "{}".
        --_level;
        if (!first) break_line();
        text += brackets[1];
    }

    void break_line() {
        if (_style.indent) text += "\n" + std::string(_level * _style.indent, ' ');
    }

    JsonStyle _style;
    int _level = 0;
};

}  // namespace

// ---- Making ----

Json::Json(const std::vector<Json>& list) : _value(std::make_shared<Value>(boost::json::array())) {
    auto& items = _value->get_array();
    // Items are copied in full, and a null one, which has no node, needs an explicit null in its
    // place.
    for (const Json& item : list) items.push_back(item._value ? *item._value : Value());
}

Json::Json(std::initializer_list<JsonEntry> entries) : Json(object()) {
    // A name that comes twice keeps its first place and its last value.
    for (const JsonEntry& entry : entries) set(entry.name, entry.value);
}

Json Json::object() { return Json(std::make_shared<Value>(boost::json::object())); }

void Json::put(bool value) { _value = std::make_shared<Value>(value); }
void Json::put(i64 value) { _value = std::make_shared<Value>(value); }
void Json::put(double value) { _value = std::make_shared<Value>(value); }
void Json::put(std::string_view value) { _value = std::make_shared<Value>(boost::json::string(value)); }

// ---- Reading ----

Json Json::part(Value& value) const { return value.is_null() ? Json() : Json(std::shared_ptr<Value>(_value, &value)); }

Json Json::operator[](std::string_view name) const {
    // A wrong kind, a missing name and a null all give the null Json, so lookups can be chained
    // without tests in between.
    if (!is_object()) return {};
    Value* value = _value->get_object().if_contains(name);
    return value ? part(*value) : Json();
}

Json Json::operator[](size_t position) const {
    if (!is_list() || position >= size()) return {};
    return part(_value->get_array()[position]);
}

std::vector<JsonEntry> Json::entries() const {
    std::vector<JsonEntry> entries;
    if (!is_object()) return entries;
    entries.reserve(size());
    // Only the names are copied; the values are parts that share the document.
    for (auto& entry : _value->get_object()) entries.push_back({std::string(entry.key()), part(entry.value())});
    return entries;
}

std::vector<Json> Json::items() const {
    std::vector<Json> items;
    if (!is_list()) return items;
    items.reserve(size());
    for (Value& item : _value->get_array()) items.push_back(part(item));
    return items;
}

size_t Json::size() const {
    if (is_object()) return _value->get_object().size();
    return is_list() ? _value->get_array().size() : 0;
}

bool Json::is_object() const { return _value && _value->is_object(); }
bool Json::is_list() const { return _value && _value->is_array(); }

std::optional<bool> Json::truth() const {
    if (!_value || !_value->is_bool()) return {};
    return _value->get_bool();
}

std::optional<i64> Json::whole() const {
    if (!_value) return {};
    if (const auto* number = _value->if_int64()) return *number;
    if (const auto* written = _value->if_string())
        if (const auto number = read_number<i64>(*written)) return number;
    // Text was tried as a whole number first, because a double would lose digits of a large one.
    // What is left goes through number: 2.9 is cut to 2, and an unsigned value from 2 to the 63rd
    // on gives nothing.
    const std::optional<double> real = number();
    return real ? cut(*real) : std::nullopt;
}

std::optional<double> Json::number() const {
    if (!_value) return {};
    std::optional<double> number;
    if (const auto* written = _value->if_string()) number = read_number<double>(*written);
    else if (_value->is_number()) number = _value->to_number<double>();
    return number && std::isfinite(*number) ? number : std::nullopt;  // 1e999 reads as infinite
}

std::optional<std::string> Json::text() const {
    if (!_value) return {};
    if (const auto* text = _value->if_string()) return std::string(*text);
    if (_value->is_number()) return to_text();
    return {};
}

bool operator==(const Json& a, const Json& b) {
    // The same node, or null on both sides, needs no look inside; null on one side only is
    // unequal.
    return a._value == b._value || (a._value && b._value && *a._value == *b._value);
}

// ---- Writing ----

Json::Value& Json::own_object() {
    if (!is_object()) *this = object();
    // The memory of a parsed document only grows, so a changed one moves out of it.
    if (_value.use_count() > 1 || _value->storage().is_shared()) {
        // The explicit storage_ptr puts the copy on the ordinary heap, with all that lies below
        // it. The other holders keep the old node, and further changes happen in place as long as
        // nobody shares the new one.
        const auto copy = std::make_shared<Value>(*_value, boost::json::storage_ptr());
        _value = copy;
    }
    std::atomic_thread_fence(std::memory_order_acquire);  // another thread may have read it until just now
    return *_value;
}

void Json::set(std::string_view name, const Json& value) {
    // This second holder makes own_object copy the node if both are the same, so a.set("x", a)
    // stores the state from before.
    const Json kept = value;  // it may be this very object
    own_object().get_object()[name] = kept._value ? *kept._value : Value();
}

void Json::remove(std::string_view name) {
    // A plain erase would move the last entry into the gap and change the order.
    if (is_object()) own_object().get_object().stable_erase(name);
}

std::string Json::to_text(JsonStyle style) const {
    if (!_value) return "null";
    Writer writer(style);
    writer.write(*_value);
    return std::move(writer.text);
}

ParsedJson parse_json(std::string_view text) {
    boost::json::parse_options options;
    options.allow_invalid_utf8 = true;  // one broken letter in a name isn't worth losing the table
    boost::json::parser parser({}, options);
    // The values of the document hold this pool together, and its memory goes all at once with the
    // last of them. By this shared storage own_object knows a parsed document.
    parser.reset(boost::json::make_shared_resource<boost::json::monotonic_resource>());
    boost::json::error_code error;
    const size_t read = parser.write(text.data(), text.size(), error);
    if (error) {
        // The row follows from the line breaks in front of the place where the parser stopped: two
        // of them mean row 3.
        const auto rows = std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(read), '\n');
        return {.value = {}, .error = error.message(), .row = static_cast<int>(rows) + 1};
    }
    Json document(std::make_shared<boost::json::value>(parser.release()));
    // A text of just "null" is sound: it gives the null Json and no error.
    return {.value = document._value->is_null() ? Json() : document};
}
