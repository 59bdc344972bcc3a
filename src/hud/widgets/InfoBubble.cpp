/*
 * Opens and closes one bubble, with _speechBubbleShown deciding what a press does. The methods for
 * a reward and for a text fill it while it is closed, then join ShowHideButtonPressed, which
 * toggles it. Show and HideRewardInfo share the tween in _motion, and the flag turns when a motion
 * starts, not when it ends.
 */
#include "hud/widgets/InfoBubble.h"

#include "ui/audio/AudioProxy.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(InfoBubble, BASE(engine::Component), FIELD(_bubble), FIELD(_plate), FIELD(_button), FIELD(_rewardInfo),
         FIELD(_text), FIELD(_widthOfPrize), FIELD(_margin), METHOD(ShowHideButtonPressed));

void InfoBubble::OnCreate() {
    _button->Clicked.Add(this, [this] { HideRewardInfo(); });
}

void InfoBubble::OnDisable() {
    _motion.Kill();
    _speechBubbleShown = false;
    if (_bubble) _bubble->SetActive(false);
}

void InfoBubble::ShowHideButtonPressed() {
    _speechBubbleShown ? HideRewardInfo() : Show();
    AudioProxy::PlaySound("GenericButtonTap");
}

void InfoBubble::ShowHideRewardButtonPressed(const RewardDict& reward, engine::Vec3 position) {
    if (!_speechBubbleShown) {
        // Entries of zero or less take no room. Three prizes at the default sizes make 3 * 150 + 2
        // * 24 = 498.
        const auto prizes = std::ranges::count_if(reward, [](const auto& prize) { return prize.second > 0; });
        _plate->SetSizeDelta({float(prizes) * _widthOfPrize + 2 * _margin, _plate->Size().y});
        // The plate needs its new width first, because PointAt reads it.
        PointAt(position);
        _rewardInfo->SetupReward(reward);
    }
    ShowHideButtonPressed();
}

void InfoBubble::ShowHideTextButtonPressed(const std::string& textId, std::vector<base::FormatArgument> args) {
    if (!_speechBubbleShown) _text->SetTextId(textId, std::move(args));
    ShowHideButtonPressed();
}

void InfoBubble::PointAt(engine::Vec3 position) {
    _bubble->SetPosition(position);
    const float tip = _bubble->LocalPosition().x;
    // In a window 1000 wide, a plate of 498 with a margin of 24 may move 227 from the middle. A
    // tip at 400 then shifts the plate by 227 - 400 = -173. A plate too wide for the window has a
    // reach of 0 and stays in the middle.
    const float reach = std::max(0.f, (Owner().Rect()->Size().x - _plate->Size().x) / 2 - _margin);
    _plate->SetAnchoredPosition({std::clamp(tip, -reach, reach) - tip, _plate->AnchoredPosition().y});
}

void InfoBubble::Show() {
    _speechBubbleShown = true;
    // A closing motion still under way would switch the bubble off at its end.
    _motion.Kill();
    _bubble->SetActive(true);
    _bubble->SetLocalScale({0, 0, 1});
    _motion = engine::Tween::Scale(*_bubble, 1, 0.25f).SetEase(engine::Ease::OutBack);
}

void InfoBubble::HideRewardInfo(base::Delegate<> onHidden) {
    if (!std::exchange(_speechBubbleShown, false)) return;
    _motion.Kill();
    _motion = engine::Tween::Scale(*_bubble, 0, 0.12f).SetEase(engine::Ease::InQuad).OnComplete(this, [this, onHidden] {
        _bubble->SetActive(false);
        if (onHidden) onHidden();
    });
}

}  // namespace Zelk
