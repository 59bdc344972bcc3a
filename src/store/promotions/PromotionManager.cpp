/*
 * Builds the promotions from their table and decides which of them run. Everything meets in
 * Refresh, which ends, preloads and starts promotions, sets their badges and then tells its
 * listeners. It is called after a new table, on arrival at the episode screen, after a purchase,
 * when views have loaded and when actions are done. The list of active promotions is shared by all
 * these steps, and the time of each new start goes into the player's saved data.
 */
#include "store/promotions/PromotionManager.h"

#include "config/tables/Events.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/GameNotificationManager.h"
#include "player/IPlayerManager.h"
#include "player/IapPurchasedEvent.h"
#include "player/Player.h"
#include "player/profile/Profile.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalsController.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(PromotionManager);

// Late, since conditions may ask any feature.
static void SetUpPromotions(IContext& context) { context.Resolve<PromotionManager>()->SetupUnifiedPromotionConfig(); }
GAME_HOOK(PlayerServicesMade, Offers, SetUpPromotions);

// An offer that was over may run again.
static void RefreshPromotions(IContext& context) { context.Resolve<PromotionManager>()->Refresh(); }
GAME_HOOK(ClockSetBack, Offers, RefreshPromotions);

void PromotionManager::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<IConfig>()->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        // The tiers are read in the same method as the promotions, so a change of either table
        // builds all promotions anew.
        if (update.Has<UnifiedPromotionConfig>() || update.Has<CountriesTiersConfig>()) SetupUnifiedPromotionConfig();
    });
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this, [this](ScreenType screen, ScreensController*) {
        if (screen == ScreenType::EpisodeScreen) Refresh();
    });
    context.Resolve<IModalsManager>()->ModalShown.Add(this, &PromotionManager::ModalShownHandler);
    // Wherever it was bought, an offer must not stay on sale.
    context.Resolve<MessageDispatcher>()->AddListener<IapPurchasedEvent>(
        this, [this](const IapPurchasedEvent&) { RefreshSoon(); });
}

void PromotionManager::ReleaseByContext(IContext&) {
    // Refresh and ExecuteActions stop when they find no context, so a coroutine that wakes after
    // the release does no more work.
    _context = nullptr;
    _active.clear();
    _promotionsByCategories.clear();
}

Player& PromotionManager::CurrentPlayer() const { return *_context->Resolve<IPlayerManager>()->Player(); }
PBGame::PBPromotionData& PromotionManager::Data() const { return *CurrentPlayer().PlayerDO().PromotionData; }

std::shared_ptr<Promotion> PromotionManager::FindActive(std::string_view uid) const {
    const auto found = std::ranges::find(_active, uid, &Promotion::Uid);
    return found == _active.end() ? nullptr : *found;
}

PromotionManager::Promotions PromotionManager::GetActivePromotionsWithIap() const {
    Promotions withCard = _active;
    std::erase_if(withCard, [](const auto& promotion) { return !promotion->IsLoaded(PromotionPlace::Iap); });
    return withCard;
}

// --- The table ---

void PromotionManager::SetupUnifiedPromotionConfig() {
    if (!_context) return;
    const auto config = _context->Resolve<IConfig>();
    _countryTiers.Read(*config);
    // An empty table leaves the promotions already running as they are, since InitPromotions has
    // not yet cleared anything.
    if (config->Get<UnifiedPromotionConfig>().empty()) return base::LogError("UnifiedPromotionConfig is missing");
    InitPromotions();
    Refresh();
    // Told after the refresh, so that listeners find the new promotions already started.
    PromotionsInitialized.Guarded();
}

void PromotionManager::InitPromotions() {
    _active.clear();
    _promotionsByCategories.clear();
    _promotionsByUid.clear();
    // The new promotion objects have not been asked about preloading, so the next refresh must ask
    // them even if the level is the same.
    _lastLevelCheckedForBundles.clear();

    const auto rows = _context->Resolve<IConfig>()->Get<UnifiedPromotionConfig>();
    for (const auto& [key, row] : rows) {
        // Caught row by row: a bad row is logged and left out, and the rest still load. Of two
        // rows with one uid, the first keeps it.
        try {
            const auto promotion = std::make_shared<Promotion>(*_context, row);
            if (!_promotionsByUid.try_emplace(row->Uid, promotion).second) throw base::BadData("its uid is taken");
            if (!row->CategoryParams) throw base::BadData("it has no category");
            _promotionsByCategories[row->CategoryParams->Category].push_back(promotion);
        } catch (const std::exception& error) {
            BDebug::LogError(LogCat::General, "Exception while processing promotions key={} count={} message={}", key,
                             rows.size(), error.what());
        }
    }
    for (auto& [name, category] : _promotionsByCategories) {
        // False sorts before true, so those that run alone come first, then those that may run
        // together, each group by rising priority number. (false, 1), (false, 5), (true, 0) is a
        // sorted order. Equal ones keep the order of the table. StartPromotions relies on this.
        std::ranges::stable_sort(category, {}, [](const auto& promotion) {
            return std::pair(promotion->AllowMultipleWithinCategory(), promotion->Priority());
        });
    }
}

