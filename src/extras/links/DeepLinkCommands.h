#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "logic/links/DeepLinkFactory.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

// Done: carried out or refused. A gift that the player has PutOff stays saved until the next start. One that the
// backend has left Unanswered also comes again when the network does.
enum class LinkEnd { Done, PutOff, Unanswered };

// Does what the link's type stands for. Throws BadData for one that lacks what it needs or asks what links may not.
base::Async<LinkEnd> CarryOut(IContext& context, DeepLinkData link);

// The screen that a modal link wants to be on; None for any.
ScreenType GetScreenType(const DeepLinkData& link);

}  // namespace Zelk
