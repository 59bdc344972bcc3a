#pragma once

#include "config/IConfig.h"
#include "hud/flow/FlowAction.h"
#include "hud/tutorial/ITutorialPlaybackController.h"
#include "tutorial/TutorialStep.h"

namespace Zelk {

class IPlayerManager;
class PlayerProfileLocal;
class ScreensController;
struct TutorialConfig;

// Decides which tutorial plays, and when; one at a time. Those with a row in TutorialConfig come strictly one after
// another, by their `Order`. Those without one wait beside them and play whenever their moment has come. Rows without a
// `Prefab` play within the flow of a map screen. What has played, or is no longer wanted, is kept in the player's
// record under the row's `Name` and does not come again.
class TutorialPlaybackController : public engine::Component,
                                   public ITutorialPlaybackController,
                                   public IContextInitializable {
public:
    DESCRIBED;

    void InitializeByContext(IContext& context) override;
    // From the beginning, for the player that there is now. What plays is cut short and stays to be done.
    void StartTutorial();
    void StopTutorial();
    bool IsEnabled() const;

    // The one that plays; null if none does.
    TutorialStep* CurrentStep() const { return _playing ? _playing->step.get() : nullptr; }
    // Home is about to belong to a tutorial, or does.
    bool WantsMap() const;
    // The first whose moment has come; it counts as done from now on.
    std::unique_ptr<TutorialStep> TryToPlayFlowTutorial(base::Async<>& run);

    bool IsLevelBusyWithTutorial(const std::string& levelUid, int stage) const override;
    std::string TutorialLevelUidByBooster(const std::string& booster) const override;

protected:
    void OnUpdate() override;
    void OnDestroy() override { StopTutorial(); }

private:
    using Play = std::function<base::Async<>(TutorialStep& step)>;
    struct Tutorial {
        std::unique_ptr<TutorialSetup> setup;
        TutorialSetupType type;
        Play play;
        float order = 0;
        bool shouldRestart = false, needsBoard = false;
        std::vector<std::string> requiredBoosters = {};
        bool wasExamined = false;

        bool MayEnter() const { return type.mayEnter(*setup); }
        bool MustExit() const { return (!shouldRestart && setup->IsCompleted()) || type.mustExit(*setup); }
    };
    using Tutorials = std::vector<std::shared_ptr<Tutorial>>;
    struct Playing {
        std::shared_ptr<Tutorial> tutorial;
        std::unique_ptr<TutorialStep> step;
        base::Async<> run;
    };

    void ReadRow(const TutorialConfig& row);
    Play FindStep(const std::string& name) const;
    void Begin(std::shared_ptr<Tutorial> tutorial);
    void EndPlaying();
    void Complete(const TutorialSetup& setup);
    void Report(const TutorialSetup& setup);
    bool PlayJustInTime();
    void PlaySequence();
    void OnScreenChanged(ScreenType screen, ScreensController*);
    void TopUpBoosters();

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<PlayerProfileLocal> _profile;

    Tutorials _sequence, _justInTime, _flow;  // still to be done
    base::OrderedMap<std::string, std::string> _tutorialLevelUidByBooster;
    std::optional<Playing> _playing;
    bool _isRunning = false;
};

}  // namespace Zelk
