/*
 * Puts a panel under the level start window for the one race the player should see there.
 * ShowRacePanel makes the panel only if RaceToShow yields a race; Show then wires the buttons, and
 * Refresh turns on one of six state holders. Refresh runs again on race updates, around a join,
 * and from OnUpdate when the race has changed. It asks RaceToShow anew each time, so the panel
 * keeps the uid of its race and no pointer. Once no race qualifies, Refresh switches the panel
 * off, and nothing here switches it on again.
 */
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "events/competition/level/StartLevelEventPanelPlayerView.h"
#include "events/race/RaceEventManager.h"
#include "events/race/RaceEventVisualConfig.h"
#include "events/race/RaceFlows.h"
#include "events/race/modals/RaceCompetitionViewModel.h"
#include "hud/frame/IHudEvents.h"
#include "level/hooks/LevelAdditions.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/amounts/CurrencyIcon.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Below the start window: the offer to join a race, how it stands, or how it has ended.
class StartLevelRaceEventPanel : public engine::Component {
public:
    DESCRIBED;
    // Static, because ShowRacePanel has to ask before there is a panel. Null means that no panel
    // is to be shown.
    static const RaceEvent* RaceToShow(const IContext& context, bool isRetry);
    void Show(const LevelSlotVisit& visit);

protected:
    void OnUpdate() override;

private:
    void Refresh();
    void ShowTitle(const RaceEvent& race);
    void ShowState(const engine::SceneObject& state);
    void ShowLeaderboard(const RaceEvent& race);
    base::Async<> JoinRace();
    void OpenRace();

    base::Ref<engine::SceneObject> _loadingHolder, _joinStateHolder, _leaderboardStateHolder, _claimStateHolder,
        _noClaimStateHolder, _noConnectionStateHolder, _leaderboardRoot;
    base::Ref<engine::Button> _joinButton, _showEventButton, _claimButton, _checkResultsButton;
    base::Ref<StartLevelEventPanelPlayerView> _playerPrefab;
    base::Ref<ClockCountdownText> _clockText;
    base::Ref<engine::Label> _raceEventTitle;
    base::Ref<LocalizedText> _raceEventStartDescription, _stageRaceEventSubText;
    base::Ref<engine::Image> _finishLineImage;
    base::Ref<EventPictureRenderer> _eventPictureRenderer;

    base::Ref<IContext> _services;
    base::Delegate<> _closeWindow;
    std::string _raceUid;
    bool _isRetryModal = false, _isJoining = false;
    double _nextLook = 0;
};
// Names the scene references only. What Show, Refresh and OnUpdate fill in at run time, such as
// _services, _raceUid and _nextLook, is left out.
DESCRIBE(StartLevelRaceEventPanel, BASE(engine::Component), FIELD(_loadingHolder), FIELD(_joinStateHolder),
         FIELD(_leaderboardStateHolder), FIELD(_claimStateHolder), FIELD(_noClaimStateHolder),
         FIELD(_noConnectionStateHolder), FIELD(_leaderboardRoot), FIELD(_joinButton), FIELD(_showEventButton),
         FIELD(_claimButton), FIELD(_checkResultsButton), FIELD(_playerPrefab), FIELD(_clockText),
         FIELD(_raceEventTitle), FIELD(_raceEventStartDescription), FIELD(_stageRaceEventSubText),
         FIELD(_finishLineImage), FIELD(_eventPictureRenderer));

static bool ShowRacePanel(const LevelSlotVisit& visit) {
    if (!StartLevelRaceEventPanel::RaceToShow(visit.services, visit.isRetry)) return false;
    auto& panel = engine::Asset<engine::Template>("race/StartPanel")->Instantiate(&visit.holder);
    panel.GetComponent<StartLevelRaceEventPanel>()->Show(visit);
    return true;
}
LEVEL_ADDITION(StartPanel, 20, ShowRacePanel);

// Whoever competes on an event's own map is not called away from it.
static bool MayShowRace(const IContext& context, bool isRetry) {
    // On a retry the map event is not looked up at all, so it cannot hold the race back; the same
    // goes for a context without IHudEvents. Otherwise only a map event with isReadyToQualify set
    // does so.
    const auto events = context.Find<IHudEvents>();
    const auto mapEvent = events && !isRetry ? events->GetCurrentSideMapEvent() : std::nullopt;
    return RaceEvent::CanShowInScreen(context.Resolve<IScreensManager>()->TargetScreen()) &&
           !(mapEvent && mapEvent->isReadyToQualify);
}

