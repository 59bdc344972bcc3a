/*
 * Lets the passport count the game events that were won, and answers lookups with a snapshot of a
 * single event. InitializeByContext has to run first, since it stores the context through which
 * the other methods reach the managers. A claim travels from GameEventManager through the handler
 * to PassportManager, while a lookup reads the event and changes nothing in it.
 */
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "meta/passport/PassportManager.h"
#include "meta/passport/PassportSeams.h"
#include "player/ILevelsOrderingManager.h"

namespace Zelk {

// Gives the passport a stamp for each event that the player has won, and tells its events page about them.
class PassportEvents : public base::Service, public IPassportEvents, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    std::optional<PassportEvent> FindGameEventByUid(const std::string& uid) override;
    void ShowEvent(const std::string& uid) override {
        _context->Resolve<GameEventFlows>()->ShowEvent(uid, ShowMode::Delayed);
    }

private:
    void OnGameEventCompletedHandler(GameEventBase& event);

    base::Ref<IContext> _context;
};
SERVICE(PassportEvents, IPassportEvents).After("PassportManager");

void PassportEvents::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<GameEventManager>()->OnGameEventClaimedAfterAccomplish.Add(
        this, &PassportEvents::OnGameEventCompletedHandler);
}

void PassportEvents::OnGameEventCompletedHandler(GameEventBase& event) {
    const auto* competition = dynamic_cast<const CompetitionGameEvent*>(&event);
    // Whether a competition was won is read from its leaderboard, so one that is not launched is
    // logged and gets no stamp. For other events the cast gives null and this check does not
    // apply.
    if (competition && !competition->IsLaunched()) {
        return BDebug::LogError(
            LogCat::General,
            "Game event state was not initialized (or already released) at the moment of reward claim");
    }
    // A competition counts by a winning place, whatever its gameplay type. Another event counts
    // only if its type is Completion.
    const bool counts = competition ? competition->EventLeaderboard().IsOwnInAnyWinningPlace()
                                    : event.GameplayType() == GameEventGameplayType::Completion;
    if (counts) _context->Resolve<PassportManager>()->IncrementGameEvent(event.Uid());
}

std::optional<PassportEvent> PassportEvents::FindGameEventByUid(const std::string& uid) {
    const GameEventBase* event = _context->Resolve<GameEventManager>()->FindGameEventByUid(uid);
    if (!event) return std::nullopt;
    using Type = GameEventGameplayType;
    const Type type = event->GameplayType();
    // For these three types DisplayName is left as PassportEvent starts it.
    const bool hasOwnName = type != Type::SideMap && type != Type::Mayor && type != Type::EndOfContent;

    PassportEvent shown;
    if (hasOwnName) shown.DisplayName = event->EventConfig().DisplayName;
    shown.ActiveTimeNow = event->ActiveTimeNow();
    if (!event->AvailableForHighestPassedLevel()) {
        shown.OpensAfter =
            _context->Resolve<ILevelsOrderingManager>()->GetLevelName(event->EventConfig().RequiredLevelUid);
    }
    shown.PoiEntityUid = event->EventConfig().POIEntityUid;
    if (const auto* competition = dynamic_cast<const CompetitionGameEvent*>(event)) {
        const bool isInFireLeague = competition->IsLaunched() && competition->CachedLeague() == League::Fire;
        // The place stays 0 outside the Fire league. The launch check above comes first, so the
        // league of an unlaunched competition is not read.
        const int place = isInFireLeague ? competition->EventLeaderboard().GetOwnSubmittedPlace() : 0;
        shown.AsCompetition = {{}, place, competition->IsLaunched()};
        // AsCompetition is filled for every event of the competition class, but the best league
        // only for the type Competition.
        if (type == Type::Competition) shown.AsCompetition->BestReachedLeague = competition->BestReachedLeague();
    }
    return shown;
}

}  // namespace Zelk
