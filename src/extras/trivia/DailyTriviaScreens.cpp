/*
 * Fills the trivia window's three parts from the state the manager holds: the streak bar, the
 * question page and the answer page. Both page Setups dereference the current trivia unchecked, so
 * one must exist by then. A click is turned from a button's place into the row's own index and
 * leaves through the Answered event. The answer page reads the chosen index back from the manager,
 * so the answer has to be noted there before its Setup runs.
 */
#include "extras/trivia/DailyTriviaScreens.h"

#include "config/tables/Events.h"
#include "core/collections/ListExtensions.h"
#include "core/text/TextUtility.h"
#include "engine/scene/Template.h"
#include "ui/audio/AudioProxy.h"

#include <numeric>

namespace Zelk {

DESCRIBE(DailyTriviaHeader, BASE(engine::Component), FIELD(_ranksPrefab), FIELD(_fill), FIELD(_pinTransform),
         FIELD(_speechBubbleButton), FIELD(_speechBubble), FIELD(_progressBarFillValueOffset), FIELD(_fillingDelay),
         FIELD(_fillingTime));
DESCRIBE(DailyTriviaBaseScreen, BASE(engine::Component), FIELD(_animator), FIELD(_image), FIELD(_usualPicture),
         METHOD(HideCompleted));
DESCRIBE(DailyTriviaQuestionScreen, BASE(DailyTriviaBaseScreen), FIELD(_triviaQuestionText), FIELD(_answersButtons));
DESCRIBE(DailyTriviaAnswerScreen, BASE(DailyTriviaBaseScreen), FIELD(_tapToContinueButton), FIELD(BaseReward),
         FIELD(BonusReward), FIELD(_correctHolders), FIELD(_incorrectHolders), FIELD(_extraRewardsHolders),
         FIELD(_yourAnswerText), FIELD(_explanationText), FIELD(_rewardTitleText), FIELD(_claimText),
         FIELD(_rewardBadgeText), METHOD(AnswerShown));

static std::string MultiplierText(int streak) { return fmt::format("{}x", streak); }

// The ids of their texts; the first is the right one.
static std::vector<std::string> AnswersOf(const DailyTriviaConfig& trivia) {
    std::vector answers{trivia.FirstAnswer, trivia.SecondAnswer, trivia.ThirdAnswer, trivia.FourthAnswer};
    // Rows with fewer than four answers leave fields empty. Both pages build their list here, so
    // an index means the same answer on either of them.
    std::erase(answers, "");
    return answers;
}

// --- The streak ---

void DailyTriviaHeader::OnCreate() {
    for (int day = 1; day <= DailyTriviaManager::MaxStreak; day++) {
        // Copies go under the prefab's own parent, from 1x to 7x, and each is switched on by
        // itself, so the prefab may stay inactive.
        engine::Label& rank = engine::Clone(*_ranksPrefab, _ranksPrefab->Owner().Parent());
        rank.text = MultiplierText(day);
        rank.Owner().SetActive(true);
    }
    _speechBubbleButton->Clicked.Add(
        this, [this] { _speechBubble->ShowSpeechBubble("DAILY_TRIVIA_STREAK_HINT", _speechBubbleButton->Owner()); });
}

float DailyTriviaHeader::FillOf(int streak) const {
    // The offset applies only between the ends, so 0 stays exactly empty and a full streak exactly
    // full. With the default offset, a streak of 3 gives 3/7 - 0.02, about 0.41.
    const bool isBetween = streak > 0 && streak < DailyTriviaManager::MaxStreak;
    return engine::Clamp01(float(streak) / DailyTriviaManager::MaxStreak +
                           (isBetween ? _progressBarFillValueOffset : 0));
}

void DailyTriviaHeader::Fill(float share) {
    _fill->SetAnchorMax({share, 1});
    _fill->Owner().SetActive(share > 0.03f);  // its round ends need that much room
    _pinTransform->SetAnchors({{share, 0.5f}, {share, 0.5f}});
}

void DailyTriviaHeader::RefreshProgressBar(int streak, bool instant) {
    // An older tween must stop first, or it would go on writing its own shares over the new ones.
    _fillingTweener.Kill();
    // The new streak is stored even when the bar jumps, so the next animated change starts from
    // the right place.
    const int before = std::exchange(_lastProgressValue, streak);
    if (instant || before == streak) return Fill(FillOf(streak));
    _fillingTweener =
        engine::Tween::Value(this, FillOf(before), FillOf(streak), _fillingTime, [this](float share) { Fill(share); });
    _fillingTweener.SetDelay(_fillingDelay).SetEase(engine::Ease::InOutSine);
}

// --- The pages ---

void DailyTriviaBaseScreen::Show(const engine::Asset<engine::Sprite>& picture) {
    Owner().SetActive(false);  // so that its clips start anew
    Owner().SetActive(true);
    _image->sprite = picture ? picture : _usualPicture;
}

void DailyTriviaBaseScreen::Hide() {
    _animator->SetTrigger("Hide");
    // The page stays active until HideCompleted switches it off. The animator gets that method by
    // name, so the string and the METHOD entry must change together.
    _animator->Expect("HideCompleted");
}

void DailyTriviaQuestionScreen::OnCreate() {
    for (size_t button = 0; button < _answersButtons.size(); button++) {
        // The index is looked up at the click, not here, because each Setup deals the answers out
        // anew.
        _answersButtons[button]->Clicked.Add(this, [this, button] { Answered(_shuffledIndexes.at(button)); });
    }
}

void DailyTriviaQuestionScreen::Setup(const DailyTriviaManager& trivia, ILocalizationManager& texts) {
    const auto& images = trivia.TriviaImagesLoader();
    // Until the images are ready an empty asset goes in, and Show puts the usual picture in its
    // place.
    Show(images.IsImagesReady() ? images.QuestionImage : engine::Asset<engine::Sprite>());
    _triviaQuestionText->SetTextId(trivia.CurrentTrivia()->Question);

    std::vector<std::string> answers = AnswersOf(*trivia.CurrentTrivia());
    for (std::string& answer : answers) answer = texts.getLocalizedText(answer);
    _shuffledIndexes.resize(answers.size());
    std::iota(_shuffledIndexes.begin(), _shuffledIndexes.end(), 0);
    // "True" always stands on the second of two buttons.
    const auto yes = std::ranges::find(answers, texts.getLocalizedText("DAILY_TRIVIA_TRUE"));
    // The texts are already translated, so they are compared with the translated word. {True,
    // False} is reversed to the indexes {1, 0}; {False, True} keeps {0, 1}. Everything else is
    // shuffled.
    if (answers.size() != 2 || yes == answers.end()) {
        Shuffle(_shuffledIndexes);
    } else if (yes == answers.begin()) {
        std::ranges::reverse(_shuffledIndexes);
    }

    for (size_t button = 0; button < _answersButtons.size(); button++) {
        _answersButtons[button]->Owner().SetActive(button < answers.size());
        if (button >= answers.size()) continue;
        const size_t position = size_t(_shuffledIndexes[button]);
        _answersButtons[button]->GetComponentInChildren<engine::Label>()->text =
            answers[position] + (trivia.IsDebugEnabled && position == 0 ? " (Correct)" : "");
    }
}

void DailyTriviaAnswerScreen::Setup(const DailyTriviaManager& trivia, ILocalizationManager& texts, bool isOld) {
    const auto& images = trivia.TriviaImagesLoader();
    Show(images.IsImagesReady() ? images.AnswerImage : engine::Asset<engine::Sprite>());

    const DailyTriviaConfig& row = *trivia.CurrentTrivia();
    const bool isCorrect = trivia.IsAnsweredCorrectly();
    for (const auto& holder : _correctHolders) holder->SetActive(isCorrect);
    for (const auto& holder : _incorrectHolders) holder->SetActive(!isCorrect);
    const auto answers = AnswersOf(row);
    const size_t chosen = size_t(trivia.AnswerIndex());
    // A negative index becomes huge as size_t, fails the bounds check and leaves the text blank.
    _yourAnswerText->FormatSetArgs({chosen < answers.size() ? texts.getLocalizedText(answers[chosen]) : ""});
    const std::string& explanation = isCorrect ? row.CorrectExplanation : row.IncorrectExplanation;
    explanation.empty() ? _explanationText->ClearText() : _explanationText->SetTextId(explanation);
    SetupReward(trivia.Streak(), isCorrect);
    _claimText->SetTextId(isCorrect && !isOld ? "DAILY_TRIVIA_CLAIM_BUTTON" : "DAILY_TRIVIA_KEEP_PLAYING_BUTTON");

    // A fresh answer is blocked until AnswerShown; an old one can be left at once.
    Blocked = !isOld;
    AudioProxy::PlaySound(isCorrect ? "AllGoalsDone" : "LifeLost");
    _animator->SetTrigger(isCorrect ? "Correct" : "Incorrect");
    _animator->Expect("AnswerShown");
}

void DailyTriviaAnswerScreen::SetupReward(int streak, bool isCorrect) {
    const int amount = DailyTriviaManager::BaseReward().begin()->second;
    _rewardBadgeText->text = MultiplierText(streak);
    _rewardTitleText->FormatSetArgs({streak});
    for (const auto& holder : _extraRewardsHolders) holder->SetActive(isCorrect && streak >= 2);
    BaseReward->Setup(ToCurrency(amount));
    // The bonus is what the streak adds to the base: at a streak of 3 and a base of 30 it is 60,
    // 90 in all. At a streak of 1 it is zero, and the extra holders stay hidden.
    BonusReward->Setup(ToCurrency((streak - 1) * amount));
}

}  // namespace Zelk
