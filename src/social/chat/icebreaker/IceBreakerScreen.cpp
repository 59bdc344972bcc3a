/*
 * Lets the player answer the question with a ready answer or in their own words. Buttons and input
 * field both lead to AnswerSelectedHandler, which keeps a single selection, and TryToAnswer turns
 * that into a choice. Answer sends it to the chat first and only then marks the question, closes
 * the screen and presents the reward.
 */
#include "social/chat/icebreaker/IceBreakerScreen.h"

#include "base/Trimmed.h"
#include "core/analytics/events/InteractionEvents.h"
#include "engine/motion/Tween.h"
#include "hud/rewards/IRewardPresenter.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/widgets/amounts/UIRewardComponent.h"

namespace Zelk {

DESCRIBE(IceBreakerScreen, BASE(ChatPart), FIELD(_titleText), FIELD(_questionText), FIELD(_characterIcon),
         FIELD(_answers), FIELD(_selectedHolders), FIELD(_answerInputField), FIELD(_answerButton), FIELD(_closeButton),
         FIELD(_reward));

void IceBreakerScreen::OnCreate() {
    ChatPart::OnCreate();
    for (int index = 0; index < std::ssize(_answers); index++) {
        _answers[size_t(index)]->Clicked.Add(this, [this, index] { AnswerSelectedHandler(index); });
    }
    _answerButton->Clicked.Add(this, &IceBreakerScreen::TryToAnswer);
    _answerInputField->Submitted.Add(this, [this](const std::string&) { TryToAnswer(); });
    _closeButton->Clicked.Add(this, &IceBreakerScreen::HideWithAnimation);
}

void IceBreakerScreen::Show(const IceBreakerQuestion& question) {
    // A copy, so a new day or config does not change the question while the screen is open.
    _question = question;
    _isOpen = true;
    // A fade-out may still be running, and its end would switch off the screen that is being
    // opened.
    engine::Tween::KillAll(Owner());
    Owner().SetActive(true);
    GetComponent<engine::CanvasGroup>()->alpha = 0;
    GetComponent<engine::CanvasGroup>()->interactable = true;
    engine::Tween::Fade(Owner(), 1, 0.2f);

    _titleText->SetTextId(question.Title);
    _questionText->SetTextId(question.Question);
    _characterIcon->sprite = engine::Asset<engine::Sprite>(question.CharacterIcon);
    _reward->Clear();
    // Only the first entry of the reward is displayed, though the whole of it is granted.
    if (!question.Reward.empty()) _reward->AddReward(question.Reward.begin()->first, question.Reward.begin()->second);
    for (size_t i = 0; i < _answers.size(); i++) {
        _answers[i]->Owner().SetActive(i < question.Answers.size());
        if (i < question.Answers.size())
            _answers[i]->GetComponentInChildren<LocalizedText>()->SetTextId(question.Answers[i]);
    }
    _answerInputField->SetText("");
    AnswerSelectedHandler(NoAnswer);
}

void IceBreakerScreen::OnUpdate() {
    // Nothing resets _isOpen, so this concerns a screen that is active before its first Show.
    if (!_isOpen && HasGame()) return Owner().SetActive(false);
    // Focusing the field is what selects the player's own words.
    if (_answerInputField->IsFocused()) AnswerSelectedHandler(CustomAnswerIndex);
}

void IceBreakerScreen::AnswerSelectedHandler(int index) {
    _selectedIndex = index;
    // With the focus left in the field, the next OnUpdate would select the own words again.
    if (index != CustomAnswerIndex) _answerInputField->Unfocus();
    for (int i = 0; i < std::ssize(_selectedHolders); i++) _selectedHolders[size_t(i)]->SetActive(i == index);
}

void IceBreakerScreen::TryToAnswer() {
    // Ignores further attempts while an answer is being sent, so it does not go out twice.
    if (!_answering.IsDone()) return;
    if (Game().Resolve<IceBreakerManager>()->IsAnswered(_question)) return HideWithAnimation();
    const bool isOwnWords = _selectedIndex == CustomAnswerIndex;
    // Nothing but spaces is trimmed to an empty choice and refused below like no selection.
    std::string choice(isOwnWords ? base::Trimmed(_answerInputField->Text()) : "");
    if (!isOwnWords && _selectedIndex != NoAnswer) choice = _question.Answers[size_t(_selectedIndex)];
    if (choice.empty()) {
        Game().Resolve<IFloatingTextManager>()->ShowFloatingText(&_answerButton->Owner(), "ICE_BREAKER_CHOOSE");
        return;
    }
    _answering = Answer(std::move(choice), isOwnWords);
}

base::Async<> IceBreakerScreen::Answer(std::string choice, bool isOwnWords) {
    // A ready answer is the id of a text and is sent in the player's language; own words go as
    // they are.
    auto sending = Actions().SendIceBreakerAnswer(isOwnWords ? choice : Texts().getLocalizedText(choice));
    const bool isSent = co_await sending;
    // The question stays unanswered and the screen open, so the player can try again.
    if (!isSent) co_return;

    LogInteraction("ice_breaker_survey", _question.Uid, choice);
    // Comes before Answered, because the panel then refreshes and asks the manager whether the
    // question is answered.
    const Granted prize = Game().Resolve<IceBreakerManager>()->MarkAsAnswered(_question);
    HideWithAnimation();
    Answered();
    if (_question.Reward.empty()) co_return;
    Game().Resolve<IRewardPresenter>()->Show(prize, {.TitleText = "ANNOUNCEMENT_REWARD_TITLE",
                                                     .SubtitleText = "ANNOUNCEMENT_REWARD_SUBTITLE",
                                                     .Mode = ShowMode::Immediate});
}

void IceBreakerScreen::HideWithAnimation() {
    _answerInputField->Unfocus();
    // Blocks clicks during the fade; Show allows them again.
    GetComponent<engine::CanvasGroup>()->interactable = false;
    engine::Tween::Fade(Owner(), 0, 0.18f).OnComplete(this, [this] { Owner().SetActive(false); });
}

}  // namespace Zelk