// --- Starting and ending ---

void PromotionManager::Refresh() {
    if (!_context) return;
    // Ending comes before starting, so a category whose lone promotion is over can start its next
    // one in the same refresh.
    EndPromotions();
    PreloadComingPromotions();
    for (const auto& [name, category] : _promotionsByCategories) StartPromotions(category);
    for (const auto& promotion : _active) LoadViews(promotion);
    ShowBadges();
    PromotionsRefreshed.Guarded();
}

base::Async<> PromotionManager::RefreshSoon() {
    // Several requests within a frame make one refresh in the next. The flag is cleared before
    // Refresh runs, so a request made during it is not lost but brings another.
    if (std::exchange(_isRefreshComing, true)) co_return;
    co_await base::NextFrame();
    _isRefreshComing = false;
    Refresh();
}

void PromotionManager::EndPromotions() {
    // Walks over a copy, because the loop erases from the list itself.
    for (const auto& promotion : Promotions(_active)) {
        if (!promotion->ShouldBeDeactivated()) continue;
        std::erase(_active, promotion);
        const std::string& badge = promotion->Row().Notification;
        // ShowBadges visits only active promotions, so the badge of one that has just ended must
        // be cleared here. It runs later in the same refresh and can set the badge again for
        // another promotion that shares it.
        if (!badge.empty()) _context->Resolve<GameNotificationManager>()->GetNamedNotifier(badge).ResetNotifier();
    }
}

void PromotionManager::PreloadComingPromotions() {
    const std::string& level = _context->Resolve<Profile>()->HighestPassedLevelId();
    // Stores the level and compares it with the former one in a single step, so all promotions are
    // asked only when the level has changed or the table is new.
    if (std::exchange(_lastLevelCheckedForBundles, level) == level) return;
    for (const auto& [uid, promotion] : _promotionsByUid) {
        if (promotion->ShouldPreloadBundles()) LoadViews(promotion);
    }
}

// One that runs alone in its category, or else all that may run together.
void PromotionManager::StartPromotions(const Promotions& category) {
    // A running promotion that wants its category for itself keeps all others in it from starting.
    for (const auto& promotion : category) {
        if (!promotion->AllowMultipleWithinCategory() && IsActive(promotion->Uid())) return;
    }
    for (const auto& promotion : category) {
        const std::string& uid = promotion->Uid();
        if (IsActive(uid) || !promotion->CanBeActivated()) continue;
        const bool wasActive = promotion->HasBegun();
        // The predicates are asked only after the reset call, so they judge the state it leaves.
        // If they refuse, no start is recorded here.
        if (!wasActive) promotion->ExecuteResetCall();
        if (!promotion->CanBeActivatedByPredicates()) continue;

        _active.push_back(promotion);
        if (!wasActive) {
            // Written only for a new start. One that had already begun keeps its first time, from
            // which the purchases made within it are reckoned.
            Data().PromotionsActivationTime[uid] = PromotionSchedule::Now();
            _context->Resolve<IPlayerManager>()->Save();
        }
        // With A and B that run alone and C that may run with others, a refused A and a started B
        // mean that C is not asked this time.
        if (!promotion->AllowMultipleWithinCategory()) return;
    }
}

void PromotionManager::ShowBadges() {
    for (const auto& promotion : _active) {
        if (promotion->Row().Notification.empty()) continue;
        auto& badge = _context->Resolve<GameNotificationManager>()->GetNamedNotifier(promotion->Row().Notification);
        promotion->CanAutoShow() ? badge.SetNotifier(1) : badge.ResetNotifier();
    }
}

// Views arrive after the refresh that has asked for them, and their icons should not wait for the next one.
base::Async<> PromotionManager::LoadViews(std::shared_ptr<Promotion> promotion) {
    const bool hasArrived = co_await promotion->PreloadBundles();
    // Refresh calls LoadViews again for each active promotion, so PreloadBundles must give true
    // only when something new has come; otherwise there would be a refresh every frame.
    if (hasArrived) RefreshSoon();
}

}  // namespace Zelk
