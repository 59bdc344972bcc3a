/*
 * Runs one timed jar at a time from the player's record, which holds the uid of the chosen jar and
 * the second at which it was chosen; the state is worked out from these two at each request and
 * not stored. Select starts the clock, DoTipJarAction pays out a full jar through Collect and
 * offers the next choice, and RefreshBadge runs after both changes and wakes itself while a jar
 * fills. Two values kept for the session help decide whether the store may open by itself.
 * InitializeByContext has to come first, as the rest works through _context.
 */
#include "store/tipjar/TipJarManager.h"

#include "base/Random.h"
#include "config/IConfig.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/context/Services.h"
#include "core/device/Preferences.h"
#include "core/time/TimeText.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/HudDoors.h"
#include "hud/popups/PopupLog.h"
#include "hud/rewards/IRewardPresenter.h"
#include "player/IAccountManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"
#include "store/widgets/WakeUp.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(TipJarManager);

constexpr const char* tipJarAutoPickUpIdentifier = "TIPJAR_AUTO";  // 0: on

void TipJarManager::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<ILocationManager>()->LevelPassed.Add(this, [this](std::shared_ptr<PBGame::LevelState>, bool) {
        // Levels passed while all jars are locked do not count towards
        // ShouldShowStoreAnnouncement.
        if (IsAnyUnlocked()) _levelsClearedOnSession++;
    });
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this,
                                                            [this](ScreenType, ScreensController*) { RefreshBadge(); });
}

PBGame::PBTipJarData& TipJarManager::Record() const {
    auto& record = _context->Resolve<IPlayerManager>()->Player()->PlayerDO().PBTipJarData;
    // The record is made at the first access, so even the const getters can add an empty one to
    // the player's data.
    return record ? *record : record.emplace();
}

void TipJarManager::RefreshBadge() {
    const TipJarState state = GetCurrentJarState();
    _context->Resolve<GameNotificationManager>()->Leaf("TipJar").SetNotifier(state == TipJarState::ReadyToClaim);
    // The earlier wake-up goes first, so that at most one is pending however often the screen
    // changes.
    _nextRefresh.Kill();
    if (state == TipJarState::InProgress)
        _nextRefresh = WakeUpWithin(GetRemainingTime(), this, &TipJarManager::RefreshBadge);
}

// --- The jars ---

std::vector<TipJar> TipJarManager::OrderedTipJars() const {
    std::vector<TipJar> jars;
    for (const auto& [uid, jar] : _context->Resolve<IConfig>()->Get<TipJarConfig>()) jars.push_back(jar);
    // False sorts before true, so an open jar with Order 5 comes before a locked one with Order 1.
    // Equal pairs keep the order of the config.
    std::ranges::stable_sort(jars, {}, [this](const TipJar& jar) { return std::pair(IsLocked(*jar), jar->Order); });
    return jars;
}

bool TipJarManager::IsLocked(const TipJarConfig& jar) const {
    return !jar.LockLevelUid.empty() && _context->Resolve<ILocationManager>()->GetLevelStage(jar.LockLevelUid) == 0;
}

bool TipJarManager::IsAnyUnlocked() const {
    const auto jars = OrderedTipJars();
    // The sort puts open jars first, so a locked front means that all are locked.
    return !jars.empty() && !IsLocked(*jars.front());
}

TipJar TipJarManager::CurrentJar() const {
    const std::string uid = Record().LastSelectedTipJar.value_or("");
    return uid.empty() ? nullptr : _context->Resolve<IConfig>()->Get<TipJarConfig>(uid);
}

double TipJarManager::SecondsToEnd(const TipJarConfig& jar) const {
    // With a timestamp of 1000 and 2 hours the end is at 8200: at 8000 this gives 200, at 8201 it
    // gives -1.
    return Record().LastSelectedTipJarTimestamp + double(jar.HoursDuration * 3600) - double(ServerSeconds());
}

TipJarState TipJarManager::GetCurrentJarState() const {
    const TipJar jar = CurrentJar();
    if (!jar) return TipJarState::Unselected;
    // At exactly 0 the jar still counts as filling; it is full only below that.
    return SecondsToEnd(*jar) < 0 ? TipJarState::ReadyToClaim : TipJarState::InProgress;
}

double TipJarManager::GetRemainingTime() const {
    const TipJar jar = CurrentJar();
    return jar ? std::max(0.0, SecondsToEnd(*jar)) : 0;
}

// --- Choosing and emptying ---

void TipJarManager::Select(const TipJarConfig& jar) {
    // A jar that is filling or full must be emptied first, or the new choice would overwrite it
    // and its reward would be lost.
    if (CurrentJar() || IsLocked(jar)) return;
    Analytics::LogEvent(TipJarEngagementEvent(jar.Uid));
    Record().LastSelectedTipJar = jar.Uid;
    Record().LastSelectedTipJarTimestamp = double(ServerSeconds());
    JustSelected = true;
    _context->Resolve<IPlayerManager>()->Save();
    RefreshBadge();
}

