#pragma once

#include "core/context/IContext.h"
#include "core/device/IRestartable.h"

namespace Zelk {

// While one exists, a connection error restarts the game as soon as there is a network. The start makes none: it goes
// on without the server instead.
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
