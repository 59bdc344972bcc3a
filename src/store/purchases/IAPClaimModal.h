#pragma once

#include "player/wallet/CurrencyDictionary.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

struct BoughtThing {
    std::string icon, iconPrefab, name;
    CurrencyDictionary goods;
};

// Shows what is the player's already. Its button lets all fly that has the tag "IAP".
base::Async<ModalEnd> ShowClaimModal(IContext& context, BoughtThing thing, ShowMode mode, bool mustBeSeen = false);

}  // namespace Zelk
