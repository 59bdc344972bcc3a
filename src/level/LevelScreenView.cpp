/*
 * Ties the panels, overlays, boosters and character of a level to the events of the game and the
 * board, and stages how a level begins and ends. OnCreate attaches the handlers once. For an
 * attempt, Setup then puts the parts back with the board part invisible, and Reveal brings it into
 * sight. From there the events drive the view until OnEnded, which clears the stage after a win;
 * after a loss it is left to ShowLoss.
 */
#include "level/LevelScreenView.h"

#include "core/device/IVibrationsWrapper.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "level/HintSystem.h"
#include "level/hooks/LevelAdditions.h"
#include "level/hooks/LevelBackgroundGetter.h"
#include "level/modals/Offers.h"
#include "level/overlays/EventScoreLabels.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Tween;
using Anim = Match3CharacterAnim;
using Mood = Match3CharacterController::Mood;

// Nothing in this class assigns the refs, so a new part must be listed here as well as declared.
// _resources is held by value and stays out.
DESCRIBE(LevelScreenView, BASE(ScreensViewPresenter), FIELD(_game), FIELD(_board), FIELD(_input), FIELD(_goals),
         FIELD(_turns), FIELD(_boosts), FIELD(_boostDescription), FIELD(_superBoost), FIELD(_revealer), FIELD(_skipper),
         FIELD(_character), FIELD(_exitMenu), FIELD(_boardPart), FIELD(_title), FIELD(_menu), FIELD(_joy),
         FIELD(_palette), FIELD(_defaultPalette), FIELD(_scenery), FIELD(_wonderTitle), FIELD(_additions),
         FIELD(_overlays), FIELD(_awards), FIELD(_help), FIELD(_gridFallNextScreenTransitionDelay),
         FIELD(_gridFallNextScreenTransitionDelayTickingBomb));

void LevelScreenView::OnCreate() {
    ScreensViewPresenter::OnCreate();
    _game->MovesChanged.Add(this, &LevelScreenView::OnMovesChanged);
    _game->GoalsReached.Add(this, [this](const GoalsSystem& goals) { _goals->Refresh(goals.GoalProgressLeft()); });
    _game->ResultPredicted.Add(this, &LevelScreenView::OnResult);
    _game->Ended.Add(this, &LevelScreenView::OnEnded);
    FollowBoard(_board->GetComponent<Match3SimulationPlayer>()->Events);
    JoinHints();
    _scenery->BackgroundImageGetter = std::make_shared<LevelBackgroundGetter>();
    _revealer->OnLevelRevealStart.Add(_goals.Get(), &GoalResourcesPanel::OnLevelRevealStart);
    _skipper->Skipped.Add(_game.Get(), &GameController::Skip);
    // Passed on as an event of the view, so a listener need not know the button.
    _menu->Clicked.Add(this, [this] { MenuClicked(); });
}

