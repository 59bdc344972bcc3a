/*
 * Turns the state of a stage into its row of icons, outline, opacity and greyness.
 */
#include "level/panels/StartLevelModalTierView.h"

namespace Zelk {

DESCRIBE(StartLevelModalTierView, BASE(engine::Component), FIELD(_row), FIELD(_completionOutlineHolder),
         FIELD(_rewardTemplate), FIELD(_canvasGroup), FIELD(_lockedCanvasGroupAlpha));

void StartLevelModalTierView::Setup(std::vector<ItemListPanelViewData> rewards, State state,
                                    std::optional<ItemListPanelViewData> token) {
    if (state == State::Passed) rewards.assign(1, {"icon_check", ""});
    // The token goes in after the rewards were replaced, so a passed stage with a token shows two
    // entries: token, then check mark.
    if (token && state != State::Locked) rewards.insert(rewards.begin(), *token);
    _rewardTemplate->Fill(*_row, rewards);
    _completionOutlineHolder->SetActive(state == State::Passed);
    _canvasGroup->alpha = state == State::Current ? 1 : _lockedCanvasGroupAlpha;
    _canvasGroup->grey = state == State::Locked ? 1 : 0;
}

}  // namespace Zelk
