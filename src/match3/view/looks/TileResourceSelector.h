#pragma once

#include "base/OrderedMap.h"
#include "match3/rules/actions/MatchActions.h"
#include "match3/rules/levels/LevelFile.h"

namespace Zelk {

// The looks that a level has chosen for its crates, litter and animals, and the pictures that stand for things wherever
// they are named: among the goals, on a TNT, over a spawner.
class TileResourceSelector {
public:
    TileResourceSelector() = default;
    explicit TileResourceSelector(const LevelFile& level);

    StickerSkin Sticker = StickerSkin::Crate;
    LitterSkin Litter = LitterSkin::Green;
    AnimalSkin Animal = AnimalSkin::Cat;
    std::string DropItem = "suitcase";                 // what wants to get down to an exit
    std::string EventIcon = "event_label";             // on tiles that an event collects; none: they are not marked
    base::OrderedMap<TileKinds, std::string> Reskins;  // the plain tiles that wear an event's skin
    std::vector<std::pair<TileSpeciality, std::string>> EventPowerUps;  // each with the picture of who collects it

    // What one picture is of.
    struct Subject {
        TileKinds colour = TileKinds::Red;
        int count = 1;
        int skin = 0;
        TileAsset prize = TileAsset::Undefined;
    };
    // Fills in {colour}, {count}, {skin} and {prize} from the subject, and {sticker}, {litter}, {animal}, {dropitem}
    // and {event} from the level.
    std::string FillIn(std::string_view pattern, const Subject& subject) const;

    // With as many layers as most of its kind have when the level begins.
    std::string GetGoalSprite(GoalType goal) const;
    // What sets off for the goals: the wool of a sheep, the squid that was hit, a chick as it was dressed.
    std::string GetFlyingSprite(const ActionCollectGoal& collected) const;
    std::string GetTntTargetGoalSprite(TntTargetType target, TileKinds kind) const;
    // Nothing for a plain tile.
    std::string GetTileSprite(const Tile& tile) const;
    static std::string GetBoosterSprite(TileSpeciality speciality);
    // How a chick, a bee or a mole is dressed.
    static std::optional<int> SkinOf(const Tile& tile);
    // Of its splinters.
    TileKinds GetLitterColour() const;

private:
    int LayersOf(GoalType goal) const;

    base::OrderedMap<GoalType, int> _layersOfGoals;
};

}  // namespace Zelk
