#include "level/LevelScreenView.h"

#include "base/Random.h"
#include "config/tables/Levels.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::SceneObject;
using engine::Tween;
using engine::Vec2;

DESCRIBE(LevelScreenView, BASE(ScreensViewPresenter), FIELD(_game), FIELD(_board), FIELD(_goals), FIELD(_turns),
         FIELD(_boosts), FIELD(_exitMenu), FIELD(_top), FIELD(_bottom), FIELD(_boardPart), FIELD(_skip), FIELD(_banner),
         FIELD(_title), FIELD(_menu), FIELD(_skipButton), FIELD(_mascot), FIELD(_joy));

void LevelScreenView::OnCreate() {
    ScreensViewPresenter::OnCreate();
    _game->MovesChanged.Add(this, &LevelScreenView::OnMovesChanged);
    _game->GoalsReached.Add(_goals.Get(), &GoalResourcesPanel::Refresh);
    _game->ResultPredicted.Add(this, &LevelScreenView::OnResult);
    _game->Ended.Add(this, [this](LevelOutcome) { _skip->SetActive(false); });
    BoardEvents& board = _board->GetComponent<Match3SimulationPlayer>()->Events;
    board.GoalCollected.Add(this, &LevelScreenView::OnGoalCollected);
    board.Victory.Add(this, [this](const ActionVictory&) { OnVictory(); });
    board.BonusTime.Add(this, [this] { _banner->Say("LEVEL_BONUS_TIME"); });
    board.Award.Add(this, &LevelScreenView::OnAward);
    board.CharacterAnimation.Add(this, [this](Match3CharacterAnim animation) {
        const std::string name = base::ToText(animation);
        _mascot->Once(_mascot->Has(name) ? name : "Celebration");
    });
    board.CometStarted.Add(this, [this](Coords) { _turns->ReduceTextNumber(); });
    _menu->Clicked.Add(this, [this] { MenuClicked(); });
    _skipButton->Clicked.Add(this, [this] { _game->Skip(); });
}

void LevelScreenView::OnContextInitialized(IContext& context) {
    _config = context.Resolve<IConfig>();
    _exitMenu->Init(context);
}

void LevelScreenView::Setup(const Level& level, const std::string& title) {
    _title->text = title;
    _goals->FillGoals(_game->Goals());
    _boosts->InitButtonsForLevel(level);
    _exitMenu->ImmediateHide();
    _skip->SetActive(false);
    _banner->Hide();
    _mascot->Set("Idle");
}

// --- The reveal ---

static void SlideFrom(SceneObject& part, float distance) {
    Tween::KillAll(part, true);
    const Vec2 place = part.Rect()->AnchoredPosition();
    part.Rect()->SetAnchoredPosition(place + Vec2{0, distance});
    Tween::MoveAnchored(part, place, 0.5f).SetEase(engine::Ease::OutCubic);
}

void LevelScreenView::HideInstant() {
    for (const auto& part : {_top, _bottom, _boardPart}) part->GetOrAddComponent<engine::CanvasGroup>().alpha = 0;
}

base::Async<> LevelScreenView::Reveal() {
    for (const auto& part : {_top, _bottom, _boardPart}) part->GetOrAddComponent<engine::CanvasGroup>().alpha = 1;
    SlideFrom(*_top, 500);
    SlideFrom(*_bottom, -400);
    _goals->Reveal();
    co_await _board->RevealGrid();
}

// --- Following the board ---

void LevelScreenView::OnMovesChanged(int moves) { _turns->Setup(moves); }

void LevelScreenView::AnimateNewMoves(int toAdd) { _turns->AnimateNewMoves(toAdd, _game->RemainingMoves() - toAdd); }

void LevelScreenView::OnGoalCollected(const ActionCollectGoal& action) {
    const Coords from = Coords(action.From) + Coords(action.CoordsOffset);
    _goals->VisualizeGoalProgress(action.GoalType, _board->ToWorldPosition({float(from.X), float(from.Y)}));
}

void LevelScreenView::OnResult(LevelOutcome outcome) {
    _turns->StopAnimation();
    if (outcome == LevelOutcome::Win) _skip->SetActive(true);
}

void LevelScreenView::OnVictory() {
    _goals->SetAllGoalsFinished();
    _banner->Say("LEVEL_ALL_DONE");
    _joy->Play();
    _mascot->Once("Celebration");
}

// The best word that the move deserves, and not each time.
void LevelScreenView::OnAward(const ActionAward& award) {
    static constexpr std::pair<const char*, const char*> words[] = {{"Award5", "AWARD_UNBELIEVABLE"},
                                                                    {"Award4", "AWARD_FANTASTIC"},
                                                                    {"Award3", "AWARD_SUPER"},
                                                                    {"Award2", "AWARD_GREAT"},
                                                                    {"Award1", "AWARD_NICE"}};
    if (_game->GameEnded()) return;
    for (const auto& [uid, text] : words) {
        const auto row = _config->Get<Match3AwardsConfig>(uid);
        if (!row || award.MatchesCount < row->MatchesComboCount) continue;
        if (!base::Random::Shared().Chance(row->ChanceToPlay)) return;
        AudioProxy::PlaySound(uid);
        return _banner->Say(text, 0.5f);
    }
}

}  // namespace Zelk
