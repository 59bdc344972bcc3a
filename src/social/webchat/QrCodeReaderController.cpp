#include "social/webchat/QrCodeReaderController.h"

#include "services/camera/QrCodes.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

DESCRIBE(QrCodeReaderViewPresenter, BASE(ModalsViewPresenter), FIELD(_camera), FIELD(_switchCameraButton));
MODAL(QrCodeReaderModal, QrCodeReaderController);

// Each picture is read on a worker, and those that come meanwhile are passed over. It ends when the view is hidden.
static base::Async<std::string> ScanForCode(CameraView& camera) {
    for (int scanned = 0;; co_await base::NextFrame()) {
        if (camera.PictureNumber() == scanned) continue;
        scanned = camera.PictureNumber();
        auto reading = base::Work([picture = camera.Picture()] { return ReadQrCode(picture); });
        const std::optional<std::string> code = co_await reading;
        if (code && !code->empty()) co_return *code;
    }
}

void QrCodeReaderController::OnShow() {
    ModalsController::OnShow();
    View()._switchCameraButton->Owner().SetActive(false);
    View()._switchCameraButton->Clicked.Add(View()._camera.Get(), &CameraView::SwitchCamera);
    _running = Run();
}

void QrCodeReaderController::OnHide() {
    ModalsController::OnHide();
    _running.Stop();
    View()._camera->Stop();
}

base::Async<> QrCodeReaderController::Run() {
    co_await base::NextFrame();  // it may close again at once, which it cannot while it opens
    const base::Ref<CameraView> camera = View()._camera;
    auto beginning = camera->Begin(_services, CameraView::Facing::Back);
    const CameraView::Outcome outcome = co_await beginning;
    if (outcome == CameraView::Outcome::Stopped) co_return;
    if (outcome == CameraView::Outcome::NoPermission) {
        OnPermissionDeniedEvent();
        co_return Hide();
    }
    if (outcome == CameraView::Outcome::Unavailable) {
        const auto texts = _services->Resolve<ILocalizationManager>();
        Hide();
        co_return _services->Resolve<GenericModalFactory>()->ShowWithOkButton(
            texts->getLocalizedText("QR_READER_TITLE"), texts->getLocalizedText("QR_READER_NO_CAMERA"));
    }
    View()._switchCameraButton->Owner().SetActive(camera->AvailableCamerasCount() > 1);

    auto scanning = camera->Start(ScanForCode(*camera));
    const std::string code = co_await scanning;
    OnQrCodeRead(code);
    if (const auto chat = _services->Find<IWebChatLogin>()) chat->SendLoginChallenge(code);
    Hide();
}

}  // namespace Zelk
