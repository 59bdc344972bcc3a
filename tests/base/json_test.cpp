/*
 * Checks the limits of the JSON parser, the order of keys in objects, and that the sources under
 * `src` go through `base::ParseJson`. Large inputs are built with `Repeated`. The last test reads
 * the source files by a relative path, so it depends on the working directory.
 */
#include "base/File.h"
#include "base/JsonOrNull.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace {

using base::Json;
using base::ParseJson;

std::string Repeated(std::string_view text, int times) {
    std::string all;
    for (int i = 0; i < times; i++) all += text;
    return all;
}

TEST(Json, IsReadWithinBounds) {
    // The first three nest too deeply, one of them behind a comment with a lone quote in it; the
    // last is flat but has a million objects.
    for (const std::string& text : {Repeated("[", 100'000), Repeated("{\"a\":", 100'000), "/*\"*/" + Repeated("[", 100),
                                    "[" + Repeated("{},", 1'000'000) + "0]"}) {
        EXPECT_THROW(ParseJson(text), base::BadData) << text.substr(0, 10);
        EXPECT_TRUE(base::ParseJsonOrNull(text).is_null());
    }
    EXPECT_EQ(ParseJson(Repeated("[", 60) + Repeated("]", 60)).size(), 1u);

    // A key that stands for a number or a record is JSON too.
    base::OrderedMap<int, int> numbers;
    base::JsonReader reader;
    reader.Read(Json{{"7", 1}, {Repeated("[", 100'000), 2}}, numbers);
    EXPECT_EQ(numbers, (base::OrderedMap<int, int>{{7, 1}}));
    EXPECT_EQ(reader.Errors().size(), 1u);
}

TEST(Json, AnObjectKeepsItsOrderHoweverManyKeysItHas) {
    std::string object;
    // 7 and 100,000 have no common factor, so the keys differ from each other, and they do not
    // come sorted.
    for (int i = 0; i < 100'000; i++) object += fmt::format(R"({}"{}":{})", i ? ',' : '{', i * 7 % 100'000, i);
    object += '}';
    EXPECT_EQ(ParseJson(object).dump(), object);
    EXPECT_EQ(ParseJson(R"({"a": 1, "b": {"c": [null, -2.5, true]}, "a": 2, "": {}, "a": "é"})").dump(),
              R"({"a":"é","b":{"c":[null,-2.5,true]},"":{}})");
}

// The library's own parser has no bounds.
TEST(Json, ComesInByOneDoor) {
    for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
        if (!file.is_regular_file() || file.path() == "src/base/JsonParse.cpp") continue;
        const std::string code = base::ReadFile(file.path()).value();
        // Without its first letter, the text matches `json::` and `Json::` alike.
        for (const char* other : {"son::parse(", "son::accept(", "son::sax_parse(", "son::from_"})
            EXPECT_EQ(code.find(other), code.npos) << file.path() << " shall use base::ParseJson";
    }
}

}  // namespace
