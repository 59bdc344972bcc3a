#pragma once

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

struct PhraseInfo {
    DESCRIBED;
    std::string PhraseLocalizedUid;
    float TimeSinceBeginning = 0, Duration = 0;
};

// Shows phrases at their times, for a clip that tells a story.
class SubtitleController : public engine::Component {
public:
    DESCRIBED;
    void StartSubtitles();
    void ShowSubtitle(int index);
    void StopSubtitles();
    void Reset();

private:
    std::vector<PhraseInfo> _subtitles;
    base::Ref<LocalizedText> _localizedText;
    base::Ref<engine::Animator> _subtitleAnimator;  // with the states "Show" and "Hide"
    engine::Tween _schedule, _pendingHide;
};

}  // namespace Zelk
