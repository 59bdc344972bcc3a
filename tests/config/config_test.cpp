/*
 * Runs the config system against real files in a temporary folder, with the tests playing the
 * server. The fixture writes shipped tables and a manifest, then Start builds fresh preferences,
 * config and loader over those files, so a second Start shows what survived on disk. Tests step
 * frames until the loader's work ends and then look at the rows, the reports and the hashes it
 * states. Two tests need no folder: they check how tables and rows are written and read back.
 */
#include "config/ConfigsLoader.h"

#include "base/File.h"
#include "base/Frame.h"
#include "base/Json.h"
#include "base/Record.h"
#include "config/FlatTable.h"
#include "config/tables/Boosters.h"
#include "config/tables/System.h"
#include "core/LanguageHelper.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <unistd.h>

#include <set>

namespace Zelk {

namespace {

using testing::Test;

// A device with a shipped game on it, and a server that the test plays.
class ConfigTest : public Test {
protected:
    // Order matters: leftovers go first, the version is set before the first Ship because Ship
    // writes the whole manifest, and Start comes last because it loads what was written.
    ConfigTest() {
        std::filesystem::remove_all(_folder);
        _shipped.Version = "1.25.2";
        Ship("BoosterConfig", "b1",
             R"({"bomb": {"Uid": "bomb", "Name": "Bomb"}, "saw": {"Uid": "saw", "Name": "Saw"}})");
        Ship("FBSystemConfig", "s1", R"({"default": {"Uid": "default", "MaxProgressionLevel": 50}})");
        Ship("FBTextConfig-EN", "t1", R"({"HELLO": {"Uid": "HELLO", "Text": "Hello"}})");
        Start();
    }
    ~ConfigTest() override {
        base::Frame::Reset();
        std::filesystem::remove_all(_folder);
    }

    // Reads the JSON through the table's type description and writes the rows in that table's own
    // format. Mistakes in the JSON throw here. The name must be one that FindConfigTable knows, as
    // its result is used unchecked.
    static std::string Bytes(const std::string& name, const char* json) {
        auto table = FindConfigTable(name);
        auto rows = table->MakeRows();
        base::JsonReader reader;
        reader.Read(base::ParseJson(json), *table->rows, rows.get());
        base::ThrowIfAny(reader.Errors());
        return table->Write(rows.get());
    }

    // Writes the file as name-hash.bin, so BoosterConfig with b1 becomes BoosterConfig-b1.bin, and
    // replaces the table's entry, so the manifest lists one hash per name. Type 1 marks a table as
    // fixed, which keeps sent versions of it out.
    void Ship(const std::string& name, const std::string& hash, const char* json, int type = 0) {
        base::WriteFile(_folders.shipped / (name + "-" + hash + ".bin"), Bytes(name, json));
        std::erase_if(_shipped.Metadata, [&](auto& table) { return table.Uid == name; });
        _shipped.Metadata.push_back({name, hash, type});
        base::WriteFile(_folders.shipped / "FBConfigManifest.bin",
                        WriteFlat(base::TypeOf<ConfigsManifest>(), &_shipped));
    }

    static RPC::ConfigVersionInfo Sent(const std::string& hash, const std::string& bytes) {
        return {"ignored", hash, {}, {bytes.begin(), bytes.end()}};
    }

    // The process begins anew; the files are as they were.
    void Start() {
        preferences = std::make_shared<Preferences>(_folder / "preferences.json");
        preferences->SetInt(LanguageHelper::CurrentLanguageKey, int(SystemLanguage::English));
        config = std::make_shared<Config>();
        loader = std::make_shared<ConfigsLoader>(config, preferences, _folders);
        reports.clear();
        // Subscribed before InitAsync so that no report is missed. Just three tables are shipped,
        // so those absent from the manifest would fill the set.
        loader->OnReport.Add([this](const ConfigLoadReport& report) {
            if (report.problem != "not_in_manifest") reports.insert(report.Name());
        });
        Run(loader->InitAsync());
    }

    // Gives up after 10,000 rounds, which at 100 microseconds of sleep each is at least one
    // second. An error of the work is thrown on, so the test shows it. Work that hangs fails the
    // ASSERT, which leaves Run but not the test that called it.
    void Run(base::Async<> work) {
        for (int i = 0; i < 10'000 && !work.IsDone(); i++) {
            base::Frame::Step(0.001);
            usleep(100);
        }
        if (auto error = work.Error()) std::rethrow_exception(error);
        ASSERT_TRUE(work.Succeeded());
    }

    void Answer(base::OrderedMap<std::string, RPC::ConfigVersionInfo> configs) {
        Run(loader->ProcessServerConfig(std::move(configs)));
    }

    bool IsCached(const std::string& file) const { return std::filesystem::exists(_folders.cache / file); }

