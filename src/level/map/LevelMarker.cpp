#include "level/map/LevelMarker.h"

#include "engine/motion/Tween.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(LevelMarker, BASE(engine::Component), FIELD(_button), FIELD(_plate), FIELD(_number), FIELD(_glow),
         FIELD(_stars), FIELD(_outlines));

void LevelMarker::OnCreate() {
    _button->Clicked.Add(this, [this] { Clicked(*this); });
}

void LevelMarker::Show(const std::string& levelUid, const std::string& name, State state, int stars) {
    static constexpr const char* plates[] = {"marker_locked", "marker_next", "marker_passed"};
    _levelUid = levelUid;
    _state = state;
    _number->text = name;
    _plate->sprite = engine::Asset<engine::Sprite>(plates[int(state)]);
    _number->outlineColor = _outlines.at(size_t(state));
    _glow->SetActive(state == State::Next);
    for (size_t i = 0; i < _stars.size(); i++) {
        _stars[i]->Owner().SetActive(state == State::Passed);
        _stars[i]->sprite = engine::Asset<engine::Sprite>(int(i) < stars ? "star" : "star_empty");
    }
}

void LevelMarker::PlayStars() {
    float delay = 0;
    for (const auto& star : _stars) {
        star->Owner().SetLocalScale({0, 0, 1});
        Tween::Scale(star->Owner(), 1, 0.4f).SetEase(engine::Ease::OutBack, 3).SetDelay(delay);
        delay += 0.12f;
    }
}

}  // namespace Zelk
