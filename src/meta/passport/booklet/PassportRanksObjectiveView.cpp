/*
 * Dresses a rank's tile for its state and passes a tap on, together with the tile itself, to
 * whoever listens. Deciding what the tap means is left to the listener.
 */
#include "meta/passport/booklet/PassportRanksObjectiveView.h"

namespace Zelk {

DESCRIBE(PassportRanksObjectiveView, BASE(engine::Component), FIELD(_inProgressHolder), FIELD(_readyToClaimHolder),
         FIELD(_claimedHolder), FIELD(_reward), FIELD(_title), FIELD(_description), FIELD(_rankButton), FIELD(_image),
         FIELD(_greyed), FIELD(_animator));

void PassportRanksObjectiveView::OnCreate() {
    _rankButton->Clicked.Add(this, [this] { Clicked(*this); });
}

void PassportRanksObjectiveView::Setup(const Quest::Objective& objective, ObjectiveState state, bool isNext) {
    const bool isDone = state == ObjectiveState::Done, isClaimed = state == ObjectiveState::Claimed;
    _objectiveUid = objective.Uid;
    Owner().SetName(objective.Uid);
    _image->Show(objective.Thumbnail);
    _title->SetTextId(objective.Title);
    _description->SetTextId(objective.Desc);

    // A claimed tile takes no more taps; one still out of reach does, so that its reward can be
    // looked at.
    _rankButton->interactable = !isClaimed;
    _greyed->grey = isDone || isClaimed ? 0 : 1;
    _inProgressHolder->SetActive(isNext && !isClaimed);
    _claimedHolder->SetActive(isClaimed);
    // The reward takes the place of the description only while it waits to be claimed.
    _description->Owner().SetActive(!isDone);
    _readyToClaimHolder->SetActive(isDone);
    if (isDone) _reward->SetupReward(objective.Reward);
}

}  // namespace Zelk
