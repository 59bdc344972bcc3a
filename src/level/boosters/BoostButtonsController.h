#pragma once

#include "hud/tutorial/ITutorialPlaybackController.h"
#include "level/boosters/BoostHandlers.h"
#include "level/boosters/BoosterLook.h"
#include "level/hud/BoostDescriptionPanel.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// The boosters below the board. One at a time is taken in hand; then fingers on the board aim it (InputController).
class BoostButtonsController : public engine::Component, public IContextInitializable, public IContextReleasable {
public:
    DESCRIBED;
    static constexpr size_t MaxButtons = 4;

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;
    void InitButtonsForLevel(const Level& level);
    void Refresh();

    // Null while the hand is empty.
    std::shared_ptr<BoostHandlerBase> CurrentBoost() const { return _current; }
    void Disarm();
    // Plays what the one in hand was aimed at. It is spent once it has done something, and not before.
    base::Async<> Use(PlayerInput input);

    // Whether the player could take it in hand now.
    bool IsAvailable(const std::string& booster) const;
    void Hint(const std::string& booster, float cycleTime, int cyclesCount);
    void StopHint();
    BoostButton* ButtonOf(const std::string& booster) const;  // null if the level has none

    base::Event<const BoostHandlerBase&> OnBoostEnabled, OnBoostDisabled;

private:
    struct Boost {
        std::shared_ptr<BoostHandlerBase> handler;
        base::Ref<BoostButton> button;
    };

    void AddButton(const std::string& uid);
    bool IsFree(const std::string& booster) const;
    void Clear();
    void OnButton(const BoosterViewData& booster);
    void OnBought(const BoosterBoughtEvent& bought);
    base::Async<> Buy(std::string uid);
    void Arm(const std::string& uid);
    void ShowTargets();

    base::Ref<engine::SceneObject> _buttons;
    base::Ref<BoostButton> _boostItemPrefab;
    base::Ref<GenericSpeechBubble> _boostersSpeechBubble;

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<BoostDescriptionPanel> _description;
    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILocalizationManager> _localization;
    base::Ref<MessageDispatcher> _messages;
    base::Ref<IContext> _services;
    base::Ref<ILevelAnalyticsReporter> _reporter;
    base::Ref<ITutorialPlaybackController> _tutorial;
    BoosterLook _look;

    std::vector<Boost> _boosts;
    std::vector<std::string> _hadFree;
    std::shared_ptr<BoostHandlerBase> _current;
    std::string _levelUid;
    Stage _paletteStage = Stage::Good;
    bool _isUsing = false;
};

}  // namespace Zelk