RewardDict TipJarManager::DrawReward(const TipJarConfig& jar, base::Random& random) {
    RewardDict reward;
    // Range values of 50 and 100 lead to Range(50, 101). A single value serves as both ends, and
    // an empty range gives no main reward.
    if (!jar.MainRewardRange.empty())
        reward[jar.MainRewardCurrency] = random.Range(jar.MainRewardRange.front(), jar.MainRewardRange.back() + 1);
    // With a chance of 0.25 a draw of 0.3 ends here with the main reward alone, while 0.2 goes on
    // to the extras.
    if (random.Range(0.0f, 1.0f) > jar.AdditionalRewardChance) return reward;

    float totalWeight = 0;
    for (const auto& extra : jar.AdditionalRewards) totalWeight += extra.Weight;
    // Picks one extra in proportion to its weight. With weights 1 and 3 a draw of 2.5 leaves 1.5
    // after the first and -1.5 after the second, so the second is taken; a draw of 0.5 already
    // stops at the first.
    float rest = random.Range(0.0f, totalWeight);
    for (const auto& extra : jar.AdditionalRewards) {
        rest -= extra.Weight;
        if (rest > 0) continue;
        // Adding matters when an extra pays in the main currency: 50 and 20 become 70 instead of
        // 20 replacing 50.
        for (const auto& [uid, amount] : extra.Reward) reward[uid] += amount;
        break;
    }
    return reward;
}

base::Async<bool> TipJarManager::Collect(const TipJarConfig& jar) {
    Transaction reward;
    reward.Earn(DrawReward(jar, base::Random::Shared())).AddTag(TransactionTag::TipJar);
    reward.SetAnalyticsData("tip_jar", jar.Uid, _context->Resolve<IAccountManager>()->Profile().HighestPassedLevelId());
    const Granted granted = _context->Resolve<Rewards>()->Grant(std::move(reward), [this] {
        // An empty uid is what CurrentJar reads as no jar. It is set within the grant, so the
        // RefreshBadge below finds the jar gone and takes the badge away.
        Record().LastSelectedTipJar = "";
        return true;
    });
    RefreshBadge();
    return _context->Resolve<IRewardPresenter>()->Show(granted, {.TitleText = "TIP_JAR_REWARD_TITLE",
                                                                 .SubtitleText = "TIP_JAR_REWARD_SUBTITLE",
                                                                 .AdPlacement = "double_tip_jar",
                                                                 .ViewOverride = RewardViewOverride{jar.Thumbnail},
                                                                 .Mode = ShowMode::Immediate});
}

base::Async<> TipJarManager::DoTipJarAction(bool autoPopup) {
    if (autoPopup) LogAutoPopup("tip_jar");
    if (GetCurrentJarState() == TipJarState::InProgress) co_return;
    // Set only past the check above, so a call while a jar is filling does not count as use. From
    // here on ShouldShowStoreAnnouncement stays false for this manager.
    _usedJarsBeforeInThisSession = true;
    // At home the choice waits in line behind the reward, so that no other window comes between the two.
    const ShowMode mode = _context->Resolve<IModalsBuilder>()->ModeFromHere();
    if (const TipJar full = CurrentJar()) {
        auto reward = Collect(*full);
        if (mode == ShowMode::Immediate) co_await reward;
        // The context may have gone during the wait, and the next window needs it.
        if (!_context) co_return;
    }
    auto selection = _context->Resolve<IModalsBuilder>()->Open<ModalsController>(
        {}, {.mode = mode, .tag = "Iap", .type = ModalsType::TipJarModal});
    co_await selection;  // and then the player is where he was before
}

// --- What opens by itself ---

bool TipJarManager::ShouldAutoPickUpWhenJarIsReady() const {
    return _context->Resolve<Preferences>()->GetInt(tipJarAutoPickUpIdentifier) == 0;
}

void TipJarManager::SetAutoPickUpWhenJarIsReady(bool isOn) {
    const auto preferences = _context->Resolve<Preferences>();
    // Any value but 0 reads as off in ShouldAutoPickUpWhenJarIsReady.
    preferences->SetInt(tipJarAutoPickUpIdentifier, isOn ? 0 : -1);
    preferences->Save();
}

bool TipJarManager::ShouldShowCollectAnnouncement() const {
    return GetCurrentJarState() == TipJarState::ReadyToClaim && ShouldAutoPickUpWhenJarIsReady() &&
           !_context->Resolve<IModalsManager>()->HasModalInQueue();
}

bool TipJarManager::ShouldShowStoreAnnouncement() const {
    // The tenth counted level is the first that lets the store open.
    return !CurrentJar() && !_usedJarsBeforeInThisSession &&
           _levelsClearedOnSession >= LevelsEndedToForciblyShowStoreModal;
}

base::Async<> TipJarManager::ShowRewardModal() {
    _context->Resolve<IStoreOpener>()->StartPurchasePath("tip_jar_reward");
    return DoTipJarAction(true);
}

base::Async<> TipJarManager::OpenStoreModal() {
    // Starts the count again, so another ten levels must be passed before the store can open by
    // itself once more.
    _levelsClearedOnSession = 0;
    LogAutoPopup("tip_jar");
    const base::Ref store(&_context->Resolve<IModalsBuilder>()->CreateModalView(ModalsType::Store));
    auto visit = VisitStore(*_context, {.purchasePath = "tip_jar", .itemUid = "tipjars"});
    co_await visit;
    // The view may no longer exist after the visit, and then false is logged.
    LogAutoPopupTap("tip_jar", store && store->ClosedIntentionally());
}

}  // namespace Zelk
