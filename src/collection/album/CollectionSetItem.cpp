/*
 * Works out the state of a set and shows it as a row of the album. The view model is a snapshot of
 * the collection, and OnInit puts it on the row. A state that the player has not seen yet starts
 * from the look of the one before, and PlayTransition changes over once the row is watched. The
 * same row can be filled again, so OnInit has to replace what the last model left behind.
 */
#include "collection/album/CollectionSetItem.h"

#include "core/analytics/events/InteractionEvents.h"
#include "engine/assets/Assets.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(CollectionSetItem, BASE(LoopScrollListItem), FIELD(_setButton), FIELD(_rewardButton), FIELD(_openButton),
         FIELD(_icon), FIELD(_greyed), FIELD(_nameText), FIELD(_lockedText), FIELD(_progressBar), FIELD(_reward),
         FIELD(_notifierWidget), FIELD(_lock), FIELD(_seal), FIELD(_burst), FIELD(_transitionDelaySeconds));

// The order of the checks decides. A claimed set is Claimed whatever the other checks would say,
// and progress counts last, so a full set that cannot be unlocked yet is Locked.
static CardSetState StateOfSet(const std::string& uid, const CollectionManager& collection) {
    if (collection.IsClaimed(uid)) return CardSetState::Claimed;
    if (collection.Catalog().IsComingSoon(uid)) return CardSetState::ComingSoon;
    if (!collection.CanUnlockSet(uid)) return CardSetState::Locked;
    return collection.GetProgress(uid).IsComplete() ? CardSetState::Completed : CardSetState::Unlocked;
}

// The other fields read Set, since the parameter has been moved from. Members are initialized in
// the order of their declaration, so Set has to stay declared before them.
CollectionSetViewModel::CollectionSetViewModel(CardSetRow set, const CollectionManager& collection)
    : Set(std::move(set)),
      Progress(collection.GetProgress(Set->Uid)),
      State(StateOfSet(Set->Uid, collection)),
      UnlockLevelName(collection.Catalog().GetSetUnlockLevel(Set->Uid)),
      NewCardsAmount(collection.CountNewCardsInSet(Set->Uid)),
      IsStateSeen(collection.IsSetStateSeen(Set->Uid)) {}

void CollectionSetItem::OnCreate() {
    _setButton->Clicked.Add(this, &CollectionSetItem::OnTap);
    _openButton->Clicked.Add(this, &CollectionSetItem::OnClaim);
    _rewardButton->Clicked.Add(this, [this] { OwnAlbum().OnShowReward(_model->Set, _rewardButton->Owner()); });
    _notifierWidget->Init(_newCards);
}

void CollectionSetItem::OnInit(int index, const std::any& model) {
    LoopScrollListItem::OnInit(index, model);
    _model = std::any_cast<const CollectionSetViewModel&>(model);
    const CollectionSetConfig& set = *_model->Set;
    Owner().SetName(set.Uid);
    _nameText->SetTextId(set.Name);
    const bool hasIcon = engine::Assets::Has<engine::Sprite>(set.Uid);
    _icon->sprite = engine::Asset<engine::Sprite>(hasIcon ? set.Uid : "icon_cardpack");
    // A set without cards has a target of 0; the bar then gets 1 instead.
    _progressBar->SetupProgressBar(_model->Progress.current, std::max(1, _model->Progress.target));
    _reward->Clear();
    _reward->Setup(set.Reward);
    _newCards.SetNotifier(_model->NewCardsAmount);
    if (_model->State == CardSetState::ComingSoon) {
        _lockedText->SetTextId("COMING_SOON_BUTTON_TITLE");
    } else {
        _lockedText->SetTextId("COLLECTION_LOCKED_SET_LEVEL", {_model->UnlockLevelName});
    }

    // A transition begun for the earlier model would otherwise go on and change the row under the
    // new one.
    _transition.Stop();
    const bool isNews = _model->IsOpen() && !_model->IsStateSeen;
    // One step back: an unseen Unlocked is first drawn as Locked, Completed as Unlocked and
    // Claimed as Completed. This needs the four to be consecutive enum values in that order.
    ShowState(isNews ? CardSetState(int(_model->State) - 1) : _model->State);
    if (isNews) _transition = Start(PlayTransition());
}

void CollectionSetItem::ShowState(CardSetState state) {
    const bool isOpen = state >= CardSetState::Unlocked;
    _greyed->grey = isOpen ? 0 : 1;
    _lock->SetActive(state == CardSetState::Locked);
    _lockedText->Owner().SetActive(!isOpen);
    _progressBar->Owner().SetActive(isOpen && state != CardSetState::Completed);
    _rewardButton->Owner().SetActive(isOpen && state != CardSetState::Claimed);
    _openButton->Owner().SetActive(state == CardSetState::Completed);
    // Goes by the model and not by the state on show: a claimed set that is still drawn as
    // Completed has the button visible, but it must not take a tap.
    _openButton->interactable = _model->State == CardSetState::Completed;
    _seal->SetActive(state == CardSetState::Claimed);
}

base::Async<> CollectionSetItem::PlayTransition() {
    do {
        co_await base::Seconds(_transitionDelaySeconds);
    } while (!OwnAlbum().IsWatched(*this));

    const CardSetState state = _model->State;
    if (state == CardSetState::Unlocked) co_await engine::Tween::Play(*_lock, "wobble").Done();
    ShowState(state);
    engine::SceneObject& news = state == CardSetState::Claimed     ? *_seal
                                : state == CardSetState::Completed ? _openButton->Owner()
                                                                   : CenterPoint();
    engine::Tween::Play(news, "pop");
    _burst->Owner().SetPosition(news.Position());
    _burst->Play();
    AudioProxy::PlaySound("Unlock");
    // Reported last: a transition stopped before this point stays unseen, so the row plays it
    // again when it is next filled.
    OwnAlbum().OnStateSeen(_model->Set->Uid);
}

void CollectionSetItem::OnTap() {
    if (_model->IsOpen()) {
        LogInteraction("tap_on_hud", "collections", "set");
        return OwnAlbum().OnOpenSet(_model->Set);
    }
    AudioProxy::PlaySound("GenericLockedButtonTap");
    if (!engine::Tween::IsTweening(ScalingRoot())) engine::Tween::Play(ScalingRoot(), "shake");
}

void CollectionSetItem::OnClaim() {
    // Keeps a second tap from claiming again meanwhile; ShowState sets the flag anew when the row
    // is refilled.
    _openButton->interactable = false;
    LogInteraction("tap_on_hud", "collections", "claim");
    OwnAlbum().OnClaimSet(CardSetRow(_model->Set));  // a copy: the claim fills this row anew
}

}  // namespace Zelk
