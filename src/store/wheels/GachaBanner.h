#pragma once

#include "engine/ui/Button.h"
#include "level/hooks/LevelAdditions.h"
#include "store/wheels/OutOfMovesGacha.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class GachaManager;
class GachaThemeableView;

// "wheels/OutOfMovesBanner": the card under the offer of more moves that leads to the wheel.
class GachaBanner : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Setup(std::string levelUid, LevelSlotVisit::Detour detour);

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void InitWithContextInternal(IContext& context) override;

private:
    void OpenWheel();

    base::Ref<engine::Button> _button;
    base::Ref<engine::SceneObject> _ribbon;  // while a spin is free
    base::Ref<GachaThemeableView> _gachaThemeableView;

    base::Ref<IContext> _services;
    base::Ref<GachaManager> _gachaManager;
    std::string _levelUid;
    LevelSlotVisit::Detour _detour;
};

}  // namespace Zelk
