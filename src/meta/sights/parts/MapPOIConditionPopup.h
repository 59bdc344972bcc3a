#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "meta/sights/POIEntity.h"
#include "ui/views/ViewPresenter.h"

namespace Zelk {

// An amount of something that is needed, in another colour while the player lacks it.
class ResourceItem : public engine::Component {
public:
    DESCRIBED;
    void SetSprite(const std::string& sprite) { _image->sprite = engine::Asset<engine::Sprite>(sprite); }
    void SetAmount(int64_t amount, bool enough);

private:
    base::Ref<engine::Image> _image;
    base::Ref<engine::Label> _requiredText, _notEnoughText;
};

// Slides in over a map to offer the building of a wonder. No map opens it yet.
class MapPOIConditionPopupViewPresenter : public ViewPresenter {
public:
    DESCRIBED;
    base::Event<> OnBuy, OnAskFriends;

    void InitView(const POIEntity& entity);
    void Hide() override { SlideTo(StartPosY); }

protected:
    void OnCreate() override;

private:
    static constexpr float FinalPosY = 300, StartPosY = 2000, Duration = 0.3f;
    void SlideTo(float y);

    base::Ref<engine::SceneObject> _resourceGrid;
    base::Ref<engine::Image> _poiImage;
    base::Ref<engine::Label> _wonderText;
    base::Ref<engine::Button> _buildButton, _buyButton, _askFriendsButton;
};

}  // namespace Zelk
