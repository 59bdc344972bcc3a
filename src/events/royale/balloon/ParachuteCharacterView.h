#pragma once

#include "engine/motion/Skeleton.h"
#include "engine/motion/Tween.h"
#include "ui/images/AsyncAvatar.h"

namespace Zelk {

// In points and in seconds of the jump's own time. Sideways speeds are those of a jump to the right.
struct JumpSettings {
    DESCRIBED;
    engine::Vec2 _startVelocityMinMaxX, _startVelocityMinMaxY;
    float _acceleration = 0, _timeUntilParachuteOpen = 0;
    float _endVelocityX = 0, _parachuteVelocityY = -10, _parachuteAcceleration = 0;
    float _parachuteAccelerationChangeTime = 0, _parachuteVelXChangeTime = 0;
    float _totalJumpDuration = 2, _timeMultiplier = 1.3f;
};

// A passenger of the balloon, who jumps off to the side on which it stands.
class ParachuteCharacterView : public engine::Component {
public:
    DESCRIBED;
    void SetupAvatar(const std::string& address) { _asyncAvatar->SetupAvatar(address); }
    void PutOnBoard();  // where it stood at first, also from the middle of a jump
    void PutOffscreen() { Owner().SetActive(false); }
    // It falls in `sky`, so that it no longer sways with the balloon.
    void JumpOffScreen(float delay, const JumpSettings& settings, engine::SceneObject& sky);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Jump {
        JumpSettings settings;
        float side = 1, time = 0, velocityX = 0, velocityY = 0;
        bool isParachuteOpen = false;
    };
    void StartJump(const JumpSettings& settings);
    void OpenParachute();

    base::Ref<engine::Skeleton> _skeletonGraphic;
    base::Ref<AsyncAvatar> _asyncAvatar;

    base::Ref<engine::SceneObject> _deck;
    engine::Vec3 _seat;
    int _initialSiblingIndex = 0;
    std::optional<Jump> _jump;
    engine::Tween _delay, _braking, _drifting;
};

}  // namespace Zelk
