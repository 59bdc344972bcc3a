/*
 * Keeps one tile consistent while it is set up, hit, revived and copied. What differs between
 * kinds comes from RulesOf(Speciality): traits, damage sources and optional functions, with a
 * default where a function is absent. State, the parameter slots and Hp belong together, since
 * armour layers are parameters that also show as states. CanBeDamagedBy answers whether a hit
 * counts, but ReduceHitPoints does not ask it, so the caller has to. After a hit that kills,
 * OnBeforeDieReaction may bring the tile back.
 */
#include "match3/rules/Tile.h"

#include "base/Error.h"
#include "match3/rules/TileFactory.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"

#include <algorithm>

namespace Zelk {

static constexpr int MaxTickingCount = 17;
static constexpr int SheepLayers = 3;

// 0 means that the state asks for no layers of its own.
static int DefaultAdjacentHp(TileState state) { return HasAny(state, TileState::SheepMod) ? SheepLayers : 0; }

std::string TileOrigin::ToString() const {
    return base::ToText(CreatorType) + (Coords(Cell) == Coords::OutOfGrid ? "" : " " + Coords(Cell).ToString());
}

void Tile::Add(TileState state) { State |= state | TileStateExtensions::FullState(state); }

// What the kind has by itself comes back, and so does what UnwrapMods yields for the remaining
// state. A removed state can therefore still be set afterwards, which ReduceHitPoints relies on
// for sand.
void Tile::Remove(TileState state) {
    State &= ~state;
    State |= RulesOf(Speciality).State;
    State |= TileMapper::UnwrapMods(State, false);
}

// Overwrites the parameter where it is already stored, else takes the first free slot. Throws when
// the slots are full or the value does not fit.
void Tile::SetParam(TileParamEnum param, int value) {
    int slot = SlotOf(param);
    if (slot < 0) {
        slot = SlotOf(TileParamEnum::None);
        // Wide parameters share the single _wideValue, so a tile can hold one of them at most.
        // Slots fill from the front, so those before the free one are all that need a look.
        if (slot < 0 || (IsWide(param) && std::any_of(_params, _params + slot, IsWide)))
            throw base::BadData("Tile " + ToString() + " has no room for " + base::ToText(param));
        _params[slot] = param;
    }
    if (IsWide(param)) {
        _wideValue = value;
        return;
    }
    _values[slot] = static_cast<int16_t>(value);
    // Catches values cut off by the 16 bits: 40000 would be stored as -25536.
    if (_values[slot] != value)
        throw base::BadData(base::ToText(param) + " of tile " + ToString() + " cannot be " + std::to_string(value));
}

// Drops parameters with a value below 1 and packs the others to the front without gaps, as
// GetParams stops at the first free slot.
void Tile::CleanParams() {
    const Params old = GetParams();
    std::fill_n(_params, MaxParams, TileParamEnum::None);
    std::fill_n(_values, MaxParams, 0);
    _wideValue = 0;
    for (const auto& [param, value] : old)
        if (value >= 1) SetParam(param, value);
}

Tile::Params Tile::GetParams() const {
    Params params;
    for (int i = 0; i < MaxParams && _params[i] != TileParamEnum::None; ++i)
        params.Add({_params[i], GetParam(_params[i])});
    return params;
}

// The step from the tile's own cell to the far corner of its area. A size of 3 by 2 gives (2,1)
// for most kinds, (2,-1) for a shelf or a turned one facing south-east, and (-2,1) for one facing
// back. A missing size counts as 1.
Coords Tile::Reach() const {
    const int x = std::max(GetParam(TileParamEnum::SizeX), 1) - 1;
    const int y = std::max(GetParam(TileParamEnum::SizeY), 1) - 1;
    // Those that turn reach to the south-east or else to the north-west, all others but shelves to the north-east.
    const auto isSouthEast = [this](TileParamEnum orientation, int south) {
        const int angle = GetParam(orientation);
        return angle == 0 || angle == south;
    };
    bool isBack = false;
    switch (Speciality) {
    case TileSpeciality::IceBar:
        isBack = !isSouthEast(TileParamEnum::IceBarOrientation, -90);
        break;
    case TileSpeciality::MetalBar:
        isBack = !isSouthEast(TileParamEnum::MetalBarOrientation, -90);
        break;
    case TileSpeciality::Gondola:
        isBack = !isSouthEast(TileParamEnum::GondolaOrientation, 270);
        break;
    case TileSpeciality::TukTuk:
        isBack = !isSouthEast(TileParamEnum::TukTukOrientation, 270);
        break;
    case TileSpeciality::Shelf:
        break;
    default:
        return {x, y};
    }
    return isBack ? Coords(-x, y) : Coords(x, -y);
}

// One hit takes one thing: sand first, then a layer of the first armour in ArmorParams that has
// any, and Hp only when there is neither. Returns the state that came off, or None when a layer
// just got thinner or Hp was hit.
TileState Tile::ReduceHitPoints() {
    if (IsAnyOf(TileState::SandMod)) {
        Remove(TileState::Sand);
        // A tile that is nothing but sand gets it back from its kind: it is gone.
        if (IsAnyOf(TileState::SandMod)) Hp = 0;
        return TileState::SandMod;
    }
    // Read before any layer goes, because Remove changes State. An invincible tile still loses
    // armour, but no Hp.
    const bool invincible = IsAnyOf(TileState::Invincible);
    for (const TileParamEnum param : ArmorParams) {
        const int layers = GetParam(param);
        if (layers < 1) continue;
        SetParam(param, layers - 1);
        // With two layers the first hit ends here and leaves one; the second hit goes on and
        // removes the state as well.
        if (layers > 1) return TileState::None;
        const TileState removed = TileMapper::ParamToModState(param);
        Remove(removed);
        // These layers are the tile itself.
        if (!invincible && !IsBoost() && HasAny(removed, TileState::EggMod | TileState::FlowerPotMod)) --Hp;
        return removed;
    }
    if (!invincible) --Hp;
    return TileState::None;
}

// True means that the tile was dead when called, not that it still is: a tile that comes back also
// returns true, with its Hp restored.
bool Tile::OnBeforeDieReaction() {
    if (!IsDead()) return false;
    if (!RulesOf(Speciality).Is(TileTrait::DiesRepeatedly)) return true;

    // The count that the kind has decides; a tile without any comes back every time.
    bool usedUp = false;
    if (HasParam(TileParamEnum::RestoresCount) && Speciality != TileSpeciality::Toad) {
        const int restores = GetParam(TileParamEnum::RestoresCount);
        // The count includes the final death: with 3 the tile comes back twice, going to 2 and
        // then 1, and the third death is the last.
        usedUp = restores < 2;
        if (!usedUp) SetParam(TileParamEnum::RestoresCount, restores - 1);
    }
    // These two counts are read but not lowered here, and where present they override the result
    // above.
    if (HasParam(TileParamEnum::SquidsCount)) usedUp = GetParam(TileParamEnum::SquidsCount) < 1;
    if (HasParam(TileParamEnum::TukTukCount)) usedUp = GetParam(TileParamEnum::TukTukCount) < 1;
    if (!usedUp) {
        Hp = DefaultHp;
        // A tile with SheepMod comes back with its full three layers.
        if (const int layers = DefaultAdjacentHp(State)) SetParam(TileParamEnum::AdjacentHp, layers);
    }
    return true;
}

// A match of another kind is refused at once. Otherwise the sources allowed by the state and by
// the kind are joined, and those the state excludes are taken out last, so an exclusion always
// wins. The kind's own rule can then still refuse the hit, but it is not asked about a source
// outside that set.
bool Tile::CanBeDamagedBy(DamageSource damageSource, TileKinds damageTileKind) const {
    if (damageSource == DamageSource::Match && Kind != damageTileKind) return false;
    const DamageSource total = (TileMapper::GetTileStateAllowedDamageSource(State) | AllowedDamageSource()) &
                               ~TileMapper::GetTileStateExcludedDamageSOurce(State);
    if (!HasAny(damageSource, total)) return false;
    const auto rule = RulesOf(Speciality).CanBeDamagedBy;
    return !rule || rule(*this, damageSource, damageTileKind, total);
}

bool Tile::IsSameTileKindDamage(DamageSource damageSource, DamageSource totalAllowedDamageSource) {
    return HasAny(damageSource, DamageSource::AdjacentGeneral | DamageSource::RemoveColorTiles) &&
           HasAny(totalAllowedDamageSource, DamageSource::SameTileKind);
}

bool Tile::IsRestrictedPerTurn() const { return !RulesOf(Speciality).Is(TileTrait::TakesManyHitsATurn); }

bool Tile::IsBlocker() const {
    return TileStateExtensions::IsBlockerState(State) || Speciality == TileSpeciality::Sticker ||
           Speciality == TileSpeciality::Litter || Speciality == TileSpeciality::Pinata ||
           Speciality == TileSpeciality::Frame;
}

bool Tile::IsBoost() const { return TileSpecialityHelper::IsBoost(Speciality); }

bool Tile::HasAnyArmor() const {
    for (const TileParamEnum param : ArmorParams)
        if (GetParam(param) > 0) return true;
    return false;
}

bool Tile::HasMultipleArmorLayer() const {
    for (const TileParamEnum param : ArmorParams)
        if (GetParam(param) > 1) return true;
    return false;
}

// A simple tile or dynamite box answers yes to MultiBomb only with tileRemoved set, and to any
// other source only without it. For a boost, RemoveColorTiles plays the part of MultiBomb.
bool Tile::IsAffectingCellState(DamageSource damageSource, bool tileRemoved) const {
    if ((Asset == TileAsset::Simple || Asset == TileAsset::DynamiteBox) &&
        tileRemoved == (damageSource == DamageSource::MultiBomb))
        return true;
    return IsBoost() && tileRemoved == (damageSource == DamageSource::RemoveColorTiles);
}

DamageSource Tile::AllowedDamageSource() const { return RulesOf(Speciality).AllowedDamageSource; }

BoosterItem Tile::BoostersApplicability() const { return RulesOf(Speciality).BoostersApplicability; }

bool Tile::ShouldDelaySimulationOnReaction() const { return RulesOf(Speciality).Is(TileTrait::DelaysTurn); }

bool Tile::CheckApplicability(BoosterItem item, const Cell& cell, const Grid& grid) const {
    // A chain, ice cube or sand on the tile accepts any item, whatever the kind below would say.
    if (IsAnyOf(TileState::ChainMod | TileState::IceCubeMod | TileState::SandMod)) return true;
    const auto rule = RulesOf(Speciality).CheckApplicability;
    return rule ? rule(*this, item, cell, grid) : HasAny(item, BoostersApplicability());
}

// The kind's rule runs first, so the values it sets stand and the defaults fill in only what is
// still below 1.
void Tile::AddMandatoryParamsTile() {
    if (const auto rule = RulesOf(Speciality).AddMandatoryParams) rule(*this);
    if (IsAnyOf(TileState::TickingMod) && GetParam(TileParamEnum::TickingCount) < 1)
        SetParam(TileParamEnum::TickingCount, MaxTickingCount);
    if (IsAnyOf(TileState::VaseMod) && GetParam(TileParamEnum::VaseLayerCount) < 1)
        SetParam(TileParamEnum::VaseLayerCount, 1);
    const int layers = DefaultAdjacentHp(State);
    const int stored = GetParam(TileParamEnum::AdjacentHp);
    // Sheep layers outside 1 to 3 are set to 3: a stored 5 or 0 becomes 3, while 2 stays.
    if (layers > 0 && (stored < 1 || stored > layers)) SetParam(TileParamEnum::AdjacentHp, layers);
}

void Tile::RefillParams() {
    // State is swapped for the kind's own while the parameters are filled, so mods added later get
    // no defaults. Putting it back also discards any change that the kind's rule made to State.
    const TileState state = State;
    // The kind sees itself as it is made: no layers yet.
    State = RulesOf(Speciality).State;
    AddMandatoryParamsTile();
    State = state;
}

Tile Tile::Clone() const { return Clone(Asset, Kind); }

// Keeps the id, origin and parameters while asset and kind may change. A tile that does not exist
// is returned as it is, whatever was asked for.
Tile Tile::Clone(TileAsset asset, TileKinds kind) const {
    if (!Exists()) return *this;
    Tile copy = TileFactory::CreateTileByAsset(Id, asset, Origin, kind, GetParams());
    // Set after the factory is done, so that the copy carries the damage and mods of this tile
    // instead of those of a new one.
    copy.State = State;
    copy.Hp = Hp;
    return copy;
}

std::string Tile::ToString() const {
    if (!Exists()) return "[No]";
    return "[" + base::ToText(Kind) + " " + std::to_string(Id) + " " + base::ToText(Speciality) + "]";
}

bool Tile::IsSameAs(const Tile& other) const { return Id == other.Id && Origin == other.Origin && LooksLike(other); }

// Leaves out Id and Origin, so two different tiles can look alike; IsSameAs adds both.
bool Tile::LooksLike(const Tile& other) const {
    return Exists() == other.Exists() && State == other.State && Kind == other.Kind && Asset == other.Asset &&
           Speciality == other.Speciality && Hp == other.Hp && GetParams() == other.GetParams();
}

}  // namespace Zelk
