#include "ui/themes/ThemeablePlacement.h"

#include "ui/themes/IEventLooks.h"

namespace Zelk {

DESCRIBE(ThemeablePlacement, BASE(ContextedUiBehaviour), FIELD(_themePlacementId), FIELD(_root),
         FIELD(_defaultThemeObject), FIELD(_forceEventTheme), FIELD(_eventProviderObject));
DESCRIBE(AnimateMaterialAlpha, BASE(engine::Component));

void ThemeablePlacement::InitWithContextInternal(IContext& context) {
    _themeManager = context.Find<IThemeManager>();
    if (_themeManager) _themeManager->OnThemeUnlocked.Add(this, &ThemeablePlacement::UpdateTheme);
}

void ThemeablePlacement::UpdateTheme() {
    LazyInit();
    if (!_themeManager) return;
    const auto* provider = _eventProviderObject ? _eventProviderObject->GetComponent<IEventProvider>() : nullptr;
    const auto prefab = _themeManager->GetThemedObject<engine::Template>(
        _themePlacementId, "", provider ? provider->GetEventUid() : "", _forceEventTheme);
    if (prefab != _lastPrefab) Show(prefab);
    PlacementUpdated(_themeObject ? _themeObject.Get() : _defaultThemeObject.Get());
}

void ThemeablePlacement::Show(const engine::Asset<engine::Template>& prefab) {
    _lastPrefab = prefab;
    if (_themeObject) _themeObject->DestroyNow();
    if (_defaultThemeObject) _defaultThemeObject->SetActive(!prefab);
    if (!prefab) return;
    _themeObject = &prefab->Instantiate(_root ? _root.Get() : &Owner());
    _themeObject->SetSiblingIndex(_defaultThemeObject ? _defaultThemeObject->SiblingIndex() : 0);
}

void AnimateMaterialAlpha::OnEnable() {
    auto* image = GetComponent<engine::Image>();
    if (!image || !image->material.Get()) return;
    _image = image;
    _originalMaterial = std::exchange(image->material, std::make_shared<engine::Material>(*image->material));
}

void AnimateMaterialAlpha::OnLateUpdate() {
    static const engine::Property alpha("_Alpha");
    if (_image && _image->material->GetFloat(alpha) != _image->color.a) _image->material->Set(alpha, _image->color.a);
}

void AnimateMaterialAlpha::OnDisable() {
    if (_image) std::exchange(_image, nullptr)->material = _originalMaterial;
}

}  // namespace Zelk
