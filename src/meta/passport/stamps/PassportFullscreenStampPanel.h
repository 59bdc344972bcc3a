#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "meta/passport/PassportManager.h"
#include "meta/passport/PassportSeams.h"
#include "ui/images/AsyncLoadableImage.h"
#include "ui/images/AsyncLoadablePrefab.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A stamp in large: the event's picture, a handwritten line, the days of its stars, and the way to the last one.
class PassportFullscreenStampPanel : public engine::Component {
public:
    DESCRIBED;
    base::Event<const std::string&> CollectClicked, MoreClicked;  // with the event's uid

    // What is new since the last time counts up, and is seen from then on.
    void Show(IContext& context, const std::string& gameEventUid, const PassportEvent& event, bool leadsOn);
    void Hide();
    bool IsShown() const { return _isShown; }

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void SetupPicture(const PassportEvent& event);
    void SetupStarsAndDates(const std::vector<int>& timeStamps, const std::string& datePattern);
    void SetupProgressBarState(int count);
    base::Async<> AnimateProgress(int seen, int count, int goal);
    void ShowProgress(float count, int goal);
    void ShowButtons(bool isComplete);
    void OnHidden() { Owner().SetActive(false); }

    std::vector<base::Ref<engine::Button>> _closeButtons;
    base::Ref<engine::Button> _zereruvorevButton, _collectRewardButton;
    base::Ref<AsyncLoadableImage> _fullscreenImage;
    base::Ref<AsyncLoadablePrefab> _fullscreenAnimatedForeground;
    std::vector<base::Ref<engine::SceneObject>> _leagueBadges;  // in the order of League
    base::Ref<LocalizedText> _handwritingSubtitleText, _handwritingAuthorText;
    std::vector<base::Ref<engine::SceneObject>> _stars;
    std::vector<base::Ref<engine::Label>> _starCompletedDateTexts;
    base::Ref<ProgressBar> _progressSlider;
    base::Ref<engine::Label> _progressText;
    base::Ref<engine::Animator> _animator;
    float _progressBarAnimationStartDelay = 1, _progressBarAnimationDuration = 1;

    base::Ref<PassportManager> _manager;
    std::string _gameEventUid;
    bool _allowZereruvorevButton = false, _isShown = false;
    base::Async<> _counting;
};

}  // namespace Zelk
