#include "player/StoredMoments.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "config/IConfig.h"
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

// The start of 2026. A machine with an empty battery shows an earlier date until it has asked the network.
constexpr double firstRelease = 1767225600;

double Now() { return std::chrono::duration<double>(base::Clock::ServerNow().time_since_epoch()).count(); }

struct Moments {
    double now, lastSave;

    // What has happened, …
    template <class Number>
    void Past(Number& moment) const {
        Within(moment, 0);
    }
    void Past(std::vector<double>& moments) const {
        for (double& moment : moments) Past(moment);
    }
    void Past(PBGame::ByUid<double>& moments) const {
        for (auto& [uid, moment] : moments) Past(moment);
    }
    // … and the end of something that takes so many seconds.
    template <class Number>
    void Within(Number& end, double seconds) const {
        if (double(end) > now + seconds) end = Number(now + seconds);
    }
    // A gift of endless hearts or tools lasts a day at most. No more is left of it than when the game was last saved.
    template <class Number>
    void Gift(Number& end) const {
        if (double(end) > now + secondsOfDay) end = Number(now + std::clamp(double(end) - lastSave, 0.0, secondsOfDay));
    }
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

    void PutRight() const {
        const auto player = _context->Resolve<IPlayerManager>()->Player();
        if (player) PutFarMomentsRight(player->PlayerDO(), *_context->Resolve<IConfig>(), Now());
    }

private:
    void Watch() {
        const double now = Now(), before = std::exchange(_lastTime, now);
        if (now < before) PutRight();
        constexpr double inaccuracy = 1;  // of the server's word
        if (now < before - inaccuracy && _context->Resolve<IPlayerManager>()->Player())
            RunGameHooks(GameMoment::ClockSetBack, *_context);
    }

    base::Ref<IContext> _context;
    double _lastTime = 0;
};
SERVICE(ClockWatcher).After("IWalletManager");

void PutMomentsOfNewPlayerRight(IContext& context) { context.Resolve<ClockWatcher>()->PutRight(); }
GAME_HOOK(PlayerServicesMade, First, PutMomentsOfNewPlayerRight);

}  // namespace

void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now) {
    const Moments moments{now, player.SaveTime};
    // The player reads in the passport since when he travels, so a clock that is plainly wrong has no say in it.
    const bool isInstallDateWrong = player.InstallDate > now || player.InstallDate < firstRelease;
    if (isInstallDateWrong && now >= firstRelease) player.InstallDate = now;
    moments.Past(player.LastAskHelpTimestamp);
    moments.Past(player.LastNudgeTimestamp);
    moments.Past(player.LastTeamVsTeamNudges);
    moments.Past(player.LastRewardedMessageTimestamps);
    moments.Past(player.LastSeenMessageTimestamp);
    moments.Past(player.LastInteractionTimestamps);
    for (auto& [type, newest] : player.LastAppliedGiftEntity) newest = std::min(newest, now * 1000);  // milliseconds
    moments.Gift(player.InfiniteLifeEndTimestamp);
    if (player.PBTipJarData) moments.Past(player.PBTipJarData->LastSelectedTipJarTimestamp);
    if (player.FurryPalsData) moments.Past(player.FurryPalsData->AnimalDeliveryStartTimeUtc);
    // What is sold once asks whether it was bought since it came up, so these go back together.
    if (player.PromotionData) moments.Past(player.PromotionData->PromotionsActivationTime);
    for (auto& purchase : player.IAPHistory) moments.Past(purchase.Timestamp);
    for (auto& [uid, objective] : player.ObjectivesInProgress) moments.Past(objective.CreatedAt);
    for (auto& [uid, royale] : player.RoyaleEventStates) {
        if (royale) moments.Past(royale->LastRoundFinishTime);
    }

    const double longestFilmPause = std::max(LongestOf(config, &AdPlacementConfig::CooldownTime),
                                             LongestOf(config, &AdPlacementConfig::FailCooldownTime));
    for (auto& [placement, films] : player.AdData) moments.Within(films.CooldownEndTime, longestFilmPause);
    if (player.Gacha) {
        for (auto& [wheel, freeSpin] : player.Gacha->FreeRollAvailableTimestamp)
            moments.Within(freeSpin, LongestOf(config, &GachaConfig::FreeRollTimer));
    }
    if (player.POIRewardsData) {
        const double pause = std::max(secondsOfDay, LongestOf(config, &GiftsConfig::POIRewardCooldownSeconds));
        moments.Within(player.POIRewardsData->LikesCooldownEndTimestamp, pause);
        moments.Within(player.POIRewardsData->SharesCooldownEndTimestamp, pause);
    }
    if (player.Inventory) {
        for (auto& [booster, end] : player.Inventory->InfiniteBoostersTimeStamps) moments.Gift(end);
    }
    // Not its purchase, or a basket would lose as many days as the clock was wrong by for a moment.
    if (player.BasketData) moments.Past(player.BasketData->LastClaimTimestamp);
}

}  // namespace Zelk
