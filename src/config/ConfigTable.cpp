/*
 * Describes the tables of the configuration and turns their bytes into rows and back. Each
 * description comes from the catalog's registry, found by the name of the row type, and the lists
 * made of them are built once, at the first call, and then handed out by reference. Reading starts
 * from empty rows, fills them with the reader for the table's format and then drops entries
 * without a row. Names lead to tables through an index that joins the server's tables, the local
 * ones and one text table per language; the way back goes from the C++ type of a row to a name.
 */
#include "config/ConfigTable.h"

#include "base/Record.h"
#include "config/catalog/Catalog.h"
#include "core/text/LanguageHelper.h"

#include <algorithm>

namespace Zelk {

namespace {

// The argument is the name of a row type, which may differ from the name of the table that comes
// back. The callers fill static variables with this, so after a throw the variable stays unset and
// the next call tries again.
ConfigTable TableOfRows(std::string_view row) {
    const auto* entry = base::Registry<CatalogEntry>::Find(row);
    if (!entry) throw base::BadCall("config/catalog does not tell of " + std::string(row));
    return entry->make();
}

// Keeps the order of the names, which for ConfigTables() is the order of loading.
std::vector<ConfigTable> TablesOfRows(std::initializer_list<std::string_view> rows) {
    std::vector<ConfigTable> tables;
    for (const std::string_view row : rows) tables.push_back(TableOfRows(row));
    return tables;
}

// An entry may name a row and bring none; readers need not think of that.
std::shared_ptr<void> WithoutHoles(const ConfigTable& table, std::shared_ptr<void> rows) {
    // Two passes: the first only looks, so that a table without holes, the usual case, goes back
    // as it is and costs no copying.
    const base::Type& type = *table.rows;
    bool hasHoles = false;
    type.Each(rows.get(), [&](const void*, const void* row) { hasHoles |= !type.element->get(row); });
    if (!hasHoles) return rows;
    auto whole = table.MakeRows();
    type.Each(rows.get(), [&](const void* key, const void* row) {
        if (!type.element->get(row)) return;
        // Key and element are copied before the insert, so the rows that are being walked stay as
        // they are, whatever insert does with its arguments.
        std::string uid = *static_cast<const std::string*>(key);
        base::Value copy(*type.element);
        type.element->copy(copy.At(), row);
        type.insert(whole.get(), &uid, copy.At());
    });
    return whole;
}

}  // namespace

std::shared_ptr<void> ConfigTable::MakeRows() const {
    // The pointer that is returned shares ownership of the whole base::Value but points at the
    // rows inside it. The last owner thus destroys the Value, which knows the type, although
    // callers hold a mere pointer to void.
    auto made = std::make_shared<base::Value>(*rows);
    return {made, made->At()};
}

std::shared_ptr<void> ConfigTable::Read(std::string_view bytes) const {
    // The rows are filled in place and leave this method only when complete: if a reader throws,
    // the half-filled ones die here. The rule for repeated rows applies to the Flat format alone.
    auto made = MakeRows();
    if (format == Format::Flat) {
        ReadFlat(bytes, *rows, made.get(), repeated);
    } else {
        base::Decode(bytes, *rows, made.get());
    }
    return WithoutHoles(*this, std::move(made));
}

// The pointer must lead to rows of this table's own type, as MakeRows() creates them; a pointer to
// void cannot be checked. The parameter is called value because rows is the member that describes
// the type.
std::string ConfigTable::Write(const void* value) const {
    return format == Format::Flat ? WriteFlat(*rows, value) : base::Encode(*rows, value);
}

// These are names of row types, each of which needs an entry in the catalog: one that is missing
// makes the first call throw. Moving a line changes when its table is loaded and reported.
const std::vector<ConfigTable>& ConfigTables() {
    // clang-format off
    static const std::vector<ConfigTable> tables = TablesOfRows({
        "BundleIndexConfig",
        "SpriteAtlasIndexConfig",
        "BundleInfoConfig",
        "IAPStoreMarketItemConfig",
        "IAPCategoryConfig",
        "IAPPromotionConfig",
        "IAPStoreCategoryConfig",
        "IAPStoreVirtualItemConfig",
        "IAPStoreVirtualItemPackConfig",
        "OfferConfig",
        "ResourceExchangeConfig",
        "MysteryBoxConfig",
        "MysteryBoxMapConfig",
        "ResourcesLocationConfig",
        "LocationConfig",
        "BoosterConfig",
        "AnimatedDecorationConfig",
        "HelpingHandsConfig",
        "FeedbackConfig",
        "ExpansionConfig",
        "DistrictConfig",
        "WonderConfig",
        "DecorationConfig",
        "LandmarkConfig",
        "BuildingsShopCategoryConfig",
        "HouseConfig",
        "ShopConfig",
        "CommunityConfig",
        "CitySpawnDecorationConfig",
        "WorldCityGlobalSettingsConfig",
        "DialogsConfig",
        "AnimationsConfig",
        "PrebuildingConfig",
        "POIEntityConfig",
        "GachaConfig",
        "QuestConfig",
        "QuestCategoryConfig",
        "ProgressionLevelConfig",
        "LevelViewConfig",
        "SlotMachineOutcomeConfig",
        "MechanicTargetingConfig",
        "LeadLevelConfig",
        "Match3AwardsConfig",
        "Match3SpecialVoiceoversConfig",
        "VideoCaptionConfig",
        "LivesConfig",
        "BoosterOfferConfig",
        "HintSystemConfig",
        "SuperBoostProgressConfig",
        "SuperBoostConfig",
        "GoalScoreConfig",
        "LockItemConfig",
        "ResourcesConfig",
        "ScreenConfig",
        "TransitionTipsConfig",
        "AdsConfig",
        "GiftsConfig",
        "FakeUsersConfig",
        "GiftPacksConfig",
        "OurGamesConfig",
        "OurNewsConfig",
        "LocalNotificationsConfig",
        "LocalPushNotificationsTimingConfig",
        "PeopleConfig",
        "GameUpdateConfig",
        "DailyEventConfig",
        "LevelNarrativeConfig",
        "LevelBundleConfig",
        "MapPlaceableConfig",
        "NarrativeDialogConfig",
        "AudioMixerConfig",
        "MapBackgroundMaskConfig",
        "DeviceGradingConfig",
        "AnimalsOnMapConfig",
        "CountriesTiersConfig",
        "FurryPalsConfig",
        "FurryPalsMetaConfig",
        "NotificationsMetaConfig",
        "LevelAdsConfig",
        "SystemConfig",
        "LevelAssistWeightsConfig",
        "GameEventConfig",
        "GameEventMetaConfig",
        "PassportConfig",
        "CompetitionGameEventConfig",
        "DailyTriviaConfig",
        "NewsConfig",
        "ArtSelfieConfig",
        "ArtSelfieSubjectConfig",
        "MiscConfig",
        "UnifiedPromotionConfig",
        "PackModalVisualOverrideConfig",
        "IAPBasketConfig",
        "TipJarConfig",
        "StealsConfig",
        "VIPProductsConfg",
        "VIPProductsMetaConfg",
        "ThemeConfig",
        "ThemeMetaConfig",
        "WeekendTourScheduleConfig",
        "DefaultNamesConfig",
        "SocialConfig",
        "EndlessTreasureConfig",
        "RaceGameEventConfig",
        "RaceStageConfig",
        "BattlePassConfig",
        "RoyaleGameEventConfig",
        "TeamCoopGameEventConfig",
        "PlayerSkillConfig",
        "IceBreakerConfig",
        "WeeklyLeaderboardConfig",
        "AdPlacementConfig",
        "ButlerGiftConfig",
        "AutoPopupPriorityConfig",
        "HudAssetReferenceConfig",
        "HudConfig",
        "CollectionSetConfig",
        "CollectionCardsConfig",
        "AssistSystemConfig",
        "TutorialConfig",
        "CollectionConfig",
        "SceneTaskConfig",
        "ScenesConfig",
        "POIContentConfig",
        "POILocationConfig",
        "POITextConfig",
        "BehaviorConfig",
        "SpawnConfig",
        "SpawnDecorationConfig",
    });
    // clang-format on
    return tables;
}

const std::vector<ConfigTable>& LocalConfigTables() {
    static const std::vector<ConfigTable> tables = [] {
        auto local = TablesOfRows({"BundleIndexConfig", "BundleInfoConfig", "SpriteAtlasIndexConfig"});
        // The word goes behind the first two letters, so "FBBundleIndexConfig" would become
        // "FBLocalBundleIndexConfig". This counts on names that begin with the two letters of the
        // "FB" prefix.
        for (ConfigTable& table : local) table.name.insert(2, "Local");
        return local;
    }();
    return tables;
}

std::optional<ConfigTable> FindConfigTable(std::string_view name) {
    // Built once, with the full name as key, so a lookup needs the exact name, prefix included.
    // All languages share the row type TextConfig and differ in the name alone.
    static const auto byName = [] {
        base::OrderedMap<std::string, ConfigTable> tables;
        for (const ConfigTable& table : ConfigTables()) tables[table.name] = table;
        for (const ConfigTable& table : LocalConfigTables()) tables[table.name] = table;
        for (const auto& [language, code] : LanguageHelper::GetAGLanguages()) {
            ConfigTable texts = TableOfRows("TextConfig");
            texts.name = LanguageHelper::GetTextConfigName(code);
            tables[texts.name] = texts;
        }
        return tables;
    }();
    const ConfigTable* table = byName.Find(name);
    // The caller gets a copy and may change it without touching the index.
    return table ? std::optional(*table) : std::nullopt;
}

std::string GetKey(const std::type_info& row) {
    // The texts are not among ConfigTables(), so they are compared first. The name is then the
    // catalog's own, without a language.
    static const ConfigTable texts = TableOfRows("TextConfig");
    if (row == *texts.Row().cpp) return texts.name;
    // The local tables have the same row types as three of these and are not searched, so for such
    // rows the name is the one without "Local".
    auto found =
        std::ranges::find_if(ConfigTables(), [&](const ConfigTable& table) { return *table.Row().cpp == row; });
    return found == ConfigTables().end() ? "" : found->name;
}

}  // namespace Zelk
