#pragma once

#include "engine/motion/Skeleton.h"
#include "ui/images/AsyncLoadable.h"

namespace Zelk {

// Shows the figure of a view that is loaded by name, in place of the last one.
class AsyncLoadableSkeletonAnimation : public AsyncLoadable {
public:
    DESCRIBED;
    // An animation that the figure lacks leaves it standing still. `atOrigin` drops the view's own place and scale.
    void Show(const std::string& viewName, const std::string& skin, const std::string& animation, bool atOrigin);
    void SetTimeScale(float timeScale);
    void ReleaseAsset();

private:
    float _timeScale = 1;
    base::Ref<engine::Skeleton> _figure;
};

}  // namespace Zelk
