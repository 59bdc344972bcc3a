/*
 * Lays out a message's touch areas at once, but switches the popup on only when its picture has
 * arrived. SetContext starts everything and is meant for one call per popup, since it adds
 * handlers and clones buttons. The close button and a finished action end in DestroyPopup
 * directly; a missing picture or a failing action gets there through AbortPopup, which logs the
 * reason first.
 */
#include "hud/liveops/InterstitialController.h"

#include "core/log/BDebug.h"
#include "engine/scene/Template.h"
#include "ui/images/ImageContentCacheSystem.h"

namespace Zelk {

DESCRIBE(InterstitialController, BASE(engine::Component), FIELD(shown), FIELD(window), FIELD(popupImage),
         FIELD(closeButton), FIELD(actionButtonTemplate));

void InterstitialController::SetContext(InterstitialControllerContext message,
                                        base::Ref<ImageContentCacheSystem> pictures) {
    _message = std::move(message);
    // Every message can be left somehow.
    closeButton->Owner().SetActive(_message.ShowCancelButton || _message.buttons.empty());
    closeButton->Clicked.Add(this, &InterstitialController::DestroyPopup);
    SetupButtons();
    LoadImage(pictures);
}

// The cache takes web addresses only, so a message cannot name a file of this device.
base::Async<> InterstitialController::LoadImage(base::Ref<ImageContentCacheSystem> pictures) {
    try {
        auto picture = pictures->TryGetCachedSprite(_message.ImagePath, "interstitial");
        popupImage->sprite = co_await picture;
    } catch (const base::Error&) {
        AbortPopup("Image not found: " + _message.ImagePath);
        co_return;
    }
    // Sized before it is switched on, so the window is not seen in its old size.
    AdjustWindowSize();
    Owner().Rect()->Resized.Add(this, &InterstitialController::AdjustWindowSize);
    shown->SetActive(true);
}

// As large as the picture, unless that leaves no room around it for the close button.
void InterstitialController::AdjustWindowSize() {
    const engine::Vec2 room = Owner().Rect()->Size() - engine::Vec2{120, 320};
    const engine::Vec2 size = popupImage->PreferredSize(0);
    // The smallest factor wins, and the 1 keeps the picture from growing. In an owner of 720 by
    // 1320 the room is 600 by 1000, so a picture of 1200 by 1000 is halved to 600 by 500.
    window->SetSize(size * std::min({1.0f, room.x / size.x, room.y / size.y}));
}

void InterstitialController::SetupButtons() {
    for (const InterstitialButton& area : _message.buttons) {
        auto& button = engine::Clone(*actionButtonTemplate, actionButtonTemplate->Owner().Parent());
        // The areas count from the top and the anchors from the bottom, so top 0.75 and bottom 1
        // become anchors from 0 to 0.25.
        button.Owner().Rect()->SetAnchors({{area.left, 1 - area.bottom}, {area.right, 1 - area.top}});
        button.Owner().Rect()->SetOffsets({}, {});
        // The handler keeps a copy of the area, as the loop's reference is gone by the time of a
        // tap.
        button.Clicked.Add(this, [this, area] { OnActionPressed(area); });
        button.Owner().SetActive(true);
    }
}

void InterstitialController::OnActionPressed(const InterstitialButton& button) {
    try {
        button.OnButtonTriggered();
    } catch (const std::exception&) {
        return AbortPopup("Action failed to execute for Interstitial with id=<" + _message.UniqueID + ">");
    }
    DestroyPopup();
}

void InterstitialController::AbortPopup(const std::string& reason) {
    BDebug::LogError(LogCat::Analytics, "[Leanplum LiveOps Error] Aborted Custom Interstitial: {}", reason);
    DestroyPopup();
}

}  // namespace Zelk
