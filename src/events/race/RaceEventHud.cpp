/*
 * Shows one race as an icon with a countdown, a place and a speech bubble. The race is found by
 * its uid at each use, and an update message for that uid redraws the icon and checks whether it
 * should still be up. Points run through four hooks: announced, they are held back from the place;
 * started, they may show the multiplier; landed, they count; shown, they start the delay before
 * the bubble. _pointsUnderWay links these hooks to ShowPlace.
 */
#include "config/tables/Hud.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/ui/Touches.h"
#include "events/race/RaceEventManager.h"
#include "events/race/RaceEventVisualConfig.h"
#include "events/race/RaceFlows.h"
#include "events/race/modals/RaceCompetitionViewModel.h"
#include "hud/badges/Notifiers.h"
#include "hud/elements/HudIcon.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/choices/Toggle.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A race beside the scene: its time, the player's place, and a word of cheer just before the goal.
class RaceEventHud : public HudIcon {
public:
    DESCRIBED;
    void Init(IContext& context) override;
    // The last hour of a race, and all of the half hour that a rush takes.
    bool IsUrgent() override { return Race() && Race()->IsRacing() && Race()->GetTimeLeft() < 3600; }

protected:
    bool ShouldBeShown() override;
    void OnWanted() override;
    void OnShow() override;
    void OnHide() override;
    void ButtonAction() override;
    base::Async<> OnCountdownEnded() override;

    // Points that arrive when the player is not in an active race do not fly here.
    bool TakesGain() override { return Race() && Race()->IsRacing(); }
    void OnGainAnnounced(int64_t amount) override;
    void OnGainStarted(int64_t) override;
    void OnGain(int64_t) override;
    void OnGainShown() override;

private:
    // The manager replaces its race objects when it rebuilds, so a pointer kept from earlier could
    // be stale. Callers must expect null, also before Init.
    RaceEvent* Race() const { return _races ? _races->GetRaceEvent(_raceEventUid) : nullptr; }
    void OnRaceEventDataUpdated(const RaceEventUpdateRequest& request);
    void ShowPlace();
    void ShowSpeechBubble();
    void HideSpeechBubble();

    std::string _raceEventUid, AlmostWonSpeechBubbleTextID, SingleWinSpeechBubbleTextID;
    base::Ref<EventPictureRenderer> _eventPictureRenderer;
    base::Ref<engine::SceneObject> _speechBubble, _scoreMultiplierHolder;
    base::Ref<LocalizedText> _speechBubbleLocalizedText;
    base::Ref<GameEventDebugPanel> _raceEventDebugPanel;
    base::Ref<Toggle> _opponentsDebugToggle;
    engine::Color _defaultColor, _finishedColor;
    float _flagHighlightTime = 2.2f, _speechBubbleDelay = 0.5f;

    base::Ref<RaceEventManager> _races;
    engine::Tween _speechBubbleCall;
    // Points announced but not landed yet, and the score at the last bubble. Starting at -1 lets a
    // first bubble through even at score 0.
    int _pointsUnderWay = 0, _lastScoreOnSpeechBubbleShow = -1;
};
DESCRIBE(RaceEventHud, BASE(HudIcon), FIELD(_raceEventUid), FIELD(AlmostWonSpeechBubbleTextID),
         FIELD(SingleWinSpeechBubbleTextID), FIELD(_eventPictureRenderer), FIELD(_speechBubble),
         FIELD(_scoreMultiplierHolder), FIELD(_speechBubbleLocalizedText), FIELD(_raceEventDebugPanel),
         FIELD(_opponentsDebugToggle), FIELD(_defaultColor), FIELD(_finishedColor), FIELD(_flagHighlightTime),
         FIELD(_speechBubbleDelay));

static std::string RaceView(IContext& context, const HudAssetReferenceConfig& row) {
    const RaceEvent* race = context.Resolve<RaceEventManager>()->GetRaceEvent(row.Uid);
    // For the uid "r1" this gives "r1_hud". ShouldBeShown asks ShouldShowIcon() again, as the
    // answer can change while the view exists.
    return IsOnFullHudScreen(context) && race && race->ShouldShowIcon() ? row.Uid + "_hud" : "";
}
HUD_ELEMENT("UnifiedRaceEventHudAssetReference", RaceView);

void RaceEventHud::Init(IContext& context) {
    // Race() answers null until this is set, so it comes before the base Init, whose hooks would
    // otherwise find no race.
    _races = context.Resolve<RaceEventManager>();
    HudIcon::Init(context);
    _raceEventDebugPanel->Init(context, _races.Get());
    _raceEventDebugPanel->Refresh(_raceEventUid);
    // The toggle takes its value before the handler is added, so this first setting does not call
    // it. The flag itself is static and shared by all race icons.
    _opponentsDebugToggle->SetIsOn(RaceCompetitionViewModel::OpponentsDebug);
    _opponentsDebugToggle->Switched.Add(this, [](bool isOn) { RaceCompetitionViewModel::OpponentsDebug = isOn; });
    context.Resolve<MessageDispatcher>()->AddListener(this, &RaceEventHud::OnRaceEventDataUpdated);
    // A tap hides a bubble that is up, but leaves one that is still waiting in _speechBubbleCall.
    engine::Touches::SimpleTap.Add(this, [this](const auto&) { _speechBubble->SetActive(false); });
}

