/*
 * Counts finished levels from the dispatcher's events and offers the counts to expressions.
 */
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "logic/bindings/BoundMember.h"
#include "player/LevelFinishedEvent.h"

namespace Zelk {

// What expressions know as "levels": those finished since the game was started.
class Match3Predicates : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        context.Resolve<MessageDispatcher>()->AddListener(this, &Match3Predicates::OnLevelFinished);
    }
    int Played() const { return _played; }
    int Passed() const { return _passed; }
    // Derived and not counted, so passed and lost always add up to played: 5 played and 3 passed
    // give 2 lost.
    int Lost() const { return _played - _passed; }

private:
    void OnLevelFinished(const LevelFinishedEvent& level) {
        _played++;
        if (level.isWin()) _passed++;
    }

    // Kept in memory and never reset here, so the counts last as long as this service.
    int _played = 0, _passed = 0;
};

SERVICE(Match3Predicates).After("ILockManager");

BOUND_MEMBER("levels:GetNumberOfPlayedLevelsInSession", &Match3Predicates::Played);
BOUND_MEMBER("levels:GetNumberOfPassedLevelsInSession", &Match3Predicates::Passed);
BOUND_MEMBER("levels:GetNumberOfLostLevelsInSession", &Match3Predicates::Lost);

}  // namespace Zelk
