#pragma once

#include "engine/ui/Label.h"
#include "events/core/views/EventPictureRenderer.h"
#include "events/team/TeamEventManager.h"
#include "ui/modals/EventBaseModalsController.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

// How a team event's window was left. Team: for the team's own window.
enum class TeamEventChoice { Close, Play, Claim, Info, Team };

// One showing of such a window, shared by it and whoever waits for it.
struct TeamEventVisit {
    std::string eventUid;
    bool infoMode = false;  // of the intro
    TeamEventChoice choice = TeamEventChoice::Close;
    int chestIndex = TeamEvent::AllMilestones;
};

// What the intro and the main modal of both kinds show: title, countdown and the event's own picture.
class TeamEventModalPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<TeamEventChoice, int> Chosen;

    void Refresh(const TeamEventVisit& visit);
    virtual void OnTeamChanged() = 0;

protected:
    virtual void OnRefresh(TeamEvent& event) = 0;
    void OnContextInitialized(IContext& context) override;
    void OnHide() override { Clear(); }  // on its way out it still shows all
    virtual void Clear();
    void Choose(TeamEventChoice choice, int chestIndex = TeamEvent::AllMilestones) { Chosen(choice, chestIndex); }
    void ChooseOnClick(engine::Button& button, TeamEventChoice choice);
    // Null once it has been released; never to be kept.
    TeamEvent* ShownEvent() const { return _events ? _events->GetOfferedEvent(_visit.eventUid) : nullptr; }
    engine::Asset<engine::Sprite> EventSprite(const std::string& key) const;

    base::Ref<IContext> _services;
    TeamEventVisit _visit;

private:
    base::Ref<engine::Label> _headerText;
    base::Ref<ClockCountdownText> _clockCountdownText;
    base::Ref<EventPictureRenderer> _eventPictureRenderer;  // may be missing
    std::string _pictureName;

    base::Ref<TeamEventManager> _events;
};

// Serves all four windows. It notes the player's choice and closes; TeamEventFlows goes on from there.
class TeamEventModalController : public EventBaseModalsController<TeamEventModalPresenter> {
public:
    static inline bool OpponentsDebug = false;  // a switch of the testers' panel

    using EventBaseModalsController::Setup;
    void Setup(std::shared_ptr<TeamEventVisit> visit) { _visit = std::move(visit); }
    void Init(IContext& context) override;
    int DisplayPriority() const override { return -100; }

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void OnChosen(TeamEventChoice choice, int chestIndex);
    void PrepareTapLog();

    base::Ref<TeamEventManager> _events;
    base::Ref<IAccountManager> _account;
    std::shared_ptr<TeamEventVisit> _visit;
};

}  // namespace Zelk
