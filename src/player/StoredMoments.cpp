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

double SecondsOf(base::Moment moment) { return std::chrono::duration<double>(moment.time_since_epoch()).count(); }
double Now() { return SecondsOf(base::Clock::ServerNow()); }

// Older saves may still have dates from an empty battery.
const double firstRelease = SecondsOf(base::Clock::FirstRelease);
bool IsBeforeRelease(double moment) { return 0 < moment && moment < firstRelease; }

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
        if (IsImpossible(double(end), seconds)) end = Number(now + seconds);
    }
    // … and that of a gift of endless hearts or tools, which lasts a day at most.
    void Gift(int64_t& end) const {
        if (IsImpossible(double(end), secondsOfDay))
            end = int64_t(now + std::clamp(double(end) - before, 0.0, secondsOfDay));
    }
    bool IsImpossible(double end, double seconds) const { return end > now + seconds || IsBeforeRelease(end); }
};

// Of the game itself, endless hearts and tools, offers and quests: when they began, or end.
void MoveWhatLasts(PBGame::PBPlayer& player, double since, double seconds) {
    const auto move = [&](auto& moment) {
        if (double(moment) >= since) moment = std::decay_t<decltype(moment)>(double(moment) + seconds);
    };
    move(player.InstallDate);
    move(player.InfiniteLifeEndTimestamp);
    if (player.Inventory) {
        for (auto& [booster, end] : player.Inventory->InfiniteBoostersTimeStamps) move(end);
    }
    for (auto& [uid, objective] : player.ObjectivesInProgress) move(objective.CreatedAt);
    // What is sold once asks whether it was bought since it came up, so these go together.
    if (player.PromotionData) {
        for (auto& [uid, start] : player.PromotionData->PromotionsActivationTime) move(start);
    }
    for (auto& purchase : player.IAPHistory) move(purchase.Timestamp);
}

// What lasts keeps what is left of it while the clock is wrong, and takes that along when it is right again.
void FollowJump(PBGame::PBPlayer& player, double now, double before) {
    constexpr double differenceOfClocks = 600;
    const double jump = now - before;
    double &since = player.ClockDoubtedSince, &setBackBy = player.ClockSetBackBy;
    if (jump < differenceOfClocks - secondsOfDay) {
        MoveWhatLasts(player, before, jump);
        since = now;
        setBackBy = -jump;
    } else if (since > 0 && setBackBy > 0 && jump > setBackBy - differenceOfClocks) {
        MoveWhatLasts(player, since, std::exchange(setBackBy, 0));
        since = 0;
    } else if (since > 0 && setBackBy == 0 && jump > (base::Clock::HasDate() ? 0 : differenceOfClocks)) {
        MoveWhatLasts(player, std::exchange(since, 0), jump);
    }
}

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
        constexpr double inaccuracy = 1;  // of the server's word
        if (now < before || now > before + inaccuracy) PutRight(before);
        if (now < before - inaccuracy && _context->Resolve<IPlayerManager>()->Player())
            RunGameHooks(GameMoment::ClockSetBack, *_context);
    }

    base::Ref<IContext> _context;
    double _lastTime = Now();
};
SERVICE(ClockWatcher).After("IWalletManager");

// The clock may have changed while the game was closed.
void PutMomentsOfNewPlayerRight(IContext& context) {
    const auto player = context.Resolve<IPlayerManager>()->Player();
    if (!player) return;
    PBGame::PBPlayer& record = player->PlayerDO();
    context.Resolve<ClockWatcher>()->PutRight(record.SaveTime);
    if (!base::Clock::HasDate() && record.ClockDoubtedSince == 0)
        record.ClockDoubtedSince = std::max(1.0, record.SaveTime);
}
GAME_HOOK(PlayerServicesMade, First, PutMomentsOfNewPlayerRight);

}  // namespace

void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before) {
    FollowJump(player, now, before);
    const Moments moments{now, before};
    moments.Gift(player.InfiniteLifeEndTimestamp);
    if (player.Inventory) {
        for (auto& [booster, end] : player.Inventory->InfiniteBoostersTimeStamps) moments.Gift(end);
    }

    // The player reads in the passport since when he travels, so there is always a date.
    if (player.InstallDate > now || player.InstallDate < firstRelease) player.InstallDate = now;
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
            if (IsBeforeRelease(purchase)) purchase = now;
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
