// Vizo's part in a level: he gathers its points beside the board, and waits in the window after a win.
#include "core/messages/MessageDispatcher.h"
#include "core/text/ILocalizationManager.h"
#include "engine/motion/Skeleton.h"
#include "engine/ui/Label.h"
#include "level/GameController.h"
#include "level/Level.h"
#include "level/LevelMessages.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "level/hooks/HelpingHandsMessages.h"
#include "level/hooks/LevelAdditions.h"
#include "player/IPlayerManager.h"
#include "social/stealing/StealingManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// The figure and its bar. A tap tells what is missing.
class LevelMonkeyUI : public engine::Component {
public:
    DESCRIBED;

    // Must be called right after the widget is made, since the handlers rely on _stealing. The
    // figure itself is set up only when the board starts to be revealed.
    void Init(IContext& level) {
        _stealing = level.Resolve<StealingManager>();
        _stealing->OnAddScore.Add(this, &LevelMonkeyUI::AddVizoScores);
        _infoButton->Clicked.Add(this, &LevelMonkeyUI::ShowInfoPanel);
        const auto messages = level.Resolve<MessageDispatcher>();
        messages->AddListener<BoardRevealStarted>(this, [this](const BoardRevealStarted&) { Appear(); });
        messages->AddListener(this, &LevelMonkeyUI::OnLevelEnded);
        messages->AddListener(this, &LevelMonkeyUI::HelpingHandsLevelReveal);
    }

private:
    bool IsFull() const { return _stealing->ScoreCollected() >= _stealing->ScoreTarget(); }
    // The target has six digits: the bar counts to a hundred instead.
    int ShareOf(int score) const {
        // The lower bound of 1 keeps a target of zero from dividing by zero, and the product is
        // taken in 64 bits so that no int score can overflow it. Division rounds down: 45,000 of
        // 120,000 gives 37, and 100 is reached only with the whole target.
        const int target = std::max(1, _stealing->ScoreTarget());
        return int(int64_t(std::clamp(score, 0, target)) * 100 / target);
    }

    // The score is read after the delay, not before it, so points gathered in the meantime are
    // already in the first fill of the bar.
    base::Async<> Appear() {
        co_await base::Seconds(_activateAfterDelay);
        _infoButton->Owner().SetActive(true);
        _progressBar->SetupProgressBar(ShareOf(_stealing->ScoreCollected()), 100);
        _figure->Set(IsFull() ? "Cheer" : "Idle");
        UpdateCheckmarkVisibility();
    }

    // Expects the manager to have counted the points already, so the bar's old fill is found by
    // subtracting them. With a target of 1,000, a total of 450 and 50 new points, it moves from 40
    // to 45.
    void AddVizoScores(int score, bool importantChange) {
        if (IsFull()) AudioProxy::PlaySound("ScoreTargetReached");
        if (!_figure->IsActive()) return;
        const int collected = _stealing->ScoreCollected();
        _progressBar->SetupProgressBarWithAnimation(ShareOf(collected - score), ShareOf(collected), 100);
        UpdateCheckmarkVisibility();
        // A partly filled bar gets a reaction only for changes marked as important; a full one
        // gets it for every addition.
        if (!importantChange && !IsFull()) return;
        _figure->Set("Collected", false);
        _figure->Add(IsFull() ? "Cheer" : "Idle");
    }

    void UpdateCheckmarkVisibility() {
        _checkMark->SetActive(IsFull());
        _progressText->SetActive(!IsFull());
    }

    void ShowInfoPanel() {
        if (!_stealing->IsEnvironmentReady()) return;
        // The argument is the share still missing. As ShareOf rounds down, this rounds up: with 37
        // gathered it says 63, and it can't say 0 before the target is reached.
        _speechBubble->ShowSpeechBubble(IsFull() ? "MATCH3_VIZO_ICON_STATUS_BAR_FULL" : "MATCH3_VIZO_ICON_COLLECTING",
                                        _infoButton->Owner(), {100 - ShareOf(_stealing->ScoreCollected())});
    }

    // The bubble goes together with the button, because a tap could no longer bring it up.
    void HelpingHandsLevelReveal(const HelpingHandsAnimateGridEvent&) {
        _infoButton->interactable = false;
        _speechBubble->HideSpeechBubble();
    }

    // After a win he stands on its window instead.
    void OnLevelEnded(const LevelEndedEvent& end) {
        // The bubble goes whatever the outcome, the figure only after a win.
        _speechBubble->HideSpeechBubble();
        if (end.LevelOutcome == LevelOutcome::Win) Owner().SetActive(false);
    }

    base::Ref<engine::Button> _infoButton;
    base::Ref<engine::Skeleton> _figure;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::SceneObject> _checkMark, _progressText;
    base::Ref<GenericSpeechBubble> _speechBubble;
    float _activateAfterDelay = 3;
    base::Ref<StealingManager> _stealing;
};
DESCRIBE(LevelMonkeyUI, BASE(engine::Component), FIELD(_infoButton), FIELD(_figure), FIELD(_progressBar),
         FIELD(_checkMark), FIELD(_progressText), FIELD(_speechBubble), FIELD(_activateAfterDelay));

