#pragma once

#include "core/device/IVibrationsWrapper.h"
#include "engine/ui/Button.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Lets a tap on the button beside it be heard and felt.
class ButtonSound : public ContextedUiBehaviour {
public:
    DESCRIBED;
    std::string sound = "GenericButtonTap";
    bool haptic = true;
    ImpactPreset impact = ImpactPreset::MediumImpact;

protected:
    void InitWithContextInternal(IContext& context) override { _vibrations = context.Find<IVibrationsWrapper>(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnTapped();
    base::Ref<IVibrationsWrapper> _vibrations;
};

}  // namespace Zelk
