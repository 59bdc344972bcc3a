#pragma once

#include "base/Enum.h"
#include "engine/scene/Component.h"

namespace Zelk {

ENUM(InitializeOrderType, Default, Late);

// The back key taps the button beside this: only that of the one switched on last, in the uppermost layer that has one.
// What appears in a window that another one covers has to wait for that. A view's close button has it by itself.
class InvokeButtonClickOnBackButtonPress : public engine::Component {
public:
    DESCRIBED;

    InitializeOrderType _initOrder = InitializeOrderType::Default;  // Late: a frame after those that come with it
    bool _ignoreClicks = false;                                     // swallows the key

    // As the key does; false if nobody waits for it.
    static bool Press();
    // As if it had been switched on just now.
    void Rejoin();

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    base::Async<> JoinLate();
    void JoinInstances();
    static inline std::vector<base::Ref<InvokeButtonClickOnBackButtonPress>> _instances;
};

}  // namespace Zelk
