#pragma once

#include "base/Async.h"
#include "engine/motion/Curve.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "store/wheels/Prize.h"

namespace Zelk {

class IConfig;
class ILocalizationManager;

// The wheel itself. It turns clockwise until the player stops it, and comes to rest where it is told: it decides
// nothing. At an angle of i × 360 / N degrees, slot i of N is under the pointer.
class GachaWheelPresenter : public engine::Component {
public:
    DESCRIBED;
    base::Event<> TriedToStopSpin, WheelStopped;

    void ProvideListOfPrizes(const PrizeList& prizes, const IConfig& config);
    void SetAvailableToSpinState();
    void SetCooldownState(int64_t remainingSeconds, ILocalizationManager& localization);
    void SpinToSlot(int winningSlot);
    void StopWheel();

    // The degrees that a wheel at that angle turns in order to rest at the other.
    static float WayToRest(float angle, float restAngle, float leastWay);

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { StopWheel(); }

private:
    void ShowPanel(bool isCoolingDown);
    base::Async<> TurnWhileWaiting();
    base::Async<> SlowDownOn(int winningSlot);
    void SetAngle(float degrees);
    float SlotAngle() const { return 360.0f / float(std::max(_slotCount, 1)); }

    float _wheelRotationSpeed = 240;  // degrees a second
    float _accelerationTime = 0.5f, _delayAfterStopping = 0.4f;
    float _minimumAngleToRotateBeforeFocusing = 120, _wheelEndPositionRandomOffsetDeg = 10;
    engine::Curve _rotationStartCurve;
    engine::Curve _rotationStopCurve;  // with a slope of 1 at its start, the wheel slows down without a jerk
    std::string _wheelSoundUid = "GachaSpin";
    base::Ref<engine::Button> _spinButton;
    base::Ref<engine::SceneObject> _spinningHolder, _cooldownHolder, _rotationHolder, _pointer;
    base::Ref<engine::Label> _cooldownTimerText;
    std::vector<base::Ref<engine::SceneObject>> _wheelItemHolders;

    int _slotCount = 0;
    float _angle = 0, _pointerAngle = 0;
    bool _isSoundPlaying = false;
    base::Async<> _motion;
};

}  // namespace Zelk
