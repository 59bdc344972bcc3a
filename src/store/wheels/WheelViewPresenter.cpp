/*
 * Carries one spin from the tap to the resting wheel. ShowPrizes must come first, as it fills the
 * list that the slots, the odds and the draw use. A tap draws a prize, locks the buttons, sends
 * the wheel to its slot and raises PrizeDrawn; when the wheel stops, PrizeToClaimRolled follows
 * with the same prize.
 */
#include "store/wheels/WheelViewPresenter.h"

#include "config/IConfig.h"

namespace Zelk {

DESCRIBE(WheelViewPresenter, BASE(ModalsViewPresenter), FIELD(_gachaWheelPresenter), FIELD(_oddsPanel),
         FIELD(_infoButton), FIELD(_oddsContainer));

void WheelViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    Wheel().TriedToStopSpin.Add(this, &WheelViewPresenter::SelectPrize);
    Wheel().WheelStopped.Add(this, &WheelViewPresenter::OnWheelStopped);
    _infoButton->Clicked.Add(this, [this] { _oddsContainer->Owner().SetActive(true); });
    _oddsContainer->Clicked.Add(this, [this] { _oddsContainer->Owner().SetActive(false); });
}

void WheelViewPresenter::OnContextInitialized(IContext& context) { _config = context.Resolve<IConfig>(); }

void WheelViewPresenter::OnShow() {
    _oddsContainer->Owner().SetActive(false);
    SetSpinning(false);
}

void WheelViewPresenter::ShowPrizes(PrizeList prizes) {
    // Stored before it is shown, because SelectPrize later looks up the slot by the address of an
    // item in this member.
    _prizes = std::move(prizes);
    Wheel().ProvideListOfPrizes(_prizes, *_config);
    _oddsPanel->Setup(_prizes, *_config);
}

void WheelViewPresenter::SelectPrize() {
    // A tap during a spin draws nothing, and an empty list gives null.
    const Prize* prize = _spinningInProcess ? nullptr : _prizes.GetRandom(int(GachaPrizeType::All));
    if (!prize) return;
    // A copy, since the pointer would dangle if ShowPrizes replaced the list before the wheel
    // stopped.
    _selectedPrize = *prize;
    SetSpinning(true);
    Wheel().SpinToSlot(_prizes.IndexOf(prize));
    PrizeDrawn(_selectedPrize);
}

// The window makes room for a prize, so only without one do its buttons come back.
void WheelViewPresenter::OnWheelStopped() {
    // Clears the flag and reads its old value in one step, so each spin is reported once and a
    // stop without a spin is ignored.
    if (!std::exchange(_spinningInProcess, false)) return;
    if (_selectedPrize.Type == GachaPrizeType::NoPrize) SetSpinning(false);
    PrizeToClaimRolled(_selectedPrize);
}

void WheelViewPresenter::SetSpinning(bool isSpinning) {
    _spinningInProcess = isSpinning;
    CloseButton->Owner().SetActive(!isSpinning);
    _infoButton->Owner().SetActive(!isSpinning);
}

void WheelViewPresenter::OnCloseButton() {
    if (!_spinningInProcess) ModalsViewPresenter::OnCloseButton();
}

}  // namespace Zelk