    std::shared_ptr<Preferences> preferences;
    std::shared_ptr<Config> config;
    std::shared_ptr<ConfigsLoader> loader;
    std::set<std::string> reports;

private:
    // The process id keeps test programs that run side by side apart. _folders is built from this
    // path, so it has to be declared after it.
    std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("config_test." + std::to_string(getpid()));

protected:
    ConfigFolders _folders{_folder / "shipped", _folder / "cache"};
    // The manifest in memory. A change to it, such as a new Version, reaches the disk with the
    // next Ship.
    ConfigsManifest _shipped;
};

// Names go into a set, so two tables sharing a name would bring the count below 123. Whoever adds
// or removes a table has to change the counts.
TEST(ConfigTables, AreAllThereAndEmptyOnesRead) {
    std::set<std::string> names;
    size_t flat = 0;
    for (const ConfigTable& table : ConfigTables()) {
        names.insert(table.name);
        flat += table.format == ConfigTable::Format::Flat;
        auto rows = table.Read(table.Write(table.MakeRows().get()));
        EXPECT_EQ(table.rows->count(rows.get()), 0u) << table.name;
    }
    EXPECT_EQ(names.size(), 123u);
    EXPECT_EQ(flat, 43u);
}

// The loop takes unsigned char because a plain char may be negative from 0x80 up and would print
// with a minus sign.
std::string Hex(std::string_view bytes) {
    std::string hex;
    for (unsigned char byte : bytes) hex += fmt::format("{:02X}", byte);
    return hex;
}

// One row of each form in which rows travel.
TEST(ConfigTables, TravelAsTheServersSendThem) {
    struct {
        const char *row, *json, *hex;
    } cases[] = {
        {"BoosterConfig", R"({"Uid": "shovel"})", "CA07080A0673686F76656C"},
        {"LeadLevelConfig", R"({"Uid": "L1"})", "AA0A040A024C31"},
        {"LivesConfig", R"({"Uid": "default", "MaxLives": 5, "LifeRefillDurationInSeconds": 1800})",
         "C2090E0A0764656661756C74100518880E"},
        {"SuperBoostProgressConfig",
         R"({"Uid": "x", "ProgressAmount": 0.25, "FirstSpeciality": "Bomb", "SecondSpeciality": "ColorBomb"})",
         "CA09190A017815000080"
         "3E1A04426F6D622209436F6C6F72426F6D62"},
        {"DistrictConfig", R"({"Order": 2})", "DA08023002"},
        {"DialogsConfig", R"({"Uid": "a", "Priority": 0.5})", "0A0161250000003F"},
        {"GameEventConfig", R"({"MinMaxScoreForLevel": [0, 50], "ScoreMultiplier": {"0": 0}})",
         "920C0D"
         "B00100B00132E2010408001000"},
        {"RoyaleGameEventConfig", R"({"PrizeNumberProbabilityWeights": {"0": 0.25}})", "820E088A0105150000803E"},
        {"ExpansionConfig",
         R"({"Uid": "e1", "FocusPoint": [1, 2], "Order": 3, "DistrictUid": "d1", "RelatedBuildings": [{"Uid": "b1"}],
             "ConnectedExpansions": ["e2"]})",
         "8A07180A02653110011002480362026431"
         "6A040A02623172026532"},
        {"DecorationConfig", "{}", "E20A03AA0600"},
        {"WonderConfig", R"({"Uid": "w1", "FlagImage": "f", "Collect": [{"Amount": 5}]})",
         "E20A0EB206071202080522"
         "01660A027731"},
        {"LandmarkConfig", R"({"Uid": "w1", "FlagImage": "f", "Collect": [{"Amount": 5}]})",
         "E20A0EBA060712"
         "01661A0208050A027731"},
    };
    // The bytes are compared twice, straight from the JSON and again after decoding, so a field
    // that is written but lost on reading shows too.
    for (auto& [row, json, hex] : cases) {
        const base::Type& type = base::FindClass(row)->type;
        base::Value value(type);
        base::JsonReader reader;
        reader.Read(base::ParseJson(json), type, value.At());
        EXPECT_THAT(reader.Errors(), testing::IsEmpty());
        EXPECT_EQ(Hex(base::Encode(type, value.At())), hex) << row;
        base::Value again(type);
        base::Decode(base::Encode(type, value.At()), type, again.At());
        EXPECT_EQ(Hex(base::Encode(type, again.At())), hex) << row;
    }

