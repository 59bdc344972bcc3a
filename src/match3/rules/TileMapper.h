#pragma once

#include "match3/rules/Tile.h"

namespace Zelk {

// What follows from the words of TileVocabulary alone.
namespace TileMapper {

// A plain coloured tile.
inline bool IsSimple(const Tile& tile) {
    return tile.Exists() && tile.Speciality == TileSpeciality::None && tile.Kind > TileKinds::None;
}

inline constexpr TileState InTransitionNotMatchable = TileState::InTransition | TileState::NotMatchable;

inline bool IsMatchable(const Tile& tile) {
    return tile.Exists() && tile.Kind > TileKinds::None && tile.IsNoneOf(InTransitionNotMatchable);
}
// Whether it may take part in a swap of two specials.
inline bool IsSpecialMatchable(const Tile& tile) {
    return tile.Exists() && (tile.IsNoneOf(InTransitionNotMatchable) || tile.Speciality == TileSpeciality::ColorBomb);
}

TileSpeciality GetAssetDefaultSpeciality(TileAsset asset);
// The layer that a count stands for.
TileState ParamToModState(TileParamEnum param);
// All that the single layers in a state bring along.
TileState UnwrapMods(TileState state, bool forSerialization);
// Those that a level file keeps. The others come with the kind of the tile.
TileState StoredMods(TileState state);
DamageSource GetTileStateAllowedDamageSource(TileState state);
DamageSource GetTileStateExcludedDamageSOurce(TileState state);

}  // namespace TileMapper

namespace TileStateExtensions {

// The state that one layer flag brings along, or the flag alone.
TileState FullState(TileState singleMod);
bool IsBlockerState(TileState state);

}  // namespace TileStateExtensions

namespace TileSpecialityHelper {

bool IsBoost(TileSpeciality speciality);
inline bool IsFinilizable(TileSpeciality speciality) { return IsBoost(speciality); }
// The specials that break what stands around them.
bool IsNeighbourBreaker(TileSpeciality speciality);
inline bool IsRegularBoost(TileSpeciality speciality) { return IsNeighbourBreaker(speciality); }
// Whether the first leads when two specials are swapped.
bool TileSpecialityComparison(TileSpeciality first, TileSpeciality second);

}  // namespace TileSpecialityHelper

constexpr bool IsColored(TileKinds kind) { return kind > TileKinds::None; }

}  // namespace Zelk
