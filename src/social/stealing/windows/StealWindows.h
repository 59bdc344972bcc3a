#pragma once
#include <optional>

#include "base/Async.h"
#include "core/context/IContext.h"
#include "ui/modals/ModalRequest.h"

namespace Zelk {

// None: the window went without the player's doing.
enum class StealChoice { None, Sent, Declined, OtherVictim };

// Without a uid it proposes a victim itself.
base::Async<StealChoice> ShowStealModal(IContext& context, std::string victimUid);

// An empty uid if the list was closed without a choice; nothing if it went without the player's doing.
base::Async<std::optional<std::string>> ChooseVictim(IContext& context);

base::Async<ModalEnd> ShowMischiefNewsModal(IContext& context);

}  // namespace Zelk