namespace {

// Links one level to the StealingManager, which keeps the score. Setup decides whether the level
// takes part, OnPoints passes on what the board yields, and the outcome either takes those points
// back or lets the manager work out the win. The manager is shared and outlives the level, so each
// level has to report its start and its end.
class VizoInLevel : public IGameEventMatch3Manager, public base::Object {
public:
    void Init(IContext& level) override {
        _stealing = level.Resolve<StealingManager>();
        _playerManager = level.Resolve<IPlayerManager>();
        _texts = level.Resolve<ILocalizationManager>();
        level.Resolve<GameController>()->Player().Events.VizoScore.Add(this, &VizoInLevel::OnPoints);
    }

    void Setup(BoardSetup& board) override {
        _level = &board.level;
        // Decided once for the whole level. The city's target is set before OnLevelStart, so the
        // level begins with the right one; OnLevelStart is called even if Vizo stays out.
        _takesPart = _stealing->IsEnvironmentReady();
        if (_takesPart) _stealing->SetupForCity(_playerManager->CurrentLocationUid());
        _stealing->OnLevelStart();
    }

    void AddLosses(std::vector<LevelLoss>& losses) const override {
        // Only the points at stake count, as a share of the target: 30,000 of 120,000 is shown as
        // 25. Below one percent, as with 1,000 of 120,000, the division gives 0 and no loss is
        // listed.
        const int64_t gathered = IsGathering() ? _stealing->ScoreAtStake() : 0;
        const int64_t percent = gathered * 100 / std::max(1, _stealing->ScoreTarget());
        if (percent <= 0) return;
        losses.push_back({OutOfMovesContentTypes::Stealing, "avatar_vizo",
                          _texts->getLocalizedTextWithArgs("LOADING_PROGRESS_TEXT", {int(percent)})});
    }
    void MakeScoresPenalizable() override { _stealing->HoldBackScoreAtStake(); }
    void RestorePenalizableScore() override { _stealing->ReleaseScoreAtStake(); }
    // A lost level has been played by definition, hence the fixed true. Leaving may also happen
    // before the first move, so ProcessOnExit hands on what it was told.
    void ProcessOnLevelLose() override { _stealing->ProcessOnLevelLose(true); }
    void ProcessOnExit(bool wasStarted) override { _stealing->ProcessOnLevelLose(wasStarted); }

    // Not when the win is booked: the board has not told all of its points by then.
    void OnLevelEnded(LevelOutcome outcome) override {
        // A failure is passed on without asking IsGathering, so losing the connection during the
        // level doesn't let the player keep its points. A win counts only if Vizo has taken part
        // and is still ready.
        if (outcome != LevelOutcome::Win) return _stealing->OnLevelFailed();
        if (IsGathering()) _stealing->ProcessOnLevelWin(*_level, _level->State->Stage);
    }

    // Accepting only marks the offer as due, and the window is opened later, on the map; refusing
    // gives up the chance at once through Decline. Without a Vizo ready to be sent there is no
    // errand.
    std::optional<SuccessErrand> ErrandAfterWin() override {
        if (!_stealing->IsEnvironmentReady() || !_stealing->IsStealingActiveAndHasNonZeroScore()) return {};
        StealingManager* stealing = _stealing.Get();
        const char* figure = stealing->IsIntroduced() ? "stealing/AfterWin" : "stealing/FirstOffer";
        return SuccessErrand{"STEAL_MODAL_SEND_BUTTON_TITLE",
                             engine::Asset<engine::Template>(figure),
                             {stealing, [stealing] { stealing->IsOfferDue = true; }},
                             {stealing, &StealingManager::Decline}};
    }

private:
    // Both halves are needed: a level begun offline never had its city set up, so it must not join
    // in when the connection returns, and one begun online pauses while the connection is gone.
    bool IsGathering() const { return _takesPart && _stealing->IsEnvironmentReady(); }

    void OnPoints(const ActionVizoScore& points) {
        if (points.Score > 0 && IsGathering()) _stealing->AddScore(points.Score, points.ShouldAnimateVizo);
    }

    base::Ref<StealingManager> _stealing;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILocalizationManager> _texts;
    const Level* _level = nullptr;
    bool _takesPart = false;
};

void JoinLevelWithVizo(IContext&, ScreenType, GameEventMatch3ManagersCollection& managers) {
    managers.AddManager(std::make_shared<VizoInLevel>());
}

// Returns false, and creates nothing, while stealing is locked or offline.
bool ShowVizoBesideBoard(const LevelSlotVisit& visit) {
    if (!visit.services.Resolve<StealingManager>()->IsEnvironmentReady()) return false;
    auto& widget = engine::Asset<engine::Template>("stealing/InLevel")->Instantiate(&visit.holder);
    widget.GetComponent<LevelMonkeyUI>()->Init(visit.services);
    return true;
}

// In the start window of a level that has been passed before.
bool ShowVizoMultiplier(const LevelSlotVisit& visit) {
    const int stage = visit.level.State->Stage;
    // Being unlocked is enough here, so the badge is shown offline too, unlike the figure beside
    // the board.
    if (stage == 0 || !visit.services.Resolve<StealingManager>()->IsLogicallyReady()) return false;
    auto& badge = engine::Asset<engine::Template>("stealing/Multiplier")->Instantiate(&visit.holder);
    // Stage 1 shows 2x, and stage 2 and all later ones show 3x.
    badge.GetComponentInChildren<engine::Label>()->text = fmt::format("{}x", std::clamp(stage + 1, 2, 3));
    return true;
}

}  // namespace

LEVEL_HOOK("stealing", JoinLevelWithVizo);
LEVEL_ADDITION(Hud, 20, ShowVizoBesideBoard);
LEVEL_ADDITION(StartBadges, 20, ShowVizoMultiplier);

}  // namespace Zelk
