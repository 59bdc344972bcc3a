#include "hud/liveops/InterstitialController.h"

#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "ui/images/ImageContentCacheSystem.h"

namespace Zelk {

DESCRIBE(InterstitialController, BASE(engine::Component), FIELD(shown), FIELD(window), FIELD(popupImage),
         FIELD(closeButton), FIELD(actionButtonTemplate));

namespace {

// Only the web and the stand-in service's own pictures: "liveops://gift" is the sprite liveops_gift.
base::Async<engine::Asset<engine::Sprite>> RetrievePicture(std::string address,
                                                           base::Ref<ImageContentCacheSystem> pictures) {
    constexpr std::string_view ofTheStandIn = "liveops://";
    if (address.starts_with("https://")) return pictures->TryGetCachedSprite(address, "interstitial");
    const std::string sprite =
        address.starts_with(ofTheStandIn) ? "liveops_" + address.substr(ofTheStandIn.size()) : "";
    if (!engine::Assets::Has<engine::Sprite>(sprite)) throw base::NotFound(address);
    return engine::Assets::Load<engine::Sprite>(sprite);
}

}  // namespace

void InterstitialController::SetContext(InterstitialControllerContext message,
                                        base::Ref<ImageContentCacheSystem> pictures) {
    _message = std::move(message);
    // Every message can be left somehow.
    closeButton->Owner().SetActive(_message.ShowCancelButton || _message.buttons.empty());
    closeButton->Clicked.Add(this, &InterstitialController::DestroyPopup);
    SetupButtons();
    LoadImage(pictures);
}

base::Async<> InterstitialController::LoadImage(base::Ref<ImageContentCacheSystem> pictures) {
    try {
        auto picture = RetrievePicture(_message.ImagePath, pictures);
        popupImage->sprite = co_await picture;
    } catch (const base::Error&) {
        AbortPopup("Image not found: " + _message.ImagePath);
        co_return;
    }
    AdjustWindowSize();
    Owner().Rect()->Resized.Add(this, &InterstitialController::AdjustWindowSize);
    shown->SetActive(true);
}

// As large as the picture, unless that leaves no room around it for the close button.
void InterstitialController::AdjustWindowSize() {
    const engine::Vec2 room = Owner().Rect()->Size() - engine::Vec2{120, 320};
    const engine::Vec2 size = popupImage->PreferredSize(0);
    window->SetSize(size * std::min({1.0f, room.x / size.x, room.y / size.y}));
}

void InterstitialController::SetupButtons() {
    for (const InterstitialButton& area : _message.buttons) {
        auto& button = engine::Clone(*actionButtonTemplate, actionButtonTemplate->Owner().Parent());
        button.Owner().Rect()->SetAnchors({{area.left, 1 - area.bottom}, {area.right, 1 - area.top}});
        button.Owner().Rect()->SetOffsets({}, {});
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
