/*
 * Fills the window for a completed level and plays its entrance. Setup writes the texts, clones
 * one item for each reward and then calls Celebrate, which starts the star, the rewards and the
 * button at zero size and schedules their growth. Celebrate animates the children of _rewards, so
 * the clones have to be there before it runs. A click on the button raises OnExitButtonClicked.
 */
#include "hud/LevelSuccessViewPresenter.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(RewardItem, BASE(engine::Component), FIELD(_icon), FIELD(_amount));
DESCRIBE(LevelSuccessViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_level), FIELD(_rewards),
         FIELD(_joy), FIELD(_star), FIELD(_rewardTemplate), FIELD(_next));

// Numbers count up.
void RewardItem::Show(const std::string& sprite, int count) {
    _icon->sprite = engine::Asset<engine::Sprite>(sprite);
    // The wait of 0.9 seconds is the same for each reward, whatever its place in the row.
    Tween::Value(this, 0, count, 0.5f, [this](int shown) { _amount->text = std::to_string(shown); }).SetDelay(0.9f);
}

void LevelSuccessViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _next->Clicked.Add(this, [this] { OnExitButtonClicked(); });
}

void LevelSuccessViewPresenter::Setup(const std::string& levelName, const std::vector<Reward>& rewards) {
    _title->text = Localization->getLocalizedText("LEVEL_COMPLETED");
    _level->text = Localization->getLocalizedTextWithArgs("LEVEL_NUMBER", {levelName});
    _rewards->DestroyChildren();
    for (const auto& reward : rewards)
        engine::Clone(*_rewardTemplate, _rewards.Get()).Show(reward.Sprite, reward.Count);
    Celebrate();
}

// One thing after the other: the star, what there is to gain, the way on.
void LevelSuccessViewPresenter::Celebrate() {
    _joy->SetActive(false);
    _star->SetLocalScale({0, 0, 1});
    Tween::Scale(*_star, 1, 0.5f).SetEase(engine::Ease::OutBack, 2.5f).SetDelay(0.35f).OnStart([this] {
        AudioProxy::PlaySound("StarLanding");
        _joy->SetActive(true);
    });
    float delay = 0.8f;
    // Two rewards start at 0.8 and 0.92 seconds, which leaves the delay at 1.04 and brings the
    // button in at 1.19. Without rewards it comes at 0.95.
    for (auto* reward : _rewards->Children()) {
        reward->SetLocalScale({0, 0, 1});
        Tween::Scale(*reward, 1, 0.35f).SetEase(engine::Ease::OutBack).SetDelay(delay).OnStart([] {
            AudioProxy::PlaySound("CoinGain");
        });
        delay += 0.12f;
    }
    _next->Owner().SetLocalScale({0, 0, 1});
    Tween::Scale(_next->Owner(), 1, 0.4f).SetEase(engine::Ease::OutBack).SetDelay(delay + 0.15f);
}

}  // namespace Zelk
