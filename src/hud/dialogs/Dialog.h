#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "engine/assets/Kinds.h"
#include "hud/competition/League.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalRequest.h"
#include "ui/modals/ModalsTags.h"

#include <optional>

namespace Zelk {

class IConfig;

ENUM(DialogType, None, GameEvent);

// Which conversation of NarrativeDialogConfig to play. The same one does not wait in line twice.
struct DialogModalSetupParams : ModalSetupParamsBase {
    explicit DialogModalSetupParams(std::string dialogUid) : DialogUid(std::move(dialogUid)) {}
    bool Equals(const ModalSetupParamsBase& other) const override;

    std::string DialogUid;
    Zelk::DialogType DialogType = Zelk::DialogType::None;
    std::string EventUid;                // whose header a GameEvent dialog has
    std::optional<Zelk::League> League;  // whose colours its speakers wear
};

// What stands over a dialog about an event.
struct DialogHeader {
    engine::Asset<engine::Sprite> picture;  // the event's icon, or a competition's golden badge
    std::string titleId, subtitleId;
};

// From whoever runs the events. Without this service no dialog has a header.
class IDialogHeaders {
public:
    virtual ~IDialogHeaders() = default;
    virtual std::optional<DialogHeader> GetDialogHeader(const std::string& eventUid) = 0;
};

namespace DialogUtility {

bool IsValid(const IConfig& config, std::string_view dialogUid);  // it is there, and has a phrase
// Ends exactly once, whatever becomes of the window; at once for a dialog that is not valid.
base::Async<ModalEnd> Show(IContext& context, DialogModalSetupParams params, ShowMode mode = ShowMode::Delayed,
                           std::string tag = ModalsTags::Quest);

}  // namespace DialogUtility

}  // namespace Zelk
