#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "hud/rewards/GoalRewardsWidget.h"
#include "hud/rewards/IRewardPresenter.h"

namespace Zelk {

class AsyncLoadableImage;
class AsyncLoadablePrefab;
class LocalizedText;

// A gift that opens under a heading, and what was in it. For any window that hands something over: "hud/RewardScreen".
class GenericRewardScreen : public engine::Component {
public:
    DESCRIBED;
    base::Event<> CloseButtonClicked;

    void Init(IContext& context);
    void SetupHeader(const std::string& textId, const std::vector<std::string>& args);
    void SetupSubtitle(const std::string& textId, const std::vector<std::string>& args);  // none for an empty id
    void SetupReward(CurrencyDictionary reward, const std::optional<RewardViewOverride>& viewOverride);
    // Whoever taps on through a row of gifts stops at this one, since collecting it passes up an offer.
    void SetHasOffer(bool hasOffer);
    // Nothing more comes out, and what is out is ready to fly to the counters.
    void StartOutroAnimation(const CurrencyDictionary& granted);

private:
    void ShowCustomGift(const RewardViewOverride& look);

    base::Ref<engine::Button> _closeButton;
    base::Ref<engine::SceneObject> _giftAnimation;
    base::Ref<engine::Animator> _customGift;
    base::Ref<AsyncLoadableImage> _customImage;
    base::Ref<AsyncLoadablePrefab> _customPrefab;
    base::Ref<LocalizedText> _headerText, _titleText;
    base::Ref<GoalRewardsWidget> _goalRewardsWidget;
};

}  // namespace Zelk
