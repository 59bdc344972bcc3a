#pragma once

#include "config/tables/Shop.h"
#include "core/context/IContext.h"
#include "ui/modals/ModalRequest.h"

namespace Zelk {

// A product's page and its checkout.
base::Async<ModalEnd> ShowVipProductsModal(IContext& context, std::shared_ptr<const VIPProductsConfg> product);

}  // namespace Zelk
