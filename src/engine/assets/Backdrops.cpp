/*
 * Drops large pictures, the pictures of an atlas, or those of views that stay hidden, and loads a
 * view's pictures again before it is shown. FreeHidden and FreeAtlas choose names from the index
 * and pass them to Free, sprites before their pages. For views, FreeWhileHidden enters them in
 * store::windows, FreeWindows counts the hidden ones there, and Restore loads what their entries
 * list as lost.
 */
#include "engine/assets/Backdrops.h"

#include "engine/assets/AssetStore.h"
#include "engine/assets/Kinds.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"

#include <malloc.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <set>
#include <utility>

namespace engine {

namespace {

// A page must have more than this: 512 by 512 is not a backdrop, 1024 by 512 is.
constexpr int fewestPixels = 512 * 512;

// Unless somebody holds the thing itself, beside its name.
void Free(AssetKind& kind, const std::string& name) {
    const auto slot = FindAsset(kind, name);
    if (slot->state == AssetSlot::State::Loaded && slot->value.use_count() == 1) store::Forget(*slot);
}

}  // namespace

// A page that holds one picture has its name; those of many are numbered.
bool Backdrops::Is(const std::string& page, const base::Json& details) {
    // For the atlas "shop" the page "shop-0" is refused here, whatever its size, while "shop" goes
    // on to be measured.
    if (page.starts_with(details.value("atlas", "") + "-")) return false;
    const base::Json& size = details.at("size");
    return size.at(0).get<int>() * size.at(1).get<int>() > fewestPixels;
}

void Backdrops::FreeHidden() {
    std::set<std::string> shown;
    Scene::Current().Visit([&](SceneObject& object) {
        const Image* image = object.IsActive() ? object.GetComponent<Image>() : nullptr;
        if (image) shown.insert(image->sprite.Name());
    });
    for (const std::string& name : Assets::Names<Texture>()) {
        const base::Json* details = Assets::Details("page", name);
        if (shown.contains(name) || !details || !Is(name, *details)) continue;
        // The sprite goes first because it can hold the page's texture, and Free leaves a texture
        // that has a second holder.
        Free(AssetKindOf<Sprite>(), name);
        Free(AssetKindOf<Texture>(), name);
    }
}

void Backdrops::TidyHeap() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

void Backdrops::FreeAtlas(const std::string& atlas) {
    std::set<std::string> pages;
    for (const std::string& name : Assets::Names<Sprite>()) {
        const base::Json* details = Assets::Details("sprite", name);
        if (!details || details->value("atlas", "") != atlas) continue;
        Free(AssetKindOf<Sprite>(), name);
        // Many sprites share a page, so pages are collected and freed only after the last sprite
        // has let go.
        pages.insert(details->value("page", ""));
    }
    for (const std::string& page : pages) Free(AssetKindOf<Texture>(), page);
}

void Backdrops::FreeWhileHidden(SceneObject& view) {
    const auto isIt = [&](const store::Window& window) { return window.view == &view; };
    if (std::ranges::none_of(store::windows, isIt)) store::windows.push_back({&view});
}

void Backdrops::FreeWindows(int most) {
    const auto rests = [](const store::Window& window) {
        // A view whose pictures are already listed as lost has nothing more to give, so it does
        // not count.
        return window.view && !window.view->IsActive() && !window.lost;
    };
    if (std::ranges::count_if(store::windows, rests) > most) Assets::FreeUnused();
}

base::Async<> Backdrops::Restore(SceneObject& view) {
    const auto window = std::ranges::find_if(store::windows, [&](auto& one) { return one.view == &view; });
    if (window == store::windows.end() || !window->lost) co_return;
    // Emptied before the wait: the names now belong to this call, and FreeWindows counts the view
    // again once it is hidden.
    const auto lost = std::exchange(window->lost, std::nullopt);
    std::set<std::string> pages;
    for (const auto& [name, count] : *lost) {
        if (const base::Json* details = Assets::Details("sprite", name)) pages.insert(details->value("page", ""));
    }
    std::vector<base::Async<Asset<Texture>>> loads;
    for (const std::string& page : pages) loads.push_back(Assets::Load<Texture>(page));
    co_await base::All(loads);
}

}  // namespace engine
