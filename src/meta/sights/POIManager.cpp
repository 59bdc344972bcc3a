/*
 * Builds sights and locations from the config tables on demand, keeps the built sights in a cache,
 * and runs the badge for newly unlocked ones. GetEntity is the one place that fills _entitiesDict,
 * and GetLocation gathers a location's sights through it. The cache is emptied when a player's
 * services are made and when the sight or content table changes. Unlocked sights raise a count in
 * the player's data, which ShowNewSights puts on the badge once the way to the sights is open.
 */
#include "meta/sights/POIManager.h"

#include "config/tables/Map.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/GameNotificationManager.h"
#include "logic/locks/ILockManager.h"
#include "meta/locations/LevelLocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>

namespace Zelk {

SERVICE(POIManager, ICitySights);

// Cached sights go when a player's services are made, so that the next GetEntity builds them anew.
static void SetupSightsOfPlayer(IContext& context) { context.Resolve<POIManager>()->SetupPlayerState(); }
GAME_HOOK(PlayerServicesMade, Resources, SetupSightsOfPlayer);
static void ShowNewSightsOfPlayer(IContext& context) { context.Resolve<POIManager>()->ShowNewSights(); }
GAME_HOOK(PlayerServicesMade, Events, ShowNewSightsOfPlayer);

BADGE("POIUnlocked", "POINotifier");
BADGE("POINotifier", "ZereruvorevNotifier");

void POIManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        // Sights already handed out live on through their shared_ptr, while the next GetEntity
        // makes a new object for the same uid.
        if (update.Has<POIEntityConfig>() || update.Has<POIContentConfig>()) _entitiesDict.clear();
    });
    context.Resolve<MessageDispatcher>()->AddListener(this, &POIManager::OnUnlocked);
}

std::shared_ptr<POIEntity> POIManager::GetEntity(const std::string& entityUid) const {
    if (const auto* known = _entitiesDict.Find(entityUid)) return *known;
    const auto row = _config->Get<POIEntityConfig>(entityUid);
    if (!row) return nullptr;
    const auto entity = std::make_shared<POIEntity>(row, BuildRows(*row), *_context);
    entity->Setup();
    return _entitiesDict[entityUid] = entity;
}

// Rows count from 1 without gaps. After a gap each content has a row of its own, until the count has caught up.
POIContentRows POIManager::BuildRows(const POIEntityConfig& entity) const {
    std::vector<std::shared_ptr<const POIContentConfig>> records;
    for (const auto& [uid, record] : _config->Get<POIContentConfig>()) {
        if (record->PoiEntityUid == entity.Uid) records.push_back(record);
    }
    // By row, then by column; contents with the same place keep the order of the table.
    std::ranges::stable_sort(records, {}, [](const auto& record) { return std::pair(record->Row, record->Column); });

    POIContentRows rows;
    for (const auto& record : records) {
        auto content = POIContent::Create(*record, entity, *_context->Resolve<ILocalizationManager>());
        // Skipped before a row is opened for it, so no row is ever empty.
        if (!content) continue;
        // Records in rows 1, 1, 3, 3, 3 become three rows with two contents, one and two. The
        // first 3 opens row two, the second opens row three, and the last finds three rows and
        // joins. A record with a row below 1 is sorted before any row exists and is dropped.
        if (std::ssize(rows) < record->Row) rows.emplace_back();
        if (!rows.empty()) rows.back().push_back(std::move(*content));
    }
    return rows;
}

POILocation POIManager::GetLocation(const std::string& locationUid) const {
    const auto texts = _context->Resolve<ILocalizationManager>();
    POILocation location{locationUid, ""};
    if (const auto row = _config->Get<POILocationConfig>(locationUid)) {
        location.Name = texts->getLocalizedText(row->Name);
        if (const auto quote = _config->Get<POITextConfig>(row->TextUid)) {
            location.Citation = texts->getLocalizedText(quote->Citation);
            location.Author = texts->getLocalizedText(quote->Author);
        }
    } else if (const auto city = _config->Get<LocationConfig>(locationUid)) {
        location.Name = texts->getLocalizedText(city->LocationName);
    }

    std::vector<std::shared_ptr<const POIEntityConfig>> sights;
    for (const auto& [uid, sight] : _config->Get<POIEntityConfig>()) {
        if (sight->PoiLocationUid == locationUid) sights.push_back(sight);
    }
    std::ranges::stable_sort(sights, {}, &POIEntityConfig::SortOrder);
    // Goes through the cache, so a sight is the same object here as in other calls of GetEntity
    // until the cache is emptied. POIEntityScreen compares such pointers.
    for (const auto& sight : sights) location.AllEntities.push_back(GetEntity(sight->Uid));
    return location;
}

bool POIManager::IsPOIScreenMetaEnabled() const {
    return _context->Resolve<ILockManager>()->IsConfiguredAndOpen("zereruvorevmeta", LockItemType::Other);
}

static int& NewSights(const IContext& context) {
    return context.Resolve<IPlayerManager>()->Player()->PlayerDO().NotificationsDictionary["poi"];
}

void POIManager::OnUnlocked(const LockItemUnlockedEvent& unlocked) {
    const bool isSight = unlocked.LockItemType == LockItemType::POI;
    if (const auto sight = isSight ? _config->Get<POIEntityConfig>(unlocked.Uid) : nullptr) {
        // An event's city is not in the list to which the badge leads.
        const auto cities = _context->Resolve<LevelLocationManager>()->GetAccessibleLocations();
        // Adds nothing for a location that is not among the accessible ones.
        NewSights(*_context) += int(std::ranges::count(cities, sight->PoiLocationUid, &LocationConfig::Uid));
    }
    // Runs for other unlocks too, since one of them may have opened the way to the sights, and the
    // waiting count can then appear.
    ShowNewSights();
}

// They wait until there is a way to them.
void POIManager::ShowNewSights() const {
    // A closed way shows 0 but leaves the stored count alone.
    const int count = IsPOIScreenMetaEnabled() ? NewSights(*_context) : 0;
    _context->Resolve<GameNotificationManager>()->Leaf("POIUnlocked").SetNotifier(count);
}

void POIManager::ForgetNewSights() const {
    NewSights(*_context) = 0;
    ShowNewSights();
}

bool POIManager::AreAdsActive() const {
    return PlatformUtil::Facts().isPhone && !_context->Resolve<IPlayerManager>()->Player()->IsPayer() &&
           !_context->Resolve<ILockManager>()->IsLocked("poibanners", LockItemType::Ads);
}

bool POIManager::WasVisited(const std::string& entityUid) const {
    const auto entity = GetEntity(entityUid);
    return entity && entity->IsVisited();
}

void POIManager::ShowScreen(std::optional<POIScreenParameter> request) {
    // A change that is refused must leave no request behind.
    if (_context->Resolve<IScreensManager>()->IsTransitionInProgress()) return;
    // Pushed first, so that the request is in place before the screen is asked for.
    _context->Resolve<PoiParameterStack>()->PushTransition(std::move(request));
    _context->Resolve<IScreensBuilder>()->ShowScreen(ScreenType::POIScreen);
}

}  // namespace Zelk
