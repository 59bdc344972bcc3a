#pragma once

#include "core/text/ILocalizationManager.h"
#include "engine/ui/Label.h"
#include "ui/views/ContextedUiBehaviour.h"

#include <functional>

namespace Zelk {

// Shows how much time somebody else says is left, and then that it is over:
//
//     _clock->Init([event] { return event->SecondsLeft(); });
class ClockCountdownText : public ContextedUiBehaviour {
public:
    DESCRIBED;
    std::string finishedText = "FINISHED_LOC";  // its id
    bool hideWhenFinished = false;
    std::string offlineText;  // its id, for what stands still without a connection; it takes the place of the time

    void Init(std::function<double()> secondsLeft);
    // Forgets whom it asked; with nobody to ask the time is over.
    void Uninit() { Init({}); }
    void SetAsFinished();
    void SetFinishedLocUid(std::string textId) { _otherFinishedText = std::move(textId); }
    void ResetFinishedLocUid() { _otherFinishedText.reset(); }
    // Stands there instead of the time, until it is taken back with an empty id.
    void OverrideText(const std::string& textId);

    base::Event<> TimerExpired;  // every second for as long as there is no time left

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnUpdate() override;

private:
    void Refresh();

    base::Ref<engine::Label> _clockText;
    base::Ref<ILocalizationManager> _localization;
    std::function<double()> _secondsLeft;
    std::string _instead;
    std::optional<std::string> _otherFinishedText;
    int64_t _shownAt = -1;  // the second in which it last asked
};

}  // namespace Zelk
