/*
 * Puts a competition panel below the level start window and keeps it in step with the event until
 * that ends. ShowCompetitionPanel picks the event, instantiates the template and calls Show, which
 * starts FollowEvent without waiting for it. FollowEvent runs KeepTrying twice, first for the
 * leaderboard and then for the result once the event's time is over, and KeepTrying repeats
 * Refresh for as long as that lands on the no-connection state. The event is held by its uid and
 * looked up again after a wait, since it can be gone by then.
 */
#include "core/device/AskingAgain.h"
#include "core/device/Connectivity.h"
#include "events/competition/CompetitionArt.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/CompetitionGameEventFlow.h"
#include "events/competition/LeagueExtensions.h"
#include "events/competition/level/StartLevelEventPanelPlayerView.h"
#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "level/hooks/LevelAdditions.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

// Below the start window: the best of the player's group and the player, or that the competition is over.
class StartLevelCompetitionEventPanel : public engine::Component {
public:
    DESCRIBED;
    void Show(const LevelSlotVisit& visit, const CompetitionGameEvent& event);

private:
    base::Async<> FollowEvent();  // until it has ended
    base::Async<> KeepTrying();
    base::Async<> Refresh();
    void ShowState(const engine::SceneObject& state);
    void ShowLeaderboard(const CompetitionGameEvent& event);
    void OnLeaderboardButton();
    void OnClaimButton();
    // Null before Show, or when the event is no longer found. Refresh uses it untested on entry
    // and counts on the test in KeepTrying.
    CompetitionGameEvent* Event() const { return _services ? FindCompetition(*_services, _eventUid) : nullptr; }

    // ShowState leaves one of these five active, and KeepTrying reads the no-connection holder
    // back as the outcome of Refresh.
    base::Ref<engine::SceneObject> _loadingHolder, _leaderboardStateHolder, _claimStateHolder, _noClaimStateHolder,
        _noConnectionStateHolder;
    base::Ref<engine::Button> _showEventButton, _claimButton, _checkResultsButton;
    base::Ref<StartLevelEventPanelPlayerView> _playerPrefab;
    base::Ref<engine::Label> _eventTitle;
    base::Ref<ClockCountdownText> _clockText;
    base::Ref<engine::Image> _chestImage;
    std::vector<base::Ref<engine::Image>> _eventPictures;

    base::Ref<IContext> _services;
    std::string _eventUid;
    // May be empty, so the button handlers test it before the call.
    base::Delegate<> _closeWindow;
};
DESCRIBE(StartLevelCompetitionEventPanel, BASE(engine::Component), FIELD(_loadingHolder),
         FIELD(_leaderboardStateHolder), FIELD(_claimStateHolder), FIELD(_noClaimStateHolder),
         FIELD(_noConnectionStateHolder), FIELD(_showEventButton), FIELD(_claimButton), FIELD(_checkResultsButton),
         FIELD(_playerPrefab), FIELD(_eventTitle), FIELD(_clockText), FIELD(_chestImage), FIELD(_eventPictures));

// Meant for one call per instance: it adds button handlers without removing earlier ones and
// starts another FollowEvent.
void StartLevelCompetitionEventPanel::Show(const LevelSlotVisit& visit, const CompetitionGameEvent& event) {
    _services = &visit.services;
    _eventUid = event.Uid();
    _closeWindow = visit.close;
    _showEventButton->Clicked.Add(this, &StartLevelCompetitionEventPanel::OnLeaderboardButton);
    _claimButton->Clicked.Add(this, &StartLevelCompetitionEventPanel::OnClaimButton);
    _checkResultsButton->Clicked.Add(this, &StartLevelCompetitionEventPanel::OnClaimButton);

    const CompetitionArt art(*_services, _eventUid);
    _eventTitle->text = event.NameText();
    // The clock gets the time left by uid, not this event object, so nothing here keeps the
    // reference beyond Show.
    _clockText->Init(SecondsLeftOf(*_services, _eventUid));
    _chestImage->sprite = art.Sprite(ToBoxSpriteName(event.CachedLeague()));
    for (const auto& picture : _eventPictures) picture->sprite = art.Sprite("hud_icon");
    FollowEvent();
}

base::Async<> StartLevelCompetitionEventPanel::FollowEvent() {
    // Ends with the leaderboard, or with the result if the event's time is already over; in that
    // case the loop below is skipped and the second call shows the result again.
    co_await KeepTrying();
    while (Event() && Event()->ActiveTimeNow()) co_await base::RealSeconds(1);
    // The active time has passed, so Refresh now turns to the claim or no-claim state, or waits
    // for a connection first.
    co_await KeepTrying();
    // None of the five states fits an event that has vanished, so the whole panel goes.
    if (!Event()) Owner().SetActive(false);
}

// Returns when Refresh reaches a state other than no connection, or when the event is gone. The
// count starts at 1, so the first wait is told of one failure and the next of two.
base::Async<> StartLevelCompetitionEventPanel::KeepTrying() {
    for (int failures = 1; Event(); failures++) {
        co_await Refresh();
        if (!_noConnectionStateHolder->Active()) co_return;
        co_await UntilWorthAskingAgain(failures);
    }
}

