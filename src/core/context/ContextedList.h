#pragma once

#include "core/context/IContext.h"

#include <vector>

namespace Zelk {

// Several of a kind as one service: they are initialised and released with it, in their order.
template <class T>
class ContextedList : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    std::vector<std::shared_ptr<T>> Items;

    void InitializeByContext(IContext& context) override { Tell(&IContextInitializable::InitializeByContext, context); }
    void ReleaseByContext(IContext& context) override { Tell(&IContextReleasable::ReleaseByContext, context); }

private:
    template <class Listener>
    void Tell(void (Listener::*news)(IContext&), IContext& context) {
        for (const auto& item : Items) {
            if (auto* listener = dynamic_cast<Listener*>(item.get())) (listener->*news)(context);
        }
    }
};

}  // namespace Zelk
