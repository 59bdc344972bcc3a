#pragma once

#include "core/context/IContext.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"

namespace Zelk {

// What testers may do to a timed event.
class IGameEventDebugging {
public:
    virtual ~IGameEventDebugging() = default;
    virtual void IncrementScores(const std::string& eventUid, int score) = 0;
    virtual void DebugSetScore(const std::string& eventUid, int score) = 0;
    virtual void DebugReleaseEvent(const std::string& eventUid) = 0;
};

// At an event's icon, as "hud/GameEventDebugPanel": a button that opens the testers' tools. Only in debug builds.
class GameEventDebugPanel : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context);
    void Init(IContext& context, base::Ref<IGameEventDebugging> events);  // for a family with a manager of its own
    void Refresh(const std::string& eventUid) { _eventUid = eventUid; }

private:
    int ParseScoreInputField() const;  // -1 if it is no number

    base::Ref<engine::Button> _debugButton, _addScoreButton, _setScoreButton, _resetEventButton;
    base::Ref<engine::SceneObject> _tools;
    base::Ref<engine::TextInput> _scoreInputField;
    std::string _eventUid;
};

}  // namespace Zelk
