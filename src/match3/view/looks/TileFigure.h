#pragma once

#include "engine/draw/Renderer.h"
#include "match3/view/TileAnimator.h"
#include "match3/view/looks/TileLayerState.h"
#include "match3/view/looks/TileLook.h"
#include "match3/view/looks/TileResourceSelector.h"

namespace Zelk {

// A cue whose moment has come.
struct FiredCue {
    TileCue cue;
    engine::Vec2 place;  // cells
    TileKinds colour;
};

// One layer of one tile as its look has it: which pieces show, and the clips that move them. Places are points from the
// middle of the tile's own cell.
class TileFigure {
public:
    TileFigure(TileLayerState layer, const Tile& tile, const TileResourceSelector& resources);

    TileLayerState Layer() const { return _layer; }
    const TileLook& Look() const { return *_look; }

    // The pieces as the tile has them now, without any movement.
    void Show(const Tile& tile);
    // The same for a tile that has just changed: pieces leave and enter. True if that was a hit.
    bool ShowChange(const Tile& tile);

    struct How {
        float delay = 0;
        engine::Vec2 direction{1, 0};
    };
    // The clip of that name for the present count ("Hit2"), or else for any; false if there is none.
    bool Play(const std::string& name, const How& how);
    bool Play(const std::string& name) { return Play(name, How()); }
    bool IsPlaying(const std::string& name) const;
    // Nothing shows until its clip "Appear" begins, or something else happens to it.
    void AppearAfter(float seconds);
    void FinishAppearing();
    // Plays "Exit". Seconds until it is out of sight; 0 if it has no way of its own to go.
    float Exit(engine::Vec2 direction);
    bool HasExited() const { return _hasExited; }
    bool IsGone() const { return _hasExited && _playing.empty(); }
    // It has stayed after all.
    void Revive();

    // With a heading it is steered there, whatever its tile says. Cues get places from the middle of its cell.
    void Update(float seconds, std::optional<float> heading, std::vector<FiredCue>& fired);
    void Draw(engine::Renderer& renderer, const engine::Matrix& world, const engine::DrawStyle& style,
              bool behind) const;

    bool IsInSight() const { return _isInSight; }
    engine::Vec2 NumberPlace() const { return _root.Point({_look->NumberAt}).Xy(); }
    // The names of the pictures that show at rest.
    std::vector<std::string> Sprites() const;

private:
    static constexpr int Whole = -1;
    // One copy of a piece.
    struct Part {
        const TilePiece* piece = nullptr;
        int copy = 0;
        int parent = Whole;
        engine::Vec2 place = {};
        engine::Asset<engine::Sprite> sprite = {};
        TileKinds colour = TileKinds::None;
        bool isWanted = false;  // by the tile as it is now
        // As the clips have it in this frame.
        bool isDrawn = false;
        TileAnimator::Pose pose = {};
        engine::Matrix matrix = {};
    };
    struct Playing {
        const TileClip* clip;
        std::string name;
        int part;
        float length, age;
        engine::Vec2 direction;
        size_t nextCue = 0;
    };

    // --- TileFigure.cpp: what shows ---
    void MakeParts(const Tile& tile);
    void ReadTile(const Tile& tile, bool isChange);
    bool IsWanted(const Part& part, const Tile& tile) const;
    TileKinds ColourOf(const Tile& tile) const;
    void PlayOnPart(int part, const std::string& name, float delay);
    const TileClip* FindClip(const std::string& name) const;

    // --- TileFigure_motion.cpp: how it moves ---
    void Fidget(float seconds);
    void FireCues(Playing& playing, std::vector<FiredCue>& fired) const;
    void Pose();
    void Apply(const TileClip& clip, float time, const Playing* playing, TileAnimator::Pose& whole);
    engine::Matrix RootMatrix(const TileAnimator::Pose& whole) const;

    TileLayerState _layer;
    engine::Asset<TileLook> _look, _common;
    const TileResourceSelector* _resources;
    std::vector<Part> _parts;  // from the lowest
    Coords _reach;
    int _count = 0;
    TileKinds _colour = TileKinds::None;

    std::vector<Playing> _playing;
    const TileClip* _idle = nullptr;
    float _idleAge = 0, _untilFidget = 0;
    float _heading = 0, _wantedHeading = 0;
    engine::Matrix _root;
    bool _isPosed = false, _isInSight = true, _hasExited = false;
    bool _movesOut = false;  // its exit has a movement, after which nothing of it shows
};

}  // namespace Zelk
