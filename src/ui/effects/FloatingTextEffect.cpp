/*
 * Shows a text, with a currency icon if one is found, and lets it rise once. PlayFloatingAnimation
 * runs in a fixed order: it stops the earlier rise, sets the icon, fits the label, places the
 * owner and then starts the tween. The owner is what gets placed and switched on and off, while
 * the tween moves the root object.
 */
#include "ui/effects/FloatingTextEffect.h"

#include "engine/assets/Assets.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutGroup.h"

namespace Zelk {

using namespace engine;

DESCRIBE(FloatingTextEffect, BASE(Component), FIELD(_rootObject), FIELD(_floatingText), FIELD(_currencyImage),
         FIELD(_motion), FIELD(_maxWidth));

namespace {

constexpr float margin = 24;  // to the edges of the screen

}  // namespace

void FloatingTextEffect::PlayFloatingAnimation(const SceneObject* playOnObject, const std::string& currency) {
    // A rise still running is ended first, as its completion would switch the owner off in the
    // middle of the new one.
    _rising.Kill();
    Owner().SetActive(true);
    if (!IsActive()) return;

    const std::string icon = "icon_" + currency;
    if (_currencyImage) {
        _currencyImage->Owner().SetActive(!currency.empty() && Assets::Has<Sprite>(icon));
        if (_currencyImage->Owner().Active()) _currencyImage->sprite = Asset<Sprite>(icon);
    }
    // This comes before placing, because PlaceOver reads the size of the root that the layout
    // yields here.
    FitToText();
    if (playOnObject) PlaceOver(*playOnObject);
    _rootObject->SetActive(true);
    _rising = Tween::Play(*_rootObject, _motion).OnComplete(this, [this] { Owner().SetActive(false); });
}

void FloatingTextEffect::FitToText() {
    Vec2 room = _floatingText->PreferredSize(0);
    // Only a text wider than the limit is measured again: with a limit of 800, one of 1000 becomes
    // 800 wide and as high as its wrapped lines need.
    if (room.x > _maxWidth) room = {_maxWidth, _floatingText->PreferredSize(_maxWidth).y};
    _floatingText->Owner().Rect()->SetSize(room);
    LayoutGroup::Rebuild(*_rootObject);
}

void FloatingTextEffect::PlaceOver(const SceneObject& object) {
    // The centre stays for an object without a rectangle when there is no main camera either.
    Vec2 place = Screen::Area().Centre();
    if (auto* rect = object.Rect()) {
        place = Canvas::ScreenRect(*rect).At({0.5f, 1});
    } else if (auto* camera = Camera::Main()) {
        const Vec3 at = camera->WorldToScreen(object.Position());
        place = {at.x, at.y};
    }
    const Vec2 half = _rootObject->Rect()->Size() / 2;
    const Rect area = Screen::SafeArea().Expanded(-margin);
    // With an area from 24 to 1056 and a half width of 400, x stays within 424 and 656. The inner
    // max keeps the upper bound from falling below the lower one, which std::clamp forbids; a text
    // too wide for the area then starts at its lower edge.
    place.x = std::clamp(place.x, area.x + half.x, std::max(area.x + half.x, area.Max().x - half.x));
    place.y = std::clamp(place.y, area.y + half.y, std::max(area.y + half.y, area.Max().y - half.y));
    Owner().SetPosition(Vec3(place));
}

}  // namespace Zelk
