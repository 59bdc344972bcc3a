#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "meta/city/markers/POIMarkerController.h"

#include <deque>

namespace Zelk {

ENUM(LevelAnimalState, None, WaitingForCompletion, Completed)

// The button of one level on the map: its number, difficulty and stars, and what has changed since the last visit.
class LevelMarkerController : public engine::Component {
public:
    DESCRIBED;

    base::Event<LevelMarkerController&> Clicked;

    // They play one after the other, from Init on.
    void AddLandingAnimation(bool isLast);
    void AddStageAnimation(int stage);
    void AddUnlockAnimation(bool withDelay);

    void Init(IContext& context, const PBGame::LevelState& level, POIMarkerController::Clicked poiMarkerCallback);
    void RestoreMarker();  // nothing plays or waits any more, and it can show another level
    const std::string& GetSourceUid() const { return _levelUid; }
    void RefreshPOIMarker(IContext& context, const PBGame::LevelState& level);
    bool TryHandlePOIMarkerClick();

    void SetupVisitorIcon(bool visitorActive) { _visitorIcon->SetActive(visitorActive); }
    // The figure is the view "Animals/" and its uid; one that does not exist is left out.
    void SetupAnimal(LevelAnimalState animalState, const std::string& animalUid);

private:
    struct Animation {
        std::string state;
        float delay = 0;
    };
    void OnClick() { Clicked(*this); }
    base::Async<> PlayMarkerAnimation();
    void UpdateProgress(int stage);

    // --- For its clips ---
    void AnimationFinished() { _animationFinished = true; }
    void Star1IntroEvent();
    void Star2IntroEvent();
    void Star3IntroEvent();

    base::Ref<engine::Label> _text;
    base::Ref<engine::Animator> _animator;
    std::vector<base::Ref<engine::SceneObject>> _iconsHolders;  // of one, two and three stars
    base::Ref<engine::SceneObject> _hardDifficultyHolder, _superHardDifficultyHolder;
    base::Ref<engine::SceneObject> _passedHolder, _greenHolder, _visitorIcon, _animalHolder, _poiMarkerT;
    engine::Asset<engine::Template> _poiMarkerPrefab;
    float _delayBeforeStartAnimation = 2, _delayBeforeUnlockAnimation = 2, _animalSize = 0.3f;
    std::string _completedLevelAnimalAnimationName, _waitingForCompetionLevelAnimalAnimationName;

    base::Ref<POIMarkerController> _poiMarkerController;
    POIMarkerController::Clicked _poiMarkerCallback;
    std::deque<Animation> _animations;
    std::string _levelUid, _animalInstanceUid;
    int _stage = 0;
    bool _stageAnimation = false, _animationFinished = false;
};

}  // namespace Zelk
