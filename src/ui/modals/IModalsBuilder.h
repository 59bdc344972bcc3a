#pragma once

#include "base/Error.h"
#include "ui/core/ModalsType.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// Hands out modals:
//
//     auto& start = _modals->CreateModalView<StartLevelController>(ModalsType::LevelStart);
//     start.Setup(level);
//     start.ShowModal(ShowMode::Delayed, ModalsTags::Level);
//
// There is one controller of each type, made when it is first asked for.
class IModalsBuilder {
public:
    virtual ~IModalsBuilder() = default;

    template <class TController = ModalsController>
    TController& CreateModalView(ModalsType type) {
        auto* modal = TryCreateModalView(type);
        if (auto* found = dynamic_cast<TController*>(modal)) return *found;
        throw base::BadCall("the modal " + base::ToText(type) + " has another controller");
    }
    // Null for a type that has no view.
    virtual ModalsController* TryCreateModalView(ModalsType type) = 0;
};

}  // namespace Zelk
