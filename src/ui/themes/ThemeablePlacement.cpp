/*
 * Fills a place in a view with what the current theme has for it, or shows the default object.
 * UpdateAll makes the active places of the scene ask again. AnimateMaterialAlpha, a separate
 * helper, carries an image's alpha into its material.
 */
#include "ui/themes/ThemeablePlacement.h"

#include "engine/scene/Scene.h"
#include "engine/ui/LayoutGroup.h"
#include "ui/themes/IEventLooks.h"

namespace Zelk {

DESCRIBE(ThemeablePlacement, BASE(engine::Component), FIELD(_themePlacementId), FIELD(_root),
         FIELD(_defaultThemeObject), FIELD(_forceEventTheme), FIELD(_eventProviderObject));
DESCRIBE(AnimateMaterialAlpha, BASE(engine::Component));

void ThemeablePlacement::UpdateAll() {
    std::vector<base::Ref<ThemeablePlacement>> places;  // one may go with what another shows
    engine::Scene::Current().Visit([&places](engine::SceneObject& object) {
        // Collected first, because updating a place adds and destroys objects in the scene being
        // visited.
        if (auto* place = object.GetComponent<ThemeablePlacement>()) places.emplace_back(place);
    });
    for (const auto& place : places) {
        if (place && place->IsActive()) place->UpdateTheme();
    }
}

void ThemeablePlacement::UpdateTheme() {
    if (!Themes) return;
    // Without a provider the uid is empty, which asks for no particular event.
    const auto* provider = _eventProviderObject ? _eventProviderObject->GetComponent<IEventProvider>() : nullptr;
    const auto prefab = Themes->GetThemedObject<engine::Template>(
        _themePlacementId, "", provider ? provider->GetEventUid() : "", _forceEventTheme);
    // The same prefab keeps its instance, but PlacementUpdated is called either way.
    if (prefab != _lastPrefab) Show(prefab);
    PlacementUpdated(_themeObject ? _themeObject.Get() : _defaultThemeObject.Get());
}

void ThemeablePlacement::Show(const engine::Asset<engine::Template>& prefab) {
    _lastPrefab = prefab;
    if (_themeObject) _themeObject->DestroyNow();
    if (_defaultThemeObject) _defaultThemeObject->SetActive(!prefab);
    if (!prefab) return;
    _themeObject = &prefab->Instantiate(_root ? _root.Get() : &Owner());
    _themeObject->GetOrAddComponent<engine::LayoutSize>().ignored = true;  // what stood there stays where it was
    // Takes the default's place among its siblings, or the first one if there is no default.
    _themeObject->SetSiblingIndex(_defaultThemeObject ? _defaultThemeObject->SiblingIndex() : 0);
}

void AnimateMaterialAlpha::OnEnable() {
    auto* image = GetComponent<engine::Image>();
    // _image stays empty here, so the other two methods do nothing.
    if (!image || !image->material.Get()) return;
    _image = image;
    // The image gets a copy of its own; otherwise fading it would fade everything that shares the
    // material.
    _originalMaterial = std::exchange(image->material, std::make_shared<engine::Material>(*image->material));
}

void AnimateMaterialAlpha::OnLateUpdate() {
    static const engine::Property alpha("_Alpha");
    // Compares first, so the material is written only when the alpha has changed.
    if (_image && _image->material->GetFloat(alpha) != _image->color.a) _image->material->Set(alpha, _image->color.a);
}

void AnimateMaterialAlpha::OnDisable() {
    // Gives the shared material back and empties _image in one step.
    if (_image) std::exchange(_image, nullptr)->material = _originalMaterial;
}

}  // namespace Zelk
