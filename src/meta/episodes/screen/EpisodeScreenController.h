#pragma once

#include "hud/flow/FlowMessages.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "meta/episodes/screen/EpisodeConstruction.h"
#include "meta/flow/FlowActionsScreenController.h"

namespace Zelk {

// Home. Shows the scene that is being built, with its intro the first time, or replays a finished one.
class EpisodeScreenController : public ControllerOf<EpisodeScreenViewPresenter, FlowActionsScreenController> {
public:
    // For tutorials. Null during a replay, and while the screen is left.
    EpisodeConstruction* Construction() const { return _showing ? _showing->construction.get() : nullptr; }

    void DisposeContext() override;
    void ResetAutoPopups(Flow& flow) override;
    float CTADelay() const override { return View().CTADelay; }

protected:
    void OnShow() override;
    void OnTransitionCompleted() override;
    void OnHide() override;
    void OnBuildRequested(const BuildEpisodicSceneEvent& request) override;

private:
    // What belongs to one showing. Its coroutines end, and its holds let go, when the screen is left.
    struct Showing : base::Object {
        std::string sceneUid;
        EpisodicSceneOpenData openData;
        bool isReplay = false, hasIntro = false;
        base::Hold intro, longPress;
        std::unique_ptr<EpisodeConstruction> construction;
    };

    void BeginShowing();
    void Subscribe();
    static base::Async<> PlayIntro(Showing& showing, EpisodeScreenController* screen);
    static base::Async<> PlayReplay(Showing& showing, EpisodeScreenViewPresenter* view);
    void OnExitButtonClicked();
    void OnLongPress(bool isPressed);

    base::Ref<EpisodicScenesManager> _scenes;
    base::Ref<IEpisodeTaskManager> _tasks;
    base::Ref<GenericHudManager> _hud;
    std::unique_ptr<Showing> _showing;
};

}  // namespace Zelk
