/*
 * Leads the player from the start panel through the camera to a strip of matches, and on to
 * sharing one. TakePicture cuts the photo and starts Recognize, which asks for every category in
 * turn and then has AddMatches build the cards. _photoSprite decides which panel is shown when the
 * camera closes. Settings, _categoriesStartIndexes and the category buttons are matched by index,
 * so their order has to agree. Activation and recognition are kept as members, so that leaving a
 * stage can stop its work.
 */
#include "extras/selfie/ArtSelfieViewPresenter.h"

#include "config/IConfig.h"
#include "config/tables/City.h"
#include "config/tables/Map.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/Connectivity.h"
#include "core/formats/Base64.h"
#include "engine/draw/BitmapTools.h"
#include "engine/scene/Template.h"
#include "extras/selfie/SelfiePictures.h"
#include "services/sharing/DeviceSharing.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

DESCRIBE(ArtSelfieViewPresenter, BASE(ModalsViewPresenter), FIELD(_startPanel), FIELD(_cameraPanel),
         FIELD(_resultsPanel), FIELD(_resultsPanelLoadingState), FIELD(_resultsPanelReadyState),
         FIELD(_startCameraButtons), FIELD(_takePictureButton), FIELD(_backFromCameraModeButton),
         FIELD(_activateNextDeviceCameraButton), FIELD(_deviceCameraController), FIELD(_waitingPhoto),
         FIELD(_categoriesButtons), FIELD(_personsListContentRoot), FIELD(_personsListItemTemplate), FIELD(_snapScroll),
         FIELD(_headerPrefab), FIELD(_settings));

std::shared_ptr<const ArtSelfieConfig> SelfieConfigOf(IContext& context) {
    const auto rows = context.Resolve<IConfig>()->Get<ArtSelfieConfig>();
    // Only the first row counts. Callers must be ready for null when the table is empty.
    return rows.empty() ? nullptr : rows.begin()->second;
}

void ArtSelfieViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    for (const auto& button : _startCameraButtons)
        button->Clicked.Add(this, &ArtSelfieViewPresenter::SwitchToCameraPanel);
    _takePictureButton->Clicked.Add(this, &ArtSelfieViewPresenter::TakePicture);
    _backFromCameraModeButton->Clicked.Add(this, &ArtSelfieViewPresenter::SwitchFromCameraPanel);
    _activateNextDeviceCameraButton->Clicked.Add(_deviceCameraController.Get(), &CameraView::SwitchCamera);
    _snapScroll->PageChanged.Add(this, &ArtSelfieViewPresenter::OnSnapListItemIndexChanged);
    // The shorter list sets the limit, so a button without a category, or a category without a
    // button, is passed over. The index is captured by value, as each handler needs its own.
    for (size_t i = 0; i < std::min(_categoriesButtons.size(), _settings.imagesCategoriesToShow.size()); i++) {
        _categoriesButtons[i]->Init(_settings.imagesCategoriesToShow[i]);
        _categoriesButtons[i]->_categoryButton->Clicked.Add(this, [this, i] { ScrollToCategory(i); });
    }
}

void ArtSelfieViewPresenter::OnContextInitialized(IContext& context) {
    _services = &context;
    _requestsHandler.Init(context);
}

void ArtSelfieViewPresenter::OnShow() {
    SharesCompletedCount = SharesCountTotal = 0;
    // The photo has to go first, because the next call chooses the panel by whether there is one.
    ForgetPhoto();
    SwitchFromCameraPanel();
}

void ArtSelfieViewPresenter::OnHide() {
    LogInteraction("selfie", "selfie_close");
    // Stopped before the camera, so that a late answer about permission can't act on a window that
    // has been closed.
    _activation.Stop();
    _deviceCameraController->Stop();
    ForgetPhoto();
    // The game may end while the window is still leaving.
    if (_services)
        _services->Resolve<ImageContentCacheSystem>()->CleanRamCacheForTag(ArtSelfiePersonListItem::ContentTag);
}

// --- The photo ---

void ArtSelfieViewPresenter::ForgetPhoto() {
    // Stopped first, or a reply still on its way would add cards for a photo that is gone.
    _recognition.Stop();
    _photo = {};
    _waitingPhoto->sprite = _photoSprite = {};
    // The list is emptied before the cards are destroyed, so it never holds one that no longer
    // exists.
    for (const auto& item : std::exchange(_resultInstances, {})) item->Owner().DestroyNow();
    _categoriesStartIndexes.clear();
}

void ArtSelfieViewPresenter::SwitchFromCameraPanel() {
    _activation.Stop();
    _cameraPanel->SetActive(false);  // which stops the camera
    // With a photo the results follow, without one the start panel. The way back from the camera
    // leads to the start, since the photo was forgotten on the way in.
    _startPanel->SetActive(!_photoSprite);
    _resultsPanel->SetActive(bool(_photoSprite));
}