// Compares by identity, so state has to be one of the five holders; another object would turn them
// all off.
void StartLevelCompetitionEventPanel::ShowState(const engine::SceneObject& state) {
    for (const auto& holder :
         {_loadingHolder, _leaderboardStateHolder, _claimStateHolder, _noClaimStateHolder, _noConnectionStateHolder})
        holder->SetActive(holder == &state);
}

base::Async<> StartLevelCompetitionEventPanel::Refresh() {
    // The order of the tests matters: being offline hides even a finished result, and an event
    // past its time is not fetched for.
    if (!Connectivity::Reachable) co_return ShowState(*_noConnectionStateHolder);
    if (!Event()->ActiveTimeNow()) co_return ShowState(Event()->IsWon() ? *_claimStateHolder : *_noClaimStateHolder);
    // Cached opponents are shown at once. Without them a fetch is started and polled frame by
    // frame, with the loading state on screen meanwhile.
    if (!Event()->CachedOpponents()) {
        ShowState(*_loadingHolder);
        Event()->TryFetchDataSilently(true);
        while (Event() && Event()->IsUpdatingDataNow()) co_await base::NextFrame();
    }
    // The wait may end with a failed fetch or without the event. Both lead to the no-connection
    // state, after which KeepTrying asks again or stops.
    Event() && Event()->CachedOpponents() ? ShowLeaderboard(*Event()) : ShowState(*_noConnectionStateHolder);
}

// The first place stands at the right, as the goal of a race would.
void StartLevelCompetitionEventPanel::ShowLeaderboard(const CompetitionGameEvent& event) {
    constexpr int places = 5;
    ShowState(*_leaderboardStateHolder);
    std::vector<PlayerEventLeaderboardItem> shown;
    // Keeps one of the five places for the player. With rows 1 to 7 and the player at 7, others is
    // 4, so 1, 2, 3, 4 and 7 are taken, and inserting at the front turns them into 7, 4, 3, 2, 1.
    // Without an own item, five other players fill the panel.
    int others = event.EventLeaderboard().DoesOwnItemExist() ? places - 1 : places;
    // An own row that is not OwnSubmitted is dropped, and it uses up no place because the
    // decrement stands behind the IsOwn test.
    for (const PlayerEventLeaderboardItem& row : PlayersIn(*event.CachedOpponents())) {
        if (row.Type == PlayerItemType::OwnSubmitted || (!row.IsOwn() && others-- > 0))
            shown.insert(shown.begin(), row);
    }
    // Clones are added without clearing earlier ones; this relies on KeepTrying stopping once a
    // leaderboard is shown.
    for (const PlayerEventLeaderboardItem& row : shown) {
        engine::Clone(*_playerPrefab, _leaderboardStateHolder.Get())
            .Setup({.name = row.Name,
                    .avatarUrl = row.AvatarUrl,
                    .score = row.Score,
                    .place = row.Place,
                    .isOwn = row.IsOwn(),
                    .isFriend = row.Type == PlayerItemType::Friend,
                    .prizePlaces = event.GetPrizePlaceCount()});
    }
}

void StartLevelCompetitionEventPanel::OnLeaderboardButton() {
    if (auto* flow = CompetitionGameEventFlow::Of(*_services, _eventUid))
        flow->ShowLeaderboardModal(_eventUid, ShowMode::Delayed);
    if (_closeWindow) _closeWindow();
}

// Serves both the claim button and the check-results button.
void StartLevelCompetitionEventPanel::OnClaimButton() {
    _services->Resolve<GameEventFlows>()->ShowEvent(_eventUid, ShowMode::Delayed);
    if (_closeWindow) _closeWindow();
}

// An event with a map of its own shows its ranks there.
static const CompetitionGameEvent* CompetitionOfStartWindow(const IContext& context) {
    const auto events = context.Find<GameEventManager>();
    const ScreenType screen = context.Resolve<IScreensManager>()->TargetScreen();
    if (!events || HasAny(ScreenType::AlternateMapScreen, screen)) return nullptr;
    // The cast passes a null result on, so having no matching event needs no test of its own.
    const auto* event = dynamic_cast<CompetitionGameEvent*>(events->GetHighestPriorityEvent([screen](const auto& one) {
        return one.IsActive() && one.GameplayType() == GameEventGameplayType::Competition &&
               one.CanShowInScreen(screen);
    }));
    // Tested after the pick: if the chosen event's qualification reward is not collected, no event
    // of lower priority is tried instead.
    return event && event->IsQualificationRewardCollected() ? event : nullptr;
}

// Returns false before anything is instantiated, so a refusal leaves the holder untouched.
static bool ShowCompetitionPanel(const LevelSlotVisit& visit) {
    const CompetitionGameEvent* event = visit.isRetry ? nullptr : CompetitionOfStartWindow(visit.services);
    if (!event || !event->ShouldShowHudIcon() || !event->IsReadyToQualify()) return false;
    auto& panel = engine::Asset<engine::Template>("competition/StartPanel")->Instantiate(&visit.holder);
    panel.GetComponent<StartLevelCompetitionEventPanel>()->Show(visit, *event);
    return true;
}
LEVEL_ADDITION(StartPanel, 30, ShowCompetitionPanel);

}  // namespace Zelk
