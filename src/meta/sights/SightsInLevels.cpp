/*
 * Ties a level to the sight that its view config names, and unlocks that sight when the level is
 * won. The hook adds a SightOfLevel to the managers of a level. Setup has to run before Title and
 * ProcessOnLevelWin, because both look the sight up by the uid it stores.
 */
#include "config/tables/Match3.h"
#include "core/log/BDebug.h"
#include "level/Level.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "meta/sights/POIManager.h"

namespace Zelk {

namespace {

// The level of a sight bears its name, and winning it unlocks the sight.
class SightOfLevel : public IGameEventMatch3Manager {
public:
    SightOfLevel(IContext& context, ScreenType screen) : _sights(context.Resolve<POIManager>()), _screen(screen) {}

    void Setup(BoardSetup& board) override {
        _entityUid = board.level.IsWonderLevel() ? board.level.ViewConfig->PoiEntityUid : "";
    }
    std::string Title() const override {
        const auto entity = _sights->GetEntity(_entityUid);
        // The name is left out on the side map and when the sight is not found.
        return entity && !HasAny(ScreenType::SideMap, _screen) ? entity->Name() : "";
    }
    void ProcessOnLevelWin() override {
        // A level without a sight ends here quietly, whereas a uid that leads to no sight is
        // logged.
        if (_entityUid.empty()) return;
        const auto entity = _sights->GetEntity(_entityUid);
        if (!entity) return BDebug::LogError(LogCat::General, "Couldn't find poi entity {}", _entityUid);
        if (!entity->IsLockedByLockManager()) entity->Unlock();
    }

private:
    base::Ref<POIManager> _sights;
    ScreenType _screen;
    std::string _entityUid;
};

void AddSightOfLevel(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    managers.AddManager(std::make_shared<SightOfLevel>(context, screen));
}

}  // namespace

LEVEL_HOOK("sights", AddSightOfLevel);

}  // namespace Zelk
