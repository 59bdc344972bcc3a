// A won level counts for each team event that the player has joined. A lost one costs nothing.
#include "events/team/TeamEventManager.h"
#include "hud/flow/FlowAction.h"
#include "level/Level.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "player/InventoryIds.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

// Lives for a level and turns its win into points. Setup must run before the win is processed,
// because it supplies the level whose difficulty sets the score.
class TeamCoopEventMatch3Manager : public IGameEventMatch3Manager {
public:
    explicit TeamCoopEventMatch3Manager(base::Ref<TeamEventManager> events) : _events(std::move(events)) {}

    void Setup(BoardSetup& board) override {
        _levelUid = board.level.LevelUid();
        _winRegistered = false;
    }
    void ProcessOnLevelWin() override {
        // A second call for the same win would add the score again. Setup clears the flag for the
        // next round.
        if (std::exchange(_winRegistered, true)) return;
        for (const auto& event : ActiveEvents()) {
            // Nothing is sent if the level was worth no points. The submission is not awaited, so
            // the win does not wait for the server.
            if (event->AddScore(_levelUid)) event->SubmitScore();
        }
    }
    void Report(LevelEventsReport& report) const override {
        for (const auto& event : ActiveEvents()) report.multipliers.Set(event->Uid(), 0);
    }

private:
    std::vector<std::shared_ptr<TeamEvent>> ActiveEvents() const {
        // The list is made anew at each call, so an event that can no longer take a score by the
        // time of the win is left out.
        return _events->GetEvents(&TeamEvent::CanSendScore);
    }

    base::Ref<TeamEventManager> _events;
    std::string _levelUid;
    bool _winRegistered = false;
};

static void JoinLevelForTeam(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    if (!TeamEvent::CanShowInScreen(screen)) return;
    managers.AddManager(std::make_shared<TeamCoopEventMatch3Manager>(context.Resolve<TeamEventManager>()));
}
LEVEL_HOOK("team events", JoinLevelForTeam);

// Shows the points as a level reward in the event's own currency. AddScore has counted them
// already, so the transaction is a visual one: a level worth 3 points is shown as 3 earned and
// leaves the score alone.
static void ShowTeamPoints(IContext& context) {
    for (const auto& event : context.Resolve<TeamEventManager>()->GetEvents()) {
        const int score = event->TakeLastAddedScoreDeltaToShow();
        if (score < 1 || !event->Joined()) continue;
        Transaction shown;
        shown.Earn(InventoryItems::GetTeamEventCurrency(event->Uid()), score).AddTag(TransactionTag::LevelReward);
        context.Resolve<IWalletManager>()->MakeOnlyVisualTransaction(shown);
    }
}
REGISTER(LevelRewardExtra, "team events", {ShowTeamPoints}, 10);

}  // namespace Zelk
