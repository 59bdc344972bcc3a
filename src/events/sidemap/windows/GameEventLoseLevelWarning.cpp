/*
 * Warns the player of the event score he loses by leaving a level, and reports whether he leaves.
 * WarnOfLostEventScore finds the icon of the foremost active event, opens the window and waits for
 * it to close. Back closes at once; Exit sets a shared flag, lets the view count the score down to
 * zero and then closes. The coroutine reads that flag afterwards, so it must be set before the
 * window goes.
 */
#include "events/sidemap/windows/GameEventLoseLevelWarning.h"

#include "core/text/TextUtility.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

class GameEventLoseLevelWarningViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    void Setup(const LoseLevelWarning& warning, engine::Asset<engine::Sprite> icon) {
        // CountDownFrom turns the buttons off and doesn't turn them on again, so a setup has to
        // begin by enabling them.
        SetInteractable(true);
        // Has to be read before the next line moves the icon away. Without an icon the whole
        // object is hidden.
        _eventIcon->Owner().SetActive(bool(icon));
        _eventIcon->sprite = std::move(icon);
        // A score of 0 or less is shown as "?", while 1 and above are shown as an amount.
        _countText->text = warning.scoreWillBeLost < 1 ? "?" : ToCurrency(warning.scoreWillBeLost);
        _outOfMovesState->SetActive(warning.isOutOfMoves);
        _competitionProgressWarning->SetActive(warning.competitionProgressLost);
    }

    // Blocks all three buttons, so the countdown can't be started twice or cut short by a tap on
    // them. The wait lasts as long as the tween: with a score of 50 and a duration of 1, the text
    // runs from 50 to 0 in one second and then the caller goes on.
    base::Async<> CountDownFrom(int score) {
        SetInteractable(false);
        AudioProxy::PlaySound("LifeLost");
        engine::Tween::Value(this, score, 0, _duration, [this](int left) { _countText->text = ToCurrency(left); });
        co_await base::Seconds(_duration);
    }

    base::Ref<engine::Button> _backButton, _exitButton;

private:
    void SetInteractable(bool interactable) {
        _backButton->interactable = _exitButton->interactable = CloseButton->interactable = interactable;
    }

    base::Ref<engine::Image> _eventIcon;
    base::Ref<engine::Label> _countText;
    base::Ref<engine::SceneObject> _outOfMovesState, _competitionProgressWarning;
    float _duration = 1;
};
DESCRIBE(GameEventLoseLevelWarningViewPresenter, BASE(ModalsViewPresenter), FIELD(_backButton), FIELD(_exitButton),
         FIELD(_eventIcon), FIELD(_countText), FIELD(_outOfMovesState), FIELD(_competitionProgressWarning),
         FIELD(_duration));

class GameEventLoseLevelWarningController : public BaseModalsController<GameEventLoseLevelWarningViewPresenter> {
public:
    void Setup(LoseLevelWarning warning, engine::Asset<engine::Sprite> icon, std::shared_ptr<bool> leaves) {
        _warning = warning;
        _icon = std::move(icon);
        _leaves = std::move(leaves);
    }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        // Hands the icon over and leaves null here, so the controller doesn't keep hold of the
        // sprite.
        View().Setup(_warning, std::exchange(_icon, nullptr));
        View()._backButton->Clicked.Add(this, &ModalsController::Hide);
        View()._exitButton->Clicked.Add(this, &GameEventLoseLevelWarningController::OnExitButton);
    }
    // Ends a countdown still under way if the window closes by another route, so that Leave
    // doesn't resume on a closed window.
    void OnHide() override { _leaving.Stop(); }

private:
    void OnExitButton() { _leaving = Leave(); }

    base::Async<> Leave() {
        *_leaves = true;
        // The flag is already set by now, so the decision to leave stands even if the window is
        // closed during the countdown.
        co_await View().CountDownFrom(_warning.scoreWillBeLost);
        // OnHide stops whatever _leaving holds. It is emptied before Hide so that this coroutine,
        // which is still running, isn't stopped by its own call.
        _leaving = {};
        Hide();
    }

    LoseLevelWarning _warning;
    engine::Asset<engine::Sprite> _icon;
    std::shared_ptr<bool> _leaves = std::make_shared<bool>();
    base::Async<> _leaving;
};
MODAL(GameEventLoseLevelWarning, GameEventLoseLevelWarningController);

base::Async<bool> WarnOfLostEventScore(IContext& context, LoseLevelWarning warning) {
    const auto events = context.Resolve<GameEventManager>();
    engine::Asset<engine::Sprite> icon;
    // With no active event the icon stays null, and the view hides its place.
    if (const GameEventBase* event = events->GetHighestPriorityEventByStatus(GameEventStatus::Active))
        icon = events->Resources().FindSprite(event->Uid(), event->GetScoreIconSpriteNameForCurrentMilestone());
    const auto leaves = std::make_shared<bool>(false);
    const auto window = context.Resolve<IModalsBuilder>()->Open<GameEventLoseLevelWarningController>(
        [warning, icon, leaves](auto& modal) { modal.Setup(warning, icon, leaves); });
    co_await window;
    // Still false if the window was closed without Exit.
    co_return *leaves;
}

}  // namespace Zelk
