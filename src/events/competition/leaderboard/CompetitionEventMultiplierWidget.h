#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class CompetitionGameEvent;
class GameEventBase;

// The ladder of a competition's win streak: a step for each multiplier, and a marker on the one in force.
class CompetitionEventMultiplierWidget : public ContextedUiBehaviour {
public:
    DESCRIBED;
    // Shows itself for the foremost competition with a streak, or hides. True if it is shown.
    bool Refresh(bool displayOnGameEventEnded);

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    const CompetitionGameEvent* ChooseEvent() const;
    void MoveMarker(size_t from, size_t to);
    void OnGameEventExpired(GameEventBase& event);

    std::vector<base::Ref<engine::Label>> _segmentValues;  // as many as the event has multipliers
    base::Ref<engine::RectTransform> _marker;              // a sibling of the segments
    base::Ref<engine::Label> _markerValue;
    base::Ref<engine::Image> _leagueIcon;  // may be missing
    bool _playAnimation = false;           // the marker comes from the step before
    float _delayBeforeAnimation = 0.3f;
    std::vector<std::string> _hideForSpecificGameEvents;

    base::Ref<IContext> _services;
    std::string _eventUid;
    bool _displayOnGameEventEnded = false;
    engine::Tween _step;
};

}  // namespace Zelk
