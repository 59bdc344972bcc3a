#pragma once

#include "backend/forms/RPCService.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

// While one exists, the player is told of each connection error that a client of the game server reports.
class RPCErrorListener : public base::Object {
public:
    explicit RPCErrorListener(IContext& context) : _context(&context) {
        context.Resolve<RpcComm>()->OnConnectionErrorDetails.Add(this, &RPCErrorListener::ShowError);
        context.Resolve<RPCService>()->OnConnectionErrorDetails.Add(this, &RPCErrorListener::ShowError);
    }

private:
    void ShowError(const std::string&) {
        const auto texts = _context->Resolve<ILocalizationManager>();
        _context->Resolve<GenericModalFactory>()->ShowWithOkButton(
            "Network problem", texts->getLocalizedText("GENERIC_MODAL_CONNECTION_ERROR_MESSAGE"));
    }

    base::Ref<IContext> _context;
};

}  // namespace Zelk
