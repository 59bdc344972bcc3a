/*
 * Shows one level on the map and plays what has changed on it as a queue of animator states. The
 * Add methods fill the queue and must be called before Init, which reads what they set, fills in
 * the view and starts PlayMarkerAnimation. That coroutine works through the queue and waits after
 * each state until the clip calls AnimationFinished. RestoreMarker brings the marker back to a
 * neutral state, so that Init can be called again for another level.
 */
#include "meta/city/markers/LevelMarkerController.h"

#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "engine/assets/Assets.h"
#include "engine/motion/Skeleton.h"
#include "engine/ui/RectTransform.h"
#include "level/LevelConfigExtension.h"
#include "meta/city/map/MapLoadable.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

// The clip callbacks are listed by name beside the fields. AnimationFinished is the one that ends
// the wait in PlayMarkerAnimation, so its name has to match the event in the clips.
DESCRIBE(LevelMarkerController, BASE(engine::Component), FIELD(_text), FIELD(_animator), FIELD(_iconsHolders),
         FIELD(_hardDifficultyHolder), FIELD(_superHardDifficultyHolder), FIELD(_passedHolder), FIELD(_greenHolder),
         FIELD(_visitorIcon), FIELD(_animalHolder), FIELD(_poiMarkerT), FIELD(_poiMarkerPrefab),
         FIELD(_delayBeforeStartAnimation), FIELD(_delayBeforeUnlockAnimation), FIELD(_animalSize),
         FIELD(_completedLevelAnimalAnimationName), FIELD(_waitingForCompetionLevelAnimalAnimationName),
         METHOD(OnClick), METHOD(AnimationFinished), METHOD(Star1IntroEvent), METHOD(Star2IntroEvent),
         METHOD(Star3IntroEvent));

static constexpr const char* unlockState = "UnlockLevel";

// --- What it shows ---

void LevelMarkerController::Init(IContext& context, const PBGame::LevelState& level,
                                 POIMarkerController::Clicked poiMarkerCallback) {
    _levelUid = level.SourceUid.Or("");
    _stage = level.Stage;
    _poiMarkerCallback = std::move(poiMarkerCallback);
    const auto config = context.Resolve<IConfig>()->Get<ProgressionLevelConfig>(_levelUid);
    const auto place = context.Resolve<IConfig>()->Get<LevelViewConfig>(_levelUid);
    // Fits the marker to the width in the table: a width of 120 for a marker 240 wide gives 0.5.
    // The same factor is used for the height, so the marker keeps its proportions.
    const float scale = ToVector2(place->Size).x / Owner().Rect()->Size().x;
    Owner().SetName(fmt::format("level_marker_{}_{}", _levelUid, _stage));
    Owner().SetLocalPosition(ToVector2(place->Position));
    Owner().SetLocalScale({scale, scale, 1});
    Owner().SetActive(true);

    _text->text = LevelConfigExtension::GetLevelName(*config);
    _hardDifficultyHolder->SetActive(config->Difficulty == 1);
    _superHardDifficultyHolder->SetActive(config->Difficulty == 2);
    // Reads _levelUid and _poiMarkerCallback, so both have to be set by now.
    RefreshPOIMarker(context, level);
    // With a stage animation waiting, the marker starts out one stage lower. At stage 2 it shows
    // one star until the first queued animation begins, and only then two.
    const bool isRising = _stageAnimation && _stage > 0;
    UpdateProgress(isRising ? _stage - 1 : _stage);
    _greenHolder->SetActive(isRising);
    Start(PlayMarkerAnimation());
}

void LevelMarkerController::RestoreMarker() {
    // Comes before the queue is cleared, because the running coroutine still reads and pops it.
    StopAll();
    _animations.clear();
    _stageAnimation = _animationFinished = false;
    _animator->Rebind();
    for (const auto& extra : {_greenHolder, _visitorIcon, _animalHolder}) extra->SetActive(false);
}

void LevelMarkerController::UpdateProgress(int stage) {
    // Index 0 stands for stage 1, so at stage 0 none is lit.
    for (size_t i = 0; i < _iconsHolders.size(); i++) _iconsHolders[i]->SetActive(stage == int(i) + 1);
    _passedHolder->SetActive(stage > 0);
}

