/*
 * Shows a scene's progress as a bar, a count and a gift. SetScene and SetProgress also store the
 * reward and the stars left, which are written into the speech bubble only when it opens.
 */
#include "hud/bottom/SceneProgressBar.h"

#include "hud/widgets/GenericInfoPanel.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(SceneProgressBar, BASE(engine::Component), FIELD(Button), FIELD(_bar), FIELD(_progressText), FIELD(_name),
         FIELD(_remainingText), FIELD(_highlight), FIELD(_gift), FIELD(_speechBubble), FIELD(_rewardList));

void SceneProgressBar::OnCreate() { _speechBubble->Opened.Add(this, &SceneProgressBar::ListReward); }

void SceneProgressBar::SetScene(const std::string& nameTextId, const base::OrderedMap<std::string, int>& reward) {
    // The name label is optional, and an empty id leaves the old name standing.
    if (_name && !nameTextId.empty()) _name->SetTextId(nameTextId);
    _reward = reward;
    _gift->SetActive(!reward.empty());
}

void SceneProgressBar::SetProgress(float share, int total) {
    // Rounded, since a count that went through a float share can come back just under itself. A
    // share of 0.34 of 10 gives 3/10, with 7 remaining.
    const int current = int(std::nearbyint(share * float(total)));
    _remaining = total - current;
    _bar->SetProgress(share);
    _progressText->text = fmt::format("{}/{}", current, total);
}

void SceneProgressBar::PlayHighlight(bool isCompleted) {
    engine::SceneObject& object = isCompleted ? *_gift : _bar->Owner();
    // Ends a punch still under way, so that two don't work on the same scale.
    engine::Tween::KillAll(object);
    engine::Tween::PunchScale(object, isCompleted ? engine::Vec3(0.5f, 0.5f, 0) : engine::Vec3(0.05f, 0.2f, 0), 0.5f, 4,
                              0.5f);
}

void SceneProgressBar::ListReward() {
    _rewardList->SetupReward(_reward);
    _remainingText->SetTextId("HUD_SCENE_STARS_LEFT", {std::to_string(_remaining)});
}

}  // namespace Zelk
