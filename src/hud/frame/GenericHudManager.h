#pragma once

#include "base/Enum.h"
#include "base/Hold.h"
#include "core/context/IContext.h"
#include "engine/scene/Component.h"
#include "hud/frame/IHudEvents.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class BottomBarController;
class EventHudManager;
class IEpisodicScenesManager;
class ILockManager;
class IModalsManager;
class IScreensManager;
class ModalsController;
class ScreensController;
class TopBarController;

// The counters that can stand over a modal.
ENUM(TopBarWidgets, None = 0, Lives = 1, Stars = 2, Coins = 4);
FLAGS(TopBarWidgets);

// The frame around the map screens. It shows whenever nothing speaks against it, so nobody has to show it again:
//
//     const base::Hold noHud = _hud->Hide("construction");
class GenericHudManager : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;
    static constexpr const char* BLOCK_BY_UPB = "BlockByUpb";

    void InitializeByContext(IContext& context) override;

    // --- Whether it is there ---
    base::Event<bool> HudShown;
    bool IsHudVisible() const { return _isHudVisible; }
    bool IsLocked() const;                // by the tutorial, or by an intro
    base::Hold Hide(std::string reason);  // even against the tutorial
    base::Hold BlockByIntro();            // hides it, and locks it
    base::Hold ForceShow();               // for the tutorial: whatever is open, and with all its icons
    bool IsForced() const { return _forcers.Any(); }
    void ProgressionCheck();  // asks the locks again, as at each change of screens
    // For a map that is dragged: call it in every frame.
    void TemporaryHide(bool hideBottomBar, bool hideTopBar);
    void ResetTemporaryHud() { _temporaryHiddenUntil = 0; }
    void RefreshHud();  // looks for elements that are wanted now, as at each show

    // --- Elements that still show what a level has brought; the flow after the level waits for them ---
    base::Hold BlockBy(std::string blockUid) { return _blockers.Take(std::move(blockUid)); }
    bool IsBlockedByOther() const { return _blockers.Any(); }

    // --- Parts of it, while the rest is hidden ---
    base::Hold ShowAboveModals(TopBarWidgets widgets, float delay = 0);
    base::Hold ShowStarsInEditMode();  // the stars, the scene's name and its progress bar, at the top
    base::Hold ForceShowBottomBar(bool withFlowButtons = true);
    base::Hold TemporaryShowTravelJournal();

    // --- For the episodes ---
    engine::Vec2 StarPosition() const;  // on the screen, as DoFlyAnimator takes it
    void PlayStarAnimationOnTaskComplete();
    // Spent stars stay on the counter while this is held, and each StarFlyEvent takes one off. Take it before paying.
    base::Hold HoldStarCount();
    void RefreshFlowButtons();
    void ShowZereruvorev();  // the travel journal
    engine::Vec2 ZereruvorevButtonPosition() const;
    void PlayTravelJournalImpactAnimation();
    engine::SceneObject& SpeechBubblesContainer() const { return *_speechBubbles; }
    engine::SceneObject& NotReadyTaskHolder() const { return *_notReadyTask; }

    // --- For cities ---
    base::Event<> WonderWaypointRefreshRequested;
    void RefreshWonderWaypoint() { WonderWaypointRefreshRequested(); }

    // --- For its buttons ---
    // Runs the action at once, or after the screen has cut the showing of a level's rewards short.
    void ThroughFlow(base::Delegate<> action) const;
    std::optional<HudMapEvent> GetCurrentEvent() const;  // only on its own map
    engine::Asset<PaletteSettings> GetCurrentPalette() const;

    void SettingsClicked();  // for a map that has a button of its own
    void SetLoadingViewVisibility(bool visible);
    // A feature's own piece of the frame, in the safe area and behind the bars. It follows HudShown by itself.
    engine::SceneObject& AddToFrame(std::string_view view);
    TopBarController& TopBar() const { return *_topBarController; }
    BottomBarController& BottomBar() const { return *_bottomBarController; }
    EventHudManager& Elements() const { return *_eventHudManager; }

protected:
    void OnLateUpdate() override;

private:
    bool MustHide() const;
    bool CanHudBeShown() const;
    void SetVisible(bool visible);
    void PlaceBars();
    void OnModalPushed(ModalsController& modal);
    void OnScreenChanged(ScreenType, ScreensController*) { ProgressionCheck(); }
    void OnShortcut(char key);

    base::Ref<TopBarController> _topBarController;
    base::Ref<BottomBarController> _bottomBarController;
    base::Ref<EventHudManager> _eventHudManager;
    base::Ref<engine::SceneObject> _speechBubbles, _notReadyTask, _loadingViewContainer;
    engine::Asset<PaletteSettings> _defaultPalette;
    float _timeToShowHud = 0.1f;

    base::Ref<IContext> _context;
    base::Ref<IScreensManager> _screens;
    base::Ref<IModalsManager> _modals;
    base::Ref<ILockManager> _locks;
    base::Ref<IEpisodicScenesManager> _scenes;
    base::Holds _hiders, _intros, _forcers, _blockers, _bottomBarForcers;
    double _temporaryHiddenUntil = 0;
    base::Ref<ModalsController> _modalOverHud;  // the last one under which it stood
    int _framesWanted = 0;
    bool _isHudVisible = false, _isLockedByProgress = false;
    bool _dragHidesTop = true, _dragHidesBottom = true, _forcedWithFlowButtons = true;
};

}  // namespace Zelk
