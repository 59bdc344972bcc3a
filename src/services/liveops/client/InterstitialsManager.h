#pragma once

#include "services/liveops/LeanplumLiveOpsSetupSettings.h"
#include "services/liveops/client/LiveOpsCache.h"

namespace Zelk {

// The client's side of in-app messages. It decides for each whether it is shown, held back or discarded, turns it into
// a popup, and hands the actions of its buttons to the game. A message whose offer was taken never comes again.
class InterstitialsManager : public base::Object {
public:
    InterstitialsManager(ILiveOpsService& service, const LeanplumLiveOpsSetupSettings& setup, LiveOpsCache& cache);
    ~InterstitialsManager() override { _service.ShouldDisplayMessage = nullptr; }

    // For the start and for another user.
    void ResetWithCachedMessages();
    bool HasDelayedMessages() const { return !_delayedMessages.empty(); }

    // "coins:100, lives:2". What is no such pair is logged and passed over.
    static ContentList ParseRewardsList(std::string_view commaList);

private:
    void Update();
    MessageDisplayChoice ShouldDisplay(const ActionContext& message);
    bool ShouldDiscardMessage(const std::string& id) const;
    void SetConsumed(const std::string& id);

    // InterstitialsManager_actions.cpp
    void DefineActions();
    void DisplayPopup(const ActionContext& message);
    void DestroyPopups();
    void Purchase(const ActionContext& action);
    void Gift(const ActionContext& action);
    void FollowDeepLink(const ActionContext& action);
    LeanplumLiveOpsSetupSettings::OnDone ConsumingOnSuccess(const ActionContext& action);

    ILiveOpsService& _service;
    const LeanplumLiveOpsSetupSettings& _setup;
    LiveOpsCache& _cache;
    std::string _activeMessageId;
    std::set<std::string> _consumed, _delayedMessages;
};

}  // namespace Zelk
