#pragma once

#include "engine/ui/Button.h"
#include "hud/rewards/IRewardPresenter.h"
#include "store/promotions/Promotion.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class PromotionManager;
class UITimerComponent;

// "promotions/Timer": the time that a promotion has left. It is hidden for one without an end.
class TimerPromotionView : public engine::Component {
public:
    DESCRIBED;
    void Setup(const Promotion& promotion);

private:
    base::Ref<UITimerComponent> _timer;
};

// Something in a promotion's window that may close it.
class PromotionComponent : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Setup(base::Delegate<> closeCallback);

protected:
    explicit PromotionComponent(bool closeOnInteraction = false) : _closeOnInteraction(closeOnInteraction) {}
    void InitWithContextInternal(IContext& context) override { _services = &context; }
    void CloseIfWanted() const;

    base::Ref<IContext> _services;

private:
    bool _closeOnInteraction;
    base::Delegate<> _closeCallback;
};

// What a window gives for an answer, and what the gift's own window says.
struct PromotionRewardConfig {
    DESCRIBED;
    std::string Reward;  // "regular:100, bomb:1"; empty: none
    std::string RewardHeaderText = "ANNOUNCEMENT_REWARD_TITLE", RewardTitleText = "ANNOUNCEMENT_REWARD_SUBTITLE";
};

// The top of a promotion's window, which usually stands on "promotions/Window". As it is, it serves for one that is
// made of PromotionComponents alone.
class PromotionView : public ContextedUiBehaviour {
public:
    DESCRIBED;

    ShowMode Mode() const { return _showMode; }
    bool CanBeClosed() const { return _canBeClosed; }
    // False if it cannot be shown.
    bool Setup(std::shared_ptr<Promotion> promotion, base::Delegate<> closeCallback);
    void LogTapEvent() const;  // only the first after it has come up by itself counts

protected:
    virtual bool OnSetup() { return true; }
    virtual bool HasEnded() const { return _deadline.HasPassed(); }  // then the window closes
    virtual void CloseButtonHandler();
    void Hide();
    void MarkAsInteracted();

    // Marks it as interacted and pays, in one save. Nothing is paid if the mark was there already, and never twice for
    // one showing. `family` and `item` are for analytics.
    Granted PayForAnswer(const PromotionRewardConfig& config, std::string family, std::string item);
    // It outlives this view.
    base::Async<bool> ShowReward(Granted reward, const PromotionRewardConfig& config, ShowMode mode) const;

    void InitWithContextInternal(IContext& context) override;
    void OnUpdate() override;

    base::Ref<IContext> _services;
    base::Ref<PromotionManager> _promotions;
    std::shared_ptr<Promotion> _promotion;

private:
    ShowMode _showMode = ShowMode::Delayed;
    base::Ref<engine::Button> _closeButton;
    bool _canBeClosed = true;  // by the back key
    std::string _promotionInteractionParameter;
    base::Ref<TimerPromotionView> _timerPromotionView;

    base::Delegate<> _closeCallback;
    PromotionDeadline _deadline;
    bool _closedIntentionally = false, _hasPaid = false;
};

}  // namespace Zelk
