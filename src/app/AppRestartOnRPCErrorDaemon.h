#pragma once

#include "core/IContext.h"
#include "ui/core/IRestartable.h"

namespace Zelk {

// Watches over the start until the login is sent. If the game's server could not be reached and the start then gets no
// further, it begins anew as soon as there is a network.
class AppRestartOnRPCErrorDaemon : public base::Object {
public:
    explicit AppRestartOnRPCErrorDaemon(IContext& context);

private:
    void OnError(const std::string& error);
    void OnUpdate();

    base::Ref<IRestartable> _restartable;
    float _timer = -5;  // the first look comes later than the others
};

}  // namespace Zelk
