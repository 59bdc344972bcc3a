// The windows that ask for one line of text.
#include "base/Trimmed.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/text/TextUtility.h"
#include "engine/ui/TextInput.h"
#include "player/profile/Profile.h"
#include "services/liveops/LeanplumManager.h"
#include "store/promotions/views/PromotionView.h"
#include "store/promotions/views/RewardView.h"
#include "ui/effects/FloatingTextEffect.h"

namespace Zelk {

struct InputPromotionConfig : PromotionRewardConfig {
    DESCRIBED;
    // Names the promotion for analytics: it goes out as the item of the reward's transaction and
    // as the subject of the logged interaction.
    std::string AnalyticsUid;
};
DESCRIBE(InputPromotionConfig, BASE(PromotionRewardConfig), FIELD(AnalyticsUid));

// Subclasses change two steps of a submit: IsInputValid decides whether the text is accepted, and
// OnSubmit what follows once it is paid and logged. An OnSubmit must lead to CloseAndShowReward
// sooner or later, or the window stays open and the paid reward is not shown.
class InputPromotionView : public PromotionView {
public:
    DESCRIBED;

protected:
    bool OnSetup() override {
        _submitButton->Clicked.Add(this, &InputPromotionView::SubmitButtonHandler);
        if (_rewardView) _rewardView->SetupReward(_config.Reward);
        return true;
    }
    virtual bool IsInputValid(const std::string& text) const { return !text.empty(); }
    virtual void OnSubmit(const std::string& /*text*/) { CloseAndShowReward(); }

    // Closes first and hands the reward over afterwards. The exchange leaves _reward empty, so the
    // same grant is not handed over twice.
    void CloseAndShowReward() {
        CloseButtonHandler();
        ShowReward(std::exchange(_reward, {}), _config, ShowMode::Delayed);
    }

private:
    void SubmitButtonHandler() {
        LogTapEvent();
        // Blanks at the ends do not count, so a text of three spaces becomes empty and the basic
        // IsInputValid turns it down.
        const std::string text(base::Trimmed(_inputField->Text()));
        if (!IsInputValid(text)) {
            if (_floatingTextEffect) _floatingTextEffect->PlayFloatingAnimation(&_inputField->Owner());
            return;
        }
        _inputField->Unfocus();
        // PayForAnswer gives an empty grant from the second submit on. The condition keeps the
        // first grant in _reward then, which matters where the window stays open after a submit.
        if (Granted reward = PayForAnswer(_config, "input", _config.AnalyticsUid)) _reward = std::move(reward);
        LogInteraction("input", _config.AnalyticsUid, text);
        OnSubmit(text);
    }

    InputPromotionConfig _config;
    base::Ref<engine::TextInput> _inputField;
    base::Ref<engine::Button> _submitButton;
    base::Ref<RewardView> _rewardView;
    base::Ref<FloatingTextEffect> _floatingTextEffect;  // says what is wrong with the text
    Granted _reward;                                    // paid, and not shown yet
};
DESCRIBE(InputPromotionView, BASE(PromotionView), FIELD(_config), FIELD(_inputField), FIELD(_submitButton),
         FIELD(_rewardView), FIELD(_floatingTextEffect));

// The address goes into the player's profile.
class EmailInputPromotionView : public InputPromotionView {
public:
    DESCRIBED;

protected:
    bool IsInputValid(const std::string& text) const override { return IsValidEmail(text); }
    void OnSubmit(const std::string& email) override {
        _services->Resolve<Profile>()->UpdateEmailAndPhoneNumber(email, "");
        _services->Resolve<LeanplumManager>()->SetUserProperty("email", email);
        CloseAndShowReward();
    }
};
DESCRIBE(EmailInputPromotionView, BASE(InputPromotionView));

// The address is only for a draw, and a panel confirms that it is entered.
class TshirtEmailSubmitPromotionView : public InputPromotionView {
public:
    DESCRIBED;

protected:
    bool IsInputValid(const std::string& text) const override { return IsValidEmail(text); }
    // The reward is already paid here and waits in _reward. The window stays open under the panel,
    // and Confirm closes it and shows the reward.
    void OnSubmit(const std::string&) override {
        _confirmationModal->SetActive(true);
        for (const auto& button : _confirmationModalButtons) {
            button->Clicked.Add(this, &TshirtEmailSubmitPromotionView::Confirm);
        }
    }

private:
    void Confirm() { CloseAndShowReward(); }

    base::Ref<engine::SceneObject> _confirmationModal;
    std::vector<base::Ref<engine::Button>> _confirmationModalButtons;
};
DESCRIBE(TshirtEmailSubmitPromotionView, BASE(InputPromotionView), FIELD(_confirmationModal),
         FIELD(_confirmationModalButtons));

}  // namespace Zelk
