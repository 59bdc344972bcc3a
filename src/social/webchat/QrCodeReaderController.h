#pragma once

#include "hud/camera/CameraView.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// From whoever runs the team's chat: signs the browser in that shows this code.
class IWebChatLogin {
public:
    virtual ~IWebChatLogin() = default;
    virtual void SendLoginChallenge(const std::string& code) = 0;
};

class QrCodeReaderViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<CameraView> _camera;
    base::Ref<engine::Button> _switchCameraButton;
};

// Looks through the camera until it finds a QR code, passes that on and closes.
class QrCodeReaderController : public BaseModalsController<QrCodeReaderViewPresenter> {
public:
    base::Event<const std::string&> OnQrCodeRead;
    base::Event<> OnPermissionDeniedEvent;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    base::Async<> Run();

    base::Async<> _running;
};

}  // namespace Zelk
