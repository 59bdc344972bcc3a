#include "ui/connection/NoConnectionView.h"

#include "core/device/AskingAgain.h"

namespace Zelk {

DESCRIBE(NoConnectionView, BASE(engine::Component), FIELD(_rootHolder), FIELD(_tryAgain), METHOD(Show), METHOD(Hide));

void NoConnectionView::OnCreate() {
    _tryAgain->Clicked.Add(this, [this] { TriedAgain(); });
}

void NoConnectionView::OnDisable() {
    _waiting.Stop();
    _failures = 0;
}

void NoConnectionView::Show() {
    Owner().SetActive(true);
    SetShown(true);
    _failures++;
    _waiting.Stop();
    _waiting = TryByItself();
}

void NoConnectionView::Hide() {
    SetShown(false);
    _waiting.Stop();
}

base::Async<> NoConnectionView::TryByItself() {
    const auto moment = UntilWorthAskingAgain(_failures);
    co_await moment;
    _waiting = {};  // whoever tries hides this
    TriedAgain();
}

void NoConnectionView::SetShown(bool shown) {
    for (const auto& object : _rootHolder) {
        if (object) object->SetActive(shown);
    }
}

}  // namespace Zelk
