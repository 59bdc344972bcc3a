/*
 * Turns a level's state and its sight into one badge on the map and reports taps on it. Init picks
 * the icon, the scale and the locked look, and keeps the callback to which OnClick hands the
 * badge. _isUnlocked alone decides the look, so VisualizeState can play it again whenever the
 * component is enabled.
 */
#include "meta/city/markers/POIMarkerController.h"

#include "core/analytics/events/InteractionEvents.h"
#include "meta/city/wonders/WondersManager.h"
#include "player/Location.h"

namespace Zelk {

DESCRIBE(POIMarkerController, BASE(engine::Component), FIELD(_button), FIELD(_animator), FIELD(_icon),
         FIELD(_defaultScale), FIELD(_nearestMarkerScale));

void POIMarkerController::Init(IContext& context, const PBGame::LevelState& level, CitySight sight,
                               Clicked onClickCallback) {
    _levelUid = level.SourceUid.Or("");
    _sight = std::move(sight);
    _onClickCallback = std::move(onClickCallback);
    _button->Clicked.Add(this, &POIMarkerController::OnClick);
    _icon->sprite = engine::Asset<engine::Sprite>(_sight.IconName);

    const auto wonder = context.Resolve<WondersManager>()->WonderByLevelUid(_levelUid);
    const bool isNearest = wonder && (wonder->CanCollectStars() || wonder->CanBeRestored());
    const float scale = isNearest ? _nearestMarkerScale : _defaultScale;
    Owner().SetLocalScale({scale, scale, 1});

    // A place locks the badges of its levels whenever it is made anew, so a passed level counts as unlocked too.
    const auto state = POIMarkerStateType(level.POIMarkerState);
    // A level at stage 1 is reached even if its marker state is not Unlock, but its badge stays
    // locked while the sight is. Built passes both tests.
    const bool isReached = state == POIMarkerStateType::Unlock || level.Stage > 0;
    _isUnlocked = state == POIMarkerStateType::Built || (isReached && !_sight.IsLocked);
    VisualizeState();
}

void POIMarkerController::VisualizeState() {
    _animator->Rebind();
    _animator->SetTrigger(_isUnlocked ? "Unlock" : "Lock");
}

void POIMarkerController::OnClick() {
    LogInteraction("tap_on_hud", "zereruvorev_level", _sight.Uid);
    if (_onClickCallback) _onClickCallback(*this);
}

}  // namespace Zelk
