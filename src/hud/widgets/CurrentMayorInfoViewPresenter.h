#pragma once

#include "engine/ui/Label.h"
#include "ui/images/AsyncAvatar.h"

#include <optional>

namespace Zelk {

// Who is in office, on the map of a mayor event: its view "current_mayor_info".
class CurrentMayorInfoViewPresenter : public engine::Component {
public:
    DESCRIBED;
    struct Mayor {
        AvatarInfo Avatar;
        std::string FullName;
    };
    void Setup(const std::optional<Mayor>& mayor);  // without one it is hidden

protected:
    void OnDisable() override { _asyncAvatar->ManualStop(); }

private:
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Label> _name;
};

}  // namespace Zelk
