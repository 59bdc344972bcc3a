/*
 * Turns goals, TNT targets, tiles and boosters into the names of their sprites. Most answers start
 * from a table that gives a goal its pattern, whose marks are then filled in from the subject at
 * hand and from the skins that the level chose. How many layers a goal's picture shows is counted
 * once, when the selector is made from a level, and does not follow the board as it is played.
 * What is not in the table gets a name built from its enum value, so sprites must be called
 * accordingly.
 */
#include "match3/view/looks/TileResourceSelector.h"

#include "match3/rules/TileMapper.h"

#include <algorithm>
#include <cctype>

namespace Zelk {

namespace {

// Skins are numbered from 0 to 2. FillIn clamps to this range, and moles are spread over it.
constexpr int Skins = 3;

// Both pictures are patterns for FillIn. A goal needs an entry if its sprite is not simply called
// after it, and the order of the entries matters to GetTileSprite, which takes the first that
// fits.
struct GoalPictures {
    GoalType goal;
    const char* sprite;
    const char* flying = nullptr;  // if not the same
};

// Goals look like what stands on the board for them.
constexpr GoalPictures GoalSprites[] = {{GoalType::Backgrounds, "goal_grass"},
                                        {GoalType::DropItems, "{dropitem}"},
                                        {GoalType::Stickers, "{sticker}_{count}"},
                                        {GoalType::Litters, "litter_{litter}"},
                                        {GoalType::IceCubes, "goal_ice"},
                                        {GoalType::Pinata, "pinata"},
                                        {GoalType::Animal, "animal_{animal}"},
                                        {GoalType::Sand, "sand"},
                                        {GoalType::Ivy, "goal_ivy"},
                                        {GoalType::ColorCrate, "goal_colorcrate"},
                                        {GoalType::Watermelon, "watermelon_{count}", "watermelon_1"},
                                        {GoalType::Vase, "vase_{count}"},
                                        {GoalType::MoneyBag, "money_bag"},
                                        {GoalType::Penguin, "penguin"},
                                        {GoalType::Egg, "egg"},
                                        {GoalType::Bird, "goal_bird", "bird"},
                                        {GoalType::Banana, "banana"},
                                        {GoalType::Sheep, "sheep", "sheep_yarn"},
                                        {GoalType::Skunk, "skunk"},
                                        {GoalType::GameEventScore, "{event}"},
                                        {GoalType::Chicken, "chicken_{skin}"},
                                        {GoalType::Bee, "bee_{skin}"},
                                        {GoalType::Mole, "mole_{skin}"},
                                        {GoalType::Squid, "goal_squid", "squid_{colour}"},
                                        {GoalType::Toad, "toad", "toad_fly"},
                                        {GoalType::StealingHatScore, "stealing_hat_label"},
                                        {GoalType::BowlingPin, "bowling_pin"},
                                        {GoalType::Bush, "goal_bush", "bush_flower"},
                                        {GoalType::SodaBottle, "goal_soda", "soda_bottle_{colour}"},
                                        {GoalType::MagicHat, "magic_hat_0", "magic_hat_rabbit"},
                                        {GoalType::Safe, "safe", "safe_lock"},
                                        {GoalType::FlowerPot, "flower_pot_{count}"},
                                        {GoalType::Petal, "goal_petal"},
                                        {GoalType::Chains, "chain_1"},
                                        {GoalType::Tnt, "goal_tnt"},
                                        {GoalType::IceBar, "ice_bar_bucket", "ice_bar_block"},
                                        {GoalType::DynamiteStick, "goal_dynamite", "dynamite_{colour}"},
                                        {GoalType::GiantPinata, "giant_pinata"},
                                        {GoalType::MetalBar, "metal_bar_furnace", "metal_bar_block"},
                                        {GoalType::ShelfMug, "mug"},
                                        {GoalType::JellyFish, "goal_jellyfish"},
                                        {GoalType::DestructibleWall, "goal_fence"},
                                        {GoalType::GoldenScarab, "golden_scarab"},
                                        {GoalType::Gondola, "gondola"},
                                        {GoalType::TukTuk, "tuk_tuk_yellow"},
                                        {GoalType::FireWorks, "fireworks"},
                                        {GoalType::SlotMachine, "slot_machine"}};

// Those whose picture depends on how many layers they have.
struct LayeredGoal {
    // The goals here are those with {count} in their pattern. One that is missing would be drawn
    // with the usual number of layers, whatever the board holds.
    GoalType goal;
    TileSpeciality kind;  // none: a shell around any tile
    TileParamEnum layers;
    // More layers than this count as this many, as there is no picture beyond it.
    int most;
};
constexpr LayeredGoal LayeredGoals[] = {
    {GoalType::Stickers, TileSpeciality::Sticker, TileParamEnum::AdjacentHp, 3},
    {GoalType::Watermelon, TileSpeciality::Watermelon, TileParamEnum::AdjacentHp, 3},
    {GoalType::Vase, TileSpeciality::None, TileParamEnum::VaseLayerCount, 3},
    {GoalType::FlowerPot, TileSpeciality::FlowerPot, TileParamEnum::FlowerPotLayerCount, 2}};

// What most of them have on this board; 0 if there is none.
int CommonestLayers(const Grid& grid, const LayeredGoal& layered) {
    // Goes from the most layers down, and a later number must have strictly more tiles to win. Two
    // tiles with 3 layers and two with 2 give 3; one more with 2 gives 2. Tiles with no layers are
    // never counted.
    int commonest = 0, mostTiles = 0;
    for (int layers = layered.most; layers > 0; layers--) {
        const int tiles = grid.CountAllTiles([&](const Tile& tile) {
            const bool isKind = layered.kind == TileSpeciality::None || tile.Speciality == layered.kind;
            return isKind && std::min(tile.GetParam(layered.layers), layered.most) == layers;
        });
        if (tiles <= mostTiles) continue;
        mostTiles = tiles;
        commonest = layers;
    }
    return commonest;
}

// Null for a goal without an entry, which callers take as the sign to build the name themselves.
// The pointer leads into the constant table and stays valid.
const GoalPictures* PicturesOf(GoalType goal) {
    const auto found = std::ranges::find(GoalSprites, goal, &GoalPictures::goal);
    return found == std::end(GoalSprites) ? nullptr : found;
}

// GreenWithPattern is green_with_pattern.
template <class Enum>
std::string SpriteWord(Enum value) {
    std::string word;
    // The letter is unsigned because isupper and tolower are undefined for negative values.
    for (const unsigned char letter : base::ToText(value)) {
        // Each capital but a leading one starts a new word, so two in a row are parted as well.
        if (std::isupper(letter) && !word.empty()) word += '_';
        word += static_cast<char>(std::tolower(letter));
    }
    return word;
}

}  // namespace

// Skins come from the level; the drop item, the event's icon and the reskins keep their defaults
// until someone sets them. A goal with no layered tile on the board is not stored, so that
// LayersOf falls back to its usual number.
TileResourceSelector::TileResourceSelector(const LevelFile& level)
    : Sticker(level.StickerSkin), Litter(level.LitterSkin), Animal(level.AnimalSkin) {
    for (const LayeredGoal& layered : LayeredGoals)
        if (const int layers = CommonestLayers(level.Grid, layered); layers > 0) _layersOfGoals[layered.goal] = layers;
}

int TileResourceSelector::LayersOf(GoalType goal) const {
    constexpr int usual = 2;
    const int* layers = _layersOfGoals.Find(goal);
    return layers ? *layers : usual;
}

// Replaces each mark in braces by its value, from left to right. With the Crate skin and a count
// of 3, "{sticker}_{count}" first gives "crate", then "_3". Values are not searched for marks
// again.
std::string TileResourceSelector::FillIn(std::string_view pattern, const Subject& subject) const {
    const std::string* reskin = Reskins.Find(subject.colour);
    // A reskin replaces the plain tile's pattern as a whole. Other patterns with {colour}, such as
    // that of a squid, keep the colour itself.
    if (reskin && pattern == "tile_{colour}") return *reskin;
    const auto valueOf = [&](std::string_view mark) -> std::string {
        if (mark == "colour") return SpriteWord(subject.colour);
        if (mark == "count") return std::to_string(subject.count);
        // Skins from outside may be out of range: 5 becomes 2, and a negative one 0.
        if (mark == "skin") return std::to_string(std::clamp(subject.skin, 0, Skins - 1));
        // A prize that is no booster leaves an empty string here.
        if (mark == "prize") return GetBoosterSprite(TileMapper::GetAssetDefaultSpeciality(subject.prize));
        if (mark == "sticker") return SpriteWord(Sticker);
        if (mark == "litter") return SpriteWord(Litter);
        if (mark == "animal") return SpriteWord(Animal);
        if (mark == "dropitem") return DropItem;
        // An unknown mark stays as its bare word, without the braces.
        return mark == "event" ? EventIcon : std::string(mark);
    };
    std::string name;
    while (true) {
        // If there is no '{', the search for '}' starts at npos and fails too, so one check covers
        // both a finished pattern and an unclosed brace. The rest is then copied as it is.
        const size_t open = pattern.find('{'), close = pattern.find('}', open);
        if (close == std::string_view::npos) return name.append(pattern);
        name.append(pattern.substr(0, open)).append(valueOf(pattern.substr(open + 1, close - open - 1)));
        pattern.remove_prefix(close + 1);
    }
}

// The table comes before the reskins, so a reskin reaches only goals without an entry. The subject
// is given nothing but the count: "chicken_{skin}" becomes chicken_0 here, while a flying one
// wears its own skin.
std::string TileResourceSelector::GetGoalSprite(GoalType goal) const {
    if (const GoalPictures* pictures = PicturesOf(goal)) return FillIn(pictures->sprite, {.count = LayersOf(goal)});
    for (const auto& [colour, reskin] : Reskins) {
        if (ToGoalType(colour) == goal) return reskin;
    }
    return (IsTileKind(goal) ? "tile_" : "goal_") + SpriteWord(goal);
}

std::string TileResourceSelector::GetFlyingSprite(const ActionCollectGoal& collected) const {
    // The skin of an event's score, a squid, a bottle or a stick is its colour.
    const bool isColour = collected.Skin > 0 && collected.Skin < static_cast<int>(TileKinds::COUNT);
    if (collected.GoalType == GoalType::GameEventScore && isColour) {
        // Going through FillIn lets the tile wear its reskin. A score without a colour flies as
        // the event's icon instead.
        return FillIn("tile_{colour}", {.colour = static_cast<TileKinds>(collected.Skin)});
    }
    const GoalPictures* pictures = PicturesOf(collected.GoalType);
    if (!pictures) return GetGoalSprite(collected.GoalType);
    // Purple stands in where the pattern wants a colour and the skin is none.
    return FillIn(pictures->flying ? pictures->flying : pictures->sprite,
                  {.colour = isColour ? static_cast<TileKinds>(collected.Skin) : TileKinds::Purple,
                   .count = LayersOf(collected.GoalType),
                   .skin = collected.Skin});
}

// Tries the pictures of its own, then the goals under another name, and last the goal that is
// called exactly like the target. A new target needs an entry only if no goal shares its name;
// without either it is shown as the TNT goal.
std::string TileResourceSelector::GetTntTargetGoalSprite(TntTargetType target, TileKinds kind) const {
    using enum TntTargetType;
    static constexpr std::pair<TntTargetType, const char*> ownPictures[] = {
        {BoosterAny, "tnt_any_booster"},
        {BoosterLineBreaker, "booster_line_horizontal"},
        {BoosterBomb, "booster_bomb"},
        {BoosterBolt, "booster_colorbomb"},
        {Monkey, "monkey"},
        {Hen, "hen"}};
    // All others are called like their goal.
    static constexpr std::pair<TntTargetType, GoalType> otherNames[] = {
        {DropItem, GoalType::DropItems}, {Litter, GoalType::Litters},           {Sticker, GoalType::Stickers},
        {Grass, GoalType::Backgrounds},  {Bowling, GoalType::BowlingPin},       {Soda, GoalType::SodaBottle},
        {Shelf, GoalType::ShelfMug},     {DynamiteBox, GoalType::DynamiteStick}};
    // A simple target without a kind accepts all colours and has a picture for that.
    if (target == Simple) return kind > TileKinds::None ? FillIn("tile_{colour}", {.colour = kind}) : "tnt_any_colour";
    for (const auto& [known, sprite] : ownPictures)
        if (known == target) return sprite;
    for (const auto& [known, goal] : otherNames)
        if (known == target) return GetGoalSprite(goal);
    return GetGoalSprite(base::Parse<GoalType>(base::NameOf(target)).value_or(GoalType::Tnt));
}

// The order decides when several answers fit: ticking hides what the tile is otherwise, and
// boosters and eggs are settled before the table is searched. The picture is that of the goal, so
// its layers are the commonest on the board, not this tile's: a vase with 1 layer left may still
// give vase_3.
std::string TileResourceSelector::GetTileSprite(const Tile& tile) const {
    if (tile.IsAnyOf(TileState::TickingMod)) return "ticking";
    if (tile.IsBoost()) return GetBoosterSprite(tile.Speciality);
    if (tile.Speciality == TileSpeciality::Egg) return GetGoalSprite(GoalType::Egg);
    for (const GoalPictures& pictures : GoalSprites)
        if (GoalState::IsTileGridBasedGoalRelatedItem(tile, pictures.goal)) return GetGoalSprite(pictures.goal);
    return {};
}

// Empty for what is no booster; GetTileSprite asks only after IsBoost. The TNT targets repeat
// three of these names, so a renamed sprite has to be changed in both places.
std::string TileResourceSelector::GetBoosterSprite(TileSpeciality speciality) {
    switch (speciality) {
    case TileSpeciality::RowBreaker:
        return "booster_line_horizontal";
    case TileSpeciality::ColumnBreaker:
        return "booster_line_vertical";
    case TileSpeciality::Bomb:
        return "booster_bomb";
    case TileSpeciality::ColorBomb:
        return "booster_colorbomb";
    case TileSpeciality::Propeller:
        return "booster_propeller";
    default:
        return {};
    }
}

std::optional<int> TileResourceSelector::SkinOf(const Tile& tile) {
    // A mole's skin follows from its id and so stays the same as long as the id does: id 7 gives 7
    // % 3 = 1.
    if (tile.Speciality == TileSpeciality::Mole) return tile.Id % Skins;
    // No skin is not the same as skin 0, hence the optional. A stored skin is returned unclamped;
    // FillIn limits it.
    if (!tile.HasParam(TileParamEnum::Skin)) return std::nullopt;
    return tile.GetParam(TileParamEnum::Skin);
}

// A patterned skin splinters like its plain one, and all skins that are neither purple nor yellow
// give green.
TileKinds TileResourceSelector::GetLitterColour() const {
    using enum LitterSkin;
    if (Litter == Purple || Litter == PurpleWithPattern) return TileKinds::Purple;
    return Litter == Yellow || Litter == YellowWithPattern ? TileKinds::Yellow : TileKinds::Green;
}

}  // namespace Zelk
