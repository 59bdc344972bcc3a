#include "hud/frame/GenericHudManager.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// In a modal's view: keeps counters of the top bar over it while it is on.  "TopBarOverModal": {"_lives": false}
class TopBarOverModal : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override { _hud = context.Find<GenericHudManager>(); }
    void OnEnable() override {
        if (!_hud) return;
        TopBarWidgets widgets = TopBarWidgets::None;
        if (_lives) widgets = widgets | TopBarWidgets::Lives;
        if (_coins) widgets = widgets | TopBarWidgets::Coins;
        if (_stars) widgets = widgets | TopBarWidgets::Stars;
        _shown = _hud->ShowAboveModals(widgets, _delay);
    }
    void OnDisable() override { _shown.LetGo(); }

private:
    bool _lives = true, _coins = true, _stars = false;
    float _delay = 0;
    base::Ref<GenericHudManager> _hud;
    base::Hold _shown;
};
DESCRIBE(TopBarOverModal, BASE(ContextedUiBehaviour), FIELD(_lives), FIELD(_coins), FIELD(_stars), FIELD(_delay));

}  // namespace Zelk
