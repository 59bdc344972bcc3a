/*
 * Gives a component its services once: at creation, or as soon as the shared event tells that
 * there is a context.
 */
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

DESCRIBE(ContextedUiBehaviour, BASE(engine::Component));

void ContextedUiBehaviour::SetupRootContext(IContext* context) {
    _context = context;
    if (context) ContextProvided.Guarded();
}

void ContextedUiBehaviour::LazyInit() {
    // Taken off before anything else, so that repeated calls leave it waiting only once.
    ContextProvided.Remove(this, &ContextedUiBehaviour::LazyInit);
    if (_isInitialized) return;
    if (!_context) return ContextProvided.Add(this, &ContextedUiBehaviour::LazyInit);
    InitWithContextInternal(*_context);
    // Set last: if the setup throws, the next call tries again.
    _isInitialized = true;
}

void ContextedUiBehaviour::OnCreate() {
    if (_context) LazyInit();
}

void ContextedUiBehaviour::OnDestroy() {
    ContextProvided.Remove(this, &ContextedUiBehaviour::LazyInit);
    UnInitWithContextInternal(_context.Get());
}

}  // namespace Zelk
