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
    void FormatSetArgs(std::vector<base::FormatArgument> args);
    // What needs no translation. It stays when the object is enabled again.
    void SetRawText(const std::string& text);
    void ClearText() { SetRawText(""); }

protected:
    void OnCreate() override { LazyInit(); }
    void OnEnable() override { Write(); }  // the tables may have changed meanwhile
    void InitWithContextInternal(IContext& context) override;

private:
    void Write();
    void Apply(const std::string& text);

    bool _breakLines = true;                                // a backslash and an n in a table are a new line
    bool _resizeFont = false;                               // to the size that fits, once for each new text
    std::vector<base::Ref<engine::Label>> _secondaryTexts;  // show the same, as a shadow or a second look does
    std::string _written;
    base::Ref<ILocalizationManager> _localization;
    std::vector<base::FormatArgument> _args;
    std::list<std::string> _words;  // what those point to
};

}  // namespace Zelk
