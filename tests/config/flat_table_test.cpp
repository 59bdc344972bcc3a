/*
 * Checks the flat table format by writing values made from JSON, reading them back and comparing
 * the two as JSON text. The other half feeds the reader wrong, cut and damaged bytes, where the
 * one exception it may throw is base::BadData. The small helpers at the top carry values between
 * text, bytes and types.
 */
#include "config/FlatTable.h"

#include "base/Error.h"
#include "base/Json.h"
#include "base/Random.h"
#include "config/tables/Manifest.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

template <class T>
using Rows = base::OrderedMap<std::string, std::shared_ptr<const T>>;

template <class T>
std::string Write(const T& value) {
    return WriteFlat(base::TypeOf<T>(), &value);
}

template <class T>
T Read(std::string_view bytes) {
    T value;
    ReadFlat(bytes, base::TypeOf<T>(), &value);
    return value;
}

template <class T>
T FromText(const char* json) {
    T value;
    base::FromJson(base::ParseJson(json), value);
    return value;
}

template <class T>
std::string ToText(const T& value) {
    return base::ToJson(base::TypeOf<T>(), &value).dump();
}

// Row b stands before a so that the sorting can show after reading.
Rows<AssistSystemConfig> Assist() {
    return FromText<Rows<AssistSystemConfig>>(R"({
        "b": {"Uid": "b", "AimingToWin": {"WinLossModifier": -0.5}, "HelpLevels": [[0.5, 1], {}],
              "LossValuePolynomial": [0, 1], "SimulationsToRun": 7},
        "a": {"Uid": "a"}})");
}

TEST(FlatTable, GoesThereAndBack) {
    auto rows = Read<Rows<AssistSystemConfig>>(Write(Assist()));
    EXPECT_EQ(rows.begin()->first, "a");  // sorted
    EXPECT_EQ(ToText(rows["b"]), ToText(Assist()["b"]));

    // The empty string and the 0 for Red have to come back as well, since the whole texts are
    // compared.
    auto level = FromText<ProgressionLevelConfig>(R"({"Uid": "level1", "GoodTurns": 20, "FileNames": ["x", ""],
        "GoodTileKindGoalsFb": {"Sand": 3, "Red": 0}, "SortOrder": 1.5})");
    EXPECT_EQ(ToText(Read<ProgressionLevelConfig>(Write(level))), ToText(level));

    auto system = FromText<SystemConfig>(R"({"VibrationsEnabled": true, "HapticQueuePause": 0.1,
        "AssistUidAfterIap": {}, "AppsflyerLevelsReporting": [1, 0]})");
    EXPECT_EQ(ToText(Read<SystemConfig>(Write(system))), ToText(system));
}

// As flatc writes {"Values": [{"Uid": "a", "Text": "b"}, {"Uid": "c", "Text": ""}]}.
TEST(FlatTable, ReadsTheFilesOfOthers) {
    constexpr unsigned char bytes[] = {
        12,  0,   0,   0,   0,  0, 6, 0, 8,  0, 4, 0, 6, 0, 0, 0, 4, 0, 0, 0, 2,  0, 0, 0, 44, 0, 0, 0, 4,  0, 0,  0,
        228, 255, 255, 255, 16, 0, 0, 0, 4,  0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1,  0, 0, 0, 99, 0, 0, 0, 8,  0, 12, 0,
        4,   0,   8,   0,   8,  0, 0, 0, 16, 0, 0, 0, 4, 0, 0, 0, 1, 0, 0, 0, 98, 0, 0, 0, 1,  0, 0, 0, 97, 0, 0,  0};
    auto texts = Read<Rows<TextConfig>>({reinterpret_cast<const char*>(bytes), sizeof bytes});
    EXPECT_EQ(ToText(texts), R"({"a":{"Uid":"a","Text":"b"},"c":{"Uid":"c","Text":""}})");
}

TEST(FlatTable, RefusesWhatIsNoTable) {
    using Texts = Rows<TextConfig>;
    // Four zero bytes are an empty table, yet 40 of them are refused, as is no byte at all.
    EXPECT_TRUE(Read<Texts>(std::string(4, '\0')).empty());
    for (std::string bytes : {std::string(), std::string("abc"), std::string(40, '\xff'), std::string(40, '\0')}) {
        EXPECT_THROW(Read<Texts>(bytes), base::BadData);
    }
    std::string good = Write(Assist());
    // A cut file need not fail, but an exception other than BadData would fail the test. Starting
    // at 1 leaves out the empty input, which was tried above.
    for (size_t length = 1; length < good.size(); length++) {
        try {
            Read<Rows<AssistSystemConfig>>(good.substr(0, length));
        } catch (const base::BadData&) {
        }
    }
    // The map keys a and b differ, but reading goes by Uid, so both rows claim x.
    std::string twice = Write(FromText<Texts>(R"({"a": {"Uid": "x"}, "b": {"Uid": "x"}})"));
    EXPECT_THROW(Read<Texts>(twice), base::BadData);
    EXPECT_THROW(Read<Texts>(Write(FromText<Texts>(R"({"a": {"Text": "without a Uid"}})"))), base::BadData);
}

TEST(FlatTable, SurvivesDamage) {
    std::string good = Write(Assist());
    // A fixed seed gives the same damage on each run.
    base::Random random(3);
    for (int i = 0, end = std::getenv("MOSSGATE_LONG") ? 2'000'000 : 20'000; i < end; i++) {
        std::string bytes = good;
        // Range has to leave out its upper bound, or the index below could be one past the end; so
        // one to four bytes are overwritten per round.
        for (int changes = random.Range(1, 5); changes > 0; changes--) {
            bytes[size_t(random.Range(0, int(bytes.size())))] = char(random.Range(0, 256));
        }
        try {
            Read<Rows<AssistSystemConfig>>(bytes);
        } catch (const base::BadData&) {
        }
    }
}

}  // namespace

}  // namespace Zelk
