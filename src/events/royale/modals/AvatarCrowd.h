#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "ui/images/AsyncAvatar.h"

namespace Zelk {

// Other players' pictures, which pop up one after the other in the layout beside it.
class AvatarCrowd : public engine::Component {
public:
    DESCRIBED;
    void Show(IContext& context, int count, float seconds);

private:
    base::Async<> Gather(IContext& context, int count, float seconds);

    base::Ref<AsyncAvatar> _avatarTemplate;
    int _mostColumns = 6;
    base::Async<> _gathering;
};

}  // namespace Zelk
