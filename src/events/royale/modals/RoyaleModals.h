#pragma once

#include "core/context/IContext.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

struct RoyaleEventWinViewModel {
    std::string Uid;
    int PrizePoolSize = 0;
    int LastRoundWinnersCount = 0;  // with the player
};

// The intro, info, start or main modal.
base::Async<ModalEnd> OpenRoyaleWindow(IContext& context, ModalsType type, const std::string& uid,
                                       ShowMode mode = ShowMode::Immediate);
base::Async<ModalEnd> OpenRoyaleWin(IContext& context, const RoyaleEventWinViewModel& win);

}  // namespace Zelk
