/*
 * Pins down the bytes of the game's records and what reading accepts, in the wire format of
 * Protocol Buffers. Tables pair a class name with hex text, and Again sends such text through
 * decoding and encoding with the class looked up at run time. For whole players, Filler puts a
 * value into each described field, so that a round trip, a message around the save or random
 * damage can be tested without listing fields by hand. Expected bytes describe saves that players
 * already hold, so a change in them is a change of the format.
 */
#include "base/File.h"
#include "base/Json.h"
#include "base/Random.h"
#include "base/Record.h"
#include "core/collections/CleanFields.h"
#include "player/Player.h"
#include "player/wallet/Wallets.h"
#include "support/FormatLister.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <map>

namespace {

using namespace Zelk;
using namespace Zelk::PBGame;
using base::Decode;
using base::Encode;

// Steps by three characters, two digits and a blank, so the text needs exactly one blank between
// bytes. Blanks at the end do no harm, and an empty text gives no bytes.
std::string Bytes(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 3) bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

std::string Hex(std::string_view bytes) {
    std::string hex;
    // The unsigned type matters: a plain char may be negative, and FF would then be printed as
    // -01.
    for (unsigned char byte : bytes) hex += fmt::format("{}{:02X}", hex.empty() ? "" : " ", byte);
    return hex;
}

// Reads a record of the class and writes it again.
std::string Again(std::string_view type, std::string_view hex) {
    // The class is known by name only, so a Value of that type holds the record, and type and
    // address are passed side by side. BadData from decoding goes through to the caller, where the
    // tests expect it.
    base::Value record(base::FindClass(type)->type);
    base::Decode(Bytes(hex), record.GetType(), record.At());
    return Hex(base::Encode(record.GetType(), record.At()));
}

// A negative number is written as 64 bits in groups of seven: nine bytes carry 63 bits, the tenth
// the last one. Both texts are macros so that they join with the literals beside them, which have
// to bring the separating blank.
#define MINUS_ONE "FF FF FF FF FF FF FF FF FF 01"
#define EIGHT_ZEROS "00 00 00 00 00 00 00 00"

// A key is the field number times 8 plus the wire type: B2 06 is 818, field 102 with a length. A
// state's own fields stand inside such a field, whose number tells the class, and those of its
// base follow: in B2 06 02 20 02 0A 06 the two framed bytes are Stage, and SourceUid comes after
// them.
TEST(Schema, RecordsHaveTheirBytes) {
    // Zeros are left out of plain fields, -0.0 included, but kept in lists. Omission is judged
    // against zero and not the initial value, so an empty PBFurryPalsPersistentData writes its -1.
    // Maps differ: an entry of NotificationsDictionary with a 0 writes 10 00, while one of
    // AdminGifts drops it. Whoever adds a map has to know which of the two its field does.
    struct {
        const char *type, *json, *hex;
    } cases[] = {
        {"LevelState", "{}", "B2 06 00"},
        {"MysteryBoxState", "{}", "A2 06 00"},
        {"TradingCardState", "{}", "AA 06 00"},
        {"LevelState", R"({"Stage": 2, "SourceUid": "level1"})", "B2 06 02 20 02 0A 06 6C 65 76 65 6C 31"},
        {"LevelState", R"({"NumTimesPlayed": [0, 3, 0]})", "B2 06 06 78 00 78 03 78 00"},
        {"PBLocation", R"({"LevelStates": [{"Stage": 2, "SourceUid": "level1"}]})",
         "3A 0D B2 06 02 20 02 0A 06 6C 65 76 65 6C 31"},
        {"PBPlayer", R"({"LevelStates": [{"Stage": 2, "SourceUid": "level1"}]})",
         "F2 05 0D B2 06 02 20 02 0A 06 6C 65 76 65 6C 31"},
        {"GoalResultState", R"({"GoalCountsMap": {"0": 5}})", "0A 02 10 05"},
        {"GoalResultState", R"({"GoalCountsMap": {"5": 0}})", "0A 02 08 05"},
        {"PBLocation", R"({"Decorations": {"": {}}})", "1A 05 12 03 A2 06 00"},
        {"PBLocation", R"({"TotalLoses": -1})", "60 " MINUS_ONE},
        {"PBLocation", R"({"PendingRewards": {"a": []}})", "4A 03 0A 01 61"},
        {"PBWorldCity", "{}", ""},
        {"PBWorldCity", R"({"Expansions": {"": {}}})", "12 04 0A 00 12 00"},
        {"PBBuilding", "{}", "A2 06 00"},
        {"PBBuilding", R"({"Data": {"a": ""}})", "A2 06 07 2A 05 0A 01 61 12 00"},
        {"PBPlaceable", R"({"Position": {"X": 1.5}})", "22 05 0D 00 00 C0 3F"},
        {"PBBuildingStatusInfo", R"({"Duration": -0.0})", ""},
        {"PBEpisodeSceneProgress", R"({"CompletedTasks": ["b", "a"]})", "12 01 62 12 01 61"},
        {"PBWalletCurrency", R"({"Earned": 1000, "Spent": 200})", "10 E8 07 18 C8 01"},
        {"PBCompetitiveGameEventState", R"({"LastRankShownInTheLeague": {"0": 3}})", "5A 02 10 03"},
        {"PBGameEventState", R"({"LocalLeaderboardVersion": -1})", "78 " MINUS_ONE},
        {"PBPassportGameEventRecord", R"({"GameEventUid": ""})", "0A 00"},
        {"SocialData", R"({"LivesAskDict": {"": {}}})", "12 04 0A 00 12 00"},
        {"PBTutorialPersistentData", R"({"StepsCompletedDict": {"a": 1, "b": 0}})",
         "42 05 0A 01 61 10 01 42 03 0A 01 62"},
        {"PBPlayer", R"({"NotificationsDictionary": {"": 0}, "AdminGifts": {"": 0}})", "DA 01 04 0A 00 10 00 C2 05 00"},
        {"PBPlayer", R"({"CollectionCards": {"s": []}, "SaveNumber": -1})", "38 " MINUS_ONE " 8A 06 03 0A 01 73"},
        {"PBBuilding", R"({"LastUpgrade": 1.5})", "A2 06 09 21 00 00 00 00 00 00 F8 3F"},
        {"PBBuildingStatusInfo", R"({"Duration": 2.5})", "15 00 00 20 40"},
        {"PBMapPlaceable", R"({"Inaugurated": true})", "18 01"},
        {"PBWallet", R"({"WalletCurrency": {"life": {}}})", "0A 08 0A 04 6C 69 66 65 12 00"},
        {"PBWalletCurrency", R"({"Earned": -5})", "10 FB FF FF FF FF FF FF FF FF 01"},
        {"PBStats", R"({"LeaguesWon": 1})", "60 01"},
        {"PBInventory", R"({"Boosters": {"bomb": 0}})", "0A 08 0A 04 62 6F 6D 62 10 00"},
        {"PBInventory", R"({"EquippedAutoBoosters": ["bomb", "shovel"]})", "12 04 62 6F 6D 62 12 06 73 68 6F 76 65 6C"},
        {"PBPromotionData", R"({"PromotionsDisplayCount": {"x": 0}})", "1A 03 0A 01 78"},
        {"PBBasketData", R"({"LastPurchaseTimestamp": {"": 0}})", "0A 00"},
        {"PBTipJarData", R"({"LastSelectedTipJar": ""})", "0A 00"},
        {"PBPassportGameEventRecord", R"({"PassedTimestamps": [100, 200]})", "10 64 10 C8 01"},
        {"PBPassportGameEventRecord", R"({"MilestoneCompletion": {"": 0}})", "32 00"},
        {"POIEntityState", R"({"Visited": true})", "18 01"},
        {"PBObjectiveProgress", R"({"State": 1, "Accumulator": 0.5, "StateVisited": true})",
         "20 01 2D 00 00 00 3F 58 01"},
        {"PBQuestProgress", R"({"AccumulatorVisited": 0.5})", "5D 00 00 00 3F"},
        {"PBGacha", R"({"FreeRollAvailableTimestamp": {"1": 0, "0": 0}})",
         "0A 0B 08 01 11 " EIGHT_ZEROS " 0A 0B 08 00 11 " EIGHT_ZEROS},
        {"PBDailyEventLevelProgress", R"({"Char": 65})", "08 41"},
        {"PBDailyEventRecord", R"({"EventId": 300, "State": 1})", "08 AC 02 28 01"},
        {"BattlePassProgress", R"({"ClaimedFreeRewards": [1, 2]})", "18 01 18 02"},
        {"PBCollectionCard", R"({"Amount": 1})", "20 01"},
        {"PBGameEventState", R"({"EventLaunchUnixUtcTime": 2, "LastShownScore": {"": 0}})",
         "41 00 00 00 00 00 00 00 40 6A 00"},
        {"PBGameEventState", R"({"EventEndUnixUtcTime": 2})", "A1 01 00 00 00 00 00 00 00 40"},
        {"WeeklyLeaderboardState", R"({"CurrentScore": 3, "SourceUid": "stays at home"})", "10 03"},
        {"PBRaceEventState", R"({"LastShownPlace": 1})", "28 01"},
        {"PBRoyaleEventState", R"({"WinsInCurrentInstance": 1, "CurrentStep": 2})", "A8 06 01 E8 12 02"},
        {"PBRoyaleEventState", R"({"SpentByStep": {"0": {}}})", "9A 13 02 08 00"},
        {"PBRoyaleEventState", R"({"SpentByStep": {"0": {"a": 0}}})", "9A 13 09 08 00 12 05 0A 01 61 10 00"},
        {"PBTeamCoopEventState", R"({"MilestoneStates": ["ToBeReached", "ToBeReached", "ToBeReached"]})",
         "38 00 38 00 38 00"},
        {"SocialData", R"({"LastSeenWeeklyEventDate": "", "GiftSentDict": {"a": {}}})",
         "0A 05 0A 01 61 12 00 A2 01 00"},
        {"PBStealState", R"({"LastStealNewsHashes": [5, -3, 5]})", "18 05 18 FD FF FF FF FF FF FF FF FF 01 18 05"},
        {"PBFurryPalsPersistentData", "{}", "10 " MINUS_ONE},
        {"PBTutorialPersistentData", R"({"VisitedModals": ["a", "b"], "SpecialPromoPackStarted": true})",
         "22 01 61 22 01 62 30 01"},
        {"PBPlayer", "{}", ""},
        {"PBPlayer", R"({"NotificationsDictionary": {"a": 0}})", "DA 01 05 0A 01 61 10 00"},
        {"PBPlayer", R"({"AdminGifts": {"a": 0}})", "C2 05 03 0A 01 61"},
        {"PBPlayer", R"({"ActiveAbTestGroups": {"a": ""}})", "A2 04 03 0A 01 61"},
        {"PBPlayer", R"({"HelpCount": -1})", "D8 04 " MINUS_ONE},
        {"PBPlayer", R"({"CollectionCards": {"s": [{"Amount": 1}, {"Amount": 2}]}})",
         "8A 06 0B 0A 01 73 12 02 20 01 12 02 20 02"},
        {"PBPlayer", R"({"Wallet": {}, "WorldCity": {}, "SaveTime": -0.0})", "0A 00 72 00"},
    };
    for (auto& [type, json, hex] : cases) {
        base::Value record(base::FindClass(type)->type);
        base::JsonReader reader;
        reader.Read(base::ParseJson(json), record.GetType(), record.At());
        // The reader collects its errors instead of throwing. Unchecked, a misspelt field in a row
        // would leave a half-filled record to be compared.
        base::ThrowIfAny(reader.Errors());
        EXPECT_EQ(Hex(Encode(record.GetType(), record.At())), hex) << type << " " << json;
        // The same bytes have to survive reading too, so each row tests both directions.
        EXPECT_EQ(Again(type, hex), hex) << type << " " << json;
    }
}

// A lone "!" marks input that must be refused. Otherwise the last column is what gets written
// after reading, which may differ from the input: unknown fields vanish, order is restored and
// packed lists are unpacked. For example 7A 03 00 03 00, one run of three numbers, comes back as
// 78 00 78 03 78 00.
TEST(Schema, ReadsWhatOlderAndOtherBuildsWrote) {
    // Repeated fields follow several rules. A record is merged, a number takes the last value,
    // list elements are appended, and a repeated map key is refused in some maps and replaced in
    // others. Numbers must fit their field: 08 80 80 04 is 65536, one more than sixteen bits hold.
    // A real may come as a float or a double, but not as a varint.
    struct {
        const char *type, *hex, *again;
    } cases[] = {
        {"PBPlayer", "F2 05 03 0A 01 61", "!"},  // a state that is no level
        {"PBPlayer", "F2 05 03 A2 06 00", "!"},  // … or something else
        {"PBPlayer", "DA 01 05 0A 01 61 10 00 DA 01 05 0A 01 61 10 00", "!"},
        {"PBPlayer", "C2 05 03 0A 01 61 C2 05 05 0A 01 61 10 07", "C2 05 05 0A 01 61 10 07"},
        {"PBPlayer", "F0 02 01 A8 03 01 0A 00", "0A 00"},  // numbers 46 and 53
        {"PBPlayer", "F2 06 10 00 00 00 00 00 00 F0 3F 00 00 00 00 00 00 00 40",
         "F1 06 00 00 00 00 00 00 F0 3F F1 06 00 00 00 00 00 00 00 40"},
        {"PBFurryPalsPersistentData", "", "10 " MINUS_ONE},
        {"PBFurryPalsPersistentData", "10 00", ""},
        {"PBFurryPalsPersistentData", "0A 03 0A 01 61 0A 05 0A 01 61 12 00 10 01", "0A 05 0A 01 61 12 00 10 01"},
        {"SocialData", "0A 03 0A 01 61", "0A 03 0A 01 61"},  // a gift without its record
        {"SocialData", "2A 02 12 00", "!"},
        {"PBWallet", "0A 03 0A 01 61 0A 03 0A 01 61", "!"},
        {"PBLocation", "1A 02 12 00", "!"},  // a decoration that is no building
        {"PBLocation", "1A 03 0A 01 61", "1A 03 0A 01 61"},
        {"WeeklyLeaderboardState", "0A 01 61 10 03", "10 03"},
        {"PBTutorialPersistentData", "28 01 30 01", "30 01"},
        {"PBRoyaleEventState", "9A 13 02 08 01 9A 13 02 08 01", "!"},
        {"PBTeamCoopEventState", "3A 03 00 01 02", "38 00 38 01 38 02"},
        {"LevelState", "B2 06 05 7A 03 00 03 00", "B2 06 06 78 00 78 03 78 00"},
        {"PBPassportGameEventRecord", "10 32 18 01 12 03 64 C8 01", "10 32 10 64 10 C8 01 18 01"},  // two runs
        {"BattlePassProgress", "1A 02 01 02", "18 01 18 02"},
        {"PBPlayer", "D2 02 02 08 01 D2 02 02 10 02", "D2 02 04 08 01 10 02"},     // a record twice is merged
        {"PBPlayer", "38 01 38 02", "38 02"},                                      // a number twice is not
        {"PBPlayer", "31 00 00 00 00 00 00 F8 7F", "31 00 00 00 00 00 00 F8 7F"},  // not a number
        {"PBPlayer", "3D 05 00 00 00", "38 05"},                                   // numbers of fixed width
        {"PBPlayer", "39 00 00 00 80 00 00 00 00", "!"},
        {"PBPlayer", "35 00 00 C0 3F", "31 00 00 00 00 00 00 F8 3F"},
        {"PBPlayer", "61 FF FF FF FF FF FF EF 7F", "!"},  // too large for a float
        {"PBPlayer", "30 01", "!"},
        {"PBPlayer", "28 01", "!"},
        {"PBPlayer", "98 02 02", "!"},                        // neither true nor false
        {"PBPlayer", "D3 02 08 01 D4 02", "D2 02 02 08 01"},  // a record as a group
        {"PBPlayer", "F3 02 08 01 F4 02 38 01", "38 01"},     // an unknown group
        {"PBPlayer", "0A FF FF FF FF 07", "!"},               // lengths beyond the end …
        {"PBPlayer", "0A 02 0A 05 38 01 38 01 38 01", "!"},   // … and beyond their frame
        {"PBPlayer", "4A 03 0A 01 61 4A 03 0A 01 61", "!"},
        {"PBDailyEventRecord", "08 80 80 04", "!"},
        {"PBInventory", "0A 02 10 01", "!"},
        {"PBPromotionData", "1A 02 10 01 1A 02 10 02 48 01", "1A 02 10 02"},
        {"PBGacha", "0A 00 0A 02 08 00", "!"},
        {"PBRoyaleEventState", "9A 13 0A 12 03 0A 01 61 12 03 0A 01 61", "!"},
        {"PBRoyaleEventState", "9A 13 04 12 02 10 01", "!"},
        {"PBTeamCoopEventState", "38 09", "38 09"},  // a state of a newer game
        {"PBWorldCity", "0A 00 0A 03 A2 06 00", "0A 00 0A 03 A2 06 00"},
        {"PBCompetitiveGameEventState", "72 03 AA 06 00", "!"},
    };
    for (auto& [type, hex, again] : cases) {
        if (*again == '!') {
            // The kind of exception counts: BadData is what callers catch for unreadable input, so
            // another one would fail the row.
            EXPECT_THROW(Again(type, hex), base::BadData) << type << " " << hex;
        } else {
            EXPECT_EQ(Again(type, hex), again) << type << " " << hex;
        }
    }
    // Field 2 comes before field 100, which names the class. Reading must therefore cope with
    // fields of the base before it knows what to create, and writing puts the class first again.
    auto box = Decode<std::shared_ptr<StateBase>>(Bytes("10 01 A2 06 00"));
    ASSERT_TRUE(dynamic_cast<MysteryBoxState*>(box.get()));
    EXPECT_EQ(Hex(Encode(box)), "A2 06 00 10 01");

    // WeeklyLeaderboardState can stand behind a StateBase pointer but has no field number as a
    // sub-type. Writing it is a mistake of the calling code, hence BadCall and not BadData, with
    // the class named in the message.
    std::vector<std::shared_ptr<StateBase>> states{std::make_shared<WeeklyLeaderboardState>()};
    EXPECT_THAT([&] { Encode(states); },
                testing::ThrowsMessage<base::BadCall>(testing::AllOf(testing::HasSubstr("Unexpected sub-type: "),
                                                                     testing::HasSubstr("WeeklyLeaderboardState"))));
}

TEST(Schema, RefusesGroupsWithoutEnd) {
    auto nested = [](int depth) {
        std::string hex;
        // The first half opens groups, the second half closes them. F3 02 is 371, field 46 with
        // wire type 3, and F4 02 is the matching end.
        for (int i = 0; i < 2 * depth; i++) hex += i < depth ? "F3 02 " : "F4 02 ";
        return hex;
    };
    // PBPlayer does not know field 46, so the groups are skipped and nothing is written back.
    // Depth 90 must still pass and 101 must not, which leaves the exact limit open between them.
    EXPECT_EQ(Again("PBPlayer", nested(90)), "");
    EXPECT_THROW(Again("PBPlayer", nested(101)), base::BadData);
}

TEST(Schema, KeepsTheFormatThatPlayersHold) {
    // The path is relative, so the test has to run from the directory that contains tests.
    const auto format = base::ReadFile("tests/player/save_format.txt");
    ASSERT_TRUE(format);
    // Text before the first blank line is a heading and not compared. Adding 1 keeps the second
    // line break, with which the list has to begin. A file without a blank line is compared whole,
    // as npos + 1 is 0.
    EXPECT_EQ(support::FormatLister().List(base::ClassOf<PBPlayer>()), format->substr(format->find("\n\n") + 1));
}

// Every field that the schema knows comes back, whether some code reads it or not: fills each with something.
class Filler {
public:
    // Goes down through the type recursively. Each number or text takes the next count, so values
    // that end up in the wrong field are noticed; bools can merely be true. Pointers are filled
    // without exception, so a class that contains itself would never come to an end.
    void Fill(const base::Type& type, void* value) {
        using base::Kind;
        switch (type.kind) {
        case Kind::Bool:
            return type.SetInteger(value, 1);
        case Kind::Integer:
        case Kind::Enum:
            return type.SetInteger(value, ++_count);
        case Kind::Real:
            return type.SetReal(value, ++_count);
        case Kind::String:
            *static_cast<std::string*>(value) = fmt::format("text{}", ++_count);
            return;
        case Kind::Class:
            for (const auto& member : type.described().Members()) {
                // Members that are not fields are passed over.
                if (member.what == base::Member::What::Field) Fill(*member.type, member.At(value));
            }
            return;
        case Kind::Optional:
        case Kind::Pointer:
            // The target has to exist before it can be filled: make creates it inside the pointer
            // or optional and returns its address.
            return Fill(*type.element, type.make(value));
        case Kind::List:
        case Kind::Map:
            // Two elements show whether order and repetition survive. In a map from text to number
            // a fresh Filler inserts text2 with 1 and then text4 with 3, because the element is
            // filled before its key.
            for (int i = 0; i < 2; i++) {
                base::Value element(*type.element);
                Fill(*type.element, element.At());
                if (type.kind == Kind::List) {
                    type.insert(value, nullptr, element.At());
                } else {
                    base::Value key(*type.key);
                    Fill(*type.key, key.At());
                    type.insert(value, key.At(), element.At());
                }
            }
            return;
        default:
            // A kind without a case must not pass unnoticed, as its fields would stay empty and
            // the tests below would prove nothing about them. FAIL returns from the function,
            // which works because Fill returns void.
            FAIL() << type.Name();
        }
    }

private:
    int _count = 0;
};

TEST(Schema, LosesNoField) {
    PBPlayer player;
    Filler().Fill(base::TypeOf<PBPlayer>(), &player);
    std::string bytes = Encode(player);
    PBPlayer again;
    Decode(bytes, again);
    // Equal bytes are not enough, since a field that writing drops would be missing from both. The
    // comparison as JSON below sees such a field.
    EXPECT_EQ(Encode(again), bytes);
    // Assigning through the base resets just the part that WeeklyLeaderboardState inherits. It is
    // not written to the bytes, so it would otherwise differ from the record read back.
    static_cast<StateBase&>(*player.WeeklyLeaderboardState) = {};  // these stay at home
    EXPECT_TRUE(base::ToJson(base::TypeOf<PBPlayer>(), &again) == base::ToJson(base::TypeOf<PBPlayer>(), &player));
}

// Messages to and from the server carry the player as one of their fields.
struct Envelope {
    DESCRIBED;
    std::shared_ptr<PBPlayer> ServerData;
};
// Number 100 gives the key 100 * 8 + 2 = 802, the bytes A2 06 in the test below.
DESCRIBE(Envelope, FIELD(100, ServerData));

TEST(Schema, APlayerInsideAMessageIsTheSave) {
    // No player and an empty player stay distinguishable: a null pointer writes nothing, an empty
    // record its key and a length of 0.
    EXPECT_EQ(Encode(Envelope()), "");
    EXPECT_EQ(Hex(Encode(Envelope{std::make_shared<PBPlayer>()})), "A2 06 00");
    Envelope full{std::make_shared<PBPlayer>()};
    Filler().Fill(base::TypeOf<PBPlayer>(), full.ServerData.get());
    const std::string save = Encode(*full.ServerData);
    // Key and length come first and the player's bytes follow unchanged, so the end of the message
    // can serve as a save.
    EXPECT_TRUE(Encode(full).ends_with(save));
    EXPECT_TRUE(Encode(*Decode<Envelope>(Encode(full)).ServerData) == save);
    // A player sent in two parts is merged into one: two frames of 2 bytes become a single frame
    // of 4.
    EXPECT_EQ(Again("Envelope", "A2 06 02 38 01 A2 06 02 68 02"), "A2 06 04 38 01 68 02");
    // The frame is sound, but the player in it repeats a map key. Being wrapped in a message must
    // not soften that refusal.
    EXPECT_THROW(Again("Envelope", "A2 06 0C 4A 03 0A 01 61 4A 03 0A 01 61 38 01"), base::BadData);
}

// A save can come from a server or an editor. Whatever its bytes, it is refused or can be played and saved again.
TEST(Schema, SurvivesAnyDamage) {
    PBPlayer full;
    Filler().Fill(base::TypeOf<PBPlayer>(), &full);
    const std::string save = Encode(full);
    // With a fixed seed each run damages the same bytes, so a failure can be repeated.
    base::Random random(7);
    int read = 0, refused = 0;
    // The variable counts as soon as it is set, whatever its value, and raises the rounds from
    // 1000 to 50,000.
    for (int round = std::getenv("MOSSGATE_LONG") ? 50'000 : 1000; round > 0; round--) {
        std::string bytes = save;
        // Overwrites a few bytes and keeps the length. A byte may be hit twice or get the value it
        // had.
        for (int i = random.Range(1, 4); i > 0; i--) bytes[random.Next() % bytes.size()] = char(random.Next());
        auto record = std::make_shared<PBPlayer>();
        try {
            Decode(bytes, *record);
        } catch (const base::BadData&) {
            // BadData is the one accepted way to refuse. Other exceptions leave the test and fail
            // it.
            refused++;
            continue;
        }
        read++;
        // A record that was read has to stand use as well: the wallet is built from it and stored
        // back before the record is written again.
        Wallets(Player(record).Wallet()).SaveWallet();
        PBPlayer again;
        // What was accepted once must stay readable after saving, or the damage would show up one
        // save later.
        ASSERT_NO_THROW(Decode(Encode(*record), again));
    }
    // Guards the test itself. If nearly each round were refused, or nearly none, one of the two
    // paths would hardly have been tried.
    EXPECT_GT(std::min(read, refused), 50);
}

TEST(Schema, CleansMarkedFieldsTogether) {
    PBRoyaleEventState royale;
    // Filling first is what makes the zeros below mean something, as an untouched record has them
    // anyway.
    Filler().Fill(base::TypeOf<PBRoyaleEventState>(), &royale);
    CleanFields(royale, PBRoyaleEventState::LeaveRound);
    EXPECT_EQ(royale.CurrentStep, 0);
    EXPECT_EQ(royale.MatchFinishStatus, 0);
    // Wins and SpentByStep do not belong to LeaveRound and have to outlast the end of a round.
    EXPECT_NE(royale.WinsInCurrentInstance, 0);
    EXPECT_EQ(royale.SpentByStep.size(), 2u);
    CleanFields(royale, PBRoyaleEventState::CleanInstance);
    // Works on a copy and empties by hand the four fields that belong to neither group. What is
    // left is fields 2, 3 and 6 with a 1 each, so a new field without a mark shows up here as
    // extra bytes.
    PBRoyaleEventState unmarked = royale;
    unmarked.Uid = {};
    unmarked.SpentByStep.clear();
    unmarked.LastJoinedInstanceIndex = unmarked.CurrentStartTimestamp = 0;
    EXPECT_EQ(Hex(Encode(unmarked)), "10 01 18 01 30 01") << "the two groups are all the rest";

    PBRaceEventState race;
    Filler().Fill(base::TypeOf<PBRaceEventState>(), &race);
    // Built from an empty record and given just the fields that should outlast LeaveRace.
    // Comparing the bytes catches both a field cleaned by mistake and one that was forgotten.
    PBRaceEventState left;
    left.Uid = race.Uid;
    left.CurrentStartTimestamp = race.CurrentStartTimestamp;
    left.NumberOfRacesPlayed = race.NumberOfRacesPlayed;
    left.Finalized = left.WasIntroduced = true;
    CleanFields(race, PBRaceEventState::LeaveRace);
    EXPECT_EQ(Hex(Encode(race)), Hex(Encode(left)));
}

}  // namespace