void LevelMarkerController::RefreshPOIMarker(IContext& context, const PBGame::LevelState& level) {
    const std::string entityUid = context.Resolve<IConfig>()->Get<LevelViewConfig>(_levelUid)->PoiEntityUid;
    const auto sight = CitySight::Find(context, entityUid);
    // An empty uid just means that the level has no sight; only a uid that leads nowhere is
    // reported.
    if (!sight && !entityUid.empty()) base::LogError("Missing poi entity: {}", entityUid);
    _poiMarkerT->SetActive(sight.has_value());
    if (!sight) return;
    // The badge is created when first needed and then kept. A level without a sight only switches
    // its parent off, and Init below fills the same badge anew for the next one.
    if (!_poiMarkerController) {
        _poiMarkerController = _poiMarkerPrefab->Instantiate(_poiMarkerT.Get()).GetComponent<POIMarkerController>();
    }
    _poiMarkerController->Init(context, level, *sight, _poiMarkerCallback);
}

// False means that no badge is showing, so that the caller can answer the tap in another way.
bool LevelMarkerController::TryHandlePOIMarkerClick() {
    if (!_poiMarkerT->Active() || !_poiMarkerController) return false;
    _poiMarkerController->OnClick();
    return true;
}

void LevelMarkerController::SetupAnimal(LevelAnimalState animalState, const std::string& animalUid) {
    const bool isWanted = animalState != LevelAnimalState::None;
    if (isWanted && animalUid.empty()) base::LogError("Trying to show animal with missing uid at: {}", _levelUid);
    const std::string view = "Animals/" + animalUid;
    _animalHolder->SetActive(isWanted && engine::Assets::Has<engine::Template>(view));
    // The uid is remembered only when the holder is active. If it is the same as before, the
    // figure that already hangs there stays; otherwise it is replaced below.
    if (!_animalHolder->Active() || std::exchange(_animalInstanceUid, animalUid) == animalUid) return;

    _animalHolder->DestroyChildren();
    engine::SceneObject& animal = engine::Asset<engine::Template>(view)->Instantiate(_animalHolder.Get());
    animal.SetLocalScale({_animalSize, _animalSize, 1});
    const std::string& animation = animalState == LevelAnimalState::Completed
                                       ? _completedLevelAnimalAnimationName
                                       : _waitingForCompetionLevelAnimalAnimationName;
    auto* figure = animal.GetComponentInChildren<engine::Skeleton>();
    if (figure && figure->Has(animation)) figure->Set(animation);
}

// --- What has changed ---

void LevelMarkerController::AddLandingAnimation(bool isLast) {
    _animations.push_back({isLast ? "Landing_Intro_Special" : "Landing_Intro"});
}

void LevelMarkerController::AddStageAnimation(int stage) {
    constexpr std::array states{"OneStar_Intro", "TwoStar_Intro", "ThreeStar_Intro"};
    // Out of range, neither the flag nor the queue is touched, so Init shows the real stage at
    // once.
    if (stage < 1 || stage > int(states.size())) return;
    _stageAnimation = true;
    _animations.push_back({states[size_t(stage - 1)], _delayBeforeStartAnimation});
}

void LevelMarkerController::AddUnlockAnimation(bool withDelay) {
    _animations.push_back({unlockState, withDelay ? _delayBeforeUnlockAnimation : 0});
}

base::Async<> LevelMarkerController::PlayMarkerAnimation() {
    for (; !_animations.empty(); _animations.pop_front()) {
        // A copy, so that the entry outlives whatever happens to the queue during the waits. It is
        // popped only after its clip has ended.
        const Animation next = _animations.front();
        if (next.delay > 0) co_await base::Seconds(next.delay);
        _greenHolder->SetActive(next.state == unlockState);
        UpdateProgress(_stage);
        // Must be reset before the clip starts, or the end of the previous one would finish this
        // wait at once.
        _animationFinished = false;
        _animator->Play(next.state);
        _animator->Evaluate();
        _animator->Expect("AnimationFinished");
        while (!_animationFinished) co_await base::NextFrame();
    }
}

void LevelMarkerController::Star1IntroEvent() { AudioProxy::PlaySound("Star1"); }
void LevelMarkerController::Star2IntroEvent() { AudioProxy::PlaySound("Star2"); }
void LevelMarkerController::Star3IntroEvent() { AudioProxy::PlaySound("Star3"); }

}  // namespace Zelk
