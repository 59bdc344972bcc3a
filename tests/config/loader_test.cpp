/*
 * Tests loading on top of the Device fixture: what a launch reads from the shipped folder and the
 * cache, what a server answer changes, and what the manifest remembers between launches. Tests
 * ship tables, start, answer and start again, then look at the rows, reports, logged errors,
 * stated hashes and files on disk. Errors that a test provokes are announced with ExpectError
 * before they occur. The Manifest fixture at the end works on ConfigManifest directly.
 */
#include "Device.h"

#include "base/Hash.h"
#include "base/Record.h"
#include "config/tables/Boosters.h"
#include "config/tables/Bundles.h"
#include "config/tables/Shop.h"
#include "config/tables/System.h"
#include "config/tables/unloaded/Twins.h"
#include "support/ExpectedErrors.h"

namespace Zelk {

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAreArray;

// Bomb and Levels use the row unchecked, so the bomb row and a default row must be there when they
// are called. Boosters pastes the name into JSON as it is, so it must hold no quotes or
// backslashes.
class Loader : public Device {
protected:
    std::string Bomb() const { return config->Get<BoosterConfig>("bomb")->Name; }
    int Levels() const { return config->GetDefault<SystemConfig>()->MaxProgressionLevel; }
    static std::string Boosters(const std::string& bomb) {
        return TableBytes("BoosterConfig", R"({"bomb": {"Name": ")" + bomb + R"("}})");
    }
};

TEST_F(Loader, HandsOutWhatTheGameShipsWith) {
    Ship("FBLocalBundleInfoConfig", "l1", R"({"local": {}})");
    Ship("FBBundleInfoConfig", "r1", R"({"remote": {}})");
    // Two keys that differ in case alone: the 4 expected below shows that Default is the one
    // found.
    Ship("LivesConfig", "l1", R"({"DEFAULT": {}, "Default": {"MaxLives": 4}})");
    Start();
    EXPECT_TRUE(config->Loaded());
    // ElementsAre makes the order count: local bundle infos and texts come before the other
    // tables.
    EXPECT_THAT(reports,
                ElementsAre("config_load_success/FBLocalBundleInfoConfig", "config_load_success/FBTextConfig-EN",
                            "config_load_success/FBBundleInfoConfig", "config_load_success/BoosterConfig",
                            "config_load_success/LivesConfig", "config_load_success/FBSystemConfig"));
    EXPECT_THAT(errors, IsEmpty());
    EXPECT_EQ(Bomb(), "Bomb");
    EXPECT_EQ(config->Get<BoosterConfig>("nothing"), nullptr);
    EXPECT_EQ(config->GetFromDictionary<BoosterConfig>("nothing"), nullptr);
    EXPECT_EQ(config->GetHash<BoosterConfig>(), "b1");
    EXPECT_EQ(Levels(), 50);
    EXPECT_EQ(config->TryGetDefaultFromDictionary<LivesConfig>()->MaxLives, 4);
    EXPECT_EQ(config->TryGetDefaultFromDictionary<BoosterConfig>(), nullptr);
    EXPECT_EQ(config->GetTable<TextConfig>("FBTextConfig-EN").Get("HELLO")->Text, "Hello");
    EXPECT_TRUE(config->GetTable<BoosterConfig>("FBTextConfig-EN").empty()) << "its rows are of another kind";
    EXPECT_TRUE(config->Get<BundleInfoConfig>("remote"));
    EXPECT_TRUE(config->GetTable<BundleInfoConfig>("FBLocalBundleInfoConfig").Get("local"));
}

TEST_F(Loader, ReadsTheCacheFirstAndFillsIt) {
    Start();
    EXPECT_EQ(Cached("BoosterConfig-b1.bin"), base::ReadFile(folders.shipped / "BoosterConfig-b1.bin"));

    base::WriteFile(folders.cache / "BoosterConfig-b1.bin", Boosters("Cached"));
    // A cached copy is used if its sum matches, so a believable one needs both files.
    base::WriteFile(folders.cache / "BoosterConfig-b1.bin.sum", base::Hash(Boosters("Cached")));
    base::WriteFile(folders.cache / "FBSystemConfig-s1.bin", "");
    Start();
    EXPECT_EQ(Bomb(), "Cached");
    EXPECT_EQ(Levels(), 50);
    EXPECT_EQ(reports.size(), 3u) << "a damaged copy in the cache is no failure";
    EXPECT_EQ(Cached("FBSystemConfig-s1.bin"), base::ReadFile(folders.shipped / "FBSystemConfig-s1.bin"));

    // One letter is changed and the sum left as it was, so parsing cannot tell, but the sum can.
    base::WriteFile(folders.cache / "BoosterConfig-b1.bin", Boosters("Cbched"));
    Start();
    EXPECT_NE(Bomb(), "Cbched") << "it reads as a table, but it is not what was stored";
    EXPECT_EQ(Cached("BoosterConfig-b1.bin"), base::ReadFile(folders.shipped / "BoosterConfig-b1.bin"));
}

TEST_F(Loader, GoesOnPastTablesThatItCannotRead) {
    support::ExpectError("Attempt to add duplicated key: twice,");
    support::ExpectError("Error when deserializing");
    support::ExpectError("was not found on Config Manifest");
    Ship("OfferConfig", "o1", "{}");
    Ship("LivesConfig", "l1", "{}");
    Ship("FBScreenConfig", "s1", R"({"a": {"Uid": "twice"}, "b": {"Uid": "twice"}})");
    Ship("FBTransitionTipsConfig", "t1", "{}");
    // Of two rows with one Uid this table keeps the first, while the same clash makes
    // FBScreenConfig fail as a whole.
    Ship("FBBundleIndexConfig", "i1", R"({"a": {"Uid": "twice", "Bundlename": "first"}, "b": {"Uid": "twice"}})");
    // Removed after Ship, so the manifest still names a file that is gone: that is not_exist,
    // while the emptied file below is corrupted_file.
    std::filesystem::remove(folders.shipped / "OfferConfig-o1.bin");
    base::WriteFile(folders.shipped / "FBTransitionTipsConfig-t1.bin", "");
    Start();

    EXPECT_TRUE(config->Loaded());
    EXPECT_THAT(reports, testing::IsSupersetOf({"config_load_fail/OfferConfig/not_exist",
                                                "config_load_success/LivesConfig",  // no bytes: an empty table
                                                "config_load_fail/FBTransitionTipsConfig/corrupted_file",
                                                "config_load_fail/FBScreenConfig/corrupted_file",
                                                "config_load_success/FBSystemConfig"}));
    EXPECT_EQ(config->Get<BundleIndexConfig>("twice")->Bundlename, "first");
    EXPECT_THAT(errors, Contains(HasSubstr("Attempt to add duplicated key: twice")));
    EXPECT_FALSE(Cached("FBScreenConfig-s1.bin"));
    for (const char* name : {"OfferConfig", "FBScreenConfig"}) EXPECT_EQ(Asked(name), "") << name;

    EXPECT_TRUE(config->Get<OfferConfig>().empty());
    EXPECT_EQ(config->GetFromDictionary<ScreenConfig>("x"), nullptr);
    // A table whose file was missing throws here, while Get above gives an empty one, and
    // ScreenConfig, whose file was there but unreadable, gives null.
    EXPECT_THAT([&] { config->GetFromDictionary<OfferConfig>("x"); },
                testing::ThrowsMessage<base::NotFound>("OfferConfig is null while trying to get x from it"));
    // Looks at whether the files exist, not at whether they read, so the two unreadable tables are
    // not named.
    EXPECT_THAT([&] { ConfigManifest::ValidateAllConfigsPresent(folders.shipped); },
                testing::ThrowsMessage<base::NotFound>("Some configs are missing from bundle: OfferConfig"));
}

TEST_F(Loader, OpensNoFileThatTheManifestDoesNotList) {
    // This is the name that an empty hash would give, so a loader that took unlisted tables for
    // ones with an empty hash would open it.
    base::WriteFile(folders.shipped / "LivesConfig-.bin", TableBytes("LivesConfig", R"({"a": {}})"));
    Launch();
    std::vector<std::string> all;
    loader->OnReport.Add([&](const ConfigLoadReport& report) { all.push_back(report.Name()); });
    loader->Init();
    EXPECT_EQ(std::ranges::count(all, "config_load_fail/LivesConfig/not_in_manifest"), 1);
    EXPECT_TRUE(config->Get<LivesConfig>().empty());
}

TEST_F(Loader, TakesNewerTablesFromTheServer) {
    support::ExpectError("Error when deserializing");
    Start();
    EXPECT_EQ(loader->GetExistingMetaConfigs().size(), 130u);
    EXPECT_EQ(Asked("BoosterConfig"), "b1");
    EXPECT_EQ(Asked("LivesConfig"), "");

    const auto old = config->Get<BoosterConfig>();
    std::vector<bool> heard;
    config->OnConfigUpdated.Add([&](const ConfigUpdate& update) {
        heard = {update.Has<BoosterConfig>(), update.Has<SystemConfig>(), update.Has<TextConfig>()};
    });
    Answer({{"BoosterConfig", Sent("b2", Boosters("Big"))},
            {"FBSystemConfig", Sent("s2", "what is this")},
            {"TableOfTomorrow", Sent("x", "y")}});
    // The texts are reported though the answer held none, and count as updated below: an answer
    // loads them again.
    EXPECT_THAT(reports, testing::UnorderedElementsAre("server config_load_success/BoosterConfig",
                                                       "server config_load_fail/FBSystemConfig/corrupted_data",
                                                       "server config_load_success/FBTextConfig-EN"));
    EXPECT_EQ(Bomb(), "Big");
    EXPECT_EQ(old.Get("bomb")->Name, "Bomb") << "whoever still reads the old rows may";
    EXPECT_EQ(Levels(), 50) << "the good one stays in use";
    EXPECT_EQ(Cached("BoosterConfig-b2.bin"), Boosters("Big"));
    EXPECT_FALSE(Cached("FBSystemConfig-s2.bin"));
    EXPECT_THAT(heard, IsEmpty());
    config->TriggerOnConfigUpdated();
    EXPECT_THAT(heard, ElementsAre(true, false, true));

    Start();
    EXPECT_EQ(Bomb(), "Big");
    EXPECT_EQ(Asked("BoosterConfig"), "b2");
    EXPECT_EQ(Asked("FBSystemConfig"), "s1");

    // The file is damaged behind our back: back to the shipped one, until the server has sent it again.
    Answer({{"BoosterConfig", Sent("b3", Boosters("Bigger"))}});
    base::WriteFile(folders.cache / "BoosterConfig-b3.bin", "\x0A\x7F");
    Start();
    EXPECT_EQ(Bomb(), "Bomb");
    EXPECT_EQ(Asked("BoosterConfig"), "b1");
    EXPECT_FALSE(Cached("BoosterConfig-b2.bin")) << "nothing names it any longer";
}

TEST_F(Loader, LetsNoAnswerChooseWhereItIsWritten) {
    support::ExpectError("the hash of LivesConfig cannot be part of a file's name");
    Start();
    auto files = AllFiles();
    const std::string texts = TableBytes("FBTextConfig-EN", R"({"HELLO": {"Text": "Hi"}})");
    // Four attempts: a path of its own, a hash with slashes, a name with slashes, and a table for
    // which no sent file is stored. The first is still stored, under the name built from table and
    // hash.
    Answer({{"BoosterConfig", Sent("b2", Boosters("Big"), "../escaped.bin")},
            {"LivesConfig", Sent("/../../escaped", "")},
            {"FBTextConfig-EN/../../escaped", Sent("t2", texts)},
            {"FBLocalBundleInfoConfig", Sent("l2", TableBytes("FBLocalBundleInfoConfig", "{}"))}});
    EXPECT_THAT(reports, Contains("server config_load_fail/LivesConfig/corrupted_data"));
    files.insert(files.end(), {"saved/cache/BoosterConfig-b2.bin", "saved/cache/BoosterConfig-b2.bin.sum",
                               "saved/cache/FBConfigManifest.bin"});
    EXPECT_THAT(AllFiles(), UnorderedElementsAreArray(files));
}

TEST_F(Loader, AFullDiskCostsNothingButTheFile) {
    support::ExpectError("cannot write");
    base::WriteFile(folders.cache, "a file where the folder should be");
    Start();
    EXPECT_THAT(errors, ElementsAre(HasSubstr("cannot write")));
    // The rows are used from memory, but b2 is not stated, as no later launch could find it.
    Answer({{"BoosterConfig", Sent("b2", Boosters("Big"))}});
    EXPECT_EQ(Bomb(), "Big");
    EXPECT_EQ(Asked("BoosterConfig"), "b1") << "to be sent again";
}

TEST_F(Loader, WaitsForAnAnswerThatWasOnItsWay) {
    Launch();
    loader->SetWaitForRPCCallFlag(true);
    Start();
    EXPECT_FALSE(config->Loaded());
    GameMessenger messenger;
    messenger.Subscribe<ConfigMessage>(loader.get());
    messenger.TriggerMessage(ConfigMessage{});
    // Loading may take frames after the message, hence the wait. The config comes in as a
    // parameter because a coroutine keeps copies of its parameters but not of its lambda's
    // captures.
    Run([](Config* config) -> base::Async<> {
        while (!config->Loaded()) co_await base::NextFrame();
    }(config.get()));
    EXPECT_FALSE(Cached("FBConfigManifest.bin")) << "an empty answer changes nothing";
}

TEST_F(Loader, SpeaksEnglishUntilItHasThePlayersLanguage) {
    const auto hello = [&] { return config->GetTable<TextConfig>("FBTextConfig-DE").Get("HELLO")->Text; };
    language = SystemLanguage::German;
    Start();
    EXPECT_EQ(hello(), "Hello");
    EXPECT_TRUE(loader->GetExistingMetaConfigs().contains("FBTextConfig-DE"));
    // English texts fill in under the German name, but the hash stays empty, so they are not taken
    // for the German ones.
    EXPECT_EQ(Asked("FBTextConfig-DE"), "");
    Answer({{"FBTextConfig-DE", Sent("d1", TableBytes("FBTextConfig-DE", R"({"HELLO": {"Text": "Hallo"}})"))}});
    EXPECT_EQ(hello(), "Hallo");

    preferences->SetInt(LanguageHelper::CurrentLanguageKey, int(SystemLanguage::English));
    Run(loader->LoadTexts());
    Run(loader->WhenCopied());
    EXPECT_EQ(config->GetTable<TextConfig>("FBTextConfig-EN").Get("HELLO")->Text, "Hello");
}

TEST_F(Loader, ServesToolsWithoutAFrame) {
    support::ExpectError("key 'hash' not found");
    Launch();
    loader->Init();
    EXPECT_TRUE(config->Loaded());
    // Init loads without a frame and reports two tables; the boosters are copied into the cache
    // all the same. The second launch finds the cache filled and reports nothing.
    EXPECT_THAT(reports, ElementsAre("config_load_success/FBTextConfig-EN", "config_load_success/FBSystemConfig"));
    EXPECT_TRUE(Cached("BoosterConfig-b1.bin"));
    Launch();
    loader->Init();
    EXPECT_THAT(reports, IsEmpty());

    // Data comes as Base64 inside JSON here. A line break within it is accepted, text that is not
    // Base64 fails its table, and an entry without a hash is skipped; the good entry beside them
    // still loads.
    loader->OnConfigLoaded(base::ParseJson(R"({
        "LivesConfig": {"data": "CgoKAWESBcIJAhAH"},
        "OfferConfig": {"hash": "o2", "data": "not Base64!"},
        "BoosterConfig": {"hash": "b2", "data": "ChAKBGJvbWISCMoH\nBRIDQmln"}})"));
    EXPECT_THAT(reports,
                ElementsAre("config_load_fail/OfferConfig/corrupted_data", "config_load_success/BoosterConfig"));
    EXPECT_TRUE(config->Get<LivesConfig>().empty()) << "it came without a hash";
    Start();
    EXPECT_EQ(Bomb(), "Big");
}

TEST_F(Loader, ToolsOpenFoldersOfTheOlderKind) {
    // The older manifest is written with Encode under another file name. It lists the shipped
    // boosters and one table whose file does not exist, which ends up with an empty hash.
    PBConfig::ConfigsManifest older{"1.0.0", {}, 1};
    older.Metadata["BoosterConfig"] = PBConfig::ConfigMetadata{"b1"};
    older.Metadata["OfferConfig"] = PBConfig::ConfigMetadata{"gone"};
    base::WriteFile(folders.shipped / "ConfigManifest.bin", base::Encode(older));
    // The loader that Launch leaves is replaced by one whose folders are marked, with true, as the
    // older kind.
    const auto open = [&] {
        Launch();
        loader =
            std::make_shared<ConfigsLoader>(config, preferences, ConfigFolders{folders.shipped, folders.cache, true});
        loader->Init();
    };
    open();
    EXPECT_EQ(Bomb(), "Bomb");
    EXPECT_EQ(Asked("BoosterConfig"), "b1");
    EXPECT_EQ(Asked("OfferConfig"), "");
    EXPECT_TRUE(loader->GetExistingMetaConfigs().contains("RequiredFilesConfig"));
    EXPECT_FALSE(loader->GetExistingMetaConfigs().contains("FBSystemConfig"));
    EXPECT_TRUE(loader->GetInitialMetaConfigs().contains("FBTextConfig-DE"));

    loader->OnConfigLoaded(base::ParseJson(R"({
        "RequiredFilesConfig": {"hash": "r1", "data": "CgFhCgFi"},
        "BoosterConfig": {"hash": "b2", "data": "ChAKBGJvbWISCMoHBRIDQmln"}})"));
    // A hash that cannot be in a file name and data that is not Base64: both leave r1 in place, as
    // the next opening shows.
    for (const char* bad : {R"({"hash": "/../../r2", "data": "CgFj"})", R"({"hash": "r3", "data": "!"})"}) {
        support::ExpectError("RequiredFilesConfig");
        loader->OnConfigLoaded({{"RequiredFilesConfig", base::ParseJson(bad)}});
    }
    open();
    EXPECT_EQ(Bomb(), "Big");
    EXPECT_EQ(Asked("RequiredFilesConfig"), "r1");
    EXPECT_THAT(loader->GetRequiredFiles(), ElementsAre("a", "b"));
    // This table is stored as the Base64 text that came in, not as the bytes it stands for.
    EXPECT_EQ(Cached("RequiredFilesConfig-r1.bin"), "CgFhCgFi");
    EXPECT_FALSE(Cached("FBConfigManifest.bin"));
}

// --- The manifest ---

class Manifest : public Loader {
protected:
    // Needs a saved manifest in the cache, since the result of Cached is used unchecked.
    ConfigsManifest Saved() const {
        ConfigsManifest saved;
        ReadFlat(*Cached("FBConfigManifest.bin"), base::TypeOf<ConfigsManifest>(), &saved);
        return saved;
    }
    ConfigManifest Loaded() const {
        ConfigManifest manifest(folders);
        manifest.Load();
        return manifest;
    }
    // What a server has sent to a game with the shipped tables of now.
    void Send(ConfigsManifest sent) const {
        // SentOver ties a saved manifest to the shipped tables it was sent over; without it the
        // sent hashes do not count. Saving once has ConfigManifest fill it in for the tables of
        // now, and the test's own manifest takes it over.
        Loaded().Save();
        sent.SentOver = Saved().SentOver;
        Write(folders.cache, sent);
    }
};

TEST_F(Manifest, WhatWasSentCountsUnlessTheGameIsNewer) {
    // The game itself is 1.25.2 with code 273. Versions compare part by part as numbers, so
    // 1.25.10 beats 1.25.2 even with code 1; between equal versions the code decides, so 272
    // loses. Versions of one or five parts, with a letter, with a dot at the end or with a number
    // as big as 99999999999 are not accepted, and the shipped b1 stays.
    const struct {
        const char* version;
        int code;
        const char* hash;
    } cases[] = {
        {"1.25.2", 273, "saved"},     {"1.25.2", 274, "saved"}, {"1.25.2", 272, "b1"},
        {"1.25.10", 1, "saved"},      {"1.25.2.0", 1, "saved"}, {"1.25", 999, "b1"},
        {"1.25.1", 999, "b1"},        {"", 999, "b1"},          {"2", 999, "b1"},
        {"2.x", 999, "b1"},           {"2.0.", 999, "b1"},      {"2.0.0.0.0", 999, "b1"},
        {"99999999999.0", 999, "b1"},
    };
    for (const auto& [version, code, hash] : cases) {
        Send({version, {{"BoosterConfig", "saved"}}, code});
        EXPECT_EQ(Loaded().GetHash("BoosterConfig"), hash) << version << " " << code;
    }
}

TEST_F(Manifest, AnotherBuildBeginsWithItsOwnTables) {
    Send({"1.25.2", {{"LivesConfig", "sent"}}, 273});
    EXPECT_EQ(Loaded().GetHash("LivesConfig"), "sent");
    EXPECT_EQ(Loaded().GetHash("BoosterConfig"), "b1");
    // The version is unchanged, but another shipped hash makes it another build, and what was sent
    // over the old tables no longer counts, not even for LivesConfig.
    Ship("BoosterConfig", "b2", "{}");
    EXPECT_EQ(Loaded().GetHash("BoosterConfig"), "b2");
    EXPECT_NE(Loaded().GetHash("LivesConfig"), "sent");

    // Earlier games saved all that they had, and did not say over what it was sent.
    Write(folders.cache, {"1.25.2", {{"LivesConfig", "sent"}, {"BoosterConfig", "b1"}}, 273});
    EXPECT_EQ(Loaded().GetHash("BoosterConfig"), "b2");
}

TEST_F(Manifest, HoldsOnlyWhatWasSent) {
    support::ExpectError("Error when deserializing");
    Ship("LivesConfig", "fixed", "{}", ConfigManifest::Fixed);
    Ship("OfferConfig", "fixed", "{}", ConfigManifest::Fixed);
    // One of these three is kept: LivesConfig is fixed, and ../saved cannot be in a file name.
    // zebra stays, though it was not shipped.
    Send({"1.26", {{"LivesConfig", "saved"}, {"BoosterConfig", "../saved"}, {"zebra", "z"}}});
    ConfigManifest manifest = Loaded();
    EXPECT_EQ(manifest.GetHash("LivesConfig"), "fixed");
    manifest.UpdateHash("Added", "a");
    manifest.Save();

    const ConfigsManifest saved = Saved();
    std::vector<std::string> files;
    for (const auto& table : saved.Metadata) files.push_back(ConfigManifest::FileName(table.Uid, table.Hash));
    // Fixed and merely shipped tables are not saved. Added was put in last and still comes first,
    // as the list is in order of name.
    EXPECT_THAT(files, ElementsAre("Added-a.bin", "zebra-z.bin"));
    EXPECT_EQ(saved.Version, "1.25.2");
    EXPECT_EQ(saved.VersionCode, 273);

    base::WriteFile(folders.cache / "FBConfigManifest.bin", "damaged");
    manifest.Load();
    EXPECT_EQ(manifest.GetHash("BoosterConfig"), "b1");
    EXPECT_THAT(errors, ElementsAre(HasSubstr("Error when deserializing")));

    // A good saved manifest is put back first, so the missing shipped one alone is the reason for
    // the empty result.
    manifest.Save();
    std::filesystem::remove(folders.shipped / "FBConfigManifest.bin");
    manifest.Load();
    EXPECT_EQ(manifest.GetHash("BoosterConfig"), std::nullopt) << "the saved one does not count alone";
}

}  // namespace

}  // namespace Zelk
