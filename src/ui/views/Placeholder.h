#pragma once

#include "engine/ui/Label.h"

namespace Zelk {

// Writes on a view that stands in for another what that one is called.
class Placeholder : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnStart() override;

private:
    base::Ref<engine::Label> _name;
};

}  // namespace Zelk
