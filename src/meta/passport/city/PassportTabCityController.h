#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "core/context/IContext.h"

namespace Zelk {

class PassportModalController;
class Transaction;
struct FlowActionsScreenControllerFlowParam;

// What the buttons of a city's page do. A claim keeps it alive, so that it is paid although the page has gone.
class PassportTabCityController : public base::Service {
public:
    PassportTabCityController(IContext& context, PassportModalController& passport, std::string locationUid)
        : _context(&context), _passport(&passport), _locationUid(std::move(locationUid)) {}

    base::Event<bool> WaitingForServer;

    std::string WonderToRestore() const;  // empty if there is none, or the city is locked
    void StartCrossScreenRestorationFlow(const std::string& wonderUid);
    void Preview();
    void GoFromWonder(bool justRevealed);
    void Claim();  // nothing happens while a claim is under way

private:
    bool IsAtHome() const;
    bool IsPlayerInCity() const;
    void ClosePassport();
    base::Async<> TravelToCity(FlowActionsScreenControllerFlowParam onArrival, std::string source);
    base::Async<> ClaimCompletionRewardOnServer();
    base::Async<> ClaimCompletionReward();
    Transaction CompletionReward() const;

    base::Ref<IContext> _context;
    base::Ref<PassportModalController> _passport;
    std::string _locationUid;
    base::Async<> _claim;
};

}  // namespace Zelk
