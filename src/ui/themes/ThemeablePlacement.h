#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "ui/themes/IThemeManager.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// A place in a view that a theme may dress:  "ThemeablePlacement": {"_themePlacementId": "ModalHeader"}
class ThemeablePlacement : public ContextedUiBehaviour {
public:
    DESCRIBED;
    base::Event<engine::SceneObject*> PlacementUpdated;  // with what stands there now; may be null

    void UpdateTheme();

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnEnable() override { UpdateTheme(); }

private:
    void Show(const engine::Asset<engine::Template>& prefab);

    ThemePlacementId _themePlacementId{};
    base::Ref<engine::SceneObject> _root;                // none: its own object
    base::Ref<engine::SceneObject> _defaultThemeObject;  // gives way to a theme's
    bool _forceEventTheme = false;
    base::Ref<engine::SceneObject> _eventProviderObject;

    base::Ref<IThemeManager> _themeManager;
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
