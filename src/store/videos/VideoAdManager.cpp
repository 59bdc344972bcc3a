/*
 * Plays rewarded videos for placements and tells the caller whether the reward is earned.
 * TryToPlayVideoAd first rules out closed placements, then waits for a film to load if need be,
 * and hands over to Play. Play shows the film, notes in the save that a reward is owed, and has
 * AdCapManager ask the server. The note is removed once there is an answer, so a reward that was
 * cut off can be claimed later without a second film.
 */
#include "store/videos/VideoAdManager.h"

#include "config/IConfig.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/context/Services.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/OpenDeeds.h"
#include "player/Player.h"
#include "services/ads/VideoAdsPlayer.h"
#include "store/videos/AdCapManager.h"
#include "store/videos/WatchVideoAdModal.h"
#include "ui/connection/AskServer.h"

namespace Zelk {

SERVICE(VideoAdManager, IRewardedVideos);

static constexpr const char* watchedFilm = "watched_film";

// Where analytics says that a placement is offered.
static std::string SourceOfPlacement(const std::string& placement) {
    constexpr std::pair<std::string_view, const char*> named[] = {{"popcorn_lootbox", "lootbox"},
                                                                  {"level_booster", "booster"},
                                                                  {"level_booster_alternative", "booster"},
                                                                  {"free_out_of_moves_spin", "out_of_moves"}};
    for (const auto& [uid, source] : named) {
        if (uid == placement) return source;
    }
    // A placement that is not listed is its own source.
    return placement;
}

bool VideoAdManager::IsAdAvailable(const std::string& placement, bool reportsRefusal) {
    const char* reason = WhyUnavailable(placement);
    if (reason && reportsRefusal) Analytics::LogEvent(NoAdsAvailable(SourceOfPlacement(placement), reason));
    return !reason;
}

// Gives nullptr when the placement can be used, or else the first reason that applies, so the
// order of the checks decides what analytics sees.
const char* VideoAdManager::WhyUnavailable(const std::string& placement) const {
    const auto rows = _context->Resolve<IConfig>()->Get<AdPlacementConfig>();
    const auto player = _context->Resolve<VideoAdsPlayer>();
    if (rows.empty()) return "placement_config_null";
    // A player that is still loading counts as available, because TryToPlayVideoAd can show a
    // waiting window until the film is there.
    if (!player->IsReady() && !player->IsLoading()) return "player_not_ready";
    if (placement.empty()) return "placement_null_empty";
    const auto row = rows.Get(placement);
    if (!row) return "no_placement_in_config";
    if (_context->Resolve<AdCapManager>()->IsWatchCapReached(*row)) return "watch_cap_reached";
    // No unlock level means open from the start. Otherwise that level needs a stage above 0.
    const bool isOpen =
        row->UnlockLevel.empty() || _context->Resolve<ILocationManager>()->GetLevelStage(row->UnlockLevel) > 0;
    return isOpen ? nullptr : "level_not_reached";
}

// The game has ended between the film and its reward.
bool VideoAdManager::IsOwedFor(const std::string& placement) const {
    return OpenDeeds(_context->Resolve<IPlayerManager>()->Player()->PlayerDO()).Of(watchedFilm).contains(placement);
}

base::Async<bool> VideoAdManager::TryToPlayVideoAd(std::string placement, std::string source) {
    if (source.empty()) source = SourceOfPlacement(placement);
    if (const char* reason = WhyUnavailable(placement)) {
        Analytics::LogEvent(NoAdsAvailable(source, reason));
        co_return false;
    }
    const auto row = _context->Resolve<IConfig>()->Get<AdPlacementConfig>(placement);
    const auto player = _context->Resolve<VideoAdsPlayer>();
    player->Preload();
    // An owed reward needs no film, so it does not wait for one to load.
    if (!player->IsReady() && !IsOwedFor(placement)) {
        const auto state = player->IsLoading() ? WatchVideoAdViewState::Loading : WatchVideoAdViewState::NotAvailable;
        auto waiting = WaitForVideo(*_context, {state, placement});
        const bool wantsIt = co_await waiting;
        // The service may have lost its context while the window was open, so that is checked
        // before going on.
        if (!wantsIt || !_context) co_return false;
    }
    auto playing = Play(row, source);
    co_return co_await playing;
}

base::Async<bool> VideoAdManager::Play(std::shared_ptr<const AdPlacementConfig> placement, std::string source) {
    const auto player = _context->Resolve<VideoAdsPlayer>();
    const auto caps = _context->Resolve<AdCapManager>();
    // The events share one signature, so a single function reports them all. The film's data is
    // read at the time of each report.
    const auto report = [player, source](decltype(AdWatchStarted)* event) {
        const ImpressionData film = player->GetCurrentImpressionData();
        Analytics::LogEvent(
            event(source, film.Network.empty() ? base::Text() : base::Text(film.Network), film.Revenue));
    };

    if (!IsOwedFor(placement->Uid)) {
        auto video = player->Play(placement->PlacementId, [report] { report(AdWatchStarted); });
        const bool isWatched = co_await video;
        if (!isWatched) co_return false;
    }
    // Checked before the note is made, so at the cap no new debt is written and the server is not
    // asked.
    if (!caps || caps->IsValidationCapReached(*placement)) co_return false;
    const auto players = _context->Resolve<IPlayerManager>();
    const std::string film = std::to_string(OpenDeeds(players->Player()->PlayerDO()).Ask(watchedFilm, placement->Uid));
    // The debt must be in the save before the server is asked. If the game ends during the
    // question, IsOwedFor finds the note next time, and Play goes straight to the validation.
    co_await players->ForceSave();
    // The film's name is captured by value, so a repeated question carries the same name.
    const auto validation =
        AskServer(*this, _context, [caps, placement, film] { return caps->IsAdRewardValidated(*placement, film); });
    const std::optional<bool> answer = co_await validation;
    const bool isConfirmed = answer.value_or(false);
    if (!caps) co_return false;

    // Closing the note and recording the count each touch the save, and the Record methods save by
    // themselves. The hold keeps these changes together until the function returns.
    const base::Hold oneSave = players->HoldSaves();
    // A yes and a no both settle the debt. Without an answer the note stays, and the next try asks
    // again without showing a film.
    if (answer) OpenDeeds(players->Player()->PlayerDO()).Close(watchedFilm, placement->Uid);
    report(isConfirmed ? AdWatchSuccess : AdWatchFailed);
    isConfirmed ? caps->RecordWatchedAd(*placement) : caps->RecordValidationFail(*placement);
    co_return isConfirmed;
}

}  // namespace Zelk
