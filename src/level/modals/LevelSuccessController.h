/*
 * Declares the controller of the win window, which works on one Win at a time: SetupLevel stores
 * it, OnShow derives the rest of the state from it, and OnPostHide clears it.
 */
#pragma once

#include "config/IConfig.h"
#include "level/Level.h"
#include "level/hooks/LevelSuccessAdManager.h"
#include "level/modals/LevelSuccessViewPresenter.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// A won level: what it has brought the player and the events, and on to the next one.
class LevelSuccessController : public BaseModalsController<LevelSuccessViewPresenter> {
public:
    // Goes into the text of the video button: an offer with a score of 15 is announced as 30.
    static constexpr int AdWatchScoreMultiplier = 2;

    struct Win {
        std::shared_ptr<const Level> level;
        int score = 0;
        base::Ref<GameEventMatch3ManagersCollection> events;
    };
    void SetupLevel(Win win) { _win = std::move(win); }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnPostHide() override;
    void PlayOpeningSound() override;

private:
    using Result = LevelSuccessViewPresenter::Result;

    Result Describe() const;
    void NamePlace(Result& result) const;
    void AddEventScores(Result& result) const;
    void ShowAdditions();
    base::Async<> WatchAd();
    void GoOn(bool acceptsErrand);

    base::Ref<IConfig> _config;
    base::Ref<ILocalizationManager> _localization;

    // While it is open.
    Win _win;
    ScreenType _screen = ScreenType::None;
    std::optional<LevelSuccessAdManager> _ad;
    std::optional<SuccessErrand> _errand;
    // Set while a video runs, so that neither a second video nor GoOn can start meanwhile.
    bool _isWatching = false;
};

}  // namespace Zelk
