#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"
#include "player/wallet/CurrencyDictionary.h"

namespace Zelk {

// The usual element: a picture in a ring, with a countdown, a badge, a bar and a gain that lands on it, as far as it is
// told of them. Its view stands on "hud/Icon", whose parts it finds by itself:
//
//     {"template": "hud/Icon", "TipJarHud": {"SlotUid": "tip_jar"}, "inside": {"Body/Icon": {"Image": {"sprite":
//     "jar"}}}}
//
//     class TipJarHud : public HudIcon {
//         bool ShouldBeShown() override { return _jars->IsRunning(); }
//         void OnShow() override { SetCountdown([jars = _jars] { return jars->SecondsLeft(); }); }
//         void ButtonAction() override { … }
//     };
class HudIcon : public GenericHudDrivenHudComponent {
public:
    DESCRIBED;
    void Init(IContext& context) override;
    bool HasPrizeToClaim() override;  // as its badge says

protected:
    void SetIcon(engine::Asset<engine::Sprite> sprite);
    void SetCountdown(std::function<double()> secondsLeft);
    void SetCaption(const std::string& textId);  // instead of a countdown
    void SetBadge(INotifierStatus& notifier);
    void SetProgress(float share);
    // That currency flies here. The flow after a level waits for it, and OnGain is told as it lands.
    void CollectCurrency(const std::string& currencyUid);
    virtual void OnGain(int64_t /*amount*/) {}
    void ShowGain(int64_t amount);  // "+3", and a jump

private:
    template <class T>
    T& Part(std::string_view path) const;
    void OnBadgeChanged();
    void OnFlightStarted(const CurrencyDictionary& currencies, float secondsToLand);
    base::Async<> ReceiveGain(int64_t amount, float secondsToLand);

    base::Ref<INotifierStatus> _notifier;
    std::string _currencyUid;
};

}  // namespace Zelk
