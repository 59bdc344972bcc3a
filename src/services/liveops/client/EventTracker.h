#pragma once

#include "services/analytics/SinkQueue.h"
#include "services/liveops/LeanplumLiveOpsSetupSettings.h"

namespace Zelk {

// Sends the events that the group "Interstitials" asks for: "tracking_filter" lists those that pass, or with
// "tracking_filter_blacklist_mode" those that do not. Without these settings none passes.
class EventTracker : public base::Object {
public:
    EventTracker(ILiveOpsService& service, std::function<bool()> isLoggedIn)
        : _service(service), _isLoggedIn(std::move(isLoggedIn)) {}

    void OnNewSettings(const GroupData& group);

    // False if the filter refuses it. While the client is not logged in, it waits.
    bool Track(const BaseEvent& event, bool forceTrack = false, int delayFrames = 0);
    void DequeueEvents();

private:
    base::Async<> DoTrack(BaseEvent event, int delayFrames);

    ILiveOpsService& _service;
    std::function<bool()> _isLoggedIn;
    std::set<std::string> _trackingFilters;
    bool _isFilterBlacklist = false;
    SinkQueue<BaseEvent> _queuedEvents;
};

}  // namespace Zelk
