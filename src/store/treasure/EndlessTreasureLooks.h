#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "store/treasure/EndlessTreasureManager.h"

// What a theme may replace of the treasure's window. Each stands on top of a view of its own.
namespace Zelk {

struct TreasureChest {
    DESCRIBED;
    Zelk::VisualType VisualType = Zelk::VisualType::None;
    engine::Asset<engine::Sprite> Sprite;
    std::string OpenSprite;  // in the reward window
};

// "treasure/Chests"
class EndlessTreasureVisualConfig : public engine::Component {
public:
    DESCRIBED;
    static EndlessTreasureVisualConfig& InUse(IContext& context);
    TreasureChest ChestOf(VisualType type) const;  // that of None for one that is missing

private:
    std::vector<TreasureChest> _chests;
};

// "treasure/Colors": the cards of the places in the column, round and round.
class EndlessTreasureColorsConfig : public engine::Component {
public:
    DESCRIBED;
    static EndlessTreasureColorsConfig& InUse(IContext& context);
    engine::Asset<engine::Sprite> GetColorSetByIndex(int place) const;

private:
    std::vector<engine::Asset<engine::Sprite>> ColorSets;
};

// "treasure/Badge"
class EndlessTreasureItemDiscountBadge : public engine::Component {
public:
    DESCRIBED;
    static EndlessTreasureItemDiscountBadge& InUse(IContext& context);
    void Setup(const std::string& discount) { _badgeDiscountText->text = discount; }

private:
    base::Ref<engine::Label> _badgeDiscountText;
};

}  // namespace Zelk
