#pragma once

#include "base/Registry.h"
#include "core/context/IContext.h"

// Lets a link open the modal by the name of its type. Others stay shut: they would lack their set-up or show an old
// one. One that needs a set-up names the function that opens it, in its turn:
//
//     MODAL_BY_NAME(SettingsModal);
//     MODAL_BY_NAME(LevelStart, OfferNextLevel);
#define MODAL_BY_NAME(Type, ...) REGISTER(::Zelk::ModalByName, #Type, {__VA_ARGS__})

namespace Zelk {

struct ModalByName {
    void (*open)(IContext& context) = nullptr;
};

}  // namespace Zelk
