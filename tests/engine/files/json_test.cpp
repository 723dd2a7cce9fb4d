/*
 * Reads, changes and writes JSON, and pins down what happens when a value is not what the caller
 * hoped for. The type of the default given to get() decides how a value is read, and what doesn't
 * fit that type gives the default instead of an error. Only parsing reports errors, next to a null
 * value.
 */
#include "engine/files/json.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

TEST(Json, ReadsWhatFitsAndDefaultsForTheRest) {
    const Json item = parse_json(R"({
        "whole": 7, "real": 7.9, "text": "12", "flag": true, "nothing": null, "huge": 1e300, "endless": 1e999, "nan": "nan",
        "place": [1, 2.5, -3], "names": ["a", 5, "b"], "stats": {"STR": 3}
    })")
                          .value;
    EXPECT_EQ(item.get("whole", 0), 7);
    EXPECT_EQ(item.get("whole", 0.5), 7.0);
    EXPECT_EQ(item.get("whole", ""), "7");
    // Converted where that makes sense: 7.9 is cut to 7, and "12" is read as a number.
    EXPECT_EQ(item.get("real", 0), 7);
    EXPECT_EQ(item.get("text", 0), 12);
    EXPECT_EQ(item.get("text", 0.5), 12.0);
    EXPECT_EQ(item.get("flag", false), true);
    EXPECT_EQ(item.get("place", Vec3()), Vec3(1, 2.5, -3));
    EXPECT_EQ(item.get("names", std::vector<std::string>()), (std::vector<std::string>{"a", "5", "b"}));
    EXPECT_EQ(item["stats"].get("STR", 0), 3);

    // None of these fits an int: true is not taken for 1, and 1e300 is out of range rather than
    // cut to the largest value.
    for (const char* name : {"flag", "nothing", "huge", "endless", "nan", "place", "stats", "missing"})
        EXPECT_EQ(item.get(name, -1), -1) << name;
    EXPECT_EQ(item.get("endless", 0.5), 0.5);
    EXPECT_EQ(item.get<u8>("text", 9), 12);
    // 300 is beyond the 255 of a u8, so it gives the default and doesn't wrap around to 44.
    EXPECT_EQ(parse_json("300").value.as<u8>(9), 9);
    EXPECT_EQ(item.get("whole", true), true);
    EXPECT_EQ(item.get("place", Vec2(4, 5)), Vec2(4, 5));
    // A step into something that isn't there can be followed by more steps, so a deep path needs
    // no check on the way.
    EXPECT_EQ(item["whole"]["deeper"][3].get("still", "default"), "default");
    EXPECT_TRUE(item["stats"].items().empty());
    EXPECT_TRUE(item["place"].entries().empty());
}

TEST(Json, TellsWhereATextIsBroken) {
    const ParsedJson broken = parse_json("{\n  \"a\": 1,\n  \"b\": x\n}");
    EXPECT_TRUE(broken.value.is_null());
    EXPECT_FALSE(broken.error.empty());
    // Rows count from 1: the lone x is on the third. The error, not the null value, tells a
    // failure, because the text "null" is valid.
    EXPECT_EQ(broken.row, 3);
    for (const char* text : {"", "[1, 2", "{} {}", "nul"}) EXPECT_FALSE(parse_json(text).error.empty()) << text;
    for (const char* text : {"null", "3", " [1] \n", "\"\xff\""}) EXPECT_TRUE(parse_json(text).error.empty()) << text;
}

// Members keep the order in which they were added: a new value for "age" leaves it in second
// place, and "broken" and "place" go to the end. NaN has no form in JSON and is written as null.
TEST(Json, WritesWhatItReadsBack) {
    Json record = {{"zone", "a\n\"b\""}, {"age", 40.0}, {"list", std::vector<int>{1, 2}}, {"none", Json::object()}};
    record.set("age", 0.1);
    record.set("broken", std::nan(""));
    record.remove("list");
    record.set("place", Vec2(1, 2));
    const std::string compact = R"({"zone":"a\n\"b\"","age":0.1,"none":{},"broken":null,"place":[1.0,2.0]})";
    EXPECT_EQ(record.to_text(), compact);
    EXPECT_EQ(record.to_text({.indent = 2, .sorted = true}), R"({
  "age": 0.1,
  "broken": null,
  "none": {},
  "place": [
    1.0,
    2.0
  ],
  "zone": "a\n\"b\""
})");
    EXPECT_EQ(parse_json(compact).value.to_text(), compact);
    // The order of members doesn't matter for equality, but whole and real numbers differ, as the
    // next check shows.
    EXPECT_EQ(parse_json(R"({"a": 1, "b": [2]})").value, Json({{"b", std::vector<int>{2}}, {"a", 1}}));
    EXPECT_FALSE(Json(1) == Json(1.0));
    // Near this value a double can't hold every whole number, so going through one would change
    // it.
    constexpr i64 MOST = std::numeric_limits<i64>::max();
    EXPECT_EQ(parse_json(Json(MOST).to_text()).value.as<i64>(0), MOST);
}

// The part stays valid after the braces have destroyed its document. Setting a member to the
// object itself stores it as it was then, with STR 4 and no "itself", so there is no circle.
TEST(Json, PartsOutliveTheirDocumentAndCopiesStayAsTheyWere) {
    Json stats;
    {
        const Json document = parse_json(R"({"item": {"stats": {"STR": 3}}})").value;
        stats = document["item"]["stats"];
    }
    Json changed = stats;
    changed.set("STR", 4);
    changed.set("itself", changed);
    EXPECT_EQ(stats.to_text(), R"({"STR":3})");
    EXPECT_EQ(changed.to_text(), R"({"STR":4,"itself":{"STR":4}})");
}

}  // namespace
