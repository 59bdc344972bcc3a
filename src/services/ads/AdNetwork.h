#pragma once

#include "base/Event.h"
#include "services/platform/StandIns.h"

namespace Zelk {

// Where an ad network tells that a film was watched, so that the servers can confirm its reward.
class IAdRewardServer {
public:
    virtual ~IAdRewardServer() = default;
    // Throws if the servers have not heard of it. Then they are told again before they are asked.
    virtual base::Async<> ReportWatchedVideo(std::string userId) = 0;
    virtual base::Async<bool> HaveHeardOfAllVideos() = 0;
};

// The stand-in for the mediation service. It has one film, which needs the network and plays on the film's sheet.
class AdNetwork : public base::Service, public IContextInitializable {
public:
    // Who is watching, by which a real network would choose the films.
    struct Viewer {
        std::string userId;
        bool isPaying = false;
        double purchaseTotal = 0;
        int64_t creationDate = 0;
        bool isTest = false;
    };

    void InitializeByContext(IContext& context) override { _context = &context; }

    base::Async<> Init(std::string appKey, Viewer viewer);
    void OnApplicationPause(bool pause) { _isPaused = pause; }

    // Available or Unavailable follows. After Unavailable the film still comes by itself, once it can.
    base::Async<> LoadRewardedVideo();
    bool IsRewardedVideoAvailable() const;
    // ShowFailed; or Opened, Impression, Rewarded if it was watched to the end, and Closed.
    base::Async<> ShowRewardedVideo(std::string placementName);

    base::Event<> InitializationCompleted, Available, Unavailable, Opened, ShowFailed, Rewarded, Closed;
    base::Event<const std::string&, std::optional<double>> Impression;  // the network, and what it pays

private:
    base::Async<> LoadWhenPossible();
    base::Async<> TellServers();

    base::Ref<IContext> _context;
    Viewer _viewer;
    bool _isLoaded = false, _isPaused = false;
    base::Async<> _retry;
};

}  // namespace Zelk
