#pragma once

namespace Zelk {

// Whoever can start the whole game again.
class IRestartable {
public:
    virtual ~IRestartable() = default;
    virtual void Restart() = 0;
};

}  // namespace Zelk
