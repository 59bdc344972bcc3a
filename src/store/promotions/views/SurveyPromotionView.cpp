/*
 * Shows a survey, collects the ticked and typed answers, reports them and pays the reward. OnSetup
 * makes one view for each configured answer, and a tap on a view comes back to Toggle, which alone
 * decides what is selected. OnUpdate follows the focus of the text field, so that writing counts
 * as choosing. The answer button reads everything through Chosen, then logs, pays, closes and
 * shows the reward, in that order.
 */
#include "base/Json.h"
#include "base/Trimmed.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/collections/ListExtensions.h"
#include "engine/ui/TextInput.h"
#include "store/promotions/PromotionManager.h"
#include "store/promotions/views/PromotionView.h"
#include "store/promotions/views/RewardView.h"
#include "ui/effects/FloatingTextEffect.h"
#include "ui/widgets/texts/LocalizedText.h"

#include <nlohmann/json.hpp>

namespace Zelk {

struct SurveyAnswer {
    DESCRIBED;
    // AnalyticsUid is what gets reported for the answer; Text is the id of the text on the screen.
    std::string AnalyticsUid, Text;
};
DESCRIBE(SurveyAnswer, FIELD(AnalyticsUid), FIELD(Text));

struct SurveyPromotionConfig : PromotionRewardConfig {
    DESCRIBED;
    std::string Uid, Title, Question;
    bool RandomizeOrder = false, SingleAnswer = false, AllowInputAnswer = false;
    std::vector<SurveyAnswer> Answers;
};
DESCRIBE(SurveyPromotionConfig, BASE(PromotionRewardConfig), FIELD(Uid), FIELD(Title), FIELD(Question),
         FIELD(RandomizeOrder), FIELD(SingleAnswer), FIELD(AllowInputAnswer), FIELD(Answers));

class SurveyAnswerView : public engine::Component {
public:
    DESCRIBED;

    // A tap does not change the view itself. It is reported to the survey, because with a single
    // answer the other views must change as well.
    void Setup(const SurveyAnswer& answer, base::Delegate<> tapped) {
        _analyticsUid = answer.AnalyticsUid;
        _answerText->SetTextId(answer.Text);
        GetComponent<engine::Button>()->Clicked.Add(this, [tapped] { tapped(); });
        SetSelected(false);
    }
    const std::string& AnalyticsUid() const { return _analyticsUid; }
    // The highlight's active state is the selection itself; there is no second flag to keep in
    // step.
    bool IsSelected() const { return _selectedHolder->Active(); }
    void SetSelected(bool selected) { _selectedHolder->SetActive(selected); }

private:
    base::Ref<engine::SceneObject> _selectedHolder;
    base::Ref<LocalizedText> _answerText;
    std::string _analyticsUid;
};
DESCRIBE(SurveyAnswerView, BASE(engine::Component), FIELD(_selectedHolder), FIELD(_answerText));

// A question with answers to tick, and perhaps one to write. What is answered goes to analytics.
class SurveyPromotionView : public PromotionView {
public:
    DESCRIBED;

protected:
    bool OnSetup() override;
    void OnUpdate() override;

private:
    struct Choice {
        // Two lists in step: positions[i] is the row of answers[i].
        std::vector<std::string> answers, positions;  // on the screen, from 0
    };

    void Toggle(const SurveyAnswerView* tapped);
    void SelectInputAnswer(bool select);
    std::string TypedAnswer() const { return std::string(base::Trimmed(_answerInputField->Text())); }
    Choice Chosen() const;
    void AnswerButtonHandler();

    SurveyPromotionConfig _config;
    base::Ref<LocalizedText> _titleText, _questionText;
    base::Ref<engine::SceneObject> _multiAnswerHolder, _answersRoot, _inputAnswerHolder, _inputAnswerSelectedHolder;
    base::Ref<SurveyAnswerView> _answerPrefab;
    base::Ref<engine::TextInput> _answerInputField;
    base::Ref<engine::Button> _answerButton;
    base::Ref<RewardView> _rewardView;
    base::Ref<FloatingTextEffect> _floatingTextEffect;  // rises over the button while nothing is chosen

