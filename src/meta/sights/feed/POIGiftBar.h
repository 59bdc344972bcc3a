#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "meta/sights/POIGifts.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Above the feed: fills with likes or shares, offers their gift, then counts down its rest.
class POIGiftBar : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnEnable() override { RefreshState(); }
    void OnUpdate() override;
    void OnDisable() override { _fillAnim.Kill(); }

private:
    void RefreshState();
    void ShowRest(int64_t seconds);
    void Fill(int from, int target);
    void Show(float count, int target, bool isComplete);
    float GetInterpolatedDuration(int diff, int target) const;
    void OnCounted(POIGiftKind kind);
    void OnClick();

    POIGiftKind _kind = POIGiftKind::Likes;
    std::string _hintTextId;  // its argument is the target
    float _cooldownImageAlpha = 0.4f, _fillAnimDurationMin = 0.5f, _fillAnimDurationMax = 1.8f;
    base::Ref<engine::CanvasGroup> _images;
    base::Ref<engine::Image> _fill, _rewardIcon;
    base::Ref<engine::Label> _statusText;
    base::Ref<engine::SceneObject> _collectButtonState, _particles;
    base::Ref<engine::Button> _overlayButton;
    base::Ref<GenericSpeechBubble> _speechBubble;

    base::Ref<POIGifts> _gifts;
    base::Ref<ILocalizationManager> _localization;
    engine::Tween _fillAnim;
    int _current = 0;  // what it shows, or is filling up to
    int64_t _shownRest = 0;
};

}  // namespace Zelk
