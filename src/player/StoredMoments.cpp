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
double LongestOf(const IConfig& config, int Row::* seconds) {
    int longest = 0;
    for (const auto& [uid, row] : config.Get<Row>()) longest = std::max(longest, (*row).*seconds);
    return longest;
}

// What is there again within a day anyway. Calls visit(moment, seconds): it lies at most so far ahead.
template <class Visit>
void EachShortWait(PBGame::PBPlayer& player, const IConfig& config, const Visit& visit) {
    visit(player.NextLifeTimestamp, LongestOf(config, &LivesConfig::LifeRefillDurationInSeconds));
    visit(player.LastAskHelpTimestamp, 0);
    if (player.PBTipJarData) visit(player.PBTipJarData->LastSelectedTipJarTimestamp, 0);
    for (auto& [uid, royale] : player.RoyaleEventStates) {
        if (royale) visit(royale->LastRoundFinishTime, 0);
    }
    const double longestFilmPause = std::max(LongestOf(config, &AdPlacementConfig::CooldownTime),
                                             LongestOf(config, &AdPlacementConfig::FailCooldownTime));
    for (auto& [placement, films] : player.AdData) visit(films.CooldownEndTime, longestFilmPause);
    if (player.Gacha) {
        const double longestWait = LongestOf(config, &GachaConfig::FreeRollTimer);
        for (auto& [wheel, freeSpin] : player.Gacha->FreeRollAvailableTimestamp) visit(freeSpin, longestWait);
    }
}

// All else, in the same way.
template <class Visit>
void EachMoment(PBGame::PBPlayer& player, const IConfig& config, const Visit& visit) {
    // What has happened, …
    const auto past = [&](auto& moment) { visit(moment, 0); };
    past(player.InstallDate);
    past(player.LastNudgeTimestamp);
    std::ranges::for_each(player.LastTeamVsTeamNudges, past);
    std::ranges::for_each(player.LastRewardedMessageTimestamps, past);
    past(player.LastSeenMessageTimestamp);
    for (auto& [system, moment] : player.LastInteractionTimestamps) past(moment);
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
    if (player.BasketData) {
        for (auto& [uid, claim] : player.BasketData->LastClaimTimestamp) past(claim);
        // A basket lasts for whole days, and would lose one by a clock that is behind for a moment.
        for (auto& [uid, purchase] : player.BasketData->LastPurchaseTimestamp) visit(purchase, secondsOfDay);
    }

    // … and the end of what takes a while.
    visit(player.InfiniteLifeEndTimestamp, secondsOfDay);
    if (player.Inventory) {
        for (auto& [booster, end] : player.Inventory->InfiniteBoostersTimeStamps) visit(end, secondsOfDay);
    }
    if (player.POIRewardsData) {
        const double pause = std::max(secondsOfDay, LongestOf(config, &GiftsConfig::POIRewardCooldownSeconds));
        visit(player.POIRewardsData->LikesCooldownEndTimestamp, pause);
        visit(player.POIRewardsData->SharesCooldownEndTimestamp, pause);
    }

    for (PBGame::PBClockLeap& leap : player.ClockLeaps) past(leap.At);  // last, since the others go by them
}

// What the save notes keeps its age, also while the clock is wrong:
//
// - The clock goes forward by a day or more. This is time that has passed, for all that we know, so nothing moves; but
//   the save notes the leap.
// - It goes back by a day or more. This takes back its latest leaps first: what was noted before them stays where it
//   is, and all else goes along.
// - It goes forward to where it has been. Everything lies there again as it did, but short waits are over: perhaps a
//   day has passed.
// - It moves by less than a day. Mostly that is a pause, so nothing moves.
constexpr double someMinutes = 600, leastLeap = secondsOfDay - someMinutes;  // which it takes to set the clock

double AtLeastADay(double seconds) { return seconds < leastLeap ? 0 : seconds; }

double LeaptSince(const PBGame::PBPlayer& player, double moment) {
    double leapt = 0;
    for (const PBGame::PBClockLeap& leap : player.ClockLeaps | std::views::reverse) {
        if (leap.At <= moment) break;
        leapt += leap.By;
    }
    return leapt;
}

template <class Number>
void Move(Number& moment, double seconds) {
    if (moment > 0) moment = Number(double(moment) + seconds);
}

