/*
 * Applies hits to tiles that pack coloured items into the numbered slots of one int, and to one
 * tile with a single changing colour, and tells which colours can hurt them. A damage method picks
 * a slot, writes the emptied state through ChangeParams and then lets the tile take its hit or
 * die. The draws come from the random numbers of the turn, so their number and order are part of
 * the outcome and must stay as they are for a game to repeat.
 */
#include "base/Log.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/kinds/TileKindRules.h"

#include <algorithm>

// Tiles that hold coloured things, which go one by one.
namespace Zelk {

using P = TileParamEnum;

static bool IsAdjacent(const TileHit& hit) { return HasAny(hit.hit.DamageSource, DamageSource::AdjacentGeneral); }

// The slot that loses its item, or -1. One draw picks a slot; a second one picks among the others when it is empty.
static int ChooseSlot(const TileHit& hit, int state, int slots) {
    // An encoded 0 is no colour, just as a 0 in a slot is no item.
    const int color = ColorSlots::Encode(hit.hit.SourceKind);
    if (IsAdjacent(hit) && color != 0) {
        // A coloured hit from beside takes the first slot of its colour without a draw, and no
        // other colour in its place.
        for (int slot = 0; slot < slots; ++slot)
            if (ColorSlots::Get(state, slot) == color) return slot;
        return -1;
    }
    const int drawn = hit.turn.random.Next(slots);
    if (ColorSlots::Get(state, drawn) != 0) return drawn;
    // Slots that hold 0, 2 and 0 with a first draw of 0 leave the list {1}, and the second draw
    // picks from that. Each filled slot stays equally likely.
    FixedList<int, ColorSlots::Squids> filled;
    for (int slot = 0; slot < slots; ++slot)
        if (ColorSlots::Get(state, slot) != 0) filled.Add(slot);
    return filled.IsEmpty() ? -1 : filled[hit.turn.random.Next(filled.Count())];
}

static bool TryApplyBoxDamage(Tile& tile, TileHit& hit, P colors, P count, int slots) {
    const int state = tile.GetParam(colors);
    // A tile without the parameter must not reach ChooseSlot, which could use up a draw.
    const int slot = tile.HasParam(colors) ? ChooseSlot(hit, state, slots) : -1;
    if (slot < 0) return true;  // the hit is spent on an empty place
    // state still has the item, so the skin gets the colour that is about to go.
    hit.skin = ColorSlots::Get(state, slot);
    // Count and colours change in one action, before the common hit sees the tile.
    ChangeParams(tile, hit, {{count, tile.GetParam(count) - 1}, {colors, ColorSlots::Set(state, slot, 0)}});
    return TryTakeCommonHit(tile, hit);
}

bool TryApplyDynamiteBoxDamage(Tile& tile, TileHit& hit) {
    return TryApplyBoxDamage(tile, hit, P::DynamiteBoxColors, P::DynamiteSticksCount, ColorSlots::DynamiteSticks);
}

bool TryApplySodaDamage(Tile& tile, TileHit& hit) {
    return TryApplyBoxDamage(tile, hit, P::SodaColors, P::SodaBottlesCount, ColorSlots::SodaBottles);
}

// The one that was hit, one of the colour, or any.
static int ChooseSquid(const Tile& tile, const TileHit& hit) {
    const int state = tile.GetParam(P::SquidsState);
    const int sizeX = tile.GetParam(P::SizeX);
    const Coords at = hit.coordsOffset;
    // Without this check a place outside would fall on a slot of another row: at width 2, (2, 0)
    // would become slot 2, which belongs to (0, 1).
    const bool isInside = at.X >= 0 && at.X < sizeX && at.Y >= 0 && at.Y < tile.GetParam(P::SizeY);
    const int hitSlot = isInside ? at.X + at.Y * sizeX : -1;
    const int hitColor = hitSlot < 0 ? 0 : ColorSlots::Get(state, hitSlot);
    const int color = ColorSlots::Encode(hit.hit.SourceKind);
    // A hit from beside stays at its place only when the colour there is its own. Other hits just
    // need a squid there.
    if (isInside && (IsAdjacent(hit) ? color == hitColor : hitColor != 0)) return hitSlot;

    FixedList<int, ColorSlots::Squids> filled, sameColor;
    for (int slot = 0; slot < ColorSlots::Squids; ++slot) {
        const int found = ColorSlots::Get(state, slot);
        if (found != 0) filled.Add(slot);
        if (found != 0 && found == color) sameColor.Add(slot);
    }
    // With no match at the place itself, a hit from beside still prefers its own colour anywhere
    // in the tile.
    if (IsAdjacent(hit) && !sameColor.IsEmpty()) return sameColor[hit.turn.random.Next(sameColor.Count())];
    const int drawn = hit.turn.random.Next(std::max(tile.GetParam(P::SquidsCount), 0));
    if (drawn > filled.Count()) base::LogError("PopSystem: Failed to find any item to remove from state");
    return drawn < filled.Count() ? filled[drawn] : -1;
}

// Takes one squid. While the tile has layers they count instead of the squids.
static void TakeSquid(Tile& tile, TileHit& hit, bool hasLayer) {
    int state = tile.GetParam(P::SquidsState);
    const int slot = ChooseSquid(tile, hit);
    // Without a slot the state stays as it is, but the counters below go down all the same.
    if (slot >= 0) {
        // At least 1, since the slot is divided by it.
        const int sizeX = std::max(tile.GetParam(P::SizeX), 1);
        const bool isLarge = tile.GetParam(P::SizeX) * tile.GetParam(P::SizeY) >= 2;
        // Moves the offset to the squid that was really taken, so that the goal is reported there:
        // slot 3 at width 2 is (1, 1). A tile of one cell has no other place to point at.
        hit.coordsOffset = isLarge ? Coords(slot % sizeX, slot / sizeX) : Coords::Zero;
        hit.skin = ColorSlots::Get(state, slot);
        state = ColorSlots::Set(state, slot, 0);
    }
    Tile::Params params{{P::SquidsState, state}};
    if (tile.HasParam(P::AdjacentHp)) params.Add({P::AdjacentHp, tile.GetParam(P::AdjacentHp) - 1});
    if (!hasLayer) params.Add({P::SquidsCount, tile.GetParam(P::SquidsCount) - 1});
    ChangeParams(tile, hit, params);
    // Reads the count that ChangeParams has just lowered, so the tile dies with its last squid.
    if (!hasLayer && tile.GetParam(P::SquidsCount) < 1) tile.MarkAsDead();
    hit.turn.goals.OnGoalsReceived(
        GoalActionRemoveAdjacentLayer(tile.Speciality, hit.mainCell.Coords() + hit.coordsOffset), hit.turn);
}

bool TryApplySquidDamage(Tile& tile, TileHit& hit) {
    const int layers = tile.GetParam(P::AdjacentHp);
    if (tile.HasParam(P::SquidsState)) {
        TakeSquid(tile, hit, layers > 0);
        // The hit that takes the last layer goes on to take from SquidsCount. layers was read
        // before the first call and is still 1 here, although the parameter is now 0.
        if (layers == 1) TakeSquid(tile, hit, false);
    }
    return layers > 1;
}

// Every hit but the last also changes its colour, which takes a layer of its own.
bool TryApplyJellyFishDamage(Tile& tile, TileHit& hit) {
    const int layers = tile.GetParam(P::AdjacentHp);
    if (layers > 1) {
        const auto& used = hit.turn.params.UsedKinds;
        const auto old = static_cast<TileKinds>(tile.GetParam(P::JellyFishColor));
        const auto isOther = [&](TileKinds kind) { return IsColored(kind) && kind < TileKinds::COUNT && kind != old; };
        TileKinds color = old;
        // The check guarantees that the loop can end. If the old colour is the only one in use, it
        // is kept and nothing is drawn; otherwise the draw repeats until a used colour other than
        // the old one comes up.
        if (std::any_of(used.begin(), used.end(), isOther)) do {
                color = static_cast<TileKinds>(
                    hit.turn.random.Next(static_cast<int>(TileKinds::Green), static_cast<int>(TileKinds::COUNT)));
            } while (color == old || !used.Contains(color));
        ChangeParams(tile, hit, {{P::AdjacentHp, layers - 1}, {P::JellyFishColor, static_cast<int>(color)}});
    }
    return TryTakeCommonHit(tile, hit);
}

// Colours only hurt what has them.
static bool IsColorWrong(const Tile& tile, DamageSource source, TileKinds kind, DamageSource total, P colors,
                         int slots) {
    // A tile without the colours takes every kind. Once the last item of a colour is gone, that
    // colour no longer hurts the tile.
    return Tile::IsSameTileKindDamage(source, total) && tile.HasParam(colors) &&
           !ColorSlots::Contains(tile.GetParam(colors), slots, ColorSlots::Encode(kind));
}

bool CanColorCrateBeDamagedBy(const Tile& tile, DamageSource source, TileKinds kind, DamageSource total) {
    // Colour matters only for damage by tile kind; other sources pass whatever kind they carry.
    return !Tile::IsSameTileKindDamage(source, total) || kind == tile.Kind;
}

bool CanDynamiteBoxBeDamagedBy(const Tile& tile, DamageSource source, TileKinds kind, DamageSource total) {
    return !IsColorWrong(tile, source, kind, total, P::DynamiteBoxColors, ColorSlots::DynamiteSticks);
}

bool CanSodaBeDamagedBy(const Tile& tile, DamageSource source, TileKinds kind, DamageSource total) {
    return !IsColorWrong(tile, source, kind, total, P::SodaColors, ColorSlots::SodaBottles);
}

bool CanSquidBeDamagedBy(const Tile& tile, DamageSource source, TileKinds kind, DamageSource total) {
    return !IsColorWrong(tile, source, kind, total, P::SquidsState, ColorSlots::Squids);
}

bool CanJellyFishBeDamagedBy(const Tile& tile, DamageSource source, TileKinds kind, DamageSource total) {
    // Compares with the present colour, so once TryApplyJellyFishDamage has changed it, the colour
    // that has just hurt the tile is refused.
    return !Tile::IsSameTileKindDamage(source, total) || !tile.HasParam(P::JellyFishColor) ||
           tile.GetParam(P::JellyFishColor) == static_cast<int>(kind);
}

}  // namespace Zelk