void ArtSelfieViewPresenter::SwitchToCameraPanel() {
    // As elsewhere, a missing config doesn't switch the selfie off.
    if (const auto config = SelfieConfigOf(*_services); config && !config->IsEnabled) return;
    if (!Connectivity::Reachable) {
        OnCloseButtonClick();
        return _services->Resolve<GenericModalFactory>()->ShowNoConnectionModal();
    }
    ForgetPhoto();
    _startPanel->SetActive(false);
    _resultsPanel->SetActive(false);
    // The panel must be active before the camera begins, since switching it off is what stops the
    // camera.
    _cameraPanel->SetActive(true);
    _activation = ActivateCamera();
}

base::Async<> ArtSelfieViewPresenter::ActivateCamera() {
    // The button stays hidden until the number of cameras is known, and for good on a device with
    // just one.
    _activateNextDeviceCameraButton->Owner().SetActive(false);
    const CameraView::Outcome outcome = co_await _deviceCameraController->Begin(_services, CameraView::Facing::Front);
    // A refused permission closes the window without a word, while a camera that can't be used is
    // explained after closing.
    if (outcome == CameraView::Outcome::NoPermission) co_return OnCloseButtonClick();
    if (outcome == CameraView::Outcome::Unavailable) {
        OnCloseButtonClick();
        co_return _services->Resolve<GenericModalFactory>()->ShowWithOkButton(
            Localization->getLocalizedText("SELFIE_TITLE"), Localization->getLocalizedText("SELFIE_NO_CAMERA"));
    }
    _activateNextDeviceCameraButton->Owner().SetActive(_deviceCameraController->AvailableCamerasCount() > 1);
}

void ArtSelfieViewPresenter::TakePicture() {
    if (_deviceCameraController->Picture().pixels.empty()) return;  // the camera is still waking up
    try {
        _photo =
            CutPhoto(_deviceCameraController->Picture(), _deviceCameraController->Device().rotationAngle, _settings);
        _photoSprite = std::make_shared<engine::Sprite>(engine::Sprite::Of(std::make_shared<engine::Texture>(_photo)));
        AudioProxy::PlaySound("Snapshot");
    } catch (const std::exception& error) {
        // If the cutting fails, _photoSprite is still empty from ForgetPhoto. The start panel then
        // returns below, and no recognition begins.
        base::LogError("Take pic excpetion: {}", error.what());
    }
    SwitchFromCameraPanel();
    if (_photoSprite) _recognition = Recognize();
}

// --- The matches ---

std::string ArtSelfieViewPresenter::GetCategoryGalleryUid(const ArtSelfieCategory& category) const {
    const auto config = SelfieConfigOf(*_services);
    // The location's gallery always comes from the settings. The others are looked up by the name
    // of their type, such as "World", and keep the gallery of the settings if the config doesn't
    // name one.
    if (!config || category.category == ArtSelfieImagesCategoryType::Location) return category.galleryId;
    const std::string* mapped = config->CategoriesToGalleriesMap.Find(base::ToText(category.category));
    return mapped ? *mapped : category.galleryId;
}

base::Async<> ArtSelfieViewPresenter::Recognize() {
    _waitingPhoto->sprite = _photoSprite;
    _resultsPanelLoadingState->SetActive(true);
    _resultsPanelReadyState->SetActive(false);
    // Encoded once, as every category sends the same image.
    const std::string image = ToBase64(engine::EncodeJpeg(_photo, 75));
    std::vector<std::vector<faces::Candidate>> matches;
    for (const ArtSelfieCategory& category : _settings.imagesCategoriesToShow) {
        const auto request =
            _requestsHandler.RequestRecognize(image, GetCategoryGalleryUid(category), category.maxItemsCount);
        const auto result = co_await request;
        // A failed request adds an empty list, which keeps the lists in step with the settings. If
        // the second of three fails, the third still lands at index 2.
        matches.push_back(result && !result->images.empty() ? result->images[0].candidates
                                                            : std::vector<faces::Candidate>());
        if (matches.back().empty())
            base::LogError("Request result is empty. Category = {}", base::ToText(category.category));
    }
    Analytics::LogEvent(SelfieEngagementEvent());
    LogInteraction("selfie", "selfie_recognize_sent");

    _resultsPanelLoadingState->SetActive(false);
    _resultsPanelReadyState->SetActive(true);
    // Cards are built only after the last reply, without a pause in between, so the strip and its
    // start indexes appear complete.
    for (size_t category = 0; category < matches.size(); category++) AddMatches(category, std::move(matches[category]));
    // Without a single card the photo is dropped as well, so that the start panel comes back
    // instead of an empty strip.
    if (_resultInstances.empty()) {
        ForgetPhoto();
        co_return SwitchFromCameraPanel();
    }
    _snapScroll->JumpToPage(0);
    // Called directly, so that the first card is selected even if the jump reports no change of
    // page.
    OnSnapListItemIndexChanged(0);
}

