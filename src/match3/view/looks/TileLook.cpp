/*
 * Lists the fields of a tile's look and answers what is asked of one: how long a clip runs, which
 * effects its clips burst, and which look belongs to a name. A look is fetched by its name first,
 * and its clips are then found in it by theirs.
 */
#include "match3/view/looks/TileLook.h"

#include "engine/assets/Assets.h"

#include <algorithm>

namespace Zelk {

DESCRIBE(TileCue, FIELD(At), FIELD(Effect), FIELD(Scale), FIELD(Sound), FIELD(Haptic));
DESCRIBE(TileClip, FIELD(Moves), FIELD(Cues), FIELD(Weight));
DESCRIBE(TilePiece, FIELD(Name), FIELD(Sprite), FIELD(Parent), FIELD(At), FIELD(Copies), FIELD(From), FIELD(To),
         FIELD(Count), FIELD(Enter), FIELD(Leave), FIELD(Stagger), FIELD(Scale), FIELD(Angle), FIELD(AngleStep),
         FIELD(Pivot), FIELD(Tint), FIELD(Hidden), FIELD(Behind), FIELD(Upright), FIELD(Covers));
DESCRIBE(TileLook, FIELD(Layout), FIELD(Size), FIELD(Hides), FIELD(Pieces), FIELD(Count), FIELD(Colour), FIELD(Heading),
         FIELD(Number), FIELD(MaxCount), FIELD(NumberAt), FIELD(NumberSize), FIELD(Clips), FIELD(Idle), FIELD(Fidgets),
         FIELD(AppearDelay));

// A cue counts by its start alone: moves of 0.3 and 0.5 with a cue at 0.8 give 0.8, however long
// its effect goes on. An empty clip gives 0.
float TileClip::Duration() const {
    float longest = 0;
    for (const auto& [piece, move] : Moves) longest = std::max(longest, move.Duration());
    for (const TileCue& cue : Cues) longest = std::max(longest, cue.At);
    return longest;
}

const TileClip* TileLook::FindClip(const std::string& name) const { return Clips.Find(name); }

std::vector<FxType> TileLook::Effects() const {
    std::vector<FxType> effects;
    // An effect that two cues share comes twice.
    for (const auto& [name, clip] : Clips)
        for (const TileCue& cue : clip.Cues)
            if (cue.Effect) effects.push_back(*cue.Effect);
    return effects;
}

// A look that is missing shows nothing, and the tile plays all the same.
engine::Asset<TileLook> TileLook::Named(std::string_view name) {
    static const engine::Asset<TileLook> nothing(std::make_shared<TileLook>());
    if (!engine::Assets::IsOpen()) return nothing;
    const engine::Asset<TileLook> look("tiles/" + std::string(name));
    // The shared empty look replaces one whose Get() is null, so callers can read the result
    // without a check.
    return look.Get() ? look : nothing;
}

}  // namespace Zelk
