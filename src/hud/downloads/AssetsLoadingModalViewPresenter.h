#pragma once

#include "ui/animators/GenericColorPalette.h"
#include "ui/animators/ScaleAnimators.h"
#include "ui/animators/SkeletonGraphicRandomPlayer.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The guide waits beside the luggage while a bar fills. When it is full he cheers, and the luggage gets its stamp.
class AssetsLoadingModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<> GoButtonClicked;

    void Setup(std::function<float()> progress);

protected:
    void OnUpdate() override;

private:
    void ShowProgress(float progress);
    void ShowFinished(bool isFinished);

    base::Ref<engine::Button> _goButton;
    base::Ref<ThrobbingAnimator> _goThrob;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::Label> _progressText;
    base::Ref<LocalizedText> _title, _description, _goText;
    base::Ref<ScaleUpAnimator> _stamp;
    base::Ref<ImpactAnimator> _luggage;
    base::Ref<SkeletonGraphicRandomPlayer> _guide;
    base::Ref<GenericColorPalette> _palette;

    std::function<float()> _progress;
    float _cachedProgress = 0;
};

}  // namespace Zelk
