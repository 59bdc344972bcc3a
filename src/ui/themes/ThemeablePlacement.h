#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "ui/themes/IThemeManager.h"

namespace Zelk {

// A place in a view that a theme may dress:  "ThemeablePlacement": {"_themePlacementId": "ModalHeader"}
// The frame of the modals, the buttons and the timers have one, so whatever stands on those need not care.
class ThemeablePlacement : public engine::Component {
public:
    DESCRIBED;
    static inline base::Ref<IThemeManager> Themes;  // long before there is a player: the loading screen wears one too
    base::Event<engine::SceneObject*> PlacementUpdated;  // with what stands there now; may be null

    void UpdateTheme();
    static void UpdateAll();  // that are to be seen; the others ask when they are
    ThemePlacementId Place() const { return _themePlacementId; }

protected:
    void OnEnable() override { UpdateTheme(); }

private:
    void Show(const engine::Asset<engine::Template>& prefab);

    ThemePlacementId _themePlacementId{};
    base::Ref<engine::SceneObject> _root;                // none: its own object
    base::Ref<engine::SceneObject> _defaultThemeObject;  // gives way to a theme's
    bool _forceEventTheme = false;
    base::Ref<engine::SceneObject> _eventProviderObject;

    engine::Asset<engine::Template> _lastPrefab;
    base::Ref<engine::SceneObject> _themeObject;
};

// Beside an image whose material has an opacity of its own: lets that follow the image's.
class AnimateMaterialAlpha : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    base::Ref<engine::Image> _image;  // while it has a copy of its material
    engine::Asset<engine::Material> _originalMaterial;
};

}  // namespace Zelk