void LevelScreenView::FollowBoard(BoardEvents& board) {
    board.GoalCollected.Add(this, &LevelScreenView::OnGoalCollected);
    board.GoalAdded.Add(_goals.Get(), &GoalResourcesPanel::AddGoals);
    board.TileCreated.Add(_goals.Get(), &GoalResourcesPanel::OnTileCreated);
    board.TileModCreated.Add(_goals.Get(), &GoalResourcesPanel::OnTileModCreated);
    board.ScoreGained.Add(_goals.Get(), &GoalResourcesPanel::OnScoreChanged);
    board.SuperBoostTitle.Add(this, [this] { _overlays->LoadAndLaunchOverlay("level/SuperBoostOverlay"); });
    board.BottomPanelShown.Add(this, [this](bool isShown) {
        // During the bonus time a request to show the panel hides it instead, so the boosters stay
        // away until the level is over.
        isShown && !_game->IsBonusTime() ? _revealer->RevealBottomPanel() : _revealer->HideBottomPanel();
    });
    board.Haptic.Add(this, [this](ImpactPreset preset) {
        // The wrapper may be null; the haptic is then dropped.
        if (_vibrations) _vibrations->PlayHaptic(preset);
    });
    board.QueuedHaptic.Add(this, [this](ImpactPreset preset, int source) {
        if (_vibrations) _vibrations->EnqueueHaptic(preset, source);
    });
    // The answer goes back through the reference. It is or-ed, not assigned, so that a yes from
    // another listener is kept.
    board.AwaitsGoals.Add(this, [this](bool& awaits) { awaits = awaits || _goals->AwaitsAny(); });
    board.Victory.Add(this, [this](const ActionVictory&) { OnVictory(); });
    board.BonusTime.Add(this, &LevelScreenView::OnBonusTime);
    board.Award.Add(this, [this](const ActionAward& award) { _awards->RenderAwardForCombo(award.MatchesCount); });
    board.DiscoRushCollect.Add(this, &LevelScreenView::OnDiscoRushCollect);
    board.CharacterAnimation.Add(this, [this](Anim animation) { _character->PlayAnimation(animation); });
    // Both are told just before their comet sets off.
    board.UseSuperBoost.Add(this, [this](Coords) { _board->CometSource = &_superBoost->Owner(); });
    // The source is set anew for each kind of comet, so one from the super boost does not leave
    // its panel as the source of those that follow. Here the counter also goes down by one as the
    // comet leaves it.
    board.CometStarted.Add(this, [this](Coords) {
        _board->CometSource = &_turns->TextTargetTransform();
        _turns->ReduceTextNumber();
    });
}

// Hints may point at a booster, and rest while one is in hand.
void LevelScreenView::JoinHints() {
    const base::Ref hints(_board->GetComponent<HintSystem>());
    // The lambda holds a copy of the ref to the boosts, not this view.
    hints->IsBoosterAvailable = [boosts = _boosts](const std::string& booster) { return boosts->IsAvailable(booster); };
    hints->BoosterHinted.Add(_boosts.Get(), &BoostButtonsController::Hint);
    hints->BoosterHintStopped.Add(_boosts.Get(), &BoostButtonsController::StopHint);
    _boosts->OnBoostEnabled.Add(hints.Get(),
                                [hints](const BoostHandlerBase&) { hints->SetHintsActiveAndEnabled(false); });
    _boosts->OnBoostDisabled.Add(hints.Get(),
                                 [hints](const BoostHandlerBase&) { hints->SetHintsActiveAndEnabled(true); });
}

void LevelScreenView::OnContextInitialized(IContext& context) {
    _exitMenu->Init(context);
    // A theme may be unlocked while the level is open, and the background then follows without a
    // new Setup.
    context.Resolve<IThemeManager>()->OnThemeUnlocked.Add(_scenery.Get(), &BackgroundImageController::Refresh);
}

// Offers the parts to the level's own context. The exit menu, scenery, palette and menu button are
// not among them and are reached through the view alone.
void LevelScreenView::AddServices(Match3LevelContext& context) const {
    context.Add(_game);
    context.Add(_board);
    context.Add(_input);
    context.Add(_goals);
    context.Add(_turns);
    context.Add(_boosts);
    context.Add(_boostDescription);
    context.Add(_superBoost);
    context.Add(_revealer);
    context.Add(_skipper);
    context.Add(_character);
    context.Add(_overlays);
    context.Add(_awards);
    context.Add(_help);
}

// Undoes what Setup and OnShow have put in place. Setup fills _additions but does not empty it, so
// its children must go here.
void LevelScreenView::OnHide() {
    _goals->Clear();
    _additions->DestroyChildren();
    _resources.SetAudioContexts(false);
}

// --- The beginning ---

