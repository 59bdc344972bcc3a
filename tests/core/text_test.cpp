/*
 * Checks the text helpers: rewards, numbers, search letters, emails, query strings, times,
 * enumerations and loosely typed properties, along with the clearing of marked fields. Most tests
 * run a table of inputs through one function, and several join the results into a single string so
 * that one comparison covers the whole row. The expected texts pin down edge cases that players or
 * game data can produce, such as letters outside ASCII, overflowing amounts and unknown names.
 */
#include "core/collections/CleanFields.h"
#include "core/formats/EnumText.h"
#include "core/formats/PropertyBag.h"
#include "core/formats/QueryString.h"
#include "core/formats/RewardsUtility.h"
#include "core/text/PlainLetters.h"
#include "core/text/TextUtility.h"
#include "core/time/TimeText.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <climits>

namespace {

using namespace Zelk;

TEST(TextTest, RewardTexts) {
    support::ExpectError("Wrong format for reward string");
    support::ExpectError("Failed to parse");
    struct Case {
        const char *text, *written;  // null: malformed
    };
    // Blanks are dropped even inside a number, so "1 0" is 10. An empty text is an empty reward,
    // but "{}" is malformed, as are a trailing comma, a repeated name, a double sign and
    // 5000000000, which does not fit into an int.
    for (auto& [text, written] :
         {Case{"gold:5,gems:2", "gold=5,gems=2"}, Case{"gems=2, gold : 1 0", "gems=2,gold=10"},
          Case{R"({"gold": -3, "gems": +4})", "gold=-3,gems=4"}, Case{"", ""}, Case{"gold:5,", nullptr},
          Case{"gold", nullptr}, Case{":5", nullptr}, Case{"{}", nullptr}, Case{"gold:x", nullptr},
          Case{"gold:5000000000", nullptr}, Case{"gold:+-5", nullptr}, Case{"gold:1,gold:2", nullptr}}) {
        auto reward = RewardsUtility::RewardStringToDict(text);
        // Asserts rather than expects, because the texts are compared only if the reward was read,
        // and a wrong outcome here ends the test with the text that caused it.
        ASSERT_EQ(reward.has_value(), written != nullptr) << text;
        if (reward) {
            EXPECT_EQ(RewardsUtility::RewardDictToString(*reward), written);
        }
    }
    // A malformed entry is skipped and the others still count: gold is 5 + 2 = 7. Gems would be 1
    // + 2147483647 and stay at the largest int instead of wrapping round.
    auto sum = RewardsUtility::RewardStringsToDict({"gold:5", "broken", "gold:2,gems:1", "gems:2147483647"});
    EXPECT_EQ(RewardsUtility::RewardDictToString(sum), "gold=7,gems=2147483647");
    // An amount of zero does no harm beside a positive one.
    EXPECT_TRUE(RewardsUtility::IsRewardValid({{"gold", 0}, {"gems", 1}}));
    EXPECT_FALSE(RewardsUtility::IsRewardValid({{"gold", -3}}));
}

TEST(TextTest, Numbers) {
    EXPECT_EQ(ToCurrency(1234567), "1 234 567");
    EXPECT_EQ(ToCurrency(-1500), "-1 500");
    // The smallest value has no positive counterpart in 64 bits, so the sign cannot be split off
    // by plain negation.
    EXPECT_EQ(ToCurrency(INT64_MIN), "-9 223 372 036 854 775 808");
    // Three results in a row: "+1 500", "0" without a sign, and "-5".
    EXPECT_EQ(ToSignedValue(1500) + ToSignedValue(0) + ToSignedValue(-5), "+1 5000-5");
    std::string ordinals;
    // 11, 12, 13 and 111 take "th" in spite of their last digit, while 21 and 101 follow it. Zero
    // and negative numbers get no ending.
    for (int number : {-3, 0, 1, 2, 3, 4, 11, 12, 13, 21, 101, 111, 1000, 1002}) ordinals += ToOrdinal(number) + " ";
    EXPECT_EQ(ordinals, "-3 0 1st 2nd 3rd 4th 11th 12th 13th 21st 101st 111th 1000th 1002nd ");
    EXPECT_EQ(ToOrdinalEnding(113), "th");
    // This ending carries a space that does not show in the "1000th" from ToOrdinal above.
    EXPECT_EQ(ToOrdinalEnding(1000), " th");
    EXPECT_EQ(ToOrdinalEnding(1001), "st");
    // All digits are joined into one number: 10 and 5 give 105.
    EXPECT_EQ(GetIntNumber("level_10_5"), 105);
    EXPECT_EQ(RemoveDigits("race12_3"), "race_");
    // Cuts off the last underscore with its number and leaves the digits before it, unlike
    // RemoveDigits.
    EXPECT_EQ(RemoveVersion("race12_3"), "race12");
    // Lengths count UTF-16 units: a and é take one each, the face two. A limit of 3 would split
    // the face, so the text ends before it; all five units fit the limit below.
    EXPECT_EQ(Truncate("aé😀b", 3), "aé") << "the face counts twice";
    EXPECT_EQ(Truncate("aé😀b", 5), "aé😀b");
}

TEST(TextTest, SearchingNeedsNeitherMarksNorCapitals) {
    EXPECT_EQ(ToPlainLetters("Österreich, CÔTE d'Ivoire"), "osterreich, cote d'ivoire");
    // Katakana becomes hiragana, so either script finds the other.
    EXPECT_EQ(ToPlainLetters("ドイツ"), "どいつ");
    // The pairs are compared with each other, not with a fixed text. They cover the dotted and
    // dotless i, the final sigma, and an accented letter against the same letter with separate
    // combining marks.
    const std::pair<const char*, const char*> equals[] = {
        {"ŞEHİR", "şehir"},           {"IŞIK", "ışık"}, {"ŁÓDŹ", "łódź"}, {"ВСЁ", "все"}, {"ΌΣΟΣ", "όσος"},
        {"Việt", "VIE\u0302\u0323T"}, {"ՀԱՅ", "հայ"}};
    for (const auto& [one, other] : equals) EXPECT_EQ(ToPlainLetters(one), ToPlainLetters(other));
}

TEST(TextTest, Emails) {
    // A quoted name may hold blanks and an @, and an address in brackets needs four parts of at
    // most three digits.
    for (const char* good : {"ann@example.com", "a.b+c@mail.example.travel", "\"a b@c\"@example.com", "a@[127.0.0.1]",
                             "é@müller.de", "x_y@a-b.co"}) {
        EXPECT_TRUE(IsValidEmail(good)) << good;
    }
    for (const char* bad : {"", "  ", "ann", "@example.com", "a..b@example.com", "a.@example.com", "a@example", "a@b.c",
                            "a@.com", "a@example.com.", "a b@example.com", "a@b@example.com", "a@[1.2.3]",
                            "a@[1234.2.3.4]", "a@ex ample.com", "a@example.abcdefghijklmnopqrstuvwxyz", "\"\"@a.com"}) {
        EXPECT_FALSE(IsValidEmail(bad)) << bad;
    }
}

TEST(TextTest, AQueryKeepsWhateverAPlayerTypes) {
    support::ExpectError("Argument a exists multiple times in the url");
    QueryArguments arguments{{"name", "Ann & Ben=#1 +ü%41?"}, {"iap_uid", "gift"}};
    std::string query = ToQueryString(arguments);
    EXPECT_EQ(FromQueryString("?" + query), arguments);
    // A blank is written as %20, so a plus that the player typed cannot be mistaken for one.
    EXPECT_EQ(query.substr(0, 24), "name=Ann%20%26%20Ben%3D%");
    // The first a wins and the empty part between && is skipped. The split is at the first =
    // alone, so "ab==" stays whole; a name without = has an empty value, and a % without digits
    // stays as it is.
    EXPECT_EQ(FromQueryString("a=1&a=2&&t=ab==&flag&p=100%"),
              (QueryArguments{{"a", "1"}, {"t", "ab=="}, {"flag", ""}, {"p", "100%"}}));
}

// Returns the id itself with the arguments behind it, so the expected texts show which entry was
// chosen and which numbers it got.
struct Texts : ILocalizationManager {
    std::string getLocalizedText(const std::string& id, bool) override { return id; }
    std::string getLocalizedTextWithArgs(const std::string& id,
                                         const std::vector<base::FormatArgument>& args) override {
        return id + base::FormatText(args.size() == 1 ? " {0}" : " {0} {1}", args);
    }
};

TEST(TextTest, Times) {
    // Hours do not turn into days: 90005 is 25 hours and 5 seconds. In the same way the minutes
    // below run on to 100.
    EXPECT_EQ(SecondsToHms(90005), "25:00:05");
    EXPECT_EQ(SecondsToMS(6005), "100:05");

    Texts texts;
    // The form changes exactly at one hour and at one day, and a single day has an id of its own.
    // Three days and half an hour hold no full hour, so the days stand alone; two days and three
    // hours show both.
    EXPECT_EQ(ToLocalizedTimeFormat(3599, texts), "59:59");
    EXPECT_EQ(ToLocalizedTimeFormat(3600, texts), "GENERIC_TIME_H 1");
    EXPECT_EQ(ToLocalizedTimeFormat(86400, texts), "LOC_ONE_DAY_NUMBER 1");
    EXPECT_EQ(ToLocalizedTimeFormat(3 * 86400 + 1800, texts), "LOC_DAY_NUMBER 3");
    EXPECT_EQ(ToLocalizedTimeFormat(2 * 86400 + 3 * 3600, texts), "GENERIC_TIME_DH 2 3");
    // Half a second before 1970 is second -1: the result is rounded down, not towards zero.
    EXPECT_EQ(ToUnixTimeSeconds(FromUnixTimeSeconds(-0.5)), -1);
}

struct RaceState {
    DESCRIBED;
    std::string Uid;
    int Score = 0;
    bool Joined = false;
    std::vector<int> Places;
    int Races = 0;
};
// The mark is what CleanFields looks for. Uid and Races carry none and so keep their values.
DESCRIBE(RaceState, FIELD(1, Uid), FIELD(2, Score).Marked("leave_Race"), FIELD(3, Joined).Marked("leave_Race"),
         FIELD(4, Places).Marked("leave_Race"), FIELD(5, Races));

TEST(TextTest, CleansTheMarkedFields) {
    RaceState state{"x", 5, true, {1, 2}, 3};
    // Marks are compared with their capitals, so this call must change nothing.
    CleanFields(state, "leave_race");
    EXPECT_EQ(state.Score, 5);
    CleanFields(state, "leave_Race");
    EXPECT_TRUE(state.Score == 0 && !state.Joined && state.Places.empty());
    EXPECT_TRUE(state.Uid == "x" && state.Races == 3);
}

TEST(TextTest, ShortAmountsAndWhatPeopleWrite) {
    std::string amounts;
    // Amounts below 1000 and negative ones stay as they are. One decimal is kept and a zero
    // dropped, and 999,999 rounds to 1000K without moving on to millions.
    for (int amount : {-5000, 999, 1000, 1500, 999'999, 2'340'000}) amounts += ToCurrencyPrefix(amount) + " ";
    EXPECT_EQ(amounts, "-5000 999 1K 1.5K 1000K 2.3M ");
    // 90125 is 25 hours, 2 minutes and 5 seconds; the seconds are dropped.
    EXPECT_EQ(SecondsToHm(90125), "25:02");
    EXPECT_EQ(GetFirstName("Ann Lee"), "Ann");
    // Letters inside the tags count as well: a, b, é, b and c. The é counts once although it takes
    // two bytes.
    EXPECT_EQ(GetLettersCount("a<b>é</b>c"), 5);
    std::string capitals;
    // The first letter may take several bytes, so it has to be changed as a whole. Signs without
    // capitals stay as they are.
    for (const char* word : {"ann", "été", "łódź", "ść", "яблоко", "їжак", "Über", "東京"})
        capitals += FirstCharToUpper(word);
    EXPECT_EQ(capitals, "AnnÉtéŁódźŚćЯблокоЇжакÜber東京");
}

ENUM(Fruit, None, Apple, Pear);

TEST(TextTest, NamesOfEnumerations) {
    EXPECT_EQ(TryParseToEnum<Fruit>("pEAR"), Fruit::None);
    EXPECT_EQ(TryParseToEnum<Fruit>("pEAR", true), Fruit::Pear);
    // An unknown name is read as None, so Plum takes that key with 1. The later None does not
    // replace it, since the first entry of a key stays.
    const auto prices = ParseEnumDictionary<Fruit, int>({{"Plum", 1}, {"None", 2}, {"Apple", 3}});
    EXPECT_EQ(prices, (base::OrderedMap<Fruit, int>{{Fruit::None, 1}, {Fruit::Apple, 3}}));
}

TEST(TextTest, PropertiesAreReadHoweverTheyWereWritten) {
    support::ExpectError("Couldn't cast property");
    auto bag =
        base::ParseJson(R"({"a": " 42 ", "b": 7, "c": "4.2", "d": "TRUE", "e": true, "f": null, "g": {"h": null}})");
    std::string read;
    // The reading is lenient but limited: " 42 " works as a number and "TRUE" as a flag, while
    // "4.2" gives 0 and the number 7 is not true. A real true reads as the text "True", and null
    // looks the same as a missing key.
    for (const char* key : {"a", "b", "c", "d", "e", "f", "missing"})
        read +=
            fmt::format("{}/{}/{} ", GetStringProperty(bag, key), GetIntProperty(bag, key), GetBoolProperty(bag, key));
    EXPECT_EQ(read, " 42 /42/false 7/7/false 4.2/0/false TRUE/0/true True/0/true /0/false /0/false ");
    // The conversion also reaches nested objects, as h inside g shows.
    ConvertNullsToEmptyStrings(bag);
    EXPECT_TRUE(HasStringProperty(bag, "f") && HasStringProperty(bag["g"], "h"));
}

}  // namespace
