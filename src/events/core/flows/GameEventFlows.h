#pragma once

#include "events/core/flows/GameEventFlow.h"

namespace Zelk {

class GameEventManager;

// The last step of a claim is done.
struct OnClaimDone {
    std::string EventUid;
};

// Chooses which event announces itself, leads to its windows, and pays its reward.
class GameEventFlows : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // --- For the queue of pop-ups ---
    GameEventBase* GetGameEventToAutoShow() const;
    static bool TellsOfPrize(const GameEventBase& event);
    bool ShouldShowStartAnnouncement() const;
    bool ShouldShowQualificationAnnouncement() const;
    bool ShouldShowEndAnnouncement() const;
    bool TryAutoShowGameEvent();

    // The player has tapped it. Nothing off the maps.
    base::Async<> ShowEvent(std::string eventUid, ShowMode showMode);

    // Pays at once, in one save with the event's mark. Done when reward, dialog and victory have been shown.
    base::Async<> ClaimRewardsFor(std::string eventUid);
    // The victory once more, for an event that is paid.
    base::Async<> ShowGameEventAfterReward(std::string eventUid);

    // --- For the kinds ---
    GameEventFlow* FlowOf(const std::string& eventUid);  // null if its kind has none
    // Tagged as an event's. To prioritise is to put it before all others that wait.
    ModalOptions Options(ShowMode showMode, bool prioritise = false, ModalsType type = ModalsType::None) const;
    base::Async<ModalEnd> ShowDialog(const GameEventBase& event, const std::string& dialogUid, ShowMode showMode,
                                     bool prioritise = false) const;
    static void LogAutoPopup(const std::string& eventUid);
    void GoToNextGameEventLevel() const;

private:
    base::Async<> AutoShowGameEvent(std::string eventUid);
    bool Announces(bool (GameEventBase::*wish)() const) const;
    base::Async<ModalEnd> ShowVictory(std::string eventUid, std::optional<League> league);
    void FinishClaim(const std::string& eventUid, GameEventGameplayType type);

    base::Ref<IContext> _context;
    base::Ref<GameEventManager> _events;
    base::OrderedMap<GameEventGameplayType, std::shared_ptr<GameEventFlow>> _flows;
};

}  // namespace Zelk
