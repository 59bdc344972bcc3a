#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "hud/badges/Notifiers.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// The badge on a button:  {"template": "hud/Notifier", "NotifierWidget": {"_node": "Store"}}
class NotifierWidget : public ContextedUiBehaviour {
public:
    DESCRIBED;
    static constexpr int MaxNotifierCount = 10;

    void Init(INotifierStatus& notifier);  // for one whose view names no node
    void SetEnabledChangeToActiveStatus(bool isAllowed);
    void UpdateStatus();

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnEnable() override;

private:
    std::string _node;
    bool _boolNotifier = false;  // "!" instead of a number
    base::Ref<engine::Image> _image;
    base::Ref<engine::Label> _label;
    engine::Asset<engine::Sprite> _normalSprite, _rewardSprite;
    engine::Color _normalOutline, _rewardOutline;
    std::vector<base::Ref<engine::SceneObject>> _objectsToActivate, _objectsToDeactivate;  // while it shows

    base::Ref<INotifierStatus> _notifier;
    bool _isAllowedEnabling = true;
};

}  // namespace Zelk
