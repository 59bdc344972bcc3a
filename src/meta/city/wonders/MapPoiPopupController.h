#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "meta/city/CitySight.h"
#include "ui/modals/ModalRequest.h"

namespace Zelk {

// Tells how it stands with the sight on that level: what is still to be played, or the way to the sight itself.
base::Async<ModalEnd> ShowMapPoiPopup(IContext& context, CitySight sight, std::string levelUid);

}  // namespace Zelk
