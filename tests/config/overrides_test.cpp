/*
 * Patches config tables with JSON and checks which rows the game reads afterwards. A patch goes in
 * through SetOverrides, for the backend or for LiveOps, or through
 * UpdateBrainCloudConfigOverrides, and can be read with Get once TriggerOnConfigUpdated has run.
 * Tests call Start before they use config, and Ship before Start where they need shipped rows of
 * their own. The backend's patches are also stored in the preferences, from where the next Start
 * takes them up.
 */
#include "Device.h"

#include "config/BundlesConfigUpdater.h"
#include "config/tables/Boosters.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"
#include "support/ExpectedErrors.h"

namespace Zelk {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using Source = ConfigOverrides::Source;

constexpr const char* key = "BC/Config_Overrides";

class Overrides : public Device {
protected:
    // The patches replace the backend's former set as a whole. Errors are cleared first, so that a
    // check afterwards sees only what this update has logged.
    void Override(ConfigOverrides::Patches patches) {
        errors.clear();
        config->UpdateBrainCloudConfigOverrides(patches);
        config->TriggerOnConfigUpdated();
    }
    std::string NameOf(const char* booster) const { return config->Get<BoosterConfig>(booster)->Name; }
};

TEST_F(Overrides, ChangeSingleRows) {
    Start();
    const auto saw = config->Get<BoosterConfig>("saw");
    // A row may be a JSON object or a text that holds one, as for new. The sources meet field by
    // field in bomb: the backend wins on Name, while Thumbnail comes from LiveOps because the
    // backend leaves it out.
    config->SetOverrides(Source::Backend,
                         {{"BoosterConfig", R"({"bomb": {"Name": "Backend"}, "new": "{\"Name\": \"New\"}"})"},
                          {"SystemConfig", R"({"default": {"MaxFriendsCount": 3}})"},
                          {"FBTextConfig-EN", R"({"HELLO": {"Text": "Hi"}})"}});
    config->SetOverrides(Source::LiveOps, {{"BoosterConfig", R"({"bomb": {"Name": "LiveOps", "Thumbnail": "icon"}})"}});
    EXPECT_EQ(NameOf("bomb"), "Bomb") << "not in the middle of a screen";
    config->TriggerOnConfigUpdated();
    EXPECT_EQ(NameOf("bomb"), "Backend");
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Thumbnail, "icon");
    EXPECT_EQ(NameOf("new"), "New");
    EXPECT_EQ(config->Get<BoosterConfig>("new")->Uid, "new");
    EXPECT_EQ(config->Get<BoosterConfig>("saw"), saw) << "the very same row";
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxFriendsCount, 3);
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxProgressionLevel, 50);
    EXPECT_EQ(config->Get<TextConfig>("HELLO")->Text, "Hi");

    // A table that arrives later is changed as well.
    Answer({{"BoosterConfig", Sent("b2", TableBytes("BoosterConfig", R"({"bomb": {"Description": "d"}})"))}});
    // The table that has just arrived gives bomb no Name, so this one can only come from the
    // patch.
    EXPECT_EQ(NameOf("bomb"), "Backend");
    EXPECT_EQ(config->Get<BoosterConfig>("bomb")->Description, "d");

    // Takes back the backend's patches only: the LiveOps name shows now, and the row new goes, as
    // nothing else had made it.
    Override({});
    EXPECT_EQ(NameOf("bomb"), "LiveOps");
    EXPECT_EQ(config->Get<BoosterConfig>("new"), nullptr);
}

TEST_F(Overrides, AreWrittenAfterTheSchemas) {
    Ship("FBProgressionLevelConfig", "p1", R"({"level1": {"Name": "1", "GoodTileKindGoalsFb": {"Blue": 9},
        "FileNames": ["a"], "SortOrder": 0.1234567}})");
    Ship("FBScenesConfig", "s1", R"({"kept": {"Dependencies": [["a", "b"], []]}})");
    Start();
    // Red replaces the shipped Blue instead of joining it, 20.0 fits a whole number, and null sets
    // a field back to its empty value. A field that the schema lacks, such as FieldOfTomorrow, is
    // skipped without an error, also in a nested object.
    Override({{"FBProgressionLevelConfig", R"({"level1": {"GoodTileKindGoalsFb": [{"Key": "Red", "Value": 3}],
                  "GoodTurns": 20.0, "Name": null, "FileNames": null, "FieldOfTomorrow": 1}})"},
              {"FBScenesConfig", R"({"kept": {}, "new": {"Dependencies": [{"Group": ["c", "d"]}]}})"},
              {"FBSystemConfig", R"({"default": {"AssistUidAfterIap": {"Levels": 2, "FieldOfTomorrow": 1}}})"}});
    EXPECT_THAT(errors, IsEmpty());
    const auto level = config->Get<ProgressionLevelConfig>("level1");
    EXPECT_THAT(level->GoodTileKindGoalsFb, ElementsAre(Pair("Red", 3)));
    EXPECT_EQ(level->GoodTurns, 20);
    EXPECT_EQ(level->Name, "");
    EXPECT_THAT(level->FileNames, IsEmpty());
    EXPECT_EQ(level->SortOrder, 0.1234567f);
    EXPECT_THAT(config->Get<ScenesConfig>("kept")->Dependencies, ElementsAre(ElementsAre("a", "b"), IsEmpty()));
    EXPECT_THAT(config->Get<ScenesConfig>("new")->Dependencies, ElementsAre(ElementsAre("c", "d")));
    EXPECT_EQ(config->GetDefault<SystemConfig>()->AssistUidAfterIap->Levels, 2);
}

