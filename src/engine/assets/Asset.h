#pragma once

#include "base/Describe.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {

class Bitmap;
class AssetKind;

// One asset that somebody has named, loaded or not. Only for the handles.
struct AssetSlot {
    enum class State : uint8_t { Named, Loaded, Missing };

    std::string name;
    AssetKind* kind = nullptr;
    std::shared_ptr<void> value;
    State state = State::Named;

    void Load();
    void Finish(const std::function<std::shared_ptr<void>()>& finish);
};

// The kind of assets that have this type. Specialised beside each type that is loaded by name, see ASSET_KIND. Any
// other described record is read from the settings.
template <class T>
AssetKind& AssetKindOf();
#define ASSET_KIND(Type) \
    template <>          \
    ::engine::AssetKind& engine::AssetKindOf<Type>()

std::shared_ptr<AssetSlot> FindAsset(AssetKind& kind, std::string_view name);

// A counted handle to an asset. In data it is the asset's name, so a component with a field `Asset<Sprite> sprite` is
// given one with "sprite": "button_green". It is loaded when first used, within the call; what is missing is a
// placeholder and one line in the log.
template <class T>
class Asset {
public:
    Asset() = default;
    Asset(std::nullptr_t) {}
    explicit Asset(std::string_view name) {
        if (!name.empty()) _slot = FindAsset(AssetKindOf<T>(), name);
    }
    explicit Asset(std::shared_ptr<AssetSlot> slot) : _slot(std::move(slot)) {}
    // One that was made while the game runs.
    Asset(std::shared_ptr<T> made) {
        if (!made) return;
        _slot = std::make_shared<AssetSlot>();
        _slot->value = std::move(made);
        _slot->state = AssetSlot::State::Loaded;
    }

    explicit operator bool() const { return _slot != nullptr; }
    const std::string& Name() const {
        static const std::string none;
        return _slot ? _slot->name : none;
    }

    // Null only for an empty handle, or where the kind has no placeholder.
    T* Get() const {
        if (!_slot) return nullptr;
        if (_slot->state == AssetSlot::State::Named) _slot->Load();
        return static_cast<T*>(_slot->value.get());
    }
    std::shared_ptr<T> Share() const { return Get() ? std::static_pointer_cast<T>(_slot->value) : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    // Whether it is what it says, and not a placeholder.
    bool IsFound() const { return Get() && _slot->state == AssetSlot::State::Loaded; }

    bool operator==(const Asset& other) const = default;

private:
    std::shared_ptr<AssetSlot> _slot;
};

}  // namespace engine

template <class T>
struct base::ValueText<engine::Asset<T>> {
    static bool Read(std::string_view text, engine::Asset<T>& asset) {
        asset = engine::Asset<T>(text);
        return true;
    }
    static std::string Write(const engine::Asset<T>& asset) { return asset.Name(); }
};
