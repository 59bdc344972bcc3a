#pragma once

#include "core/text/ILocalizationManager.h"
#include "engine/ui/Label.h"
#include "ui/views/ContextedUiBehaviour.h"

#include <list>

namespace Zelk {

// Writes a text of the player's language into the label beside it:  "LocalizedText": {"id": "PLAY_NEXT"}
// Until the game has its texts, the label keeps what the template says.
class LocalizedText : public ContextedUiBehaviour {
public:
    DESCRIBED;
    std::string id;

    void SetTextId(std::string textId, std::vector<base::FormatArgument> args = {});

protected:
    void OnCreate() override { LazyInit(); }
    void InitWithContextInternal(IContext& context) override;

private:
    void Write();

    base::Ref<ILocalizationManager> _localization;
    std::vector<base::FormatArgument> _args;
    std::list<std::string> _words;  // what those point to
};

}  // namespace Zelk
