#pragma once

#include "engine/ui/Label.h"
#include "hud/competition/League.h"
#include "ui/modals/ModalsController.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/themes/GameEventReplaceableGo.h"

namespace Zelk {

class GameEventVictoryViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Refresh(const std::string& eventUid, std::optional<League> league);
    void Hide() override;

protected:
    void OnContextInitialized(IContext& context) override { _services = &context; }
    void OnDisable() override;

private:
    base::Ref<GameEventReplaceableGo> _victoryViewHolder;
    base::Ref<engine::Label> _nameText;
    base::Ref<IContext> _services;
};

// Celebrates a won event with its own "victory_prefab", whose figures wear the skin of the league that was played and
// whose animator hears "Hide".
class GameEventVictoryModalController : public BaseModalsController<GameEventVictoryViewPresenter> {
public:
    void SetupEvent(std::string eventUid, std::optional<League> league);

protected:
    void OnShow() override;
    void PlayOpeningSound() override;

private:
    std::string _eventUid;
    std::optional<League> _league;
};

}  // namespace Zelk
