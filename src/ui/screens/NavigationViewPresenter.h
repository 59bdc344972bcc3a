#pragma once

#include "engine/scene/Camera.h"
#include "engine/scene/Template.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

// The view of a screen that shows a place, which is a view of its own and is kept loaded while the player is there.
class BaseTopNavigationViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;

protected:
    void ReleaseAsset() { _assetLoaded = nullptr; }

    engine::Asset<engine::Template> _assetLoaded;
};

// For those who point at things in such a place from a canvas.
class IBaseNavigationViewPresenter {
public:
    virtual ~IBaseNavigationViewPresenter() = default;
    virtual engine::Camera& ScreenCamera() const = 0;
};

// The same for a place that is seen through a camera of its own: a map, the globe.
class BaseNavigationViewPresenter : public BaseTopNavigationViewPresenter, public IBaseNavigationViewPresenter {
public:
    DESCRIBED;

protected:
    void OnDestroy() override;
};

}  // namespace Zelk
