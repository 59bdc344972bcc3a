/*
 * Fills two spots on the mayor's map: a card with the current mayor and a bubble that greets a
 * player whose current round is still 0. Show clears both first, so they stay empty for other
 * events, then draws the cached mayor and requests a newer one, which redraws the card on arrival.
 */
#include "events/sidemap/map/MayorInfoController.h"

#include "events/competition/CompetitionArt.h"
#include "events/sidemap/MayorGameEvent.h"
#include "hud/dialogs/NarrativeCharacterWidget.h"
#include "hud/widgets/CurrentMayorInfoViewPresenter.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(MayorInfoController, BASE(engine::Component), FIELD(_infoBubble), FIELD(_currentMayor),
         FIELD(_infoBubbleHideDelay));

void MayorInfoController::Show(IContext& context) {
    _context = &context;
    Hide();
    auto* event = dynamic_cast<MayorGameEvent*>(CurrentSideMap(context));
    if (!event) return;
    const CompetitionArt art(context, event->Uid());
    art.Show(*_currentMayor, "current_mayor_info");
    event->OnRemoteDataUpdated.Add(this, &MayorInfoController::ShowCurrentMayor);
    ShowCurrentMayor(*event);
    event->RequestCurrentMayor();

    // The flag is touched only while the round is 0, so a later round does not use up the
    // greeting. It then comes once for this controller.
    if (event->CurrentRound() > 0 || std::exchange(_infoShown, true)) return;
    art.Show(*_infoBubble, "intro_info_bubble");
    _greeting = Greet();
}

void MayorInfoController::Hide() {
    // The greeting stops first, because it works on a widget inside the bubble that is cleared
    // next.
    _greeting.Stop();
    _infoBubble->Clear();
    _currentMayor->Clear();
}

base::Async<> MayorInfoController::Greet() {
    const base::Ref speaker(_infoBubble->GetComponentInChildren<NarrativeCharacterWidget>(true));
    const auto screens = _context->Resolve<IScreensManager>();
    while (screens && screens->IsTransitionInProgress()) co_await base::NextFrame();
    if (!speaker) co_return;
    speaker->Owner().SetActive(true);
    co_await speaker->Show();
    co_await base::Seconds(_infoBubbleHideDelay);
    // The bubble's content may have gone during the delay, so the speaker is checked again.
    if (speaker) co_await speaker->Hide();
    _infoBubble->Clear();
}

void MayorInfoController::ShowCurrentMayor(GameEventBase& event) {
    auto* card = _currentMayor->GetComponentInChildren<CurrentMayorInfoViewPresenter>(true);
    if (!card) return;
    const auto& mayor = static_cast<MayorGameEvent&>(event).CachedMayor();
    // With no mayor known yet, the card is set up explicitly as empty and does not keep an earlier
    // one.
    if (!mayor) return card->Setup(std::nullopt);
    card->Setup({{{mayor->AvatarUrl, mayor->Country}, mayor->Name}});
}

}  // namespace Zelk
