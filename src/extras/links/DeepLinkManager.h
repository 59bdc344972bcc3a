#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "logic/links/DeepLinkFactory.h"
#include "services/sharing/IDeepLinkNotifier.h"

#include <deque>

namespace Zelk {

namespace PBGame {
struct PBPlayer;
}

class BrainCloudManager;
class IPlayerManager;
class ISaveArrival;
class Player;

// Keeps the links that come in, and has them carried out one after the other. Each leaves the queue, however that goes.
// A gift's address is saved until it is paid or refused, and its uid from then until the backend has consumed it.
class DeepLinkManager : public base::Service,
                        public IDeepLinkNotifier,
                        public IContextInitializable,
                        public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;
    // Links wait until the player sees a screen. The context is the player's.
    void Launch(IContext& context);

    void Notify(DeepLinkData link);
    void NotifyUrl(const std::string& url) override;
    void NotifyAction(const std::string& action, const std::string& actionParams) override;
    void OnApplicationFocus(bool focus);  // in the background no further link is begun

    const DeepLinkData* CurrentDeepLink() const {
        return _drain.IsDone() || _queue.empty() ? nullptr : &_queue.front();
    }

    // For the commands of gifts.
    bool IsWaitingForConsumption(const std::string& uid) const;
    // The mark of a gift's payment. False if it has been set before.
    bool MarkAsExecuted(const DeepLinkData& link);

private:
    PBGame::PBPlayer* Record() const;  // null until there is a player
    void ProfileUpdatedHandler(Player&) { RestoreSavedLinks(); }
    void RestoreSavedLinks();
    void SaveGiftAddresses();
    void ForgetAddress(const DeepLinkData& link);
    void OnReachabilityChanged(bool isReachable);
    void UpdateCurrentDeepLink();
    base::Async<> Drain();
    void AutoConsumeFromPendingToBeConsumed();
    base::Async<> ConsumeAll();

    base::Ref<IContext> _playerContext;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ISaveArrival> _arrival;
    base::Ref<BrainCloudManager> _backend;
    std::deque<DeepLinkData> _queue;
    std::vector<DeepLinkData> _unanswered;  // gifts that wait for the network
    base::Async<> _drain, _consuming;
    bool _isInBackground = false;
};

}  // namespace Zelk
