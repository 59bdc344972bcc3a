/*
 * Keeps two counts per ad placement in the player's save, watched videos and failed validations,
 * and asks the server whether a video was watched. Both counts go through Count, which adds to the
 * running window or opens a new one, and EndOfFullWindow, which tells when a full window ends.
 * They differ by key prefix, cap and window length. The cap checks write nothing, while the Record
 * methods save at once.
 */
#include "store/videos/AdCapManager.h"

#include "backend/forms/RPCFactory.h"
#include "core/context/Services.h"
#include "core/time/TimeText.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/ads/AdNetwork.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(AdCapManager);

static std::string WatchedKey(const AdPlacementConfig& placement) { return "AdWatched_" + placement.Uid; }
static std::string FailedKey(const AdPlacementConfig& placement) { return "AdValidateFailed_" + placement.Uid; }

void AdCapManager::InitializeByContext(IContext& context) {
    _context = &context;
    _playerManager = context.Resolve<IPlayerManager>();
}

int AdCapManager::CapOf(const AdPlacementConfig& placement) const {
    return _playerManager->Player()->IsPayer() ? placement.PayerCap : placement.NonPayerCap;
}

bool AdCapManager::IsWatchCapReached(const AdPlacementConfig& placement) const {
    // A cap below 1 closes the placement outright. It needs its own test, since with no window in
    // the save the end is 0, which would look like a free placement.
    return CapOf(placement) < 1 || GetWatchCapCooldownEnd(placement) > ServerSeconds();
}

int AdCapManager::GetWatchCapCooldownEnd(const AdPlacementConfig& placement) const {
    return EndOfFullWindow(WatchedKey(placement), CapOf(placement));
}

void AdCapManager::RecordWatchedAd(const AdPlacementConfig& placement) {
    Count(WatchedKey(placement), placement.CooldownTime);
}

bool AdCapManager::IsValidationCapReached(const AdPlacementConfig& placement) const {
    return placement.MaxFailedAttempts > 0 &&
           EndOfFullWindow(FailedKey(placement), placement.MaxFailedAttempts) > ServerSeconds();
}

void AdCapManager::RecordValidationFail(const AdPlacementConfig& placement) {
    Count(FailedKey(placement), placement.FailCooldownTime);
}

base::Async<std::optional<bool>> AdCapManager::IsAdRewardValidated(const AdPlacementConfig& placement,
                                                                   std::string film) {
    // A placement without a limit on failures skips the server, and its videos count as confirmed.
    if (placement.MaxFailedAttempts < 1) co_return true;
    const auto servers = _context->Find<IAdRewardServer>();
    const bool areTold = !servers || co_await servers->HaveHeardOfAllVideos();
    if (!areTold || !_context) co_return std::nullopt;
    auto asking = _context->Resolve<RPCService>()->Send(RPCFactory::ValidateAdWatched(film));
    const RPCResponse reply = co_await asking;
    if (!reply.Success || !reply.Result) co_return std::nullopt;
    // A reply without "watched" gives null here, which is not equal to true, so it is a refusal
    // and not a missing answer.
    co_return reply.Result->is_object() && reply.Result->value("watched", base::Json()) == true;
}

int AdCapManager::EndOfFullWindow(const std::string& key, int cap) const {
    PlayerAdData window;
    const bool isFull = _playerManager->Player()->TryGetAdCooldownState(key, window) && window.NumWatched >= cap;
    // The end may already lie in the past, so the cap checks compare it with the server's time.
    return isFull ? window.CooldownEndTime : 0;
}

void AdCapManager::Count(const std::string& key, int windowSeconds) {
    const auto player = _playerManager->Player();
    PlayerAdData window;
    player->TryGetAdCooldownState(key, window);
    // The end is fixed by the first video and later ones do not move it. With 600 seconds, a video
    // at 1000 opens a window until 1600; one at 1599 still adds to it, and one at 1600 starts
    // again from 0.
    if (ServerSeconds() >= window.CooldownEndTime) window = {int(ServerSeconds() + windowSeconds), 0};
    window.NumWatched++;
    player->SetAdCooldownState(key, window);
    _playerManager->Save();
}

}  // namespace Zelk
