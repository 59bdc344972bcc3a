#pragma once

#include "engine/assets/Kinds.h"
#include "engine/scene/Template.h"

namespace Zelk {

// The assets of the place where the player is: the scene in the main progression, otherwise the city. They were loaded
// behind the curtain.
class ICityAssetsProvider {
public:
    virtual ~ICityAssetsProvider() = default;
    // "scene" on the episode screen, "LevelBackgroundPrefab" in a level. Empty, and logged, if the screen has none.
    virtual engine::Asset<engine::Template> GetGenericAsset(const std::string& key) = 0;
    // "FlagSprite", and in a city "CityGenericDropItemSprite".
    virtual engine::Asset<engine::Sprite> GetSprite(const std::string& key) = 0;
};

}  // namespace Zelk
