#pragma once

#include "collection/CardCatalog.h"
#include "collection/cards/CardPicture.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

ENUM(CardSide, Face, Back, Missing);

// One card, wherever it is shown: in a set, in a pack, among those that a wild card can bring.
class CardView : public engine::Component {
public:
    DESCRIBED;
    base::Event<CardView&> OnPressed;

    void SetCard(CardRow card, CardSide side);
    const CardRow& Card() const { return _card; }
    void SetNew(bool isNew) { _newBadge->SetActive(isNew); }
    void SetSelected(bool isSelected);
    void DisableTouchable();

    base::Async<> Flip();  // from its back to its face; the rarer ones make more of it
    base::Async<> TurnIntoToken(int tokens);
    void Shine();   // a common card does not
    void Vanish();  // in a burst

protected:
    void OnCreate() override;

private:
    bool IsCommon() const { return RarityOf(*_card) == CollectionCardRarity::Common; }
    void ShowSide(CardSide side);

    base::Ref<engine::Button> _button;
    base::Ref<engine::SceneObject> _body, _newBadge, _selection, _tokenHolder;
    base::Ref<engine::CanvasGroup> _face;
    base::Ref<engine::Image> _back, _frame, _glow;
    base::Ref<CardPicture> _cardImage;
    base::Ref<LocalizedText> _title;
    base::Ref<engine::Label> _tokenAmountText;
    base::Ref<engine::Particles> _shineFx, _impactFx;
    // These three by rarity.
    std::vector<engine::Asset<engine::Sprite>> _backs, _frames;
    std::vector<engine::Color> _glowColors;
    float _flipSeconds = 0.3f, _selectedScale = 1.08f, _selectSeconds = 0.2f;

    CardRow _card;
};

}  // namespace Zelk
