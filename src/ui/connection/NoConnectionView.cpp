/*
 * Show explains a failure, counts it and starts a wait. The end of the wait and the button both
 * raise TriedAgain, and whoever listens then calls Show or Hide.
 */
#include "ui/connection/NoConnectionView.h"

#include "core/device/AskingAgain.h"
#include "core/device/Connectivity.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(NoConnectionView, BASE(engine::Component), FIELD(_rootHolder), FIELD(_title), FIELD(_text), FIELD(_tryAgain),
         METHOD(Show), METHOD(Hide));

void NoConnectionView::OnCreate() {
    _tryAgain->Clicked.Add(this, [this] { TriedAgain(); });
}

void NoConnectionView::OnDisable() {
    _waiting.Stop();
    // The next failure counts as the first again.
    _failures = 0;
    _isShown = false;
}

void NoConnectionView::Show() {
    Owner().SetActive(true);
    // Before SetShown, as Explain asks whether the view was shown until now.
    Explain();
    SetShown(true);
    // Before TryByItself, which takes its waiting time from this count.
    _failures++;
    _waiting.Stop();
    _waiting = TryByItself();
}

void NoConnectionView::Hide() {
    SetShown(false);
    _waiting.Stop();
}

// What stands there stays while the network comes back, for the first answers may still be missing.
void NoConnectionView::Explain() {
    if (_isShown && Connectivity::Reachable) return;
    const FailureTexts failure;
    _title->SetTextId(Connectivity::Reachable ? failure.titleId : "OFFLINE_NO_INTERNET");
    _text->SetTextId(Connectivity::Reachable ? failure.textId : "OFFLINE_NO_INTERNET_SUBTITLE");
}

base::Async<> NoConnectionView::TryByItself() {
    const auto moment = UntilWorthAskingAgain(_failures);
    co_await moment;
    // Cleared before the event, or a listener's Show or Hide would stop this very coroutine.
    _waiting = {};  // whoever tries hides this
    TriedAgain();
}

void NoConnectionView::SetShown(bool shown) {
    _isShown = shown;
    for (const auto& object : _rootHolder) {
        if (object) object->SetActive(shown);
    }
}

}  // namespace Zelk
