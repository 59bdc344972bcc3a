#pragma once

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class LocationManager;

ENUM(EarthMarkState, Locked, Loading, Unlocked)

// The mark of one city on the globe, the view "LocationMark". The globe tells it all: it has no rule of its own.
class EarthMark : public engine::Component {
public:
    DESCRIBED;

    base::Event<const std::string&> MarkerSelected, MarkerAppeared, MarkerDisappeared;  // with the city's uid

    void Setup(std::string locationUid, LocationManager& locations);
    void SetIconSprite(const std::string& locationIcon);

    // It pops in or out when this changes, so it may be said in every frame.
    void SetInView(bool isInView);
    void SetState(EarthMarkState state);
    void SetSelected(bool selected);
    void SetBig(bool big, bool smooth);

protected:
    void OnDisable() override { SetBig(_big, false); }

private:
    void OnClick();
    void OnPopOutFinished();
    const char* InvitationFor(EarthMarkState state) const;

    base::Ref<engine::SceneObject> _lockedObjects, _loadingObjects, _unlockedObjects, _selectedHolder, _speechbubble;
    std::vector<base::Ref<engine::Image>> _iconImages;
    base::Ref<LocalizedText> _speechbubbleText;
    base::Ref<engine::Animator> _animator;
    float _normalScale = 1, _bigScale = 1, _smoothUpScaleDuration = 0.7f;

    base::Ref<LocationManager> _locationManager;
    std::string _locationUid;
    engine::Tween _scaling;
    bool _isInView = false, _big = false, _hasInvitation = false;
};

}  // namespace Zelk
