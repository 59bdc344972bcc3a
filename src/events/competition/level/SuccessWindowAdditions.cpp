// What competitions add to the window of a won level: the ladder of the streak, and a pop-up city's leaderboard.
#include "core/device/Connectivity.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/leaderboard/CompetitionEventMultiplierWidget.h"
#include "events/competition/leaderboard/EventLeaderboardScrollView.h"
#include "events/core/GameEventManager.h"
#include "level/hooks/LevelAdditions.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// Adds the ladder on the three kinds of level screen named here, and reports whether it stayed.
static bool ShowStreakLadder(const LevelSlotVisit& visit) {
    const ScreenType screen = visit.services.Resolve<IScreensManager>()->TargetScreen();
    if (!HasAny(ScreenType::LevelScreen | ScreenType::HelpingHands | ScreenType::SideMapLevelScreen, screen))
        return false;
    if (!visit.services.Find<GameEventManager>()) return false;
    auto& ladder = engine::Asset<engine::Template>("competition/UprightLadder")->Instantiate(&visit.holder);
    // The widget itself knows whether there is something to show, so it has to be instantiated
    // before it can be asked. On false the fresh copy is destroyed again, which leaves the holder
    // as it was.
    if (ladder.GetComponent<CompetitionEventMultiplierWidget>()->Refresh(false)) return true;
    ladder.DestroyNow();
    return false;
}
LEVEL_ADDITION(SuccessBadges, 10, ShowStreakLadder);

// Fills the leaderboard of the success window once the opponents are known. Show is a coroutine
// that outlives the call, which is why it takes the context reference and the uid by value.
class LevelSuccessEventLeaderboard : public engine::Component {
public:
    DESCRIBED;
    base::Async<> Show(base::Ref<IContext> context, std::string eventUid);

private:
    base::Ref<EventLeaderboardScrollView> _scrollView;
    base::Ref<InfoBubble> _rewardInfoController;
    float _delayBeforeLBForceShow = 1;  // for the win's score to reach the server
};
DESCRIBE(LevelSuccessEventLeaderboard, BASE(engine::Component), FIELD(_scrollView), FIELD(_rewardInfoController),
         FIELD(_delayBeforeLBForceShow));

// The event has to exist when this is called, because the first lookup is used untested;
// ShowEventRanks has just found it.
base::Async<> LevelSuccessEventLeaderboard::Show(base::Ref<IContext> context, std::string eventUid) {
    // Looks the event up afresh at each use, since it or the context may be gone after a wait.
    const auto find = [&] { return context ? FindCompetition(*context, eventUid) : nullptr; };
    _scrollView->HandleContentChangeStarted();
    // The fetch starts before the delay, so the two run side by side. The loop further down waits
    // only for what is still under way after that.
    if (!find()->CachedOpponents() && Connectivity::Reachable) find()->TryFetchDataSilently(true);
    co_await base::Seconds(_delayBeforeLBForceShow);
    while (find() && !find()->CachedOpponents() && find()->IsUpdatingDataNow()) co_await base::NextFrame();
    // No event or no opponents after the wait: the view is cleared, which also ends the content
    // change announced above.
    if (!find() || !find()->CachedOpponents()) co_return _scrollView->Clear();
    _scrollView->Refresh(EventLeaderboardViewModel::CreateViewModel(*context, *find()), _rewardInfoController);
}

// Known, or sure to come: who wins only after the event's end enters no group.
static bool HasRanks(const CompetitionGameEvent& event) {
    // Cached opponents suffice even offline. Without them, the event must still take scores and
    // the device must be online.
    return event.CachedOpponents() || (event.TakesScore() && Connectivity::Reachable);
}

// The cast gives null for a side map event that is not a competition, and then nothing is added.
static bool ShowEventRanks(const LevelSlotVisit& visit) {
    const auto events = visit.services.Find<GameEventManager>();
    const auto* event = events ? dynamic_cast<CompetitionGameEvent*>(events->GetCurrentSideMapEvent()) : nullptr;
    if (!event || !HasRanks(*event)) return false;
    auto& ranks = engine::Asset<engine::Template>("competition/SuccessRanks")->Instantiate(&visit.holder);
    // Not awaited: the window gets its true at once, and the ranks fill in later.
    ranks.GetComponent<LevelSuccessEventLeaderboard>()->Show(&visit.services, event->Uid());
    return true;
}
LEVEL_ADDITION(SuccessEventRanks, 10, ShowEventRanks);

}  // namespace Zelk
