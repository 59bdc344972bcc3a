/*
 * Shows the player's place in the current side map event and celebrates when event score flies to
 * the wallet. OnEnable fills in the place and asks for newer standings, whose arrival calls
 * UpdateState again. OnFlightStarted sets the arrows and starts Celebrate, which waits for the
 * landing, shows the gain and hides it. _celebration admits one run at a time; Reset stops it when
 * the widget is disabled or the level's reward is interrupted, and _canceled then keeps the rest
 * of that visualization quiet.
 */
#include "core/messages/MessageDispatcher.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "events/competition/CompetitionArt.h"
#include "events/sidemap/hud/RankChange.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/InventoryIds.h"
#include "ui/effects/OverlayEffectRenderer.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// The trophy beside the level button of an event's map. It keeps the place up to date, and celebrates a level's score.
class PopupCityRankWidget : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override { _services = &context; }
    void OnEnable() override;
    void OnDisable() override { Reset(); }

private:
    void Listen();
    void UpdateState(GameEventBase&);
    void OnFlightStarted(const CurrencyDictionary& currencies, float secondsToLand);
    base::Async<> Celebrate(float secondsToLand, int64_t score, bool isDoubled);
    void Reset();

    base::Ref<engine::Label> _rankText, _totalScoreText;
    base::Ref<engine::Image> _totalScoreIcon;
    base::Ref<engine::SceneObject> _upArrow, _downArrow, _trophy, _totalScoreHolder, _scoreMultiplierHolder;
    float _secondsShown = 2;

    base::Ref<IContext> _services;
    base::Async<> _celebration;
    bool _isListening = false, _canceled = false;
};
DESCRIBE(PopupCityRankWidget, BASE(ContextedUiBehaviour), FIELD(_rankText), FIELD(_totalScoreText),
         FIELD(_totalScoreIcon), FIELD(_upArrow), FIELD(_downArrow), FIELD(_trophy), FIELD(_totalScoreHolder),
         FIELD(_scoreMultiplierHolder), FIELD(_secondsShown));

void PopupCityRankWidget::OnEnable() {
    // The context may not be set yet when the widget is enabled; it then stays as it is.
    SideMapGameEvent* event = _services ? CurrentSideMap(*_services) : nullptr;
    if (!event) return;
    // The wallet and message listeners are added once, however often the widget is enabled. They
    // remain while it is disabled, which is why OnFlightStarted checks IsActive.
    if (!std::exchange(_isListening, true)) Listen();
    event->OnRemoteDataUpdated.Add(this, &PopupCityRankWidget::UpdateState);
    UpdateState(*event);  // fresh standings bring no news
    event->UpdateRemoteDataIfNeeded();
}

void PopupCityRankWidget::Listen() {
    const auto wallet = _services->Resolve<IUIWalletManager>();
    wallet->CurrenciesVisualizationStartedEvent.Add(this, &PopupCityRankWidget::OnFlightStarted);
    wallet->CurrenciesVisualizationEndedEvent.Add(this, [this] { _canceled = false; });
    _services->Resolve<MessageDispatcher>()->AddListener<LevelRewardInterruptionEvent>(
        this, [this](const LevelRewardInterruptionEvent&) {
            Reset();
            // The flag is raised only during a visualization, because the end of one is what
            // lowers it. Raised at rest, it would swallow the next celebration.
            _canceled = _services->Resolve<IUIWalletManager>()->IsVisualizing();
        });
}

void PopupCityRankWidget::UpdateState(GameEventBase&) {
    // Reads the current side map and not the event passed in. The arrows are left alone here; they
    // change with a score flight.
    const RankChange rank = RankChange::Of(_services ? CurrentSideMap(*_services) : nullptr);
    _rankText->text = rank.place ? fmt::format("#{}", *rank.place) : "";
}

void PopupCityRankWidget::OnFlightStarted(const CurrencyDictionary& currencies, float secondsToLand) {
    const SideMapGameEvent* event = CurrentSideMap(*_services);
    if (!event || !IsActive() || _canceled || !_celebration.IsDone()) return;
    const int64_t score = currencies.Amount(std::string(InventoryItems::GetGameEventScoreUid(event->GameplayType())));
    // A flight that carries none of this event's score, such as one of other currencies alone,
    // starts no celebration.
    if (score <= 0) return;
    const RankChange rank = RankChange::Of(event);
    _upArrow->SetActive(rank.hasRisen);
    _downArrow->SetActive(rank.hasFallen);
    _totalScoreIcon->sprite = CompetitionArt(*_services, event->Uid()).Sprite("score_icon");
    // The larger of the two amounts is shown: with 10 in flight and a last added delta of 20, the
    // text reads "+20".
    _celebration =
        Celebrate(secondsToLand, std::max<int64_t>(score, event->LastAddedScoreDelta()), event->IsLastScoreAppend);
}

base::Async<> PopupCityRankWidget::Celebrate(float secondsToLand, int64_t score, bool isDoubled) {
    co_await base::Seconds(secondsToLand);
    _totalScoreText->text = fmt::format("+{}", score);
    _totalScoreHolder->SetActive(true);
    _scoreMultiplierHolder->SetActive(isDoubled);
    engine::Tween::PunchScale(*_trophy, {0.35f, 0.35f, 0}, 0.5f, 4, 0.5f);
    // The run lasts the flight plus this time, so a landing after 1.5 seconds and the default 2
    // make 3.5 seconds in which further flights are ignored. The arrows are not hidden at its end.
    co_await base::Seconds(_secondsShown);
    _totalScoreHolder->SetActive(false);
    _scoreMultiplierHolder->SetActive(false);
}

void PopupCityRankWidget::Reset() {
    // Stopped before the parts are hidden, as a stopped run does not reach its own lines that hide
    // them.
    _celebration.Stop();
    for (const auto& part : {_upArrow, _downArrow, _totalScoreHolder, _scoreMultiplierHolder}) {
        if (part) part->SetActive(false);
    }
}

}  // namespace Zelk