    auto count = [](std::string_view bytes) {
        auto table = *FindConfigTable("GameEventConfig");
        return table.rows->count(table.Read(bytes).get());
    };
    EXPECT_EQ(count(""), 0u);  // a file without a single byte is an empty table
    // The length is given because the data ends in a zero byte, where a plain C string would stop.
    // The literal is split because the letters abc are hex digits and would be taken into the
    // escape before them.
    EXPECT_EQ(count({"\x0A\x0A\x0A\x03"
                     "abc\x12\x03\x92\x0C\0",
                     12}),
              1u);
    EXPECT_EQ(count("\x0A\x05\x0A\x03"
                    "abc"),
              0u);                                                          // a key without a row
    EXPECT_THROW(count({"\x0A\x05\x12\x03\x92\x0C\0", 7}), base::BadData);  // a row without a key
    EXPECT_THROW(count({"\x0A\x0A\x0A\x03"
                        "abc\x12\x03\xE2\x0D\0",
                        12}),
                 base::BadData);  // a row of another table
}

TEST_F(ConfigTest, HandsOutWhatTheGameShipsWith) {
    EXPECT_TRUE(config->Loaded());
    EXPECT_EQ(reports, (std::set<std::string>{"config_load_success/BoosterConfig", "config_load_success/FBSystemConfig",
                                              "config_load_success/FBTextConfig-EN"}));
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Name, "Bomb");
    EXPECT_EQ(config->Get<BoosterConfig>("nothing"), nullptr);
    EXPECT_EQ(config->Get<BoosterConfig>().size(), 2u);
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxProgressionLevel, 50);
    // ScreenConfig was not shipped: GetDefault still hands out a row, with empty fields, while Get
    // gives null for a missing key.
    EXPECT_EQ(config->GetDefault<ScreenConfig>()->Transition, "");
    EXPECT_TRUE(config->Get<LivesConfig>().empty());
    EXPECT_EQ(config->GetTable<TextConfig>("FBTextConfig-EN").Get("HELLO")->Text, "Hello");
    EXPECT_EQ(config->GetHash<BoosterConfig>(), "b1");
}

TEST_F(ConfigTest, TakesNewerTablesFromTheServer) {
    auto hashes = loader->GetExistingMetaConfigs();
    EXPECT_EQ(hashes.size(), 124u);
    EXPECT_EQ(hashes["BoosterConfig"], "b1");
    EXPECT_EQ(hashes["LivesConfig"], "");

    auto old = config->Get<BoosterConfig>();
    std::vector<bool> heard;
    config->OnConfigUpdated.Add([&](const ConfigUpdate& update) {
        heard = {update.Has<BoosterConfig>(), update.Has<SystemConfig>(), update.Has<LivesConfig>()};
    });
    std::string newer = Bytes("BoosterConfig", R"({"bomb": {"Uid": "bomb", "Name": "Big bomb"}})");
    // One good table and three that must be passed over: bytes that do not read, a hash that would
    // lead out of the folder, and a name the game does not know. LivesConfig may be empty, so its
    // hash is what makes it fail.
    Answer({{"BoosterConfig", Sent("b2", newer)},
            {"FBSystemConfig", Sent("s2", "what is this")},
            {"LivesConfig", Sent("../../l2", "")},
            {"TableOfTomorrow", Sent("x", "y")}});
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Name, "Big bomb");
    EXPECT_EQ(old.Get("bomb")->Name, "Bomb");                                // whoever still reads the old rows may
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxProgressionLevel, 50);  // the good one stays in use
    EXPECT_TRUE(reports.contains("config_load_fail/FBSystemConfig/corrupted_data"));
    EXPECT_TRUE(reports.contains("config_load_fail/LivesConfig/corrupted_data"));
    // New rows are visible at once, but listeners hear of them when TriggerOnConfigUpdated is
    // called, and then just of the table that changed.
    EXPECT_TRUE(heard.empty());
    config->TriggerOnConfigUpdated();
    EXPECT_EQ(heard, (std::vector{true, false, false}));

    Start();
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Name, "Big bomb");
    EXPECT_EQ(loader->GetExistingMetaConfigs()["BoosterConfig"], "b2");
    EXPECT_EQ(loader->GetExistingMetaConfigs()["FBSystemConfig"], "s1");

    // The same rows under a new hash: files go by the hash, and the one replaced is deleted.
    Answer({{"BoosterConfig", Sent("b3", newer)}});
    EXPECT_TRUE(IsCached("BoosterConfig-b3.bin"));
    EXPECT_FALSE(IsCached("BoosterConfig-b2.bin"));

    // The file is damaged behind our back: back to the shipped one, until the server has sent it again.
    base::WriteFile(_folders.cache / "BoosterConfig-b3.bin", "\x0A\x7F");
    Start();
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Name, "Bomb");
    EXPECT_EQ(loader->GetExistingMetaConfigs()["BoosterConfig"], "b1");
}

