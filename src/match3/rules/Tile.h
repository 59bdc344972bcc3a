#pragma once

#include "match3/rules/FixedList.h"
#include "match3/rules/TileOrigin.h"
#include "match3/rules/TileVocabulary.h"

#include <array>
#include <cstdint>
#include <string>

namespace Zelk {

class Cell;
class Grid;
struct TileHit;

struct TileParam {
    TileParamEnum Param;
    int Value;
    friend bool operator==(const TileParam&, const TileParam&) = default;
};

// One piece on the board: a plain value, copied with its cell. What its kind does is looked up in TileRules by its
// speciality. The default tile is "no tile".
//
// Two tiles are equal when they have the same id: a tile and its copy are the same tile.
class Tile {
public:
    static constexpr int NoId = -1;
    static constexpr int MaxParams = 8;
    static constexpr int DefaultHp = 1;
    using Params = FixedList<TileParam, MaxParams>;

    // The layers that a hit peels, in this order.
    static constexpr std::array ArmorParams{TileParamEnum::ChainLayerCount, TileParamEnum::IceLayerCount,
                                            TileParamEnum::VaseLayerCount, TileParamEnum::EggLayerCount,
                                            TileParamEnum::FlowerPotLayerCount};

    // Tiles of the board are made by TileFactory, which also runs the rules of the kind.
    Tile() = default;
    Tile(int id, TileAsset asset, TileOrigin origin, TileKinds kind)
        : Id(id), Kind(kind), Asset(asset), Origin(origin) {}

    bool Exists() const { return Id != NoId; }

    // State flags. Adding a layer brings the flags that go with it; removing never takes what the kind always has.
    void Add(TileState state);
    void Remove(TileState state);
    bool Is(TileState state) const { return Has(State, state); }
    bool IsAnyOf(TileState state) const { return HasAny(State, state); }
    bool IsNoneOf(TileState state) const { return !HasAny(State, state); }

    // Parameters. One that is absent reads as 0.
    bool HasParams() const { return _params[0] != TileParamEnum::None; }
    bool HasParam(TileParamEnum param) const { return SlotOf(param) >= 0; }
    int GetParam(TileParamEnum param) const {
        const int slot = SlotOf(param);
        return slot < 0 ? 0 : IsWide(param) ? _wideValue : _values[slot];
    }
    // Throws BadData for what no tile of a kind needs: more than MaxParams, or numbers beyond 16 bits.
    void SetParam(TileParamEnum param, int value);
    // Drops those below 1.
    void CleanParams();
    // In the order of first insertion.
    Params GetParams() const;
    // The far corner of the cells that it covers, seen from its own.
    Coords Reach() const;

    // Takes one layer or hit point; the answer is the layer state that this removed, or None.
    TileState ReduceHitPoints();
    void MarkAsDead() { Hp = 0; }
    bool IsDead() const { return Hp < 1; }
    // True when the tile has died, also if it came back at once: some kinds have several lives.
    bool OnBeforeDieReaction();

    bool CanBeDamagedBy(DamageSource damageSource, TileKinds damageTileKind) const;
    static bool IsSameTileKindDamage(DamageSource damageSource, DamageSource totalAllowedDamageSource);
    bool IsRestrictedPerTurn() const;
    bool IsBlocker() const;
    bool IsBoost() const;
    bool HasAnyArmor() const;
    bool HasMultipleArmorLayer() const;
    // Whether a hit on this tile, or its removal, goes on to the layers of its cell.
    bool IsAffectingCellState(DamageSource damageSource, bool tileRemoved) const;

    // What the kind says.
    DamageSource AllowedDamageSource() const;
    BoosterItem BoostersApplicability() const;
    bool ShouldDelaySimulationOnReaction() const;
    bool CheckApplicability(BoosterItem item, const Cell& cell, const Grid& grid) const;
    void AddMandatoryParamsTile();
    // True when the tile took the hit and stays; false sends the hit on to its hit points.
    bool TryTakeHit(TileHit& hit);

    // What a copy does to the counts of its kind: those at 0 are filled up again.
    void RefillParams();
    // A copy made by the kind; state and hit points stay. A plain copy is exact.
    Tile Clone() const;
    Tile Clone(TileAsset asset, TileKinds kind) const;
    Tile CloneIntoUndefined() const { return Clone(TileAsset::Simple, TileKinds::Undefined); }

    std::string ToString() const;

    // Everything equal, not only the id.
    bool IsSameAs(const Tile& other) const;
    // Another tile may look the same.
    bool LooksLike(const Tile& other) const;
    friend bool operator==(const Tile& a, const Tile& b) { return a.Id == b.Id; }

    TileState State = TileState::None;
    int Id = NoId;
    TileKinds Kind = TileKinds::None;
    TileAsset Asset = TileAsset::Undefined;
    TileSpeciality Speciality = TileSpeciality::None;
    TileOrigin Origin;
    int8_t Hp = DefaultHp;

private:
    int SlotOf(TileParamEnum param) const {
        for (int i = 0; i < MaxParams; ++i)
            if (_params[i] == param) return i;
        return -1;
    }
    // Packed colours and coordinates need a whole number. A kind has one of them.
    static constexpr bool IsWide(TileParamEnum param) {
        return param == TileParamEnum::SquidsState || param == TileParamEnum::DynamiteBoxColors ||
               param == TileParamEnum::ShelfMugCoords;
    }

    int32_t _wideValue = 0;
    int16_t _values[MaxParams] = {};
    TileParamEnum _params[MaxParams] = {};  // None ends the list
};

static_assert(std::is_trivially_copyable_v<Tile> && sizeof(Tile) == 48);

}  // namespace Zelk
