#pragma once

#include "core/device/ImpactPreset.h"
#include "engine/assets/Asset.h"
#include "match3/view/FxType.h"
#include "match3/view/M3Settings.h"

#include <limits>

// What a layer of a tile looks like and how it lives: one file each in content/settings/tiles. The README there tells
// how to write one. Places are points from the middle of the figure, y up.
namespace Zelk {

// Something that bursts, sounds or is felt at a moment of a clip.
struct TileCue {
    DESCRIBED;
    float At = 0;
    std::optional<FxType> Effect;
    float Scale = 1;  // of the effect
    std::string Sound;
    std::optional<ImpactPreset> Haptic;
};

struct TileClip {
    DESCRIBED;
    // By the name of the piece. Without a name: the whole figure, or the piece that enters or leaves.
    base::OrderedMap<std::string, TileGestureSettings> Moves;
    std::vector<TileCue> Cues;
    float Weight = 1;  // among the fidgets

    float Duration() const;
};

// Which copies of a piece show: all, as many as the count says, or one for each coloured thing in the tile. The last
// two have a copy in each cell: where the tile still has something in it, or whatever happens.
ENUM(PieceCopies, All, ByCount, BySlot, ByCell, EveryCell)

struct TilePiece {
    DESCRIBED;
    std::string Name;
    std::string Sprite;            // with the marks that TileResourceSelector::FillIn knows
    std::string Parent;            // an earlier piece, with which it moves
    std::vector<engine::Vec2> At;  // a copy at each; none: one in the middle
    PieceCopies Copies = PieceCopies::All;

    // It shows while the count lies within these.
    int From = std::numeric_limits<int>::min(), To = std::numeric_limits<int>::max();
    std::optional<TileParamEnum> Count;  // instead of the look's
    std::string Enter = "Enter", Leave = "Leave";
    float Stagger = 0;  // seconds between the copies that enter

    float Scale = 1, Angle = 0;
    float AngleStep = 0;  // from copy to copy
    engine::Vec2 Pivot;
    engine::Color Tint;
    bool Hidden = false;   // but while a clip moves it
    bool Behind = false;   // all layers of the tile
    bool Upright = false;  // wherever the figure heads
    bool Covers = false;   // a nine-slice over all cells of the tile
};

// How a figure lies on the cells of its tile. Fitted: scaled from its Size to theirs. Spread: in its own size. Vehicle:
// fitted, and turned to where it heads. Bar: turned about its first cell.
ENUM(TileLayout, Fitted, Spread, Vehicle, Bar)

struct TileLook {
    DESCRIBED;
    TileLayout Layout = TileLayout::Fitted;
    engine::Vec2 Size{1, 1};  // cells
    bool Hides = false;       // the layers under it
    std::vector<TilePiece> Pieces;

    // Which numbers of the tile say what.
    TileParamEnum Count = TileParamEnum::None;    // how much it still needs; less of it is a hit
    TileParamEnum Colour = TileParamEnum::None;   // if not the tile's own; packed ones fill the slots
    TileParamEnum Heading = TileParamEnum::None;  // degrees
    TileParamEnum Number = TileParamEnum::None;   // is written on it
    int MaxCount = 1;                             // so many pictures {count} has
    engine::Vec2 NumberAt;
    float NumberSize = 40;

    base::OrderedMap<std::string, TileClip> Clips;
    std::string Idle;                  // a clip that goes round and round
    std::vector<std::string> Fidgets;  // one of these now and then
    float AppearDelay = 0;             // after its row of the board is revealed

    // Null if it has none of that name.
    const TileClip* FindClip(const std::string& name) const;
    // All that its clips may show.
    std::vector<FxType> Effects() const;

    static engine::Asset<TileLook> Named(std::string_view name);
    // Its clips serve every look that has none of that name.
    static engine::Asset<TileLook> Common() { return Named("Common"); }
};

}  // namespace Zelk
