#pragma once

#include "base/OrderedMap.h"
#include "engine/assets/Assets.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Font.h"

namespace engine {

// What the index tells of a sprite, without its texture. Nothing if there is none of that name.
std::optional<Sprite> MeasureSprite(std::string_view name);

// The pictures of one folder, which share their textures: Asset<Atlas>("ui").
struct Atlas {
    std::vector<std::string> sprites;
    Asset<Sprite> Find(std::string_view name) const;  // empty if it is not of this atlas
};

}  // namespace engine

ASSET_KIND(engine::Sprite);
ASSET_KIND(engine::Texture);
ASSET_KIND(engine::Atlas);
ASSET_KIND(engine::Material);
ASSET_KIND(engine::Font);
