/*
 * Draws the album: Setup turns the view models into list rows and totals, and events carry the
 * player's taps to the subscribers. The models in the list are the ones that the lookups and
 * scrolling methods work on, so Setup has to come before them. Rows call back through the Album
 * overrides, to ask whether they are watched and to report taps and seen states. The tutorial is a
 * coroutine that goes through the same handlers as real taps.
 */
#include "collection/album/CollectionMainModalViewPresenter.h"

#include "base/Clock.h"
#include "core/analytics/events/InteractionEvents.h"
#include "engine/ui/Canvas.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/ModalsController.h"
#include "ui/widgets/lists/LoopScrollAnimaionController.h"

namespace Zelk {

DESCRIBE(CollectionMainModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_list), FIELD(_setItemTemplate),
         FIELD(_topButton), FIELD(_bottomButton), FIELD(_infoButton), FIELD(_setsProgressButton),
         FIELD(_cardsProgressButton), FIELD(_setsProgress), FIELD(_cardsProgress), FIELD(_speechBubble),
         FIELD(_rewardSpeechBubble), FIELD(_tokenProgressWidget), FIELD(_wildCardButtonWidget), FIELD(_tutorialHolder),
         FIELD(_tutorialTip), FIELD(_tutorialTarget), FIELD(_tutorialText), FIELD(_focusScrollDuration),
         FIELD(_scrollDuration), FIELD(_jumpButtonsSeconds));

void CollectionMainModalViewPresenter::OnContextInitialized(IContext& context) {
    _modals = context.Resolve<IModalsManager>();
}

void CollectionMainModalViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _infoButton->Clicked.Add(this, &CollectionMainModalViewPresenter::OnInfo);
    _topButton->Clicked.Add(this, [this] { ScrollToListItem(0, _focusScrollDuration); });
    _bottomButton->Clicked.Add(this,
                               [this] { ScrollToListItem(int(_list->contentModel.size()) - 1, _focusScrollDuration); });
    _tutorialTarget->Clicked.Add(this, [this] { _isTargetTapped = true; });
    _setsProgressButton->Clicked.Add(this, [this] {
        _speechBubble->ShowSpeechBubble("COLLECTION_SETS_PROGRESS", _setsProgress->Owner(),
                                        {_totals.completedSets, _totals.sets, _totals.unlockedSets});
    });
    _cardsProgressButton->Clicked.Add(this, [this] {
        _speechBubble->ShowSpeechBubble("COLLECTION_CARDS_PROGRESS", _cardsProgress->Owner(),
                                        {_totals.collectedCards, _totals.cards});
    });
}

// The two buttons that jump to the ends stay a moment after the list has stopped, or nobody could hit them.
void CollectionMainModalViewPresenter::OnUpdate() {
    if (_list->GetComponent<engine::ScrollView>()->IsDragged()) {
        _rewardSpeechBubble->HideSpeechBubble();
        // The time runs from the last frame with a drag, not from the end of the movement: with
        // the default of 1.2 seconds, a drag that ends at 10.0 keeps the buttons until 11.2.
        _jumpButtonsUntil = base::Clock::RealTime() + _jumpButtonsSeconds;
    }
    const bool canJump = base::Clock::RealTime() < _jumpButtonsUntil;
    _topButton->Owner().SetActive(canJump);
    _bottomButton->Owner().SetActive(canJump);
}

void CollectionMainModalViewPresenter::OnHide() {
    // Closing the album can cut the tutorial short, so its holder is switched off here as well as
    // at its end.
    _tutorialHolder->SetActive(false);
    _jumpButtonsUntil = 0;
    _list->Clear();
}

// --- The sets ---

void CollectionMainModalViewPresenter::Setup(std::vector<CollectionSetViewModel> sets) {
    _totals = {};
    _list->contentModel.clear();
    for (CollectionSetViewModel& set : sets) {
        // Sets still to come do not count as sets: with five rows, one of them ComingSoon, the bar
        // ends at 4. The totals have to be read before the model is moved into the list below.
        _totals.sets += set.State != CardSetState::ComingSoon;
        _totals.cards += set.Progress.target;
        _totals.unlockedSets += set.IsOpen();
        _totals.completedSets += set.Progress.IsComplete();
        _totals.collectedCards += set.Progress.current;
        _list->contentModel.push_back({std::move(set), _setItemTemplate});
    }
    _list->RefreshVisibleLayout();
    _setsProgress->SetupProgressBar(_totals.unlockedSets, _totals.sets);
    _cardsProgress->SetupProgressBar(_totals.collectedCards, _totals.cards);
}

// The list holds each model by value in a std::any, and the cast gives a reference into it, so a
// change made through it lands in the list. The reference is good until Setup or OnHide clears the
// list.
CollectionSetViewModel& CollectionMainModalViewPresenter::ModelOf(int index) const {
    return std::any_cast<CollectionSetViewModel&>(_list->contentModel.at(index).model);
}

int CollectionMainModalViewPresenter::IndexOf(const std::string& setUid) const {
    for (int index = 0; index < std::ssize(_list->contentModel); index++) {
        if (ModelOf(index).Set->Uid == setUid) return index;
    }
    return -1;
}

void CollectionMainModalViewPresenter::HideBubbles() {
    _speechBubble->HideSpeechBubble();
    _rewardSpeechBubble->HideSpeechBubble();
}

