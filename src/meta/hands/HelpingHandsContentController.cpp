/*
 * Uncovers a picture piece by piece as goals fill, then plays its closing scene. Setup clones the
 * covering pieces, fills in the texts and listens to the level's messages. A filled goal drops a
 * batch of random pieces; Finish drops the rest, moves the frame to its final place and waits for
 * a button. The buttons just set _isSkipped and _isLeft, which Finish checks frame by frame.
 * _covering holds the pieces that have not been told to fall, so its size is what remains to be
 * dropped.
 */
#include "meta/hands/HelpingHandsContentController.h"

#include "base/Random.h"
#include "config/IConfig.h"
#include "config/tables/Levels.h"
#include "core/device/IVibrationsWrapper.h"
#include "core/text/ILocalizationManager.h"
#include "engine/motion/Tween.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "level/GameController.h"
#include "level/Level.h"
#include "level/LevelMessages.h"
#include "level/hooks/HelpingHandsMessages.h"
#include "level/hud/GoalResourcesPanel.h"
#include "player/FunnelSteps.h"
#include "player/IPlayerManager.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Ease;
using engine::Tween;

DESCRIBE(HelpingHandsPuzzleItem, BASE(engine::Component), FIELD(_piece), FIELD(_particles));
DESCRIBE(HelpingHandsContentController, BASE(engine::Component), FIELD(_frame), FIELD(_pieces),
         FIELD(_puzzleItemTemplate), FIELD(_finale), FIELD(_biplane), FIELD(_infoPanel), FIELD(_poiImage),
         FIELD(_previewText), FIELD(_description), FIELD(_details), FIELD(_skipButton), FIELD(_knowMoreButton),
         FIELD(_keepPlayingButton), FIELD(_pieceCount), FIELD(_finalPosition), FIELD(_finalSize),
         FIELD(_revealAnimationTime), FIELD(_colorFadeInDuration), FIELD(_planeFlightDuration));

void HelpingHandsPuzzleItem::ActivateRevealAnimation(float delay) {
    constexpr float seconds = 0.4f;
    Tween::Scale(*_piece, 0, seconds).SetEase(Ease::InBack).SetDelay(delay);
    Tween::Rotate(*_piece, 90, seconds).SetEase(Ease::InQuad).SetDelay(delay);
    // The particles start halfway through the piece's animation: with a delay of 0.06 s, at 0.06 +
    // 0.2 = 0.26 s.
    Tween::Wait(delay + seconds / 2).SetOwner(this).OnComplete(this, [this] { _particles->SetActive(true); });
}

void HelpingHandsContentController::Setup(IContext& levelContext, const Level& level) {
    _context = &levelContext;
    _totalStepsCount = level.Goals.GetRevealStepsCount();
    // The clones are added to _covering, so a second Setup on the same instance would double them.
    for (int i = 0; i < _pieceCount; i++)
        _covering.emplace_back(_puzzleItemTemplate->Clone(_pieces.Get()).GetComponent<HelpingHandsPuzzleItem>());

    StagePaletteApplier::Apply(Owner(), level.PaletteStage());
    const std::string sightUid = level.ViewConfig ? level.ViewConfig->PoiEntityUid : "";
    _isFirstCard = sightUid == "paris_pepper" && level.State->Stage == 0;
    // Without a row for the sight the template keeps its own picture and texts.
    if (const auto story = levelContext.Resolve<IConfig>()->Get<HelpingHandsConfig>(sightUid)) {
        _poiImage->sprite = engine::Asset<engine::Sprite>(story->SpriteName);
        _previewText->text = levelContext.Resolve<ILocalizationManager>()->getLocalizedText(story->NameTextId);
        _description->SetTextId(story->DescTextId);
        _details->SetTextId(story->DetailsTextId);
    }

    const auto messages = levelContext.Resolve<MessageDispatcher>();
    messages->AddListener<BoardRevealStarted>(this, [this](const BoardRevealStarted&) { Reveal(); });
    messages->AddListener<GoalUiItemFilled>(this, [this](const GoalUiItemFilled&) { OnGoalFilled(); });
    _skipButton->Clicked.Add(this, [this] { _isSkipped = true; });
    for (const auto& button : {_knowMoreButton, _keepPlayingButton})
        button->Clicked.Add(this, [this] { _isLeft = true; });
}

