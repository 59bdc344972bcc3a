#pragma once

#include "core/context/IContext.h"
#include "engine/scene/Component.h"

namespace Zelk {

// A component that needs the game's services. It gets them once: when it is created, if the game has its context by
// then; otherwise from LazyInit, which waits for the context and which subclasses call first in what others call on
// them.
class ContextedUiBehaviour : public engine::Component {
public:
    DESCRIBED;

    // The context behind all of them; null while the game restarts.
    static void SetupRootContext(IContext* context);
    static inline base::Event<> ContextProvided;
    bool Initialized() const { return _isInitialized; }

protected:
    void LazyInit();
    virtual void InitWithContextInternal(IContext& context) = 0;
    // Also for one that was never initialised; the context may be gone.
    virtual void UnInitWithContextInternal(IContext*) {}

    // Subclasses call these of their base first.
    void OnCreate() override;
    void OnDestroy() override;

private:
    static inline base::Ref<IContext> _context;
    bool _isInitialized = false;
};

}  // namespace Zelk
