/*
 * Runs the daily trivia modal, which moves from a question page to an answer page. The controller
 * calls Setup whenever it is shown, and Setup picks the page by whether the current question is
 * answered. An answer goes to DailyTriviaManager, which changes the record and grants the coins;
 * the pages then read the result from there. The coins are shown flying when the player continues,
 * and closing is held back while the answer page is blocked.
 */
#include "config/tables/Events.h"
#include "core/analytics/events/InteractionEvents.h"
#include "extras/trivia/DailyTriviaScreens.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class DailyTriviaViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Setup();

protected:
    void OnContextInitialized(IContext& context) override;
    void OnCloseButton() override;

private:
    void QuestionAnswerButtonHandler(int answerIndex);
    void AnswerTapToContinueButtonHandler();

    base::Ref<DailyTriviaHeader> _dailyTriviaHeader;
    base::Ref<DailyTriviaQuestionScreen> _questionScreen;
    base::Ref<DailyTriviaAnswerScreen> _answerScreen;
    base::Ref<DailyTriviaManager> _trivia;
    base::Ref<IUIWalletManager> _uiWallet;
};
DESCRIBE(DailyTriviaViewPresenter, BASE(ModalsViewPresenter), FIELD(_dailyTriviaHeader), FIELD(_questionScreen),
         FIELD(_answerScreen));

void DailyTriviaViewPresenter::OnContextInitialized(IContext& context) {
    _trivia = context.Resolve<DailyTriviaManager>();
    _uiWallet = context.Resolve<IUIWalletManager>();
    _questionScreen->Answered.Add(this, &DailyTriviaViewPresenter::QuestionAnswerButtonHandler);
    _answerScreen->_tapToContinueButton->Clicked.Add(this, &DailyTriviaViewPresenter::AnswerTapToContinueButtonHandler);
}

void DailyTriviaViewPresenter::Setup() {
    // Undoes what the last showing left behind: the answer handler hides this button, and a
    // Blocked still set would keep the modal from closing.
    CloseButton->Owner().SetActive(true);
    _answerScreen->Blocked = false;
    _dailyTriviaHeader->RefreshProgressBar(_trivia->Streak(), true);
    // Reopened after an answer, the modal goes straight to the answer page and the question cannot
    // be answered twice.
    if (_trivia->IsAnswered()) {
        _questionScreen->HideCompleted();
        _answerScreen->Setup(*_trivia, *Localization, true);
    } else {
        _answerScreen->HideCompleted();
        _questionScreen->Setup(*_trivia, *Localization);
    }
}

void DailyTriviaViewPresenter::QuestionAnswerButtonHandler(int answerIndex) {
    // A second tap would otherwise replay the change of pages, although the manager itself ignores
    // a second answer.
    if (_trivia->IsAnswered()) return;
    // From here the way out is the continue button, which shows the coins before it closes.
    CloseButton->Owner().SetActive(false);
    // Must come before the answer page and the progress bar are filled, because both take their
    // state from the manager, and the streak changes in this call.
    _trivia->Answer(answerIndex);
    _questionScreen->Hide();
    _answerScreen->Setup(*_trivia, *Localization, false);
    _dailyTriviaHeader->InvokeAnswerAnimation();
    _dailyTriviaHeader->RefreshProgressBar(_trivia->Streak(), false);
}

void DailyTriviaViewPresenter::AnswerTapToContinueButtonHandler() {
    if (_answerScreen->Blocked) return;
    // The flying coins need their starting points before the transactions are shown. A reward that
    // is not active on the page gives none.
    for (const auto& coins : {_answerScreen->BonusReward, _answerScreen->BaseReward}) {
        if (coins->Owner().IsActive()) _uiWallet->AddFlyingCurrencySourceTransform("regular", coins->Owner());
    }
    // Matches the tag that DailyTriviaManager::Answer puts on its reward.
    _uiWallet->VisualizeAllTransactionsWithTag(TransactionTag::DailyTrivia);
    OnCloseButton();
}

// The check sits here so that the close button and the continue handler obey the same block.
void DailyTriviaViewPresenter::OnCloseButton() {
    if (!_answerScreen->Blocked) ModalsViewPresenter::OnCloseButton();
}

// DailyTriviaManager::Show opens it.
class DailyTriviaController : public BaseModalsController<DailyTriviaViewPresenter> {
public:
    int DisplayPriority() const override { return -300; }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        // Remembered at opening, as the manager may have moved on to another question by the time
        // the modal hides.
        _uid = _services->Resolve<DailyTriviaManager>()->CurrentTrivia()->Uid;
        View().Setup();
    }
    void OnPostHide() override {
        // One of the two names that DailyTriviaManager::Show awaits for an automatic popup is
        // logged; then both are cleared, so that the other cannot be matched to a later opening.
        TapOnAutoPopups::LogIfExpected(ClosedIntentionally() ? "daily_trivia_close" : "daily_trivia_clicks", _uid);
        TapOnAutoPopups::ClearAwaitLogs({"daily_trivia_close", "daily_trivia_clicks"});
    }

private:
    std::string _uid;
};
MODAL(DailyTrivia, DailyTriviaController);

}  // namespace Zelk