const RaceEvent* StartLevelRaceEventPanel::RaceToShow(const IContext& context, bool isRetry) {
    const auto races = context.Find<RaceEventManager>();
    if (!races || !MayShowRace(context, isRetry)) return nullptr;
    // The manager picks a single race, and the tests below apply to that one alone. If it fails
    // them the answer is null, and no race of lower priority is tried in its place.
    const RaceEvent* race = races->GetHighestPriorityEvent(&RaceEvent::ShouldShowIcon);
    // One that has paid is only still to be left.
    if (!race || race->IsPrizePaid()) return nullptr;
    // After a failed level only a race that the player has joined and that still runs is shown;
    // the offer to join and the prize wait for the normal start window.
    return !isRetry || (race->Joined() && !race->IsOver()) ? race : nullptr;
}

// ShowRacePanel calls this once for each new panel. _services must be set before Refresh, which
// uses it unchecked, while OnUpdate stays idle until it is there.
void StartLevelRaceEventPanel::Show(const LevelSlotVisit& visit) {
    _services = &visit.services;
    _closeWindow = visit.close;
    _isRetryModal = visit.isRetry;
    _joinButton->Clicked.Add(this, [this] { JoinRace(); });
    for (const auto& button : {_showEventButton, _claimButton, _checkResultsButton})
        button->Clicked.Add(this, &StartLevelRaceEventPanel::OpenRace);
    // The uid in the message is ignored on purpose of the choice above: an update of any race can
    // change which one RaceToShow picks. A panel that has been switched off is not brought back.
    _services->Resolve<MessageDispatcher>()->AddListener<RaceEventUpdateRequest>(this,
                                                                                 [this](const RaceEventUpdateRequest&) {
                                                                                     if (Owner().IsActive()) Refresh();
                                                                                 });
    Refresh();
}

// A race may end, and the next begin, while the player looks at the window.
void StartLevelRaceEventPanel::OnUpdate() {
    // Looks once a second rather than in every frame. _nextLook starts at 0, so the first update
    // after Show already looks.
    if (!_services || base::Clock::Time() < _nextLook) return;
    _nextLook = base::Clock::Time() + 1;
    const RaceEvent* race = RaceToShow(*_services, _isRetryModal);
    // Only a vanished or different race leads to a Refresh here; changes within the same race
    // arrive as RaceEventUpdateRequest.
    if (!race || race->Uid() != _raceUid) Refresh();
}

// The order of the cases matters: a running join hides everything else, the offer needs no server
// data, and only a joined race with loaded data gets as far as the leaderboard or the prize.
void StartLevelRaceEventPanel::Refresh() {
    const RaceEvent* race = RaceToShow(*_services, _isRetryModal);
    if (!race) return Owner().SetActive(false);
    _raceUid = race->Uid();
    ShowTitle(*race);

    // Returns before the picture is set, which is fine as ShowState hides it while loading.
    if (_isJoining) return ShowState(*_loadingHolder);
    if (!race->Joined()) {
        ShowState(*_joinStateHolder);
        _raceEventStartDescription->SetTextId(race->Type() == RaceEventType::Collect
                                                  ? "DISCORUSH_STARTLEVEL_DESCRIPTION"
                                                  : "RACE_EVENT_STARTLEVEL_DESCRIPTION",
                                              {race->EventNameText()});
    } else if (!Connectivity::Reachable || !race->RemoteDataLoaded()) {
        // Loading is shown only if data is really on its way. Online with neither data nor a fetch
        // going on, the panel shows the same state as offline.
        ShowState(Connectivity::Reachable && race->FetchingDataNow() ? *_loadingHolder : *_noConnectionStateHolder);
    } else if (!race->IsOver()) {
        ShowLeaderboard(*race);
    } else {
        ShowState(race->HasPrizeToClaim() ? *_claimStateHolder : *_noClaimStateHolder);
    }

    // Reads back what ShowState has just set, so this must stay below the cases above. Only a
    // prize to claim gets the chest; the other states use the picture of the stage.
    if (_claimStateHolder->Active()) {
        ShowRacePicture(*_eventPictureRenderer, _raceUid, _raceUid + "_chest_icon");
    } else {
        ShowStagePicture(*_eventPictureRenderer, *race, "ruvedu_picture");
    }
}

