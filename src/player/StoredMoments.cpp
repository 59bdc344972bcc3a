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
#include <ranges>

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

// Calls visit(moment, seconds): it lies at most so far ahead. A gift that lasts, and ends then, says so.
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
    const auto gift = [&](auto& end) { visit(end, secondsOfDay, true); };
    gift(player.InfiniteLifeEndTimestamp);
    if (player.Inventory) {
        for (auto& [booster, end] : player.Inventory->InfiniteBoostersTimeStamps) gift(end);
    }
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

// What the save notes lies on one line, the true time. If the clock leaps, forward by a day or more, that is time that
// has passed, unless the clock goes back: this takes back its latest leaps first. What was noted before them stays
// where it is until they are used up, and all else goes along. The way forward to where the clock has been does the
// reverse. So wherever the clock returns to, each moment lies as it lay there.
constexpr double differenceOfClocks = 600, leastLeap = secondsOfDay - differenceOfClocks;

// How much of the time since that moment the clock has leapt over.
double LeaptSince(const PBGame::PBPlayer& player, double moment, bool isGift = false) {
    double leapt = 0;
    for (const PBGame::PBClockLeap& leap : player.ClockLeaps | std::views::reverse) {
        // Where the clock has leapt from, a gift goes on that the leap had ended, and the next leap ends it again.
        const bool isTakenBack = std::abs(leapt + leap.By - player.ClockSetBackBy) < leastLeap;
        if (leap.At <= moment - (isGift && isTakenBack ? secondsOfDay : 0)) break;
        leapt += leap.By;
    }
    return leapt;
}

// How much of a jump is the clock's. The rest is time that has passed.
double ChangeOfClock(const PBGame::PBPlayer& player, double jump) {
    if (jump < 0) return jump < -leastLeap ? jump : 0;
    // Somebody may set it in steps, so a long one that is half of the way or more leads there, too.
    const auto leads = [jump](double way) {
        return jump > way - differenceOfClocks || (jump > leastLeap && jump >= way / 2);
    };
    double way = player.ClockSetBackBy;  // to the latest time that the clock has shown, then to before each leap
    for (const PBGame::PBClockLeap& leap : player.ClockLeaps | std::views::reverse) {
        if (leads(way)) break;
        way -= leap.By;
    }
    return leads(way) ? std::clamp(way, 0.0, jump) : 0;
}

// From now on the clock is right, and where it has been ahead no longer matters. Not while it is behind.
bool TryToSettle(PBGame::PBPlayer& player) {
    if (player.ClockSetBackBy > LeaptSince(player, 0)) return false;
    if (std::exchange(player.ClockSetBackBy, 0) > 0) player.ClockLeaps.clear();
    return true;
}

// Former releases knew only the last leap, and told by a number below 0 that it was not taken back.
void ReadFormerLeap(PBGame::PBPlayer& player) {
    if (player.ClockDoubtedSince == 0 || player.ClockSetBackBy == 0) return;
    player.ClockLeaps = {{std::exchange(player.ClockDoubtedSince, 0), std::abs(player.ClockSetBackBy)}};
    player.ClockSetBackBy = std::max(0.0, player.ClockSetBackBy);
}

template <class Number>
void Move(Number& moment, double seconds) {
    if (moment > 0) moment = Number(double(moment) + seconds);
}

void FollowJump(PBGame::PBPlayer& player, const IConfig& config, double now, double before) {
    const double jump = now - before;
    ReadFormerLeap(player);
    if (player.ClockDoubtedSince > 0 && std::abs(jump) > (base::Clock::HasDate() ? 0 : differenceOfClocks)) {
        const double since = std::exchange(player.ClockDoubtedSince, 0);
        const auto follow = [&](auto& moment, auto...) {
            if (double(moment) >= since) Move(moment, jump);
        };
        if (jump > 0) return EachMoment(player, config, follow);
    }

    const double change = ChangeOfClock(player, jump), setBackBy = player.ClockSetBackBy - change;
    const auto follow = [&](auto& moment, double, bool isGift = false) {
        const double leapt = LeaptSince(player, double(moment), isGift);
        Move(moment, std::max(0.0, player.ClockSetBackBy - leapt) - std::max(0.0, setBackBy - leapt));
    };
    if (change != 0) {
        EachMoment(player, config, follow);
        for (PBGame::PBClockLeap& leap : player.ClockLeaps) follow(leap.At, 0);
        player.ClockSetBackBy = setBackBy > differenceOfClocks ? setBackBy : 0;
    }

    constexpr size_t mostLeaps = 8;
    if (before <= 0 || jump - change < leastLeap || !TryToSettle(player)) return;
    player.ClockLeaps.push_back({now, jump - change});
    if (player.ClockLeaps.size() > mostLeaps) player.ClockLeaps.erase(player.ClockLeaps.begin());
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
    if (!base::Clock::HasDate() && record.ClockDoubtedSince == 0 && TryToSettle(record))
        record.ClockDoubtedSince = std::max(1.0, record.SaveTime);
}
GAME_HOOK(PlayerServicesMade, First, PutMomentsOfNewPlayerRight);

}  // namespace

void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before) {
    FollowJump(player, config, now, before);
    // Older saves may still have dates from an empty battery.
    const double earliest = firstRelease - player.ClockSetBackBy;
    EachMoment(player, config, [&](auto& moment, double seconds, auto...) {
        const auto value = double(moment);
        if (value > now + seconds || (0 < value && value < earliest))
            moment = std::decay_t<decltype(moment)>(now + std::clamp(value - before, 0.0, seconds));
    });
    for (auto& [type, newest] : player.LastAppliedGiftEntity) newest = std::min(newest, now * 1000);  // milliseconds
    if (player.InstallDate <= 0) player.InstallDate = now;  // the player reads in the passport since when he travels
}

}  // namespace Zelk
