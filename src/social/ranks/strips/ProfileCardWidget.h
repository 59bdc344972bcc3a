#pragma once
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "social/ranks/strips/LeaderboardResultFilter.h"

namespace Zelk {

class AsyncAvatar;

// A player in the strip around a level, "ranks/ProfileCard": picture, place, name and score, and a crown on the first
// three.
class ProfileCardWidget : public engine::Component {
public:
    DESCRIBED;

    static bool IsCrownable(int rank) { return rank >= 1 && rank <= 3; }
    void Setup(const LeaderboardItem& item, bool isOwn, int ownScore = 0);  // the own score counts from 1 on
    void Clear();                                                           // before it is used again
    void SetAnimatorTrigger(const std::string& trigger) { _animator->SetTrigger(trigger); }

protected:
    void OnDisable() override { _crownSound.Kill(); }

private:
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Label> _placeText, _nameText, _scoreText;
    base::Ref<engine::Animator> _animator;
    base::Ref<engine::Image> _plate, _crown;
    engine::Asset<engine::Sprite> _otherPlate{"rank_row"}, _ownPlate{"rank_row_own"};
    std::vector<engine::Asset<engine::Sprite>> _crowns;
    engine::Tween _crownSound;
};

}  // namespace Zelk
