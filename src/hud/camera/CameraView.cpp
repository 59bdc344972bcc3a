/*
 * Shows the live picture of a device camera, scaled to fill the view. Begin gets the permission
 * and opens the first camera that works; OnUpdate then reads pictures, uploads them to a texture
 * and turns that upright. Stop drops the camera and the picture, and raises _stops, by which a
 * Begin still waiting for the player's answer learns that it was overtaken.
 */
#include "hud/camera/CameraView.h"

#include "core/context/IContext.h"
#include "engine/scene/Screen.h"
#include "services/device/AndroidPermissionsController.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

DESCRIBE(CameraView, BASE(engine::Component), FIELD(_output));

// Where none looks that way: the first for a selfie, the last for anything else.
static size_t IndexOfCameraFacing(const std::vector<CameraDevice>& devices, CameraView::Facing facing) {
    const bool isFront = facing == CameraView::Facing::Front;
    const auto wanted = std::ranges::find(devices, isFront, &CameraDevice::isFrontFacing);
    if (wanted != devices.end()) return size_t(wanted - devices.begin());
    // With no devices this wraps round to a huge index, which is never used, because the loop in
    // Begin then makes no pass.
    return isFront ? 0 : devices.size() - 1;
}

base::Async<CameraView::Outcome> CameraView::Begin(base::Ref<IContext> context, Facing facing) {
    Stop();
    // Taken after the Stop above. If the number differs after the wait, Stop or another Begin has
    // run meanwhile, and this call must not open a camera.
    const int stops = _stops;
    const auto permissions = context->Resolve<AndroidPermissionsController>();
    if (!permissions->HasPermission(Permission::Camera)) {
        auto request = permissions->RequestPermission(Permission::Camera);
        const PermissionStatus answer = co_await request;
        if (stops != _stops) co_return Outcome::Stopped;
        if (answer != PermissionStatus::Granted) {
            // A refusal for good has its own window, whatever it was for.
            if (permissions->GetPermissionCached(Permission::Camera) != PermissionStatus::DeniedDontAskAgain) {
                const auto texts = context->Resolve<ILocalizationManager>();
                context->Resolve<GenericModalFactory>()->ShowWithOkButton(
                    texts->getLocalizedText("MODAL_NEED_PERMISSION_TITLE"),
                    texts->getLocalizedText("MODAL_NEED_PERMISSION_MSG"));
            }
            co_return Outcome::NoPermission;
        }
    }
    _cameras = context->Resolve<Cameras>();
    // A list from an earlier Begin means a camera was already picked, so that one is kept and
    // facing is ignored. From index 1 of 3 the loop tries 1, 2 and 0.
    const bool hasChosen = !_devices.empty();
    _devices = _cameras->List();
    const size_t first = hasChosen ? _currentCameraIndex : IndexOfCameraFacing(_devices, facing);
    for (size_t tried = 0; tried < _devices.size(); tried++) {
        if (Open((first + tried) % _devices.size())) co_return Outcome::Running;
    }
    co_return Outcome::Unavailable;
}

void CameraView::SwitchCamera() {
    if (_devices.empty()) return;
    Stop();
    Open((_currentCameraIndex + 1) % _devices.size());
}

bool CameraView::Open(size_t index) {
    // Moves on even when opening fails, so the next SwitchCamera tries the camera after this one.
    _currentCameraIndex = index;
    const engine::Vec2 size = engine::Screen::Size() / 2;
    try {
        // A throw leaves the pointer as it was, so the result below holds only because both
        // callers come here with no camera open.
        _currentActiveCamera = _cameras->Open(Device(), int(size.x), int(size.y));
    } catch (const base::Unavailable& error) {
        base::LogWarning("{}", error.what());
    }
    return _currentActiveCamera != nullptr;
}

void CameraView::Stop() {
    _stops++;
    _currentActiveCamera.reset();
    _picture = {};
    _texture.reset();
    if (!_output) return;
    _output->sprite = nullptr;
    _output->SetEnabled(false);
}

void CameraView::OnUpdate() {
    if (!_currentActiveCamera) return;
    if (_currentActiveCamera->Read(_picture)) Upload();
    if (_texture) Orient();
}

void CameraView::Upload() {
    _pictureNumber++;
    // A new texture is made only for the first picture or a new size. The output stays off until
    // then, so no empty image shows.
    if (!_texture || _texture->Width() != _picture.width || _texture->Height() != _picture.height) {
        _texture =
            std::make_shared<engine::Texture>(_picture.width, _picture.height, engine::Texture::Format::Rgba, false);
        _output->sprite = std::make_shared<engine::Sprite>(engine::Sprite::Of(_texture));
        _output->SetEnabled(true);
    }
    _texture->Upload(0, 0, _picture);
}

void CameraView::Orient() {
    // An angle of 90 gives -1, which & 3 turns into 3 quarter turns, or 270 degrees.
    const int quarterTurns = int(std::lrint(-Device().rotationAngle / 90.0)) & 3;
    const bool liesOnItsSide = quarterTurns % 2 == 1;
    const engine::Vec2 size = _texture->Size(), shown = liesOnItsSide ? engine::Vec2{size.y, size.x} : size;
    const engine::Vec2 needed = Owner().Rect()->Size() / shown;

    engine::SceneObject& picture = _output->Owner();
    // The larger factor covers the whole view and lets the rest stick out. A 640x480 picture on
    // its side in a 1080x1920 view needs 2.25 and 3, so it becomes 1920x1440, shown as 1440x1920.
    picture.Rect()->SetSize(size * std::max(needed.x, needed.y));
    picture.SetLocalAngle(float(quarterTurns) * 90);
    const float mirror = Device().isFrontFacing ? -1 : 1;
    // The scale works on the picture's own axes, before the turn. On its side, its y axis runs
    // across the screen, so that is the one to mirror.
    picture.SetLocalScale(liesOnItsSide ? engine::Vec3{1, mirror, 1} : engine::Vec3{mirror, 1, 1});
}

}  // namespace Zelk
