#pragma once

#include "engine/ui/CanvasPart.h"

namespace Zelk {

// Gives one property of several components another value, and each its own back later.
template <class TComponent, class TValue, TValue TComponent::* Property>
class PropertySwapper {
public:
    TValue _newValue{};
    std::vector<base::Ref<TComponent>> _components;

    // Of those that are not known yet.
    void StoreOriginalValues() {
        while (_originalValues.size() < _components.size()) {
            const auto& component = _components[_originalValues.size()];
            _originalValues.push_back(component ? component.Get()->*Property : TValue{});
        }
    }
    void SetValue(bool setNew) {
        StoreOriginalValues();
        for (size_t i = 0; i < _components.size(); i++) {
            if (_components[i]) _components[i].Get()->*Property = setNew ? _newValue : _originalValues[i];
        }
    }
    void SetNewValue() { SetValue(true); }
    void SetOriginalValue(bool setOriginal = true) { SetValue(!setOriginal); }

private:
    std::vector<TValue> _originalValues;
};

// As a field of a component: for what looks different while it is locked.
struct MaterialSwapper : PropertySwapper<engine::Graphic, engine::Asset<engine::Material>, &engine::Graphic::material> {
    DESCRIBED;
};

}  // namespace Zelk
