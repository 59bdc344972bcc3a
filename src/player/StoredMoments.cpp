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

const double firstRelease = SecondsOf(base::Clock::FirstRelease);

template <class Row>
double LongestOf(const IConfig& config, int Row::*seconds) {
    int longest = 0;
    for (const auto& [uid, row] : config.Get<Row>()) longest = std::max(longest, (*row).*seconds);
    return longest;
}

template <class Visit>
void EachGift(PBGame::PBPlayer& player, const Visit& visit) {
    visit(player.InfiniteLifeEndTimestamp);
    if (!player.Inventory) return;
    for (auto& [booster, end] : player.Inventory->InfiniteBoostersTimeStamps) visit(end);
}

// Calls visit(moment, seconds): it lies at most so far ahead.
template <class Visit>
void EachMoment(PBGame::PBPlayer& player, const IConfig& config, const Visit& visit) {
    // What has happened, …
    const auto past = [&](auto& moment) { visit(moment, 0); };
    past(player.InstallDate);
    past(player.LastAskHelpTimestamp);
    past(player.LastNudgeTimestamp);
    std::ranges::for_each(player.LastTeamVsTeamNudges, past);
    std::ranges::for_each(player.LastRewardedMessageTimestamps, past);
    past(player.LastSeenMessageTimestamp);
    for (auto& [system, moment] : player.LastInteractionTimestamps) past(moment);
    if (player.PBTipJarData) past(player.PBTipJarData->LastSelectedTipJarTimestamp);
    if (player.FurryPalsData) {
        past(player.FurryPalsData->AnimalDeliveryStartTimeUtc);
        past(player.FurryPalsData->LastReminderUtcTime);
    }
    // What is sold once asks whether it was bought since it came up, so these go together.
    if (player.PromotionData) {
        for (auto& [uid, start] : player.PromotionData->PromotionsActivationTime) past(start);
    }
    for (auto& purchase : player.IAPHistory) past(purchase.Timestamp);
    for (auto& [uid, objective] : player.ObjectivesInProgress) past(objective.CreatedAt);
    for (auto& [uid, wonder] : player.Placeables) past(wonder.ConstructionEndTime);
    for (auto& stamp : player.PassportGameEventRecords) std::ranges::for_each(stamp.PassedTimestamps, past);
    for (auto& [uid, royale] : player.RoyaleEventStates) {
        if (royale) past(royale->LastRoundFinishTime);
    }
    if (player.BasketData) {
        for (auto& [uid, claim] : player.BasketData->LastClaimTimestamp) past(claim);
        // A basket lasts for whole days, and would lose one by a clock that is behind for a moment.
        for (auto& [uid, purchase] : player.BasketData->LastPurchaseTimestamp) visit(purchase, secondsOfDay);
    }

    // … and the end of what takes a while.
    EachGift(player, [&](auto& end) { visit(end, secondsOfDay); });
    visit(player.NextLifeTimestamp, LongestOf(config, &LivesConfig::LifeRefillDurationInSeconds));
    const double longestFilmPause = std::max(LongestOf(config, &AdPlacementConfig::CooldownTime),
                                             LongestOf(config, &AdPlacementConfig::FailCooldownTime));
    for (auto& [placement, films] : player.AdData) visit(films.CooldownEndTime, longestFilmPause);
    if (player.Gacha) {
        const double longestWait = LongestOf(config, &GachaConfig::FreeRollTimer);
        for (auto& [wheel, freeSpin] : player.Gacha->FreeRollAvailableTimestamp) visit(freeSpin, longestWait);
    }
    if (player.POIRewardsData) {
        const double pause = std::max(secondsOfDay, LongestOf(config, &GiftsConfig::POIRewardCooldownSeconds));
        visit(player.POIRewardsData->LikesCooldownEndTimestamp, pause);
        visit(player.POIRewardsData->SharesCooldownEndTimestamp, pause);
    }
}

// A day or more forward is time that has passed, until a jump back takes it back: then only what was noted since goes
// back as well. Any other jump back takes everything along, and as much forward brings it home.
void FollowJump(PBGame::PBPlayer& player, const IConfig& config, double now, double before) {
    constexpr double differenceOfClocks = 600, longJump = secondsOfDay - differenceOfClocks;
    const double jump = now - before;
    double &since = player.ClockDoubtedSince, &setBackBy = player.ClockSetBackBy;
    const auto move = [&](double from, double seconds) {
        EachMoment(player, config, [&](auto& moment, double) {
            if (moment > 0 && double(moment) >= from) moment = std::decay_t<decltype(moment)>(double(moment) + seconds);
        });
    };
    if (jump < -longJump) {
        const bool wasAhead = setBackBy < 0 && now > since + setBackBy - differenceOfClocks;
        bool givesBack = false;  // what the jump forward had ended: the next one ends it again
        EachGift(player, [&](auto end) { givesBack |= wasAhead && double(end) > now && double(end) < since; });
        const double from = wasAhead ? since : 0;
        move(from, jump);
        since = givesBack ? 0 : std::max(0.0, from + jump);
        setBackBy = givesBack ? 0 : std::max(0.0, setBackBy) - jump;
    } else if (setBackBy > 0 && jump > setBackBy - differenceOfClocks) {
        move(since, setBackBy);
        const bool isAheadAgain = since > 0;
        since = isAheadAgain ? since + setBackBy : 0;
        setBackBy = isAheadAgain ? -setBackBy : 0;
    } else if (since > 0 && setBackBy == 0 && jump > (base::Clock::HasDate() ? 0 : differenceOfClocks)) {
        move(std::exchange(since, 0), jump);
    } else if (before > 0 && jump > longJump && setBackBy <= 0) {
        since = now;
        setBackBy = -jump;
    }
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
    const bool isDoubted = record.ClockSetBackBy > 0 || (record.ClockSetBackBy == 0 && record.ClockDoubtedSince > 0);
    if (base::Clock::HasDate() || isDoubted) return;
    record.ClockDoubtedSince = std::max(1.0, record.SaveTime);
    record.ClockSetBackBy = 0;
}
GAME_HOOK(PlayerServicesMade, First, PutMomentsOfNewPlayerRight);

}  // namespace

void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before) {
    FollowJump(player, config, now, before);
    // Older saves may still have dates from an empty battery.
    const double earliest = firstRelease - std::max(0.0, player.ClockSetBackBy);
    EachMoment(player, config, [&](auto& moment, double seconds) {
        const auto value = double(moment);
        if (value > now + seconds || (0 < value && value < earliest))
            moment = std::decay_t<decltype(moment)>(now + std::clamp(value - before, 0.0, seconds));
    });
    for (auto& [type, newest] : player.LastAppliedGiftEntity) newest = std::min(newest, now * 1000);  // milliseconds
    if (player.InstallDate <= 0) player.InstallDate = now;  // the player reads in the passport since when he travels
}

}  // namespace Zelk