TEST_F(Overrides, ThatDoNotFitAreLogged) {
    support::ExpectError("Error while overriding config");
    support::ExpectError("Config Type was not found. class=Nothing");
    support::ExpectError("Config instance was not found. configName=LivesConfig");
    Start();
    // The error is a part of the one message expected, and an empty one means that nothing is
    // logged. A row is patched whole or not at all: the case with Half has a good Name but a bad
    // Thumbnail, so bomb must keep its old name.
    const struct {
        std::string table, patch, error;
    } cases[] = {
        {"BoosterConfig", " ", ""},
        {"BoosterConfig", "[1]", ""},
        {"BoosterConfig", "no JSON", "Error while overriding config. name=BoosterConfig error="},
        {"BoosterConfig", R"({"bomb": 1e999})", "Error while overriding config."},
        {"BoosterConfig", R"({"bomb": {"Name": "Half", "Thumbnail": 5}})", "Thumbnail: needs a text"},
        {"BoosterConfig", R"({"bomb": )" + std::string(100'000, '[') + std::string(100'000, ']') + "}", "too deeply"},
        {"FBNothing", "{}", "Config Type was not found. class=Nothing"},
        {"LivesConfig", "{}", "Config instance was not found. configName=LivesConfig"},
    };
    for (const auto& [table, patch, error] : cases) {
        Override({{table, patch}});
        EXPECT_EQ(NameOf("bomb"), "Bomb");
        EXPECT_THAT(errors, testing::Conditional(error.empty(), IsEmpty(), ElementsAre(HasSubstr(error))));
    }
    // Rows are patched in order up to the first bad one: bomb changes, and saw, which follows the
    // 5, does not. The next table is still patched.
    Override({{"BoosterConfig", R"({"bomb": {"Name": "Before"}, "bad": 5, "saw": {"Name": "After"}})"},
              {"SystemConfig", R"({"default": {"MaxFriendsCount": 3}})"}});
    EXPECT_EQ(NameOf("bomb"), "Before");
    EXPECT_EQ(NameOf("saw"), "Saw");
    EXPECT_EQ(config->GetDefault<SystemConfig>()->MaxFriendsCount, 3);
}

TEST_F(Overrides, OfTheBackendOutliveTheGame) {
    support::ExpectError("the stored overrides are no use");
    const ConfigOverrides::Patches patches = {{"BoosterConfig", R"({"bomb":{"Name":"Kept"}})"}};
    Start();
    Override(patches);
    EXPECT_EQ(preferences->GetString(key), R"({"BoosterConfig":"{\"bomb\":{\"Name\":\"Kept\"}}"})");
    Start();
    EXPECT_EQ(NameOf("bomb"), "Kept");

    // Spends any update that is still pending from the start, so that only Override could raise
    // the count.
    config->TriggerOnConfigUpdated();
    int updates = 0;
    config->OnConfigUpdated.Add([&](const ConfigUpdate&) { updates++; });
    Override(patches);
    EXPECT_EQ(updates, 0) << "the next login brings nothing new";

    // Cut JSON, a list instead of an object, and a number out of range: each is dropped from the
    // preferences, so that the next start does not meet it again.
    for (const char* damaged : {"{ cut", "[]", "1e999"}) {
        preferences->SetString(key, damaged);
        Start();
        EXPECT_EQ(NameOf("bomb"), "Bomb");
        EXPECT_EQ(errors.size(), 1u);
        EXPECT_FALSE(preferences->HasKey(key));
    }
}

// One object plays both services and writes to one text, so that the order of the calls between
// them shows.
struct Providers : base::Service, IBundleInfoProvider, ISpriteAtlasInfoProvider {
    void MergeConfigs(ConfigDict<BundleIndexConfig>, ConfigDict<BundleInfoConfig> bundles) override {
        calls += "bundles" + std::to_string(bundles.size());
    }
    void MergeConfig(ConfigDict<SpriteAtlasIndexConfig> atlases) override {
        calls += " atlases" + std::to_string(atlases.size());
    }
    std::string calls;
};

TEST_F(Overrides, AndNewTablesReachThoseWhoKnowTheBundles) {
    Start();
    const auto providers = std::make_shared<Providers>();
    context->AddServiceToRegister<IBundleInfoProvider>(providers);
    context->AddServiceToRegister<ISpriteAtlasInfoProvider>(providers);
    context->RegisterContext();
    const auto updater = std::make_shared<BundlesConfigUpdater>();
    updater->Initialize(*context);
    updater->OnMerged.Add([&] { providers->calls += " restart"; });
    // Initializing twice must not subscribe twice: each update below still gives a single round of
    // calls.
    updater->Initialize(*context);
    providers->calls.clear();

    Override({{"BoosterConfig", R"({"bomb": {}})"}});
    EXPECT_EQ(providers->calls, "");
    // A change to either table hands over both, with restart last. There are no bundle rows yet,
    // hence bundles0, and the patched row ui makes atlases1.
    Override({{"SpriteAtlasIndexConfig", R"({"ui": {}})"}});
    EXPECT_EQ(std::exchange(providers->calls, ""), "bundles0 atlases1 restart");
    Answer({{"FBBundleInfoConfig", Sent("i2", TableBytes("FBBundleInfoConfig", R"({"city": {}})"))}});
    config->TriggerOnConfigUpdated();
    EXPECT_EQ(providers->calls, "bundles1 atlases1 restart");
}

}  // namespace

}  // namespace Zelk
