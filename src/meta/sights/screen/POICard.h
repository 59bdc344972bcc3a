#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "meta/sights/screen/POIScreensSystem.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A face or a monument on a city's page: locked, waiting to be revealed, or open.
class POICard : public engine::Component {
public:
    DESCRIBED;
    void Initialize(POIScreensSystem& system, std::shared_ptr<POIEntity> entity);
    const POIEntity& Entity() const { return *_entity; }
    bool CanBeRevealed() const { return !_entity->IsLockedByLockManager() && !_entity->IsVisited(); }
    void AutoUnlock() { Start(Reveal()); }

private:
    void RefreshView();
    void OnClicked();
    base::Async<> Reveal();
    void Open();

    float _timeToAutoOpen = 1.4f;
    float _shakeDuration = 0.5f, _shakeStrength = 0.25f;
    base::Ref<engine::Image> _image, _lockedImage;  // in colour, and its shadow in front of it
    base::Ref<LocalizedText> _name;
    base::Ref<engine::Button> _button;
    base::Ref<engine::SceneObject> _container, _unlockButton, _lock, _revealEffect;

    base::Ref<POIScreensSystem> _screenSystem;
    std::shared_ptr<POIEntity> _entity;
};

}  // namespace Zelk
