/*
 * Finds the link under a tap on the label beside it, opens it where that is allowed, and tells the
 * listeners of the link either way.
 */
#include "ui/effects/TMProHyperlinksClickHandler.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace Zelk {

DESCRIBE(TMProHyperlinksClickHandler, BASE(ContextedUiBehaviour), FIELD(_isAllowedAutoOpenUrl));

void TMProHyperlinksClickHandler::OnPointerClick(const engine::Pointer& pointer) {
    LazyInit();
    auto* label = GetComponent<engine::Label>();
    if (!label) return;
    const auto point = engine::Canvas::LocalPoint(Owner(), pointer.position) - Owner().Rect()->Rect().Min();
    const auto* link = label->Block().LinkAt(point);
    if (!link) return;
    // Copied, as opening the page or a listener might change the label that the link belongs to.
    const std::string address = link->id;
    if (_isAllowedAutoOpenUrl && _urlOpener) _urlOpener->OpenUrl(address);
    onHyperlinkClickedEvent(address);
}

}  // namespace Zelk
