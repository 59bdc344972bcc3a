#pragma once

#include "config/IConfig.h"
#include "level/GameController.h"
#include "level/hud/LevelBanner.h"

namespace Zelk {

// A line for the great moments of a level: heard, and where the table has words for it, shown on the banner.
class Match3SpecialVoiceoversPlayer : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    void ResetOnRetry() { _lastGoalProgress = 0; }

    // As often as its row says.
    void Play(M3SpecialVoiceovers voiceover);

private:
    void WatchLastGoal(const GoalsSystem& goals);
    base::Async<> Encourage();

    base::Ref<IConfig> _config;
    base::Ref<GameController> _game;
    base::Ref<LevelHolder> _holder;
    base::Ref<LevelBanner> _banner;
    float _lastGoalProgress = 0;
};

}  // namespace Zelk
