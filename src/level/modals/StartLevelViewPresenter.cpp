/*
 * Fills the window shown before a level or between two tries from ready-made view data, and passes
 * its taps on as events without acting on them. Goals are rebuilt on every setup, while booster
 * buttons are kept as long as their number stays the same. Hints and lock explanations find their
 * button by the uid it currently shows, so SetupBoosters has to run before them.
 */
#include "level/modals/StartLevelViewPresenter.h"

#include "engine/scene/Template.h"
#include "hud/widgets/StagePaletteApplier.h"

namespace Zelk {

DESCRIBE(StartLevelViewPresenter, BASE(ModalsViewPresenter), FIELD(_panel), FIELD(_guide), FIELD(_heightWithBoosters),
         FIELD(_heightWithout), FIELD(_title), FIELD(_difficulty), FIELD(_playText), FIELD(_message),
         FIELD(_boostersTitle), FIELD(_goals), FIELD(_rewards), FIELD(_boosters), FIELD(_boostersPart),
         FIELD(_goalTemplate), FIELD(_retryGoalTemplate), FIELD(_boosterTemplate), FIELD(_lockedStateSpeechBubble),
         FIELD(_play), FIELD(_video), FIELD(_rewardsTitle), FIELD(_eventPanel), FIELD(_otherRewards), FIELD(_badges));

void StartLevelViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _play->Clicked.Add(this, [this] { PlayButtonClicked(); });
    _video->Clicked.Add(this, [this] { BoosterAdButtonClicked(); });
}

void StartLevelViewPresenter::SetupLevelData(const LevelData& level) {
    const auto text = [this](const char* id) { return Localization->getLocalizedText(id); };
    _title->text = level.Name;
    _difficulty->text = level.Difficulty;
    // The label's parent is switched, so whatever else sits under it disappears together with the
    // empty text.
    _difficulty->Owner().Parent()->SetActive(!level.Difficulty.empty());
    _playText->text = text(level.IsRetry ? "BETTER_TRY_NEXT_TIME" : "START_LEVEL_AD_REWARD_BUTTON_TITLE");
    _message->text = text(level.IsRetry ? "LEVEL_RETRY_MESSAGE" : "LEVEL_GOALS_TITLE");
    _rewardsTitle->text = text("STARTLEVEL_REWARDS");
    // The title was set afresh just above, so a second setup does not append the percentage twice.
    if (level.RewardPercent > 0) {
        const std::string percent =
            Localization->getLocalizedTextWithArgs("LOADING_PROGRESS_TEXT", {level.RewardPercent});
        _rewardsTitle->text += fmt::format(" <color=#D9480F>+{}</color>", percent);
    }
    _rewards->Setup(level.Rewards, StartLevelModalTierView::State::Current, level.Token);
    StagePaletteApplier::Apply(Owner(), level.PaletteStage);
}

void StartLevelViewPresenter::MakeRoom(bool hasEventPanel, bool hasOtherRewards) {
    // With an event panel the window sits 100 units higher than without one.
    _panel->Rect()->SetAnchoredPosition({0, hasEventPanel ? 60.0f : -40.0f});
    _guide->SetActive(!hasEventPanel);  // he would stand behind the counters
    _rewards->Owner().SetActive(!hasOtherRewards);
    _rewardsTitle->Owner().SetActive(!hasOtherRewards);
}

// They come one after the other.
void StartLevelViewPresenter::SetupGoals(const std::vector<GoalViewData>& goals, bool isRetry) {
    _goals->DestroyChildren();
    // Three goals leave 720 - 24 = 696, so a retry item is 232 wide. Two would get 354 and are
    // held at 250.
    const float room = 720 - 12 * float(goals.size() - 1);  // without what lies between them
    float delay = 0.12f;
    for (const GoalViewData& goal : goals) {
        if (isRetry) {
            auto& status = engine::Clone(*_retryGoalTemplate, _goals.Get());
            status.Setup(*Localization, goal);
            status.Owner().Rect()->SetSizeDelta({std::min(250.0f, room / float(goals.size())), 170});  // for words
        } else {
            engine::Clone(*_goalTemplate, _goals.Get()).Init(goal);
        }
        // Both branches clone into _goals, so the last child is the item just made, whichever
        // template it came from.
        engine::SceneObject& item = *_goals->Children().back();
        item.SetLocalScale({0, 0, 1});
        // The delay grows before it is used: the first item starts after 0.19 s, the second after
        // 0.26 s, the third after 0.33 s.
        engine::Tween::Scale(item, 1, 0.35f).SetEase(engine::Ease::OutBack).SetDelay(delay += 0.07f);
    }
}

void StartLevelViewPresenter::SetupBoosters(const std::vector<BoosterViewData>& boosters) {
    _boostersPart->SetActive(!boosters.empty());
    _panel->Rect()->SetSizeDelta(
        {_panel->Rect()->SizeDelta().x, boosters.empty() ? _heightWithout : _heightWithBoosters});
    // Buttons are reused when the count matches, which also keeps their click handler from being
    // added twice. Their content is refreshed below in either case.
    if (_boosterButtons.size() != boosters.size()) {
        _boosters->DestroyChildren();
        _boosterButtons.clear();
        for (size_t i = 0; i < boosters.size(); i++) {
            auto& button = engine::Clone(*_boosterTemplate, _boosters.Get());
            button.Clicked.Add(this, [this](const BoosterViewData& booster) { BoosterClicked(booster); });
            _boosterButtons.emplace_back(&button);
        }
    }
    for (size_t i = 0; i < boosters.size(); i++) _boosterButtons[i]->Show(boosters[i]);
}

// Null when no button shows that uid; both callers rely on this.
BoostButton* StartLevelViewPresenter::ButtonOf(const std::string& boosterUid) const {
    const auto found =
        std::ranges::find(_boosterButtons, boosterUid, [](auto& button) { return button->Booster().Uid; });
    return found == _boosterButtons.end() ? nullptr : found->Get();
}

void StartLevelViewPresenter::HighlightBooster(const std::string& boosterUid) {
    // Old hints stop first, so at most one button is left hinting. A uid that no button shows ends
    // the advice and brings back the ordinary title.
    for (const auto& button : _boosterButtons) button->StopHint();
    BoostButton* advised = ButtonOf(boosterUid);
    if (advised) advised->Hint(1, -1);
    _boostersTitle->text = Localization->getLocalizedText(advised ? "LEVEL_BOOSTERS_ADVICE" : "LEVEL_BOOSTERS_TITLE");
}

void StartLevelViewPresenter::ExplainLock(const std::string& boosterUid, const std::string& text) {
    // Nothing is said for a booster that has no button here, as the bubble needs one to point at.
    if (const BoostButton* button = ButtonOf(boosterUid)) _lockedStateSpeechBubble->Say(text, button->Owner());
}

}  // namespace Zelk
