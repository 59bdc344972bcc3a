/*
 * Holds the row of booster buttons of a level and the one choice that is open. The services have
 * to be there before InitButtonsForLevel fills the row; from then on clicks on buttons and taps on
 * the board drive the private handlers.
 */
#pragma once

#include "core/ILocalizationManager.h"
#include "core/MessageDispatcher.h"
#include "level/BoosterLook.h"
#include "level/GameController.h"
#include "player/IPlayerManager.h"
#include "ui/core/ContextedUiBehaviour.h"
#include "ui/effects/IFloatingTextManager.h"

namespace Zelk {

// The boosters below the board. One is chosen, then the cell that it is for.
class BoostButtonsController : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void InitButtonsForLevel(const Level& level);
    // Reads the amounts again, so it is to be called when the inventory was changed elsewhere.
    void Refresh();
    void Unselect();

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnCreate() override;

private:
    void OnButton(const BoosterViewData& booster);
    void OnCell(Coords cell);
    base::Async<> Use(std::string uid, Coords cell);

    static constexpr size_t MaxButtons = 4;
    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<engine::SceneObject> _buttons, _help;
    base::Ref<engine::Label> _helpText;
    base::Ref<BoosterButton> _buttonTemplate;
    // In the order of _uids, but it can be shorter, since uids without a row in the table get no
    // button.
    std::vector<base::Ref<BoosterButton>> _all;

    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<IBoosterManager> _boosterManager;
    base::Ref<ILocalizationManager> _localization;
    base::Ref<MessageDispatcher> _messages;
    base::Ref<IFloatingTextManager> _texts;
    // Cut to MaxButtons at most.
    std::vector<std::string> _uids;
    std::string _levelUid;
    std::string _selected;  // waits for its cell
};

}  // namespace Zelk
