#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// One of the things that a level has brought.
class RewardItem : public engine::Component {
public:
    DESCRIBED;
    void Show(const std::string& sprite, int count);

private:
    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _amount;
};

// The level is won: stars, what it has brought, and on.
class LevelSuccessViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    struct Reward {
        std::string Sprite;
        int Count = 0;
    };
    void Setup(const std::string& levelName, const std::vector<Reward>& rewards);

    base::Event<> OnExitButtonClicked;

protected:
    void OnCreate() override;

private:
    void Celebrate();

    base::Ref<engine::Label> _title, _level;
    base::Ref<engine::SceneObject> _rewards, _joy, _star;
    base::Ref<RewardItem> _rewardTemplate;
    base::Ref<engine::Button> _next;
};

}  // namespace Zelk
