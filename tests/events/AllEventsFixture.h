#pragma once

#include "events/competition/CompetitionGameEvent.h"
#include "events/core/EventsFixture.h"
#include "events/race/RaceEventManager.h"
#include "events/royale/RoyaleFlows.h"
#include "events/team/TeamEventFlows.h"
#include "hud/frame/GenericHudManager.h"
#include "support/game/Ledger.h"

namespace Zelk {

// All events together, for a player who takes part in each and takes what he is offered. His books are kept.
class AllEventsFixture : public EventsFixture {
protected:
    // Accepts or closes one window after the other, until nothing more comes.
    void TakeWhatIsOffered() {
        constexpr const char* gifts[] = {"Reward/Collect",  "Content/Claim", "Loaded/Claim",    "Panel/Claim",
                                         "Content/Collect", "Content/Keep",  "Invitation/Start"};
        for (int quiet = 0, windows = 0; quiet < 3 && windows < 60; windows++) {
            Wait(0.7);
            if (!Service<IModalsManager>()->IsShowingAModal(true)) {
                quiet++;
                continue;
            }
            quiet = 0;
            const auto* gift = std::ranges::find_if(gifts, [this](const char* button) { return IsShown(button); });
            if (gift == std::end(gifts) || !Tap(*gift)) Play("back");
        }
    }

    // Takes part in whatever begins today, and looks at whatever has ended.
    void VisitEvents() {
        TakeWhatIsOffered();
        for (const auto& race : Service<RaceEventManager>()->GetEvents(&RaceEvent::ShouldShowIcon)) {
            if (!race->Joined()) Play("race " + race->Uid() + " join; wait 0.5");
        }
        for (const auto& royale : Service<RoyaleEventManager>()->GetEvents(&RoyaleEvent::HasRunOutOfTime)) {
            Service<RoyaleFlows>()->ShowRoyaleEvent(royale->Uid());
            TakeWhatIsOffered();
        }
        for (const auto& royale : Service<RoyaleEventManager>()->GetEvents(&RoyaleEvent::CanJoin)) royale->JoinRound();
        for (const auto& event : Service<TeamEventManager>()->GetEvents(&TeamEvent::IsLaunched)) {
            if (Service<TeamEventFlows>()->TryToShowEvent(event->Uid(), true)) TakeWhatIsOffered();
        }
        for (const auto& event : Events().GetEvents(&GameEventBase::ShouldShowHudIcon)) {
            if (event->IsActive()) {
                if (IsSideMap(event->GameplayType())) PlayOnItsMap(static_cast<CompetitionGameEvent&>(*event));
                continue;
            }
            Service<GenericHudManager>()->ThroughFlow({&ledger, [this, uid = event->Uid()] { Play("event " + uid); }});
            TakeWhatIsOffered();
        }
    }
    // The maps have tests of their own, so a friend sends the points.
    static void PlayOnItsMap(CompetitionGameEvent& event) {
        event.MarkIntroDone();
        event.MarkInfoShown();
        event.AddGiftedScore(200);
    }
    void WinLevel() {
        Road()->SetLevelStateStage(*Road()->GetLevelState("level72"), 0);
        ledger.TakeAsGiven();
        Play("level 72; board; moves 4; done; play 1; until Go/Next; wait 0.3; back");
        ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }, 20));
    }

    Ledger ledger;
};

}  // namespace Zelk
