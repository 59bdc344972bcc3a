#pragma once

#include "core/context/ContextBase.h"

namespace Zelk {

// The services of one user, screen or level, in front of those of a wider context. Registered as a whole.
class RigwellContext : public ContextBase {
public:
    // With copyResolvers the previous context answers for what both hold; without, this one does.
    explicit RigwellContext(bool copyResolvers = false) { _previousWins = copyResolvers; }

    // Takes over what is queued and initialises it. The previous context must not hold any of it if it wins.
    void RegisterContext(IContext* previous);
    // The same for a context that is registered again and again: services start from their default values, and those
    // that the previous context replaces are released first.
    void RegisterContextOverride(IContext* previous);

private:
    void Begin(IContext* previous);
};

}  // namespace Zelk