bool RaceEventHud::ShouldBeShown() {
    const ScreenType screen = _context->Resolve<IScreensManager>()->TargetScreen();
    return HasAny(ScreenType::EpisodeScreen | ScreenType::SideMapScreen, screen) && Race() && Race()->ShouldShowIcon();
}

void RaceEventHud::OnWanted() {
    // Race() is used unchecked here and below, so this must run only when ShouldBeShown() has
    // found a race.
    SetBadge(Race()->Notifier());
    CollectCurrency(Race()->StageCurrency(), {.highlightTime = _flagHighlightTime});
}

void RaceEventHud::OnShow() {
    constexpr const char* picture = "HudIconSpineAnim";
    // The countdown gets a function that looks the race up by uid, so it goes on working after a
    // rebuild and reads 0 once the race is gone.
    SetCountdown(SecondsLeftOfRace(*_context, _raceEventUid));
    ShowRacePicture(*_eventPictureRenderer, _raceEventUid, picture);
    _eventPictureRenderer->SetSpineAnimClipIfCan(_raceEventUid, picture, "Idle");
    ShowPlace();
}

void RaceEventHud::OnHide() {
    HideSpeechBubble();
    _scoreMultiplierHolder->SetActive(false);
}

void RaceEventHud::OnRaceEventDataUpdated(const RaceEventUpdateRequest& request) {
    // The message reaches the icons of other races too.
    if (request.EventUid != _raceEventUid) return;
    // An icon that is already up is redrawn in place, since its stage, place or end may have
    // changed. One that is due to go is left to RefreshVisibility.
    if (IsShown() && ShouldBeShown()) OnShow();
    RefreshVisibility();
}

base::Async<> RaceEventHud::OnCountdownEnded() {
    // With no time left, this turns the ribbon to its finished colour, which matters when the race
    // stays visible after its end.
    ShowPlace();
    RefreshVisibility();
    co_return;
}

// While points fly, it is the place from before.
void RaceEventHud::ShowPlace() {
    const RaceEvent* race = Race();
    if (!race) return;
    const bool isKnown = race->Joined() && race->RemoteDataLoaded();
    // At a score of 8 with 2 points in flight, the place shown is the one for 6. Without loaded
    // standings there is no place to show.
    SetNumber(isKnown ? std::to_string(race->GetOwnPlaceBeforeDeltaScore(_pointsUnderWay)) : "");
    SetRibbonColor(race->GetTimeLeft() > 0 ? _defaultColor : _finishedColor);
}

void RaceEventHud::ButtonAction() {
    LogInteraction("tap_on_hud", "event", _raceEventUid, Race() ? Race()->Notifier().GetStatus() : 0);
    if (Race() && _context->Resolve<RaceFlows>()->TryToShowRace(_raceEventUid)) return;
    // A joined player who is offline keeps the icon and reads why it does not open; in the other
    // cases the icon may go.
    if (Connectivity::Reachable || !Race() || !Race()->Joined()) return TryToHide();
    _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&Owner(), "OFFLINE_CONNECTION_PROBLEM");
}

// --- Points that fly to it ---

void RaceEventHud::OnGainAnnounced(int64_t amount) {
    // The amount replaces the earlier one, and must be set before ShowPlace reads it.
    _pointsUnderWay = int(amount);
    HideSpeechBubble();
    ShowPlace();
}

void RaceEventHud::OnGainStarted(int64_t) { _scoreMultiplierHolder->SetActive(Race()->IsLastScoreAppend()); }

void RaceEventHud::OnGain(int64_t) {
    // The whole amount counts as landed, whatever the parameter says.
    _pointsUnderWay = 0;
    ShowPlace();
}

void RaceEventHud::OnGainShown() {
    _scoreMultiplierHolder->SetActive(false);
    // The tween is kept so that HideSpeechBubble can stop it during the delay.
    _speechBubbleCall =
        engine::Tween::Wait(_speechBubbleDelay).SetOwner(this).OnComplete(this, &RaceEventHud::ShowSpeechBubble);
}

void RaceEventHud::ShowSpeechBubble() {
    const RaceEvent* race = Race();
    // All of this is asked after the delay, during which the icon may have been hidden or the race
    // may have ended.
    if (!IsShown() || !race || !race->AlmostWon() || !race->IsEventActive()) return;
    // The exchange stores the new score and compares the old one, so the same score does not cheer
    // twice in a row. With a goal of 20, 18 shows the text for 2 missing, and 19 then shows the
    // one for a single win.
    if (std::exchange(_lastScoreOnSpeechBubbleShow, race->CurrentScore()) == race->CurrentScore()) return;
    const int missing = race->Stage().ScoreGoal() - race->CurrentScore();
    _speechBubble->SetActive(true);
    _speechBubbleLocalizedText->SetTextId(missing == 1 ? SingleWinSpeechBubbleTextID : AlmostWonSpeechBubbleTextID,
                                          {missing});
}

void RaceEventHud::HideSpeechBubble() {
    // The waiting call goes first, or it could open the bubble again after it was hidden.
    _speechBubbleCall.Kill();
    _speechBubble->SetActive(false);
}

}  // namespace Zelk
