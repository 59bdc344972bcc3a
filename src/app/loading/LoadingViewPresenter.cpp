/*
 * Moves the loading bar towards the reported progress and writes the percentage beside it.
 * UpdateProgress starts a tween on the bar, and OnUpdate reads the bar back to renew the text,
 * which stays unwritten until ShowTips has found the texts.
 */
#include "app/loading/LoadingViewPresenter.h"

namespace Zelk {

DESCRIBE(LoadingViewPresenter, BASE(ScreensViewPresenter), FIELD(_progress), FIELD(_tips), FIELD(_percentageText));

void LoadingViewPresenter::UpdateProgress(float progress) {
    // The comparison is with what the bar shows now, so a lower report does not pull it back.
    if (!_progress || progress < _progress->Value()) return;
    // The old tween has to stop first, or two would set the bar at once.
    _filling.Kill();
    auto* bar = _progress.Get();
    _filling = engine::Tween::Value(
        bar, [bar] { return bar->Value(); }, [bar](float now) { bar->SetValue(now); }, progress, 0.2f);
    _filling.SetEase(engine::Ease::OutCubic).SetRealTime();
}

// The number follows the bar, once there are texts to write it with.
void LoadingViewPresenter::OnUpdate() {
    if (!_texts || !_progress || !_percentageText) return;
    const int percent = int(std::nearbyint(_progress->Value() * 100));
    // As _percent starts at -1, 0 is written too; after that the text is renewed only when the
    // rounded number changes.
    if (std::exchange(_percent, percent) == percent) return;
    _percentageText->text = _texts->getLocalizedTextWithArgs("LOADING_PROGRESS_TEXT", {percent});
}

void LoadingViewPresenter::ShowTips(IContext& context) {
    _texts = context.Find<ILocalizationManager>();
    if (!_tips) return;
    _tips->Init(context);
    _tips->SetTipsVisibility(true);
}

}  // namespace Zelk
