/*
 * Gives a sprite the texture of its page, at once or some frames later. GiveTexture hands a page
 * still in the Named state to Bring, which counts itself in _underWay from start to end, even when
 * cancelled. TextureOf doesn't wait for Bring but fetches the page itself.
 */
#include "engine/assets/LatePictures.h"

#include "engine/assets/AssetStore.h"
#include "engine/draw/Graphics.h"

#include <nlohmann/json.hpp>

namespace engine {

void LatePictures::GiveTexture(const std::shared_ptr<Sprite>& sprite, const std::string& page) {
    if (CurrentWindow() == 0) return;
    if (AreAllowed && FindAsset(AssetKindOf<Texture>(), page)->state == AssetSlot::State::Named) {
        Bring(sprite, page);
        return;
    }
    sprite->texture = Asset<Texture>(page).Share();
    if (!sprite->texture) store::Chequer(*sprite);
}

// Takes copies, because the caller's references may be gone once the co_await resumes.
base::Async<> LatePictures::Bring(std::shared_ptr<Sprite> sprite, std::string page) {
    struct Count {
        Count() { _underWay++; }
        ~Count() { _underWay--; }
    } count;
    try {
        auto loading = Assets::Load<Texture>(page);
        co_await loading;
    } catch (const base::Cancelled&) {
        co_return;
    } catch (const std::exception&) {
        // It is told when it is tried again.
    }
    // TextureOf may have filled it in meanwhile, so a texture that is there stays.
    if (!sprite->texture) sprite->texture = Asset<Texture>(page).Share();
    if (!sprite->texture) store::Chequer(*sprite);
}

std::shared_ptr<Texture> LatePictures::TextureOf(const Asset<Sprite>& sprite) {
    if (!sprite.Get()) return nullptr;
    const base::Json* details = Assets::Details("sprite", sprite.Name());
    if (!sprite->texture && details) sprite->texture = Asset<Texture>(details->at("page").get<std::string>()).Share();
    return sprite->texture;
}

}  // namespace engine
