#include "player/StoredMoments.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"
#include "config/tables/Store.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

#include <algorithm>
#include <chrono>

namespace Zelk {

namespace {

constexpr double secondsOfDay = 86400;

double Now() { return std::chrono::duration<double>(base::Clock::ServerNow().time_since_epoch()).count(); }

struct Moments {
    double now, before;

    // What has happened, …
    template <class Number>
    void Past(Number& moment) const {
        End(moment, 0);
    }
    void Past(std::vector<double>& moments) const {
        for (double& moment : moments) Past(moment);
    }
    void Past(std::vector<int>& moments) const {
        for (int& moment : moments) Past(moment);
    }
    void Past(PBGame::ByUid<double>& moments) const {
        for (auto& [uid, moment] : moments) Past(moment);
    }
    // … the end of something that takes so many seconds …
    template <class Number>
    void End(Number& end, double seconds) const {
        if (IsBeforeRelease(double(end)) || double(end) > now + seconds) end = Number(now + seconds);
    }
    // … and that of a gift of endless hearts or tools, which lasts a day at most. What was left of it stays.
    template <class Number>
    void Gift(Number& end) const {
        if (IsBeforeRelease(double(end)) || double(end) > now + secondsOfDay)
            end = Number(now + std::clamp(double(end) - before, 0.0, secondsOfDay));
    }
    static bool IsBeforeRelease(double moment) { return 0 < moment && moment < FirstRelease; }
};

template <class Row>
double LongestOf(const IConfig& config, int Row::*seconds) {
    int longest = 0;
    for (const auto& [uid, row] : config.Get<Row>()) longest = std::max(longest, (*row).*seconds);
    return longest;
}

// Looks at the time in each frame, which costs less than to know everybody who may change it.
class ClockWatcher : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        base::Frame::Update.Add(this, &ClockWatcher::Watch);
    }
    void ReleaseByContext(IContext&) override { base::Frame::Update.Remove(this, &ClockWatcher::Watch); }

    void PutRight(double before) const {
        const auto player = _context->Resolve<IPlayerManager>()->Player();
        if (player) PutFarMomentsRight(player->PlayerDO(), *_context->Resolve<IConfig>(), Now(), before);
    }

private:
    void Watch() {
        const double now = Now(), before = std::exchange(_lastTime, now);
        const bool hasComeRight = 0 < before && before < FirstRelease && FirstRelease <= now;
        if (now < before || hasComeRight) PutRight(before);
        constexpr double inaccuracy = 1;  // of the server's word
        if ((now < before - inaccuracy || hasComeRight) && _context->Resolve<IPlayerManager>()->Player())
            RunGameHooks(GameMoment::ClockSetBack, *_context);
    }

    base::Ref<IContext> _context;
    double _lastTime = 0;
};
SERVICE(ClockWatcher).After("IWalletManager");

// The clock may have changed while the game was closed.
void PutMomentsOfNewPlayerRight(IContext& context) {
    const auto player = context.Resolve<IPlayerManager>()->Player();
    if (player) context.Resolve<ClockWatcher>()->PutRight(player->PlayerDO().SaveTime);
}
GAME_HOOK(PlayerServicesMade, First, PutMomentsOfNewPlayerRight);

}  // namespace

void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before) {
    const Moments moments{now, before};
    moments.Gift(player.InfiniteLifeEndTimestamp);
    if (player.Inventory) {
        for (auto& [booster, end] : player.Inventory->InfiniteBoostersTimeStamps) moments.Gift(end);
    }
    if (now < FirstRelease) return;  // it is no time to note

    // The player reads in the passport since when he travels, so there is always a date.
    if (player.InstallDate > now || player.InstallDate < FirstRelease) player.InstallDate = now;
    moments.Past(player.LastAskHelpTimestamp);
    moments.Past(player.LastNudgeTimestamp);
    moments.Past(player.LastTeamVsTeamNudges);
    moments.Past(player.LastRewardedMessageTimestamps);
    moments.Past(player.LastSeenMessageTimestamp);
    moments.Past(player.LastInteractionTimestamps);
    for (auto& [type, newest] : player.LastAppliedGiftEntity) newest = std::min(newest, now * 1000);  // milliseconds
    if (player.PBTipJarData) moments.Past(player.PBTipJarData->LastSelectedTipJarTimestamp);
    if (player.FurryPalsData) {
        moments.Past(player.FurryPalsData->AnimalDeliveryStartTimeUtc);
        moments.Past(player.FurryPalsData->LastReminderUtcTime);
    }
    // What is sold once asks whether it was bought since it came up, so these go back together.
    if (player.PromotionData) moments.Past(player.PromotionData->PromotionsActivationTime);
    for (auto& purchase : player.IAPHistory) moments.Past(purchase.Timestamp);
    if (player.BasketData) {
        moments.Past(player.BasketData->LastClaimTimestamp);
        // A basket that was bought ahead would lose as many days as the clock was wrong by for a moment.
        for (auto& [uid, purchase] : player.BasketData->LastPurchaseTimestamp) {
            if (Moments::IsBeforeRelease(purchase)) purchase = now;
        }
    }
    for (auto& [uid, objective] : player.ObjectivesInProgress) moments.Past(objective.CreatedAt);
    for (auto& [uid, wonder] : player.Placeables) moments.Past(wonder.ConstructionEndTime);
    for (auto& stamp : player.PassportGameEventRecords) moments.Past(stamp.PassedTimestamps);
    for (auto& [uid, royale] : player.RoyaleEventStates) {
        if (royale) moments.Past(royale->LastRoundFinishTime);
    }

    moments.End(player.NextLifeTimestamp, LongestOf(config, &LivesConfig::LifeRefillDurationInSeconds));
    const double longestFilmPause = std::max(LongestOf(config, &AdPlacementConfig::CooldownTime),
                                             LongestOf(config, &AdPlacementConfig::FailCooldownTime));
    for (auto& [placement, films] : player.AdData) moments.End(films.CooldownEndTime, longestFilmPause);
    if (player.Gacha) {
        for (auto& [wheel, freeSpin] : player.Gacha->FreeRollAvailableTimestamp)
            moments.End(freeSpin, LongestOf(config, &GachaConfig::FreeRollTimer));
    }
    if (player.POIRewardsData) {
        const double pause = std::max(secondsOfDay, LongestOf(config, &GiftsConfig::POIRewardCooldownSeconds));
        moments.End(player.POIRewardsData->LikesCooldownEndTimestamp, pause);
        moments.End(player.POIRewardsData->SharesCooldownEndTimestamp, pause);
    }
}

}  // namespace Zelk
