#pragma once

#include "engine/assets/Kinds.h"

namespace engine {

// A picture that nobody has loaded ahead would hold up the frame that first shows it: to read a page and to bring it to
// the graphics card takes tens of milliseconds. In the running game it comes a few frames later instead. Until then its
// sprite has all its measures but no texture, and draws nothing.
class LatePictures {
public:
    // By App::Run. Tests and pictures of the game are made in simulated time, in which nothing comes late.
    static inline bool AreAllowed = false;

    // Whoever opens a curtain waits for them.
    static bool AreUnderWay() { return _underWay > 0; }
    // At once, if need be after a wait: for those who take the texture away from its sprite.
    static std::shared_ptr<Texture> TextureOf(const Asset<Sprite>& sprite);

    // For the kinds of assets.
    static void GiveTexture(const std::shared_ptr<Sprite>& sprite, const std::string& page);

private:
    static base::Async<> Bring(std::shared_ptr<Sprite> sprite, std::string page);

    static inline int _underWay = 0;
};

}  // namespace engine
