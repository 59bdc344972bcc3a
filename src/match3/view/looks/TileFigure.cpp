/*
 * Turns one layer of a tile into parts that can be drawn, and names of clips into entries of
 * _playing. MakeParts lays out the copies of each piece; ReadTile then decides which of them the
 * tile wants and with what colour and sprite, and for a change also queues their clips. Clips of
 * the whole figure and of single parts share the one list, where Whole or an index into _parts
 * tells them apart.
 */
#include "match3/view/looks/TileFigure.h"

#include "base/Random.h"
#include "match3/rules/kinds/TileHit.h"
#include "match3/view/TileView.h"

#include <algorithm>

namespace Zelk {

using engine::Vec2;

// Asked only by the constructor, so a figure keeps its look even if AdjacentHp changes later.
static std::string LookNameOf(TileLayerState layer, const Tile& tile) {
    const bool isSingleSquid = layer == TileLayerState::Squid && tile.GetParam(TileParamEnum::AdjacentHp) > 0;
    return isSingleSquid ? "SingleSquid" : base::ToText(layer);
}

// The reach is the offset from the first cell to the last: (0, 0) is 1 long, (3, 0) is 4 and (0,
// -2) is 3.
static int LengthOf(Coords reach) { return std::max(std::abs(reach.X), std::abs(reach.Y)) + 1; }

TileFigure::TileFigure(TileLayerState layer, const Tile& tile, const TileResourceSelector& resources)
    : _layer(layer),
      _look(TileLook::Named(LookNameOf(layer, tile))),
      _common(TileLook::Common()),
      _resources(&resources) {
    MakeParts(tile);
    Show(tile);
    // With neither, _idle stays null, which lets Update skip frames in which nothing happens. The
    // clip is looked up after Show because FindClip goes by _count.
    if (_look->Idle.empty() && _look->Fidgets.empty()) return;
    // No two breathe in step.
    _idle = FindClip(_look->Idle);
    _idleAge = base::Random::Shared().Range(0.0f, 8.0f);
    _untilFidget = base::Random::Shared().Range(0.8f, 5.0f);
}

// --- Pieces ---

// Row by row from the lower left; of a bar, all but its first.
static std::vector<Vec2> CellPlaces(TileLayout layout, Coords reach) {
    std::vector<Vec2> places;
    // Three cells long gives 128 and 256, counted from the tile's own cell.
    if (layout == TileLayout::Bar) {
        for (int cell = 1; cell < LengthOf(reach); cell++)
            places.push_back({static_cast<float>(cell) * TileView::Side, 0});
        return places;
    }
    // These are centred on the middle of the whole tile: two cells side by side give x = -64 and
    // 64. The sign of the reach is dropped.
    const Coords last(std::abs(reach.X), std::abs(reach.Y));
    for (int y = 0; y <= last.Y; y++)
        for (int x = 0; x <= last.X; x++)
            places.push_back(TileMotionController::ToPoint(Coords(2 * x, 2 * y) - last) * (TileView::Side / 2));
    return places;
}

void TileFigure::MakeParts(const Tile& tile) {
    _parts.clear();
    // Its entries hold indices into the old parts.
    _playing.clear();
    _reach = tile.Reach();
    for (const TilePiece& piece : _look->Pieces) {
        const Vec2 first = piece.At.empty() ? Vec2() : piece.At.front();
        std::vector<Vec2> places = piece.At.empty() ? std::vector{first} : piece.At;
        if (piece.Copies == PieceCopies::ByCell || piece.Copies == PieceCopies::EveryCell) {
            places = CellPlaces(_look->Layout, _reach);
            // A copy with a parent is placed from that parent, which already stands in its cell,
            // so only the piece's own offset is left.
            for (Vec2& place : places) place = piece.Parent.empty() ? place + first : first;
        }
        // Only parts already in the list can become parents, so a parent has to come before its
        // children in Pieces; Pose relies on that order too. The last match wins: copy 2 takes the
        // parent's copy 2, or its copy 0 if there is no other.
        for (int copy = 0; copy < static_cast<int>(places.size()); copy++) {
            Part part{.piece = &piece, .copy = copy, .place = places[copy]};
            // Of a parent with copies, the one of the same number.
            for (int other = 0; other < static_cast<int>(_parts.size()) && !piece.Parent.empty(); other++)
                if (_parts[other].piece->Name == piece.Parent && _parts[other].copy <= copy) part.parent = other;
            _parts.push_back(std::move(part));
        }
    }
}

// A copy beyond the last slot has no colour, so it is not wanted.
static TileKinds SlotColour(int packed, int slot) {
    return slot < ColorSlots::Squids ? static_cast<TileKinds>(ColorSlots::Get(packed, slot)) : TileKinds::None;
}

TileKinds TileFigure::ColourOf(const Tile& tile) const {
    if (_layer == TileLayerState::Litter) return _resources->GetLitterColour();
    if (_look->Colour == TileParamEnum::None) return tile.Kind;
    for (int slot = 0; slot < ColorSlots::Squids; slot++)
        if (const TileKinds colour = SlotColour(tile.GetParam(_look->Colour), slot); colour != TileKinds::None)
            return colour;
    // What has just lost its last colour keeps it; what goes with any is white.
    return _colour > TileKinds::None ? _colour : TileKinds::White;
}

static bool HasSlots(const TilePiece& piece, const TileLook& look) {
    return piece.Copies == PieceCopies::BySlot ||
           (piece.Copies == PieceCopies::ByCell && look.Colour != TileParamEnum::None);
}

bool TileFigure::IsWanted(const Part& part, const Tile& tile) const {
    const TilePiece& piece = *part.piece;
    // A piece may go by a parameter of its own instead of the count of the look.
    const int count = piece.Count ? tile.GetParam(*piece.Count) : _count;
    if (count < piece.From || count > piece.To) return false;
    if (HasSlots(piece, *_look)) return SlotColour(tile.GetParam(_look->Colour), part.copy) != TileKinds::None;
    // With From 1, copy 0 needs a count of 1 and copy 2 a count of 3; with From 3 they need 3 and
    // 5.
    if (piece.Copies == PieceCopies::ByCount) return count >= std::max(piece.From, 1) + part.copy;
    // The reach is read anew while the parts stay. A bar that shrinks from four cells to two keeps
    // copy 0 and loses copies 1 and 2.
    if (piece.Copies == PieceCopies::ByCell && _look->Layout == TileLayout::Bar)
        return part.copy + 1 < LengthOf(_reach) && count > 0;
    // A colour that is still open shows once it is known.
    return _colour > TileKinds::None || piece.Sprite.find("{colour}") == std::string::npos;
}

void TileFigure::ReadTile(const Tile& tile, bool isChange) {
    // The reach, count and colour come first, since IsWanted goes by them.
    _reach = tile.Reach();
    _count = _look->Count == TileParamEnum::None ? 0 : tile.GetParam(_look->Count);
    _colour = ColourOf(tile);
    _wantedHeading = _look->Heading == TileParamEnum::None ? 0 : static_cast<float>(tile.GetParam(_look->Heading));
    // Makes the next Update pose the figure even if nothing plays.
    _isPosed = false;
    TileResourceSelector::Subject subject{
        .count = std::clamp(_count, 1, _look->MaxCount),
        .skin = TileResourceSelector::SkinOf(tile).value_or(0),
        .prize = static_cast<TileAsset>(tile.GetParam(TileParamEnum::TileToSpawnFromReaction))};
    for (int i = 0; i < static_cast<int>(_parts.size()); i++) {
        Part& part = _parts[i];
        const bool was = std::exchange(part.isWanted, IsWanted(part, tile));
        // A part that is no longer wanted keeps its last sprite and colour, which its "Leave" clip
        // still needs.
        if (part.isWanted) {
            part.colour = subject.colour =
                HasSlots(*part.piece, *_look) ? SlotColour(tile.GetParam(_look->Colour), part.copy) : _colour;
            part.sprite = engine::Asset<engine::Sprite>(_resources->FillIn(part.piece->Sprite, subject));
        }
        // Only a part that comes or goes loses its clips; the others play on.
        if (was == part.isWanted) continue;
        std::erase_if(_playing, [i](const Playing& playing) { return playing.part == i; });
        if (!isChange || part.piece->Hidden) continue;
        if (part.isWanted)
            PlayOnPart(i, part.piece->Enter, part.piece->Stagger * static_cast<float>(part.copy));
        else
            PlayOnPart(i, part.piece->Leave, 0);
    }
}

void TileFigure::Show(const Tile& tile) {
    // Made anew only for another reach, because that throws away all that plays.
    if (tile.Reach() != _reach) MakeParts(tile);
    ReadTile(tile, false);
    // It faces there at once, whereas after ShowChange it turns there in Update.
    _heading = _wantedHeading;
}

bool TileFigure::ShowChange(const Tile& tile) {
    // Taken before ReadTile overwrites it. Going from 3 to 2 is a hit and looks for "Hit2" first;
    // going from 1 to 0 is none.
    const int before = _count;
    ReadTile(tile, true);
    // The last hit shows when the layer goes.
    const bool isHit = _count < before && _count > 0;
    if (isHit) Play("Hit");
    return isHit;
}

std::vector<std::string> TileFigure::Sprites() const {
    std::vector<std::string> names;
    for (const Part& part : _parts)
        if (part.isWanted && !part.piece->Hidden && part.sprite) names.push_back(part.sprite.Name());
    return names;
}

// --- Clips ---

const TileClip* TileFigure::FindClip(const std::string& name) const {
    // The look's own clip with the number comes first, then its plain one, then the plain one that
    // all looks share.
    if (const TileClip* clip = _look->FindClip(name + std::to_string(_count))) return clip;
    const TileClip* clip = _look->FindClip(name);
    return clip ? clip : _common->FindClip(name);
}

// The figure does one thing at a time; its pieces come and go meanwhile.
bool TileFigure::Play(const std::string& name, const How& how) {
    const TileClip* clip = _hasExited ? nullptr : FindClip(name);
    if (!clip) return false;
    // One that has not had a frame yet is not to lose its cues.
    std::erase_if(_playing, [&](const Playing& playing) {
        // An age of exactly 0 means no frame yet. One that waits has an age below 0 and does give
        // way, so a delayed "Appear" ends as soon as another clip starts.
        return playing.part == Whole && (playing.age != 0 || playing.name == name);
    });
    // The age starts below 0 by the delay, and the clip begins when it gets to 0.
    _playing.push_back({clip, name, Whole, clip->Duration(), -how.delay, how.direction});
    _isPosed = false;
    return true;
}

// What leaves does so away from the middle.
void TileFigure::PlayOnPart(int part, const std::string& name, float delay) {
    const TileClip* clip = FindClip(name);
    if (!clip) return;
    const Vec2 away{_parts[part].place.x < 0 ? -1.0f : 1.0f, 0};
    // Added beside what the part and the figure already play; nothing is replaced.
    _playing.push_back({clip, name, part, clip->Duration(), -delay, away});
}

bool TileFigure::IsPlaying(const std::string& name) const {
    // True also for a clip that still waits for its delay, and for one on a single part.
    return std::ranges::find(_playing, name, &Playing::name) != _playing.end();
}

void TileFigure::AppearAfter(float seconds) { Play("Appear", {.delay = seconds + _look->AppearDelay}); }

void TileFigure::FinishAppearing() {
    if (std::erase_if(_playing, [](const Playing& playing) { return playing.name == "Appear"; }) > 0) _isPosed = false;
}

float TileFigure::Exit(Vec2 direction) {
    if (_hasExited) return 0;
    const bool isPlayed = Play("Exit", {.direction = direction});
    // Set only after Play, which refuses everything from here on, so no other clip can push the
    // exit out.
    _hasExited = true;
    // The exit is the last entry only if it was played. One without moves, such as a clip of cues
    // alone, gives 0 seconds.
    _movesOut = isPlayed && !_playing.back().clip->Moves.empty();
    return _movesOut ? _playing.back().length : 0;
}

void TileFigure::Revive() {
    if (!std::exchange(_hasExited, false)) return;
    // Otherwise the figure would go on leaving.
    std::erase_if(_playing, [](const Playing& playing) { return playing.name == "Exit"; });
    _movesOut = _isPosed = false;
}

}  // namespace Zelk
