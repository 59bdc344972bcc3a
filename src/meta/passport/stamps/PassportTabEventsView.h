/*
 * Declares the page that chooses an event for each stamp slot and owns the wait before a new stamp
 * opens large. The slots and the panel only report taps; this class decides where they lead.
 */
#pragma once

#include "meta/passport/booklet/PassportTabView.h"
#include "meta/passport/stamps/PassportFullscreenStampPanel.h"
#include "meta/passport/stamps/PassportGameEventStampView.h"

namespace Zelk {

// The third page: the stamps of the timed events. A stamp with a new star opens by itself.
class PassportTabEventsView : public PassportTabView {
public:
    DESCRIBED;
    // The page can't be turned while the large stamp is open, and can again as soon as Hide is
    // called, even though the closing animation still runs.
    bool CanBeFlipped() const override { return !_fullScreenPanel->IsShown(); }
    void PrepareForHideFlipping() override { _passportSpeechbubble->HideSpeechBubble(); }

protected:
    void OnContextInitialized() override;
    void OnShow() override;
    void OnHide() override;

private:
    std::optional<PassportEvent> EventOf(const std::string& uid) const;
    void ChooseEvents();
    base::Async<> ShowSlot(size_t index);
    base::Async<> AutoDisplayFullscreen(std::string uid);
    void ShowFullscreenStamp(const std::string& uid);
    void ShowSight(const std::string& uid, const engine::SceneObject& tapped);
    void ShowRanking(const std::string& uid);
    bool LeadsOn() const;
    void CollectFullProgressReward(const std::string& uid);

    std::vector<base::Ref<PassportGameEventStampView>> _stampsSlots;
    base::Ref<PassportFullscreenStampPanel> _fullScreenPanel;
    base::Ref<engine::Button> _backButton;
    base::Ref<GenericSpeechBubble> _passportSpeechbubble;
    float _autoDisplayFullScreenDelay = 3;

    base::Ref<PassportManager> _manager;
    std::vector<std::string> _eventUids;  // by slot; empty where none is placed
    // The one pending self-opening, shared by the slots; leaving the page stops it.
    base::Async<> _autoDisplay;
};

}  // namespace Zelk
