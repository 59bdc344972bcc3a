/*
 * Shows the explanation window of a competition, whose content comes from the event's art as a
 * CompetitionInfoLayout. The controller passes the event and a list of avatars to SetupMain, and
 * the view passes a press of the layout's go button back through GoButtonClicked. Close and go are
 * ignored until the layout's minimum time has passed. Closing the window marks the event, and the
 * go button leads to the home screen and, if the event wants it, on to a level.
 */
#include "base/Random.h"
#include "events/competition/CompetitionGameEventFlow.h"
#include "events/competition/modals/CompetitionInfoLayout.h"
#include "events/competition/modals/CompetitionModalController.h"
#include "events/competition/modals/CompetitionModals.h"
#include "events/core/flows/GameEventFlows.h"
#include "hud/social/FakeUsersManager.h"
#include "hud/social/ISocialManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/ModalSequences.h"

namespace Zelk {

// Only a frame: the event's pack brings what stands in it.
class CompetitionEventInfoViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    // Raised only for presses that come after the waiting time, so listeners need no check of
    // their own.
    base::Event<> GoButtonClicked;

    void SetupMain(const CompetitionGameEvent& event, const CompetitionArt& art,
                   const std::vector<std::string>& avatarUrls) {
        CloseButton->Owner().SetActive(event.CanCloseInfoModal());
        engine::SceneObject* shown = art.Show(*_replaceableGo, "infolayout_main");
        auto* layout = shown ? shown->GetComponent<CompetitionInfoLayout>() : nullptr;
        // If the art brings no layout, the waiting time stays 0 and the close button works at
        // once.
        if (!layout) return;
        // Real time, in the same clock as TakesTaps. Shown at 100 with a minimum of 2, the window
        // takes taps after 102.
        _interactableTime = base::Clock::RealTime() + layout->_minTimeBeforeInteractable;
        layout->Setup(event, avatarUrls, *Localization);
        // A layout may come without a go button, which leaves closing as the way out.
        if (layout->_goButton) layout->_goButton->Clicked.Add(this, &CompetitionEventInfoViewPresenter::OnGoButton);
    }

protected:
    // Drops early taps instead of queueing them, so the player has to tap again.
    void OnCloseButton() override {
        if (TakesTaps()) ModalsViewPresenter::OnCloseButton();
    }
    void OnHide() override { _replaceableGo->Clear(); }

private:
    bool TakesTaps() const { return base::Clock::RealTime() > _interactableTime; }
    void OnGoButton() {
        if (TakesTaps()) GoButtonClicked();
    }

    base::Ref<GameEventReplaceableGo> _replaceableGo;
    double _interactableTime = 0;
};
DESCRIBE(CompetitionEventInfoViewPresenter, BASE(ModalsViewPresenter), FIELD(_replaceableGo));

class CompetitionEventInfoModalController : public CompetitionModalController<CompetitionEventInfoViewPresenter> {
protected:
    void OnShow() override;
    void OnHide() override;
    void PlayOpeningSound() override { AudioProxy::PlaySound("QuestBlueprintReward_Outro"); }

private:
    std::vector<std::string> AvatarUrls();
    void GoButtonClickedHandler();

    std::vector<RPC::TeamMemberData> _teamMates;  // shuffled once, so that they keep their places
};
MODAL(CompetitionEventInfo, CompetitionEventInfoModalController);

void CompetitionEventInfoModalController::OnShow() {
    ModalsController::OnShow();
    if (!Event()) return HideSoon();
    // Needs to be in place before the layout is set up, so that no press goes unheard.
    View().GoButtonClicked.Add(this, &CompetitionEventInfoModalController::GoButtonClickedHandler);
    View().SetupMain(*Event(), Art(), AvatarUrls());
    // Counted in server time, in whole units of UnixSeconds, and recorded on showing rather than
    // on closing.
    _services->Resolve<IPlayerManager>()->Player()->UpdateLastInteractionTimestamp(
        EventUid(), TimedEvent::UnixSeconds(base::Clock::ServerNow()));
}

// The player, then team mates, then made-up people.
std::vector<std::string> CompetitionEventInfoModalController::AvatarUrls() {
    const auto team = _services->Find<ISocialManager>();
    // The list is taken over and shuffled again only if the number of mates differs from the one
    // kept; without a social manager it counts as empty.
    if (auto mates = team ? team->TeamMates() : decltype(_teamMates)(); mates.size() != _teamMates.size()) {
        _teamMates = std::move(mates);
        std::ranges::shuffle(_teamMates, std::minstd_rand(base::Random::Shared().Next()));
    }
    constexpr size_t count = CompetitionInfoLayout::AvatarCount;
    std::vector<std::string> urls{_services->Resolve<IAccountManager>()->Profile().Avatar()};
    // Stops at the layout's number of avatars. A mate without a picture still takes a place, with
    // an empty address.
    for (size_t i = 0; i < _teamMates.size() && urls.size() < count; i++)
        urls.push_back(_teamMates[i].Avatar.value_or(""));
    // Fills what is left: for a count of 5, the player and two mates leave 2. The loop above stops
    // at count, so for a count of at least 1 the subtraction cannot go below zero.
    for (const UserPublicProfile& user :
         _services->Resolve<FakeUsersManager>()->GetFakeUsersPublicProfiles(int(count - urls.size())))
        urls.push_back(user.Avatar());
    return urls;
}

void CompetitionEventInfoModalController::GoButtonClickedHandler() {
    // Asked before the modals hide, since OnHide marks the event as shown and the answer might
    // depend on that.
    const bool goesToLevel = Event() && Event()->ShouldGoToNextLevelFromInfoModal();
    _services->Resolve<IModalsManager>()->HideAllModals();
    auto* flow = CompetitionGameEventFlow::Of(*_services, EventUid());
    // The event is looked up again, as hiding the modals may have changed what is there.
    if (flow && Event()) flow->GoToHomeScreen(*Event(), "CompEventInfoSide");
    if (goesToLevel) _services->Resolve<GameEventFlows>()->GoToNextGameEventLevel();
}

void CompetitionEventInfoModalController::OnHide() {
    CompetitionGameEvent* event = Event();
    if (!event || !event->IsLaunched()) return;
    event->MarkInfoShown();
    // Other kinds of competition get the info mark alone; for a side map this window also counts
    // as its intro.
    if (!IsSideMap(event->GameplayType())) return;
    event->MarkIntroRead();
    event->MarkClean();
}

// Not a coroutine itself: it hands back the window's own Async. The callback captures the uid by
// copy, so it does not depend on this call's argument.
base::Async<ModalEnd> ShowCompetitionInfo(IContext& context, std::string eventUid, ModalOptions options) {
    options.params = About(eventUid);
    return context.Resolve<IModalsBuilder>()->Open<CompetitionEventInfoModalController>(
        [eventUid](auto& modal) { modal.SetEventUid(eventUid); }, std::move(options));
}

}  // namespace Zelk
