#pragma once

#include "services/liveops/client/ClientControls.h"
#include "services/liveops/client/EventTracker.h"
#include "services/liveops/client/InterstitialsManager.h"
#include "services/liveops/client/VariablesManager.h"

namespace Zelk {

// The live-ops client: it starts the service for the present user, and keeps its parts in step when the user changes.
class LeanplumLiveOpsManager : public base::Object {
public:
    // Throws BadCall if the setup lacks what is required. The service must outlive this.
    LeanplumLiveOpsManager(ILiveOpsService& service, LeanplumLiveOpsSetupSettings setup);
    ~LeanplumLiveOpsManager() override { EndLife(); }

    // Ends with the first try to start. After a failure the client works with what it has kept, and tries again every
    // minute.
    base::Async<> Initialize();
    bool IsLoggedIn() const { return _service.HasStarted() && !_waitingOnNewUserData; }
    // To be called when the game's user id may have changed. True if the service has followed.
    base::Async<bool> UpdateUserId();
    base::Async<bool> ForceContentUpdate();
    void OnPoliciesCompleted(const std::string& = {});

    bool TrackEvent(const BaseEvent& event, int delayFrames = 0) { return _tracker.Track(event, false, delayFrames); }
    // The service hears of it within the frame.
    void SetAttribute(const std::string& key, const AnalyticsValue& value) { _attributes.SetAttribute(key, value); }
    bool HasDelayedMessages() const { return _interstitials.HasDelayedMessages(); }
    const GeneralSettings& Settings() const { return _generalSettings; }
    const AbTestAssignmentManager::Assignments& Assignments() const { return _tests.All(); }

private:
    void LoadUser(const std::string& userId);
    void ConfigureService();
    base::Async<> Start();
    base::Async<> StartRetry();
    base::Async<> ChangeUser(std::string newUserId);
    base::Async<> GdprOptInOut();

    ILiveOpsService& _service;
    const LeanplumLiveOpsSetupSettings _setup;
    std::string _userId, _deviceId;  // of the user whose values are loaded
    bool _waitingOnNewUserData = false;

    LiveOpsCache _cache;
    PlayerAttributesManager _attributes;
    VariablesManager _variables;
    GeneralSettings _generalSettings;
    AbTestAssignmentManager _tests;
    EventTracker _tracker;
    InterstitialsManager _interstitials;
    GameReload _gameReload;
};

}  // namespace Zelk
