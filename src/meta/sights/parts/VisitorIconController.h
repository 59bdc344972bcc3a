#pragma once

#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

struct VisitorSpeechItem {
    DESCRIBED;
    int TileValue = 0;  // the bit of a tile's kind in the state of its layer
    std::string LocKey;
};

// Somebody who drops in on the window of a won level, and says a line.
class VisitorIconController : public engine::Component {
public:
    DESCRIBED;
    std::vector<VisitorSpeechItem> speech;

    void ShowSpeechBubbleWithText(const std::string& locKey);
    void Hide() { _visitorSpeechBubbleRoot->SetActive(false); }
    // Empty unless the state is exactly one kind that has a line.
    std::string FindSpeechLocKeyForTile(uint64_t tile) const;

protected:
    void OnDisable() override { Hide(); }

private:
    base::Ref<engine::SceneObject> _visitorSpeechBubbleRoot;
    base::Ref<LocalizedText> _visitorSpeechBubbleText;
};

}  // namespace Zelk