    std::vector<base::Ref<SurveyAnswerView>> _answerViews;
    // Whether the field had the focus at the last update, so that OnUpdate can notice a change.
    bool _isTyping = false;
};
DESCRIBE(SurveyPromotionView, BASE(PromotionView), FIELD(_config), FIELD(_titleText), FIELD(_questionText),
         FIELD(_multiAnswerHolder), FIELD(_answersRoot), FIELD(_inputAnswerHolder), FIELD(_inputAnswerSelectedHolder),
         FIELD(_answerPrefab), FIELD(_answerInputField), FIELD(_answerButton), FIELD(_rewardView),
         FIELD(_floatingTextEffect));

bool SurveyPromotionView::OnSetup() {
    _titleText->SetTextId(_config.Title);
    _questionText->SetTextId(_config.Question);
    _rewardView->SetupReward(_config.Reward);
    _multiAnswerHolder->SetActive(!_config.SingleAnswer);

    // A copy, so shuffling leaves the configured order alone. The reported positions follow the
    // shuffled rows.
    std::vector<SurveyAnswer> answers = _config.Answers;
    if (_config.RandomizeOrder) Shuffle(answers);
    for (const SurveyAnswer& answer : answers) {
        SurveyAnswerView& view = engine::Clone(*_answerPrefab, _answersRoot.Get());
        view.Owner().SetName(answer.AnalyticsUid);
        view.Setup(answer, [this, &view] { Toggle(&view); });
        _answerViews.emplace_back(&view);
    }
    _inputAnswerHolder->SetActive(_config.AllowInputAnswer);
    _inputAnswerHolder->MoveToFront();
    SelectInputAnswer(false);
    _answerButton->Clicked.Add(this, &SurveyPromotionView::AnswerButtonHandler);
    return true;
}

void SurveyPromotionView::OnUpdate() {
    // Without the base call the survey would not close when its promotion ends.
    PromotionView::OnUpdate();
    const bool isTyping = _answerInputField->IsFocused();
    // Goes on only when the focus has just come or gone.
    if (std::exchange(_isTyping, isTyping) == isTyping) return;
    // With a single answer this unticks all the views, since the written one takes their place.
    // With several, the ticks stay.
    if (isTyping) Toggle(nullptr);
    // On leaving the field, a real text stays selected; one of blanks alone is cleared and loses
    // its highlight.
    SelectInputAnswer(isTyping || !TypedAnswer().empty());
}

// Null stands for the written answer.
void SurveyPromotionView::Toggle(const SurveyAnswerView* tapped) {
    for (const auto& view : _answerViews) {
        const bool isTapped = view.Get() == tapped;
        // With a single answer the tapped view is selected and the others are not, so tapping it
        // again keeps it. With several, the comparison flips the tapped view and leaves the rest:
        // true against true gives false, true against false stays true.
        view->SetSelected(_config.SingleAnswer ? isTapped : view->IsSelected() != isTapped);
    }
}

void SurveyPromotionView::SelectInputAnswer(bool select) {
    if (!select) _answerInputField->SetText("");
    _inputAnswerSelectedHolder->SetActive(select);
}

SurveyPromotionView::Choice SurveyPromotionView::Chosen() const {
    Choice choice;
    const auto take = [&](const std::string& answer, const engine::SceneObject& row) {
        // With a single answer the first one taken wins. The views are taken before the text, so a
        // ticked answer goes before a written one.
        if (_config.SingleAnswer && !choice.answers.empty()) return;
        choice.answers.push_back(answer);
        choice.positions.push_back(std::to_string(row.SiblingIndex()));
    };
    for (const auto& view : _answerViews) {
        if (view->IsSelected()) take(view->AnalyticsUid(), view->Owner());
    }
    if (!TypedAnswer().empty()) take(TypedAnswer(), *_inputAnswerHolder);
    return choice;
}

void SurveyPromotionView::AnswerButtonHandler() {
    LogTapEvent();
    const Choice choice = Chosen();
    // Returns before PayForAnswer, so a tap with nothing chosen does not use up the one payment.
    if (choice.answers.empty()) return _floatingTextEffect->PlayFloatingAnimation(&_answerButton->Owner());

    // front() needs a list that is not empty, which the return above ensures. A single answer is
    // sent as plain text, several as a JSON array: a and b become ["a","b"].
    const auto textOf = [this](const std::vector<std::string>& list) {
        return _config.SingleAnswer ? list.front() : base::Json(list).dump();
    };
    Analytics::LogEvent(SurveyEvent(_config.Uid, textOf(choice.answers), textOf(choice.positions)));
    LogInteraction("survey", _config.Uid, textOf(choice.answers));

    _promotions->MarkSurveyAnswered(_config.Uid);
    // Empty if this showing has paid already, if the promotion was marked before, or if no reward
    // is configured.
    const Granted reward = PayForAnswer(_config, "survey", _config.Uid);
    // Closes before the reward is shown, since that one appears immediately. _config is still read
    // afterwards, so the view must outlast this call.
    CloseButtonHandler();
    ShowReward(reward, _config, ShowMode::Immediate);
}

}  // namespace Zelk
