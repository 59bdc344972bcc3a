/*
 * Dresses one marker for its level and state, and passes its taps on with itself as argument, so a
 * listener can ask it for the level's uid. Show may be called again to use the marker for another
 * level.
 */
#include "level/map/LevelMarker.h"

#include "engine/motion/Tween.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(LevelMarker, BASE(engine::Component), FIELD(_button), FIELD(_plate), FIELD(_number), FIELD(_glow),
         FIELD(_star), FIELD(_flag), FIELD(_joy), FIELD(_outlines));

void LevelMarker::OnCreate() {
    _button->Clicked.Add(this, [this] { Clicked(*this); });
}

void LevelMarker::Show(const std::string& levelUid, const std::string& name, State state, Stage paletteStage) {
    static constexpr const char* plates[] = {"marker_locked", "marker_next", "marker_passed"};
    _levelUid = levelUid;
    _number->text = name;
    _plate->sprite = engine::Asset<engine::Sprite>(plates[int(state)]);
    // Plates and outlines are both indexed by the state's number, so they must keep the order
    // Locked, Next, Passed; `at` throws if an outline is lacking.
    _number->outlineColor = _outlines.at(size_t(state));
    _glow->SetActive(state == State::Next);
    _star->SetActive(state == State::Passed);
    _flag->SetActive(paletteStage != Stage::Good && state != State::Passed);
    StagePaletteApplier::Apply(Owner(), paletteStage);
}

void LevelMarker::PlayStar() {
    // The star grows from nothing; Show must already have switched it on.
    _star->SetLocalScale({0, 0, 1});
    Tween::Scale(*_star, 1, 0.45f).SetEase(engine::Ease::OutBack, 4);
    _joy->Play();
    AudioProxy::PlaySound("StarGain");
}

}  // namespace Zelk
