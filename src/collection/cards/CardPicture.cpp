/*
 * Shows a card's picture once it has loaded, and the placeholder before that. The name is kept
 * while the component is disabled, so enabling it loads the picture again.
 */
#include "collection/cards/CardPicture.h"

#include "collection/CollectionResourceManager.h"
#include "engine/ui/Image.h"

namespace Zelk {

DESCRIBE(CardPicture, BASE(ContextedUiBehaviour), FIELD(_placeholder));

void CardPicture::InitWithContextInternal(IContext& context) { _resources = context.Find<CollectionResourceManager>(); }

void CardPicture::Show(std::string spriteName) {
    _spriteName = std::move(spriteName);
    Clear();
    if (_resources && IsActive() && !_spriteName.empty()) _loading = Load();
}

void CardPicture::Clear() {
    // Stopped first, so that an earlier picture arriving late cannot replace the new one.
    _loading.Stop();
    GetComponent<engine::Image>()->sprite = _placeholder;
}

base::Async<> CardPicture::Load() {
    const auto picture = co_await _resources->GetCardIcon(_spriteName);
    if (picture) GetComponent<engine::Image>()->sprite = picture;
}

}  // namespace Zelk
