#pragma once

#include "engine/scene/Template.h"

#include <functional>

namespace Zelk {

// From whoever loads the resources of the events.
class IEventDecorations {
public:
    virtual ~IEventDecorations() = default;
    // Empty if that event brings no view of that name.
    virtual engine::Asset<engine::Template> GetDecoration(const std::string& gameEventUid, const std::string& name) = 0;
};

// A place in a view that each event decorates in its own way. It is switched off while it is empty.
class GameEventReplaceableGo : public engine::Component {
public:
    DESCRIBED;

    void Init(base::Ref<IEventDecorations> decorations) { _decorations = std::move(decorations); }
    // The same decoration stays, and goes on moving.
    void Refresh(const std::string& gameEventUid, const std::string& name);
    void Clear();
    void InvokeOnGo(const std::function<void(engine::SceneObject&)>& setup) const;

private:
    base::Ref<IEventDecorations> _decorations;
    engine::Asset<engine::Template> _shown;
};

}  // namespace Zelk