void StartLevelRaceEventPanel::ShowTitle(const RaceEvent& race) {
    _raceEventTitle->text = race.EventNameText();
    _clockText->Init(SecondsLeftOfRace(*_services, race.Uid()));
    // A race with a single stage has no use for a stage number. The index counts from 0, so the
    // first of three stages reads as 1.
    _stageRaceEventSubText->Owner().SetActive(race.TotalRaceStages() > 1);
    _stageRaceEventSubText->SetTextId("CURRENT_STAGE", {race.GetCurrentStageIndex() + 1});
}

// Expects one of the six holders below. Exactly that one becomes active, so no caller has to
// switch off the previous state.
void StartLevelRaceEventPanel::ShowState(const engine::SceneObject& state) {
    for (const auto& holder : {_loadingHolder, _joinStateHolder, _leaderboardStateHolder, _claimStateHolder,
                               _noClaimStateHolder, _noConnectionStateHolder})
        holder->SetActive(holder == &state);
    _eventPictureRenderer->Owner().SetActive(_loadingHolder != &state && _leaderboardStateHolder != &state);
}

// The first place stands at the right, next to the finish line.
void StartLevelRaceEventPanel::ShowLeaderboard(const RaceEvent& race) {
    ShowState(*_leaderboardStateHolder);
    const auto look = RaceEventVisualConfig::Of(*_services, race.Uid());
    // Without a visual config the finish line keeps its present colour, and the rows below get no
    // event icon.
    if (look) _finishLineImage->color = look->FinishLineColor;
    const auto standings = RaceCompetitionViewModel::Create(*_services, race);
    // Refresh can come here many times, so the old rows have to go first, or they would pile up.
    _leaderboardRoot->DestroyChildren();
    // Counts down so that the leader is added last. With five players, place 5 is read from index
    // 4 and becomes the first child, and place 1 is read from index 0 and becomes the last.
    for (int place = int(standings.PlayersList.size()); place >= 1; place--) {
        const PlayerRowViewData& row = standings.PlayersList[place - 1];
        StartLevelEventPlayer player{row.Name, row.Avatar, row.CurrentScore, place, row.IsOwn, row.IsTeamMate};
        player.prizePlaces = standings.PrizeCount;
        // A Collect race passes on no goal, so its rows keep the default of StartLevelEventPlayer.
        if (race.Type() != RaceEventType::Collect) player.goal = standings.ScoreGoal;
        if (look && look->ShowEventIcon) player.eventIcon = CurrencyIcon(race.StageCurrency());
        engine::Clone(*_playerPrefab, _leaderboardRoot.Get()).Setup(player);
    }
}

// Offline, the click only brings up a floating text at the button, and the panel stays as it is.
// The race is looked up again for its name and may be gone by now, in which case the name is left
// empty.
base::Async<> StartLevelRaceEventPanel::JoinRace() {
    if (!Connectivity::Reachable) {
        const RaceEvent* race = FindRace(*_services, _raceUid);
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&_joinButton->Owner(), "OFFLINE_EVENT_START",
                                                                     {race ? race->EventNameText() : ""});
        co_return;
    }
    const auto flows = _services->Resolve<RaceFlows>();
    auto joining = flows->Join(_raceUid);
    // Has to be set before Refresh, which shows the loading state because of it, and cleared
    // before the second Refresh, or the panel would go on loading after the answer.
    _isJoining = true;
    Refresh();
    const bool hasJoined = co_await joining;
    _isJoining = false;
    Refresh();
    if (hasJoined) flows->ShowJoinReward(_raceUid);
}

void StartLevelRaceEventPanel::OpenRace() {
    // In the retry window these buttons do nothing. Otherwise the race is asked for first and then
    // the start window closes, if it has given a way to do so.
    if (_isRetryModal) return;
    _services->Resolve<RaceFlows>()->TryToShowRace(_raceUid);
    if (_closeWindow) _closeWindow();
}

}  // namespace Zelk
