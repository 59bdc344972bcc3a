/*
 * Checks how config records and tables turn into bytes and back. Records go from JSON through the
 * reflected type to protobuf and are compared byte for byte with hex samples, while tables go
 * through Read and Write as a whole. Further tests feed in bytes that the encoder here would not
 * produce itself, broken tables that have to be refused with a BadData, and compressed data that
 * is cut or too large. Most samples are spelled as hex text, which Bytes converts.
 */
#include "base/Json.h"
#include "base/Record.h"
#include "config/ConfigTable.h"
#include "config/ProtobufSerializer.h"
#include "config/RowValues.h"
#include "config/tables/City.h"
#include "config/tables/Map.h"
#include "config/tables/Shop.h"
#include "config/tables/Unread.h"
#include "config/tables/unloaded/Retired.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <set>

namespace Zelk {

namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

// Takes two hex digits per byte with one space between, so it steps by three: in "CA 07" the bytes
// start at 0 and 3. A space at the end does no harm, which lets the tests join pieces that end in
// one. Two spaces in a row would shift the rest, and stoi throws on what is not hex.
std::string Bytes(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 3) bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

TEST(ConfigTables, AreAllThereAndEmptyOnesRead) {
    std::set<std::string> names;
    size_t flat = 0, greedy = 0;
    for (const ConfigTable& table : ConfigTables()) {
        // A set, so a name that is listed twice counts once and the total below falls short.
        names.insert(table.name);
        flat += table.format == ConfigTable::Format::Flat;
        greedy += table.repeated == RepeatedRow::Skip;
        // A table without rows has to survive the way through its own format, so this runs for
        // flat and protobuf tables alike.
        auto rows = table.Read(table.Write(table.MakeRows().get()));
        EXPECT_EQ(table.rows->count(rows.get()), 0u) << table.name;
    }
    // The totals are fixed on purpose: adding or removing a table, or changing its format or its
    // handling of repeated rows, has to be followed here.
    EXPECT_EQ(names.size(), 129u);
    EXPECT_EQ(flat, 46u);
    EXPECT_EQ(greedy, 10u);
    // Some keys have the prefix FB and some do not, so a key cannot be told from the name of the
    // class.
    EXPECT_EQ(GetKey<POIEntityConfig>(), "FBPOIEntityConfig");
    EXPECT_EQ(GetKey<OfferConfig>(), "OfferConfig");
}

// The bytes are those that the servers send and expect.
TEST(ConfigRecords, TravelInBothDirections) {
    // In the first sample, 0A 06 and six letters are the Uid shovel, and the 08 before them is the
    // length of these eight bytes. A derived record is a field inside that of its base and comes
    // before the base's own fields: WonderConfig and LandmarkConfig take the same JSON, differ in
    // that inner field, and both end with the Uid w1. List elements are written one by one, zeros
    // included, so [0, 5, 0] gives three entries. A negative number such as -1 takes ten bytes.
    const struct {
        std::string record, json, hex;
    } cases[] = {
        {"BoosterConfig", R"({"Uid": "shovel"})", "CA 07 08 0A 06 73 68 6F 76 65 6C"},
        {"LeadLevelConfig", R"({"Uid": "L1"})", "AA 0A 04 0A 02 4C 31"},
        {"LivesConfig", R"({"Uid": "default", "MaxLives": 5, "LifeRefillDurationInSeconds": 1800})",
         "C2 09 0E 0A 07 64 65 66 61 75 6C 74 10 05 18 88 0E"},
        {"SuperBoostProgressConfig",
         R"({"Uid": "x", "ProgressAmount": 0.25, "FirstSpeciality": "Bomb", "SecondSpeciality": "ColorBomb"})",
         "CA 09 19 0A 01 78 15 00 00 80 3E 1A 04 42 6F 6D 62 22 09 43 6F 6C 6F 72 42 6F 6D 62"},
        {"LevelAssistWeightsConfig", R"({"Uid": "L1", "GoalAssistWeights": {"Red": 1}})",
         "8A 0C 10 0A 02 4C 31 12 0A 0A 03 52 65 64 15 00 00 80 3F"},
        {"LevelNarrativeConfig", R"({"Dialog": "d1", "TakeMeParams": {"k": ""}})",
         "B2 0A 0A 72 02 64 31 82 01 03 0A 01 6B"},
        {"MiscConfig",
         R"({"MiscRewards": {}, "ReplayRecordingSettings": {"FrameRate": 30}, "SocialMetaImageUrl": "u"})",
         "DA 0C 09 12 00 1A 02 10 1E 22 01 75"},
        {"AnimationsConfig", R"({"AnimationAreas": [{}, {}]})", "BA 09 04 1A 00 1A 00"},
        {"FeedbackConfig", R"({"CoinReward": 50})", "DA 0A 02 30 32"},
        {"NarrativeDialogConfig", R"({"Dialog": [{}, {"HideCharacterAtPosition": 2, "SpecialFX": "x"}]})",
         "92 0B 0B 5A 00 5A 07 88 01 02 9A 01 01 78"},
        {"DialogsConfig", R"({"Uid": "a", "Priority": 0.5})", "0A 01 61 25 00 00 00 3F"},
        {"DistrictConfig", R"({"Order": 2})", "DA 08 02 30 02"},
        {"GameEventConfig", R"({"MinMaxScoreForLevel": [0, 50], "ScoreMultiplier": {"0": 0}})",
         "92 0C 0D B0 01 00 B0 01 32 E2 01 04 08 00 10 00"},
        {"RoyaleGameEventConfig", R"({"PrizeNumberProbabilityWeights": {"0": 0.25}})",
         "82 0E 08 8A 01 05 15 00 00 80 3E"},
        {"ExpansionConfig",
         R"({"Uid": "e1", "FocusPoint": [1, 2], "Order": 3, "DistrictUid": "d1", "RelatedBuildings": [{"Uid": "b1"}],
             "ConnectedExpansions": ["e2"]})",
         "8A 07 18 0A 02 65 31 10 01 10 02 48 03 62 02 64 31 6A 04 0A 02 62 31 72 02 65 32"},
        {"DecorationConfig", "{}", "E2 0A 03 AA 06 00"},
        {"AnimatedDecorationConfig", R"({"Uid": "a"})", "8A 08 06 AA 06 00 0A 01 61"},
        {"WonderConfig", R"({"Uid": "w1", "FlagImage": "f", "Collect": [{"Amount": 5}]})",
         "E2 0A 0E B2 06 07 12 02 08 05 22 01 66 0A 02 77 31"},
        {"LandmarkConfig", R"({"Uid": "w1", "FlagImage": "f", "Collect": [{"Amount": 5}]})",
         "E2 0A 0E BA 06 07 12 01 66 1A 02 08 05 0A 02 77 31"},
        {"BuildingConfig", "{}", "E2 0A 00"},
        {"CitySpawnDecorationConfig", R"({"Uid": "c1", "Speed": 1.5, "UnclosedBehavior": "u"})",
         "FA 08 0C 0A 02 63 31 35 00 00 C0 3F 42 01 75"},
        {"WorldCityGlobalSettingsConfig", R"({"Uid": "g", "MaxAnimationsShown": 3, "ChanceOfAnimationShown": 0.5})",
         "0A 01 67 10 03 1D 00 00 00 3F"},
        {"MapBackgroundMaskConfig",
         R"({"Uid": "m", "MaskUid": "k", "PlaceableUid": "p", "MaskData": [{"FragmentUid": "f", "X": 0.5, "Offset": [1, 2]}]})",
         "A2 0B 1D 0A 01 6D 1A 01 6B 42 01 70 52 12 0A 01 66 15 00 00 00 3F 4D 00 00 80 3F 4D 00 00 00 40"},
        {"SpawnDecorationConfig", R"({"Uid": "a", "Path": {"Points": {"0": {}}}})",
         "8A 08 0C BA 06 06 32 04 0A 02 12 00 0A 01 61"},
        {"CompetitionGameEventConfig", R"({"QualificationTarget": -1})", "BA 0C 0B 20 FF FF FF FF FF FF FF FF FF 01"},
        {"RaceGameEventConfig", R"({"ScoreMultiplier": {"2": 3, "0": 0}})",
         "E2 0D 0E A2 01 04 08 02 10 03 A2 01 04 08 00 10 00"},
        {"TeamCoopGameEventConfig", R"({"ScoreForLevelDifficulty": [0, 5, 0]})", "8A 0E 06 58 00 58 05 58 00"},

