/*
 * Translates between the enumerations of assets, params, states and specialities, and ranks the
 * specials. It keeps no state but one lookup table, built on the first call; what makes a boost is
 * read from the SpawnPriority in TileRules.
 */
#include "match3/rules/TileMapper.h"

#include "match3/rules/TileRules.h"

#include <array>

namespace Zelk {

namespace TileMapper {

TileSpeciality GetAssetDefaultSpeciality(TileAsset asset) {
    // The two enumerations share names, not numbers. An asset without a speciality of its name is a plain tile.
    static const std::array<TileSpeciality, 256> byAsset = [] {
        // Indexed by the number of the asset, so asset values have to stay below 256.
        std::array<TileSpeciality, 256> table{};
        for (const TileAsset value : base::ValuesOf<TileAsset>())
            table[static_cast<size_t>(value)] =
                base::Parse<TileSpeciality>(base::NameOf(value)).value_or(TileSpeciality::None);
        return table;
    }();
    return byAsset[static_cast<size_t>(asset)];
}

TileState ParamToModState(TileParamEnum param) {
    switch (param) {
    case TileParamEnum::TickingCount:
        return TileState::Ticking;
    case TileParamEnum::ChainLayerCount:
        return TileState::Chained;
    case TileParamEnum::IceLayerCount:
        return TileState::IceCube;
    case TileParamEnum::VaseLayerCount:
        return TileState::Vase;
    case TileParamEnum::EggLayerCount:
        return TileState::Egg;
    case TileParamEnum::FlowerPotLayerCount:
        return TileState::FlowerPot;
    default:
        return TileState::None;
    }
}

DamageSource GetTileStateExcludedDamageSOurce(TileState state) {
    return HasAny(state, TileState::ChainMod) ? DamageSource::AdjacentGeneral : DamageSource::None;
}

}  // namespace TileMapper

namespace TileSpecialityHelper {

bool IsBoost(TileSpeciality speciality) { return RulesOf(speciality).SpawnPriority > 0; }
bool IsNeighbourBreaker(TileSpeciality speciality) {
    return IsBoost(speciality) && speciality != TileSpeciality::ColorBomb;
}

// Two line breakers, or two equal specials, give true both ways round. A color bomb as first leads
// whatever it meets; as second it loses only to another color bomb. Otherwise the numeric order of
// TileSpeciality decides, so renumbering it changes who leads.
bool TileSpecialityComparison(TileSpeciality first, TileSpeciality second) {
    if (IsLineBreaker(first) && IsLineBreaker(second)) return true;
    if (first == TileSpeciality::ColorBomb) return true;
    return second != TileSpeciality::ColorBomb && first >= second;
}

}  // namespace TileSpecialityHelper

}  // namespace Zelk
