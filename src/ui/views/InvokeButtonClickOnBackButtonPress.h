#pragma once

#include "base/Enum.h"
#include "engine/scene/Component.h"

namespace Zelk {

ENUM(InitializeOrderType, Default, Late, First);

// The back key taps the button beside this: only one, in what is foremost to the eye. Of several in there it is the one
// switched on last. Each cross (widgets/CloseButton) and each view's close button have it by themselves.
class InvokeButtonClickOnBackButtonPress : public engine::Component {
public:
    DESCRIBED;

    // Late: a frame after those that come with it. First: as if it had always been on, for the way out of a place.
    InitializeOrderType _initOrder = InitializeOrderType::Default;
    bool _ignoreClicks = false;  // swallows the key

    // As the key does; false if nobody waits for it.
    static bool Press();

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