        {"PBConfig::RoadConfig", R"({"Uid": "r1", "Footprint": [3, 0]})", "0A 02 72 31 20 03 20 00"},
        {"PBConfig::LocationConfig", R"({"MarkerPoint": {}, "AvailableSkins": [""]})", "BA 07 04 42 00 62 00"},
        {"PBConfig::QuestConfig", R"({"Objectives": [{"Uid": "o"}]})", "F2 06 08 42 06 CA 0A 03 0A 01 6F"},
        {"PBConfig::GachaSlotPrizesConfig", R"({"Booster": {"": [0, 7]}})", "1A 06 0A 00 10 00 10 07"},
        {"PBConfig::Point", R"({"X": 1.5, "Y": -2})", "0D 00 00 C0 3F 15 00 00 00 C0"},
        {"PBConfig::Price", R"({"Currencies": {"regular": 100}})", "0A 0B 0A 07 72 65 67 75 6C 61 72 10 64"},
        {"PBConfig::ScoreMultipliers", R"({"GoodScoreMult": 1})", "0D 00 00 80 3F"},
        {"PBConfig::TradingCardReward", R"({"Type": 5})", "A2 06 00 08 05"},
        {"PBConfig::UnlockResources", R"({"Resources": {"": 0}})", "12 00"},
        {"PBConfig::DailyEventsConfig", R"({"POIUid": "p"})", "4A 01 70"},
        {"PBConfig::TextConfig", R"({"Uid": "a", "Text": "b"})", "BA 06 06 0A 01 61 12 01 62"},
        {"PBConfig::LevelConfig", "{}", "AA 07 00"},
        {"PBConfig::LevelConfig", R"({"Uid": "L1", "GoodTurns": 20})", "AA 07 07 0A 02 4C 31 A0 01 14"},
        {"PBConfig::LevelConfig", R"({"Name": "", "GoodDifficulty": 0.5, "GoodTileKindGoals": {"k": 3}})",
         "AA 07 10 12 00 8D 01 00 00 00 3F D2 01 05 0A 01 6B 10 03"},
        {"PBConfig::AssistConfig",
         R"({"GlobalAssistConstants": {"DefaultAssistLossStreakRange": [0, 3]}, "NewAssistConstants": {"Enabled": true}})",
         "A2 09 0A 22 04 08 00 08 03 32 02 08 01"},
        {"PBConfig::AssistMatrixConfig", R"({"Uid": "m", "ExcludeIfFull": true})", "BA 0B 05 0A 01 6D 20 01"},
        {"PBConfig::SuperBoostPowerupsConfig", R"({"Data": ""})", "DA 0D 02 12 00"},
        {"PBConfig::HudSettings", R"({"ForegroundAnchors": [0, 1]})", "15 00 00 00 00 15 00 00 80 3F"},
        {"PBConfig::CategoryParams", R"({"AllowMultiple": true})", "18 01"},
        {"PBConfig::ConfigsManifest", R"({"Metadata": {"": {}, "a": null}})", "12 02 12 00 12 03 0A 01 61"},
        {"PBConfig::SystemConfig",
         R"({"Uid": "s", "VibrationsEnabled": true, "HapticQueuePause": 0.5, "ModalsConfig": {}})",
         "82 0C 0C 0A 01 73 18 01 25 00 00 00 3F 52 00"},
        {"PBConfig::BundleInfoConfig", R"({"Uid": "b", "Version": 3, "Dependencies": ["x", "y"]})",
         "82 0B 0B 0A 01 62 10 03 1A 01 78 1A 01 79"},
        {"PBConfig::AbTestingConfig", R"({"Uid": "t", "Groups": [{"Name": "A", "Weight": 0.5}]})",
         "BA 0D 0D 0A 01 74 12 08 0A 01 41 15 00 00 00 3F"},
        {"PBConfig::LocalPushNotificationsTimingConfig", R"({"HoursDropDif": 0.5})",
         "9A 0A 09 19 00 00 00 00 00 00 E0 3F"},
        {"PBConfig::NewsConfig", R"({"Date": {}, "OutlineColor": "c"})", "CA 0C 06 3A 00 82 01 01 63"},
    };
    for (const auto& [record, json, hex] : cases) {
        // The type is looked up by name while the test runs, so a new sample needs only a line in
        // the table above and no code of its own.
        const base::Type& type = base::FindClass("Zelk::" + record)->type;
        base::Value value(type), read(type);
        base::JsonReader reader;
        reader.Read(base::ParseJson(json), type, value.At());
        // The reader gathers its errors instead of throwing, so they have to be asked for, or a
        // sample that was read in part would go on.
        EXPECT_THAT(reader.Errors(), testing::IsEmpty());
        EXPECT_EQ(base::Encode(type, value.At()), Bytes(hex)) << record;
        // Decodes the sample and not the result of Encode, so that a mistake made in both
        // directions cannot cancel itself out.
        base::Decode(Bytes(hex), type, read.At());
        // The values have no static type here that could be compared, so their JSON stands in for
        // them.
        EXPECT_EQ(base::ToJson(type, read.At()), base::ToJson(type, value.At())) << record;
    }
}

