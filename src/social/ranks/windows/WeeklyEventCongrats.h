#pragma once
#include "base/Async.h"
#include "core/context/IContext.h"
#include "ui/modals/ModalRequest.h"

namespace Zelk {

// Tells the place at the end of a week, before any other window that waits. Below 1 there is no place.
base::Async<ModalEnd> ShowWeeklyEventCongrats(IContext& context, bool rewarded, int place);

}  // namespace Zelk
