#pragma once

#include "config/IConfig.h"
#include "level/GameController.h"
#include "level/overlays/AwardRenderer.h"

namespace Zelk {

// A line for the great moments of a level: heard, and where the table has words for it, shown too.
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
    base::Ref<AwardRenderer> _awards;
    float _lastGoalProgress = 0;
};

}  // namespace Zelk