TEST(ConfigRecords, TellEmptyRewardsAndWriteDays) {
    using Amounts = base::OrderedMap<std::string, int64_t>;
    // A single amount above zero makes a reward valid. Zero and -5 do not, while zero and 1 do.
    EXPECT_FALSE(IsValidReward(Amounts{{"life", 0}, {"regular", -5}}));
    EXPECT_TRUE(IsValidReward(Amounts{{"life", 0}, {"regular", 1}}));
    const auto date = ToDayMonthYear(std::chrono::year(2024) / 3 / 5);
    EXPECT_EQ(std::tuple(date.Day, date.Month, date.Year), std::tuple(5, 3, 2024));
}

TEST(ConfigRecords, OfUnloadedFlatTablesAreWrittenAndRead) {
    // The largest count shows that all 64 bits are kept, and the flag that a field after the
    // nested lists is still read.
    FBConfig::TradingCardConfig card{
        .Uid = "card", .Reward = {{.Resources = {{.Name = "art", .Count = INT64_MAX}}}}, .HorizontalFlipvip = true};
    using Cards = ConfigDict<FBConfig::TradingCardConfig>::Rows;
    const Cards cards{{"card", std::make_shared<const FBConfig::TradingCardConfig>(card)}};
    Cards read;
    // The type is handed over beside the pointer, so both must speak of the same kind of map.
    ReadFlat(WriteFlat(base::TypeOf<Cards>(), &cards), base::TypeOf<Cards>(), &read);
    EXPECT_EQ(read["card"]->Reward.at(0).Resources.at(0).Count, INT64_MAX);
    EXPECT_TRUE(read["card"]->HorizontalFlipvip);
}

