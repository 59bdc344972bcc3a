#pragma once

#include "events/team/TeamEventManager.h"
#include "hud/rewards/IRewardPresenter.h"
#include "hud/social/IRunningTeamEvent.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/ScreenStay.h"

#include <set>

namespace Zelk {

struct TeamEventVisit;

// The way through a team event's windows. They only note how they were left; what follows, and all paying, is here.
class TeamEventFlows : public base::Service, public IContextInitializable, public IRunningTeamEvent {
public:
    void InitializeByContext(IContext& context) override;

    // The intro, or for a player who has joined the main modal. False if that is due and the game is offline.
    bool TryToShowEvent(const std::string& eventUid, bool shouldProcess);
    bool ShouldAutoShow() const { return NextAutoShow().has_value(); }
    std::string PrizeToShow() const;  // the uid of its event, or empty
    bool TryAutoShowEvent();

    std::optional<TeamEventFacts> HighestPriorityEvent() const override;
    void ShowHighestPriorityEvent() override;

private:
    struct AutoShow {
        std::string eventUid;
        bool isIntro;
    };
    std::optional<AutoShow> NextAutoShow() const;
    TeamEvent* Find(const std::string& eventUid) const;

    base::Async<ModalEnd> Open(ModalsType type, std::shared_ptr<TeamEventVisit> visit, ShowMode mode, const char* tag);
    base::Async<ModalEnd> OpenWithTeamDetours(ModalsType type, std::shared_ptr<TeamEventVisit> visit, ShowMode mode);
    base::Async<> ShowIntroModal(std::string eventUid, bool infoMode);
    base::Async<> ShowMainModal(std::string eventUid, ShowMode mode);
    void EnterLevelFlow();

    // --- In TeamEventFlows_rewards.cpp. Each pays before its first wait ---
    std::optional<base::Async<>> CollectAfter(const TeamEventVisit& visit, const TeamEvent& event);
    base::Async<> TryCollectTeamCoopRewards(std::string eventUid, int milestoneIndex);
    base::Async<> TryCollectTeamVsTeamRewards(std::string eventUid);
    Granted PayPlace(const std::string& eventUid);
    base::Async<> ShowPlace(std::string eventUid, Granted prize, ScreenStay stay);
    base::Async<> TryFinalizeEvent(std::string eventUid);
    Granted Pay(const std::string& eventUid, const RewardDict& reward, const std::string& item, const RewardMark& mark);
    base::Async<bool> ShowReward(Granted granted, CurrenciesRewardViewModel look);

    base::Ref<IContext> _context;
    base::Ref<TeamEventManager> _events;
    std::set<std::string> _introsShownThisSession;
};

}  // namespace Zelk