engine::Tween CollectionMainModalViewPresenter::ScrollToListItem(int index, float seconds) {
    HideBubbles();
    const float position = _list->CalcContentPositionAtNormalizedPosition(_list->CalcNormalizedItemPosition(index));
    return _list->GetComponent<LoopScrollAnimaionController>()->AnimateScrollMotionToPosition(position, seconds,
                                                                                              engine::Ease::InOutQuad);
}

void CollectionMainModalViewPresenter::ScrollToNewCards() {
    // The list stays at this position if no set has new cards; otherwise it scrolls from here to
    // the first set that has some.
    _list->SetContentNormalizedPosition(0);
    for (int index = 0; index < std::ssize(_list->contentModel); index++) {
        if (ModelOf(index).NewCardsAmount == 0) continue;
        ScrollToListItem(index, _focusScrollDuration);
        return;
    }
}

CollectionSetItem* CollectionMainModalViewPresenter::FocusOnSet(const std::string& setUid) {
    const int index = IndexOf(setUid);
    if (index < 0) return nullptr;
    HideBubbles();
    // A scroll still running would carry the row away from where ScrollTo puts it. ForceSpawnItem
    // then yields the row object, so that the caller has its centre at once. The cast holds
    // because Setup gives each entry the set template.
    _list->GetComponent<LoopScrollAnimaionController>()->StopAllAnimations();
    _list->ScrollTo(index);
    return static_cast<CollectionSetItem*>(_list->ForceSpawnItem(index));
}

// --- What the rows ask and tell ---

bool CollectionMainModalViewPresenter::IsOnTop() const {
    const ModalsController* top = _modals->CurrentActiveModal();
    return top && top->GetView() == this;
}

// A row is watched when its centre lies inside the list's rectangle on the screen and no other
// modal is in front. A row that merely peeps in at the edge does not count, and its transition
// goes on waiting.
bool CollectionMainModalViewPresenter::IsWatched(const CollectionSetItem& row) const {
    const engine::Rect window = engine::Canvas::ScreenRect(*_list->Owner().Rect());
    return IsOnTop() && window.Contains(engine::Canvas::ScreenRect(*row.CenterPoint().Rect()).Centre());
}

void CollectionMainModalViewPresenter::OnOpenSet(const CardSetRow& set) {
    HideBubbles();
    AudioProxy::PlaySound("GenericButtonTap");
    CardsModalButtonPressed(set);
}

void CollectionMainModalViewPresenter::OnClaimSet(const CardSetRow& set) {
    HideBubbles();
    ClaimSetButtonPressed(set);
}

void CollectionMainModalViewPresenter::OnShowReward(const CardSetRow& set, const engine::SceneObject& button) {
    _rewardSpeechBubble->ShowReward(*set, button);
}

void CollectionMainModalViewPresenter::OnStateSeen(const std::string& setUid) {
    // The model in the list is marked too, not just the event raised: a row filled from it again
    // would otherwise play the same transition once more.
    if (const int index = IndexOf(setUid); index >= 0) ModelOf(index).IsStateSeen = true;
    StateSeen(setUid);
}

void CollectionMainModalViewPresenter::OnInfo() {
    LogInteraction("tap_on_hud", "collections", "info");
    HideBubbles();
    AudioProxy::PlaySound("GenericButtonTap");
    InfoModalButtonPressed();
}

// --- The first visit ---

base::Async<> CollectionMainModalViewPresenter::Tutorial() {
    if (_list->contentModel.empty()) co_return;
    _tutorialHolder->SetActive(true);
    _tutorialTarget->Owner().SetActive(false);
    _tutorialTip->SetActive(false);
    // Jumps to the last set and then scrolls back to the first, so that the player sees the sets
    // go by.
    _list->ScrollTo(int(_list->contentModel.size()) - 1);
    co_await ScrollToListItem(0, _scrollDuration).Done();

    co_await PointAt(_infoButton->Owner(), "COLLECTION_TUTORIAL_INFO");
    // The tap has gone to the tutorial's target and not to the button beneath it, so the handler
    // is called from here.
    OnInfo();
    while (_modals->IsShowingModal(ModalsType::CollectionInfoModal, true)) co_await base::NextFrame();

    if (const auto* first = _list->ViewOf(0)) {
        co_await PointAt(first->Owner(), "COLLECTION_TUTORIAL_SET");
        OnOpenSet(ModelOf(0).Set);
    }
    _tutorialHolder->SetActive(false);
}

// Until the player taps there. Nothing else takes a tap meanwhile.
base::Async<> CollectionMainModalViewPresenter::PointAt(const engine::SceneObject& target, const char* textId) {
    engine::SceneObject& frame = _tutorialTarget->Owner();
    frame.Rect()->SetSize(target.Rect()->Size());
    // The target can have another parent than the frame, so its centre goes through screen
    // coordinates into the space of the frame's parent.
    frame.SetLocalPosition(
        {engine::Canvas::LocalPoint(*frame.Parent(), engine::Canvas::ScreenRect(*target.Rect()).Centre())});
    frame.SetActive(true);
    _tutorialText->SetTextId(textId);
    _tutorialTip->SetActive(true);
    // Cleared before the wait, so that a tap from an earlier step does not count for this one.
    for (_isTargetTapped = false; !_isTargetTapped;) co_await base::NextFrame();
    frame.SetActive(false);
    _tutorialTip->SetActive(false);
}

}  // namespace Zelk