TEST(ConfigRecords, ReadWhatOnlyOthersWrite) {
    // The Uid h comes before the field that makes the building a house. The reader has to change
    // to HouseConfig at that point and carry over what it has read so far.
    const auto building = base::Decode<std::unique_ptr<BuildingConfig>>(Bytes("E2 0A 06 0A 01 68 C2 06 00"));
    EXPECT_EQ(dynamic_cast<HouseConfig&>(*building).Uid, "h");
    const auto reward = base::Decode<std::unique_ptr<PBConfig::Reward>>(Bytes("08 05 A2 06 00"));
    EXPECT_EQ(dynamic_cast<PBConfig::TradingCardReward&>(*reward).Type, 5);
    // Written again, the field of the derived type moves to the front, so the bytes differ from
    // those that were read.
    EXPECT_EQ(base::Encode(reward), Bytes("A2 06 00 08 05"));
    // The list comes in two forms, first as single elements 0 and 3 and then as one packed block
    // with the same two. Both are accepted and add to the same list.
    EXPECT_THAT(
        base::Decode<PBConfig::GlobalAssistConstants>(Bytes("08 00 08 03 0A 02 00 03")).DefaultAssistLossStreakRange,
        testing::ElementsAre(0, 3, 0, 3));
    using PointDict = base::OrderedMap<int, std::optional<PBConfig::Point>>;
    // An entry with neither key nor value is read as key 0 without a point. Writing spells out the
    // key and still leaves out the point.
    EXPECT_EQ(base::Encode(base::Decode<PointDict>(Bytes("0A 00"))), Bytes("0A 02 08 00"));
}