void LevelScreenView::Setup(const Level& level, IContext& levelContext, bool isRetry) {
    _title->text = TitleOf(*Localization, level);
    _scenery->InitializeByContext(levelContext);
    _scenery->Refresh();
    // The default goes on first, to cover the colours an event may have left from ApplyPalette;
    // the palette of the level's stage follows it.
    _palette->Apply(&*_defaultPalette);
    StagePaletteApplier::Apply(Owner(), level.PaletteStage());
    _board->SetPaletteStage(int(level.PaletteStage()));
    const auto events = levelContext.Resolve<GameEventMatch3ManagersCollection>();
    _board->SetTiling(events->FirstAnswer(&IGameEventMatch3Manager::CellBgs));
    // What is left is read from the game, so the game must hold the new attempt before Setup is
    // called.
    _goals->FillGoals(level.Goals, _game->Goals().GoalProgressLeft(), _board->Tiles().Resources);
    _turns->Setup(level.TurnsLimit);
    _boosts->InitButtonsForLevel(level);
    _exitMenu->HideAll(true);
    // Skipping stays forbidden until the level is won; OnBonusTime then shows the text for it.
    _skipper->ForbidToSkip();
    _skipper->UnblockSkipping();
    _overlays->StopAll();
    _help->HidePanelImmediate();
    _revealer->HideInstant();
    // ShowLoss fades this part only after 0.9 seconds, so on a quick retry that tween could still
    // be waiting. Left alive, it would fade out the board that Reveal has just shown.
    Tween::KillAll(_boardPart->Owner());
    _boardPart->alpha = 0;
    ShowTitle("");
    // Comes last, so what is added to the slot finds the other parts already set for this level.
    FillLevelSlot(LevelSlot::Hud, {levelContext, level, *_additions, isRetry});
}

// The plate is the parent of the label's object, so the label must have one. Switching the whole
// plate hides its background together with the text.
void LevelScreenView::ShowTitle(const std::string& title) {
    engine::SceneObject& plate = *_wonderTitle->Owner().Parent();
    _wonderTitle->text = title;
    plate.SetActive(!title.empty());
}

// Only the board's opening is handed back to wait for; the panels and the character are started
// and left to run.
base::Async<> LevelScreenView::Reveal() {
    _boardPart->alpha = 1;
    _revealer->Reveal();
    _character->PrepareRuvedu();
    WarnOfClocks();
    return _board->RevealGrid();
}

// A clock that runs out loses the level at once, so nobody should overlook one.
void LevelScreenView::WarnOfClocks() {
    std::optional<int> soonest;
    for (const Cell& cell : _game->Player().Level().grid.Cells()) {
        if (!cell.HasTile() || !cell.Tile.IsAnyOf(TileState::TickingMod)) continue;
        const int moves = cell.Tile.GetParam(TileParamEnum::TickingCount);
        // Keeps the smallest count. With clocks of 5, 3 and 8 the first is compared with itself
        // and gives 5, then 3 wins and stays. Without a clock the value remains empty, and no
        // ribbon is loaded.
        soonest = std::min(moves, soonest.value_or(moves));
    }
    if (BoardOverlayEffect* ribbon = soonest ? _overlays->LoadAndLaunchOverlay("level/TickingOverlay") : nullptr) {
        ribbon->text->text = Localization->getLocalizedTextWithArgs("LEVEL_TICKING_WARNING", {*soonest});
    }
}

void LevelScreenView::AnimateNewMoves(int added) {
    // The game counts the new moves already, so they are taken off again to get the number before.
    // With 5 added and 5 remaining, the counter is given 5 and 0.
    _turns->AnimateNewMoves(added, _game->RemainingMoves() - added);
    _character->SetMood(Mood::Calm);
    _character->PlayAnimation(Anim::Celebration_02);
}

// --- Following the board ---

void LevelScreenView::OnMovesChanged(int moves) {
    _turns->Setup(moves);
    // Worried from 3 moves down to 0, calm from 4 up. It is judged afresh at each change, so added
    // moves can calm the character again.
    _character->SetMood(moves <= 3 ? Mood::Worried : Mood::Calm);
}

