/*
 * Joins a window to the visit it was opened for. The presenter works on its own copy of the visit
 * and looks the event up by its uid, while the controller writes the player's choice into the
 * shared visit, where whoever opened the window can read it. Setup has to come before OnShow. A
 * choice hides the window, and OnHide then prepares the click log, drops the visit and takes the
 * listeners off.
 */
#include "events/team/modals/TeamEventModal.h"

#include "events/team/TeamCoopEventVisualConfig.h"
#include "player/IAccountManager.h"

namespace Zelk {

MODAL(TeamCoopEventIntroModal, TeamEventModalController);
MODAL(TeamCoopEventMainModal, TeamEventModalController);
MODAL(TeamVsTeamEventIntroModal, TeamEventModalController);
MODAL(TeamVsTeamEventMainModal, TeamEventModalController);

DESCRIBE(TeamEventModalPresenter, BASE(ModalsViewPresenter), FIELD(_headerText), FIELD(_clockCountdownText),
         FIELD(_eventPictureRenderer), FIELD(_pictureName));

void TeamEventModalPresenter::OnContextInitialized(IContext& context) {
    _services = &context;
    _events = context.Resolve<TeamEventManager>();
}

void TeamEventModalPresenter::Refresh(const TeamEventVisit& visit) {
    // This comes before the new visit is stored, so that whatever runs for the former one is
    // stopped first.
    Clear();
    _visit = visit;
    TeamEvent* event = ShownEvent();
    if (!event) return;
    _headerText->text = event->MainTitle();
    // The event is looked up at each call and gives 0 once it is gone, as a kept pointer could
    // outlast it.
    _clockCountdownText->Init([this] { return ShownEvent() ? ShownEvent()->GetTimeLeft() : 0; });
    if (_eventPictureRenderer) {
        _eventPictureRenderer->RefreshFromConfig<TeamCoopEventVisualConfig>(event->EventResourceId(), _pictureName,
                                                                            TeamCoopEventVisualConfig::SettingsKey);
    }
    OnRefresh(*event);
}

void TeamEventModalPresenter::Clear() { _clockCountdownText->Uninit(); }

void TeamEventModalPresenter::ChooseOnClick(engine::Button& button, TeamEventChoice choice) {
    button.Clicked.Add(this, [this, choice] { Choose(choice); });
}

engine::Asset<engine::Sprite> TeamEventModalPresenter::EventSprite(const std::string& key) const {
    return _events->Resources().GetSprite(_visit.eventUid, key);
}

// --- The controller ---

void TeamEventModalController::Init(IContext& context) {
    _events = context.Resolve<TeamEventManager>();
    _account = context.Resolve<IAccountManager>();
    ModalsController::Init(context);
}

void TeamEventModalController::OnShow() {
    ModalsController::OnShow();
    if (!_visit || !_events->GetOfferedEvent(_visit->eventUid)) {
        // The event has gone while this waited for its turn.
        return base::Post([self = base::Ref(this), visit = _visit] {
            // By the time this runs, the window may be gone or set up for another visit, which
            // must stay open.
            if (self && self->_visit == visit) self->Hide();
        });
    }
    View().Refresh(*_visit);
    View().Chosen.Add(this, &TeamEventModalController::OnChosen);
    _account->TeamChanged.Add(&View(), &TeamEventModalPresenter::OnTeamChanged);
}

void TeamEventModalController::OnChosen(TeamEventChoice choice, int chestIndex) {
    // Both are stored before Hide, because OnHide lets go of the visit.
    _visit->choice = choice;
    _visit->chestIndex = chestIndex;
    Hide();
}

void TeamEventModalController::OnHide() {
    if (_visit && _events) PrepareTapLog();
    _visit.reset();
    if (!IsReady()) return;
    View().Chosen.RemoveAll(this);
    if (_account) _account->TeamChanged.RemoveAll(&View());
}

void TeamEventModalController::PrepareTapLog() {
    const TeamEvent* event = _events->FindGameEventByUid(_visit->eventUid);
    if (!event || _visit->infoMode || event->Finalized())
        return TapOnAutoPopups::ClearAwaitLogs({"game_event_clicks", "game_event_close"});
    const char* ofIntro = _account->IsInTeam() ? "_play" : "_join";
    // For an event with the uid abc, the intro gives abc_play with a team and abc_join without
    // one, and the main window gives abc_continue.
    SetEventUid(event->Uid() + (Type() == event->Kind().introModal ? ofIntro : "_continue"));
}

}  // namespace Zelk
