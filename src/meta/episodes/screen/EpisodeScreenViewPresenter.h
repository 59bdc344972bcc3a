#pragma once

#include "engine/motion/Particles.h"
#include "engine/scene/Template.h"
#include "meta/episodes/scene/EpisodeSceneView.h"
#include "ui/buttons/TouchAreas.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

// Home: one scene that fills the screen, and the two buttons of the construction view.
class EpisodeScreenViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;

    // --- Its pace, in seconds ---
    float CTADelay = 0.8f;
    float EditModeTopBarDelay = 0.25f, DelayForBuildAllButton = 0.1f;
    float PlusButtonsShowDelay = 0.1f, PlusButtonsAcceleration = 0.8f, DelayForInfo = 0.3f;
    float BuildButtonsShowDelay = 1.9f, DelayBetweenTasks = 0.9f;
    float IntroShowHudTime = 2.4f;
    int OnScreenButtonsCount = 3;
    std::string NotReadyTextId, SceneTaskCompleteSoundId, BatchBuildSoundId, SnapshotTaskSoundId;

    base::Event<> OnExitButtonClicked, OnBackgroundClicked;
    base::Event<bool> OnLongPress;  // true when it begins

    // Keeps the scene that stands if that shows the same.
    void Setup(const engine::Asset<engine::Template>& scene, const SceneTasks& tasks,
               const std::vector<std::string>& completedTasks);
    EpisodeSceneView& Scene() const { return *_sceneView; }
    BuildButton& BatchBuildButton() const { return *_batchBuildButton; }

    // The view draws back from close by, under the names of the place and of the scene.
    void ShowIntro(const std::string& cityTextId, const std::string& sceneTextId);
    base::Async<> IntroDone() { return _animator->Done(); }
    void ShowExitButton();
    void HideExitButton();
    void HideBuildButtons(const BuildButton* except = nullptr);  // the batch button too
    void PlaySoundAndHaptics();

    // One star for each that it costs. onLanded counts them from 0; done when none flies any more.
    base::Async<> FlyStars(engine::Vec2 from, BuildButton& to, std::function<void()> onLeft,
                           std::function<void(int)> onLanded);

protected:
    void OnCreate() override;
    void OnShow() override;
    void OnLateUpdate() override;

private:
    void ShowStarImpact(const engine::SceneObject& target);

    base::Ref<engine::SceneObject> _sceneHolder, _starTemplate;
    base::Ref<engine::Particles> _starImpactFx;
    base::Ref<engine::Animator> _animator;
    base::Ref<engine::Button> _bgButton, _exitButton;
    base::Ref<PressedDetector> _bgPressedDetector;
    base::Ref<BuildButton> _batchBuildButton;
    base::Ref<LocalizedText> _cityTitle, _sceneTitle;
    float _exitButtonDuration = 0.25f, _starFlyDuration = 0.6f, _starDelay = 0.12f;
    float _sceneLift = 120;
    std::string _starSoundId;

    base::Ref<EpisodeSceneView> _sceneView;
    engine::Asset<engine::Template> _shownScene;
    engine::Tween _exitButtonTween;
    engine::Vec2 _fittedTo;
};

}  // namespace Zelk