TEST_F(ConfigTest, NewerGamesBringTheirOwnTables) {
    std::string sent = Bytes("BoosterConfig", R"({"sent": {"Uid": "sent"}})");
    std::string system = Bytes("FBSystemConfig", R"({"default": {"Uid": "default", "MaxProgressionLevel": 7}})");
    Answer({{"BoosterConfig", Sent("b2", sent)}, {"FBSystemConfig", Sent("s2", system)}});

    // The last argument makes the table fixed. Version and hash stay as they were, so the type
    // alone pushes the sent s2 aside.
    Ship("FBSystemConfig", "s1", R"({"default": {"Uid": "default", "MaxProgressionLevel": 50}})", 1);
    Start();
    EXPECT_NE(config->Get<BoosterConfig>("sent"), nullptr);
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxProgressionLevel, 50);  // fixed: only the shipped one counts

    for (const char* version : {"1.25.3", "1.26", "2.0.0.1"}) {
        // These are newer than the 1.25.2 under which the boosters were sent. The version reaches
        // the disk through the Ship that follows.
        _shipped.Version = version;
        Ship("LivesConfig", "l1", "{}");
        Start();
        EXPECT_EQ(config->Get<BoosterConfig>("sent"), nullptr) << version;
    }
}

TEST_F(ConfigTest, AFullDiskCostsNothingButTheFile) {
    // With a file in the folder's place nothing can be stored. The sent rows are used from memory,
    // but b2 is not stated, as it would be gone after the next launch.
    base::WriteFile(_folders.cache, "a file where the folder should be");
    Answer({{"BoosterConfig", Sent("b2", Bytes("BoosterConfig", R"({"sent": {"Uid": "sent"}})"))}});
    EXPECT_NE(config->Get<BoosterConfig>("sent"), nullptr);
    EXPECT_EQ(loader->GetExistingMetaConfigs()["BoosterConfig"], "b1");  // to be sent again
}

TEST_F(ConfigTest, WaitsForAnAnswerThatWasOnItsWay) {
    // Start makes a new loader, so the flag has to outlast the one it is set on. InitAsync then
    // ends without loading, and the message brings the tables in the same call, without a frame in
    // between.
    loader->SetWaitForRPCCallFlag(true);
    Start();
    EXPECT_FALSE(config->Loaded());
    GameMessenger messenger;
    messenger.Subscribe<ConfigMessage>(loader.get());
    messenger.TriggerMessage(ConfigMessage{});
    EXPECT_TRUE(config->Loaded());
}

TEST_F(ConfigTest, OverridesChangeSingleRows) {
    using Source = ConfigOverrides::Source;
    auto saw = config->Get<BoosterConfig>("saw");
    // Tables go by row class here, SystemConfig and not FBSystemConfig. A patch may be an object
    // or a string that holds JSON, as for new, and an unknown field does not spoil the others.
    config->SetOverrides(Source::Backend,
                         {{"BoosterConfig", R"({"bomb": {"Name": "Backend"}, "new": "{\"Name\": \"New\"}"})"},
                          {"SystemConfig", R"({"default": {"FieldOfTomorrow": 1, "MaxFriendsCount": 3}})"}});
    config->SetOverrides(Source::LiveOps, {{"BoosterConfig", R"({"bomb": {"Name": "LiveOps", "Thumbnail": "icon"}})"}});
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Name, "Bomb");  // not in the middle of a screen
    config->TriggerOnConfigUpdated();
    // Backend wins where both sources set a field, though LiveOps was set later; Thumbnail, which
    // Backend leaves alone, comes from LiveOps.
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Name, "Backend");
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Thumbnail, "icon");
    EXPECT_EQ(config->Get<BoosterConfig>("new")->Name, "New");
    EXPECT_EQ(config->Get<BoosterConfig>("new")->Uid, "new");
    EXPECT_EQ(config->Get<BoosterConfig>("saw"), saw);  // the very same row
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxFriendsCount, 3);
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxProgressionLevel, 50);

    // A table that arrives later is changed as well; a patch that does not fit changes nothing.
    Answer({{"BoosterConfig", Sent("b2", Bytes("BoosterConfig", R"({"bomb": {"Uid": "bomb", "Description": "d"}})"))}});
    // The sent row has no Name, so this one shows that the answer itself laid the patches over the
    // new rows, without another trigger.
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Name, "Backend");
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Description, "d");
    // SetOverrides replaces what its source had set before. The 5 does not fit a text field and
    // the other patch does not parse, so the plain b2 row is back, without a Name, and
    // MaxFriendsCount is 0 again.
    config->SetOverrides(Source::Backend, {{"BoosterConfig", R"({"bomb": {"Name": 5}})"}, {"SystemConfig", "no JSON"}});
    config->SetOverrides(Source::LiveOps, {});
    config->TriggerOnConfigUpdated();
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Name, "");
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxFriendsCount, 0);
}

}  // namespace

}  // namespace Zelk
