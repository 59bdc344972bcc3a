#include "level/boosters/BoostHandlers.h"

#include "config/tables/Boosters.h"
#include "core/log/BDebug.h"

namespace Zelk {

namespace {

// The shovel, the balloon, and those that clear a row or a column.
class SingleCellBoostHandler : public BoostHandlerBase {
    Aim OnStart(const Grid&, Coords cell) override { return PlayerInputItemSingleCell(Type, cell); }
};

class ReshufleBoostHandler : public BoostHandlerBase {
    Aim OnStart(const Grid&, Coords) override { return PlayerInputItemReshuffle(); }
};

// A stroke tells where it comes, and which way it points.
class LinebreakerBoostHandler : public BoostHandlerBase {
    Aim OnStart(const Grid&, Coords cell) override {
        FirstCoords = cell;
        return {};
    }
    Aim OnDown(Coords towards) override {
        if (!FirstCoords) return {};
        const bool isUpright = towards.X == FirstCoords->X;
        return PlayerInputItemCreateLineBreaker(*FirstCoords, isUpright ? SimplifiedDirections::Vertical
                                                                        : SimplifiedDirections::Horizontal);
    }
};

// A tap on one tile and a touch on any other: they change places.
class WindBoostHandler : public BoostHandlerBase {
    Aim OnStart(const Grid& grid, Coords cell) override {
        const Cell* held = grid.GetCell(cell);
        if (!held || !held->HasTile() || !held->Tile.CheckApplicability(Type, *held, grid)) return {};
        if (_isTap && cell != FirstCoords) return PlayerInputItemWind(*FirstCoords, cell);
        FirstCoords = cell;
        return {};
    }
    void OnUp(Coords cell) override { _isTap = _isTap || cell == FirstCoords; }
    void Reset() override {
        BoostHandlerBase::Reset();
        _isTap = false;
    }

    bool _isTap = false;
};

// For kinds that are not used by hand: it takes the first touch, and nothing happens.
class NoneBoostHandler : public BoostHandlerBase {
    Aim OnStart(const Grid&, Coords) override { return PlayerInputNone(); }
};

std::shared_ptr<BoostHandlerBase> HandlerOf(BoosterItem item) {
    using enum BoosterItem;
    if (item == Reshuffle) return std::make_shared<ReshufleBoostHandler>();
    if (item == CreateLineBreaker) return std::make_shared<LinebreakerBoostHandler>();
    if (item == Wind) return std::make_shared<WindBoostHandler>();
    if (item == Shovel || item == Balloon || item == Vertical || item == Horizontal) {
        return std::make_shared<SingleCellBoostHandler>();
    }
    return std::make_shared<NoneBoostHandler>();
}

}  // namespace

std::shared_ptr<BoostHandlerBase> BoostHandlerBase::MakeHandler(const BoosterConfig& config) {
    const auto item = base::Parse<BoosterItem>(config.EnumName);
    if (!item) {
        BDebug::LogError(LogCat::Match3, "Failed creating handler for {} {}", config.Uid, config.EnumName);
        return nullptr;
    }
    auto handler = HandlerOf(*item);
    handler->Id = config.Uid;
    handler->Type = *item;
    return handler;
}

}  // namespace Zelk
