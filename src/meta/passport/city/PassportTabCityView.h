/*
 * Declares the page that shows one city in the booklet. The uid given for the next show is kept
 * apart from that of the city on view, and a show moves the one into the other. From there the
 * state of the city decides which parts are visible, while the controller made for that show
 * carries out the actions.
 */
#pragma once

#include "hud/widgets/InfoBubble.h"
#include "meta/city/wonders/PassportCityStamp.h"
#include "meta/passport/booklet/PassportTabView.h"
#include "meta/passport/city/PassportCityProgressItem.h"
#include "meta/passport/city/PassportTabCityController.h"
#include "meta/passport/city/PassportWonderItem.h"
#include "meta/passport/postcards/CityMascot.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

class Location;

// The page of one city: its wonders, the stars that the player holds there, and its reward.
class PassportTabCityView : public PassportTabView {
public:
    DESCRIBED;
    static constexpr const char* View = "passport/CityPage";

    // For the next show; otherwise that is the player's own city, or the last that he has opened on the globe.
    void SetupLocation(std::string locationUid) { _chosenUid = std::move(locationUid); }
    // Stops the greeting and hides the bubbles and the figure; hiding the page runs it too.
    void PrepareForHideFlipping() override;

protected:
    void OnContextInitialized() override;
    void OnShow() override;
    void OnHide() override { PrepareForHideFlipping(); }

private:
    // Unlocked and Completed are the two playable states, and they differ in whether a wonder is
    // still due.
    enum class CityState { Locked, Preview, Unlocked, Completed };

    std::shared_ptr<Location> City() const;  // null if it has gone, as that of an event may
    void ChooseCity();
    CityState StateOfCity() const;
    void ShowHeader(Location& city, CityState state);
    void InitWonders(bool isUnlocked);
    void ShowProgress();
    void ShowStageStamps(Location& city, bool isPlayable);
    base::Async<> Greet();

    void ShowCityReward();
    void ShowWonderReward(PassportWonderItem& item);
    base::Async<> ShowWonderRewardLater(base::Ref<PassportWonderItem> item);
    void SelectWonder(PassportWonderItem& item);
    void OnRestoreClicked();
    base::Async<> Restore(Wonder wonder, base::Ref<PassportWonderItem> item);

    base::Ref<engine::Label> _cityName, _starsNumber;
    base::Ref<LocalizedText> _cityGreetingsText, _greeting, _speechBubbleLocalizedText;
    base::Ref<PassportCityProgressItem> _flag;
    base::Ref<engine::Button> _collectButton, _previewButton, _locationRewardSpeechbubbleButton;
    base::Ref<engine::Button> _overlayButton, _discoverButton;
    base::Ref<engine::SceneObject> _playableLocationHolder, _lockedCityHolder, _claimedMark, _loadingHolder,
        _inputLocker;
    base::Ref<engine::SceneObject> _rows, _wonderItemHighlight;
    base::Ref<PassportWonderItem> _wonderItemPrefab;
    base::Ref<ProgressBar> _wondersProgressBar;
    base::Ref<InfoBubble> _speechBubble;
    base::Ref<CityMascot> _mascot;
    std::vector<base::Ref<PassportCityStamp>> _stageStamps;
    // These times are in seconds. The restoration's length must cover both delays and the
    // countdown of the stars, now 0.2 + 0.5 + 0.7, or the page is left before the countdown ends.
    float _restoreAnimationDelay = 0.2f, _restoreAnimationLength = 2.5f;
    float _delayBeforeBalanceUpdateAnimation = 0.5f, _balanceUpdateAnimationLength = 0.7f;
    float _autoShowSpeechBubbleDelay = 1, _speechBubbleDelay = 0.8f;
    float _progressBarAnimationLength = 0.5f, _progressBarAnimationDelay = 0.9f;

    // The first is empty unless a city was asked for; the second stays valid until the next show.
    std::string _chosenUid, _locationUid;
    std::shared_ptr<PassportTabCityController> _controller;
    std::vector<base::Ref<PassportWonderItem>> _wonderItems;
    // Set by a tap on a restored wonder and read by the discover button.
    base::Ref<PassportWonderItem> _currentlySelectedWonderItem;
    // True if any wonder on the page was just revealed; the items' go buttons read it when they
    // are tapped.
    bool _justRevealed = false;
    base::Async<> _greetingSoon;
};

}  // namespace Zelk
