/*
 * Shows a download's progress by asking for it on each update and comparing it with the last value
 * shown. Setup puts everything back to the start; OnUpdate moves the bar and, at 1, switches to
 * the finished look. The button raises the same event in both looks, so the listener has to tell
 * them apart.
 */
#include "hud/downloads/AssetsLoadingModalViewPresenter.h"

namespace Zelk {

DESCRIBE(AssetsLoadingModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_goButton), FIELD(_goThrob),
         FIELD(_progressBar), FIELD(_progressText), FIELD(_title), FIELD(_description), FIELD(_goText), FIELD(_stamp),
         FIELD(_luggage), FIELD(_guide), FIELD(_palette));

void AssetsLoadingModalViewPresenter::Setup(std::function<float()> progress) {
    // _progress is empty before the first Setup, so a second one does not subscribe the button
    // again.
    if (!_progress) _goButton->Clicked.Add(this, [this] { GoButtonClicked(); });
    _progress = std::move(progress);
    ShowFinished(false);
    _stamp->SetStartScaleInstantly();
    ShowProgress(0);
}

void AssetsLoadingModalViewPresenter::OnUpdate() {
    if (!_progress) return;
    const float progress = _progress();
    // Once 1 has been shown this returns early, so the finish is not replayed while the value
    // stays there.
    if (progress == _cachedProgress) return;
    constexpr float bumps = 5;  // each is one more thing thrown into the luggage
    // From 0.39 to 0.41 the product goes from 1.95 to 2.05, so the luggage bumps. A jump over
    // several steps bumps it once.
    if (int(progress * bumps) > int(_cachedProgress * bumps)) _luggage->Run();
    if (progress >= 1) ShowFinished(true);
    ShowProgress(progress);
}

void AssetsLoadingModalViewPresenter::ShowProgress(float progress) {
    _cachedProgress = progress;
    _progressBar->SetProgress(progress);
    // The cast drops the fraction: 0.999 shows 99.
    _progressText->text = Localization->getLocalizedTextWithArgs("LOADING_PROGRESS_TEXT", {int(progress * 100)});
}

void AssetsLoadingModalViewPresenter::ShowFinished(bool isFinished) {
    _title->SetTextId(isFinished ? "READY_TO_GO" : "ASSETS_LOADING_TITLE");
    _description->SetTextId(isFinished ? "CITY_LOADING_MODAL_FINISHED" : "CITY_LOADING_MODAL_BEING_PROCESSED");
    _goText->SetTextId(isFinished ? "ASSETS_LOADING_GO" : "ASSETS_LOADING_LATER");
    _goButton->GetComponent<engine::Image>()->sprite =
        engine::Asset<engine::Sprite>(isFinished ? "button_green" : "button_blue");
    _goText->GetComponent<engine::Label>()->outlineColor = _palette->GetColor(isFinished ? "Go" : "Later");
    _goThrob->SetEnabled(isFinished);
    if (isFinished) {
        _stamp->PlayForth();
        _guide->PlayRandomSequentialMix({"Celebration", "Wave"}, {3, 1});
    } else {
        _guide->PlayRandomSequentialMix({"Idle", "Wave"}, {2, 1});
    }
}

}  // namespace Zelk
