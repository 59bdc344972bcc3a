#pragma once

#include "core/context/IContext.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"

namespace Zelk {

class IEpisodeTaskManager;
class IEpisodicScenesManager;
class LevelFlowButton;
class LocalizedText;
class SceneProgressBar;
struct EpisodicTaskCompletedEvent;

// Where a player who has won every level is led when he asks for one: to the event for him, or to its result. Otherwise
// he reads why not, over the button if there is one.
void GoOnAfterLastLevel(const IContext& context, engine::SceneObject* button = nullptr);

// The flow buttons of the episode screen: the next level, or the event after the last one, and the story.
class MapScreenCombinedFlowButtonsController : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context);
    void Setup();

    // How many of the unfinished scenes the stars pay for; one that is too dear is passed over.
    static int CountAffordableScenes(int stars, const std::vector<int>& remainingCosts);

protected:
    void OnUpdate() override;

private:
    struct Balance {
        int current = 0, total = 0;
        float Share() const { return total > 0 ? float(current) / float(total) : 0; }
    };
    Balance BalanceOfScene() const;
    void SetupEndOfContent();
    void RefreshProgressBar();
    void SetBars(float share, int total);
    void UpdateNotifiers();
    void AnimateProgress(const EpisodicTaskCompletedEvent&);
    base::Async<> Fill(Balance balance);

    void OnStoryTap();
    void OnProgressBarTap();
    void OnEndOfContentTap();

    base::Ref<LevelFlowButton> _levelFlowButton;
    base::Ref<engine::Button> _storyButton, _endOfContentButton;
    base::Ref<LocalizedText> _storyButtonTitle, _endOfContentText;
    std::vector<base::Ref<SceneProgressBar>> _progressBars;
    float _progressBarAnimationLength = 0.5f, _progressBarAnimationDelay = 0.7f;

    base::Ref<IContext> _context;
    base::Ref<IEpisodicScenesManager> _scenes;
    base::Ref<IEpisodeTaskManager> _tasks;
    base::Async<> _filling;
    float _progressBarValue = 0;
    int _knownStars = -1;
    bool _wasReachable = true;
};

}  // namespace Zelk