base::Async<> HelpingHandsContentController::Reveal() {
    _frame->SetActive(true);
    AudioProxy::PlaySound("HelpingHandReveal");
    // The level may go away during the wait, hence the test of _context after it.
    co_await base::Seconds(_revealAnimationTime);
    if (_context)
        _context->Resolve<MessageDispatcher>()->TriggerEventNextFrame(HelpingHandsContentRevealFinishedEvent{});
}

// --- The pieces ---

int HelpingHandsContentController::BatchSize(int total, int covering, int steps) {
    // For 27 pieces and 5 steps the batch is 5 with 2 over: four steps drop 5 each, then the last
    // finds 7 <= 5 + 2 and takes all 7. With more steps than pieces the batch is 0, and the pieces
    // stay until Finish.
    const int batch = steps > 0 ? total / steps : 0;
    return batch > 0 && covering <= batch + total % steps ? covering : batch;
}

void HelpingHandsContentController::OnGoalFilled() {
    if (!_context) return;
    // With a single step the batch is the whole cover, so the first filled goal would bare the
    // picture before the win.
    if (_totalStepsCount == 1 && !_context->Resolve<GameController>()->HasWon()) return;
    RevealPieces(BatchSize(_pieceCount, CoveringCount(), _totalStepsCount));
}

void HelpingHandsContentController::RevealPieces(int count) {
    constexpr float secondsBetween = 0.03f;
    if (count < 1) return;
    for (int i = 0; i < count; i++) {
        // The range is read anew because the list shrinks with each erase. The count passed in
        // must not exceed the list's size; BatchSize and Finish both keep to that.
        const auto piece = _covering.begin() + base::Random::Shared().Range(0, CoveringCount());
        (*piece)->ActivateRevealAnimation(float(i) * secondsBetween);
        _covering.erase(piece);
    }
    if (const auto vibrations = _context->Find<IVibrationsWrapper>()) vibrations->PlayHaptic(ImpactPreset::HeavyImpact);
    // Chosen after the erasing, so an empty list marks the last batch.
    AudioProxy::PlaySound(_covering.empty() ? "RevealVipImageFinal" : "RevealVipImageIntermediate");
}

// --- The end ---

void HelpingHandsContentController::TakeStage() {
    constexpr float seconds = 0.7f, planeWay = 900;
    _context->Resolve<MessageDispatcher>()->TriggerEvent(HelpingHandsAnimateGridEvent{});
    _finale->SetActive(true);
    Tween::MoveAnchored(*_frame, _finalPosition, seconds).SetEase(Ease::InOutSine);
    Tween::Resize(*_frame, _finalSize, seconds).SetEase(Ease::InOutSine);
    // The colours wait for the frame to arrive: with the defaults the fade runs from 0.7 s to 1.7
    // s.
    Tween::Value(this, 1.f, 0.f, _colorFadeInDuration, [this](float grey) {
        _poiImage->grey = grey;
    }).SetDelay(seconds);
    Tween::MoveLocalX(*_biplane, planeWay, _planeFlightDuration).SetEase(Ease::Linear);
    AudioProxy::PlaySound("Biplane");
}

base::Async<> HelpingHandsContentController::Finish(bool offersKnowMore) {
    RevealPieces(CoveringCount());
    TakeStage();
    // With the default flight of 3 s the panel comes after 1.5 s, or at once if the skip button
    // was tapped, even before Finish began. A skip shortens this wait but leaves the running
    // animations alone.
    const double landing = base::Clock::Time() + _planeFlightDuration / 2;
    while (!_isSkipped && base::Clock::Time() < landing) co_await base::NextFrame();

    _knowMoreButton->Owner().SetActive(offersKnowMore);
    _infoPanel->SetActive(true);
    if (_context)
        _context->Resolve<MessageDispatcher>()->TriggerEventNextFrame(HelpingHandsContentButtonsRevealedEvent{});
    while (!_isLeft) co_await base::NextFrame();
    if (_isFirstCard && _context)
        LogFunnelStepOnce(*_context->Resolve<IPlayerManager>()->Player(),
                          FunnelEvent("nux", "nux1", "TapKnowMoreFunnel"));
}

}  // namespace Zelk
