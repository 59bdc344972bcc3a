#pragma once
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

enum class InfoModalType { SendActionSuccess, AcceptActionSuccess, AskActionSuccess, GiftActionFail };

// Tells how the sending, taking or asking of a gift has gone.
void ShowGiftInfoModal(IContext& context, InfoModalType type, GenericModalFactory::Callback callback = {});

}  // namespace Zelk
