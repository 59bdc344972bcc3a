#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "player/Location.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// The stamp of a city for one stage of its levels, the view "city/CityStamp". It fills as they reach that stage, and
// the later two carry the reward of the city's quest for it.
class PassportCityStamp : public ContextedUiBehaviour {
public:
    DESCRIBED;

    // In percent.
    void SetupLocationProgress(int goodStageProgress, int betterStageProgress, int bestStageProgress);
    void Setup(const std::string& locationUid);

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    void Fill(float share);
    void Claim();
    std::string QuestUid() const;

    Stage _stage = Stage::Good;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::SceneObject> _mark;
    base::Ref<engine::Image> _stampImage, _starImage;
    base::Ref<engine::Animator> _animator;
    std::string _animationTrigger;
    float _animationDelay = 0.5f, _animationTime = 1;
    base::Ref<UIRewardComponent> _reward;
    base::Ref<engine::Button> _claimButton;
    std::vector<base::Ref<engine::Animator>> _idleAnimators;

    base::Ref<IContext> _services;
    std::string _locationUid;
    engine::Tween _filling;
};

}  // namespace Zelk
