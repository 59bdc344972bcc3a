/*
 * Fetches the text for the id from the context's localization manager and puts it on the label
 * component.
 */
#include "hud/LocalizedText.h"

#include "core/ILocalizationManager.h"

namespace Zelk {

DESCRIBE(LocalizedText, BASE(ContextedUiBehaviour), FIELD(id));

void LocalizedText::InitWithContextInternal(IContext& context) {
    GetComponent<engine::Label>()->text = context.Resolve<ILocalizationManager>()->getLocalizedText(id);
}

}  // namespace Zelk