TEST(ConfigTables, ReadWholeOrNotAtAll) {
    // Reads a table and writes it again, so the result shows which rows were kept and in which
    // order. A BadData from Read passes through to the caller.
    const auto again = [](const char* name, const std::string& hex) {
        const ConfigTable table = *FindConfigTable(name);
        return table.Write(table.Read(Bytes(hex)).get());
    };
    // Two whole entries, each with a key and a row: m1 is 13 bytes long, 4 for the key, 2 for the
    // head of the row and 7 for the row. The keys are not in alphabetical order, so sorting them
    // would show.
    const std::string m1 = "0A 0D 0A 02 6D 31 12 07 DA 0C 04 0A 02 6D 31 ", a = "0A 08 0A 01 61 12 03 DA 0C 00 ";
    // The 38 01 between the entries is a field that the table does not know, and it is skipped
    // without losing the row after it.
    EXPECT_EQ(again("MiscConfig", m1 + "38 01 " + a), Bytes(m1 + a)) << "in the order of the file";
    EXPECT_EQ(again("MiscConfig", "0A 0B 0A 01 61 12 06 DA 0C 00 82 0A 00"), Bytes(a))
        << "what follows the row is skipped";
    EXPECT_EQ(again("MiscConfig", "0A 03 0A 01 61"), "") << "a key without a row";

    // These need care when the reader changes, as near relatives of them are accepted above. A
    // field after the row is skipped, but 08 01 before it is refused; an entry with no row at all
    // is dropped, but one with an empty row is refused. Rows of another table's type are refused
    // by name, and so is a base that does not say which derived record it is.
    const struct {
        const char* table;
        std::string hex, error;
    } refused[] = {
        {"GameEventConfig", "0A 0A 0A 03 61 62 63 12 03 E2 0D 00", "RaceGameEventConfig"},
        {"ShopConfig", "0A 0B 0A 01 61 12 06 E2 0A 03 C2 06 00", "HouseConfig"},
        {"MiscConfig", m1 + m1, "the key 'm1' is repeated"},
        {"MiscConfig", "0A 05 12 03 DA 0C 00", "has no key"},
        {"MiscConfig", "0A 08 0A 01 61 12 03 BA 06 00", "TextConfig"},
        {"MiscConfig", "0A 0A 0A 01 61 12 05 08 01 DA 0C 00",
         "No parameterless constructor found for PBConfig.PBConfig"},
        {"MiscConfig", "0A 05 0A 01 61 12 00", "No parameterless constructor found for PBConfig.PBConfig"},
        {"AnimatedDecorationConfig", "0A 08 0A 01 61 12 03 8A 08 00", "found for PBConfig.DecorationConfigBase"},
    };
    for (const auto& bad : refused) {
        // The text is checked along with the type, because any other damage would throw a BadData
        // too.
        EXPECT_THAT([&] { again(bad.table, bad.hex); }, ThrowsMessage<base::BadData>(HasSubstr(bad.error))) << bad.hex;
    }
}

TEST(ProtobufSerializer, PacksAndUnpacks) {
    std::string large;
    // Digits with little repetition, so that the packed form stays long. It has to exceed the
    // 20'000 bytes at which it is cut below, or nothing would be cut off.
    for (int i = 0; i < 50'000; i++) large += std::to_string(i * 7919 % 100'003);
    for (const std::string& data : {std::string(), std::string("a"), large}) {
        EXPECT_EQ(ProtobufSerializer::Decompress(ProtobufSerializer::Compress(data)), data);
    }
    // The block gives its length as 02 00 and again inverted as FD FF, followed by the two
    // letters.
    EXPECT_EQ(ProtobufSerializer::Decompress(Bytes("01 02 00 FD FF 68 69")), "hi");  // a stored block, no wrapper
    EXPECT_EQ(ProtobufSerializer::SaveGameBytesToCompressedBase64(""), "UVowMDAwAwA=");

    const std::string cut = ProtobufSerializer::Compress(large).substr(0, 20'000);
    // One byte more than is allowed, although it packs into very little: the limit has to apply to
    // what comes out, not to what goes in.
    const std::string bomb = ProtobufSerializer::Compress(std::string(ProtobufSerializer::MaxDecompressed + 1, 'x'));
    // Empty input is refused, while an empty text makes the round trip above, so Compress must
    // give some bytes even for nothing.
    for (const std::string& bad : {std::string(), Bytes("07 00"), cut, bomb}) {
        EXPECT_THROW(ProtobufSerializer::Decompress(bad), base::BadData);
    }
}

}  // namespace

}  // namespace Zelk
