#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"
#include "player/wallet/CurrencyDictionary.h"

namespace Zelk {

class INotifierStatus;

// The usual element: a picture in a ring, with a countdown, a badge, a bar and a gain that lands on it, as far as it is
// told of them. Its view stands on "hud/Icon", whose parts it finds by itself:
//
//     {"template": "hud/Icon", "TipJarHud": {"SlotUid": "tip_jar"}, "inside": {"Body/Icon": {"Image": {"sprite":
//     "jar"}}}}
//
//     class TipJarHud : public HudIcon {
//         bool ShouldBeShown() override { return _jars->IsRunning(); }
//         void OnWanted() override { SetBadge(_jars->Notifier()); }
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
    // Every second while the countdown stands at zero, but never while the last call is still under way.
    virtual base::Async<> OnCountdownEnded() { co_return; }
    void SetCaption(const std::string& textId);  // instead of a countdown
    // Not later than in OnWanted: a prize brings it to the front. While one waits, countdown and caption read "Open".
    void SetBadge(INotifierStatus& notifier);
    void SetProgress(float share);
    void SetNumber(const std::string& text);   // a score or a place on its tag; empty: no tag
    void SetRibbonColor(engine::Color color);  // of that tag

    // --- What flies to it ---
    // Asked for in OnWanted at the latest: a gain brings its icon forward, too.
    // From the announcement of a gain to the end of its highlight the icon stays, even without the HUD. The player's
    // tap or a change of screens cuts all that short, and each step below still comes.
    struct GainStyle {
        float highlightTime = 0.5f;  // after the landing
        bool holdsFlow = true;       // the flow after a level waits for the highlight
    };
    void CollectCurrency(const std::string& currencyUid) { CollectCurrency(currencyUid, {}); }
    void CollectCurrency(const std::string& currencyUid, GainStyle style);  // again for another currency

    virtual bool TakesGain() { return true; }            // false while its event is not active
    virtual void OnGainAnnounced(int64_t /*amount*/) {}  // the time to show the value from before
    virtual void OnGainStarted(int64_t /*amount*/) {}    // it has begun to fly
    virtual void OnGain(int64_t /*amount*/) {}           // it has landed: the time to show the new value
    virtual void OnGainShown() {}                        // the highlight is over
    void ShowGain(int64_t amount);                       // "+3", a flash and a jump

private:
    template <class T>
    T& Part(std::string_view path) const;
    void OnBadgeChanged();
    void ShowCaption();
    void OnTimerExpired();
    base::Async<> ReportCountdownEnded();
    void OnFlightsScheduled(const CurrencyDictionary& currencies);
    void OnFlightStarted(const CurrencyDictionary& currencies, float secondsToLand);
    base::Async<> ReceiveGain(int64_t amount, float secondsToLand);
    void OnFlightsEnded();
    void EndGain();

    base::Ref<INotifierStatus> _notifier;
    base::Async<> _countdownReport, _gain;
    std::string _currencyUid, _caption;
    GainStyle _gainStyle;
    int64_t _amountUnderway = 0;
    bool _isShowingGain = false, _isGainCutShort = false;
    base::Hold _staysShown;
};

}  // namespace Zelk
