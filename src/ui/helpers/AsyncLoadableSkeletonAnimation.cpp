/*
 * Loads a view by name, clones only the part of it that carries the skeleton, and sets skin, pose,
 * animation and speed on the clone. The last figure stays in sight until the new view has arrived.
 */
#include "ui/helpers/AsyncLoadableSkeletonAnimation.h"

#include "core/log/BDebug.h"
#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(AsyncLoadableSkeletonAnimation, BASE(AsyncLoadable), FIELD(_timeScale));

void AsyncLoadableSkeletonAnimation::Show(const std::string& viewName, const std::string& skin,
                                          const std::string& animation, bool atOrigin) {
    Load<engine::Template>(viewName, [=, this](engine::Asset<engine::Template> view) {
        if (_figure) std::exchange(_figure, nullptr)->Owner().Destroy();
        const auto* model = view->Model().GetComponentInChildren<engine::Skeleton>(true);
        if (!model) return BDebug::LogError(LogCat::Resources, "The view {} has no skeleton", viewName);
        _figure = model->Owner().Clone(&Owner()).GetComponent<engine::Skeleton>();
        if (atOrigin) {
            _figure->Owner().SetLocalPosition({});
            _figure->Owner().SetLocalScale({1, 1, 1});
        }
        _figure->SetSkin(skin);
        _figure->SetupPose();
        // Checked first, since the figure may lack this animation; it then keeps the setup pose.
        if (_figure->Has(animation)) _figure->Set(animation);
        _figure->speed = _timeScale;
    });
}

void AsyncLoadableSkeletonAnimation::SetTimeScale(float timeScale) {
    // Kept as well as applied, so a change made during a load reaches the figure that comes later.
    _timeScale = timeScale;
    if (_figure) _figure->speed = timeScale;
}

void AsyncLoadableSkeletonAnimation::ReleaseAsset() {
    // The load is stopped first, so that it cannot bring a new figure after this one is destroyed.
    Release();
    if (_figure) std::exchange(_figure, nullptr)->Owner().Destroy();
}

}  // namespace Zelk
