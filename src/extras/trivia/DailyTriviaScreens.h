#pragma once

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "extras/trivia/DailyTriviaManager.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

// The three parts of the trivia's window.
namespace Zelk {

// The bar of the streak.
class DailyTriviaHeader : public engine::Component {
public:
    DESCRIBED;
    void RefreshProgressBar(int streak, bool instant);
    void InvokeAnswerAnimation() { GetComponent<engine::Animator>()->SetTrigger("Answer"); }

protected:
    void OnCreate() override;

private:
    float FillOf(int streak) const;
    void Fill(float share);

    base::Ref<engine::Label> _ranksPrefab;  // is copied beside itself for each day
    base::Ref<engine::RectTransform> _fill, _pinTransform;
    base::Ref<engine::Button> _speechBubbleButton;
    base::Ref<GenericSpeechBubble> _speechBubble;
    float _progressBarFillValueOffset = -0.02f, _fillingDelay = 0.3f, _fillingTime = 1;

    int _lastProgressValue = 0;
    engine::Tween _fillingTweener;
};

// A page with a picture on it: the question's or the answer's own, or else the owl's.
class DailyTriviaBaseScreen : public engine::Component {
public:
    DESCRIBED;
    void Hide();
    void HideCompleted() { Owner().SetActive(false); }

protected:
    void Show(const engine::Asset<engine::Sprite>& picture);

    base::Ref<engine::Animator> _animator;

private:
    base::Ref<engine::Image> _image;
    engine::Asset<engine::Sprite> _usualPicture;
};

class DailyTriviaQuestionScreen : public DailyTriviaBaseScreen {
public:
    DESCRIBED;
    void Setup(const DailyTriviaManager& trivia, ILocalizationManager& texts);
    base::Event<int> Answered;  // as the row counts its answers

protected:
    void OnCreate() override;

private:
    base::Ref<LocalizedText> _triviaQuestionText;
    std::vector<base::Ref<engine::Button>> _answersButtons;
    std::vector<int> _shuffledIndexes;  // by button
};

class DailyTriviaAnswerScreen : public DailyTriviaBaseScreen {
public:
    DESCRIBED;
    // `isOld`: it was answered at an earlier opening.
    void Setup(const DailyTriviaManager& trivia, ILocalizationManager& texts, bool isOld);
    void AnswerShown() { Blocked = false; }

    bool Blocked = false;  // from the answer until the verdict stands
    base::Ref<engine::Button> _tapToContinueButton;
    base::Ref<UICurrencyBaseComponent> BaseReward, BonusReward;

private:
    void SetupReward(int streak, bool isCorrect);

    std::vector<base::Ref<engine::SceneObject>> _correctHolders, _incorrectHolders, _extraRewardsHolders;
    base::Ref<LocalizedText> _yourAnswerText, _explanationText, _rewardTitleText, _claimText;
    base::Ref<engine::Label> _rewardBadgeText;
};

}  // namespace Zelk
