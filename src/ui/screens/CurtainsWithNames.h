#pragma once

#include "engine/ui/Label.h"
#include "ui/screens/TransitionPrefab.h"

namespace Zelk {

// A board of departures: from the scene before to the one where the player goes. It stays until its motion has played.
class TransitionPrefabEpisode : public TransitionPrefab {
public:
    DESCRIBED;
    void Init(const IContext& context) override;
    bool CanBeEnded() const override { return IsShown(); }

private:
    base::Ref<engine::Label> _sourceText;
    std::vector<base::Ref<engine::Label>> _targetCharacters;  // one letter each
};

// A curtain of an event, with its name on it.
class NPCTransitionPrefab : public TransitionPrefab {
public:
    DESCRIBED;
    void Init(const IContext& context) override;

private:
    base::Ref<engine::Label> cityName;
};

}  // namespace Zelk
