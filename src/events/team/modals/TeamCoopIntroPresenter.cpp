/*
 * Fills the intro window with words that depend on the visit and on whether the player has a team,
 * and turns its button into a choice. OnRefresh picks the texts, while OnButton asks for the team
 * again at the click, so the choice follows the membership of that moment. The choice goes out
 * through the Chosen event of the base class.
 */
#include "core/device/Connectivity.h"
#include "core/text/ILocalizationManager.h"
#include "events/team/modals/TeamEventModal.h"
#include "player/IAccountManager.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Explains an event of either kind, and leads to it, or first to a team.
class TeamCoopIntroPresenter : public TeamEventModalPresenter {
public:
    DESCRIBED;
    void OnTeamChanged() override {
        // Only the texts depend on the team, so the window stays open and is filled anew, unless
        // the event is gone.
        if (TeamEvent* event = ShownEvent()) OnRefresh(*event);
    }

protected:
    void OnCreate() override;
    void OnRefresh(TeamEvent& event) override;

private:
    bool IsInTeam() const { return _services->Resolve<IAccountManager>()->IsInTeam(); }
    void OnButton();

    base::Ref<LocalizedText> _descriptionLocText, _buttonText;
    base::Ref<engine::Button> _button;
};
DESCRIBE(TeamCoopIntroPresenter, BASE(TeamEventModalPresenter), FIELD(_descriptionLocText), FIELD(_buttonText),
         FIELD(_button));

void TeamCoopIntroPresenter::OnCreate() {
    TeamEventModalPresenter::OnCreate();
    _button->Clicked.Add(this, &TeamCoopIntroPresenter::OnButton);
}

void TeamCoopIntroPresenter::OnRefresh(TeamEvent& event) {
    const TeamEventKind& kind = event.Kind();
    if (_visit.infoMode) {
        _descriptionLocText->SetTextId(kind.infoDescription);
        _buttonText->SetTextId("TEAM_COOP_BUTTON_CONTINUE");
    } else {
        _descriptionLocText->SetTextId(IsInTeam() ? kind.inTeamDescription : kind.notInTeamDescription,
                                       {event.MainTitle()});
        _buttonText->SetTextId(IsInTeam() ? "TEAM_COOP_BUTTON_PLAY" : "TEAM_COOP_BUTTON_JOIN");
    }
}

void TeamCoopIntroPresenter::OnButton() {
    // Going on needs a connection. Offline nothing is chosen and a text floats at the button, but
    // if the event is gone the window closes.
    if (Connectivity::Reachable) return Choose(IsInTeam() ? TeamEventChoice::Play : TeamEventChoice::Team);
    const TeamEvent* event = ShownEvent();
    if (!event) return Choose(TeamEventChoice::Close);
    _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&_button->Owner(), "OFFLINE_EVENT_START",
                                                                 {event->MainTitle()});
}

}  // namespace Zelk
