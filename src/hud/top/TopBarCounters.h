#pragma once

#include "hud/top/TopBarWidget.h"
#include "player/wallet/CurrencyDictionary.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

// The counters of the top bar. Each shows what the player has, less what he has not seen arrive, and asks for that in
// every frame: however a flight ends, the numbers end where the wallet is.
namespace Zelk {

class ILivesManager;
class ILocalizationManager;
class IPlayerManager;
class IWalletManager;
struct StarFlyEvent;

class LivesTopBarWidget : public TopBarWidget {
public:
    DESCRIBED;
    void Init(IContext& context) override;

protected:
    void Refresh(bool atOnce) override;

private:
    struct Shown {
        int64_t lives = -1, seconds = -1;
        bool isInfinite = false;
        bool operator==(const Shown&) const = default;
    };
    void OnTap();
    void OpenOffer();

    base::Ref<UICurrencyBaseComponent> _heart;
    base::Ref<engine::Label> _time, _additionalLivesText;
    base::Ref<engine::SceneObject> _additionalLivesNotifier;
    base::Ref<ILivesManager> _lives;
    base::Ref<ILocalizationManager> _localization;
    Shown _shown;
};

class WalletTopBarWidget : public TopBarWidget {
public:
    DESCRIBED;
    void Init(IContext& context) override;

protected:
    void Refresh(bool atOnce) override;

private:
    void OnTap();

    base::Ref<UICurrencyBaseComponent> _coins;
    base::Ref<engine::SceneObject> _plusButton;  // gone while a tap would do nothing
    base::Ref<IWalletManager> _wallet;
};

class StarsTopBarWidget : public TopBarWidget {
public:
    DESCRIBED;
    void Init(IContext& context) override;

    base::Hold HoldCount();
    base::Hold ShowWithProgressBar();
    void PlayStarAnimationOnTaskComplete() { _stars->Hit(); }
    engine::Vec2 StarPosition() const;

protected:
    void Refresh(bool atOnce) override;
    float PlaceX() const override;
    void OnUpdate() override;

private:
    void OnTap();
    void OnStarFly(const StarFlyEvent&);

    base::Ref<UICurrencyBaseComponent> _stars;
    base::Ref<SlidingPanel> _editPlate;  // with the scene's name and its progress bar
    float _editModeX = 0;
    base::Ref<IPlayerManager> _playerManager;
    base::Holds _editModes, _countHolds;
    int64_t _fakeStarCount = 0;
};

// The score of the event on whose map the player is. A tap opens its ranks.
class EventTopBarWidget : public TopBarWidget {
public:
    DESCRIBED;
    void Init(IContext& context) override;

protected:
    void Refresh(bool atOnce) override;

private:
    void OnTap();
    void OnFlightStarted(const CurrencyDictionary& currencies, float);

    base::Ref<UICurrencyBaseComponent> _score;
    base::Ref<engine::Image> _eventImageBackground;
    engine::Asset<engine::Sprite> _defaultBackgroundSprite;
    double _nextLook = 0;
};

}  // namespace Zelk
