#pragma once

#include "core/formats/RewardsUtility.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A bubble that a button opens and closes. "hud/RewardBubble" shows what is in a prize box, "hud/TextBubble" explains
// something. Put either last into a window, which it covers without catching touches:
//
//     _bubble->ShowHideRewardButtonPressed(row.reward, box.Position());
//
// While it is shown, any press only closes it.
class InfoBubble : public engine::Component {
public:
    DESCRIBED;

    void ShowHideButtonPressed();  // where it stands, with what it has
    void ShowHideRewardButtonPressed(const RewardDict& reward, engine::Vec3 position);
    void ShowHideTextButtonPressed(const std::string& textId, std::vector<base::FormatArgument> args = {});
    // The tip goes to that place in the world; the bubble itself stays within the window.
    void PointAt(engine::Vec3 position);

    // `onHidden` is called when it has gone; never if it was not shown.
    void HideRewardInfo(base::Delegate<> onHidden = nullptr);
    bool IsShown() const { return _speechBubbleShown; }

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void Show();

    base::Ref<engine::SceneObject> _bubble;  // its origin is the tip
    base::Ref<engine::RectTransform> _plate;
    base::Ref<engine::Button> _button;
    base::Ref<UIRewardComponent> _rewardInfo;
    base::Ref<LocalizedText> _text;
    float _widthOfPrize = 150, _margin = 24;

    bool _speechBubbleShown = false;
    engine::Tween _motion;
};

}  // namespace Zelk
