#pragma once

#include "base/OrderedMap.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace Zelk {

class GenericInfoPanel;
class LocalizedText;
class ProgressBar;
class UIRewardComponent;

// How much of a scene is built, with the gift at its end that tells what the scene pays. One stands over the story
// button, one at the top while the player builds.
class SceneProgressBar : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::Button> Button;  // none at the top

    void SetScene(const std::string& nameTextId, const base::OrderedMap<std::string, int>& reward);
    void SetProgress(float share, int total);
    void SetFilling(bool isFilling) { _highlight->SetActive(isFilling); }
    void PlayHighlight(bool isCompleted);

protected:
    void OnCreate() override;

private:
    void ListReward();

    base::Ref<ProgressBar> _bar;
    base::Ref<engine::Label> _progressText;
    base::Ref<LocalizedText> _name, _remainingText;
    base::Ref<engine::SceneObject> _highlight, _gift;
    base::Ref<GenericInfoPanel> _speechBubble;
    base::Ref<UIRewardComponent> _rewardList;
    base::OrderedMap<std::string, int> _reward;
    int _remaining = 0;
};

}  // namespace Zelk
