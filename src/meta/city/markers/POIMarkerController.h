#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "meta/city/CitySight.h"
#include "player/schema/LevelRecords.h"

namespace Zelk {

// The badge on the marker of a monument's level. It is larger while that level's wonder is the next one.
class POIMarkerController : public engine::Component {
public:
    DESCRIBED;
    using Clicked = base::Delegate<POIMarkerController&>;

    void Init(IContext& context, const PBGame::LevelState& level, CitySight sight, Clicked onClickCallback);
    void OnClick();
    const std::string& LevelUid() const { return _levelUid; }
    const CitySight& Sight() const { return _sight; }

private:
    void OnEnable() override { VisualizeState(); }
    void VisualizeState();

    base::Ref<engine::Button> _button;
    base::Ref<engine::Animator> _animator;
    base::Ref<engine::Image> _icon;
    float _defaultScale = 1, _nearestMarkerScale = 1;

    std::string _levelUid;
    CitySight _sight;
    Clicked _onClickCallback;
    bool _isUnlocked = false;
};

}  // namespace Zelk
