#pragma once

#include "engine/motion/Animator.h"
#include "hud/competition/IHudCompetition.h"
#include "hud/elements/HudIcon.h"

namespace Zelk {

class GameEventDebugPanel;
class ScreensController;
struct LevelRewardInterruptionEvent;

struct LeagueColorScheme {
    DESCRIBED;
    Zelk::League League = Zelk::League::Silver;
    engine::Color BgColor, MultiplierColor;
    engine::Asset<engine::Sprite> Icon;
    base::Ref<engine::SceneObject> Title;
};

// The icon of a league competition: league, time, rank, and a flag that slides out when points land on it. A second one
// stands beside it while the result of the last competition waits and the next one runs.
class CompetitionEventsHud : public HudIcon {
public:
    DESCRIBED;
    void Init(IContext& context) override;

protected:
    bool ShouldBeShown() override;
    void OnWanted() override;
    void OnShow() override;
    void OnHide() override;
    void ButtonAction() override;
    void OnDisable() override { EndHighlight(); }

private:
    void ReceivePoints();
    void OnCompetitionChanged();
    void ShowLeague();
    void ShowRank();

    bool TakesPoints() const { return _gameEvent && _gameEvent->isReadyToQualify; }
    bool ShouldBlockCurrencies() const;
    void OnPointsAnnounced(const CurrencyDictionary& currencies);
    void AnimateDelta(const CurrencyDictionary& currencies, float secondsToLand);
    void OnPointsLanded(const std::string& currencyUid);
    void OnInterruption(const LevelRewardInterruptionEvent&);
    void OnScreenChanged(ScreenType, ScreensController*) { EndHighlight(); }
    void EndHighlight();

    int _index = 0;  // among the competitions that want an icon; points fly to the first
    std::vector<LeagueColorScheme> _colorSchemes;
    base::Ref<engine::Image> _eventImageBg, _multiplierImageBg, _ribbonImage;
    engine::Color _ribbonColorCookingFair, _ribbonColorRuveduOscars;
    base::Ref<engine::Label> _deltaText, _previousMultiplierValue, _multiplierValue, _badgeValue, _actualRank;
    base::Ref<engine::SceneObject> _rank, _upArrow, _downArrow, _fireFx, _scoreMultiplierHolder;
    base::Ref<engine::Animator> _fxAnimator;
    base::Ref<GameEventDebugPanel> _gameEventDebugPanel;
    float _flagHighlightTime = 2.2f, _scoreMultiplierAnimationDelay = 0.3f;

    std::optional<HudCompetition> _gameEvent;
    base::Hold _staysShown, _flowWaits;  // from the points' announcement, and from their start, to the flag's end
    engine::Tween _badgeDelay, _highlight;
    bool _canceled = false;  // the player does not want to wait for the points that are on their way
};

}  // namespace Zelk
