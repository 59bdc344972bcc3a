#pragma once

#include "engine/motion/Particles.h"
#include "level/hud/AnimatableNumberText.h"

namespace Zelk {

// The moves that are left. It beats when they run out.
class TurnsPanelController : public engine::Component {
public:
    DESCRIBED;

    void Setup(int turnsNumber);
    // Counts up; returns the seconds that this takes.
    float AnimateNewMoves(int toAdd, int currentMoves);
    void ReduceTextNumber();  // one has left the panel for the board
    void StopAnimation();
    void PlayHit();

    int Shown() const { return _number->Current(); }
    bool IsBeating() const { return _warning->Active(); }
    engine::SceneObject& TextTargetTransform() const { return _number->Owner(); }

protected:
    void OnCreate() override;

private:
    base::Ref<AnimatableNumberText> _number;
    base::Ref<engine::SceneObject> _warning, _beating;
    base::Ref<engine::Particles> _hitParticleSystem;
    int _animTurnsThreshold = 5;
    float _setAnimateDuration = 2;
};

}  // namespace Zelk
