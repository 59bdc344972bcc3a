#pragma once

#include "config/tables/Records.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "ui/views/ViewPresenter.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A panel about somebody on the map, which slides in from above.
class PoiMarkerPopupViewPresenter : public ViewPresenter {
public:
    DESCRIBED;

    struct Content {
        std::string nameTextId, jobTextId;
        std::string description;  // the id of a text; while it is locked, the reason itself
        std::string sprite;
        PBConfig::Price price = {};  // only its first currency is shown
        base::Delegate<> onGo = {};
        bool isLocked = false, isFinished = false;
    };
    void InitView(Content content);

protected:
    void OnCreate() override;
    void OnCloseButtonClick() override { SlideTo(StartPosY); }

private:
    static constexpr float FinalPosY = 130, StartPosY = 2000, Duration = 0.3f;
    void SlideTo(float y);

    base::Ref<engine::Image> _characterImage;
    base::Ref<LocalizedText> _nameText, _subText, _descriptionText;
    base::Ref<engine::Button> _actionButton;
    base::Ref<UICurrencyBaseComponent> _price;
    base::Ref<engine::SceneObject> _lockedObject;

    base::Delegate<> _onGo;
    engine::Tween _slide;
};

}  // namespace Zelk
