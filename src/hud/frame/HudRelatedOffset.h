#pragma once

#include "engine/Math.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class GenericHudManager;

// Keeps a panel clear of the bars: its rectangle has one pair of offsets while they are there, another while not.
class HudRelatedOffset : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnEnable() override;
    bool NeedsRect() const override { return true; }

private:
    void Refresh();

    engine::Vec2 _hudOffsetMin, _hudOffsetMax, _defaultOffsetMin, _defaultOffsetMax;
    base::Ref<GenericHudManager> _genericHudManager;
};

}  // namespace Zelk
