#include "app/loading/LoadingViewPresenter.h"

namespace Zelk {

DESCRIBE(LoadingViewPresenter, BASE(ScreensViewPresenter), FIELD(_progress), FIELD(_tips));

void LoadingViewPresenter::UpdateProgress(float progress) {
    if (!_progress) return;
    _filling.Kill();
    auto* bar = _progress.Get();
    _filling = engine::Tween::Value(
        bar, [bar] { return bar->Value(); }, [bar](float now) { bar->SetValue(now); }, progress, 0.2f);
    _filling.SetEase(engine::Ease::OutCubic).SetRealTime();
}

void LoadingViewPresenter::ShowTips(IContext& context) {
    if (!_tips) return;
    _tips->Init(context);
    _tips->SetTipsVisibility(true);
}

}  // namespace Zelk
