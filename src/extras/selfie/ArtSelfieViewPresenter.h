/*
 * Keeps the state of the art selfie modal between its steps: a frame from the device camera
 * becomes the photo, the photo goes out for recognition, and the candidates that come back become
 * items of one strip. The strip is flat although the matches arrive by category, so scrolling and
 * category buttons have to be translated into each other through the stored start indexes.
 */
#pragma once

#include "extras/selfie/ArtSelfieItems.h"
#include "extras/selfie/ArtSelfieRequestsHandler.h"
#include "hud/camera/CameraView.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/lists/PagedScroll.h"

namespace Zelk {

// A forward declaration is enough here, since a shared_ptr may point to an incomplete type; code
// that reads its fields needs the full definition.
struct ArtSelfieConfig;
std::shared_ptr<const ArtSelfieConfig> SelfieConfigOf(IContext& context);  // without one the selfie is on

// Three pages: the invitation, the camera, and a strip of those whom the photo resembles, gallery by gallery.
class ArtSelfieViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    int SharesCompletedCount = 0, SharesCountTotal = 0;  // since it opened

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override;
    void OnShow() override;
    void OnHide() override;

private:
    void SwitchToCameraPanel();
    void SwitchFromCameraPanel();
    base::Async<> ActivateCamera();
    void TakePicture();
    void ForgetPhoto();

    base::Async<> Recognize();
    std::string GetCategoryGalleryUid(const ArtSelfieCategory& category) const;
    void AddMatches(size_t categoryIndex, std::vector<faces::Candidate> candidates);
    void OnSnapListItemIndexChanged(int listIndex);
    void ScrollToCategory(size_t categoryIndex);
    // Both arguments are taken by value, so the coroutine owns them and they outlive the caller's
    // variables across its waits.
    base::Async<> Share(ImageMetaData match, engine::Bitmap portrait);

    base::Ref<engine::SceneObject> _startPanel, _cameraPanel, _resultsPanel, _resultsPanelLoadingState,
        _resultsPanelReadyState;
    std::vector<base::Ref<engine::Button>> _startCameraButtons;
    base::Ref<engine::Button> _takePictureButton, _backFromCameraModeButton, _activateNextDeviceCameraButton;
    base::Ref<CameraView> _deviceCameraController;
    base::Ref<engine::Image> _waitingPhoto;
    std::vector<base::Ref<ArtSelfieCountryListItem>> _categoriesButtons;
    base::Ref<engine::SceneObject> _personsListContentRoot;
    base::Ref<ArtSelfiePersonListItem> _personsListItemTemplate;
    base::Ref<PagedScroll> _snapScroll;
    base::Ref<ArtSelfieShareHeader> _headerPrefab;
    ArtSelfieSettings _settings;

    base::Ref<IContext> _services;
    ArtSelfieRequestsHandler _requestsHandler;
    engine::Bitmap _photo;
    engine::Asset<engine::Sprite> _photoSprite;
    std::vector<base::Ref<ArtSelfiePersonListItem>> _resultInstances;
    std::vector<int> _categoriesStartIndexes;  // in the strip
    // Kept as members so that running work has an owner and can be stopped from another method.
    base::Async<> _activation, _recognition, _sharing;
};

}  // namespace Zelk
