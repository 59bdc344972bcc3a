#include "app/loading/LoadingViewPresenter.h"

namespace Zelk {

DESCRIBE(LoadingViewPresenter, BASE(ScreensViewPresenter), FIELD(_progress), FIELD(_tipPlate), FIELD(_tip));

void LoadingViewPresenter::UpdateProgress(float progress) {
    if (!_progress) return;
    _filling.Kill();
    auto* bar = _progress.Get();
    _filling = engine::Tween::Value(
        bar, [bar] { return bar->Value(); }, [bar](float now) { bar->SetValue(now); }, progress, 0.2f);
    _filling.SetEase(engine::Ease::OutCubic).SetRealTime();
}

void LoadingViewPresenter::ShowTip(const std::string& text) {
    if (_tip) _tip->text = text;
    if (_tipPlate) _tipPlate->SetActive(!text.empty());
}

}  // namespace Zelk
