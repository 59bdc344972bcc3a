/*
 * Shows a chest by two means at once, a skeleton that is closed or opened and an animator for its
 * sign, both looked up in one table by the chest's state. A state is either set at once or played
 * from the former one, which the view remembers. The bubbles belong to a tapped chest and hold
 * words alone, or words with rewards that are placed clear of the tip.
 */
#include "events/team/modals/MilestoneChestView.h"

#include "core/text/TextUtility.h"

namespace Zelk {

DESCRIBE(MilestoneChestView, BASE(engine::Component), FIELD(_chestAnimator), FIELD(_skeleton),
         FIELD(_milestoneScoreText), FIELD(_button));
DESCRIBE(MilestoneSpeechBubbleView, BASE(engine::Component), FIELD(_speechBubbleForText), FIELD(_speechBubbleForReward),
         FIELD(_rewardComponent), FIELD(_rewardFromTip));

namespace {

struct ChestLook {
    const char *animation, *animatorState, *trigger;
};

// In the order of MilestoneState.
constexpr std::array<ChestLook, 4> chestLooks{{{"closed", "DefaultState", nullptr},
                                               {"opened", "CheckmarkState", nullptr},
                                               {"closed", "ReadyToCollectState", "AllowCollect"},
                                               {"opened", "CheckmarkState", "Collect"}}};

// A state outside the table gets the first entry, a closed chest, instead of reading past the end.
const ChestLook& LookOfChest(PBGame::MilestoneState state) {
    return chestLooks[size_t(state) < chestLooks.size() ? size_t(state) : 0];
}

}  // namespace

void MilestoneChestView::OnCreate() {
    _button->Clicked.Add(this, [this] { Tapped(); });
}

void MilestoneChestView::Refresh(int score, bool showsScore, bool interactable) {
    _milestoneScoreText->text = ToCurrency(score);
    _milestoneScoreText->Owner().SetActive(showsScore);
    _button->interactable = interactable;
}

void MilestoneChestView::SetStateInstantly(PBGame::MilestoneState state) {
    _currentState = state;
    _skeleton->SetupPose();
    _skeleton->Set(LookOfChest(state).animation);
    _chestAnimator->Play(LookOfChest(state).animatorState);
}

void MilestoneChestView::AnimateToState(PBGame::MilestoneState state) {
    if (state == _currentState) return;
    const ChestLook &former = LookOfChest(std::exchange(_currentState, state)), &look = LookOfChest(state);
    // From the third state to the fourth, closed is set first, opened is queued and Collect is
    // triggered. From the first to the third the clip stays as it is and only the sign changes.
    if (std::string_view(former.animation) != look.animation) {
        _skeleton->Set(former.animation, false);
        _skeleton->Add(look.animation);
    }
    if (look.trigger) return _chestAnimator->SetTrigger(look.trigger);
    _chestAnimator->Play(look.animatorState);
}

// --- The bubbles ---

void MilestoneSpeechBubbleView::SetRewardAndText(const RewardDict& rewards, const std::string& textId, int number,
                                                 const engine::SceneObject& chest) {
    _speechBubbleForReward->ShowSpeechBubble(textId, chest, {int64_t(number)});
    // When the call above has closed the bubble instead of opening it, there is nothing to fill.
    if (!_speechBubbleForReward->IsShown()) return;
    _rewardComponent->SetupReward(rewards);
    // They stand between the words and the tip, which is above where the bubble hangs below its chest.
    const engine::RectTransform& bubble = *_rewardComponent->Owner().Parent()->Rect();
    // A bubble 400 high gives 200 - 150 = 50 with the default distance: 50 upwards if the pivot is
    // in the upper half, else 50 downwards.
    const float towardsTip = bubble.Size().y / 2 - _rewardFromTip;
    _rewardComponent->Owner().Rect()->SetAnchoredPosition({0, bubble.Pivot().y > 0.5f ? towardsTip : -towardsTip});
}

void MilestoneSpeechBubbleView::SetTextOnly(const std::string& textId, const engine::SceneObject& chest) {
    _speechBubbleForText->ShowSpeechBubble(textId, chest);
}

void MilestoneSpeechBubbleView::HideAll() {
    _speechBubbleForText->HideSpeechBubble();
    _speechBubbleForReward->HideSpeechBubble();
}

}  // namespace Zelk