// The clock is now so far from the latest time that it has shown.
void GoAlong(PBGame::PBPlayer& player, const IConfig& config, double setBackBy) {
    const auto follow = [&](auto& moment, double) {
        const double leapt = LeaptSince(player, double(moment));
        Move(moment, AtLeastADay(player.ClockSetBackBy - leapt) - AtLeastADay(setBackBy - leapt));
    };
    EachMoment(player, config, follow);
    player.ClockSetBackBy = AtLeastADay(setBackBy);
}

// As far as we know, so much time has passed.
void NoteLeap(PBGame::PBPlayer& player, double now, double jump) {
    constexpr size_t mostLeaps = 8;
    player.ClockLeaps.push_back({now, jump});
    if (player.ClockLeaps.size() > mostLeaps) player.ClockLeaps.erase(player.ClockLeaps.begin());
}

void GoForward(PBGame::PBPlayer& player, const IConfig& config, double now, double jump) {
    // The way to the latest time that the clock has shown, or else to before one of its leaps. Somebody may set it in
    // steps, so half of the way leads there, too.
    double way = player.ClockSetBackBy;
    auto leap = player.ClockLeaps.rbegin();
    for (; jump < way / 2; way -= (leap++)->By) {
        if (leap == player.ClockLeaps.rend()) return;                // it is still behind, and time has passed
        if (way < leap->By / 2) return NoteLeap(player, now, jump);  // or still ahead
    }
    way = std::clamp(way, 0.0, jump);
    GoAlong(player, config, player.ClockSetBackBy - way);
    if (jump - way < leastLeap) return;

    // It has gone on from there. So it is right, and the leaps that it has taken back were wrong.
    player.ClockLeaps.erase(leap.base(), player.ClockLeaps.end());
    player.ClockSetBackBy = 0;
    NoteLeap(player, now, jump - way);
}

// Former releases knew only the last leap, and told by a number below 0 that it was not taken back.
void ReadFormerLeap(PBGame::PBPlayer& player) {
    if (player.ClockDoubtedSince == 0 || player.ClockSetBackBy == 0) return;
    player.ClockLeaps = {{std::exchange(player.ClockDoubtedSince, 0), std::abs(player.ClockSetBackBy)}};
    player.ClockSetBackBy = std::max(0.0, player.ClockSetBackBy);
}

void FollowJump(PBGame::PBPlayer& player, const IConfig& config, double now, double before) {
    const double jump = now - before;
    ReadFormerLeap(player);
    if (player.ClockDoubtedSince > 0 && std::abs(jump) > (base::Clock::HasDate() ? 0 : someMinutes)) {
        // There is a date again, and what was noted without one comes along.
        const double since = std::exchange(player.ClockDoubtedSince, 0);
        const auto follow = [&](auto& moment, double) {
            if (double(moment) >= since) Move(moment, jump);
        };
        if (jump > 0) return EachMoment(player, config, follow);
    }
    if (jump <= -leastLeap) {
        EachShortWait(player, config, [&](auto& moment, double) { Move(moment, jump); });
        GoAlong(player, config, player.ClockSetBackBy - jump);
    }
    if (jump >= leastLeap && before > 0) GoForward(player, config, now, jump);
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
    if (!base::Clock::HasDate() && record.ClockDoubtedSince == 0 && record.ClockSetBackBy == 0)
        record.ClockDoubtedSince = std::max(1.0, record.SaveTime);
}
GAME_HOOK(PlayerServicesMade, First, PutMomentsOfNewPlayerRight);

}  // namespace

void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before) {
    FollowJump(player, config, now, before);
    const auto putRightFrom = [&](double earliest) {
        return [=](auto& moment, double seconds) {
            const auto value = double(moment);
            if (value > now + seconds || (0 < value && value < earliest))
                moment = std::decay_t<decltype(moment)>(now + std::clamp(value - before, 0.0, seconds));
        };
    };
    EachShortWait(player, config, putRightFrom(0));
    // Older saves may still have dates from an empty battery.
    EachMoment(player, config, putRightFrom(firstRelease - player.ClockSetBackBy));
    for (auto& [type, newest] : player.LastAppliedGiftEntity) newest = std::min(newest, now * 1000);  // milliseconds
    if (player.InstallDate <= 0) player.InstallDate = now;  // the player reads in the passport since when he travels
}

}  // namespace Zelk