void LevelScreenView::OnGoalCollected(const ActionCollectGoal& action) {
    const Coords from = Coords(action.From) + Coords(action.CoordsOffset);
    // Event scores get a label on the board besides, and still go on to the goals panel below.
    if (action.GoalType == GoalType::GameEventScore)
        _board->Owner().GetOrAddComponent<EventScoreLabels>().OnCollected(action, from);
    _goals->VisualizeGoalProgressIfNeeded(action.GoalType, _board->ToWorldPosition({float(from.X), float(from.Y)}),
                                          _board->Tiles().Resources.GetFlyingSprite(action));
}

// The counter stands a cell above the two tiles.
void LevelScreenView::OnDiscoRushCollect(const ActionSpawnDiscoRushCollect& action) {
    const Coords first = action.First, second = action.Second;
    // Halved as a point, not as Coords, so that half cells survive: (2,3) and (3,3) add up to
    // (5,6), whose middle is (2.5,3). With no second tile the first is added to itself, and the
    // half is the first again.
    const engine::Vec2 between =
        TileMotionController::ToPoint(first + (second == Coords::OutOfGrid ? first : second)) / 2;
    _overlays->ShowDiscoRushCollect(_board->ToWorldPosition(between + engine::Vec2{0, 1}), action.Duration,
                                    action.Count);
}

// --- The end ---

// The board has not shown it yet, so nothing here may give it away.
void LevelScreenView::OnResult(LevelOutcome) {
    _turns->StopAnimation();
    _exitMenu->HideAll(false);  // it was opened while the last swap was under way
}

// Follows the board's own event, not the predicted result, so the joy begins only when the board
// shows the win.
void LevelScreenView::OnVictory() {
    _goals->SetAllGoalsFinished();
    for (const auto& joy : _joy) joy->Play();
    _character->SetMood(Mood::Calm);
    _character->PlayAnimation(Anim::Celebration);
}

void LevelScreenView::OnBonusTime() {
    _revealer->HideBottomPanel();
    _overlays->LoadAndLaunchOverlay("level/BonusTimeOverlay");
    _skipper->ShowSkipText(Localization->getLocalizedText("LEVEL_SKIP"));
    _character->PlayAnimation(Anim::Celebration_BonusTime, true);
    _character->Lock(true);
}

void LevelScreenView::OnEnded(LevelOutcome outcome) {
    _skipper->ForbidToSkip();
    // A loss stops here and leaves the board and the panels in sight, since bought moves may open
    // the board again.
    if (outcome != LevelOutcome::Win) return _character->SetMood(Mood::Sad);
    // The stage is the reward's now.
    _overlays->StopAll();
    _turns->Setup(0);
    _revealer->Hide();
    Tween::Fade(_boardPart->Owner(), 0, 0.3f);
}

float LevelScreenView::SecondsOfLoss(LevelOutcome outcome) const {
    // The delays are described fields and may be set from outside, hence the bounds: -1 becomes 0
    // and 12 becomes 10.
    const bool isClock = outcome == LevelOutcome::TickingBombExpired;
    return std::clamp(isClock ? _gridFallNextScreenTransitionDelayTickingBomb : _gridFallNextScreenTransitionDelay,
                      0.0f, 10.0f);
}

void LevelScreenView::ShowLoss(bool costsLife) {
    _overlays->LoadAndLaunchOverlay(costsLife ? "level/LifeLostOverlay" : "level/LossOverlay");
    AudioProxy::PlaySound("LifeLost");  // the offer of more moves has played the long sigh already
    _revealer->Hide();
    _board->PlayFallGridOnGameLose();
    // The fade waits 0.9 seconds so that the falling grid is seen first, and is over after 1.3.
    Tween::Fade(_boardPart->Owner(), 0, 0.4f).SetDelay(0.9f);
}

}  // namespace Zelk
