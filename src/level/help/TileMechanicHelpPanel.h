#pragma once

#include "engine/ui/Label.h"
#include "level/InputController.h"
#include "match3/view/looks/TilePreview.h"

namespace Zelk {

ENUM(HelpTriggerType, DoubleTap, LongHold, FailedMatchSwipe);

// What there is to say about each kind of tile and each layer of a cell, by the names of TilePreview:
// content/settings/TileMechanicHelp.json.
struct TileMechanicHelpListSettings {
    struct Info {
        DESCRIBED;
        std::string NameLocKey, DescriptionLocKey;
        std::vector<HelpTriggerType> TriggerTypes = {HelpTriggerType::DoubleTap, HelpTriggerType::LongHold};
    };
    DESCRIBED;
    base::OrderedMap<std::string, Info> Entries;
};

// Tells a player who holds or double-taps something on the board what it is, and shows it taking its hits. It takes no
// touches: the next one sends it away, and does what it would have done.
class TileMechanicHelpPanel : public engine::Component, public IContextInitializable, public IContextReleasable {
public:
    DESCRIBED;

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;
    // False if there is nothing to say about that cell.
    bool TryShow(Coords cell, HelpTriggerType trigger);
    void Hide();
    void HidePanelImmediate();

private:
    void ShowPanel();

    base::Ref<engine::SceneObject> _card;
    base::Ref<engine::Label> _nameText, _descriptionText;
    base::Ref<TilePreview> _preview;
    float _displayDuration = 5, _hiddenHeight = 520;

    base::Ref<GameController> _game;
    base::Ref<GridController> _board;
    base::Ref<ILocalizationManager> _localization;
    base::Ref<MessageDispatcher> _messages;
    engine::Tween _timer;
    bool _isShown = false;  // and not on its way out
};

}  // namespace Zelk
