#pragma once

#include "base/Async.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/assets/Asset.h"

#include <filesystem>
#include <unordered_map>

namespace engine {

// What the index says about one asset.
struct AssetEntry {
    std::string name;
    std::filesystem::path file;  // where it lies; empty when the details name something else
    const base::Json& details;
};

// How the assets of one type are found and made.
class AssetKind {
public:
    using Value = std::shared_ptr<void>;
    using Finish = std::function<Value()>;

    std::string name;  // in the index
    // Reads and decodes, on any thread. What it returns makes the asset, on the main thread. Both may throw.
    std::function<Finish(const AssetEntry&)> load;
    std::function<Value(const std::string& name)> placeholder;  // none: a missing asset is null
    // Assets that are entries of one settings file, such as "materials", instead of files of their own.
    std::string within;

private:
    friend class Assets;
    friend std::shared_ptr<AssetSlot> FindAsset(AssetKind& kind, std::string_view name);
    std::unordered_map<std::string, std::shared_ptr<AssetSlot>> _slots;
    std::unordered_map<std::string, base::Async<>> _loading;
};

// Defines the kind that a header has announced with ASSET_KIND.
#define DEFINE_ASSET_KIND(Type, ...)                                            \
    ASSET_KIND(Type) {                                                          \
        static ::engine::AssetKind kind = __VA_ARGS__;                          \
        return kind;                                                            \
    }                                                                           \
    [[maybe_unused]] static const bool DESCRIBE_JOIN_(assetKind, __COUNTER__) = \
        ::engine::RegisterAssetKind(&::engine::AssetKindOf<Type>);
bool RegisterAssetKind(AssetKind& (*kind)());

// The one way to everything that the content compiler makes:
//
//     Asset<Sprite> coin("coin");                                 // loaded when first drawn
//     auto view = co_await Assets::Load<Template>("shop/Shop");   // ahead, without a hitch, with all that it needs
//
// Main thread only.
class Assets {
public:
    // Reads the index of a data folder. Throws if there is none, or if it is broken.
    static void Open(const std::filesystem::path& data);
    static bool IsOpen();
    // Forgets everything, for a restart. Handles that others still hold keep what they have loaded.
    static void Close();

    template <class T>
    static bool Has(std::string_view name) {
        return Find(AssetKindOf<T>(), name) != nullptr;
    }
    // The names of all assets of a type, in order.
    template <class T>
    static std::vector<std::string> Names() {
        return Names(AssetKindOf<T>());
    }
    // Decodes on another thread; those who ask for the same at the same time share the work. An unknown name gives an
    // empty handle, a broken file an error.
    template <class T>
    static base::Async<Asset<T>> Load(std::string name) {
        auto& kind = AssetKindOf<T>();
        if (!Find(kind, name)) co_return Asset<T>();
        co_await LoadSlot(kind, name);
        co_return Asset<T>(FindAsset(kind, name));
    }

    // Now, with all that it needs, decoded on all cores while the caller waits: for the game's first picture.
    template <class T>
    static Asset<T> LoadAtOnce(const std::string& name) {
        LoadNeeds(AssetKindOf<T>(), name);
        Asset<T> asset(name);
        asset.Get();
        return asset;
    }
    // What the index says, for those who make assets of others. Null if there is none of that name.
    static const base::Json* Details(const std::string& kind, std::string_view name);

    // Gives back what nobody holds: when memory is low, or a part of the game is left.
    static void FreeUnused();

private:
    friend struct AssetSlot;
    friend std::shared_ptr<AssetSlot> FindAsset(AssetKind& kind, std::string_view name);

    static const base::Json* Find(const AssetKind& kind, std::string_view name);
    static AssetEntry EntryOf(const AssetKind& kind, const std::string& name, const base::Json& details);
    static std::vector<std::string> Names(const AssetKind& kind);
    static base::Async<> LoadSlot(AssetKind& kind, std::string name);
    static base::Async<> LoadNew(AssetKind& kind, std::string name);
    static void LoadNeeds(AssetKind& kind, const std::string& name);

    struct Need {
        AssetKind* kind;
        std::string name;
        bool operator==(const Need&) const = default;
    };
    static std::vector<Need> FindLeaves(AssetKind& kind, const std::string& name);
};

// The kind of any described record: its JSON lies in the settings.
AssetKind MakeRecordKind(const base::Type& type, AssetKind::Value (*make)());

template <class T>
AssetKind& AssetKindOf() {
    static AssetKind kind =
        MakeRecordKind(base::TypeOf<T>(), []() -> AssetKind::Value { return std::make_shared<T>(); });
    return kind;
}

}  // namespace engine
