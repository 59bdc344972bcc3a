#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "services/liveops/IInterstitialPopups.h"

namespace Zelk {

class ImageContentCacheSystem;

// A live-ops message on the screen: one picture with touch areas on it. It shows once the picture is there, and
// destroys itself whichever way it ends.
class InterstitialController : public engine::Component {
public:
    DESCRIBED;

    void SetContext(InterstitialControllerContext message, base::Ref<ImageContentCacheSystem> pictures);
    void DestroyPopup() { Owner().Destroy(); }

private:
    base::Async<> LoadImage(base::Ref<ImageContentCacheSystem> pictures);
    void AdjustWindowSize();
    void SetupButtons();
    void OnActionPressed(const InterstitialButton& button);
    void AbortPopup(const std::string& reason);

    base::Ref<engine::SceneObject> shown;  // the shade and the window
    base::Ref<engine::RectTransform> window;
    base::Ref<engine::Image> popupImage;
    base::Ref<engine::Button> closeButton, actionButtonTemplate;
    InterstitialControllerContext _message;
};

}  // namespace Zelk
