#pragma once

#include "base/Object.h"
#include "engine/assets/Assets.h"

#include <optional>

namespace engine {
class SceneObject;
struct Sprite;
}  // namespace engine

// What the files of this folder and the templates share. Not for the game.
namespace engine::store {

// Every kind that has been registered or used.
const std::vector<AssetKind*>& Kinds();
// The names that the index has under a kind, in order.
std::vector<std::string> Names(const std::string& kind);

// Adds an entry to the open index, or replaces one. The former one stays readable for loads that are under way.
void Put(const std::string& kind, const std::string& name, base::Json entry);
void TakeBackAllPut();

const std::filesystem::path& DataFolder();  // of the open index
// See Bundles::ReadInPlace. It ends when the index is closed.
inline bool readsRemoteInPlace = false;
// Where the file of an entry lies. Throws Unavailable if its bundle is not on this device.
std::filesystem::path FileOf(const base::Json& details);

// Unloads a sprite or anything else, but leaves its handles good: they load it again when they are next used.
void Forget(AssetSlot& slot);

// What a sprite shows whose page is missing.
void Chequer(Sprite& sprite);

// How many handles to each sprite stand in a view.
using SpriteCounts = std::unordered_map<std::string, long>;
SpriteCounts CountSprites(SceneObject& view);

// See Backdrops::FreeWhileHidden.
struct Window {
    base::Ref<SceneObject> view;
    std::optional<SpriteCounts> lost;  // since it was hidden
};
inline std::vector<Window> windows;

// Hears of every asset that is named, while it is set.
inline std::function<void(AssetKind& kind, std::string_view name, bool exists)> onNamed;

}  // namespace engine::store
