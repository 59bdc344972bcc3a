#pragma once

#include "base/Describe.h"

#include <string>

namespace Zelk {

// Instagram is for phones only, InstagramWeb for all.
ENUM(OwnPage, None, Facebook, FacebookGroup, Instagram, InstagramWeb, Community, Discord, TermsOfService, Support);

// The game's pages outside of the game.
class IExternalLinksOpener {
public:
    virtual ~IExternalLinksOpener() = default;

    // Empty while the table of links does not name the page: then there is none, and what leads to it rests.
    virtual std::string AddressOf(OwnPage page) const = 0;
    virtual void Open(OwnPage page) = 0;
};

}  // namespace Zelk