void ArtSelfieViewPresenter::AddMatches(size_t categoryIndex, std::vector<faces::Candidate> candidates) {
    const auto subjects = _services->Resolve<IConfig>()->Get<ArtSelfieSubjectConfig>();
    // A face without a row in the config has to go before any card is made, as the card reads its
    // subject without a check. The count on the button therefore includes only people who can be
    // shown.
    std::erase_if(candidates, [&](const faces::Candidate& one) { return !subjects.Get(one.face_id); });
    // Best match first. Those that are equal, as several at the cap may be, keep the order in
    // which the service sent them.
    std::ranges::stable_sort(candidates, std::greater(), &faces::Candidate::confidence);
    // Noted before the cards are added, and for an empty category too: with 3, 0 and 2 matches the
    // starts are 0, 3 and 3.
    _categoriesStartIndexes.push_back(int(_resultInstances.size()));
    if (categoryIndex < _categoriesButtons.size())
        _categoriesButtons[categoryIndex]->SetCountText(std::to_string(candidates.size()));

    int number = 0;
    for (const faces::Candidate& candidate : candidates) {
        ArtSelfiePersonListItem& item = engine::Clone(*_personsListItemTemplate, _personsListContentRoot.Get());
        item.Init({subjects.Get(candidate.face_id), candidate.confidence}, _photoSprite,
                  _settings.imagesCategoriesToShow[categoryIndex], ++number, int(candidates.size()), *Localization);
        item._shareButton->Clicked.Add(this, [this, &item] {
            // A tap during a running share is ignored. Share receives copies of the match and the
            // portrait, so it can go on after the card has been destroyed.
            if (_sharing.IsDone()) _sharing = Share(item.PersonMetaData(), item.Portrait());
        });
        _resultInstances.push_back(&item);
    }
}

void ArtSelfieViewPresenter::OnSnapListItemIndexChanged(int listIndex) {
    // Finds the last category that starts at or before the card. With starts 0, 3 and 3, card 1
    // gives 0 and card 3 gives 2, so the empty category in the middle is skipped. Without any
    // starts the result is -1, and no button is selected.
    const auto selected =
        std::ranges::upper_bound(_categoriesStartIndexes, listIndex) - _categoriesStartIndexes.begin() - 1;
    for (int i = 0; i < std::ssize(_categoriesButtons); i++) _categoriesButtons[size_t(i)]->SetSelection(i == selected);
    for (int i = 0; i < std::ssize(_resultInstances); i++) _resultInstances[size_t(i)]->SetSelected(i == listIndex);
}

void ArtSelfieViewPresenter::ScrollToCategory(size_t categoryIndex) {
    // Until the matches are in there are no starts, and the buttons do nothing.
    if (categoryIndex >= _categoriesStartIndexes.size()) return;
    // An empty category at the end starts behind the last card: with starts 0, 3 and 5 and five
    // cards, 5 is brought down to 4.
    _snapScroll->GoToPage(std::min(_categoriesStartIndexes[categoryIndex], int(_resultInstances.size()) - 1));
}

// --- Sharing ---

base::Async<> ArtSelfieViewPresenter::Share(ImageMetaData match, engine::Bitmap portrait) {
    // The portrait may still be loading. The tap then has no effect and isn't counted.
    if (portrait.pixels.empty()) co_return;
    const engine::Bitmap header = ArtSelfieShareHeader::Render(*_headerPrefab, match, _settings, *Localization);
    // The work gets copies of everything it needs, so a photo forgotten in the meantime doesn't
    // disturb it. The header was drawn beforehand, as that needs the scene.
    auto composing = base::Work([photo = _photo, portrait, header, height = _settings.minShareImageHeight,
                                 shape = _settings.shareImageAspectRatio] {
        const auto png = ComposeShareImage(photo, portrait, header, height, shape).EncodePng();
        return std::string(reinterpret_cast<const char*>(png.data()), png.size());
    });
    SharedContent content{.text = Localization->getLocalizedText(_settings.shareTextLocKey)};
    content.png = co_await composing;
    const auto sheet = _services->Resolve<DeviceSharing>()->Share(content);
    const ShareResult result = co_await sheet;

    Analytics::LogEvent(SocialEngagementEvent("selfie", "share"));
    LogInteraction("selfie", "selfie_share", base::ToText(result));
    // The total counts each share sheet that has returned, the other only those that led to
    // something. One share dropped and one sent make 2 and 1.
    if (result != ShareResult::NotShared) SharesCompletedCount++;
    SharesCountTotal++;
}

}  // namespace Zelk
