#pragma once

#include "engine/ui/Label.h"
#include "ui/core/ContextedUiBehaviour.h"

namespace Zelk {

// Writes a text of the player's language into the label beside it:  "LocalizedText": {"id": "PLAY_NEXT"}
class LocalizedText : public ContextedUiBehaviour {
public:
    DESCRIBED;
    std::string id;

protected:
    void InitWithContextInternal(IContext& context) override;
};

}  // namespace Zelk
