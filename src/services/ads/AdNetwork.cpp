/*
 * Simulates an ad network that holds one film: loading sets _isLoaded, and a show uses the film
 * up, so the next show needs another load. StandIns decides how each step ends, and the outcome
 * reaches the listeners through events.
 */
#include "services/ads/AdNetwork.h"

#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"

namespace Zelk {

SERVICE(AdNetwork).After("AdsManager");

constexpr double filmLoadSeconds = 0.2, filmRetrySeconds = 1;

base::Async<> AdNetwork::Init(std::string appKey, Viewer viewer) {
    _viewer = std::move(viewer);
    if (appKey.empty()) co_return BDebug::LogError(LogCat::Ads, "the ad network needs an app key");
    co_await base::NextFrame();
    while (!StandIns::SucceedsOnline(StandIn::AdsStart)) co_await base::RealSeconds(filmRetrySeconds);
    InitializationCompleted();
}

bool AdNetwork::IsRewardedVideoAvailable() const { return _isLoaded && Connectivity::Reachable; }

base::Async<> AdNetwork::LoadRewardedVideo() {
    do co_await base::RealSeconds(filmLoadSeconds);
    while (StandIns::OutcomeOf(StandIn::AdLoad) == Outcome::Never);  // a very slow network
    _isLoaded = StandIns::SucceedsOnline(StandIn::AdLoad);
    if (_isLoaded) {
        // Without this, a retry that is still waiting would tell Available a second time for the
        // same film.
        _retry.Stop();
        co_return Available();
    }
    // A load that fails while a retry is already waiting starts no second one.
    if (_retry.IsDone()) _retry = LoadWhenPossible();
    Unavailable();
}

base::Async<> AdNetwork::LoadWhenPossible() {
    while (_isPaused || !StandIns::SucceedsOnline(StandIn::AdLoad)) co_await base::RealSeconds(filmRetrySeconds);
    _isLoaded = true;
    Available();
}

base::Async<> AdNetwork::ShowRewardedVideo(std::string placementName) {
    // Decided before the next line clears _isLoaded. The film is gone even if the show fails, so
    // the listener has to load again after ShowFailed too.
    const bool canShow = IsRewardedVideoAvailable() && StandIns::OutcomeOf(StandIn::Film) != Outcome::Fail;
    _isLoaded = false;
    co_await base::NextFrame();
    if (!canShow) co_return ShowFailed();

    BDebug::Log(LogCat::Ads, "a film plays for {}", placementName);
    Opened();
    Impression("stand-in", 0.01);
    const Sheet film{.kind = StandIn::Film};
    const Answer answer = co_await _context->Resolve<StandIns>()->Ask(film);
    if (answer.outcome == Outcome::Accept) {
        TellServers();
        Rewarded();
    }
    Closed();
}

// The game hears of its reward at the same time, and notes it: whoever waits in a tunnel may end the game. Before it
// asks the servers about the film, it waits until they have been told.
base::Async<> AdNetwork::TellServers() {
    // ShowRewardedVideo does not wait for this, so a failure is caught and logged here and the
    // reward goes ahead.
    try {
        if (const auto servers = _context->Find<IAdRewardServer>())
            co_await servers->ReportWatchedVideo(_viewer.userId);
    } catch (const std::exception& error) {
        BDebug::LogWarning(LogCat::Ads, "the servers have not heard of the film: {}", error.what());
    }
}

}  // namespace Zelk
