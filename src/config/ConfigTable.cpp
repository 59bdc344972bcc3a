#include "config/ConfigTable.h"

#include "base/Record.h"
#include "config/tables/Boosters.h"
#include "config/tables/Bundles.h"
#include "config/tables/City.h"
#include "config/tables/Collection.h"
#include "config/tables/Device.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Events.h"
#include "config/tables/Hud.h"
#include "config/tables/Levels.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/Quests.h"
#include "config/tables/Shop.h"
#include "config/tables/Social.h"
#include "config/tables/Store.h"
#include "config/tables/System.h"
#include "core/LanguageHelper.h"

#include <algorithm>

namespace Zelk {

namespace {

template <class T>
ConfigTable Table(const char* prefix, ConfigTable::Format format) {
    return {prefix + std::string(base::ClassOf<T>().Name()), format, &base::TypeOf<typename ConfigDict<T>::Rows>()};
}
template <class T>
ConfigTable Flat() {
    return Table<T>("FB", ConfigTable::Format::Flat);
}
template <class T>
ConfigTable Greedy(const char* prefix = "FB") {
    ConfigTable table = Table<T>(prefix, ConfigTable::Format::Flat);
    table.repeated = RepeatedRow::Skip;
    return table;
}
template <class T>
ConfigTable Proto() {
    return Table<T>("", ConfigTable::Format::Proto);
}

// An entry may name a row and bring none; readers need not think of that.
std::shared_ptr<void> WithoutHoles(const ConfigTable& table, std::shared_ptr<void> rows) {
    const base::Type& type = *table.rows;
    bool hasHoles = false;
    type.Each(rows.get(), [&](const void*, const void* row) { hasHoles |= !type.element->get(row); });
    if (!hasHoles) return rows;
    auto whole = table.MakeRows();
    type.Each(rows.get(), [&](const void* key, const void* row) {
        if (!type.element->get(row)) return;
        std::string uid = *static_cast<const std::string*>(key);
        base::Value copy(*type.element);
        type.element->copy(copy.At(), row);
        type.insert(whole.get(), &uid, copy.At());
    });
    return whole;
}

}  // namespace

std::shared_ptr<void> ConfigTable::MakeRows() const {
    auto made = std::make_shared<base::Value>(*rows);
    return {made, made->At()};
}

std::shared_ptr<void> ConfigTable::Read(std::string_view bytes) const {
    auto made = MakeRows();
    if (format == Format::Flat) {
        ReadFlat(bytes, *rows, made.get(), repeated);
    } else {
        base::Decode(bytes, *rows, made.get());
    }
    return WithoutHoles(*this, std::move(made));
}

std::string ConfigTable::Write(const void* value) const {
    return format == Format::Flat ? WriteFlat(*rows, value) : base::Encode(*rows, value);
}

const std::vector<ConfigTable>& ConfigTables() {
    // clang-format off
    static const std::vector<ConfigTable> tables = {
        Greedy<BundleIndexConfig>(),
        Greedy<SpriteAtlasIndexConfig>(),
        Greedy<BundleInfoConfig>(),
        Flat<IAPStoreMarketItemConfig>(),
        Proto<IAPCategoryConfig>(),
        Proto<IAPPromotionConfig>(),
        Proto<IAPStoreCategoryConfig>(),
        Proto<IAPStoreVirtualItemConfig>(),
        Proto<IAPStoreVirtualItemPackConfig>(),
        Proto<OfferConfig>(),
        Proto<ResourceExchangeConfig>(),
        Proto<MysteryBoxConfig>(),
        Proto<MysteryBoxMapConfig>(),
        Proto<ResourcesLocationConfig>(),
        Flat<LocationConfig>(),
        Proto<BoosterConfig>(),
        Proto<AnimatedDecorationConfig>(),
        Proto<HelpingHandsConfig>(),
        Proto<FeedbackConfig>(),
        Proto<ExpansionConfig>(),
        Proto<DistrictConfig>(),
        Proto<WonderConfig>(),
        Proto<DecorationConfig>(),
        Proto<LandmarkConfig>(),
        Proto<BuildingsShopCategoryConfig>(),
        Proto<HouseConfig>(),
        Proto<ShopConfig>(),
        Proto<CommunityConfig>(),
        Proto<CitySpawnDecorationConfig>(),
        Proto<WorldCityGlobalSettingsConfig>(),
        Proto<DialogsConfig>(),
        Proto<AnimationsConfig>(),
        Proto<PrebuildingConfig>(),
        Greedy<POIEntityConfig>(),
        Flat<GachaConfig>(),
        Flat<QuestConfig>(),
        Proto<QuestCategoryConfig>(),
        Flat<ProgressionLevelConfig>(),
        Flat<LevelViewConfig>(),
        Greedy<SlotMachineOutcomeConfig>(),
        Greedy<MechanicTargetingConfig>(),
        Proto<LeadLevelConfig>(),
        Proto<Match3AwardsConfig>(),
        Proto<Match3SpecialVoiceoversConfig>(),
        Proto<VideoCaptionConfig>(),
        Proto<LivesConfig>(),
        Proto<BoosterOfferConfig>(),
        Proto<HintSystemConfig>(),
        Proto<SuperBoostProgressConfig>(),
        Proto<SuperBoostConfig>(),
        Proto<GoalScoreConfig>(),
        Flat<LockItemConfig>(),
        Proto<ResourcesConfig>(),
        Flat<ScreenConfig>(),
        Flat<TransitionTipsConfig>(),
        Flat<AdsConfig>(),
        Proto<GiftsConfig>(),
        Proto<FakeUsersConfig>(),
        Proto<GiftPacksConfig>(),
        Proto<OurGamesConfig>(),
        Proto<OurNewsConfig>(),
        Proto<LocalNotificationsConfig>(),
        Flat<LocalPushNotificationsTimingConfig>(),
        Proto<PeopleConfig>(),
        Flat<GameUpdateConfig>(),
        Proto<DailyEventConfig>(),
        Proto<LevelNarrativeConfig>(),
        Proto<LevelBundleConfig>(),
        Greedy<MapPlaceableConfig>(),
        Proto<NarrativeDialogConfig>(),
        Proto<AudioMixerConfig>(),
        Proto<MapBackgroundMaskConfig>(),
        Proto<DeviceGradingConfig>(),
        Proto<AnimalsOnMapConfig>(),
        Proto<CountriesTiersConfig>(),
        Proto<FurryPalsConfig>(),
        Proto<FurryPalsMetaConfig>(),
        Proto<NotificationsMetaConfig>(),
        Proto<LevelAdsConfig>(),
        Flat<SystemConfig>(),
        Proto<LevelAssistWeightsConfig>(),
        Proto<GameEventConfig>(),
        Proto<GameEventMetaConfig>(),
        Proto<PassportConfig>(),
        Proto<CompetitionGameEventConfig>(),
        Proto<DailyTriviaConfig>(),
        Flat<NewsConfig>(),
        Proto<ArtSelfieConfig>(),
        Flat<ArtSelfieSubjectConfig>(),
        Proto<MiscConfig>(),
        Flat<UnifiedPromotionConfig>(),
        Proto<PackModalVisualOverrideConfig>(),
        Proto<IAPBasketConfig>(),
        Proto<TipJarConfig>(),
        Proto<StealsConfig>(),
        Proto<VIPProductsConfg>(),
        Flat<VIPProductsMetaConfg>(),
        Flat<ThemeConfig>(),
        Flat<ThemeMetaConfig>(),
        Proto<WeekendTourScheduleConfig>(),
        Flat<DefaultNamesConfig>(),
        Flat<SocialConfig>(),
        Proto<EndlessTreasureConfig>(),
        Proto<RaceGameEventConfig>(),
        Proto<RaceStageConfig>(),
        Proto<BattlePassConfig>(),
        Proto<RoyaleGameEventConfig>(),
        Proto<TeamCoopGameEventConfig>(),
        Flat<PlayerSkillConfig>(),
        Flat<IceBreakerConfig>(),
        Flat<WeeklyLeaderboardConfig>(),
        Flat<AdPlacementConfig>(),
        Flat<ButlerGiftConfig>(),
        Flat<AutoPopupPriorityConfig>(),
        Flat<HudAssetReferenceConfig>(),
        Flat<HudConfig>(),
        Greedy<CollectionSetConfig>(),
        Greedy<CollectionCardsConfig>(),
        Flat<AssistSystemConfig>(),
        Flat<TutorialConfig>(),
        Greedy<CollectionConfig>(),
        Flat<SceneTaskConfig>(),
        Flat<ScenesConfig>(),
    };
    // clang-format on
    return tables;
}

const std::vector<ConfigTable>& LocalConfigTables() {
    static const std::vector<ConfigTable> tables = {Greedy<BundleIndexConfig>("FBLocal"),
                                                    Greedy<BundleInfoConfig>("FBLocal"),
                                                    Greedy<SpriteAtlasIndexConfig>("FBLocal")};
    return tables;
}

std::optional<ConfigTable> FindConfigTable(std::string_view name) {
    static const auto byName = [] {
        base::OrderedMap<std::string, ConfigTable> tables;
        for (const ConfigTable& table : ConfigTables()) tables[table.name] = table;
        for (const ConfigTable& table : LocalConfigTables()) tables[table.name] = table;
        for (const auto& [language, code] : LanguageHelper::GetAGLanguages()) {
            ConfigTable texts = Greedy<TextConfig>();
            texts.name = LanguageHelper::GetTextConfigName(code);
            tables[texts.name] = texts;
        }
        return tables;
    }();
    const ConfigTable* table = byName.Find(name);
    return table ? std::optional(*table) : std::nullopt;
}

std::string GetKey(const std::type_info& row) {
    if (row == typeid(TextConfig)) return Flat<TextConfig>().name;
    auto found =
        std::ranges::find_if(ConfigTables(), [&](const ConfigTable& table) { return *table.Row().cpp == row; });
    return found == ConfigTables().end() ? "" : found->name;
}

}  // namespace Zelk
