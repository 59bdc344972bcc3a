#pragma once

#include "store/wheels/GachaWheelPresenter.h"
#include "store/wheels/PrizeViews.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// What both wheels' windows share, "wheels/Window". Slots, odds and draw come from one list, so they cannot disagree.
// It stays open from the tap until the wheel rests.
class WheelViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<const Prize&> PrizeDrawn;          // at the tap
    base::Event<const Prize&> PrizeToClaimRolled;  // when the wheel shows it

    void ShowPrizes(PrizeList prizes);
    GachaWheelPresenter& Wheel() const { return *_gachaWheelPresenter; }

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override;
    void OnShow() override;
    void OnCloseButton() override;

private:
    void SelectPrize();
    void OnWheelStopped();
    void SetSpinning(bool isSpinning);

    base::Ref<GachaWheelPresenter> _gachaWheelPresenter;
    base::Ref<OddsPanel> _oddsPanel;
    base::Ref<engine::Button> _infoButton;
    base::Ref<engine::Button> _oddsContainer;  // a tap closes it
    base::Ref<IConfig> _config;

    PrizeList _prizes;
    Prize _selectedPrize;
    bool _spinningInProcess = false;
};

}  // namespace Zelk
